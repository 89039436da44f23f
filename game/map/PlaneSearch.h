// Finds the ways of aircraft over the airport's map, which owns it. An aircraft covers two by two cells, and
// its place is the one with the largest x and y. It may roll over everything, but some ground is expensive.
// The lanes that the map has marked are cheap.
#pragma once

#include <vector>

#include "framework/map/route/RouteGroup.h"
#include "framework/map/route/RouteNode.h"
#include "game/map/Words.h"

namespace tarnwick::map {

bool HoldsAircraft(int32_t modelId);  // a stand or a hangar

class PlaneSearch {
    using RouteGroup = velto::framework::map::route::RouteGroup;
    using RouteNode = velto::framework::map::route::RouteNode;

public:
    explicit PlaneSearch(const GameMap& map) : map_(map) {}

    // The cells from the start to the goal; empty if one of them lies outside the map.
    std::vector<Location> Find(const Location& start, const Location& goal, RouteGroup groups,
                               int32_t priorityDir);
    // The corners of this route on the screen, from `pos` to `to`.
    std::vector<Point> Waypoints(const std::vector<Location>& route, const Point& pos, const Point& to) const;

private:
    void Begin(const Location& start, const Location& goal);
    void MarkFacilityOn(const Location& cell, int8_t flag);
    void Expand(RouteNode& node, const Location& goal);
    int32_t StepCost(const RouteNode& node, int32_t dir) const;
    bool Straddles(const Location& cell, int32_t dir) const;

    const GameMap& map_;
    CellGrid<RouteNode> routeMap_;
    velto::teskel::graph::OpenList<RouteNode> routeQueue_;
    RouteGroup groups_;
    int32_t priorityDir_ = -1;
};

}  // namespace tarnwick::map
