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
    static void Enrich();  // every menu open, money in hand, and some of all that can be had (Riches.cpp)
    // By day, one more guest unless so many agents are there.
    static void Crowd(int32_t agents);

    // The anchor nearest to the gates at which the model has a way all round; none when the halls are
    // full.
    static std::optional<map::Location> FreeSite(const data::ChipModel& model);
};

}  // namespace tarnwick::trial
