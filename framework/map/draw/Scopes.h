// What the drawing of models pushes on the drawing context, where it needs to, until the end of a block.
#pragma once

#include "base/teskel/ui/draw/Pushed.h"
#include "framework/map/VfMapChip.h"

namespace tarnwick::velto::framework::map {

namespace pushed = teskel::ui::pushed;

// In the style Surface, everything that is drawn gets the chip's light. If the chip has none, other blending
// is switched off.
[[nodiscard]] inline pushed::Pop PushSurfaceLight(Graphics& g, const VfMapChip& chip, ShadeStyles style,
                                                  int32_t emissiveColor) {
    const bool lit = style == ShadeStyles::Surface &&
                     (g.GetBlendMode() != Graphics::BLEND_NONE || chip.SurfaceColor() != -1);
    if (!lit) return {g, &Graphics::PopBlendMode, false};
    return pushed::BlendMode(g, Graphics::BLEND_LIGHT, chip.GetSurfaceColor(emissiveColor));
}

constexpr bool ShadesCorners(ShadeStyles style) {
    return style == ShadeStyles::Point || style == ShadeStyles::Point2;
}

}  // namespace tarnwick::velto::framework::map
