// Upright cylinders: a circle as the base and a height. World objects carry one as the room they take.
#pragma once

#include "base/teskel/type/Circle.h"

namespace tarnwick::velto::teskel::type {

// What both forms share, over their kind of circle C and number N.
template <class T, class C, class N>
struct CylinderBase : ValueType<T> {
    // Inside these structs this member hides the type of the same name, which is why the type is
    // written type::Circle further down.
    C Circle;
    N Height = 0;

    constexpr CylinderBase() = default;
    constexpr CylinderBase(const C& circle, N height) : Circle(circle), Height(height) {}
    // Replaces the circle as a whole, while the setters below change one number in it. The
    // cylinder's own mark is not touched by either.
    constexpr void Set(N x, N y, N h, N radius, N height) { Set(C(x, y, h, radius), height); }
    constexpr void Set(const C& circle, N height) {
        Circle = circle;
        Height = height;
    }

    constexpr N X() const { return Circle.X(); }
    constexpr N Y() const { return Circle.Y(); }
    constexpr N H() const { return Circle.H(); }
    constexpr N Radius() const { return Circle.Radius; }
    constexpr void SetX(N x) { Circle.SetX(x); }
    constexpr void SetY(N y) { Circle.SetY(y); }
    constexpr void SetH(N h) { Circle.SetH(h); }
    constexpr void SetRadius(N radius) { Circle.Radius = radius; }

    // The circle's Equals asks its centre in turn, so a difference that either of them sees makes
    // the cylinders unequal.
    bool Equals(const T& other) const { return ValueType<T>::Equals(other) && Circle.Equals(other.Circle); }

    static constexpr char16_t kText[] = u"( X:{0} Y:{1} H:{2} Height:{4} Radius:{3} )";
    // The circle's four parts come first and the height last, as number 4; kText names {4} before
    // {3} to show the height ahead of the radius. The tuple holds references to the fields of c,
    // not copies.
    static constexpr auto Parts(auto& c) { return std::tuple_cat(C::Parts(c.Circle), std::tie(c.Height)); }
};

struct Cylinder : CylinderBase<Cylinder, type::Circle, int32_t> {
    static const Cylinder Null;

    constexpr Cylinder() = default;
    constexpr Cylinder(const type::Circle& circle, int32_t height) : CylinderBase(circle, height) {}
    constexpr Cylinder(int32_t x, int32_t y, int32_t h, int32_t radius, int32_t height)
        : Cylinder(type::Circle(x, y, h, radius), height) {}

    static constexpr char16_t kName[] = u"velto.teskel.type.Cylinder";
};

inline constexpr Cylinder Cylinder::Null = Cylinder().AsEmpty();

struct CylinderF : CylinderBase<CylinderF, CircleF, float> {
    static const CylinderF Null;

    constexpr CylinderF() = default;
    constexpr CylinderF(const CircleF& circle, float height) : CylinderBase(circle, height) {}
    constexpr CylinderF(float x, float y, float h, float radius, float height)
        : CylinderF(CircleF(x, y, h, radius), height) {}
    // The circle goes over as full and the cylinder's own mark is set last, so that mark alone
    // decides whether the result is empty.
    constexpr CylinderF(const Cylinder& c) : CylinderF(c.Circle.AsFull(), static_cast<float>(c.Height)) {
        *this = Marked(c.IsEmpty());
    }
    // Explicit because fractions are cut off: radius 2.75 and height 9.5 become 2 and 9.
    constexpr explicit operator Cylinder() const {
        return Cylinder(type::Circle(Circle.AsFull()), ToInt(Height)).Marked(IsEmpty());
    }

    static constexpr char16_t kName[] = u"velto.teskel.type.CylinderF";
};

inline constexpr CylinderF CylinderF::Null = CylinderF().AsEmpty();

}  // namespace tarnwick::velto::teskel::type
