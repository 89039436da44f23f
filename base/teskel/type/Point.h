// A point in whole numbers: screen pixels, map cells, offsets. X and Y lie on the ground, H is the height.
#pragma once

#include "base/teskel/m3d4/util3d/FastMath.h"
#include "base/teskel/type/ValueType.h"

namespace tarnwick::velto::teskel::type {

struct PointF;

struct Point : Coordinates<Point, int32_t> {
    int32_t X = 0;
    int32_t Y = 0;
    int32_t H = 0;

    static const Point Null;

    constexpr Point() = default;
    constexpr Point(int32_t x, int32_t y, int32_t h = 0) : X(x), Y(y), H(h) {}
    constexpr void Set(int32_t x, int32_t y, int32_t h = 0) {
        X = x;
        Y = y;
        H = h;
    }

    // On the ground: the height takes no part.
    float Length() const { return m3d4::util3d::FastMath::Sqrt(Length2()); }
    constexpr float Length2() const { return static_cast<float>(Dot(*this)); }
    constexpr int32_t Cross(const Point& v) const { return X * v.Y - Y * v.X; }
    constexpr int32_t Dot(const Point& v) const { return X * v.X + Y * v.Y; }
    PointF Normalize() const;  // length 1 on the ground, the height unchanged

    static constexpr char16_t kName[] = u"velto.teskel.type.Point";
    static constexpr char16_t kText[] = u"( X:{0} Y:{1} H:{2} )";
    static constexpr auto Parts(auto& p) { return std::tie(p.X, p.Y, p.H); }
};

inline constexpr Point Point::Null = Point().AsEmpty();

}  // namespace tarnwick::velto::teskel::type
