/*
 * Searches the cells of a map for a low-cost way to one of several goals, in the manner of A*,
 * with the distance to the goals as estimate. `Update` begins the search, keeps the goals that are
 * on the map and lets a `GoalSearch` flag goals, buildings and standing agents before it spreads
 * from the start. The routes and mapchip lookups all go through `Update` and differ in what they
 * read from the goal's node. Nodes and queue belong to the `RouteMap` and serve the next search
 * too, so a returned node has to be read before that one begins.
 */
#include "base/common/cfg/Config.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/objects/MapObject.h"
#include "framework/map/route/RouteMap.h"
#include "framework/map/route/SubCellGrid.h"
#include "framework/ui/Debug.h"

namespace tarnwick::velto::framework::map::route {

// One search for a goal, from its marks to its end.
class RouteMap::GoalSearch {
public:
    GoalSearch(RouteMap& route, const Location& start, const Goals& goals, RouteGroup groups,
               int32_t priorityDir, bool passOnly)
        : route_(route),
          cells_(route.cells_),
          start_(cells_.IndexOf(start.Xi, start.Yi)),
          goals_(goals),
          groups_(groups),
          priorityDir_(priorityDir),
          passOnly_(passOnly) {}

    // The marks have to be complete before the first step, because `Weigh` and `Preference` read
    // them from the nodes. Returns the node of the goal that was reached, from which `From` leads
    // back to the start, or null once the queue has run empty.
    RouteNode* Run() {
        MarkGoals();
        if (const VfBuilding* building = cells_.CostsAt(start_).building)
            Mark(*building, RouteNode::FLAG_START_GROUP);
        // Standing agents matter only in cells of a marked building, so without one the pass over
        // all agents is spared.
        if (hasBuildings_) MarkStandingAgents();

        auto& open = route_.routeQueue_;
        RouteNode& first = route_.NodeAt(start_);
        first.Cost = first.Hcost = 0;
        // The start counts as passable, or a search with `passOnly` would drop it at once and find
        // nothing.
        first.Flag |= RouteNode::FLAG_PASS;
        open.Clear();
        open.Put(first);
        while (!open.Empty()) {
            RouteNode& node = open.Take();
            // Comes before the test for a goal, so that `passOnly` also refuses a goal that no
            // passable step has reached.
            if (passOnly_ && !node.IsPass()) continue;
            if (node.IsGoal()) {
                open.SettleAll();  // none of them can be better
                return &node;
            }
            Expand(node);
        }
        return nullptr;
    }

private:
    // Ratios and costs are multiplied by these.
    static constexpr int32_t kPastSomebody = 2;
    // For a step straight from one building into another when neither is open. Together with
    // `kPastSomebody` the ratio becomes ten times as high.
    static constexpr int32_t kBetweenBuildings = 5;
    static constexpr int32_t kDeadEnd = 10;  // a step behind which a search with `passOnly` can't go on

    struct Step {
        int32_t cost;  // negative forbids it
        // A step that isn't passable can still be taken, at its cost, by a search without
        // `passOnly`.
        bool passable;
    };

    void Mark(const VfBuilding& building, int8_t flag) {
        route_.MarkBuilding(building, flag);
        hasBuildings_ = true;
    }

    // Two passes are needed: the first flags whole buildings, the second turns the goal cells from
    // members of the group into goals. In a single pass, a building flagged again for a later goal
    // would give its finished cells the group flag back. `last` skips only repeats in a row, so
    // goals in the buildings A, B, A mark A twice.
    void MarkGoals() {
        const VfBuilding* last = nullptr;
        goals_.ForEach([&](int32_t x, int32_t y) {
            const VfBuilding* building = cells_.CostsAt(cells_.IndexOf(x, y)).building;
            if (!building || building == last) return;
            last = building;
            const data::ChipStructure* structure = building->Core()->Structure();
            const bool hasPriority = structure && structure->InPriority;
            Mark(*building, RouteNode::FLAG_GOAL_GROUP | (hasPriority ? RouteNode::FLAG_PRIORITY : 0));
        });
        goals_.ForEach([&](int32_t x, int32_t y) {
            RouteNode& goal = route_.Get(x, y);
            goal.Flag = static_cast<int8_t>((goal.Flag & ~RouteNode::FLAG_GOAL_GROUP) | RouteNode::FLAG_GOAL);
        });
    }

    // Inside the buildings at both ends, one walks round those who stand there.
    void MarkStandingAgents() {
        const component::WorldComponent* world = route_.map_.World();
        if (!world) return;
        for (const MapObject* agent : world->Agents()) {
            // An agent whose position has changed since the last one is on the move and costs
            // nothing, nor does a hidden or disposed one.
            if (agent->LastPosition() != agent->Position || !agent->Visible() || agent->IsDisposed())
                continue;
            const Location cell = agent->GetLocation();
            if (!cells_.Holds(cell.Xi, cell.Yi)) continue;
            const RouteNode& node = route_.NodeAt(cells_.IndexOf(cell.Xi, cell.Yi));
            if (node.IsGoalGroup() || node.IsStartGroup()) MarkStepsInto(cell);
        }
    }

    // Flags the neighbours, not the cell itself, because the charge is for a step. With a
    // direction whose offset is (1, 0) and an agent at (5, 3), cell (4, 3) gets that direction as
    // its `evadeDir_`, and `Weigh` doubles the penalty for it.
    void MarkStepsInto(const Location& cell) {
        for (int8_t dir = 0; dir < Dir::END; dir++) {
            const Location from = cell - Dir::GetCellOffset(dir);
            if (!cells_.Holds(from.Xi, from.Yi)) continue;
            RouteNode& node = route_.Get(from.Xi, from.Yi);
            // A node holds one such direction, -1 being none. The first one found stays, even when
            // agents stand on several sides.
            if (node.evadeDir_ == -1) node.evadeDir_ = dir;
        }
    }

    void Expand(RouteNode& node) {
        const int32_t from = cells_.IndexOf(node.Xi, node.Yi);
        const std::array<int32_t, 4> strides = cells_.Strides();
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            // Has to be asked before the index is formed: at the edge of the map, adding the
            // stride would give an index that is no neighbour's.
            if (!(cells_.ExitsAt(from).onMap >> dir & 1)) continue;
            const int32_t to = from + strides[static_cast<size_t>(dir)];
            RouteNode& next = route_.NodeAt(to);
            const Step step = Weigh(node, from, next, to, dir);
            if (step.cost < 0 || route_.IsVetoed(next.Xi, next.Yi)) continue;

            const int32_t cost = node.Cost + step.cost + Preference(node, next, dir);
            const int32_t hcost = cost + goals_.DistanceFrom(next.Xi, next.Yi) * ONE_STEP_COST;
            // A tie replaces the earlier way, so of two equal sums the one found later stays.
            if (hcost > next.Hcost || cost < node.Cost) continue;
            next.From = &node;
            next.Cost = cost;
            next.Hcost = hcost;
            next.Dist = static_cast<int16_t>(node.Dist + 1);
            if (step.passable) next.Flag |= RouteNode::FLAG_PASS;
            route_.routeQueue_.Put(next);
        }
    }

    // A small extra cost: of equal ways, the straighter wins, or the one through the building that wants it.
    int32_t Preference(const RouteNode& node, const RouteNode& next, int32_t dir) const {
        // The first step has no direction before it to compare with, so it is held against
        // `priorityDir_`, where -1 means that no direction is preferred.
        const bool turns = node.From ? node.Turns(next.Xi - node.Xi, next.Yi - node.Yi)
                                     : priorityDir_ != -1 && dir != priorityDir_;
        // Between 0 and 2: a straight step into a priority cell adds nothing, a turn into a cell
        // without priority adds 2.
        return turns + !next.IsPriority();
    }

    // The order matters: first the cell's own costs with the map's correction and the penalties,
    // then trespassing, which replaces that price, and last the surcharge for `passOnly`.
    Step Weigh(const RouteNode& node, int32_t from, const RouteNode& next, int32_t to, int32_t dir) const {
        const Correction correction = route_.CorrectionAt(from, dir);
        const RouteCells::Costs &here = cells_.CostsAt(from), &there = cells_.CostsAt(to);
        RouteCells::Costs::Step costs = here.steps[static_cast<size_t>(dir)];
        bool ok = cells_.ExitsAt(from).ok >> dir & 1;
        // With an open start the first step may go to any side at cost 1, whatever the exits say.
        // The correction still applies to it.
        if (route_.openStart_ && from == start_) ok = true, costs.cost = 1;

        // At a ratio of 100 the penalty is 200 past an agent, 500 between two buildings, and 1000
        // where both apply.
        int32_t penalty = correction.ratio;
        if (node.evadeDir_ == dir) penalty *= kPastSomebody;
        if (here.building && there.building && here.building != there.building && !IsOpen(here) &&
            !IsOpen(there))
            penalty *= kBetweenBuildings;
        Step step = BaseStep(costs, ok, correction, penalty);
        // Leaves before the trespass rule, which would otherwise put a new price on a forbidden
        // step.
        if (step.cost < 0) return step;
        step.cost *= ONE_STEP_COST;

        constexpr int8_t kOwn =
            RouteNode::FLAG_GOAL | RouteNode::FLAG_GOAL_GROUP | RouteNode::FLAG_START_GROUP;
        // Two ways to trespass: into a cell that isn't open and belongs to neither end of the
        // route, or through an exit that doesn't admit the agent's groups, unless it leads to a
        // cell of the start's building.
        const bool trespasses = (!(next.Flag & kOwn) && !IsOpen(there)) ||
                                (!next.IsStartGroup() && !cells_.ExitsAt(from).Admits(groups_, dir));
        // A correction of OK lifts the trespass. Otherwise the prohibit cost replaces the whole
        // price, penalties included, and the step stops being passable.
        if (trespasses && correction.pass != CorrectPass::OK)
            step = {correction.ratio * costs.prohibit * ONE_STEP_COST / 100, false};
        // `Run` goes no further from a cell reached only this way, so the higher cost lets a
        // passable way to the same cell win.
        if (passOnly_ && !step.passable) step.cost *= kDeadEnd;
        return step;
    }

    // `penalty` is the correction's ratio with what makes this step worse.
    static Step BaseStep(const RouteCells::Costs::Step& costs, bool ok, const Correction& correction,
                         int32_t penalty) {
        const int32_t plain = correction.ratio * costs.cost / 100;
        switch (correction.pass) {
            case CorrectPass::None:
                // With ratio 100, cost 4 and penalty 200 a step that is ok costs 4 * 200 / 100 =
                // 8. One that isn't keeps the plain 4, but isn't passable.
                return {ok ? plain * penalty / 100 : plain, ok};
            case CorrectPass::OK:
                // The correction opens the way: passable in both cases, but where the cells
                // themselves don't allow the step, the permit cost and the penalty are due.
                return {ok ? plain : penalty * costs.permit / 100, true};
            case CorrectPass::NG:
                // The correction closes the way: passable in neither case, and a step that the
                // cells would allow is charged the prohibit cost.
                return {ok ? correction.ratio * costs.prohibit / 100 : plain, false};
        }
        return {plain, true};
    }

    bool IsOpen(const RouteCells::Costs& cell) const {
        // While the start is open, every cell with the start's model counts as open too, not just
        // those of the building that stands there.
        return cell.isOpen || (route_.openStart_ && cell.modelId == cells_.CostsAt(start_).modelId);
    }

    RouteMap& route_;
    const RouteCells& cells_;
    // Computed from `cells_`, which itself comes from `route_`, so these three have to stay
    // declared in this order. The start must lie on the map.
    const int32_t start_;
    const Goals goals_;
    const RouteGroup groups_;
    const int32_t priorityDir_;
    const bool passOnly_;
    bool hasBuildings_ = false;
};

RouteNode* RouteMap::Update(const MapObject* agent, int32_t x, int32_t y, const Goals& goals,
                            int32_t priorityDir, bool passOnly) {
    BeginSearch(x, y);
    const Goals onMap = goals.Within(Width(), Height(), goalsOnMap_);
    // Goals that all lie off the map end the matter here. An empty set passed in goes on: no node
    // is a goal then, and the search spreads until the queue is empty.
    if (onMap.Empty() && !goals.Empty()) return nullptr;
    RouteNode* goal = GoalSearch(*this, {x, y}, onMap, GroupsOf(agent), priorityDir, passOnly).Run();
    if (ui::Debug::Route && common::cfg::Config::PRINT) teskel::util::Log::Info(Picture({x, y}, goal));
    return goal;
}

RouteNode* RouteMap::Update(const MapObject* agent, int32_t x1, int32_t y1, int32_t x2, int32_t y2,
                            int32_t priorityDir, bool passOnly) {
    return Update(agent, x1, y1, Rect(x2, y2, 1, 1), priorityDir, passOnly);
}

RouteNode* RouteMap::Update(const MapObject* agent, int32_t x, int32_t y, const VfBuilding& building,
                            int32_t priorityDir, bool passOnly) {
    // Every cell of the footprint is a goal, and the search ends at the first one it takes.
    return Update(agent, x, y, building.GetFootprint(), priorityDir, passOnly);
}

// ---- Routes

std::vector<Location> RouteMap::GetRoute(const MapObject* agent, int32_t x, int32_t y, const Goals& goals,
                                         int32_t priorityDir, bool passOnly) {
    const RouteNode* goal = Update(agent, x, y, goals, priorityDir, passOnly);
    return goal ? goal->Way() : std::vector<Location>();
}

std::vector<Location> RouteMap::GetRoute(const MapObject* agent, int32_t x1, int32_t y1, int32_t x2,
                                         int32_t y2, int32_t priorityDir, bool passOnly) {
    return GetRoute(agent, x1, y1, Rect(x2, y2, 1, 1), priorityDir, passOnly);
}

std::vector<Location> RouteMap::GetRoute(const MapObject* agent, int32_t x, int32_t y,
                                         const VfBuilding& building, int32_t priorityDir, bool passOnly) {
    return GetRoute(agent, x, y, building.GetFootprint(), priorityDir, passOnly);
}

// The first point is the given one, not the centre of its sub-cell. It comes back alone when there
// is no way, and also when the way has fewer than two corners, as one that ends where it begins.
std::vector<PointF> RouteMap::GetObstacleRoute(const MapObject* agent, float x, float y, const Location& goal,
                                               int32_t priorityDir) {
    std::vector<PointF> points{{x, y}};
    const Location cell = map_.GetCellLocation(x, y);
    const std::vector<Location> route = GetRoute(agent, cell.Xi, cell.Yi, goal.Xi, goal.Yi, priorityDir);
    if (route.empty()) return points;

    const SubCellGrid grid(map_, route);
    const std::vector<Location> corners =
        SubCellGrid::Corners(grid.Search(grid.Under(points[0]), grid.BlockOf(goal), priorityDir));
    if (corners.size() < 2) return points;
    for (size_t i = 1; i < corners.size(); i++)
        points.push_back(grid.CenterOf(corners[i]));

    // The first stretch runs along an axis of the map, wherever in its sub-cell it begins.
    const PointF across = PointF(corners[0].Xi == corners[1].Xi ? 1 : -1, 2).Normalize();
    // Takes away the part of the stretch that lies across the axis. With equal Xi, a start at (0,
    // 0) and a corner at (-20, 12), `across` is (1, 2) / √5 and the part to remove (0.8, 1.6),
    // which leaves (-20.8, 10.4): two to the side for one down.
    points[1] -= across * (points[1] - points[0]).Dot(across);
    return points;
}

// ---- The way into a building

namespace {

VfMapChip* ChipOf(const VfMap& map, const RouteNode* node) {
    return node ? &map.GetMapchip(node->Xi, node->Yi) : nullptr;
}

// Without an agent the result is -1, so that no direction is preferred for the first step.
int32_t FacingOf(const objects::MapObject* agent) {
    return agent ? agent->dir_ : -1;
}

}  // namespace

// The chip of the building at which the route ends, or null when there is no way in.
VfMapChip* RouteMap::GetNearMapchip(const MapObject* agent, int32_t x, int32_t y,
                                    const VfBuilding& building) {
    return ChipOf(map_, Update(agent, x, y, building, FacingOf(agent), false));
}

// The last chip before the building, as all its cells are goals and the search stops at the first.
// Null without a way, and also when the start already lies in the footprint, since that goal has
// no node before it.
VfMapChip* RouteMap::GetNeighborMapchip(const MapObject* agent, int32_t x, int32_t y,
                                        const VfBuilding& building) {
    const RouteNode* goal = Update(agent, x, y, building, FacingOf(agent), false);
    return goal ? ChipOf(map_, goal->From) : nullptr;
}

VfMapChip* RouteMap::GetNearMapchip(const MapObject& agent, const VfBuilding& building) {
    const Location cell = agent.GetLocationOnMap();
    return GetNearMapchip(&agent, cell.Xi, cell.Yi, building);
}

VfMapChip* RouteMap::GetNeighborMapchip(const MapObject& agent, const VfBuilding& building) {
    const Location cell = agent.GetLocationOnMap();
    return GetNeighborMapchip(&agent, cell.Xi, cell.Yi, building);
}

}  // namespace tarnwick::velto::framework::map::route
