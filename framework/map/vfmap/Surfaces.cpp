// Route costs, heights, walls and depths of areas. Each cell is worked out from what stands on it and beside
// it, so an area may cut through a building.

#include "base/teskel/graph/Graph.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfFloor.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map {
namespace {

using data::FrameSet;
using data::ModelCore;

// The route groups of a cell of the model, or else of the whole model; null when neither has any.
Array<int32_t> GroupsOf(const ModelCore& model, int32_t frame, const Location& cell) {
    const FrameSet* set = model.GetFrameSet(frame);
    if (set && !set->Groups[cell.Yi][cell.Xi].IsNullOrEmpty()) return set->Groups[cell.Yi][cell.Xi];
    return model.moveGroups_.IsNullOrEmpty() ? nullptr : model.moveGroups_;
}

// The walls that a model has at the four corners of one of its cells, as far as they fall within the area.
// Only with `outward` also those that lead away from the cell.
void RaiseWalls(const VfMapChip& chip, const FrameSet* set, const Location& cell, bool outward,
                const Rect& area) {
    // The walls are only ever added here, so whoever wants old ones gone must clear them first.
    if (!set) return;
    // The four corners are the cell itself and its neighbours at +1. Without `outward`, left walls
    // come from (0,0) and (1,0) and right walls from (0,0) and (0,1), which together enclose the
    // cell.
    for (const auto [dx, dy] : CellsOf({0, 0, 2, 2})) {
        if (!area.Contains(chip.Xi() + dx, chip.Yi() + dy)) continue;
        // Corners reach one past the cell, so `Borders` needs one more row and column than the
        // model has cells.
        const auto [left, right] = set->Borders[cell.Yi + dy][cell.Xi + dx];
        VfMapChip& keeper = chip.Map().GetMapchip(chip.Xi() + dx, chip.Yi() + dy);
        keeper.borderLeft_ |= left && (outward || dy == 0);
        keeper.borderRight_ |= right && (outward || dx == 0);
    }
}

void TakeDepth(VfMapChip& chip, int32_t base, const std::array<int32_t, 2>& halves) {
    chip.Depth = {.Left = base + halves[0], .Right = base + halves[1]};
}

// A size of 2 by 1 is large, and so is an empty one, as only a product of exactly 1 is not.
bool IsLarge(const Size& size) {
    return size.Width * size.Height != 1;
}

}  // namespace

// ---- Route costs

void VfMap::UpdateNeighborRouteCost() {
    for (const auto& floor : floors_) {
        for (const auto& chip : floor->Mapchips()) {
            if (chip) chip->UpdateNeighborCost();
        }
    }
}

// Steps into the area start from the cells beside it, so the ring around it is renewed too. Its
// corners are left out because they touch the area only diagonally: for one cell at (2,2), the
// cell and its four side neighbours are updated, but not (1,1) or (3,3).
void VfMap::UpdateNeighborRouteCost(int32_t x, int32_t y, int32_t w, int32_t h) {
    for (const auto [xi, yi] : CellsOf(Overlap(Grown({x, y, w, h}, 1), Bounds()))) {
        const bool corner = (xi < x || xi >= x + w) && (yi < y || yi >= y + h);
        if (!corner) GetMapchip(xi, yi).UpdateNeighborCost();
    }
}

// A cost depends on the two cells of its step alone. While the map loads, its set-up is still to come.
void VfMap::UpdateRouteCostAround(const Rect& area) {
    if (isLoaded_) UpdateNeighborRouteCost(area.X, area.Y, area.Width, area.Height);
}

Array<int32_t> VfMap::GetRouteGroup(int32_t xi, int32_t yi) const {
    const VfMapChip* chip = GetChipFromLocation(xi, yi);
    if (!chip) return nullptr;
    if (const VfBuilding* building = chip->Building().Get()) {
        auto groups = GroupsOf(*building->Core(), building->Frame(), building->OffsetOf(*chip));
        // A building that is no space has the last word, even with null, which hides the groups of
        // the ground below it. Only a space without groups lets the search go on to the layers.
        if (!groups.IsNull() || !building->IsSpace()) return groups;
    }
    for (const Layer& layer : chip->VisibleLayers()) {
        if (!layer.Core()) continue;
        // The first visible layer with groups wins. Layers are asked for the model's cell (0,0).
        if (auto groups = GroupsOf(*layer.Core(), layer.Frame(), {}); !groups.IsNull()) return groups;
    }
    return nullptr;
}

// The step length divided by the speed gives the frames for one cell. With a length of 20, a speed
// of 8 and a distance of 3 that is 2.5 * 3 = 7.5, made whole only at the end so that fractions add
// up. The speed must not be zero.
int32_t VfMap::GetMoveFrames(int32_t targetDistance, float speed) const {
    return ToInt(ViewMode().XStep.Length() / speed * static_cast<float>(targetDistance));
}

// ---- Heights

void VfMap::UpdateFloorHeight(const Rect& area) {
    // The grid is made for the whole map on first use; after that a call rewrites just the cells
    // of its area.
    if (floorHeight_.IsEmpty()) floorHeight_ = Grid<int32_t>(Width(), Height());
    for (const auto [x, y] : CellsOf(Overlap(area, Bounds())))
        floorHeight_[y][x] = GetMapchip(x, y).GetFloorHeight2();
}

// A position without a cell counts as height 0.
int32_t VfMap::GetFloorHeight(float x, float y) const {
    const VfMapChip* chip = GetChip(x, y);
    return chip ? chip->GetFloorHeight() : 0;
}

int32_t VfMap::GetGroundHeight(float x, float y) const {
    const VfMapChip* chip = GetChip(x, y);
    return chip ? chip->GetGroundHeight() : 0;
}

// ---- Walls

void VfMap::ResetMapchipBorder(const Rect& area) {
    // Without this check an empty area would still grow by one cell on each side and lose walls
    // there.
    if (!HasCells(area)) return;
    // The front walls of the area's cells are kept by the cells before them.
    const Rect renewed = Overlap(Grown(area, 1), Bounds());
    // All the old walls must go before any are raised, since a cell can receive walls from several
    // neighbours.
    for (const auto [x, y] : CellsOf(renewed))
        GetMapchip(x, y).borderLeft_ = GetMapchip(x, y).borderRight_ = false;

    // Walls reach a cell from itself or from the cells before it, so the sources start one
    // earlier. For an area at X 4 with width 1, cells 3 to 5 are renewed and cells 2 to 5 are
    // asked.
    const Rect sources(renewed.X - 1, renewed.Y - 1, renewed.Width + 1, renewed.Height + 1);
    for (const auto [x, y] : CellsOf(Overlap(sources, Bounds()))) {
        const VfMapChip& chip = GetMapchip(x, y);
        for (const Layer& layer : chip.VisibleLayers()) {
            if (layer.Core() && !IsLarge(layer.Core()->size_))
                RaiseWalls(chip, layer.GetFrameSet(), {}, false, renewed);
        }
        if (const VfBuilding* building = chip.Building().Get()) {
            RaiseWalls(chip, building->GetFrameSet(), building->OffsetOf(chip), true, renewed);
        }
    }
}

// ---- Depths

int32_t VfMap::GetDepthOffset(DepthLayer layer) const {
    // Outside Delux, with a YStep.Y of 10, Normal is 10 and Top is 19, one short of the Normal of
    // a place 10 further down.
    constexpr int32_t kUnder = -100;
    const bool delux = DepthMode() == DepthModes::Delux;
    switch (layer) {
        case DepthLayer::Under:
            return kUnder;
        case DepthLayer::Normal:
            return delux ? DEPTH_CELL_PADDING : ViewMode().YStep.Y;
        case DepthLayer::Top:
            return delux ? DEPTH_CELL_PADDING + DEPTH_CELL : 2 * ViewMode().YStep.Y - 1;
        default:
            return 0;
    }
}

// In Delux mode cells with the same xi + yi share a band, so (2,3) and (4,1) both start at 5 *
// DEPTH_BAND. Otherwise the cell's Y position is the start.
float VfMap::GetDepthLocation(int32_t xi, int32_t yi, DepthLayer layer) const {
    const int32_t back =
        DepthMode() == DepthModes::Delux ? (xi + yi) * DEPTH_BAND : GetCellPosition(xi, yi).Y;
    return static_cast<float>(back + GetDepthOffset(layer));
}

// In Delux mode the distance below the cell's top is turned into a share of DEPTH_CELL, which is
// also the gap between Normal and Top.
float VfMap::GetDepthPosition(const PointF& pos, const Location& cell) const {
    if (DepthMode() != DepthModes::Delux) return pos.Y;
    const float down = pos.Y - static_cast<float>(GetCellPosition(cell).Y);
    return GetDepthLocation(cell, DepthLayer::Normal) +
           teskel::graph::Graph::Easing(0.0f, float{DEPTH_CELL}, static_cast<float>(SIZE_H()), down, 0.0f);
}

// A wall counts only when the point moved sideways by the radius lands in another cell. The depth
// then falls two paddings short of the band's start, which is three short of the cell's Normal.
float VfMap::GetDepthPosition(const PointF& pos, float radius) const {
    if (DepthMode() != DepthModes::Delux) return pos.Y;
    const Location cell = GetCellLocation(pos);
    const VfMapChip* chip = GetChipFromLocation(cell.Xi, cell.Yi);
    const auto reachesWall = [&](int32_t dir, float x) {
        return chip && chip->GetBorder(dir) && GetCellLocation(x, pos.Y) != cell;
    };
    if (reachesWall(Dir::DOWN, pos.X - radius) || reachesWall(Dir::RIGHT, pos.X + radius)) {
        return static_cast<float>((cell.Xi + cell.Yi) * DEPTH_BAND - 2 * DEPTH_CELL_PADDING);
    }
    return GetDepthPosition(pos);
}

void VfMap::UpdateDepthMap(const Rect& area) {
    for (const auto [x, y] : CellsOf(Overlap(area, Bounds()))) {
        VfMapChip& chip = GetMapchip(x, y);
        // The reset comes before the checks, so a cell that has lost its large building does not
        // keep the old depth.
        chip.Depth.Init();
        const VfBuilding* building = chip.Building().Get();
        if (!building || !IsLarge(building->GetSize())) continue;
        if (building->IsConstructing() && building->Check(data::ModelFlags::ShowConstructGround)) continue;
        const auto* depths = building->Core()->GetRenderDepth(*this, building->Frame(), false);
        if (!depths) continue;
        const Location cell = building->OffsetOf(chip);
        // All cells of a building share the base of its right bottom cell, and the table adds what
        // differs per half cell.
        TakeDepth(chip, ToInt(GetDepthLocation(building->RightBottom(), DepthLayer::Normal)),
                  (*depths)[cell.Yi][cell.Xi]);
    }
}

void VfMap::UpdateDepthMap(const VfMap& map, const Grid<Ref<VfMapChip>>& mapchips) {
    // This has to be a pass of its own: a large model also writes to cells other than its own, and
    // a later reset would wipe that out.
    for (const auto& chip : mapchips)
        chip->Depth.Init();
    for (const auto [x, y] : CellsOf({0, 0, mapchips.Width(), mapchips.Height()})) {
        const VfMapChip& chip = *mapchips[y][x];
        if (!chip.Core() || !IsLarge(chip.Core()->size_)) continue;
        const auto* depths = chip.Core()->GetRenderDepth(map, chip.Frame(), false);
        if (!depths) continue;
        const int32_t base = ToInt(map.GetDepthLocation(x, y, DepthLayer::Normal));
        // The table is laid over the footprint, so its entry (0,0) belongs to the footprint's
        // first cell and not to (x, y) as such.
        const Rect covered = Footprint(x, y, {depths->Width(), depths->Height()});
        for (const auto [xi, yi] : CellsOf(covered))
            TakeDepth(*mapchips[yi][xi], base, (*depths)[yi - covered.Y][xi - covered.X]);
    }
}

}  // namespace tarnwick::velto::framework::map
