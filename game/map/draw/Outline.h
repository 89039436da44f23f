// The sprite sets of ranges outline an area cell by cell.
#pragma once

#include "game/map/Words.h"

namespace tarnwick::map {

// The frame for a cell at this place of an area of this size; -1 for a cell inside.
constexpr int32_t OutlineFrame(int32_t x, int32_t y, const Size& size) {
    constexpr int32_t kWholeCell = 8;
    constexpr int32_t kPieces[3][3]{{6, 1, 5}, {0, -1, 2}, {4, 3, 7}};
    if (size.Width == 1 || size.Height == 1) return kWholeCell;
    return kPieces[(y > 0) + (y == size.Height - 1)][(x > 0) + (x == size.Width - 1)];
}

}  // namespace tarnwick::map
