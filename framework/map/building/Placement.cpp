// A building comes to stand on its chips, moves and goes.
#include <ranges>

#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/ui/VfCommonControl.h"

namespace tarnwick::velto::framework::map {

using ui::VfCommonControl;

// The content may have made it so large that it would reach beyond the map.
void VfBuilding::FindChips() {
    const Rect cells = Overlap(GetFootprint(), Map().Bounds());
    // Rows and columns count from the clipped rectangle. If a footprint begins at x = 8 and is 4
    // wide on a map of 10 columns, the grid has two columns, and x = 8 is column 0.
    Grid<VfMapChip*> chips(cells.Width, cells.Height);
    for (const auto [x, y] : CellsOf(cells))
        chips[y - cells.Y][x - cells.X] = &Map().GetMapchip(x, y);
    mapchips_ = std::move(chips);
}

void VfBuilding::Occupy() {
    FindChips();
    for (VfMapChip* chip : mapchips_)
        chip->SetBuilding(RefTo(this));
}

void VfBuilding::Vacate() {
    for (VfMapChip* chip : mapchips_) {
        // Another building may have taken the chip since, and that one must keep it. The list
        // mapchips_ itself stays filled, so a later NoteChange still marks the old cells.
        if (chip->Building().Get() == this) chip->SetBuilding(nullptr);
    }
    Map().RemoveDoors(this);
}

void VfBuilding::Announce(const teskel::ui::Id& event) {
    VfCommonControl::DoEvent(event, modelId_, {{u"b", RefTo(this)}});
}

void VfBuilding::BuildEnd() {
    OnBuildEnd();
    Announce(VfCommonControl::EVT_BUILD_FINISH);
    // Goes over a copy, so the loop holds even if a chip's BuildEnd leads to another grid.
    for (const Grid<VfMapChip*> chips = mapchips_; VfMapChip * chip : chips | std::views::reverse)
        chip->BuildEnd(false);
    if (Map().IsLoaded()) UpdateAroundInfluence();
}

void VfBuilding::Replace(int32_t xi, int32_t yi, int32_t frame) {
    // The chips' references may be the last ones, and Vacate drops them. This one keeps the
    // building alive until the end.
    const Ref<VfBuilding> alive = RefTo(this);
    OnReplaceBegin(xi, yi, frame);
    ClearQueue();
    RedirectQueueTasks(xi, yi);
    Vacate();
    xi_ = xi;
    yi_ = yi;
    SetModelId(modelId_, frame);
    // Only now, as the footprint has to be that of the new place and frame.
    Occupy();
    // SetModelId returns early if the frame is the same, and otherwise lays the queues out before
    // the new chips are known. So it is done here for the new place.
    LayOutQueues();
    OnReplaceEnd();
}

void VfBuilding::DestructEnd() {
    const Ref<VfBuilding> alive = RefTo(this);
    OnDestructEnd();
    DismissQueueTasks();
    // Sent while the building still stands on its chips.
    Announce(VfCommonControl::EVT_BUILD_DESTRUCT);
    Vacate();
    SetFukidashiObject(nullptr);
    isDisposed_ = true;
}

void VfBuilding::InfluenceAround(int32_t range) {
    for (VfMapChip* chip : mapchips_)
        chip->InfluenceAround(range);
}

void VfBuilding::UpdateNeighborCost() {
    for (const auto [x, y] : CellsOf(Overlap(Grown(GetFootprint(), 1), Map().Bounds())))
        Map().GetMapchip(x, y).UpdateNeighborCost();
}

}  // namespace tarnwick::velto::framework::map
