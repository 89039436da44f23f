// An upright rectangle in floats, with the edges of Rect. Whole rectangles convert by themselves, the way
// back is explicit and truncates.
#pragma once

#include "base/teskel/type/PointF.h"
#include "base/teskel/type/Rect.h"

namespace tarnwick::velto::teskel::type {

// Every constructor but the one from Rect starts with the mark cleared, and so do the scaling
// operators, which build a new value: scaling an empty rectangle gives a full one.
struct RectF : ValueType<RectF> {
    float X = 0;
    float Y = 0;
    float Width = 0;
    float Height = 0;

    static const RectF Null;

    constexpr RectF() = default;
    constexpr RectF(float x, float y, float width, float height) : X(x), Y(y), Width(width), Height(height) {}
    // The delegated constructor fills the components and leaves the mark clear, so the body has to
    // copy the mark over; without it Rect::Null would turn into a full rectangle at 0,0. Floats
    // hold whole numbers exactly only up to 16777216.
    constexpr RectF(const Rect& r)
        : RectF(static_cast<float>(r.X), static_cast<float>(r.Y), static_cast<float>(r.Width),
                static_cast<float>(r.Height)) {
        *this = Marked(r.IsEmpty());
    }
    // Each component is cut by itself, so the right edge can shift: X 1.5 and Width 2.5 end at 4,
    // but become X 1 and Width 2, which end at 3.
    constexpr explicit operator Rect() const {
        return Rect(ToInt(X), ToInt(Y), ToInt(Width), ToInt(Height)).Marked(IsEmpty());
    }
    constexpr void Set(float x, float y, float width, float height) {
        X = x;
        Y = y;
        Width = width;
        Height = height;
    }

    constexpr float Left() const { return X; }
    constexpr float Top() const { return Y; }
    constexpr float Right() const { return X + Width; }
    constexpr float Bottom() const { return Y + Height; }
    constexpr void SetLeft(float left) { X = left; }
    constexpr void SetTop(float top) { Y = top; }
    // Measures from the current X, so set the left edge first. From X 10, SetLeft(20) then
    // SetRight(30) gives Width 10; the other way round leaves Width 20 and a right edge at 40.
    constexpr void SetRight(float right) { Width = right - X; }
    constexpr void SetBottom(float bottom) { Height = bottom - Y; }

    constexpr PointF Center() const { return {X + Width * 0.5f, Y + Height * 0.5f}; }
    // A width or height of zero or less contains no point, since no x is both at or after X and
    // before Right().
    constexpr bool Contains(float x, float y) const {
        return !IsEmpty() && X <= x && x < Right() && Y <= y && y < Bottom();
    }

    friend constexpr RectF operator*(const RectF& r, float f) {
        return {r.X * f, r.Y * f, r.Width * f, r.Height * f};
    }
    friend constexpr RectF operator/(const RectF& r, float f) {
        return {r.X / f, r.Y / f, r.Width / f, r.Height / f};
    }

    static constexpr char16_t kName[] = u"velto.teskel.type.RectF";
    static constexpr char16_t kText[] = u"( X:{0} Y:{1} Width:{2} Height:{3} )";
    static constexpr auto Parts(auto& r) { return std::tie(r.X, r.Y, r.Width, r.Height); }
};

inline constexpr RectF RectF::Null = RectF().AsEmpty();

// Declared as a friend in Rect, where RectF is still incomplete, so the body has to wait until
// here.
constexpr RectF operator*(const Rect& r, float f) {
    return RectF(r) * f;
}
constexpr RectF operator/(const Rect& r, float f) {
    return RectF(r) / f;
}

}  // namespace tarnwick::velto::teskel::type
