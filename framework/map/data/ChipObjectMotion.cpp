// How a chip object moves: its loop and its tasks.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map::data {
namespace {

using Task = ChipObject::Task;

// The kind that does to the object itself what this one does to another; -1 for all other kinds.
int32_t OwnKind(int32_t kind) {
    switch (kind) {
        case Task::ID_OBJECT_SEB:
            return Task::ID_SEB;
        case Task::ID_OBJECT_FRAME:
            return Task::ID_FRAME;
        case Task::ID_OBJECT_SHOW:
            return Task::ID_SHOW;
        case Task::ID_OBJECT_RESET:
            return Task::ID_RESET;
        case Task::ID_OBJECT_ALPHA:
            return Task::ID_ALPHA;
        case Task::ID_OBJECT_OFFSET:
            return Task::ID_OFFSET;
        default:
            return -1;
    }
}

// One step of a task; for how many steps it stays the first.
int32_t Apply(ChipObject& object, int32_t kind, std::span<int32_t> args, int32_t step) {
    switch (kind) {
        case Task::ID_WAIT:
            return At(args, 0);
        case Task::ID_ALPHA:
            if (step == 0) At(args, 0) = object.Alpha;
            object.Alpha = teskel::graph::Graph::Easing(At(args, 0), At(args, 1), At(args, 2), step, 0);
            return args[2];
        case Task::ID_SEB:
            object.Seb = At(args, 0);
            break;
        case Task::ID_FRAME:
            object.Frame = At(args, 0);
            break;
        case Task::ID_SHOW:
            object.Show = At(args, 0) == 1;
            break;
        case Task::ID_OFFSET:
            object.Offset = Point(At(args, 0), At(args, 1), At(args, 2));
            break;
        case Task::ID_RESET:
            object.Reset();
            break;
    }
    return 0;
}

}  // namespace

int32_t ChipObject::PlayFrame() const {
    const auto seb = Play && building_ ? building_->Core()->GetObjectSeb(Seb) : nullptr;
    if (!seb) return Frame;
    const int32_t first = std::max(InitialFrame(), 0);
    const int32_t end = PlayEnd == -1 ? seb->Length() : std::min(PlayEnd + 1, seb->Length());
    if (end <= first) return Frame;
    return first + Div(teskel::ui::IApplication::TotalFrames(), PlayWait + 1) % (end - first);
}

void ChipObject::Update() {
    while (!task_.empty()) {
        const int32_t kind = At(task_.front().param_, 0);
        if (kind == Task::ID_RESET || kind == Task::ID_RESET_ALL) {
            // Either takes this task away with all others. What the building's extension adds meanwhile
            // begins with the next step.
            task_.erase(task_.begin());
            if (kind == Task::ID_RESET) Reset();
            if (kind == Task::ID_RESET_ALL && building_) building_->ResetObjects();
            return;
        }
        int32_t hold = 0;
        try {
            hold = Run(task_.front());
        } catch (const std::exception&) {
            // Otherwise the task would stop the building's update in every step, and be in each save.
            task_.clear();
            throw;
        }
        if (task_.empty()) return;  // the task has reset this very object, by its number
        if (task_.front().frame_ < hold) {
            task_.front().frame_++;
            return;
        }
        task_.erase(task_.begin());
    }
}

int32_t ChipObject::Run(Task& task) {
    const int32_t kind = task.param_[0];
    const std::span<int32_t> args = std::span(task.param_).subspan(1);
    if (kind == Task::ID_PARAMETER && building_) building_->SetParameter(task.key_, At(args, 0));
    if (OwnKind(kind) == -1) return Apply(*this, kind, args, task.frame_);
    if (!building_) return 0;
    ChipObject& other = *At(building_->Objects(), At(args, 0));
    return Apply(other, OwnKind(kind), args.subspan(1), task.frame_);
}

}  // namespace tarnwick::velto::framework::map::data
