/*
 * Queues tasks for one world object and carries them out. The Add functions pack their arguments
 * into the number arrays of a task, and DoTask unpacks them with the same structures when the task
 * runs, so both sides must change together. Movement in a frame depends on deltaTime_, which
 * OnBeginTask sets, and OnEndTask may still correct the position afterwards.
 */
#include "framework/world/script/WorldTaskController.h"

#include "framework/world/objects/WorldObject.h"

namespace tarnwick::velto::framework::world::script {

using objects::BalloonStyle;
using teskel::task::Pack;
using teskel::task::Task;
using teskel::task::Unpack;

namespace {

struct Move {
    float x, y, percent;
};
struct Wait {
    int32_t frames;
};
struct Balloon {
    int32_t id, length, delay;
};
// Begins with a Balloon, so that RunFukidashi can read id, length and delay before it knows which
// kind of task it has.
struct OwnBalloon {
    Balloon balloon;
    int32_t color;
    BalloonStyle style;
};
constexpr int32_t kOwnText = -1;  // in place of an entry of the catalogue

}  // namespace

const teskel::ui::Id WorldTaskController::ID_MOVE{10000, kName, u"ID_MOVE"};
const teskel::ui::Id WorldTaskController::ID_REMOVE{10001, kName, u"ID_REMOVE"};
const teskel::ui::Id WorldTaskController::ID_WAIT{10002, kName, u"ID_WAIT"};
const teskel::ui::Id WorldTaskController::ID_FUKIDASHI{10003, kName, u"ID_FUKIDASHI"};

WorldTaskController::WorldTaskController(objects::WorldObject& object, DoTaskDelegate handler)
    : TaskController(nullptr) {
    Init(object, std::move(handler));
}

void WorldTaskController::Init(objects::WorldObject& object, DoTaskDelegate handler) {
    obj_ = &object;
    doTask_ = std::move(handler);
    // The bound `this` and obj_ are plain pointers: the controller must stay where it is, and the
    // object must exist as long as tasks run.
    SetDoTaskMethod(std::bind_front(&WorldTaskController::DoTask, this));
}

Ref<Task> WorldTaskController::AddTask(const Id& id, std::span<const int32_t> parameters) {
    return Add(New<Task>(id, Array<int32_t>::Of(parameters)));
}

Ref<Task> WorldTaskController::AddMove(float x, float y, float speed) {
    return Add(New<Task>(ID_MOVE, nullptr, nullptr, Pack<float>(Move{x, y, speed}), nullptr, nullptr));
}

Ref<Task> WorldTaskController::AddRemove() {
    return AddTask(ID_REMOVE, {});
}

Ref<Task> WorldTaskController::AddWait(int32_t frames) {
    return AddTask(ID_WAIT, Wait{frames});
}

Ref<Task> WorldTaskController::AddFukidashi(int32_t id, int32_t length, int32_t delay) {
    return AddTask(ID_FUKIDASHI, Balloon{id, length, delay});
}

Ref<Task> WorldTaskController::AddFukidashi(const String& text, int32_t length, int32_t delay, int32_t color,
                                            BalloonStyle style) {
    const auto parameters = Pack<int32_t>(OwnBalloon{{kOwnText, length, delay}, color, style});
    return Add(New<Task>(ID_FUKIDASHI, parameters, nullptr, nullptr, Array<String>::Of({text}), nullptr));
}

teskel::type::PointF WorldTaskController::GoalOfMove(const Task& task) {
    const auto move = Unpack<Move>(task.F);
    return {move.x, move.y};
}

bool WorldTaskController::DoTask(TaskController& controller, Task& task, bool& finish) {
    // If the handler returns true, its `finish` stands. After false, whatever it wrote there is
    // reset.
    if (doTask_ && doTask_(controller, task, finish)) return true;
    finish = false;
    if (task.Id == ID_MOVE) {
        finish = RunMove(task);
    } else if (task.Id == ID_WAIT) {
        finish = task.Frame >= Unpack<Wait>(task.I).frames;
    } else if (task.Id == ID_REMOVE) {
        obj_->Dispose();
        finish = true;
    } else if (task.Id == ID_FUKIDASHI) {
        RunFukidashi(task);
        finish = true;
    } else {
        return false;
    }
    return true;
}

bool WorldTaskController::RunMove(const Task& task) {
    // The value works as a switch and doesn't scale the step.
    if (deltaTime_ <= 0) return false;
    const auto [x, y, percent] = Unpack<Move>(task.F);
    // At a speed of 4, 150 percent allows 6; if MoveDistance() is already 2, this move gets 4.
    // With nothing left, the task stays unfinished.
    const float step = obj_->GetMoveSpeed() * percent / 100 - obj_->MoveDistance();
    return step > 0 && obj_->Move(x, y, step);
}

void WorldTaskController::RunFukidashi(const Task& task) {
    const auto [id, length, delay] = Unpack<Balloon>(task.I);
    // S is tested before S[0] is read. An empty text still counts, because its array has one
    // entry.
    if (id == kOwnText && !task.S.IsNullOrEmpty()) {
        const auto own = Unpack<OwnBalloon>(task.I);
        obj_->SetFukidashi(task.S[0], length, delay, own.color, own.style);
    } else {
        obj_->SetFukidashi(id, length, delay);
    }
}

void WorldTaskController::OnEndTask() {
    if (moveMidPoints_.empty()) return;
    // The height is kept. Clearing the list afterwards stops old points from moving the object
    // again.
    obj_->Position.Set(moveMidPoints_.back().X, moveMidPoints_.back().Y, obj_->Position.H);
    moveMidPoints_.clear();
}

}  // namespace tarnwick::velto::framework::world::script
