// The handlers of an agent's tasks, which Tasks.def lists. Each does one frame of its task. It keeps its
// state only in the task and in the agent, so a game can be saved at any moment. Tasks that a handler queues
// come right after its own.
#pragma once

#include "game/game/HumanTask.h"

namespace tarnwick::game::tasks {

using velto::teskel::task::Repack;
using velto::teskel::task::Task;
using velto::teskel::task::Unpack;

enum class Outcome {
    Ends,
    Stays,     // it runs again in the next frame
    PassesOn,  // the task is one of the framework's, which goes on with it
};

constexpr Outcome EndsIf(bool done) {
    return done ? Outcome::Ends : Outcome::Stays;
}

// Occasions of ID_BYE_EVENT that aren't events.
constexpr int32_t kFarewellOfInvited = -2, kFarewellOfStar = -3;

// How the agent looks in this frame of the task. What the handler doesn't set stays as usual.
Task::PaintInfo& PaintOf(Task& task);

#define TASK(number, name, handler) Outcome handler(Human& agent, Task& task);
#include "game/game/human/tasks/Tasks.def"
#undef TASK

// These run before the framework's own tasks: moving straight on, and waiting in line.
Outcome MoveOnFoot(Human& agent, Task& task);    // Walking.cpp
Outcome MoveAircraft(Human& agent, Task& task);  // Taxiing.cpp
Outcome MoveVehicle(Human& agent, Task& task);   // Road.cpp
Outcome Queue(Human& agent, Task& task);         // Facilities.cpp

}  // namespace tarnwick::game::tasks
