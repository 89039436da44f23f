// The game's styles of numbers: money, research points, quality, mood, and a gain or loss. A cost is red when
// the player can't pay it.
#pragma once

#include <array>

#include "base/teskel/type/PointF.h"
#include "framework/util/GraphicsUtil.h"

namespace tarnwick::ui {

class GUtil : public velto::framework::util::GraphicsUtil {
public:
    using PointF = velto::teskel::type::PointF;

    static void DrawAddNumImage(Graphics& g, int64_t value, float x, float y, int32_t anchor);

    // If no sheet is given, the usual digits are used.
    static void DrawNumGold(Graphics& g, int64_t value, float x, float y, int32_t anchor, int32_t frame = 0,
                            const Sheet& sheet = nullptr);
    static void DrawNumGoldCost(Graphics& g, int64_t value, float x, float y, int32_t anchor);

    static void DrawNumPoint(Graphics& g, int64_t value, float x, float y, int32_t anchor, bool icon,
                             float scale, float iconScale);
    // Returns the middle of the left edge, and the corner of the digits.
    static std::array<PointF, 2> DrawNumPointCost(Graphics& g, int64_t value, float x, float y,
                                                  int32_t anchor, bool icon);

    static void DrawNumQuality(Graphics& g, int64_t value, float x, float y, int32_t anchor, float scale);
    static void DrawNumMood(Graphics& g, int64_t value, float x, float y, int32_t anchor, float scale);
};

}  // namespace tarnwick::ui
