// Hands each task to its handler.
#include "game/game/human/tasks/Tasks.h"

namespace tarnwick::game {

namespace tasks {
namespace {

Outcome Move(Human& agent, Task& task) {
    // Whoever sits gets up before he moves. Other postures are kept.
    if (agent.posture_ == Human::Postures::Sit) agent.posture_ = Human::Postures::Normal;
    if (agent.type_ == Human::TYPE_PLANE) return MoveAircraft(agent, task);
    if (agent.type_ == Human::TYPE_VEHICLE) return MoveVehicle(agent, task);
    return MoveOnFoot(agent, task);
}

Outcome Run(Human& agent, Task& task) {
    if (task.Id == HumanTask::ID_MOVE) return Move(agent, task);
    if (task.Id == HumanTask::ID_QUEUE) return Queue(agent, task);

    switch (task.Id.Value) {
// An entry of Tasks.def becomes a case here and a declaration in Tasks.h, so a new task needs an
// entry there and a handler.
#define TASK(number, name, handler) \
    case number:                    \
        return handler(agent, task);
#include "game/game/human/tasks/Tasks.def"
#undef TASK
        default:
            return Outcome::PassesOn;
    }
}

}  // namespace

Task::PaintInfo& PaintOf(Task& task) {
    // It is made on the first call. Later calls for the same task get the same one, so a handler
    // can overwrite what it has set before.
    if (!task.Paint) task.Paint = New<Task::PaintInfo>(true);
    return *task.Paint;
}

}  // namespace tasks

bool Human::DoTask(TaskController&, Task& task, bool& finish) {
    const tasks::Outcome outcome = tasks::Run(*this, task);
    // PassesOn leaves finish false and makes the result false, which leaves the task to the
    // framework.
    finish = outcome == tasks::Outcome::Ends;
    return outcome != tasks::Outcome::PassesOn;
}

}  // namespace tarnwick::game
