// The lanes of the apron. They lead from each exit of a runway to every spot and hangar that can be reached
// from there. Aircraft prefer them, and the pieces of apron on them show yellow lines.
#include <algorithm>

#include "game/data/facilities/ChipModel.h"
#include "game/game/human/Walkers.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/PlaneSearch.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using game::walkers::Ways;
using velto::framework::map::route::RouteGroup;
using velto::framework::map::route::RouteMap;
using Groups = ChipModel::RouteGroups;
using Lanes = CellGrid<uint8_t>;

constexpr int32_t kCostOffLane = 200, kCostOnLane = 150;
constexpr int32_t kHangarNearSpot = 4;  // cells

constexpr RouteGroup kOffRunway = Ways(Groups::Taxiway, Groups::Apron);

// The direction in which aircraft leave the runway over this chip; -1 if it is no exit.
int32_t ExitOf(const VfMapChip& chip) {
    constexpr std::array<int32_t, 2> kFrames[Dir::END] = {{6, 16}, {18, 28}, {3, 13}, {23, 33}};
    for (int32_t dir = 0; dir < Dir::END && chip.ModelId() == ChipModel::ID_TAXIWAY; dir++) {
        if (std::ranges::count(kFrames[dir], chip.Frame()) > 0) return dir;
    }
    return -1;
}

// ---- Finding the lanes

struct Endpoint {
    Location cell;
    int32_t modelId;  // taxiway, spot or hangar
};

std::vector<Endpoint> Endpoints(const GameMap& map) {
    std::vector<Endpoint> endpoints;
    for (const VfMapChip* chip : map.Mapchips()) {
        const int32_t modelId = chip->ModelId(), exit = ExitOf(*chip);
        if (exit == -1 && !(HoldsAircraft(modelId) && chip->IsSubstantialBuilding())) continue;
        const Location cell =
            Location(chip->Xi(), chip->Yi()) + (exit == -1 ? Location() : Dir::GetCellOffset(exit));
        if (map.CheckDataRange(cell.Xi, cell.Yi)) endpoints.push_back({cell, modelId});
    }
    return endpoints;
}

bool WantsLane(const Endpoint& from, const Endpoint& to) {
    if (from.modelId == ChipModel::ID_TAXIWAY) return HoldsAircraft(to.modelId);
    const Location way = to.cell - from.cell;
    return from.modelId == ChipModel::ID_SPOT && to.modelId == ChipModel::ID_HANGAR &&
           std::max(std::abs(way.Xi), std::abs(way.Yi)) <= kHangarNearSpot;
}

// A lane's line is painted by pieces. So the route must go through the middle of every piece, and there must
// be room for the wings.
bool IsLane(const GameMap& map, const std::vector<Location>& route, const VfBuilding& goal) {
    const auto carries = [&](int32_t x, int32_t y) {
        return map.ModelAt(x, y) == ChipModel::ID_APRON || goal.GetFootprint().Contains(x, y);
    };
    // The piece that the route is on; while `owing`, it hasn't passed its middle yet.
    const VfBuilding* piece = nullptr;
    bool owing = false;
    for (const Location& cell : route) {
        const VfMapChip& chip = map.GetMapchip(cell.Xi, cell.Yi);
        const bool onApron = chip.ModelId() == ChipModel::ID_APRON;
        if (!onApron && chip.ModelId() != ChipModel::ID_TAXIWAY && !HoldsAircraft(chip.ModelId()))
            return false;
        if (const VfBuilding* here = onApron ? chip.Building().Get() : nullptr; here != piece) {
            if (owing) return false;
            piece = here;
            owing = onApron;
        }
        if (!onApron) continue;
        if (&cell != &route.front() && !(carries(cell.Xi, cell.Yi - 1) && carries(cell.Xi - 1, cell.Yi)))
            return false;
        if (chip.IsSubstantialBuilding()) owing = false;
    }
    return !owing;
}

void TraceLanes(GameMap& map, const Endpoint& from, const std::vector<Endpoint>& endpoints, Lanes& lanes) {
    std::vector<Ref<Building>> goals;
    for (const Endpoint& to : endpoints) {
        if (WantsLane(from, to)) goals.push_back(map.GetBuildingFromLocation(to.cell.Xi, to.cell.Yi));
    }
    if (goals.empty()) return;

    const auto [x, y] = std::pair(from.cell.Xi, from.cell.Yi);
    const Point start = map.GetCellCenter(x, y) - Point(0, GameMap::STEP_Y);
    std::vector<Location> route;
    for (const auto& goal :
         map.Route()->GetPassableBuildings(nullptr, x, y, kOffRunway, goals, RouteMap::kNoLimit)) {
        map.GetPlaneRoute(start, goal.Building->GetCenter(), route, kOffRunway, -1);
        const bool isLane = IsLane(map, route, *goal.Building);
        lanes[y][x] |= isLane;
        for (const Location& cell : route) {
            lanes[cell.Yi][cell.Xi] |= isLane;
            map.planeCorrectMap_[cell.Yi][cell.Xi] = kCostOnLane;
        }
    }
}

// ---- Painting them

// A piece's frame by the sides at which its lines leave it.
struct ApronTemplate {
    std::array<bool, Dir::END> Move;
    int32_t Frame;
};
constexpr ApronTemplate apronTable_[] = {
    {{0, 1, 0, 1}, 1},  {{1, 0, 1, 0}, 2},                                         // straight
    {{0, 0, 1, 1}, 3},  {{1, 1, 0, 0}, 4}, {{1, 0, 0, 1}, 5}, {{0, 1, 1, 0}, 6},   // bends
    {{0, 1, 1, 1}, 7},  {{1, 1, 1, 0}, 8}, {{1, 0, 1, 1}, 9}, {{1, 1, 0, 1}, 10},  // branches
    {{1, 1, 1, 1}, 11},
};
// The frame of a piece that only lies beside a lane, by the side on which the lane is.
constexpr std::pair<int32_t, int32_t> kBesideLane[] = {
    {Dir::UP, 12}, {Dir::DOWN, 13}, {Dir::LEFT, 14}, {Dir::RIGHT, 15}};

class LinePainter {
public:
    LinePainter(const GameMap& map, const Lanes& lanes) : map_(map), lanes_(lanes) {}

    int32_t FrameOf(const VfBuilding& piece) const {
        const Location anchor = piece.RightBottom();
        if (IsOnLane(anchor)) {
            const std::array sides{Leaves(piece, Dir::UP), Leaves(piece, Dir::RIGHT),
                                   Leaves(piece, Dir::DOWN), Leaves(piece, Dir::LEFT)};
            const auto fitting = std::ranges::find(apronTable_, sides, &ApronTemplate::Move);
            return fitting == std::end(apronTable_) ? 0 : fitting->Frame;
        }
        for (const auto& [dir, frame] : kBesideLane) {
            const Location near = anchor + Dir::GetCellOffset(dir), far = near + Dir::GetCellOffset(dir);
            if (IsOnLane(near) && !IsOnLane(far) && IsApronAnchor(far)) return frame;
        }
        return 0;
    }

private:
    bool IsOnLane(const Location& cell) const {
        return lanes_.Contains(cell.Xi, cell.Yi) && lanes_[cell.Yi][cell.Xi];
    }
    bool IsApron(const Location& cell) const { return map_.ModelAt(cell.Xi, cell.Yi) == ChipModel::ID_APRON; }
    bool IsApronAnchor(const Location& cell) const {
        return IsApron(cell) && map_.GetMapchip(cell.Xi, cell.Yi).IsSubstantialBuilding();
    }

    // The place of an aircraft is the lower right one of its four cells. So a lane that leaves the piece
    // upwards or to the left is found in the piece's own cells on that side, and one that leaves downwards or
    // to the right in its neighbour's.
    bool Leaves(const VfBuilding& piece, int32_t dir) const {
        const Location anchor = piece.RightBottom(), out = Dir::GetCellOffset(dir);
        const Location back(-std::abs(out.Yi), -std::abs(out.Xi));  // along the side, from the anchor's line
        const bool behind = dir == Dir::UP || dir == Dir::LEFT;
        const Size size = piece.GetSize();
        const int32_t length = out.Xi == 0 ? size.Width : size.Height,
                      depth = out.Xi == 0 ? size.Height : size.Width;

        const Location across = anchor + out * (behind ? 2 : 1);
        const bool apronGoesOn =
            IsApronAnchor(anchor + out * 2) || (IsApron(across) && IsApron(across + back));
        for (int32_t i = 0; i < length; i++) {
            const Location cell = anchor + out * (behind ? depth : 1) + back * i;
            const VfMapChip* neighbour = map_.GetChipFromLocation(cell.Xi, cell.Yi);
            if (!neighbour) continue;
            if (ExitOf(*neighbour) == game::walkers::Opposite(dir)) return true;
            const bool carriesOn = HoldsAircraft(neighbour->ModelId()) || (IsApron(cell) && apronGoesOn);
            if (carriesOn && IsOnLane(behind ? cell - out : cell)) return true;
        }
        return false;
    }

    const GameMap& map_;
    const Lanes& lanes_;
};

}  // namespace

bool HoldsAircraft(int32_t modelId) {
    return modelId == ChipModel::ID_SPOT || modelId == ChipModel::ID_HANGAR;
}

constinit const RouteGroup GameMap::kAirfield = Ways(Groups::Taxiway, Groups::Runway, Groups::Apron);

std::vector<Point> GameMap::GetPlaneRoute(const Point& pos, const Point& to, std::vector<Location>& route,
                                          RouteGroup routeGroup, int32_t priorityDir) {
    // The middle of an aircraft is the upper corner of its cell.
    const auto cellOf = [&](const Point& at) { return GetCellLocation(at + Point(0, STEP_Y / 2)); };
    route = planeSearch_->Find(cellOf(pos), cellOf(to), routeGroup, priorityDir);
    return planeSearch_->Waypoints(route, pos, to);
}

std::vector<Point> GameMap::GetPlaneRoute(const Point& pos, const Point& to, std::vector<Location>& route,
                                          int32_t priorityDir) {
    return GetPlaneRoute(pos, to, route, kAirfield, priorityDir);
}

void GameMap::UpdateApron() {
    if (!std::exchange(updateApron_, false)) return;
    planeCorrectMap_ = CellGrid<int32_t>(Width(), Height(), kCostOffLane);
    Lanes lanes(Width(), Height());
    const std::vector<Endpoint> endpoints = Endpoints(*this);
    for (const Endpoint& from : endpoints)
        TraceLanes(*this, from, endpoints, lanes);

    const LinePainter painter(*this, lanes);
    for (const auto& piece : At(ModelTable(), ChipModel::ID_APRON)) {
        if (const int32_t frame = painter.FrameOf(*piece); frame != piece->Frame())
            piece->SetFrame(frame, false);
    }
}

}  // namespace tarnwick::map
