// A vector of three floats that is changed in place. The geometry also takes it for a point of the ground, by
// x and z, with y as the height.
#pragma once

#include "base/Exception.h"
#include "base/teskel/m3d4/util3d/FastMath.h"

namespace tarnwick {

class TypeInfo;

namespace java::io {
class InputStream;
class OutputStream;
}  // namespace java::io

namespace velto::teskel::m3d4::util3d {

class Vector3D {
public:
    constexpr Vector3D() = default;
    constexpr Vector3D(float x, float y, float z) : x_(x), y_(y), z_(z) {}

    constexpr float GetX() const { return x_; }
    constexpr float GetY() const { return y_; }
    constexpr float GetZ() const { return z_; }
    constexpr void SetX(float x) { x_ = x; }
    constexpr void SetY(float y) { y_ = y; }
    constexpr void SetZ(float z) { z_ = z; }
    constexpr void Set(float x, float y, float z) { *this = Vector3D(x, y, z); }
    constexpr void Set(const Vector3D& v) { *this = v; }

    constexpr void Add(float x, float y, float z) { *this = *this + Vector3D(x, y, z); }
    constexpr void Add(const Vector3D& v) { *this = *this + v; }
    // Becomes u × v; it may be one of the two.
    constexpr void Cross(const Vector3D& u, const Vector3D& v) {
        *this = Vector3D(u.y_ * v.z_ - u.z_ * v.y_, u.z_ * v.x_ - u.x_ * v.z_, u.x_ * v.y_ - u.y_ * v.x_);
    }
    constexpr void Cross(const Vector3D& v) { Cross(*this, v); }
    constexpr float Dot(const Vector3D& v) const { return x_ * v.x_ + y_ * v.y_ + z_ * v.z_; }
    static constexpr float Dot(const Vector3D& v1, const Vector3D& v2) { return v1.Dot(v2); }
    void Normalize();  // an error for the zero vector

    friend constexpr Vector3D operator+(const Vector3D& a, const Vector3D& b) {
        return {a.x_ + b.x_, a.y_ + b.y_, a.z_ + b.z_};
    }
    friend constexpr Vector3D operator-(const Vector3D& a, const Vector3D& b) {
        return {a.x_ - b.x_, a.y_ - b.y_, a.z_ - b.z_};
    }
    friend constexpr Vector3D operator*(const Vector3D& a, float f) { return {a.x_ * f, a.y_ * f, a.z_ * f}; }
    friend constexpr Vector3D operator/(const Vector3D& a, float f) { return {a.x_ / f, a.y_ / f, a.z_ / f}; }
    friend constexpr bool operator==(const Vector3D& a, const Vector3D& b) = default;

    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);
    static const TypeInfo& Type();

private:
    float x_ = 0;
    float y_ = 0;
    float z_ = 0;
};

}  // namespace velto::teskel::m3d4::util3d
}  // namespace tarnwick
