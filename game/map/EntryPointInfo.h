// How people and cars come onto the airport's map and leave it. The map's file marks the places on its edge;
// each pair of a way in and a way out is a route, which knows the entrances that it passes.
#pragma once

#include <vector>

#include "game/map/Words.h"

namespace tarnwick::map {

// The cells in front of an entrance. GameMap::Gate is the same.
struct Gate : Object {
    int32_t xi_ = 0, yi_ = 0;  // the first of them
    int32_t width_ = 1, height_ = 1;

    Rect Cells() const { return {xi_, yi_, width_, height_}; }
};

// A place on the edge that the map's file marks as a way in or out.
struct EntryPointData : Object {
    int32_t modelId_ = 0;  // ChipModel::ID_ENTRYPOINT_IN to ID_CARPOINT_OUT
    Location loc_;
    // A cell further into the map but still out of sight, where people appear, so that they have a shorter
    // way.
    Location loc2_;
    int32_t dir_ = 0;  // into the map
};

// A route from a way in to a way out.
class EntryPointInfo : public Object {
public:
    // On the screen. Cyclists keep a lane of their own; `h` may be null.
    Point GetEnterPosition(const game::Human* h) const;
    Point GetExitPosition(const game::Human* h) const;
    bool CheckRoutePort() const;  // it begins or ends on the quay
    bool CheckAppearPossible() const;

    Ref<EntryPointData> enterData_, exitData_;
    Location enter_, exit_;  // where agents appear and vanish

    // In the order in which somebody on this route passes them.
    std::vector<Ref<Gate>> gates_;
    std::vector<int32_t> gateDist_;  // from the start, in units of the screen
    std::vector<bool> gateIsSide_;   // whether it is passed before the route turns

    int32_t appearWait_ = 0;  // steps until the next agent may come
};

}  // namespace tarnwick::map
