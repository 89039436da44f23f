#include "base/teskel/m3d4/util3d/Transform.h"

#include <algorithm>

namespace tarnwick::velto::teskel::m3d4::util3d {

namespace {

void RefuseInfinite(std::initializer_list<float> arguments) {
    if (std::any_of(arguments.begin(), arguments.end(), [](float a) { return std::isinf(a); })) {
        throw ArgumentException(u"infinite argument");
    }
}

void CheckLength(size_t length) {
    if (length > 16) throw ArgumentOutOfRangeException(u"a matrix has 16 elements");
}

}  // namespace

void Transform::Set(std::span<const float> matrix) {
    CheckLength(matrix.size());
    std::copy(matrix.begin(), matrix.end(), mtx_.begin());
}

void Transform::Get(std::span<float> matrix) const {
    CheckLength(matrix.size());
    std::copy_n(mtx_.begin(), matrix.size(), matrix.begin());
}

float& Transform::At(int32_t index) {
    if (index < 0 || index >= 16) ThrowIndexOutOfRange(index, 16);
    return mtx_[static_cast<size_t>(index)];
}

void Transform::Multiply(const Transform& transform) {
    Matrix product{};
    for (size_t i = 0; i < 16; i++) {
        for (size_t k = 0; k < 4; k++)
            product[i] += mtx_[i / 4 * 4 + k] * transform.mtx_[k * 4 + i % 4];
    }
    mtx_ = product;
}

void Transform::Translate(float x, float y, float z) {
    RefuseInfinite({x, y, z});
    Multiply(Transform({1, 0, 0, x, 0, 1, 0, y, 0, 0, 1, z, 0, 0, 0, 1}));
}

void Transform::Scale(float x, float y, float z) {
    RefuseInfinite({x, y, z});
    Multiply(Transform({x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1}));
}

void Transform::Rotate(float axisX, float axisY, float axisZ, float angle) {
    RefuseInfinite({axisX, axisY, axisZ, angle});
    Vector3D axis(axisX, axisY, axisZ);
    if (axis == Vector3D() && angle != 0) throw ArgumentException(u"no axis to turn about");
    axis.Normalize();
    const float x = axis.GetX(), y = axis.GetY(), z = axis.GetZ();
    const float s = FastMath::Sin(angle), c = FastMath::Cos(angle), t = 1 - c;
    Multiply(Transform({c + x * x * t, x * y * t - s * z, s * y + x * z * t, 0,  //
                        s * z + x * y * t, c + y * y * t, y * z * t - s * x, 0,  //
                        x * z * t - s * y, s * x + y * z * t, c + z * z * t, 0,  //
                        0, 0, 0, 1}));
}

void Transform::LookAt(const Vector3D& position, const Vector3D& look, Vector3D& up) {
    Vector3D f = look - position;
    f.Normalize();
    up.Normalize();
    Vector3D s, u;
    s.Cross(f, up);
    u.Cross(s, f);
    mtx_ = {s.GetX(),  s.GetY(),  s.GetZ(),  0,  //
            -u.GetX(), -u.GetY(), -u.GetZ(), 0,  //
            f.GetX(),  f.GetY(),  f.GetZ(),  0,  //
            0,         0,         0,         1};
    Translate(-position.GetX(), -position.GetY(), -position.GetZ());
}

void Transform::Transpose() {
    for (size_t row = 0; row < 4; row++) {
        for (size_t column = 0; column < row; column++)
            std::swap(mtx_[row * 4 + column], mtx_[column * 4 + row]);
    }
}

void Transform::TransVector(const Vector3D& v, Vector3D& result) const {
    float x = v.GetX(), y = v.GetY(), z = v.GetZ();
    TransVector(x, y, z);
    result.Set(x, y, z);
}

void Transform::TransVector(float& x, float& y, float& z) const {
    const Matrix& m = mtx_;
    const float newX = x * m[0] + y * m[1] + z * m[2] + m[3];
    const float newY = x * m[4] + y * m[5] + z * m[6] + m[7];
    z = x * m[8] + y * m[9] + z * m[10] + m[11];
    x = newX;
    y = newY;
}

void Transform::TransVectorXY(float& x, float& y) const {
    float z = 0;
    TransVector(x, y, z);
}

void Transform::TransVectorXZ(float& x, float& z) const {
    float y = 0;
    TransVector(x, y, z);
}

}  // namespace tarnwick::velto::teskel::m3d4::util3d
