#include "framework/world/script/WorldTaskController.h"

#include "framework/world/objects/WorldObject.h"

namespace tarnwick::velto::framework::world::script {

using objects::BalloonStyle;
using teskel::task::Task;

namespace {
constexpr int32_t kOwnText = -1;  // where a balloon task has its entry of the catalogue
}

WorldTaskController::WorldTaskController(objects::WorldObject& object, DoTaskDelegate handler)
    : TaskController(nullptr) {
    Init(object, std::move(handler));
}

void WorldTaskController::Init(objects::WorldObject& object, DoTaskDelegate handler) {
    obj_ = &object;
    doTask_ = std::move(handler);
    SetDoTaskMethod(std::bind_front(&WorldTaskController::DoTask, this));
}

Ref<Task> WorldTaskController::AddTask(const Id& id, std::initializer_list<int32_t> parameters) {
    return Add(New<Task>(id, Array<int32_t>::Of(parameters)));
}

Ref<Task> WorldTaskController::AddMove(float x, float y, float speed) {
    return Add(New<Task>(ID_MOVE, nullptr, nullptr, Array<float>::Of({x, y, speed}), nullptr, nullptr));
}

Ref<Task> WorldTaskController::AddRemove() {
    return AddTask(ID_REMOVE, {});
}

Ref<Task> WorldTaskController::AddWait(int32_t frames) {
    return AddTask(ID_WAIT, {frames});
}

Ref<Task> WorldTaskController::AddFukidashi(int32_t id, int32_t length, int32_t delay) {
    return AddTask(ID_FUKIDASHI, {id, length, delay});
}

Ref<Task> WorldTaskController::AddFukidashi(const String& text, int32_t length, int32_t delay, int32_t color,
                                            BalloonStyle style) {
    const auto parameters = Array<int32_t>::Of({kOwnText, length, delay, color, static_cast<int32_t>(style)});
    return Add(New<Task>(ID_FUKIDASHI, parameters, nullptr, nullptr, Array<String>::Of({text}), nullptr));
}

bool WorldTaskController::DoTask(TaskController& controller, Task& task, bool& finish) {
    if (doTask_ && doTask_(controller, task, finish)) return true;
    finish = false;
    if (task.Id == ID_MOVE) {
        finish = RunMove(task);
    } else if (task.Id == ID_WAIT) {
        finish = task.Frame >= task.I[0];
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
    if (deltaTime_ <= 0) return false;
    const float step = obj_->GetMoveSpeed() * task.F[2] / 100 - obj_->MoveDistance();
    return step > 0 && obj_->Move(task.F[0], task.F[1], step);
}

void WorldTaskController::RunFukidashi(const Task& task) {
    const int32_t id = task.I[0], length = task.I[1], delay = task.I[2];
    if (id == kOwnText && !task.S.IsNullOrEmpty()) {
        obj_->SetFukidashi(task.S[0], length, delay, task.I[3],
                           static_cast<BalloonStyle>(int32_t{task.I[4]}));
    } else {
        obj_->SetFukidashi(id, length, delay);
    }
}

void WorldTaskController::OnEndTask() {
    if (moveMidPoints_.empty()) return;
    obj_->Position.Set(moveMidPoints_.back().X, moveMidPoints_.back().Y, obj_->Position.H);
    moveMidPoints_.clear();
}

}  // namespace tarnwick::velto::framework::world::script
