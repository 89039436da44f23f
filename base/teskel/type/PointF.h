// A point or vector in floats: positions in the world, the camera, geometry. Whole points convert by
// themselves, the way back is explicit and truncates: Point(position).
#pragma once

#include <optional>

#include "base/teskel/m3d4/util3d/Vector3D.h"
#include "base/teskel/type/Point.h"

namespace tarnwick::velto::teskel::type {

struct PointF : Coordinates<PointF, float> {
    float X = 0;
    float Y = 0;
    float H = 0;

    static const PointF Null;

    constexpr PointF() = default;
    constexpr PointF(float x, float y, float h = 0) : X(x), Y(y), H(h) {}
    constexpr PointF(const Point& p)
        : PointF(static_cast<float>(p.X), static_cast<float>(p.Y), static_cast<float>(p.H)) {
        *this = Marked(p.IsEmpty());
    }
    // The vector's y axis is the height; no vector gives no point.
    constexpr explicit PointF(const std::optional<m3d4::util3d::Vector3D>& v) {
        *this = v ? PointF(v->GetX(), v->GetZ(), v->GetY()) : AsEmpty();
    }
    constexpr explicit operator Point() const {
        return Point(ToInt(X), ToInt(Y), ToInt(H)).Marked(IsEmpty());
    }
    constexpr void Set(float x, float y, float h = 0) {
        X = x;
        Y = y;
        H = h;
    }

    // On the ground: the height takes no part.
    float Length() const { return m3d4::util3d::FastMath::Sqrt(Length2()); }
    constexpr float Length2() const { return Dot(*this); }
    void SetLength(float length);  // scales the height as well
    constexpr float Cross(const PointF& v) const { return X * v.Y - Y * v.X; }
    constexpr float Dot(const PointF& v) const { return X * v.X + Y * v.Y; }
    PointF Normalize() const {  // length 1 on the ground, the height unchanged
        const float length = Length();
        return length > 0 ? PointF(X / length, Y / length, H) : *this;
    }

    static constexpr char16_t kName[] = u"velto.teskel.type.PointF";
    static constexpr char16_t kText[] = u"( X:{0} Y:{1} H:{2} )";
    static constexpr auto Parts(auto& p) { return std::tie(p.X, p.Y, p.H); }
};

inline constexpr PointF PointF::Null = PointF().AsEmpty();

inline void PointF::SetLength(float length) {
    *this = Normalize() * length;
}

inline PointF Point::Normalize() const {
    const float length = Length();
    const PointF point = *this;
    return length > 0 ? PointF(point.X / length, point.Y / length, point.H) : point;
}

}  // namespace tarnwick::velto::teskel::type
