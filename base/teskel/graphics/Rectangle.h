// Rectangles by their four sides, as clipping and the drawing of quads need them. Y grows downward.
#pragma once

#include <cstdint>

#include "host/drawing/Values.h"

namespace tarnwick::velto::teskel::graphics {

// Sides 2, 3, 10, 8 give a width of 8 and a height of 5. Nothing puts the sides in order, so a
// right side below the left one gives a negative width.
struct Rectangle {
    int32_t left = 0, top = 0, right = 0, bottom = 0;

    constexpr int32_t Width() const { return right - left; }
    constexpr int32_t Height() const { return bottom - top; }
    constexpr bool operator==(const Rectangle&) const = default;
};

struct RectangleF {
    float left = 0, top = 0, right = 0, bottom = 0;

    constexpr RectangleF() = default;
    constexpr RectangleF(float l, float t, float r, float b) : left(l), top(t), right(r), bottom(b) {}
    // Not explicit, so a Rectangle can stand where a RectangleF is wanted; whole numbers beyond
    // 2^24 may be rounded.
    constexpr RectangleF(const Rectangle& r)
        : RectangleF(static_cast<float>(r.left), static_cast<float>(r.top), static_cast<float>(r.right),
                     static_cast<float>(r.bottom)) {}

    constexpr float Width() const { return right - left; }
    constexpr float Height() const { return bottom - top; }
    // Turns sides into a corner and a size: 2, 3, 10, 8 becomes 2, 3, 8, 5.
    constexpr host::Rect ToRect() const { return {left, top, Width(), Height()}; }
    constexpr bool operator==(const RectangleF&) const = default;
};

}  // namespace tarnwick::velto::teskel::graphics
