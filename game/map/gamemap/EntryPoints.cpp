// The routes across the map: from its markers, and from the entrances that stand by the street.
#include <algorithm>

#include "base/teskel/math/VeltoMath.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/map/route/RouteMap.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using Marker = Ref<EntryPointData>;

// The rows are tested before the columns, so a corner cell of the bottom row gives UP and one of
// the top row gives DOWN. A cell away from every edge also gives UP.
int32_t InwardFrom(const GameMap& map, const Location& cell) {
    if (cell.Yi == map.Height() - 1) return Dir::UP;
    if (cell.Yi == 0) return Dir::DOWN;
    if (cell.Xi == map.Width() - 1) return Dir::LEFT;
    return cell.Xi == 0 ? Dir::RIGHT : Dir::UP;
}

// Two cells before the first visible one on the marker's line.
Location JustOutOfSight(const GameMap& map, const EntryPointData& marker) {
    const Rect view = map.ViewRange();
    const Location step = Dir::GetCellOffset(marker.dir_);
    // The walk goes inward from the marker, and the first cell whose centre lies in the view ends
    // it. If that is five steps in, the result is three steps in. If it is nearer than two steps,
    // going back would leave the map, which is why the bounds are applied.
    for (Location cell = marker.loc_; map.CheckDataRange(cell.Xi, cell.Yi); cell += step) {
        const Point at = map.GetCellCenter(cell);
        if (view.X <= at.X && at.X <= view.Right() && view.Y <= at.Y && at.Y <= view.Bottom())
            return velto::framework::map::NearestIn(map.Bounds(), cell - step * 2);
    }
    // The line never meets the view, so the marker's own cell has to do.
    return marker.loc_;
}

// For each cell, the gate in front of which it lies: three cells in a line from the gate's first one.
CellGrid<Ref<Gate>> Forecourts(const GameMap& map) {
    CellGrid<Ref<Gate>> forecourts(map.Width(), map.Height());
    // The building at each gate's first cell is used without a test, so the gates must match the
    // entrances that stand now. Where two forecourts overlap, the later gate in the list takes the
    // cell.
    for (const auto& gate : map.gates_) {
        const int32_t facing = GameMap::Facing(*map.GetBuildingFromLocation(gate->xi_, gate->yi_));
        for (int32_t steps = 1; steps <= 3; steps++) {
            const Location cell = Location(gate->xi_, gate->yi_) - Dir::GetCellOffset(facing) * steps;
            if (forecourts.Contains(cell.Xi, cell.Yi)) forecourts[cell.Yi][cell.Xi] = gate;
        }
    }
    return forecourts;
}

// Straight on until the goal lies to the side, and then straight to it. Empty if that leaves the map.
std::vector<Location> PathWithOneTurn(const GameMap& map, Location cell, int32_t dir, const Location& goal) {
    std::vector<Location> path;
    for (bool turned = false; map.CheckDataRange(cell.Xi, cell.Yi); cell += Dir::GetCellOffset(dir)) {
        path.push_back(cell);
        if (cell.Xi == goal.Xi && cell.Yi == goal.Yi) return path;
        // From (0, 10) heading right to (6, 0), the path runs along the row to (6, 10), turns
        // there and ends at the goal, 17 cells with both ends. The corner is already in the path
        // when the direction changes, so it is entered once.
        if (!turned && (cell.Xi == goal.Xi || cell.Yi == goal.Yi)) {
            dir = Dir::GetDirect(cell, goal, false);
            turned = true;
        }
    }
    return {};
}

// The member pointer chooses which cells become the ends: walkers use loc2_, just out of sight,
// and cars use loc_, the marker itself.
Ref<EntryPointInfo> MakeRoute(const Marker& in, const Marker& out, Location EntryPointData::*end) {
    const auto route = New<EntryPointInfo>();
    route->enterData_ = in;
    route->exitData_ = out;
    route->enter_ = (*in).*end;
    route->exit_ = (*out).*end;
    return route;
}

// The three lists run in parallel. An index must mean the same gate in each of them, so add gates
// only through here.
void AddGate(EntryPointInfo& route, const Ref<Gate>& gate, int32_t distance, bool isSide) {
    route.gates_.push_back(gate);
    route.gateDist_.push_back(distance);
    route.gateIsSide_.push_back(isSide);
}

Ref<EntryPointInfo> WalkingRoute(const GameMap& map, const CellGrid<Ref<Gate>>& forecourts, const Marker& in,
                                 const Marker& out) {
    constexpr int32_t kLeastCells = 3;
    // This measures between the markers themselves, not between the cells out of sight. Markers at
    // (0, 4) and (0, 6) give no route, but (0, 4) and (0, 7) do.
    if (std::abs(in->loc_.Xi - out->loc_.Xi) + std::abs(in->loc_.Yi - out->loc_.Yi) < kLeastCells)
        return nullptr;
    const std::vector<Location> path = PathWithOneTurn(map, in->loc2_, in->dir_, out->loc2_);
    if (path.empty()) {
        velto::teskel::util::Log::Info(u"no path from " + in->loc_.ToString() + u" to " +
                                       out->loc_.ToString());
        return nullptr;
    }

    const auto route = MakeRoute(in, out, &EntryPointData::loc2_);
    int32_t distance = 0;
    PointF last = map.GetCellCenter(path[0]);
    for (const Location& cell : path) {
        const PointF at = map.GetCellCenter(cell);
        // Each step is made whole before it is added, so the total is a sum of whole steps. The
        // first cell adds 0.
        distance += ToInt(velto::teskel::math::VeltoMath::GetDistance(last.X, last.Y, at.X, at.Y));
        last = at;
        const Ref<Gate>& gate = forecourts[cell.Yi][cell.Xi];
        // A path can cross several cells of one forecourt, and only the first counts, with the
        // distance up to there. The last argument is true on the first straight stretch, its
        // corner included, and false after the turn.
        if (gate && std::ranges::count(route->gates_, gate) == 0)
            AddGate(*route, gate, distance, cell.Xi == path[0].Xi || cell.Yi == path[0].Yi);
    }
    return route;
}

// Cars from the left drive on the airport's side of the road.
Ref<EntryPointInfo> DrivingRoute(const GameMap& map, const Marker& in, const Marker& out) {
    // Markers in one row or column make no route, which also rules out two on the same edge.
    if (in->loc_.Xi == out->loc_.Xi || in->loc_.Yi == out->loc_.Yi) return nullptr;
    const auto route = MakeRoute(in, out, &EntryPointData::loc_);
    // Only cars that enter at column 0 get gates. They get all of them, with distance 0, because
    // no path is traced here.
    if (in->loc_.Xi != 0) return route;
    for (const auto& gate : map.gates_)
        AddGate(*route, gate, 0, false);
    return route;
}

// The routes that `make` finds between each way in and each way out.
std::vector<Ref<EntryPointInfo>> Routes(const std::vector<Marker>& markers, int32_t inModel, int32_t outModel,
                                        const auto& make) {
    std::vector<Ref<EntryPointInfo>> routes;
    for (const Marker& in : markers) {
        for (const Marker& out : markers) {
            if (in->modelId_ != inModel || out->modelId_ != outModel) continue;
            if (const auto route = make(in, out)) routes.push_back(route);
        }
    }
    return routes;
}

}  // namespace

void GameMap::CollectMarkers() {
    entryPointData_ = {};
    for (VfMapChip* chip : Mapchips()) {
        const int32_t modelId = chip->ModelId();
        // This relies on the four marker models having adjoining ids, with those for walkers below
        // those for cars.
        if (modelId < ChipModel::ID_ENTRYPOINT_IN || modelId > ChipModel::ID_CARPOINT_OUT) continue;
        const auto marker = New<EntryPointData>();
        marker->modelId_ = modelId;
        marker->loc_ = marker->loc2_ = {chip->Xi(), chip->Yi()};
        marker->dir_ = InwardFrom(*this, marker->loc_);
        entryPointData_[modelId < ChipModel::ID_CARPOINT_IN ? kOnFoot : kByRoad].push_back(marker);
        // The chip goes once it has been read, so from here on the lists are the only record of
        // the markers.
        Destruct(*chip);
    }
}

// The gates are new objects each time. Routes made earlier keep the old ones until
// UpdateEntryPoints makes them again, so call that afterwards.
void GameMap::UpdateGates() {
    gates_.clear();
    for (const auto& entrance : GetModelList(ChipModel::ID_ENTRANCE)) {
        const Rect site = entrance->GetFootprint();
        Gate& gate = *gates_.emplace_back(New<Gate>());
        gate.xi_ = site.X;
        gate.yi_ = site.Y;
        gate.width_ = site.Width;
        gate.height_ = site.Height;
    }
}

Ref<Gate> GameMap::GetGate(int32_t xi, int32_t yi) const {
    return ui::FirstOf(gates_, [&](const Gate& gate) { return gate.Cells().Contains(xi, yi); });
}

// This reads the gates, so UpdateGates must come first. The point is in the top row of the
// entrance, at half its width rounded down: a width of 3 gives xi_ + 1.
void GameMap::UpdateEntrances() {
    entranceGatePoints_.clear();
    for (const auto& gate : gates_)
        entranceGatePoints_.emplace_back(gate->xi_ + gate->width_ / 2, gate->yi_);
}

// The view range and the gates must be up to date before this. The cells out of sight come first,
// because the walking routes start and end at them.
void GameMap::UpdateEntryPoints() {
    for (const auto& markers : entryPointData_) {
        for (const Marker& marker : markers)
            marker->loc2_ = JustOutOfSight(*this, *marker);
    }
    const CellGrid<Ref<Gate>> forecourts = Forecourts(*this);
    entryPoints_[kOnFoot] =
        Routes(entryPointData_[kOnFoot], ChipModel::ID_ENTRYPOINT_IN, ChipModel::ID_ENTRYPOINT_OUT,
               [&](const Marker& in, const Marker& out) { return WalkingRoute(*this, forecourts, in, out); });
    entryPoints_[kByRoad] =
        Routes(entryPointData_[kByRoad], ChipModel::ID_CARPOINT_IN, ChipModel::ID_CARPOINT_OUT,
               [&](const Marker& in, const Marker& out) { return DrivingRoute(*this, in, out); });
}

// Every layer is searched, since the portway need not be the one that gives the chip its model.
// Outside the map the answer is false.
bool GameMap::CheckPort(int32_t xi, int32_t yi) const {
    const VfMapChip* chip = GetChipFromLocation(xi, yi);
    return chip && std::ranges::any_of(chip->Layers(), [](const auto& layer) {
               return layer.ModelId() == ChipModel::ID_PORTWAY;
           });
}

bool GameMap::LeadsToEntrance(const Location& cell) const {
    auto& routes = *Route();
    return routes.GetPassableBuilding(nullptr, cell.Xi, cell.Yi, ChipModel::ID_ENTRANCE, routes.kNoLimit) !=
           nullptr;
}

}  // namespace tarnwick::map
