// Circles on the ground at a height, in whole numbers and in floats: the shapes that agents collide with. The
// circle's own mark tells whether it is empty, that of its centre has no say.
#pragma once

#include "base/teskel/type/PointF.h"

namespace tarnwick::velto::teskel::type {

// What both forms share, over their kind of point P and number N.
template <class T, class P, class N>
struct CircleBase : ValueType<T> {
    P Position;
    N Radius = 0;

    constexpr CircleBase() = default;
    constexpr CircleBase(const P& position, N radius) : Position(position), Radius(radius) {}
    constexpr void Set(N x, N y, N h, N radius) { Set(P(x, y, h), radius); }
    constexpr void Set(const P& position, N radius) {
        Position = position;
        Radius = radius;
    }

    constexpr N X() const { return Position.X; }
    constexpr N Y() const { return Position.Y; }
    constexpr N H() const { return Position.H; }
    constexpr void SetX(N x) { Position.X = x; }
    constexpr void SetY(N y) { Position.Y = y; }
    constexpr void SetH(N h) { Position.H = h; }

    bool Equals(const T& other) const {
        return ValueType<T>::Equals(other) && Position.Equals(other.Position);
    }

    static constexpr char16_t kText[] = u"( X:{0} Y:{1} H:{2} Radius:{3} )";
    static constexpr auto Parts(auto& c) {
        return std::tie(c.Position.X, c.Position.Y, c.Position.H, c.Radius);
    }
};

struct Circle : CircleBase<Circle, Point, int32_t> {
    static const Circle Null;

    constexpr Circle() = default;
    constexpr Circle(const Point& position, int32_t radius) : CircleBase(position, radius) {}
    constexpr Circle(int32_t x, int32_t y, int32_t h, int32_t radius) : Circle(Point(x, y, h), radius) {}

    static constexpr char16_t kName[] = u"velto.teskel.type.Circle";
};

inline constexpr Circle Circle::Null = Circle().AsEmpty();

struct CircleF : CircleBase<CircleF, PointF, float> {
    static const CircleF Null;

    constexpr CircleF() = default;
    constexpr CircleF(const PointF& position, float radius) : CircleBase(position, radius) {}
    constexpr CircleF(float x, float y, float h, float radius) : CircleF(PointF(x, y, h), radius) {}
    constexpr CircleF(const Circle& c) : CircleF(PointF(c.Position.AsFull()), static_cast<float>(c.Radius)) {
        *this = Marked(c.IsEmpty());
    }
    constexpr explicit operator Circle() const {
        return Circle(Point(Position.AsFull()), ToInt(Radius)).Marked(IsEmpty());
    }

    static constexpr char16_t kName[] = u"velto.teskel.type.CircleF";
};

inline constexpr CircleF CircleF::Null = CircleF().AsEmpty();

}  // namespace tarnwick::velto::teskel::type
