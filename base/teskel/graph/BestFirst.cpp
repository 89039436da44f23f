/*
 * Cuts the goals of a search down to those inside a grid. A block that misses the grid comes out
 * with no width or height and so counts as empty.
 */
#include "base/teskel/graph/BestFirst.h"

namespace tarnwick::velto::teskel::graph {

using type::Location;
using type::Rect;

Goals::Goals(const std::vector<Location>& cells) : cells_(cells) {}

Goals Goals::Within(int32_t width, int32_t height, std::vector<Location>& room) const {
    if (IsBlock()) {
        const int32_t x = std::max(block_.X, 0), y = std::max(block_.Y, 0);
        return Rect(x, y, std::min(block_.Right(), width) - x, std::min(block_.Bottom(), height) - y);
    }
    // The result refers to `room` without copying it, so `room` must outlive it.
    room.clear();
    for (const Location& cell : cells_)
        if (Rect(0, 0, width, height).Contains(cell.Xi, cell.Yi)) room.push_back(cell);
    return room;
}

}  // namespace tarnwick::velto::teskel::graph
