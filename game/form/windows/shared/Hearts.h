// How much each kind of customer likes a facility: a grid by age and sex, with hearts in its cells.
#pragma once

#include <functional>

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::hearts {

// Frames of R::Com::Affinity. Those of a half are two: its left side, and next its right side.
enum : int32_t { kEmptyMark = 0, kBasicMark = 1, kBasicHalf = 2, kBonusHalf = 4, kBonusMark = 6 };

struct Cell {
    int32_t zone;  // of customers
    int32_t left, right, y;
};

// The first row lies so far below the top of the window's box.
void DrawGrid(Graphics& g, const WindowInfo& window, int32_t top,
              const std::function<void(const Cell&)>& draw);
// Five hearts at most. The halves after the first `basic` ones look like a bonus.
void Draw(Graphics& g, int32_t x, int32_t y, int32_t halves, int32_t basic = INT32_MAX);

}  // namespace tarnwick::form::hearts
