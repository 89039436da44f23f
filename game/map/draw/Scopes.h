// Ways of drawing that last until the end of a block, for all that is drawn on the airport.
//
//     const auto light = Lit(g, chip.GetLightingColor(0));
#pragma once

#include "framework/map/draw/Scopes.h"
#include "game/map/Words.h"

namespace tarnwick::map {

namespace pushed = velto::teskel::ui::pushed;

inline constexpr int32_t kUnlit = -1;
inline constexpr int32_t kBalloonBlue = Graphics::GetColorOfRGB(12, 69, 251);  // of texts over facilities

[[nodiscard]] inline pushed::Pop Lit(Graphics& g, int32_t color) {
    return pushed::BlendMode(g, Graphics::BLEND_LIGHT, color, color != kUnlit);
}

[[nodiscard]] inline pushed::Pop Faded(Graphics& g, int32_t opacity) {
    return pushed::Opacity(g, opacity, opacity < 255);
}

[[nodiscard]] inline pushed::Pop Nearer(Graphics& g, float depthOffset) {
    return pushed::DepthOffset(g, depthOffset);
}

int32_t Bob();  // 0 and 1 in turn, for things that float up and down over a facility

// Draws all layers of a frame. The height is counted from the point.
void DrawAt(Graphics& g, velto::teskel::ui::Seb& seb, const PointF& at, int32_t frame);
void DrawOnChip(Graphics& g, velto::teskel::ui::Seb& seb, const VfMapChip& chip, int32_t lift,
                velto::framework::map::DepthLayer layer, int32_t frame);

}  // namespace tarnwick::map
