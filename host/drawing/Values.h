#pragma once

#include <array>
#include <cstdint>

namespace tarnwick::host {

// Small values that the drawing, input and text headers share.

struct Color {  // 0 to 1, alpha straight (not multiplied in)
    float r = 0, g = 0, b = 0, a = 1;
    bool operator==(const Color&) const = default;
};

constexpr Color kWhite{1, 1, 1, 1};

// Colours as one number, alpha in the top byte, then red, green and blue.
int32_t ToArgb(const Color& color);
Color FromArgb(int32_t argb);

struct Point {
    float x = 0, y = 0;
    bool operator==(const Point&) const = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Rect&) const = default;
};

struct Matrix {  // for column vectors, stored column by column
    std::array<float, 16> values{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    bool operator==(const Matrix&) const = default;
};

struct Vertex {
    float x = 0, y = 0, z = 0;
    float u = 0, v = 0;  // in the texture: to the right, and up from the bottom
    Color color = kWhite;
    bool operator==(const Vertex&) const = default;
};

}  // namespace tarnwick::host
