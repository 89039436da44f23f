/*
 * Does the arithmetic behind moving, scaling and turning. The static factories start from the
 * identity and call the Post method of the same kind, so both give the same values. Moves and
 * scales change the stored values in place, while turns go through a full product. A pivot is
 * moved to the origin, the operation acts there, and the pivot is moved back.
 */
#include "base/teskel/ui/draw/Matrix.h"

#include <cmath>

#include "base/Exception.h"
#include "base/teskel/m3d4/util3d/FastMath.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using m3d4::util3d::FastMath;

// Has to run before the first write, so that a failing call leaves the matrix as it was.
void CheckNumbers(float a, float b = 0) {
    if (std::isnan(a) || std::isnan(b)) throw ArgumentException();
}

// The result grows in an array of its own, so a matrix can be combined with itself, as in
// m.PostConcat(m).
Matrix::Values Product(const Matrix::Values& a, const Matrix::Values& b) {
    Matrix::Values product;
    for (size_t column = 0; column < 3; column++) {
        for (size_t row = 0; row < 3; row++) {
            product[3 * column + row] =
                a[row] * b[3 * column] + a[3 + row] * b[3 * column + 1] + a[6 + row] * b[3 * column + 2];
        }
    }
    return product;
}

Matrix Turn(float degrees) {
    const float cos = FastMath::Cos(degrees), sin = FastMath::Sin(degrees);
    return Matrix({cos, sin, 0, -sin, cos, 0, 0, 0, 1});
}

}  // namespace

Matrix Matrix::Translate(float x, float y) {
    return Matrix().PostTranslate(x, y);
}
Matrix Matrix::Scale(float x, float y, float px, float py) {
    return Matrix().PostScale(x, y, px, py);
}
Matrix Matrix::Rotate(float degrees, float px, float py) {
    return Matrix().PostRotate(degrees, px, py);
}

Matrix& Matrix::SetConcat(const Matrix& first, const Matrix& then) {
    mtx_ = Product(then.mtx_, first.mtx_);
    return *this;
}

Matrix& Matrix::PostConcat(const Matrix& then) {
    mtx_ = Product(then.mtx_, mtx_);
    return *this;
}

Matrix& Matrix::PreConcat(const Matrix& first) {
    mtx_ = Product(mtx_, first.mtx_);
    return *this;
}

Matrix& Matrix::PostTranslate(float x, float y) {
    CheckNumbers(x, y);
    // Adds multiples of the bottom row; while that is 0, 0, 1, only the last column changes.
    for (size_t column = 0; column < 9; column += 3) {
        mtx_[column] += x * mtx_[column + 2];
        mtx_[column + 1] += y * mtx_[column + 2];
    }
    return *this;
}

Matrix& Matrix::PreTranslate(float x, float y) {
    CheckNumbers(x, y);
    // The move passes through what is already there: after a scale by 2, x = 5 adds 10 to mtx_[6].
    for (size_t row = 0; row < 3; row++)
        mtx_[6 + row] += x * mtx_[row] + y * mtx_[3 + row];
    return *this;
}

Matrix& Matrix::PostScale(float x, float y, float px, float py) {
    // Checked ahead of the first move, which would otherwise remain when the scale is refused.
    CheckNumbers(x, y);
    // With scale 2 and px = 10, a point at 15 goes to 5, then 10, then 20.
    PostTranslate(-px, -py);
    for (size_t column = 0; column < 9; column += 3) {
        mtx_[column] *= x;
        mtx_[column + 1] *= y;
    }
    return PostTranslate(px, py);
}

Matrix& Matrix::PreScale(float x, float y, float px, float py) {
    CheckNumbers(x, y);
    // The signs are the reverse of PostScale's, because the last Pre operation is the first to
    // reach a point.
    PreTranslate(px, py);
    for (size_t row = 0; row < 3; row++) {
        mtx_[row] *= x;
        mtx_[3 + row] *= y;
    }
    return PreTranslate(-px, -py);
}

Matrix& Matrix::PostRotate(float degrees, float px, float py) {
    CheckNumbers(degrees);
    return PostTranslate(-px, -py).PostConcat(Turn(degrees)).PostTranslate(px, py);
}

Matrix& Matrix::PreRotate(float degrees, float px, float py) {
    CheckNumbers(degrees);
    return PreTranslate(px, py).PreConcat(Turn(degrees)).PreTranslate(-px, -py);
}

}  // namespace tarnwick::velto::teskel::ui
