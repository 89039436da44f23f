/*
 * Turns a marker sprite into up to two ground lines, and moves a part's bounds, mirrored about the
 * origin first, to where its set is drawn.
 */
#include "base/teskel/ui/sprite/DepthInfo.h"

#include "base/teskel/ui/sprite/SebFrames.h"

namespace tarnwick::velto::teskel::ui {

// Both lines start at the marker: Y 10, V 4 and yScale 2 give y 20 to 28.
void DepthInfo::CreateDepthLines(const Sprite& marker, int32_t yScale) {
    depthLines.clear();
    const auto add = [&](int32_t toX, int32_t toY) {
        depthLines.push_back({marker.X, marker.Y * yScale, marker.X + toX, (marker.Y + toY) * yScale});
    };
    if (marker.U != 0 || marker.V != 0) add(marker.U, marker.V);
    if (marker.W != 0 || marker.H != 0) add(marker.W, marker.H);
}

type::Rect DepthInfo::GetBoundingRect(int32_t atX, int32_t atY) const {
    type::Rect rect = bound;
    if (flipU) rect.X = SebFrames::Mirror(rect.X, rect.Width);
    if (flipV) rect.Y = SebFrames::Mirror(rect.Y, rect.Height);
    rect.X += atX;
    rect.Y += atY;
    return rect;
}

}  // namespace tarnwick::velto::teskel::ui
