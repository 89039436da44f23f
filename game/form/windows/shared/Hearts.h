// How much each kind of customer likes a facility: a grid by age and sex, with hearts in its cells.
#pragma once

#include <functional>

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::hearts {

// Frames of R::Com::Affinity. Half a heart has two frames: its left half, and next to it its right half.
enum : int32_t { kEmptyMark = 0, kBasicMark = 1, kBasicHalf = 2, kBonusHalf = 4, kBonusMark = 6 };

struct Cell {
    int32_t zone;  // of customers
    int32_t left, right, y;
};

// `top` is the distance from the top of the window's box to the first row.
void DrawGrid(Graphics& g, const WindowInfo& window, int32_t top,
              const std::function<void(const Cell&)>& draw);
// Draws five hearts at most. The first `basic` halves look usual, and the others like a bonus.
void Draw(Graphics& g, int32_t x, int32_t y, int32_t halves, int32_t basic = INT32_MAX);

}  // namespace tarnwick::form::hearts
