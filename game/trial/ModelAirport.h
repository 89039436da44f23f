// Turns a new game into an airport in its third year at which everything can happen: one of every facility
// within walking distance, two runways, a car park and a pier, three airlines and a fleet of its own. It is
// just before midnight, so the first thing to happen is a day's timetable.
#pragma once

#include <optional>

#include "game/map/Words.h"

namespace tarnwick::trial {

class ModelAirport {
public:
    static void Found();
    // Opens every menu, gives money, and some of everything that the player can have (Riches.cpp).
    static void Enrich();
    // By day, adds one guest if there are fewer agents than this.
    static void Crowd(int32_t agents);

    // The free anchor nearest to the gates, with room to walk all around the model. None if the halls are
    // full.
    static std::optional<map::Location> FreeSite(const data::ChipModel& model);
};

}  // namespace tarnwick::trial
