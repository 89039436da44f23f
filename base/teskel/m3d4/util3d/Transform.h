// A 4 × 4 matrix, row by row, that moves, scales and turns points (x, y, z, 1). Every operation multiplies on
// the right: the last one applies to a point first.
#pragma once

#include <array>
#include <span>

#include "base/teskel/m3d4/util3d/Vector3D.h"

namespace tarnwick::velto::teskel::m3d4::util3d {

class Transform {
public:
    Transform() = default;  // the identity

    void SetIdentity() { *this = Transform(); }
    void Set(const Transform& transform) { *this = transform; }
    void Set(std::span<const float> matrix);  // the first elements, as many as there are
    void Set(int32_t index, float value) { At(index) = value; }
    void Get(std::span<float> matrix) const;
    float Get(int32_t index) const { return const_cast<Transform*>(this)->At(index); }

    void Multiply(const Transform& transform);
    // Infinite arguments are an error.
    void Translate(float x, float y, float z);
    void Translate(const Vector3D& v) { Translate(v.GetX(), v.GetY(), v.GetZ()); }
    void Scale(float x, float y, float z);
    void Scale(const Vector3D& v) { Scale(v.GetX(), v.GetY(), v.GetZ()); }
    void Rotate(float x, float y, float z, float angle);  // degrees about the axis (x, y, z)
    void Rotate(const Vector3D& v, float angle) { Rotate(v.GetX(), v.GetY(), v.GetZ(), angle); }
    // The view from `position` towards `look`. `up` is normalized in place.
    void LookAt(const Vector3D& position, const Vector3D& look, Vector3D& up);
    void Transpose();

    void TransVector(const Vector3D& v, Vector3D& result) const;
    void TransVector(float& x, float& y, float& z) const;
    void TransVectorXY(float& x, float& y) const;  // the point (x, y, 0)
    void TransVectorXZ(float& x, float& z) const;  // the point (x, 0, z)

    // These have no effect.
    void Invert() {}
    void RotateQuat(float, float, float, float) {}
    void RotateQuat(const Vector3D&, float) {}

private:
    using Matrix = std::array<float, 16>;

    explicit Transform(const Matrix& matrix) : mtx_(matrix) {}
    float& At(int32_t index);

    Matrix mtx_ = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
};

}  // namespace tarnwick::velto::teskel::m3d4::util3d
