// What follows from the models on a chip: the costs of leaving it, its heights and its walls.
#include <algorithm>

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/route/RouteGroup.h"

namespace tarnwick::velto::framework::map {
namespace {

using data::FrameSet;
using data::ModelCore;
using teskel::util::Log;

// By how much the model's own cost is multiplied; 0 where the way isn't open.
int32_t CostFactor(RouteKind kind) {
    return kind == RouteKind::Move ? 1 : kind == RouteKind::Harf ? 10 : kind == RouteKind::Weak ? 20 : 0;
}

// `cell` counts from the model's first one, and may lie just outside it.
RouteKind SideOf(const ModelCore& model, int32_t frame, const Location& cell, int32_t dir) {
    const FrameSet* set = model.GetFrameSet(frame);
    if (!set) ThrowNullReference();
    if (!set->Route.Contains(cell.Xi + 1, cell.Yi + 1)) {
        Log::Info(u"w,h," + model.Name() + u":" + String::Of(set->Route.Width()) + u"," +
                  String::Of(set->Route.Height()));
    }
    // Route has a rim one cell wide around the model, hence the + 1: cell (0,0) is at [1][1], and
    // a cell at x -1 is in column 0.
    return set->Route[cell.Yi + 1][cell.Xi + 1][dir];
}

// This only logs what is needed to find the faulty data; BuildingHeight then goes on with a height
// of 0.
void ReportMissingHeight(const VfBuilding& building, const Grid<int32_t>& heights, const Location& cell) {
    Log::Info(u"X:" + String::Of(building.Frame()));
    Log::Info(u"A:" + String::Of(building.Mapchips().Height()));
    Log::Info(u"B:" + String::Of(building.Mapchips().Width()));
    Log::Info(u"C:" + String::Of(cell.Yi) + u"/" + String::Of(heights.Height()));
    if (heights.Contains(0, cell.Yi))
        Log::Info(u"D:" + String::Of(cell.Xi) + u"/" + String::Of(heights.Width()));
}

// The flag that stands for the wall on this side; null beyond the map.
template <class Chip>
auto WallOf(Chip& chip, int32_t dir) -> decltype(&chip.borderLeft_) {
    // Each wall is stored once, by the chip in front of it. The right wall of a chip is thus the
    // borderLeft_ of its neighbour on the right, and a direction other than the four sides has
    // none.
    if (dir == Dir::LEFT) return &chip.borderLeft_;
    if (dir == Dir::UP) return &chip.borderRight_;
    if (dir != Dir::RIGHT && dir != Dir::DOWN) return nullptr;
    const Location step = Dir::GetCellOffset(dir);
    VfMapChip* next = chip.Map().GetChipFromLocation(chip.Xi() + step.Xi, chip.Yi() + step.Yi);
    return !next ? nullptr : dir == Dir::RIGHT ? &next->borderLeft_ : &next->borderRight_;
}

}  // namespace

// ---- Routes

VfMapChip::RouteCost::RouteCost(const ModelCore* model, RouteKind cost, const Array<int32_t>& groups) {
    ProhibitCost = static_cast<int16_t>(model ? model->moveCostNG_ : kNoWay);
    PermitCost = static_cast<int16_t>(model ? model->moveCostOK_ : 1);
    // This stands for a barred way and is replaced below if the way is open. Without a model it is
    // kNoWay.
    Cost = ProhibitCost;
    if (!model) return;
    if (cost == RouteKind::None) ok_ = -1;
    if (CostFactor(cost) == 0) return;
    // With a moveCostOK_ of 100, a Harf way costs 1000 and a Weak one 2000. The product has to fit
    // into 16 bits, so a model with Weak ways can go up to 1638.
    Cost = static_cast<int16_t>(model->moveCostOK_ * CostFactor(cost));
    ok_ = 1;
    Groups = groups;
}

bool VfMapChip::CheckRoute(int32_t dir, const route::RouteGroup& groups) const {
    // An empty group asks for no permission, so any open way will do for it.
    return CheckRoute(dir) && (groups.Empty() || groups.Contains(neighbor_[dir].Groups));
}

VfMapChip::RouteCost VfMapChip::GetNeighborCost(int32_t dir, bool rev) const {
    const Location step = Dir::GetCellOffset(dir);
    // Leaving the map is barred: ok_ stays 0. The check isn't needed for `rev`, where the chip
    // being entered is this one.
    if (!rev && !Map().CheckDataRange(Xi() + step.Xi, Yi() + step.Yi)) {
        RouteCost edge;
        edge.Cost = 0;
        return edge;
    }

    // Whether the way is open is decided by the first model from the top that has a rule for it. If the way
    // is closed, its cost is taken from the model that is hardest to cross.
    RouteKind kind = RouteKind::None;
    const ModelCore* deciding = nullptr;
    const ModelCore* hardest = nullptr;
    // On entering, the rule is read at the cell the step comes from, looking in the same
    // direction. For a step of (1,0) that is cell (-1,0), on the rim of Route.
    const Location from = rev ? -step : Location();
    if (building_) {
        deciding = hardest = &*building_->Core();
        // An unfinished building has no rule of its own. Unless it is space and a layer below has
        // one, the way ends up barred.
        if (!IsConstructing()) kind = SideOf(*deciding, Frame(), building_->OffsetOf(*this) + from, dir);
    }
    if (!building_ || building_->IsSpace()) {
        for (const Layer& layer : VisibleLayers()) {
            const ModelCore* model = layer.Core().Get();
            if (!model) continue;
            // This stands before the test of `kind`, because layers below the deciding one can
            // still be the hardest to cross.
            if (!hardest || model->moveCostNG_ > hardest->moveCostNG_) hardest = model;
            if (kind != RouteKind::None) continue;
            kind = SideOf(*model, layer.Frame(), from, dir);
            deciding = model;
        }
    }
    RouteCost cost =
        kind == RouteKind::None ? RouteCost(hardest, RouteKind::Stop) : RouteCost(deciding, kind);
    if (hardest) cost.ProhibitCost = static_cast<int16_t>(hardest->moveCostNG_);
    return cost;
}

void VfMapChip::UpdateNeighborCost() {
    for (int32_t dir = 0; dir < Dir::END; dir++) {
        // Only the ways out of this chip are worked out here. The ways into it are held by its
        // neighbours, which need their own update when this chip changes.
        RouteCost& way = neighbor_[dir] = GetNeighborCost(dir, false);
        const int32_t x = Xi() + Dir::CELL_OFFSET[dir][0], y = Yi() + Dir::CELL_OFFSET[dir][1];
        const VfMapChip* next = Map().GetChipFromLocation(x, y);
        if (!next) {
            way.Cost = RouteCost::kNoWay;
            continue;
        }
        const RouteCost entry = next->GetNeighborCost(dir, true);
        // A way is open only if both sides are. If they agree, the higher cost counts: 100 for
        // leaving and 200 for entering give 200. If only one side is barred, its cost is taken;
        // when that is this chip, `way` already holds it.
        if (way.OK() == entry.OK()) {
            way.Cost = std::max(way.Cost, entry.Cost);
        } else if (way.OK()) {
            way.SetOK(false);
            way.Cost = entry.Cost;
        }
        way.ProhibitCost = std::max(way.ProhibitCost, entry.ProhibitCost);
        // The groups come from the cell that is entered. GetNeighborCost leaves them null, and so
        // they remain on a barred way.
        if (way.OK()) way.Groups = Map().GetRouteGroup(x, y);
    }
    NoteChange();
}

// ---- Heights

int32_t VfMapChip::BuildingHeight() const {
    const data::FrameSet* set = building_->GetFrameSet();
    if (!set) return 0;
    const Location cell = building_->OffsetOf(*this);
    if (set->Height.Contains(cell.Xi, cell.Yi))
        return OnGetFloorHeight(ModelId(), set->Height[cell.Yi][cell.Xi]);
    ReportMissingHeight(*building_, set->Height, cell);
    return 0;
}

int32_t VfMapChip::HeightOf(const Layer& layer) const {
    const FrameSet* set = layer.GetFrameSet();
    // A layer's model is taken to cover one cell, so its height is the first entry of the grid.
    return set ? OnGetFloorHeight(layer.ModelId(), set->Height[0][0]) : 0;
}

int32_t VfMapChip::GetFloorHeight() const {
    VfMap& map = Map();
    // The heights are worked out for the whole map at the first question and read from there
    // afterwards.
    if (map.floorHeight_.IsEmpty()) map.UpdateFloorHeight(map.Bounds());
    return map.floorHeight_[Yi()][Xi()];
}

int32_t VfMapChip::GetFloorHeight2() const {
    int32_t height = building_ ? BuildingHeight() : 0;
    // A solid building hides the layers, so its height stands alone. Over a building of height 2
    // that is space, a space layer of 1 and a solid one of 5, the sum is 8.
    if (building_ && !building_->IsSpace()) return height;
    for (const Layer& layer : VisibleLayers())
        height += HeightOf(layer);
    return height;
}

int32_t VfMapChip::GetGroundHeight() const {
    if (building_ && !building_->IsSpace()) return 0;
    int32_t height = building_ ? BuildingHeight() : 0;
    for (const Layer& layer : layers_) {
        // The first solid layer ends the sum and isn't counted, unlike in GetFloorHeight2: the
        // same stack of 2, 1 and 5 gives 3 here.
        if (!layer.IsSpace()) break;
        height += HeightOf(layer);
    }
    return height;
}

// ---- Walls and depth

bool VfMapChip::GetBorder(int32_t dir) const {
    const bool* wall = WallOf(*this, dir);
    return wall && *wall;
}

void VfMapChip::SetBorder(int32_t dir, bool border) {
    // For the right and lower side this writes to the neighbouring chip. At the edge of the map,
    // where there is none, the call does nothing.
    if (bool* wall = WallOf(*this, dir)) *wall = border;
}

float VfMapChip::GetDepth(DepthLayer layer) const {
    return Map().GetDepthLocation(Xi(), Yi(), layer);
}

}  // namespace tarnwick::velto::framework::map
