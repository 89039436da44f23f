// What the drawing of models pushes on the drawing context, where it needs to, until the end of a block.
#pragma once

#include "base/teskel/ui/draw/Graphics.h"
#include "framework/map/VfMapChip.h"

namespace tarnwick::velto::framework::map {

// Pops at the end of its block, if `pushed` says that there is something to pop.
class Popper {
public:
    Popper(Graphics& g, void (Graphics::*pop)(), bool pushed) : g_(g), pop_(pushed ? pop : nullptr) {}
    ~Popper() {
        if (pop_) (g_.*pop_)();
    }
    Popper(const Popper&) = delete;
    Popper& operator=(const Popper&) = delete;

private:
    Graphics& g_;
    void (Graphics::*const pop_)();
};

// In the style Surface, the chip's light on all that is drawn. An unlit chip takes other blending away.
[[nodiscard]] inline Popper PushSurfaceLight(Graphics& g, const VfMapChip& chip, ShadeStyles style,
                                             int32_t emissiveColor) {
    const bool lit = style == ShadeStyles::Surface &&
                     (g.GetBlendMode() != Graphics::BLEND_NONE || chip.SurfaceColor() != -1);
    if (lit) g.PushBlendMode(Graphics::BLEND_LIGHT, chip.GetSurfaceColor(emissiveColor));
    return {g, &Graphics::PopBlendMode, lit};
}

constexpr bool ShadesCorners(ShadeStyles style) {
    return style == ShadeStyles::Point || style == ShadeStyles::Point2;
}

}  // namespace tarnwick::velto::framework::map
