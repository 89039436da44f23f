/*
 * Finds buildings and chips by their distance on foot, in two ways that both rest on the flood.
 * SeekBuilding() lets CheckPassableBuilding() stop the flood at the first cell beside a wanted
 * model, and Next() continues the same flood from there. NearBuildings() and NearMapchips() let
 * the flood run first, then AccessTo() reads its nodes for each entry and the list is sorted.
 * Either way the answers depend on the nodes and the queue of that one flood, so no other search
 * may begin in between.
 */
#include <algorithm>
#include <cstdlib>
#include <ranges>

#include "base/Finally.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"
#include "framework/map/route/RouteMap.h"

namespace tarnwick::velto::framework::map::route {

using PassBuildingResult = RouteMap::PassBuildingResult;
using RouteBuilding = RouteMap::RouteBuilding;

namespace {

constexpr int32_t kAnyBuilding = -1;

// A limit belongs to one search: left standing, it would cut the next flood short unseen.
[[nodiscard]] auto Limit(RouteMap& route, int32_t seekMax) {
    // The caller must hold the returned object for as long as the flood runs. Its end puts back
    // kNoLimit and not the value from before, so a limit set earlier by hand doesn't outlast a
    // call that comes through here.
    route.SetSeekMax(seekMax);
    return Finally([&route] { route.SetSeekMax(RouteMap::kNoLimit); });
}

void SortByDistance(RouteMap::NearList& list) {
    // An entry out of reach at 3 sorts as 10003, behind one that is reached at 12. The sum has 64
    // bits because Distance can be as large as kNoLimit.
    constexpr int64_t kOutOfReach = 10000;
    std::ranges::stable_sort(
        list, {}, [](const RouteBuilding& entry) { return entry.Distance + (entry.Pass ? 0 : kOutOfReach); });
}

}  // namespace

// ---- The nearest building

Ref<PassBuildingResult> RouteMap::GetPassableBuilding(const MapObject* agent, int32_t x, int32_t y,
                                                      int32_t modelId, int32_t seekMax) {
    // Without an agent this seeks over all groups, whereas the lists by distance fall back on
    // group 0.
    return GetPassableBuilding(agent, x, y, GroupsOf(agent), modelId, seekMax);
}

Ref<PassBuildingResult> RouteMap::GetPassableBuilding(const MapObject* agent, int32_t x, int32_t y,
                                                      const Array<int32_t>& modelIds, int32_t seekMax) {
    return GetPassableBuilding(agent, x, y, GroupsOf(agent), modelIds, seekMax);
}

Ref<PassBuildingResult> RouteMap::GetPassableBuilding(const MapObject* agent, int32_t x, int32_t y,
                                                      RouteGroup groups, int32_t modelId, int32_t seekMax) {
    return SeekBuilding(agent, {x, y}, groups, Array<int32_t>::Of({modelId, seekMax}), false);
}

Ref<PassBuildingResult> RouteMap::GetPassableBuilding(const MapObject* agent, int32_t x, int32_t y,
                                                      RouteGroup groups, const Array<int32_t>& modelIds,
                                                      int32_t seekMax) {
    // Only a null list means any building. An empty one matches nothing.
    if (modelIds.IsNull()) return GetPassableBuilding(agent, x, y, groups, kAnyBuilding, seekMax);
    // The limit travels behind the models: models 3 and 7 with a limit of 20 become {3, 7, 20}.
    const Array<int32_t> args(modelIds.Length() + 1);
    *std::ranges::copy(modelIds, args.begin()).out = seekMax;
    return SeekBuilding(agent, {x, y}, groups, args, false);
}

Ref<PassBuildingResult> PassBuildingResult::Next() const {
    return route_->SeekBuilding(obj_.Get(), cell_, GroupsOf(obj_.Get()), args_, true);
}

// To resume, `start` is the cell that gave the last answer.
Ref<PassBuildingResult> RouteMap::SeekBuilding(const MapObject* agent, const Location& start,
                                               RouteGroup groups, const Array<int32_t>& args, bool resume) {
    // Read from `args` so that Next(), which has nothing but the stored list, searches under the
    // same limit.
    const auto limit = Limit(*this, args[args.Length() - 1]);
    const Location answered = resume ? start : Location::Null;
    const auto check = [&](const MapObject* who, int32_t x, int32_t y, int32_t dist,
                           const Array<int32_t>& wanted) {
        // On resuming, the cell that answered last stays silent, or Next() could return the same
        // building again.
        return Ref<Object>(Location(x, y) == answered ? nullptr
                                                      : CheckPassableBuilding(who, x, y, dist, wanted));
    };
    return Cast<PassBuildingResult>(Update(agent, start.Xi, start.Yi, groups, check, args, !resume, nullptr));
}

Ref<PassBuildingResult> RouteMap::CheckPassableBuilding(const MapObject* agent, int32_t x, int32_t y,
                                                        int32_t dist, const Array<int32_t>& args) {
    Refresh();
    // Leaves out the limit at the end, which would otherwise be taken for a model.
    const std::span<const int32_t> modelIds = args.Span(0, args.Length() - 1);
    for (const auto& [dx, dy] : Dir::CELL_OFFSET) {
        if (!cells_.Holds(x + dx, y + dy)) continue;
        const RouteCells::Costs& cell = cells_.CostsAt(cells_.IndexOf(x + dx, y + dy));
        // A model is matched by its number whether or not it is a building, so the result may
        // carry a null building; kAnyBuilding needs a cell that is marked as one.
        const auto isWanted = [&](int32_t id) {
            return id == cell.modelId || (id == kAnyBuilding && cell.building);
        };
        // Standing beside the model isn't enough: the step into it must be open and the hook must
        // let the cell through. The first direction that passes wins.
        if (!std::ranges::any_of(modelIds, isWanted) || !CheckPassNeighbor(x, y, x + dx, y + dy) ||
            IsVetoed(x + dx, y + dy))
            continue;

        const auto result = New<PassBuildingResult>();
        result->building_ = map_.GetMapchip(x + dx, y + dy).Building();
        result->distance_ = dist;
        result->cell_ = {x, y};
        if (agent) result->obj_ = RefTo(agent);
        result->route_ = RefTo(this);
        // A copy of its own, so that Next() isn't affected if the caller changes the list.
        result->args_ = args.Clone();
        return result;
    }
    return nullptr;
}

// ---- Lists by distance. Of two that are equally far, the later in the given list comes first.

RouteMap::NearList RouteMap::NearBuildings(const MapObject* agent, const Location& start, RouteGroup groups,
                                           const std::vector<VfBuilding*>& buildings, int32_t seekMax) {
    if (buildings.empty()) return {};
    const auto limit = Limit(*this, seekMax);
    // The flood removes the buildings that it reaches, so it gets a separate list; the given one
    // is still needed below.
    std::vector<const VfBuilding*> targets(buildings.begin(), buildings.end());
    Update(agent, start.Xi, start.Yi, groups, nullptr, nullptr, true, &targets);

    NearList list;
    list.reserve(buildings.size());
    // Going backwards and then sorting stably puts the later of two equals first: A and B, both at
    // 5, come out as B, A.
    for (VfBuilding* building : buildings | std::views::reverse)
        list.push_back(AccessTo(*building, start));
    SortByDistance(list);
    return list;
}

RouteMap::NearList RouteMap::NearMapchips(const MapObject* agent, const Location& start, RouteGroup groups,
                                          const std::vector<VfMapChip*>& mapchips, int32_t seekMax) {
    if (mapchips.empty()) return {};
    const auto limit = Limit(*this, seekMax);
    // There are no targets to end this flood early, so `seekMax` alone keeps it from covering all
    // that can be reached.
    Update(agent, start.Xi, start.Yi, groups, nullptr, nullptr, true, nullptr);

    NearList list;
    list.reserve(mapchips.size());
    for (VfMapChip* chip : mapchips | std::views::reverse)
        list.push_back(AccessTo(*chip, start));
    SortByDistance(list);
    return list;
}

RouteMap::NearList RouteMap::Reached(NearList list) {
    std::erase_if(list, [](const RouteBuilding& entry) { return !entry.Pass; });
    return list;
}

// Uses the first direction in which the building can be entered, which may not be the nearest.
RouteBuilding RouteMap::AccessTo(VfMapChip& chip, const Location& start) {
    const Location cell(chip.Xi(), chip.Yi());
    for (int32_t dir = 0; dir < Dir::END; dir++) {
        // Looks back along the step: if `dir` leads by (0,1), the chip (5,5) is entered from
        // (5,4). That cell counts only if this flood settled it.
        const Location from = cell - Dir::GetCellOffset(dir);
        if (!cells_.Holds(from.Xi, from.Yi)) continue;
        const RouteNode& node = Get(from.Xi, from.Yi);
        if (node.IsFix() && CheckPassNeighbor(from.Xi, from.Yi, cell.Xi, cell.Yi))
            return {nullptr, &chip, &map_.GetMapchip(from.Xi, from.Yi), dir, node.Dist, true};
    }
    // Pass stays false and the distance is only an estimate: from (2,3) to (5,7) it is 3 + 4 = 7.
    return {.Chip = &chip, .Distance = std::abs(start.Xi - cell.Xi) + std::abs(start.Yi - cell.Yi)};
}

RouteBuilding RouteMap::AccessTo(VfBuilding& building, const Location& start) {
    RouteBuilding best{.Distance = kNoLimit};
    const Grid<VfMapChip*>& chips = building.Mapchips();
    const Rect all(0, 0, chips.Width(), chips.Height());
    for (const auto [x, y] : CellsOf(all)) {
        // Only chips on the rim can be entered from outside. Of 4 by 3 chips the inner two are
        // skipped and ten are tried.
        if (Grown(all, -1).Contains(x, y)) continue;
        const RouteBuilding access = AccessTo(*chips[y][x], start);
        // Being reachable counts before distance, so a chip reached at 9 replaces one out of reach
        // at 2. Between equals the first found stays.
        if (access.Pass == best.Pass ? access.Distance < best.Distance : access.Pass) best = access;
    }
    // Set last, because each better chip overwrites the whole entry with one that has no building.
    best.Building = RefTo(&building);
    return best;
}

}  // namespace tarnwick::velto::framework::map::route
