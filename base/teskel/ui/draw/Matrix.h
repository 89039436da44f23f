// Turns, scales and moves what the drawing context draws: a 3 × 3 matrix for points of the plane, stored
// column by column. In a product the right matrix acts first; "Post" operations act after what is there,
// "Pre" operations before it.
//
//     g.PushMatrix(Matrix::Rotate(30, 0, 0));      the next primitives turn about their own position
//
// A move, scale or angle that is not a number is an error and changes nothing.
#pragma once

#include <algorithm>
#include <array>
#include <span>

namespace tarnwick::velto::teskel::ui {

class Matrix {
public:
    using Values = std::array<float, 9>;  // row r of column c at 3c + r

    Matrix() = default;  // the identity
    explicit Matrix(const Values& values) : mtx_(values) {}

    static Matrix Translate(float x, float y);
    static Matrix Scale(float x, float y, float px, float py);  // about (px, py), like the next
    static Matrix Rotate(float degrees, float px, float py);
    static Matrix TranslateTemporary(float x, float y) { return Translate(x, y); }
    static Matrix ScaleTemporary(float x, float y, float px, float py) { return Scale(x, y, px, py); }
    static Matrix RotateTemporary(float degrees, float px, float py) { return Rotate(degrees, px, py); }

    Matrix& Reset() { return *this = Matrix(); }
    Matrix& SetTranslate(float x, float y) { return *this = Translate(x, y); }
    Matrix& SetScale(float x, float y, float px, float py) { return *this = Scale(x, y, px, py); }
    Matrix& SetRotate(float degrees, float px, float py) { return *this = Rotate(degrees, px, py); }
    Matrix& SetConcat(const Matrix& first, const Matrix& then);

    Matrix& PostConcat(const Matrix& then);
    Matrix& PreConcat(const Matrix& first);
    Matrix& PostTranslate(float x, float y);
    Matrix& PreTranslate(float x, float y);
    Matrix& PostScale(float x, float y, float px, float py);
    Matrix& PreScale(float x, float y, float px, float py);
    Matrix& PostRotate(float degrees, float px, float py);
    Matrix& PreRotate(float degrees, float px, float py);

    void MapPoints(float& x, float& y) const {
        const float fromX = x;
        x = mtx_[0] * fromX + mtx_[3] * y + mtx_[6];
        y = mtx_[1] * fromX + mtx_[4] * y + mtx_[7];
    }

    void MapPoints(std::span<float> points) const {  // x, y, x, y …
        for (size_t i = 0; i + 1 < points.size(); i += 2)
            MapPoints(points[i], points[i + 1]);
    }

    // `to` has room for all of them.
    void MapPoints(std::span<const float> from, std::span<float> to) const {
        std::ranges::copy(from, to.begin());
        MapPoints(to.first(from.size()));
    }

    const Values& GetValues() const { return mtx_; }
    void SetValues(const Values& values) { mtx_ = values; }
    bool IsIdentity() const { return mtx_ == kIdentity; }

private:
    static constexpr Values kIdentity{1, 0, 0, 0, 1, 0, 0, 0, 1};

    Values mtx_ = kIdentity;
};

}  // namespace tarnwick::velto::teskel::ui
