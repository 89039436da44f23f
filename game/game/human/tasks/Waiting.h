// For developers: a rule that answers "not yet" tells nobody why. This asks the same questions aloud.
#pragma once

#include "game/game/flights/TimeTable.h"

namespace tarnwick::game::tasks {

String WhyItWaits(const Human& plane);  // null for one that moves, and for other agents

// For whom the doors stay open, or null. In Boarding.cpp.
Ref<TimeTable::Passenger> NextToBoard(const TimeTable& flight);

}  // namespace tarnwick::game::tasks
