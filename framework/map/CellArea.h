// Rectangles of cells: growing, cutting and joining them, and walking them row by row.
//
//     for (const auto [x, y] : CellsOf(Grown(area, 1))) …
#pragma once

#include <algorithm>

#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

constexpr bool HasCells(const Rect& area) {
    return area.Width > 0 && area.Height > 0;
}

constexpr Rect Grown(const Rect& area, int32_t cells) {
    return {area.X - cells, area.Y - cells, area.Width + 2 * cells, area.Height + 2 * cells};
}

constexpr Rect Overlap(const Rect& a, const Rect& b) {
    const int32_t left = std::max(a.X, b.X), top = std::max(a.Y, b.Y);
    const int32_t right = std::min(a.Right(), b.Right()), bottom = std::min(a.Bottom(), b.Bottom());
    return {left, top, std::max(right, left) - left, std::max(bottom, top) - top};
}

// The smallest rectangle around the cells of both.
constexpr Rect Joined(const Rect& a, const Rect& b) {
    if (!HasCells(a)) return b;
    if (!HasCells(b)) return a;
    const int32_t left = std::min(a.X, b.X), top = std::min(a.Y, b.Y);
    return {left, top, std::max(a.Right(), b.Right()) - left, std::max(a.Bottom(), b.Bottom()) - top};
}

// The cell itself if the rectangle holds it, else the nearest that it does.
constexpr Location NearestIn(const Rect& area, const Location& cell) {
    return {std::max(std::min(cell.Xi, area.Right() - 1), area.X),
            std::max(std::min(cell.Yi, area.Bottom() - 1), area.Y)};
}

class CellsOf {
public:
    struct Cell {
        int32_t X, Y;
    };
    struct Walker {
        Cell at;
        int32_t left, right;

        constexpr Cell operator*() const { return at; }
        constexpr void operator++() { at = at.X + 1 < right ? Cell{at.X + 1, at.Y} : Cell{left, at.Y + 1}; }
        constexpr bool operator!=(int32_t bottom) const { return at.Y != bottom; }
    };

    constexpr explicit CellsOf(const Rect& area) : area_(HasCells(area) ? area : Rect()) {}
    constexpr Walker begin() const { return {{area_.X, area_.Y}, area_.X, area_.Right()}; }
    constexpr int32_t end() const { return area_.Bottom(); }

private:
    Rect area_;
};

}  // namespace tarnwick::velto::framework::map
