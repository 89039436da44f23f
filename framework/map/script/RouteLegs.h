// Makes the points through which an agent walks from a route over cells. An agent that starts at the side of
// a corridor stays at that side, so a crowd doesn't walk in a single line through the middle of the cells.
#pragma once

#include <vector>

#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map::script {

// A stretch of a route with one turn at most. It begins on the cell on which the one before ends.
struct Leg {
    std::vector<Location> Goals;  // the sub-cells of its last cell in which it may end
    std::vector<Location> Cells;
};

// `route` as MapObject::GetWholeRoute gives it: no cell may be missing. No legs when there is no way.
std::vector<Leg> CutIntoLegs(const VfMap& map, const std::vector<Point>& route);

// From where the agent stands now. `goal` is the end of the whole route for its last leg, else empty.
std::vector<PointF> PointsOfLeg(const objects::MapObject& agent, const Leg& leg, bool isFirst,
                                const Point& goal);

}  // namespace tarnwick::velto::framework::map::script
