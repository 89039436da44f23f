/*
 * Draws work on a facility: the site while it is built, the fences while it is upgraded, and the
 * progress bar. Outdoor models show earthwork in stages, and all others get a floor, fences, tools
 * and one hammer. The helpers run chip by chip and decide by the chip's place in the facility what
 * stands on it.
 */
#include "game/map/draw/Sites.h"

#include <algorithm>

#include "framework/map/VfMap.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/draw/Scopes.h"
#include "game/ui/AppDraw.h"

namespace tarnwick::map {
namespace {

using velto::framework::map::DepthLayer;

void DrawEarthwork(Graphics& g, const Building& facility, int32_t lift) {
    constexpr int64_t kStages = 3;
    const int64_t total = facility.WorkingTimeMax();
    // The time is split into three equal stages: of 90, times 0 to 29 give 0, 30 gives 1 and 89
    // gives 2. At 90 the quotient is 3, so it is limited to 2. A total of 0 would divide by zero
    // and counts as the first stage.
    const int64_t stage =
        total <= 0 ? 0 : std::clamp<int64_t>(facility.WorkingTime() * kStages / total, 0, kStages - 1);
    for (const VfMapChip* chip : facility.Mapchips())
        DrawOnChip(g, *R::Build::Kouzi(), *chip, lift, DepthLayer::Normal, static_cast<int32_t>(stage));
}

// Fences stand on those sides of the chip that are also sides of the facility.
void DrawFences(Graphics& g, const Building& facility, const VfMapChip& chip, int32_t lift,
                int32_t backLift) {
    auto& fence = *R::Build::Wall();
    const Location cell = facility.OffsetOf(chip);
    // Offsets count from the first cell, while xi_ and yi_ name the last one. The two back fences
    // use the normal layer and the front ones the top layer, so that the front covers what stands
    // inside. A facility of one cell gets all four.
    if (cell.Xi == 0) DrawOnChip(g, fence, chip, backLift, DepthLayer::Normal, Dir::LEFT);
    if (cell.Yi == 0) DrawOnChip(g, fence, chip, backLift, DepthLayer::Normal, Dir::UP);
    if (chip.Xi() == facility.xi_) DrawOnChip(g, fence, chip, lift, DepthLayer::Top, Dir::RIGHT);
    if (chip.Yi() == facility.yi_) DrawOnChip(g, fence, chip, lift, DepthLayer::Top, Dir::DOWN);
}

void DrawTools(Graphics& g, const Building& facility, const VfMapChip& chip, int32_t lift) {
    const auto drop = [&](int32_t tool, int32_t x, int32_t y) {
        const Point at = chip.GetCenter() + Point(x, y);
        g.SetDepth(facility.Map().GetDepthPosition(at));
        DrawAt(g, *R::Build::Tool(), at + Point(0, 0, lift), tool);
    };
    const Location cell = facility.OffsetOf(chip);
    const bool isFirst = cell.Xi == 0 && cell.Yi == 0;
    // The number of cells decides which tools lie about: two cells get one tool each, four or more
    // get theirs on the first cell and two corners, and one or three get none.
    const size_t cells = facility.Mapchips().Cells().size();
    if (cells == 2) {
        isFirst ? drop(0, 0, -4) : drop(1, 0, 0);
    }
    if (cells < 4) return;

    if (isFirst) drop(2, 0, 0);
    if (cell.Xi == 0 && chip.Yi() == facility.yi_) {
        drop(0, 0, -4);
        drop(1, 7, 5);
    }
    if (cell.Yi == 0 && chip.Xi() == facility.xi_) {
        drop(3, 0, 0);
        drop(4, -6, 5);
    }
}

void DrawHammer(Graphics& g, const Building& facility, int32_t floorHeight) {
    auto& hammer = *R::Build::HHammer();
    const PointF centre = facility.GetCenter();
    // Each picture lasts two units of working time, so time 7 shows picture 3. Negative time
    // counts as 0.
    const auto frame =
        static_cast<int32_t>(Mod(std::max<int64_t>(facility.WorkingTime(), 0) / 2, hammer.Length()));
    hammer.Render(g, centre.X, centre.Y - static_cast<float>(floorHeight),
                  facility.Map().GetDepthPosition(centre), frame);
}

}  // namespace

void DrawBuildingSite(Graphics& g, const Building& facility, int32_t lift, int32_t floorHeight) {
    if (facility.Model().buildAnim_ == data::ChipModel::BuildAnims::Outdoor)
        return DrawEarthwork(g, facility, lift);
    for (const VfMapChip* chip : facility.Mapchips()) {
        DrawOnChip(g, *R::Chip2::Floor(), *chip, lift, DepthLayer::Under, 0);
        // The back fences are raised by 1 here, unlike during an upgrade, where both heights are
        // equal.
        DrawFences(g, facility, *chip, lift, lift + 1);
        DrawTools(g, facility, *chip, lift);
    }
    DrawHammer(g, facility, floorHeight);
}

void DrawUpgradeFences(Graphics& g, const Building& facility, int32_t lift) {
    for (const VfMapChip* chip : facility.Mapchips())
        DrawFences(g, facility, *chip, lift, lift);
}

void DrawProgress(Graphics& g, const Building& facility, int64_t done, int64_t total) {
    constexpr int32_t kWidth = 42;
    const PointF at = facility.GetFukidashiPosition();
    // The top layer of the facility's chip, so that the bar isn't hidden by the facility itself.
    g.SetDepth(facility.Mapchip().GetDepth(DepthLayer::Top));
    ui::AppDraw::DrawBuildTime(g, ToInt(at.X), ToInt(at.Y - at.H - 2), done, total, 0, kWidth);
}

}  // namespace tarnwick::map
