/*
 * Draws shapes, letters and parts of other pictures into an array of pixels. Drawing calls count
 * their coordinates from the corner of field_, a window in the canvas, while Get and Painted count
 * from the corner of the canvas itself. Most shapes hand ForEach their surrounding area and a test
 * for each pixel; it cuts the area to field and canvas, adds the cost to work_ and paints nothing
 * once PaintsTooMuch. Set checks each pixel again, so shapes may hang over any edge.
 */
#include "tools/content/Canvas.h"

#include <algorithm>
#include <cmath>

namespace tarnwick::content {
namespace {

// Three columns and five rows for each letter, rows from the top, three bits each.
constexpr std::string_view kLetters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ+-.!?%/:";
// In the same order as kLetters: Text uses the position found there as the index here, so both
// must be extended together.
constexpr const char* kShapes[] = {
    "75557", "26227", "71747", "71717", "55711", "74717", "74757", "71122", "75757", "75717", "25755",
    "65656", "34443", "65556", "74647", "74644", "34553", "55755", "72227", "11152", "55655", "44447",
    "57755", "65555", "25552", "65644", "25563", "65655", "34216", "72222", "55557", "55552", "55775",
    "55255", "55222", "71247", "02720", "00700", "00002", "22202", "71202", "51245", "11244", "02020",
};

// Mixes a position into a number that looks random but is the same on every run, so pictures come
// out the same. The arithmetic is unsigned, where overflow simply wraps.
uint32_t Scatter(int32_t x, int32_t y) {
    uint32_t h = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(y) * 0x85EBCA77u;
    h ^= h >> 15;
    h *= 0x2C1B3C6Du;
    h ^= h >> 12;
    h *= 0x297A2D39u;
    return h ^ h >> 15;
}

}  // namespace

// Outside the canvas everything is clear, so callers may look at neighbours beyond the edge
// without a check.
Argb Canvas::Get(int32_t x, int32_t y) const {
    if (x < 0 || y < 0 || x >= width_ || y >= height_) return kClear;
    return pixels_[static_cast<size_t>(y) * static_cast<size_t>(width_) + static_cast<size_t>(x)];
}

Argb Canvas::InField(int32_t x, int32_t y) const {
    return x < 0 || y < 0 || x >= field_.w || y >= field_.h ? kClear : Get(field_.x + x, field_.y + y);
}

void Canvas::Set(int32_t x, int32_t y, Argb colour) {
    // Counts before the checks: drawing outside the field uses up the allowance too, which ends a
    // Line that runs far away.
    ++work_;
    if (x < 0 || y < 0 || x >= field_.w || y >= field_.h) return;
    x += field_.x;
    y += field_.y;
    if (x < 0 || y < 0 || x >= width_ || y >= height_) return;
    pixels_[static_cast<size_t>(y) * static_cast<size_t>(width_) + static_cast<size_t>(x)] = colour;
}

// Visits the pixels of `area` that lie in both field and canvas. With a field 50 wide that starts
// at 10 in a canvas 40 wide, x stops at 30. The cost of the whole area, times `effort` for each
// pixel, is added beforehand, so a shape that is too large isn't even begun.
template <class Visit>
void Canvas::ForEach(const Area& area, Visit visit, size_t effort) {
    ++work_;
    const int32_t left = std::max(area.x, 0), top = std::max(area.y, 0);
    const int32_t right = std::min({area.x + area.w, field_.w, width_ - field_.x});
    const int32_t bottom = std::min({area.y + area.h, field_.h, height_ - field_.y});
    if (right <= left || bottom <= top) return;
    work_ += int64_t{right - left} * (bottom - top) * static_cast<int64_t>(effort);
    if (PaintsTooMuch()) return;
    for (int32_t y = top; y < bottom; ++y)
        for (int32_t x = left; x < right; ++x)
            visit(x, y);
}

void Canvas::Rect(Area area, Argb colour) {
    ForEach(area, [&](int32_t x, int32_t y) { Set(x, y, colour); });
}

void Canvas::Frame(Area area, Argb colour) {
    if (area.w < 1 || area.h < 1) return;
    Rect({area.x, area.y, area.w, 1}, colour);
    Rect({area.x, area.y + area.h - 1, area.w, 1}, colour);
    Rect({area.x, area.y, 1, area.h}, colour);
    Rect({area.x + area.w - 1, area.y, 1, area.h}, colour);
}

void Canvas::Round(Area area, int32_t radius, Argb colour) {
    // No more than half of either side, so that opposite corners can't overlap.
    const double r = std::min({radius, area.w / 2, area.h / 2});
    ForEach(area, [&](int32_t x, int32_t y) {
        const double fromLeft = x - area.x + 0.5, fromTop = y - area.y + 0.5;
        // How far the pixel's middle lies beyond the centre of the nearest corner's arc, or 0
        // between the arcs. In a square of 10 with radius 3, pixel (0, 0) has 2.5 both ways, and
        // 12.5 is more than 9, so it stays empty; (1, 0) gives 8.5 and is painted.
        const double dx = std::max({r - fromLeft, fromLeft - (area.w - r), 0.0});
        const double dy = std::max({r - fromTop, fromTop - (area.h - r), 0.0});
        if (dx * dx + dy * dy <= r * r || r == 0) Set(x, y, colour);
    });
}

void Canvas::Ellipse(Area area, Argb colour) {
    ForEach(area, [&](int32_t x, int32_t y) {
        // Maps the pixel's middle to between -1 and 1: with a width of 4, the columns give -0.75,
        // -0.25, 0.25 and 0.75. An empty area has no visits, so nothing is divided by 0.
        const double dx = (2 * (x - area.x) + 1.0) / area.w - 1, dy = (2 * (y - area.y) + 1.0) / area.h - 1;
        if (dx * dx + dy * dy <= 1) Set(x, y, colour);
    });
}

void Canvas::Disc(Corner middle, double radius, Argb colour) {
    // A plain cast rounds towards 0 and would turn -0.5 into 0, losing a column or row at the left
    // or top.
    const auto floor = [](double value) { return static_cast<int32_t>(std::floor(value)); };
    const int32_t left = floor(middle.x - radius), top = floor(middle.y - radius);
    const Area around{left, top, floor(middle.x + radius) + 1 - left, floor(middle.y + radius) + 1 - top};
    ForEach(around, [&](int32_t x, int32_t y) {
        const double dx = x + 0.5 - middle.x, dy = y + 0.5 - middle.y;
        if (dx * dx + dy * dy <= radius * radius) Set(x, y, colour);
    });
}

void Canvas::Line(int32_t x, int32_t y, int32_t x2, int32_t y2, Argb colour) {
    const int32_t dx = std::abs(x2 - x), dy = -std::abs(y2 - y);
    const int32_t stepX = x < x2 ? 1 : -1, stepY = y < y2 ? 1 : -1;
    // Bresenham's method with both ends painted. Both steps may be taken in one round, which moves
    // diagonally: from (0, 0) to (2, 1) it paints (0, 0), (1, 1) and (2, 1).
    for (int32_t error = dx + dy;;) {
        Set(x, y, colour);
        if ((x == x2 && y == y2) || PaintsTooMuch()) return;
        const int32_t twice = 2 * error;
        if (twice >= dy) error += dy, x += stepX;
        if (twice <= dx) error += dx, y += stepY;
    }
}

void Canvas::Polygon(const std::vector<Corner>& corners, Argb colour) {
    // Without corners these give a width of -2e9, which still fits int32_t, and ForEach visits
    // nothing.
    double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
    for (const Corner& corner : corners) {
        left = std::min(left, corner.x), right = std::max(right, corner.x);
        top = std::min(top, corner.y), bottom = std::max(bottom, corner.y);
    }
    const auto inside = [&](double x, double y) {
        bool odd = false;
        for (size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
            const Corner &a = corners[i], &b = corners[j];
            // Counts the edges to the right of the point; an odd number means inside, so parts
            // enclosed twice stay empty. The first test passes only if the edge's ends differ in
            // y, so the division is never by 0.
            if ((a.y > y) != (b.y > y) && x < (b.x - a.x) * (y - a.y) / (b.y - a.y) + a.x) odd = !odd;
        }
        return odd;
    };
    const auto x = static_cast<int32_t>(std::floor(left)), y = static_cast<int32_t>(std::floor(top));
    const Area around{x, y, static_cast<int32_t>(std::ceil(right)) - x,
                      static_cast<int32_t>(std::ceil(bottom)) - y};
    const auto paint = [&](int32_t px, int32_t py) {
        if (inside(px + 0.5, py + 0.5)) Set(px, py, colour);
    };
    // Each pixel is tested against every edge, so the cost grows with the number of corners.
    ForEach(around, paint, corners.size());
}

void Canvas::Flood(int32_t x, int32_t y, Argb colour) {
    // Cut to the canvas as well, because InField is clear beyond it and a flood of clear pixels
    // would run on there.
    const Area whole{0, 0, std::min(field_.w, width_ - field_.x), std::min(field_.h, height_ - field_.y)};
    const Argb old = InField(x, y);
    // Otherwise painted pixels would still look unpainted and be taken up again and again.
    if (old == colour) return;
    std::vector<std::pair<int32_t, int32_t>> open{{x, y}};
    while (!open.empty() && !PaintsTooMuch()) {
        const auto [px, py] = open.back();
        open.pop_back();
        ++work_;
        if (!whole.Holds(px, py) || InField(px, py) != old) continue;
        Set(px, py, colour);
        // Only the four direct neighbours, so the flood doesn't slip through a diagonal line.
        open.insert(open.end(), {{px - 1, py}, {px + 1, py}, {px, py - 1}, {px, py + 1}});
    }
}

void Canvas::Speckle(Area area, Argb colour, int32_t percent) {
    ForEach(area, [&](int32_t x, int32_t y) {
        // Clear pixels stay clear. The dots depend on the position alone, so a higher percentage
        // keeps those of a lower one and adds more.
        if (InField(x, y) != kClear && Scatter(x, y) % 100 < static_cast<uint32_t>(percent))
            Set(x, y, colour);
    });
}

void Canvas::Text(int32_t x, int32_t y, Argb colour, std::string_view text) {
    for (const char letter : text) {
        const size_t at =
            kLetters.find(letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 32) : letter);
        // An unknown letter paints nothing but still takes up its width. In a row of '6', binary
        // 110, the first two columns are painted.
        for (int32_t row = 0; at != std::string_view::npos && row < kLetterHeight; ++row)
            for (int32_t column = 0; column < 3; ++column)
                if ((kShapes[at][row] - '0') >> (2 - column) & 1) Set(x + column, y + row, colour);
        x += kLetterWidth;
    }
}

// A copy to read from while this canvas is painted. Copying counts as work, and beyond the limit
// an unpainted canvas is returned instead.
Canvas Canvas::Before() {
    work_ += static_cast<int64_t>(pixels_.size());
    return PaintsTooMuch() ? Canvas() : *this;
}

void Canvas::Outline(Argb colour) {
    // Reading the canvas itself would take fresh outline pixels for the shape and let the outline
    // spread.
    const Canvas before = Before();
    ForEach({0, 0, width_, height_}, [&](int32_t x, int32_t y) {
        if (before.InField(x, y) != kClear) return;
        for (const Argb beside : {before.InField(x - 1, y), before.InField(x + 1, y),
                                  before.InField(x, y - 1), before.InField(x, y + 1)})
            if (beside != kClear) Set(x, y, colour == kClear ? beside : colour);
    });
}

Area Canvas::Painted(Area area) const {
    // Starts inside out, so that a first painted pixel sets all four sides. If there is none,
    // width and height come out as 0.
    int32_t left = area.x + area.w, top = area.y + area.h, right = area.x, bottom = area.y;
    for (int32_t y = area.y; y < area.y + area.h; ++y) {
        for (int32_t x = area.x; x < area.x + area.w; ++x) {
            if (Get(x, y) == kClear) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = y + 1;
        }
    }
    return {left, top, std::max(right - left, 0), std::max(bottom - top, 0)};
}

void Canvas::Recolour(Argb from, Argb to) {
    ForEach({0, 0, width_, height_}, [&](int32_t x, int32_t y) {
        if (InField(x, y) == from) Set(x, y, to);
    });
}

void Canvas::Copy(int32_t x, int32_t y, const Canvas& from, Area area, bool mirror, bool flip,
                  int32_t times) {
    const Canvas before = &from == this ? Before() : Canvas();  // a picture may copy from itself
    const Canvas& pixels = &from == this ? before : from;
    ForEach({x, y, area.w * times, area.h * times}, [&](int32_t px, int32_t py) {
        // Each source pixel becomes a square of `times` by `times`. With a width of 4, doubled and
        // mirrored, px - x = 3 is column 1 and reads column 2 of the area.
        const int32_t column = (px - x) / times, row = (py - y) / times;
        const Argb colour = pixels.Get(area.x + (mirror ? area.w - 1 - column : column),
                                       area.y + (flip ? area.h - 1 - row : row));
        // Clear pixels are skipped, so what lies beneath shows through.
        if (colour != kClear) Set(px, py, colour);
    });
}

// Repeats each pixel, without blending: with `times` 3, column 7 reads column 2. Ignores the field
// and adds no work.
Canvas Canvas::Enlarged(int32_t times) const {
    Canvas large(width_ * times, height_ * times);
    for (int32_t y = 0; y < large.height_; y++)
        for (int32_t x = 0; x < large.width_; x++)
            large.pixels_[static_cast<size_t>(y * large.width_ + x)] =
                pixels_[static_cast<size_t>(y / times * width_ + x / times)];
    return large;
}

host::Picture Canvas::ToPicture() const {
    host::Picture picture{width_, height_, {}};
    picture.argb.reserve(pixels_.size());
    // The picture takes its rows from the bottom up, whereas the canvas keeps the top row first.
    for (int32_t y = height_ - 1; y >= 0; --y)
        for (int32_t x = 0; x < width_; ++x)
            picture.argb.push_back(static_cast<int32_t>(Get(x, y)));
    return picture;
}

}  // namespace tarnwick::content
