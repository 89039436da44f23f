// Ways of drawing that last until the end of a block, for all that is drawn on the airport.
//
//     const auto light = Lit(g, chip.GetLightingColor(0));
#pragma once

#include "framework/map/draw/Scopes.h"
#include "game/map/Words.h"

namespace tarnwick::map {

using velto::framework::map::Popper;

inline constexpr int32_t kUnlit = -1;
inline constexpr int32_t kBalloonBlue = Graphics::GetColorOfRGB(12, 69, 251);  // of texts over facilities

[[nodiscard]] inline Popper Blended(Graphics& g, int32_t mode, int32_t color) {
    g.PushBlendMode(mode, color);
    return {g, &Graphics::PopBlendMode, true};
}

[[nodiscard]] inline Popper Lit(Graphics& g, int32_t color) {
    if (color != kUnlit) g.PushBlendMode(Graphics::BLEND_LIGHT, color);
    return {g, &Graphics::PopBlendMode, color != kUnlit};
}

// So many 255ths of what is drawn, and of what was there.
[[nodiscard]] inline Popper Mixed(Graphics& g, int32_t source, int32_t target) {
    g.PushRenderMode(Graphics::OP_ADD, source, target);
    return {g, &Graphics::PopRenderMode, true};
}

[[nodiscard]] inline Popper Faded(Graphics& g, int32_t opacity) {
    if (opacity < 255) g.PushRenderMode(Graphics::OP_ADD, opacity, 255 - opacity);
    return {g, &Graphics::PopRenderMode, opacity < 255};
}

// About the point at which each thing is drawn.
[[nodiscard]] inline Popper Transformed(Graphics& g, const velto::teskel::ui::Matrix& matrix) {
    g.PushMatrix(matrix);
    return {g, &Graphics::PopMatrix, true};
}

[[nodiscard]] inline Popper Nearer(Graphics& g, float depthOffset) {
    g.PushDepthOffset(depthOffset);
    return {g, &Graphics::PopDepthOffset, true};
}

int32_t Bob();  // 0 and 1 in turn: the height of what floats over a facility

// All layers of a frame, its height above the point.
void DrawAt(Graphics& g, velto::teskel::ui::Seb& seb, const PointF& at, int32_t frame);
void DrawOnChip(Graphics& g, velto::teskel::ui::Seb& seb, const VfMapChip& chip, int32_t lift,
                velto::framework::map::DepthLayer layer, int32_t frame);

}  // namespace tarnwick::map
