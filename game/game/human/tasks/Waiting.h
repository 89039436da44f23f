// For developers: tells what an aircraft is waiting for, by asking the same questions as the rules that make
// it wait.
#pragma once

#include "game/game/flights/TimeTable.h"

namespace tarnwick::game::tasks {

String WhyItWaits(const Human& plane);  // null for an aircraft that moves, and for other agents

// The passenger for whom the doors stay open, or null. In Boarding.cpp.
Ref<TimeTable::Passenger> NextToBoard(const TimeTable& flight);

}  // namespace tarnwick::game::tasks
