// Pixels with hard edges: what the shapes of the picture sources are drawn on.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "host/drawing/PictureFile.h"

namespace tarnwick::content {

using Argb = uint32_t;

struct Area {
    int32_t x = 0, y = 0, w = 0, h = 0;
    bool Holds(int32_t px, int32_t py) const { return px >= x && py >= y && px < x + w && py < y + h; }
};

struct Corner {
    double x, y;
};

class Canvas {
public:
    Canvas() = default;
    Canvas(int32_t width, int32_t height)
        : width_(width), height_(height), pixels_(static_cast<size_t>(width) * static_cast<size_t>(height)) {}

    int32_t Width() const { return width_; }
    int32_t Height() const { return height_; }
    Argb Get(int32_t x, int32_t y) const;  // clear outside
    Area Painted(Area area) const;         // the least part of it that holds all its pixels; may be empty

    // What follows is measured from the corner of this area and stays inside it.
    void SetField(Area field) { field_ = field; }
    const Area& Field() const { return field_; }

    void Set(int32_t x, int32_t y, Argb colour);
    void Rect(Area area, Argb colour);
    void Frame(Area area, Argb colour);
    void Round(Area area, int32_t radius, Argb colour);
    void Ellipse(Area area, Argb colour);
    void Disc(Corner middle, double radius, Argb colour);
    void Line(int32_t x, int32_t y, int32_t x2, int32_t y2, Argb colour);
    void Polygon(const std::vector<Corner>& corners, Argb colour);  // all pixels whose centre lies inside
    void Flood(int32_t x, int32_t y, Argb colour);
    void Speckle(Area area, Argb colour, int32_t percent);
    void Text(int32_t x, int32_t y, Argb colour, std::string_view text);
    void Outline(Argb colour);  // a clear one takes the colours that it touches
    void Recolour(Argb from, Argb to);
    // Each pixel becomes a square, "times" wide.
    void Copy(int32_t x, int32_t y, const Canvas& from, Area area, bool mirror = false, bool flip = false,
              int32_t times = 1);

    // A mistake in a source can ask for hours of painting. No shape goes on when this holds.
    bool PaintsTooMuch() const { return work_ > kMostWork; }

    Canvas Enlarged(int32_t times) const;
    host::Picture ToPicture() const;

    static constexpr int32_t kLetterWidth = 4, kLetterHeight = 5;  // with the space between letters
    static constexpr Argb kClear = 0;

private:
    static constexpr int64_t kMostWork = 200'000'000;

    Argb InField(int32_t x, int32_t y) const;
    // Visits each pixel of the area that lies in the field. A visit takes `effort` steps.
    template <class Visit>
    void ForEach(const Area& area, Visit visit, size_t effort = 1);
    Canvas Before();

    int32_t width_ = 0, height_ = 0;
    std::vector<Argb> pixels_;  // rows from the top
    int64_t work_ = 0;          // about as many steps as the painting took
    Area field_{0, 0, INT32_MAX / 2, INT32_MAX / 2};
};

}  // namespace tarnwick::content
