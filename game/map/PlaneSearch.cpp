/*
 * Searches cell by cell for a cheap way for an aircraft, then thins it out to the points where it
 * turns. Find lets Begin reset the nodes, then takes them from the queue and has Expand price the
 * steps to their neighbours with StepCost until the goal comes up. The nodes are linked by
 * pointers into routeMap_, so an object can run just one search at a time. Waypoints needs the
 * map, but nothing of the search.
 */
#include "game/map/PlaneSearch.h"

#include <algorithm>

#include "framework/map/data/ModelCore.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {
namespace {

constexpr int32_t kStep = VfMap::ONE_STEP_COST;
constexpr float kSamePlace = 5 * 5;  // squared
constexpr float kStraight = 0.99f;   // the cosine of some eight degrees

// The cosine of the angle between the ways from one point to two others.
float Cosine(const Point& from, const Point& a, const Point& b) {
    return (a - from).Normalize().Dot((b - from).Normalize());
}

}  // namespace

std::vector<Location> PlaneSearch::Find(const Location& start, const Location& goal, RouteGroup groups,
                                        int32_t priorityDir) {
    if (!map_.CheckDataRange(start.Xi, start.Yi) || !map_.CheckDataRange(goal.Xi, goal.Yi)) return {};
    groups_ = groups;
    priorityDir_ = priorityDir;
    Begin(start, goal);
    while (!routeQueue_.Empty()) {
        RouteNode& node = routeQueue_.Take();
        if (node.IsGoal()) return node.Way();
        Expand(node, goal);
    }
    return {};
}

void PlaneSearch::Begin(const Location& start, const Location& goal) {
    if (routeMap_.Width() != map_.Width() || routeMap_.Height() != map_.Height())
        routeMap_ = CellGrid<RouteNode>(map_.Width(), map_.Height());
    // Costs, links and flags of the last search would mislead this one, so all nodes start anew
    // even if the grid keeps its size.
    for (const auto [x, y] : CellsOf(map_.Bounds()))
        routeMap_[y][x] = RouteNode(x, y);
    routeMap_[goal.Yi][goal.Xi].Flag |= RouteNode::FLAG_GOAL;
    MarkFacilityOn(goal, RouteNode::FLAG_GOAL_GROUP);
    MarkFacilityOn(start, RouteNode::FLAG_START_GROUP);

    RouteNode& first = routeMap_[start.Yi][start.Xi];
    // Every step costs at least 1, so no later estimate can come down to 0, and the start is never
    // entered again.
    first.Cost = first.Hcost = 0;
    routeQueue_.Clear();
    routeQueue_.Put(first);
}

void PlaneSearch::MarkFacilityOn(const Location& cell, int8_t flag) {
    const Ref<VfBuilding>& facility = map_.VfMap::GetBuildingFromLocation(cell.Xi, cell.Yi);
    if (!facility) return;
    for (const auto [x, y] : CellsOf(facility->GetFootprint()))
        routeMap_[y][x].Flag |= flag;
}

void PlaneSearch::Expand(RouteNode& node, const Location& goal) {
    for (int32_t dir = 0; dir < Dir::END; dir++) {
        const Location to = Location(node.Xi, node.Yi) + Dir::GetCellOffset(dir);
        if (!routeMap_.Contains(to.Xi, to.Yi)) continue;
        // Every step must cost something. Otherwise the search could go to and fro for ever.
        const int32_t step = map_.planeCorrectMap_[to.Yi][to.Xi] * StepCost(node, dir) / 100;
        // The -1 of StepCost ends here, too: at 50 percent, -50 / 100 is cut to 0.
        if (step <= 0) continue;

        const int32_t cost = node.Cost + step;
        const int32_t estimate = cost + kStep * (std::abs(to.Xi - goal.Xi) + std::abs(to.Yi - goal.Yi));
        RouteNode& next = routeMap_[to.Yi][to.Xi];
        // The distance to the goal is the same for all ways to this cell, so this really compares
        // their costs. On a tie the later way wins.
        if (estimate > next.Hcost) continue;
        next.From = &node;
        next.Cost = cost;
        next.Hcost = estimate;
        next.Dist = static_cast<int16_t>(node.Dist + 1);
        routeQueue_.Put(next);
    }
}

// An aircraft covers four cells, and the most expensive one counts. -1 if it can't go there.
int32_t PlaneSearch::StepCost(const RouteNode& node, int32_t dir) const {
    const Location offset = Dir::GetCellOffset(dir);
    const bool sideways = offset.Yi == 0;
    int32_t dearest = -1;
    for (const auto [x, y] : CellsOf(Footprint(node.Xi, node.Yi, {2, 2}))) {
        const Location to = Location(x, y) + offset;
        if (!routeMap_.Contains(x, y) || !routeMap_.Contains(to.Xi, to.Yi)) continue;
        const VfMapChip::RouteCost& route = map_.GetMapchip(x, y).Neighbor()[dir];
        if (route.Cost < 0) continue;

        const RouteNode& target = routeMap_[to.Yi][to.Xi];
        const auto& model = map_.GetMapchip(to.Xi, to.Yi).Core();
        const bool open = target.IsGoal() || target.IsGoalGroup() || (model && model->Passing());
        // The facility at the start is open whatever its model or group, so that the aircraft can
        // leave it. The one at the goal must still fit the groups.
        const bool allowed = target.IsStartGroup() || (open && groups_.Contains(route.Groups));
        // Across the direction of travel, the four cells form two pairs. Only the lower or right
        // cell of a pair asks Straddles, which compares its target with that of its partner.
        const bool secondOfPair = sideways ? y == node.Yi : x == node.Xi;
        const bool barred = !allowed || (secondOfPair && Straddles({x, y}, dir));
        const bool turns = node.From ? node.Turns(to.Xi - node.Xi, to.Yi - node.Yi)
                                     : priorityDir_ != -1 && dir != priorityDir_;
        // A barred cell isn't closed, but charged its ProhibitCost. A turn, or a first step off
        // priorityDir_, adds just 1, so it matters only between ways of nearly the same cost.
        dearest = std::max(dearest, (barred ? route.ProhibitCost : route.Cost) * kStep + turns);
    }
    return dearest;
}

// Whether the aircraft would roll onto two different kinds of ground: it covers this cell and the one above
// or left of it.
bool PlaneSearch::Straddles(const Location& cell, int32_t dir) const {
    const Location offset = Dir::GetCellOffset(dir);
    const Location to = cell + offset, beside = to - Location(std::abs(offset.Yi), std::abs(offset.Xi));
    return map_.ModelAt(to.Xi, to.Yi) != map_.ModelAt(beside.Xi, beside.Yi);
}

std::vector<Point> PlaneSearch::Waypoints(const std::vector<Location>& route, const Point& pos,
                                          const Point& to) const {
    std::vector<Point> middles;  // of the aircraft on each cell
    for (const Location& cell : route)
        middles.push_back(map_.GetMapchip(cell.Xi, cell.Yi).GetCenter() - Point(0, GameMap::STEP_Y));

    // The first or the last point is left out if the aircraft would have to turn back for it.
    std::vector<Point> points{pos};
    for (size_t i = 0; i < middles.size(); i++) {
        const Point& at = middles[i];
        const bool first = i == 0, last = i + 1 == middles.size();
        // If the aircraft is at 10 on a line, the first point at 0 and the second at 40, the ways
        // to them are opposite, the cosine is -1, and the first is skipped.
        if (first && ((at - pos).Length2() < kSamePlace || (!last && Cosine(pos, at, middles[1]) < 0)))
            continue;
        if (last && ((at - to).Length2() < kSamePlace || (!first && Cosine(middles[i - 1], to, at) < 0)))
            continue;
        points.push_back(at);
    }
    points.push_back(to);

    std::vector<Point> corners;
    for (size_t i = 1; i + 1 < points.size(); i++) {
        // For (0, 0), (10, 0), (20, 0) the cosine is 1 and the middle point goes; with (10, 10) as
        // the last it is about 0.71 and the point stays. The negated test also keeps a point if
        // the cosine is NaN.
        if (!(Cosine(points[i - 1], points[i], points[i + 1]) >= kStraight)) corners.push_back(points[i]);
    }
    corners.push_back(to);
    return corners;
}

}  // namespace tarnwick::map
