// Finds ways over the cells of one chip map, which owns it. It runs one search at a time, and the nodes of a
// search hold until the next one begins. They carry the number of their search, so a new one clears nothing
// and costs only as much as it visits.
//
//     RouteMap.cpp       the nodes, and corrections of single steps
//     RouteSearch.cpp    the cheapest way to a goal
//     RouteFlood.cpp     all that can be reached, ring by ring
//     RouteNear.cpp      buildings and chips by their distance on foot
//     RoutePicture.cpp   a search in letters, for the log
#pragma once

#include <functional>
#include <limits>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/type/PointF.h"
#include "framework/map/route/RouteCells.h"
#include "framework/map/route/RouteNode.h"

namespace tarnwick::velto::framework::map {

namespace objects {
class MapObject;
}

namespace route {

class RouteMap : public Object {
    using Goals = teskel::graph::Goals;
    using Location = teskel::type::Location;
    using MapObject = objects::MapObject;
    using PointF = teskel::type::PointF;
    using Rect = teskel::type::Rect;

public:
    static constexpr int32_t ONE_STEP_COST = 10;
    static constexpr int32_t kNoLimit = std::numeric_limits<int32_t>::max();

    explicit RouteMap(VfMap& map);
    ~RouteMap() override;
    void Reset();  // without limit, hook and corrections
    // To be called for every chip whose costs, layers or building have changed.
    void ChipChanged(int32_t xi, int32_t yi) { cells_.MarkChanged(xi, yi); }

    // May keep every search out of a cell.
    using OnCheckRouteDelegate = std::function<bool(VfMapChip& chip)>;
    const OnCheckRouteDelegate& CheckRouteMethod() const { return checkRoute_; }
    void SetCheckRouteMethod(OnCheckRouteDelegate method) { checkRoute_ = std::move(method); }

    // ---- The nodes as the last search left them

    int32_t Width() const { return cells_.Width(); }
    int32_t Height() const { return cells_.Height(); }
    RouteNode& Get(int32_t x, int32_t y);
    RouteNode& Item(int32_t x, int32_t y) { return Get(x, y); }

    // ---- The cheapest way to one of the goals: a list of cells, a rectangle, a cell or a building. A null
    //      agent belongs to all groups. The first step prefers `priorityDir`, unless that is -1. Steps that
    //      aren't meant to be taken are only dear; with `passOnly` no way goes on behind one.

    // The goal that was reached, or null. Goals outside the map don't count, a start there is an error.
    RouteNode* Update(const MapObject* agent, int32_t x, int32_t y, const Goals& goals, int32_t priorityDir,
                      bool passOnly);
    RouteNode* Update(const MapObject* agent, int32_t x1, int32_t y1, int32_t x2, int32_t y2,
                      int32_t priorityDir, bool passOnly);
    RouteNode* Update(const MapObject* agent, int32_t x, int32_t y, const VfBuilding& building,
                      int32_t priorityDir, bool passOnly);
    // The cells from the start to that goal; empty without a way.
    std::vector<Location> GetRoute(const MapObject* agent, int32_t x, int32_t y, const Goals& goals,
                                   int32_t priorityDir, bool passOnly = false);
    std::vector<Location> GetRoute(const MapObject* agent, int32_t x1, int32_t y1, int32_t x2, int32_t y2,
                                   int32_t priorityDir, bool passOnly = false);
    std::vector<Location> GetRoute(const MapObject* agent, int32_t x, int32_t y, const VfBuilding& building,
                                   int32_t priorityDir, bool passOnly = false);
    // Points of the screen from (x, y) into the goal cell, round the obstacles on the way.
    std::vector<PointF> GetObstacleRoute(const MapObject* agent, float x, float y, const Location& goal,
                                         int32_t priorityDir);

    // The chip where the way enters the building, and the one before it; null if there is no way.
    VfMapChip* GetNearMapchip(const MapObject& agent, const VfBuilding& building);
    VfMapChip* GetNearMapchip(const MapObject* agent, int32_t x, int32_t y, const VfBuilding& building);
    VfMapChip* GetNeighborMapchip(const MapObject& agent, const VfBuilding& building);
    VfMapChip* GetNeighborMapchip(const MapObject* agent, int32_t x, int32_t y, const VfBuilding& building);

    // While set, a search may leave its start in every direction, and cross all chips of the model there.
    void SetOpenStart(bool open) { openStart_ = open; }

    // ---- The flood. Every cell that it reaches is settled and knows its steps and the cell before it.

    // Asked at each cell; an answer other than null ends the flood and is its result.
    using PassCheckDelegate = std::function<Ref<Object>(const MapObject* agent, int32_t x, int32_t y,
                                                        int32_t dist, const Array<int32_t>& args)>;

    // Without `initialize`, the last flood continues. Targets that are reached are removed from the list, and
    // the flood ends when it is empty.
    Ref<Object> Update(const MapObject* agent, int32_t x, int32_t y, RouteGroup groups,
                       const PassCheckDelegate& check, const Array<int32_t>& args, bool initialize,
                       std::vector<const VfBuilding*>* targets);
    Ref<Object> Update(int32_t x, int32_t y, RouteGroup groups = RouteGroup::All());
    Ref<Object> Update(const MapObject* agent, int32_t x, int32_t y, const PassCheckDelegate& check,
                       const Array<int32_t>& args, bool initialize);
    Ref<Object> Update(int32_t x, int32_t y, const PassCheckDelegate& check, const Array<int32_t>& args,
                       bool initialize);
    int32_t SeekMax() const { return seekMax_; }  // in steps
    void SetSeekMax(int32_t steps) { seekMax_ = steps; }
    // [y][x]: whether the cell can be reached; in `map` as far as that goes, or in a new grid.
    Array<Array<bool>> GetWay(int32_t x, int32_t y, Array<Array<bool>> map = nullptr);
    bool CheckPassNeighbor(int32_t x, int32_t y, int32_t toX, int32_t toY);

    // ---- The nearest building of some models, at most `seekMax` steps away. Model -1 is any building.

    class PassBuildingResult;
    Ref<PassBuildingResult> GetPassableBuilding(const MapObject* agent, int32_t x, int32_t y, int32_t modelId,
                                                int32_t seekMax);
    Ref<PassBuildingResult> GetPassableBuilding(const MapObject* agent, int32_t x, int32_t y,
                                                const Array<int32_t>& modelIds, int32_t seekMax);
    Ref<PassBuildingResult> GetPassableBuilding(const MapObject* agent, int32_t x, int32_t y,
                                                RouteGroup groups, int32_t modelId, int32_t seekMax);
    Ref<PassBuildingResult> GetPassableBuilding(const MapObject* agent, int32_t x, int32_t y,
                                                RouteGroup groups, const Array<int32_t>& modelIds,
                                                int32_t seekMax);
    // What these ask at each cell of the flood. `args` are the models and then the limit.
    Ref<PassBuildingResult> CheckPassableBuilding(const MapObject* agent, int32_t x, int32_t y, int32_t dist,
                                                  const Array<int32_t>& args);

    // ---- Each entry of a list with its distance, nearest first. Those out of reach come last; the
    //      "passable" forms leave them out. A list is any range of Refs or pointers. Without groups and
    //      agent, the ways of group 0 count.

    struct RouteBuilding {
        Ref<VfBuilding> Building;       // null for a list of chips
        VfMapChip* Chip = nullptr;      // where it is entered
        VfMapChip* Neighbor = nullptr;  // and from where
        int32_t Dir = 0;                // of that step
        int32_t Distance = 0;  // steps to Neighbor; out of reach, the cells between as the crow flies
        bool Pass = false;
    };
    using NearList = std::vector<RouteBuilding>;

    template <class List>
    NearList GetNearBuildings(const MapObject* agent, int32_t x, int32_t y, RouteGroup groups,
                              const List& buildings, int32_t seekMax) {
        return NearBuildings(agent, {x, y}, groups, Pointers<VfBuilding>(buildings), seekMax);
    }
    template <class List>
    NearList GetNearBuildings(const MapObject* agent, int32_t x, int32_t y, const List& buildings,
                              int32_t seekMax) {
        return GetNearBuildings(agent, x, y, WalkingGroups(agent), buildings, seekMax);
    }
    template <class List>
    NearList GetPassableBuildings(const MapObject* agent, int32_t x, int32_t y, RouteGroup groups,
                                  const List& buildings, int32_t seekMax) {
        return Reached(GetNearBuildings(agent, x, y, groups, buildings, seekMax));
    }
    template <class List>
    NearList GetPassableBuildings(const MapObject* agent, int32_t x, int32_t y, const List& buildings,
                                  int32_t seekMax) {
        return Reached(GetNearBuildings(agent, x, y, buildings, seekMax));
    }
    template <class List>
    NearList GetNearMapchips(const MapObject* agent, int32_t x, int32_t y, RouteGroup groups,
                             const List& mapchips, int32_t seekMax) {
        return NearMapchips(agent, {x, y}, groups, Pointers<VfMapChip>(mapchips), seekMax);
    }
    template <class List>
    NearList GetPassableMapchips(const MapObject* agent, int32_t x, int32_t y, RouteGroup groups,
                                 const List& mapchips, int32_t seekMax) {
        return Reached(GetNearMapchips(agent, x, y, groups, mapchips, seekMax));
    }
    template <class List>
    NearList GetPassableMapchips(const MapObject* agent, int32_t x, int32_t y, const List& mapchips,
                                 int32_t seekMax) {
        return GetPassableMapchips(agent, x, y, WalkingGroups(agent), mapchips, seekMax);
    }

    // ---- Corrections open or close single steps, or change their cost by a ratio in percent. Where both
    //      layers have something to say, the local one holds.

    enum class CorrectLayer { Global, Local };
    enum class CorrectPass { None = -1, OK, NG };
    static constexpr int32_t CORRECT_LAYERS = 2;

    // Every step into the cell.
    void SetCollectCost(CorrectLayer layer, int32_t x, int32_t y, CorrectPass pass, int32_t ratio);
    // One step out of it.
    void SetCollectCost(CorrectLayer layer, int32_t x, int32_t y, int32_t dir, CorrectPass pass,
                        int32_t ratio);
    void GetCollectCost(CorrectLayer layer, int32_t x, int32_t y, int32_t dir, CorrectPass& pass,
                        int32_t& ratio) const;
    void ResetCollectCost(CorrectLayer layer);
    void ResetCollectCost(CorrectLayer layer, const Rect& range);
    // Only stored for the map's owner. Searches ignore it.
    void SetCollectEnable(CorrectLayer layer, bool enable) { correctEnable_[LayerIndex(layer)] = enable; }
    bool IsCollectEnable(CorrectLayer layer) const { return correctEnable_[LayerIndex(layer)]; }

private:
    class GoalSearch;
    class Flood;

    struct Correction {
        CorrectPass pass = CorrectPass::None;
        int32_t ratio = 100;

        bool Allows(bool ok) const { return pass == CorrectPass::None ? ok : pass != CorrectPass::NG; }
    };
    using StepCorrections = std::array<Correction, CORRECT_LAYERS>;

    void Refresh();
    void BeginSearch(int32_t x, int32_t y);
    RouteNode& NodeAt(int32_t index) {
        RouteNode& node = nodes_[static_cast<size_t>(index)];
        if (node.search_ != search_) {
            node = RouteNode(node.Xi, node.Yi);
            node.search_ = search_;
        }
        return node;
    }
    void MarkBuilding(const VfBuilding& building, int8_t flag);
    bool IsVetoed(int32_t x, int32_t y) const;
    String Picture(const Location& start, const RouteNode* goal);

    static size_t LayerIndex(CorrectLayer layer) { return layer == CorrectLayer::Local ? 1 : 0; }
    size_t StepIndex(int32_t x, int32_t y, int32_t dir) const;
    Correction CorrectionAt(int32_t index, int32_t dir) const {
        if (correctMap_.empty()) return {};
        const auto& [global, local] = correctMap_[static_cast<size_t>(index * 4 + dir)];
        return {local.pass != CorrectPass::None ? local.pass : global.pass,
                local.ratio != 100 ? local.ratio : global.ratio};
    }

    static RouteGroup GroupsOf(const MapObject* agent);       // all without one
    static RouteGroup WalkingGroups(const MapObject* agent);  // group 0 without one
    template <class T, class List>
    static std::vector<T*> Pointers(const List& list) {
        std::vector<T*> pointers;
        for (const auto& entry : list)
            pointers.push_back(&*entry);
        return pointers;
    }
    Ref<PassBuildingResult> SeekBuilding(const MapObject* agent, const Location& start, RouteGroup groups,
                                         const Array<int32_t>& args, bool resume);
    NearList NearBuildings(const MapObject* agent, const Location& start, RouteGroup groups,
                           const std::vector<VfBuilding*>& buildings, int32_t seekMax);
    NearList NearMapchips(const MapObject* agent, const Location& start, RouteGroup groups,
                          const std::vector<VfMapChip*>& mapchips, int32_t seekMax);
    RouteBuilding AccessTo(VfMapChip& chip, const Location& start);
    RouteBuilding AccessTo(VfBuilding& building, const Location& start);
    static NearList Reached(NearList list);

    VfMap& map_;
    RouteCells cells_;
    std::vector<RouteNode> nodes_;
    uint32_t search_ = 0;
    OnCheckRouteDelegate checkRoute_;

    teskel::graph::OpenList<RouteNode> routeQueue_;
    std::vector<Location> goalsOnMap_;
    bool openStart_ = false;

    // The flood's cells in the order in which it reached them; those from floodHead_ to floodTail_ are open.
    std::vector<int32_t> floodQueue_;
    size_t floodHead_ = 0, floodTail_ = 0;
    int32_t passCost_ = 0;
    int32_t seekMax_ = kNoLimit;
    const VfBuilding* startBuilding_ = nullptr;  // only to compare

    std::vector<StepCorrections> correctMap_;  // four for each cell; empty until the first is set
    std::array<bool, CORRECT_LAYERS> correctEnable_{true, true};
};

class RouteMap::PassBuildingResult : public Object {
public:
    const Ref<VfBuilding>& Building() const { return building_; }  // null for a model that is no building
    int32_t Distance() const { return distance_; }                 // steps to the cell next to it
    // Goes on behind that cell, as long as no other search has run.
    Ref<PassBuildingResult> Next() const;

private:
    friend class RouteMap;

    Ref<VfBuilding> building_;
    int32_t distance_ = 0;
    Location cell_;
    Ref<const MapObject> obj_;
    Ref<RouteMap> route_;
    Array<int32_t> args_;
};

}  // namespace route
}  // namespace tarnwick::velto::framework::map
