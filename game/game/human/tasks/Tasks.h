// The handlers of an agent's tasks, which Tasks.def lists. Each does one frame of its task and keeps nothing
// but in the task and in the agent, so that a game can be saved at any moment. What a handler queues runs
// right after its own task.
#pragma once

#include "game/game/HumanTask.h"

namespace tarnwick::game::tasks {

using velto::teskel::task::Repack;
using velto::teskel::task::Task;
using velto::teskel::task::Unpack;

enum class Outcome {
    Ends,
    Stays,     // it runs again in the next frame
    PassesOn,  // to the framework, whose task it is
};

constexpr Outcome EndsIf(bool done) {
    return done ? Outcome::Ends : Outcome::Stays;
}

// The occasions of ID_BYE_EVENT that are no event.
constexpr int32_t kFarewellOfInvited = -2, kFarewellOfStar = -3;

// How the agent looks in this frame of the task; as always, unless the handler sets something.
Task::PaintInfo& PaintOf(Task& task);

#define TASK(number, name, handler) Outcome handler(Human& agent, Task& task);
#include "game/game/human/tasks/Tasks.def"
#undef TASK

// What comes before the framework's straight move, and before its wait in line.
Outcome MoveOnFoot(Human& agent, Task& task);    // Walking.cpp
Outcome MoveAircraft(Human& agent, Task& task);  // Taxiing.cpp
Outcome MoveVehicle(Human& agent, Task& task);   // Road.cpp
Outcome Queue(Human& agent, Task& task);         // Facilities.cpp

}  // namespace tarnwick::game::tasks
