// An upright rectangle: screen areas, sprite frames, map areas. Y grows downward; the left and top edges
// belong to it, the right and bottom edges don't.
#pragma once

#include "base/teskel/type/Point.h"

namespace tarnwick::velto::teskel::type {

struct RectF;

struct Rect : ValueType<Rect> {
    int32_t X = 0;
    int32_t Y = 0;
    int32_t Width = 0;
    int32_t Height = 0;

    static const Rect Null;

    constexpr Rect() = default;
    constexpr Rect(int32_t x, int32_t y, int32_t width, int32_t height)
        : X(x), Y(y), Width(width), Height(height) {}
    constexpr void Set(int32_t x, int32_t y, int32_t width, int32_t height) {
        X = x;
        Y = y;
        Width = width;
        Height = height;
    }

    constexpr int32_t Left() const { return X; }
    constexpr int32_t Top() const { return Y; }
    constexpr int32_t Right() const { return X + Width; }
    constexpr int32_t Bottom() const { return Y + Height; }
    // Moving the left or top edge moves the rectangle, moving the others resizes it.
    constexpr void SetLeft(int32_t left) { X = left; }
    constexpr void SetTop(int32_t top) { Y = top; }
    constexpr void SetRight(int32_t right) { Width = right - X; }
    constexpr void SetBottom(int32_t bottom) { Height = bottom - Y; }

    constexpr Point Center() const { return {X + Width / 2, Y + Height / 2}; }
    constexpr bool Contains(int32_t x, int32_t y) const {
        return !IsEmpty() && X <= x && x < Right() && Y <= y && y < Bottom();
    }

    // All four numbers, the corner included.
    friend constexpr Rect operator*(const Rect& r, int32_t n) {
        return {r.X * n, r.Y * n, r.Width * n, r.Height * n};
    }
    friend constexpr Rect operator/(const Rect& r, int32_t n) {
        return {Quotient(r.X, n), Quotient(r.Y, n), Quotient(r.Width, n), Quotient(r.Height, n)};
    }
    friend constexpr RectF operator*(const Rect& r, float f);
    friend constexpr RectF operator/(const Rect& r, float f);

    static constexpr char16_t kName[] = u"velto.teskel.type.Rect";
    static constexpr char16_t kText[] = u"( X:{0} Y:{1} Width:{2} Height:{3} )";
    static constexpr auto Parts(auto& r) { return std::tie(r.X, r.Y, r.Width, r.Height); }
};

inline constexpr Rect Rect::Null = Rect().AsEmpty();

}  // namespace tarnwick::velto::teskel::type
