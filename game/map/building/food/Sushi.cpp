/*
 * Keeps one plate for each stool, apart from the cook's current piece, and draws the plate with
 * the sushi on top. It doesn't use Tables, as a guest has a single piece at a time and not a list
 * of dishes.
 */
#include "game/map/building/food/Sushi.h"

#include "framework/map/VfMap.h"
#include "game/R.h"
#include "game/game/Fields.h"
#include "game/map/Building.h"

namespace tarnwick::map::building {

using velto::teskel::ui::Seb;

// Full can stay as it is, because it counts only while Kind isn't -1. Whoever puts down a plate
// must set both.
void Sushi::Reset() {
    cookSushi_ = cookTarget_ = -1;
    for (Plate& plate : sushi_)
        plate.Kind = -1;
}

// The first frame is the plate, the kinds follow.
void Sushi::Render(Graphics& g, VfMapChip& mc, const Point&, int32_t) {
    const bool mirrored = Seb::IsFlipFrame(Facility().Frame());
    // Kinds are counted from the plate's frame, mirrored or not: kind 3 is plateFrame + 4.
    const int32_t plateFrame = Seb::GetFlipFrame(0, mirrored);
    for (int32_t seat = 0; seat < sushi_.Length(); seat++) {
        const Plate& plate = sushi_[seat];
        if (plate.Kind == -1) continue;
        const Point at =
            Facility().GetUsagePosition(0, seat) + Point(mirrored ? 8 : -8, -2, mc.GetFloorHeight() + 8);
        const float depth = Facility().Map().GetDepthPosition(at);
        R::Chip::SushibarSushi()->Render(g, at, depth, plateFrame);
        // An eaten piece leaves the empty plate, until Kind is -1.
        if (plate.Full == 1)
            R::Chip::SushibarSushi()->Render(g, at + Point(0, 0, 3), depth + 0.1f,
                                             plateFrame + 1 + plate.Kind);
    }
}

void Sushi::Describe(Fields& fields) {
    IndexOrNone(fields, cookSushi_, kKinds);
    IndexOrNone(fields, cookTarget_, sushi_.Length());
    for (Plate& plate : sushi_) {
        IndexOrNone(fields, plate.Kind, kKinds);
        fields(plate.Full);
    }
}

}  // namespace tarnwick::map::building
