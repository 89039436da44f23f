// The way of checked bags between the terminal and an aircraft: a tractor or a porter carries them over the
// apron, to or from a hatch in a wall.
#pragma once

#include "game/game/Human.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Words.h"

namespace tarnwick::game::baggage {

// A straight piece of wall whose outer side faces the airfield, up or to the right.
struct Hatch {
    map::Location Outside() const;  // the cell before it
    map::Point Mouth() const;       // where carriers appear and vanish
    map::Point HalfCellOut() const;
    int32_t Ground() const;  // how well a cart drives there, in percent
    // The farther the hatch is from that cell, the lower the result.
    int32_t WeightFrom(const map::Location& cell, int32_t weight) const;

    Ref<map::Building> wall;
    int32_t dir;  // outwards
};

std::vector<Hatch> Hatches(const map::GameMap& airport);

// Makes the tractor of the aircraft's stand, or else a porter. It has no bags yet, and isn't in the world
// yet.
Ref<Human> MakeCarrier(const Human& plane);

void Unload(Human& plane);  // sends the bags of all who end their journey here to a belt or a counter

}  // namespace tarnwick::game::baggage
