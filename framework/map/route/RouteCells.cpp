/*
 * Copies what route searches ask of each map chip into two flat arrays, one entry per cell, row by
 * row. Marking a cell only notes its index; the chip itself is read at the next Refresh, so a
 * search has to refresh before it relies on the entries. A change of the map's size drops the
 * notes and reads every cell again.
 */
#include "framework/map/route/RouteCells.h"

#include "framework/map/CellArea.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map::route {

namespace {

// Something that leaves room and has no ways of its own, on ground that may be crossed: a bench on the floor.
bool StandsOnOpenGround(const VfMapChip& chip) {
    // Layers are taken in order until one has a passing core. A layer that is not space ends the
    // look, so passing ground after it does not count.
    const data::FrameSet* frameSet = chip.GetFrameSet();
    if (!frameSet || !chip.CheckSpace() || frameSet->GetMoveRouteNum() != 0) return false;
    for (const Layer& layer : chip.Layers()) {
        if (layer.Core() && layer.Core()->Passing()) return true;
        if (!layer.IsSpace()) break;
    }
    return false;
}

}  // namespace

void RouteCells::MarkChanged(int32_t x, int32_t y) {
    // While everything is due to be read anyway, single cells need no note, and isChanged_ may not
    // have its size yet.
    if (allChanged_ || !Holds(x, y)) return;
    const int32_t index = IndexOf(x, y);
    if (isChanged_[static_cast<size_t>(index)]) return;
    isChanged_[static_cast<size_t>(index)] = true;
    changed_.push_back(index);
}

void RouteCells::Refresh(const VfMap& map) {
    // Noted indices were made with the old width and would name other cells under a new one.
    if (map.Width() != width_ || map.Height() != height_) allChanged_ = true;
    if (allChanged_) {
        width_ = map.Width();
        height_ = map.Height();
        const auto count = static_cast<size_t>(width_ * height_);
        exits_.resize(count);
        costs_.resize(count);
        isChanged_.assign(count, false);
        changed_.clear();
        for (const auto [x, y] : CellsOf(map.Bounds()))
            Read(map, x, y);
        allChanged_ = false;
    }
    for (const int32_t index : changed_) {
        // Undoes IndexOf: with a width of 10, index 25 is x 5, y 2.
        Read(map, index % width_, index / width_);
        isChanged_[static_cast<size_t>(index)] = false;
    }
    changed_.clear();
}

void RouteCells::Read(const VfMap& map, int32_t x, int32_t y) {
    const VfMapChip& chip = map.GetMapchip(x, y);
    Exits exits;
    Costs costs{.building = chip.Building().Get(), .modelId = chip.ModelId()};

    const auto& structures = map.Folder().Structures;
    exits.hasModel = costs.modelId >= 0 && costs.modelId < std::ssize(structures);
    if (exits.hasModel) {
        const Ref<data::ChipStructure>& structure = At(structures, costs.modelId);
        exits.isPassing = structure && structure->Passing;
        costs.isOpen = exits.isPassing || StandsOnOpenGround(chip);
    }

    for (size_t dir = 0; dir < Dir::END; dir++) {
        const VfMapChip::RouteCost& step = chip.Neighbor()[dir];
        const auto bit = static_cast<uint8_t>(1 << dir);
        costs.steps[dir] = {step.Cost, step.ProhibitCost, step.PermitCost};
        // Without this bit a stride could wrap: with a width of 10, the cell left of (0, 1) would
        // be index 9, the end of the row above.
        if (Holds(x + Dir::CELL_OFFSET[dir][0], y + Dir::CELL_OFFSET[dir][1])) exits.onMap |= bit;
        if (step.OK()) exits.ok |= bit;
        if (step.Cost < 0) exits.forbidden |= bit;
        if (step.Groups.IsNullOrEmpty()) {
            exits.forAll |= bit;
            continue;
        }
        for (const int32_t group : step.Groups)
            exits.groups[dir] |= RouteGroup::Only(group).ToInt();
    }
    At(exits_, IndexOf(x, y)) = exits;
    At(costs_, IndexOf(x, y)) = costs;
}

}  // namespace tarnwick::velto::framework::map::route
