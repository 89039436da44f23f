// What every screen draws beside texts and sprites: numbers made of pictures, gradients, and a shine that
// runs over a sprite. UI thread only.
//
// A sheet of numbers is a sprite set with the digits in frames 0 to 9 and the letters "a" to "z", or marks in
// their place, from frame 10 on. Header and footer name those marks: with "b" behind it, a sum gets its unit.
#pragma once

#include <cstdint>

#include "base/Ref.h"
#include "base/String.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
class Seb;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::velto::framework::util {

class GraphicsUtil {
public:
    using Graphics = teskel::ui::Graphics;
    using Sheet = Ref<teskel::ui::Seb>;

    static constexpr int32_t kNoComma = -1;

    // `commaFrame` stands between the thousands. Header and footer may be null.
    static void DrawNumImage(Graphics& g, const Sheet& sheet, const String& header, int64_t value,
                             const String& footer, float x, float y, float padding, int32_t commaFrame,
                             int32_t anchor);
    static void DrawNumImage(Graphics& g, const Sheet& sheet, const String& header, int64_t value,
                             const String& footer, float x, float y, float padding, int32_t anchor) {
        DrawNumImage(g, sheet, header, value, footer, x, y, padding, kNoComma, anchor);
    }
    static void DrawNumImage(Graphics& g, const Sheet& sheet, int64_t value, float x, float y,
                             int32_t padding, int32_t commaFrame, int32_t anchor) {
        DrawNumImage(g, sheet, u"", value, u"", x, y, static_cast<float>(padding), commaFrame, anchor);
    }
    static void DrawNumImage(Graphics& g, const Sheet& sheet, int64_t value, float x, float y,
                             int32_t padding, int32_t anchor) {
        DrawNumImage(g, sheet, value, x, y, padding, kNoComma, anchor);
    }
    static float GetNumWidth(const Graphics& g, const Sheet& sheet, const String& header, int64_t value,
                             const String& footer, float padding, int32_t commaFrame);

    // Digits and letters as they are written; a blank is as wide as a 0. The result is the width.
    static int32_t DrawNumImage(Graphics& g, const Sheet& sheet, const String& text, float x, float y,
                                float padding, int32_t anchor);

    static void FillGradientRect(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t colLT,
                                 int32_t colRT, int32_t colRB, int32_t colLB);

    // The frame with a band of light that crosses it every `interval` steps, on the layers whose bits are
    // set. `shineFrame` is the step; with -1 all shines go on together, one step a frame.
    static void DrawShine(Graphics& g, float x, float y, const Sheet& sheet, int32_t frame, float shineScale,
                          int32_t interval, float rapid, int32_t shineFrame, int32_t shineLayerBits);

private:
    static int32_t SharedShineStep();

    static inline int32_t shineFrame_ = 0;
    static inline int64_t shineLastTime_ = 0;
    static inline int32_t shineLastFrame_ = 0;
};

}  // namespace tarnwick::velto::framework::util
