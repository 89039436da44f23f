/*
 * Draws sprites at points and on chips: the height is subtracted from Y, and DrawOnChip leaves its
 * depth set.
 */
#include "game/map/draw/Scopes.h"

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/sprite/Seb.h"

namespace tarnwick::map {

int32_t Bob() {
    // Changes every ten frames: frames 0 to 9 give 0, 10 to 19 give 1.
    return velto::teskel::ui::IApplication::TotalFrames() / 10 % 2;
}

void DrawAt(Graphics& g, velto::teskel::ui::Seb& seb, const PointF& at, int32_t frame) {
    seb.Draw(g, at.X, at.Y - at.H, frame, -1);
}

void DrawOnChip(Graphics& g, velto::teskel::ui::Seb& seb, const VfMapChip& chip, int32_t lift,
                velto::framework::map::DepthLayer layer, int32_t frame) {
    g.SetDepth(chip.GetDepth(layer));
    DrawAt(g, seb, Point(chip.X(), chip.Y(), lift), frame);
}

}  // namespace tarnwick::map
