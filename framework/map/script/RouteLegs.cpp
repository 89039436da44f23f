/*
 * Turns a route over cells into walking points in two steps. CutIntoLegs splits the route at its
 * turns, and PointsOfLeg then works out one leg from the agent's position at the time of the call,
 * so the next leg starts from where the agent really stands. Over open ground the points come from
 * geometry on cell centres. Where a leg's cells have obstacles, a search over sub-cells supplies
 * the corners instead. Nothing is kept between calls, so the caller has to say which leg is the
 * first and pass the goal with the last.
 */
#include "framework/map/script/RouteLegs.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "base/teskel/math/VeltoMath.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"
#include "framework/map/route/SubCellGrid.h"

namespace tarnwick::velto::framework::map::script {

using objects::MapObject;
using route::SubCellGrid;

namespace {

using Cells = std::vector<Location>;
using Points = std::vector<PointF>;

// Looks at every cell, so one outside the map is an error before anything is laid out for it.
bool HasObstacles(const VfMap& map, const Cells& cells) {
    const auto hasAny = [&](const Location& cell) { return SubCellGrid::ObstaclesAt(map, cell).has_value(); };
    // count_if visits the whole list, whereas any_of would stop at the first hit and leave later
    // cells unchecked.
    return std::ranges::count_if(cells, hasAny) > 0;
}

// ---- Cutting

struct Stretch {
    Cells cells;
    // The route point at which the cut was made. Over open ground it lies one cell past the last
    // of `cells`.
    Point end;
};

// Among obstacles a stretch goes one cell round its corner, so that the path finder sees both sides of that.
std::vector<Stretch> CutAtTurns(const VfMap& map, const std::vector<Point>& route) {
    std::vector<Stretch> stretches;
    Cells cells;
    Location before = map.GetCellLocation(route.front()), heading;
    for (size_t i = 0; i + 1 < route.size(); i++) {
        const Location cell = map.GetCellLocation(route[i]);
        cells.push_back(cell);
        // A turn shows one cell late. With (1,0), (2,0), (2,1) the heading is (1,0), so (3,0) was
        // expected and the corner is `before`, (2,0). Over open ground the stretch ends there and
        // the next starts with (2,0), (2,1). Among obstacles it ends on (2,1), and the next starts
        // there.
        if (heading != Location() && before + heading != cell) {
            const bool goesRound = HasObstacles(map, cells);
            if (!goesRound) cells.pop_back();
            stretches.push_back(
                {std::exchange(cells, goesRound ? Cells{cell} : Cells{before, cell}), route[i]});
        }
        heading = cell - std::exchange(before, cell);
    }
    // The loop leaves out the last point, so a turn into the last cell makes no cut.
    cells.push_back(map.GetCellLocation(route.back()));
    stretches.push_back({std::move(cells), route.back()});
    return stretches;
}

// The best sub-cells along the side by which the stretch enters its last cell: free ones, the middle first.
Cells EntrySide(const VfMap& map, const Stretch& stretch) {
    // Needs two cells or more, which holds because CutIntoLegs drops shorter stretches first.
    const Cells& cells = stretch.cells;
    const int32_t dir = std::max(Dir::GetDirect(cells[cells.size() - 2], cells.back(), true), Dir::UP);
    const Location step = Dir::GetCellOffset(dir);
    const auto obstacles = SubCellGrid::ObstaclesAt(map, map.GetCellLocation(stretch.end));

    Cells best;
    int32_t bestScore = -1;
    for (int32_t j = 0; j < ViewMode::SUB_CELLS; j++) {
        // The side entered is opposite to the step: going right, step.Xi is 1 and the column is 0;
        // going left, it is -1 and the column is 2.
        const Location sub = step.Xi != 0 ? Location(1 - step.Xi, j) : Location(j, 1 - step.Yi);
        // Blocked scores -1, free 0 and the free middle 1. As bestScore starts at -1, a side that
        // is blocked throughout still returns all its sub-cells, so the result isn't empty.
        const int32_t score = obstacles && At(At(*obstacles, sub.Yi), sub.Xi) ? -1 : j == 1;
        if (score > bestScore) best.clear();
        if (score >= bestScore) best.push_back(sub);
        bestScore = std::max(bestScore, score);
    }
    return best;
}

// ---- Over open ground

Points Straight(const MapObject& agent, const Cells& cells, const Point& goal) {
    const PointF end = agent.Map->GetCellCenter(cells.back());
    const PointF way = end - agent.Map->GetCellCenter(cells.front());
    const PointF across = PointF(-way.Y, way.X).Normalize();
    // Keeps the agent's distance from the centre line: with an agent at (0,3) and cell centres
    // from (0,0) to (100,0), the lane ends at (100,3).
    const PointF laneEnd = end + across * across.Dot(agent.Position - end);
    if (!goal) return {laneEnd};

    const PointF rest = PointF(goal) - laneEnd;
    // Positive when agent and goal lie on the same side of the lane's end. Walking to that end
    // first would mean turning back.
    const bool wouldOvershoot = (agent.Position - laneEnd).Normalize().Dot(rest.Normalize()) > 0;
    if (wouldOvershoot) return {goal};
    return rest.Length2() > 1 ? Points{laneEnd, goal} : Points{laneEnd};
}

// Round the corner at which the agent's lane meets that of the goal.
Points Bent(const MapObject& agent, const Cells& cells, const Point& goal) {
    const auto centerOf = [&](const Location& cell) { return PointF(agent.Map->GetCellCenter(cell)); };
    const Location& last = cells.back();
    // The last cell may be repeated at the end of the list, and a step between equal cells has no
    // direction. The search finds one, since PointsOfLeg comes here only if the first and last
    // cells differ.
    const Location& beforeLast =
        *std::find_if(cells.rbegin(), cells.rend(), [&](const Location& cell) { return cell != last; });
    const PointF out = centerOf(cells[1]) - centerOf(cells[0]), in = centerOf(last) - centerOf(beforeLast);
    const PointF end = goal ? PointF(goal) : centerOf(last);
    // Parallel lanes have no crossing, so the agent goes directly to the end.
    if (out.Cross(in) == 0) return {end};
    return {teskel::math::VeltoMath::GetCrossLine(agent.Position, agent.Position + out, end, end + in), end};
}

// ---- Round obstacles

int32_t MainDirection(const Location& way) {
    if (std::abs(way.Xi) < std::abs(way.Yi)) return way.Yi < 0 ? Dir::UP : Dir::DOWN;
    return way.Xi < 0 ? Dir::LEFT : Dir::RIGHT;
}

Cells FindCorners(const MapObject& agent, SubCellGrid& grid, const Leg& leg, bool isFirst) {
    Cells goals;
    for (const Location& sub : leg.Goals) {
        goals.push_back(grid.At(leg.Cells.back(), sub));
        // A goal may itself be blocked, for instance when EntrySide found no free sub-cell.
        // Cleared, it can still be reached by the search.
        grid.Clear(goals.back());
    }
    const auto search = [&](int32_t dir) {
        return SubCellGrid::Corners(grid.Search(grid.Under(agent.Position), goals, dir));
    };
    const Location way = leg.Cells.back() - leg.Cells.front();
    // A later leg that runs along one axis starts in the direction the agent already faces. The
    // first leg, or one that goes across both axes, starts along its longer axis; a tie counts as
    // horizontal.
    const int32_t dir = isFirst || (way.Xi != 0 && way.Yi != 0) ? MainDirection(way) : agent.dir_;
    const Cells corners = search(dir);
    if (dir == agent.dir_ || corners.size() <= 2) return corners;
    const Cells asItFaces = search(agent.dir_);
    // A second search pays only if the first had a bend. Its result must have fewer corners to
    // win, so a tie keeps the main direction.
    return asItFaces.size() < corners.size() ? asItFaces : corners;
}

// Moves the stretch between two corners sideways, so that it passes the point.
void ShiftLane(Points& points, const Cells& corners, size_t end, size_t other, const PointF& through) {
    const PointF across = PointF(corners[end].Xi == corners[other].Xi ? 2 : -2, 1).Normalize();
    const PointF shift = across * across.Dot(through - points[end]);
    // Both ends get the same shift, so the stretch keeps its slope and length.
    points[end] += shift;
    points[other] += shift;
}

Points RoundObstacles(const MapObject& agent, const Leg& leg, bool isFirst, const Point& goal) {
    constexpr float kThere = 4;
    SubCellGrid grid(*agent.Map, leg.Cells);
    const Cells corners = FindCorners(agent, grid, leg, isFirst);
    if (corners.size() < 2) return corners.empty() || !goal ? Points() : Points{goal};

    Points points;
    for (const Location& corner : corners)
        points.push_back(grid.CenterOf(corner));
    ShiftLane(points, corners, 0, 1, agent.Position);
    if (goal) {
        ShiftLane(points, corners, points.size() - 1, points.size() - 2, goal);
        // The shift moves the end only sideways; this puts it exactly on the goal.
        points.back() = goal;
    }
    // The first point is dropped when it is closer than kThere or lies behind the agent. With the
    // agent at x 10 and points at 5 and 30, the product is -5 * 20, below zero. One point is left
    // at least, as there were two or more.
    const PointF toFirst = points[0] - agent.Position;
    if (toFirst.Length2() < kThere * kThere || toFirst.Dot(points[1] - agent.Position) < 0)
        points.erase(points.begin());
    return points;
}

}  // namespace

std::vector<Leg> CutIntoLegs(const VfMap& map, const std::vector<Point>& route) {
    std::vector<Stretch> stretches = CutAtTurns(map, route);
    // The last corner depends on where in its cell the goal lies, so one leg takes both.
    if (stretches.size() >= 2) {
        const Stretch last = std::move(stretches.back());
        stretches.pop_back();
        Stretch& joined = stretches.back();
        // Skips the first cell, which is also the last cell of the stretch before.
        joined.cells.insert(joined.cells.end(), last.cells.begin() + 1, last.cells.end());
        joined.end = last.end;
    }
    std::erase_if(stretches, [](const Stretch& stretch) { return stretch.cells.size() <= 1; });

    std::vector<Leg> legs;
    // The last leg must end in the sub-cell of the route's own end, the others anywhere on their
    // entry side. Goals are worked out before the cells are moved into the leg, because EntrySide
    // still reads them.
    for (Stretch& stretch : stretches) {
        Location cell, sub;
        map.GetGridLocation(stretch.end, cell, sub);
        legs.push_back(
            {&stretch == &stretches.back() ? Cells{sub} : EntrySide(map, stretch), std::move(stretch.cells)});
    }
    return legs;
}

std::vector<PointF> PointsOfLeg(const MapObject& agent, const Leg& leg, bool isFirst, const Point& goal) {
    if (leg.Cells.empty()) return {};
    if (HasObstacles(*agent.Map, leg.Cells)) return RoundObstacles(agent, leg, isFirst, goal);
    const Location way = leg.Cells.back() - leg.Cells.front();
    // A leg that returns to its first cell has no direction, which both Straight and Bent need.
    if (way == Location()) return goal ? Points{goal} : Points();
    return way.Xi == 0 || way.Yi == 0 ? Straight(agent, leg.Cells, goal) : Bent(agent, leg.Cells, goal);
}

}  // namespace tarnwick::velto::framework::map::script
