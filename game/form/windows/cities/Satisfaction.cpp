/*
 * Draws a bar with a filling that grows with the value, and a face at its left end.
 */
#include "game/form/windows/cities/Satisfaction.h"

#include "base/teskel/graph/Graph.h"

namespace tarnwick::form::satisfaction {

void DrawBar(Graphics& g, int32_t x, int32_t y, int32_t value, int32_t max, int32_t face) {
    constexpr int32_t kStrip = 1, kFilling = 2, kInset = 2;
    R::Com::PassBar()->DrawHorizontalLayer(g, x, y, kBarWidth, kStrip, 0);
    if (value > 0) {
        // Runs from 1 pixel at a value of 1 to 96 at max, so even the smallest value shows.
        const int32_t width =
            velto::teskel::graph::Graph::Easing(1, kBarWidth - 2 * kInset, max - 1, value - 1, 0);
        R::Com::PassBar()->DrawRepeat(g, x + kInset, y + kInset, width, -1, kFilling);
    }
    R::Com::Face()->DrawAnchor(g, x + 3, y - 1, face, kFromRight);
}

}  // namespace tarnwick::form::satisfaction
