// The queue of tasks of one world object, with the four that any object can do: move, wait, speak and leave.
// Its owner runs it once a frame from its update.
#pragma once

#include "base/teskel/task/Parameters.h"
#include "base/teskel/task/TaskController.h"
#include "framework/world/objects/BalloonHolder.h"

namespace tarnwick::velto::framework::world {

namespace objects {
class WorldObject;
}

namespace script {

class WorldTaskController : public teskel::task::TaskController {
protected:
    using Id = teskel::ui::Id;
    using Task = teskel::task::Task;

public:
    static constexpr char16_t kName[] = u"velto.framework.world.script.WorldTaskController";
    static const Id ID_MOVE;
    static const Id ID_REMOVE;
    static const Id ID_WAIT;
    static const Id ID_FUKIDASHI;

    // The handler, which may be null, is asked first about every task.
    WorldTaskController(objects::WorldObject& object, DoTaskDelegate handler);
    void Init(objects::WorldObject& object, DoTaskDelegate handler);

    // `speed` in percent of the object's own. What a move leaves of a frame's way goes to the next move.
    virtual Ref<Task> AddMove(float x, float y, float speed);
    virtual Ref<Task> AddRemove();
    virtual Ref<Task> AddWait(int32_t frames);
    virtual Ref<Task> AddFukidashi(int32_t id, int32_t length, int32_t delay);
    virtual Ref<Task> AddFukidashi(const String& text, int32_t length, int32_t delay, int32_t color,
                                   objects::BalloonStyle style);

    static teskel::type::PointF GoalOfMove(const Task& task);  // of a task ID_MOVE

    bool DoTask(TaskController& controller, Task& task, bool& finish);

protected:
    void OnBeginTask() override { deltaTime_ = 1; }
    void OnEndTask() override;
    Ref<Task> AddTask(const Id& id, std::span<const int32_t> parameters);
    Ref<Task> AddTask(const Id& id, std::initializer_list<int32_t> parameters) {
        return AddTask(id, std::span(parameters.begin(), parameters.size()));
    }
    template <class Parameters>  // a structure for Unpack
    Ref<Task> AddTask(const Id& id, const Parameters& parameters) {
        const auto numbers = std::bit_cast<teskel::task::NumbersOf<int32_t, Parameters>>(parameters);
        return AddTask(id, std::span<const int32_t>(numbers.data(), numbers.size()));
    }

    float deltaTime_ = 0;                              // a subclass sets 0 to end the walking of this frame
    std::vector<teskel::type::PointF> moveMidPoints_;  // after its tasks, the object is put on the last one

private:
    bool RunMove(const Task& task);
    void RunFukidashi(const Task& task);

    objects::WorldObject* obj_;
    DoTaskDelegate doTask_;
};

}  // namespace script
}  // namespace tarnwick::velto::framework::world
