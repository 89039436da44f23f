#include <algorithm>
#include <array>
#include <cmath>
#include <ranges>

#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/objects/MapObject.h"
#include "framework/map/route/SubCellGrid.h"

namespace tarnwick::velto::framework::map::objects {

namespace {

constexpr int32_t kNoDir = -1;

int32_t Opposite(int32_t dir) {
    return (dir + 2) % Dir::END;
}

// A tenth keeps a whole number that came out a hair too small from being cut down.
Point Whole(const PointF& point) {
    return {ToInt(point.X + 0.1f), ToInt(point.Y + 0.1f)};
}

bool Coincide(const PointF& a, const PointF& b) {
    return (a - b).Length2() <= 1;
}

// The point at `length` along a chain of points, or the chain's end.
PointF Along(const std::vector<PointF>& points, float length) {
    PointF at = points.front();
    for (size_t i = 1; i < points.size() && length > 0; i++) {
        const PointF way = points[i] - at;
        const float step = std::min(length, way.Length());
        at += way.Normalize() * step;
        length -= step;
    }
    return at;
}

}  // namespace

// Finds the next place of one line for an agent that comes from `start`.
class BuildingQueues::LinePlanner {
public:
    LinePlanner(const VfBuilding& building, const MapObject& agent, const Point& start, int32_t nodeGroup,
                const std::vector<Place>& line)
        : building_(building),
          map_(building.Map()),
          agent_(agent),
          start_(start),
          group_(nodeGroup),
          line_(line),
          rule_(RuleOf(building, nodeGroup)),
          seat_(building.UsagePlace(nodeGroup, 0)) {}

    Place Next() const {
        const auto index = static_cast<int32_t>(line_.size());
        const int32_t designed = building_.GetQueueNodeNum(group_);
        if (index < designed)
            return building_.PlaceOf(At(*building_.Core()->GetQueueNodes(building_.Frame(), group_), index));
        const bool beginsOutside = index == designed && rule_.Point == data::QueuePoints::Outside;
        if (beginsOutside || (index == 0 && building_.GetUsageNodeNum(group_) == 0))
            return Around(AtEntrance());
        if (const std::optional<Place> straight = StraightOn()) return *straight;
        return TowardsAgent();
    }

private:
    static data::QueueData RuleOf(const VfBuilding& building, int32_t nodeGroup) {
        const data::QueueData* const told = building.GetQueueData(nodeGroup);
        return told ? *told : data::QueueData(nodeGroup);
    }
    const Place& Last() const { return line_.empty() ? seat_ : line_.back(); }
    int32_t Interval() const { return rule_.Interval >= 1 ? rule_.Interval : map_.Setting()->QStriahgt; }
    Point StepFrom(const Point& from, int32_t dir) const {
        return Point(from.X, from.Y) + Dir::GetIsometricOffset(dir) * Interval();
    }

    // The direction in which the line should continue.
    int32_t Direction() const {
        int32_t dir = rule_.PriorityDir;
        if (dir == kNoDir && line_.size() >= 2) {
            const PointF step = line_.back().Pos - line_[line_.size() - 2].Pos;
            dir = map_.GetDirect(step.X, step.Y);
        }
        return dir == kNoDir && rule_.Logic == data::QueueLogics::Straight ? Opposite(seat_.Dir) : dir;
    }

    // Just outside the edge over which the agent would enter the building.
    Place AtEntrance() const {
        constexpr float kDistance = 10;
        Location cell = NearestIn(map_.Bounds(), map_.GetCellLocation(start_));
        int32_t dir = Dir::UP;
        const std::vector<Location> route =
            map_.Route()->GetRoute(&agent_, cell.Xi, cell.Yi, building_, kNoDir);
        if (route.size() >= 2) {
            cell = route[route.size() - 2];  // a route ends with its first cell inside
            dir = Dir::GetDirect(cell, route.back(), true);
        }
        const Point outside = map_.GetCellCenter(cell),
                    inside = map_.GetCellCenter(cell + Dir::GetCellOffset(dir));
        const Point edge = outside + (inside - outside) / 2;
        return {Whole(PointF(edge) - (inside - edge).Normalize() * kDistance), dir};
    }

    // For a line that is meant to be straight, as far as there is room.
    std::optional<Place> StraightOn() const {
        return rule_.Logic == data::QueueLogics::Straight ? Beside(Last(), Direction()) : std::nullopt;
    }

    // The place one interval further in this direction, if somebody can stand there and get there.
    std::optional<Place> Beside(const Place& from, int32_t dir) const {
        const Point next = StepFrom(from.Pos, dir);
        const VfMapChip* chip = map_.GetCell(from.Pos);
        if (map_.GetCell(next) != chip && !(chip && chip->CheckRoute(dir))) return std::nullopt;
        if (IsObstacle(next)) return std::nullopt;
        return Place{next, Opposite(dir)};
    }

    bool IsObstacle(const Point& point) const {
        Location cell, part;
        map_.GetGridLocation(point, cell, part);
        const auto obstacles = map_.CheckDataRange(cell.Xi, cell.Yi)
                                   ? route::SubCellGrid::ObstaclesAt(map_, cell)
                                   : std::nullopt;
        return obstacles && map::At(map::At(*obstacles, part.Yi), part.Xi);
    }

    Place TowardsAgent() const {
        const std::optional<PointF> point = WalkTowards(start_);
        if (line_.empty() && (!point || Coincide(*point, seat_.Pos)))
            return Around({StepFrom(seat_.Pos, Opposite(seat_.Dir)), seat_.Dir});
        return Around(point ? FacingBack(*point) : Last());
    }

    // The agent may come from the front or already stand at the end, so that the line would fold back onto
    // itself. Then it goes on behind the last, or else turns; where it is hemmed in, one joins it from the
    // side, or stands beyond those who are in the way. Two lines that begin at one entrance begin side by
    // side.
    Place Around(const Place& wanted) const {
        constexpr size_t kFarthest = 200;
        constexpr std::array kBehindFirst{0, 1, Dir::END - 1, 2}, kBesideFirst{1, Dir::END - 1, 0, 2};
        if (IsFree(wanted.Pos)) return wanted;
        std::vector<Place> taken(line_.rbegin(), line_.rend());
        if (line_.empty()) taken.push_back(wanted);
        for (size_t i = 0; i < std::min(taken.size(), kFarthest); i++) {
            for (const int32_t turn : line_.empty() ? kBesideFirst : kBehindFirst) {
                const auto place = Beside(taken[i], (Opposite(taken[i].Dir) + turn) % Dir::END);
                if (!place) continue;
                if (IsFree(place->Pos)) return *place;
                const auto isThere = [&](const Place& one) { return Coincide(one.Pos, place->Pos); };
                if (std::ranges::none_of(taken, isThere)) taken.push_back(*place);
            }
        }
        return wanted;
    }

    // Whether nobody in the building's lines stands there, or nearer than half an interval.
    bool IsFree(const PointF& point) const {
        const float nearest = std::sqrt(5.0f) * static_cast<float>(Interval()) / 2;
        const auto isNear = [&](const Place& taken) {
            return (point - taken.Pos).Length2() < nearest * nearest;
        };
        return std::ranges::none_of(building_.queuePositions_, [&](const auto& line) {
            const int32_t length = line.first == group_ ? INT32_MAX : building_.GetLastQueueIndex(line.first);
            return std::ranges::any_of(line.second | std::views::take(std::max(length, 0)), isNear);
        });
    }

    // One interval from the last place, on the way to the target; null without a way.
    std::optional<PointF> WalkTowards(const Point& target) const {
        constexpr size_t kCellsAhead = 3;
        const PointF from = Point(Last().Pos.X, Last().Pos.Y);
        const Location a = map_.GetCellLocation(from), b = map_.GetCellLocation(target);
        if (!map_.CheckDataRange(a.Xi, a.Yi)) return std::nullopt;
        route::RouteMap& routes = *map_.Route();
        const std::vector<Location> route = routes.GetRoute(&agent_, a.Xi, a.Yi, b.Xi, b.Yi, Direction());
        if (route.empty()) return std::nullopt;
        const Location& goal = route[std::min(route.size(), kCellsAhead) - 1];
        const float length = std::sqrt(5.0f) * static_cast<float>(Interval());  // of a step of (2, 1)
        return Along(routes.GetObstacleRoute(&agent_, from.X, from.Y, goal, Direction()), length);
    }

    Place FacingBack(const PointF& point) const {
        const PointF back = PointF(Last().Pos) - point;
        const int32_t dir = map_.GetDirect(back.X, back.Y);
        return {Whole(point), dir == kNoDir ? Last().Dir : dir};
    }

    const VfBuilding& building_;
    const VfMap& map_;
    const MapObject& agent_;
    const Point start_;
    const int32_t group_;
    const std::vector<Place>& line_;
    const data::QueueData rule_;
    const Place seat_;  // the first
};

void BuildingQueues::MakeQueuePosition(const MapObject& agent, const Point& start, int32_t nodeGroup,
                                       int32_t index) {
    std::vector<Place>& line = queuePositions_[nodeGroup];
    if (index < std::ssize(line)) return;
    const LinePlanner planner(Self(), agent, start, nodeGroup, line);
    while (index >= std::ssize(line))
        line.push_back(planner.Next());
}

BuildingQueues::Place BuildingQueues::GetQueuePosition(const MapObject& agent, const Point& start,
                                                       int32_t nodeGroup, int32_t index) {
    MakeQueuePosition(agent, start, nodeGroup, index);
    return At(queuePositions_[nodeGroup], index);
}

BuildingQueues::Place BuildingQueues::GetOuterQueuePosition(const MapObject& agent, const Point& start,
                                                            int32_t nodeGroup, int32_t outerLocation,
                                                            int32_t outerIndex) {
    if (outerLocation == -1) return GetQueuePosition(agent, start, nodeGroup, outerIndex);
    const OuterLocation& location = At(outerQueueLocations_, outerLocation);
    return {agent.Map->GetCellCenter(location.Xi, location.Yi), location.Dir};
}

void BuildingQueues::RemoveQueuePositions(int32_t nodeGroup, int32_t beginIndex) {
    const auto line = queuePositions_.find(nodeGroup);
    if (line != queuePositions_.end() && beginIndex < std::ssize(line->second))
        line->second.resize(static_cast<size_t>(std::max(beginIndex, 0)));
}

void BuildingQueues::LayOutQueues() {
    queuePositions_.clear();
    outerQueueLocations_.clear();
    if (!Self().Core()) return;
    const Rect footprint = Self().GetFootprint();
    for (const auto [x, y] : CellsOf(Grown(footprint, 1))) {
        if (footprint.Contains(x, y)) continue;
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const auto [dx, dy] = Dir::CELL_OFFSET[dir];
            if (footprint.Contains(x + dx, y + dy)) outerQueueLocations_.push_back({x, y, dir});
        }
    }
}

}  // namespace tarnwick::velto::framework::map::objects
