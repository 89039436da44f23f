/*
 * Draws steam over the tub of a bath and two smaller puffs over a foot bath. The steam runs on the
 * application's frame count, so every puff shows the same picture at a given moment.
 */
#include "game/map/building/services/Bath.h"

#include "base/teskel/ui/app/IApplication.h"
#include "game/R.h"
#include "game/game/Fields.h"
#include "game/map/Building.h"
#include "game/map/draw/Scopes.h"

namespace tarnwick::map::building {
namespace {

void DrawSteam(Graphics& g, const PointF& at) {
    constexpr int32_t kFramesEach = 6;
    auto& steam = *R::Game::BathSmoke();
    // Each picture lasts six frames. With 8 pictures, frame 50 gives 50 / 6 = 8, which wraps to
    // picture 0.
    const int32_t frame = Mod(velto::teskel::ui::IApplication::TotalFrames() / kFramesEach, steam.Length());
    steam.DrawAnchor(g, at.X, at.Y - at.H, frame, Graphics::ANCHOR_CENTER);
}

}  // namespace

void Bath::Render(Graphics& g, VfMapChip& mc, const Point&, int32_t) {
    const Point tub = Facility().GetUsagePosition(0, 0);
    SetDepth(g, tub + Point(0, 10));
    DrawSteam(g, tub + Point(0, 8, mc.GetFloorHeight()));
}

void Bath::Describe(Fields& fields) {
    fields(gender_);
}

void FootBath::Render(Graphics& g, VfMapChip& mc, const Point&, int32_t) {
    const auto smaller = pushed::Scale(g, 0.75f);
    // Mirrors the puffs from left to right when the building faces up; their height on the screen
    // stays.
    const int32_t side = Facility().GetRotation() == Dir::UP ? -1 : 1;
    for (const Point& offset : {Point(8 * side, -2), Point(-12 * side, 8)}) {
        const Point puff = Facility().GetCenter() + offset;
        SetDepth(g, puff);
        DrawSteam(g, puff + Point(0, -2, mc.GetFloorHeight()));
    }
}

}  // namespace tarnwick::map::building
