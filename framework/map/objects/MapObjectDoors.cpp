/*
 * Keeps track of the doors an agent is near and tells the map about those it is about to walk
 * through. EnterDoors notes a door once the agent is within its radius, and also puts it in
 * moveDoors_ if the planned moves cross its line. HoldCrossedDoors repeats that test for doors
 * already noted, and LeaveDoors strikes off what is left behind or disposed.
 */
#include <algorithm>
#include <utility>

#include "base/teskel/math/VeltoMath.h"
#include "framework/map/Door.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"

namespace tarnwick::velto::framework::map::objects {

using teskel::math::VeltoMath;

namespace {

// Negative within the door's radius, positive beyond it.
float Beyond(const Door& door, const PointF& point) {
    // At distance 30 from a door of radius 50 this is 900 - 2500 = -1600. Exactly on the circle it
    // is 0, which neither enters nor leaves.
    return (point - door.center_).Length2() - door.radius_ * door.radius_;
}

bool IsInArea(const Door& door, const PointF& point) {
    const auto& [a, b, c, d] = door.area_;
    return VeltoMath::CheckHitPointTriangle(point, a, b, c) ||
           VeltoMath::CheckHitPointTriangle(point, a, c, d);
}

}  // namespace

bool MapObject::CheckMoveDoor(const Door& door) const {
    return task_ && CheckMoveDoor(door, Position, task_->First().Get());
}

// Routes that aren't moves yet don't count: HoldCrossedDoors asks again when they are.
bool MapObject::CheckMoveDoor(const Door& door, PointF point, const Task* task) const {
    return TaskController::Walk(task, [&](const Task& step) {
        if (step.Id != script::MapTaskController::ID_MOVE) return false;
        // Each move begins where the one before it ended: from (0, 0), goals (10, 0) and (10, 10)
        // test two separate stretches.
        const PointF from = std::exchange(point, script::MapTaskController::GoalOfMove(step));
        return VeltoMath::CheckHitLine(from, point, door.p1_, door.p2_).IsHit();
    });
}

void MapObject::HoldCrossedDoors() {
    for (const Ref<Door>& door : insideDoors_) {
        if (door->IsDispose || std::ranges::count(moveDoors_, door, &OpenDoor::door_) > 0) continue;
        if (CheckMoveDoor(*door)) moveDoors_.push_back({door});
    }
}

void MapObject::EnterDoors() {
    for (const Ref<Door>& door : Map->Doors()) {
        if (!(Beyond(*door, Position) < 0) || door->IsDispose || std::ranges::count(insideDoors_, door) > 0)
            continue;
        insideDoors_.push_back(door);
        if (CheckMoveDoor(*door)) moveDoors_.push_back({door});
    }
}

void MapObject::LeaveDoors() {
    const auto isLeft = [&](const Ref<Door>& door) { return door->IsDispose || Beyond(*door, Position) > 0; };
    std::erase_if(insideDoors_, isLeft);
    std::erase_if(moveDoors_, [&](const OpenDoor& open) { return isLeft(open.door_); });
}

void MapObject::KeepDoorsOpen() {
    for (size_t i = 0; i < moveDoors_.size(); i++) {
        // The index and this reference of its own stay usable even if moveDoors_ changes during
        // the call below.
        const Ref<Door> door = moveDoors_[i].door_;
        if (!IsInArea(*door, Position)) {
            // The door stays listed, but its count begins at 0 again when the agent comes back
            // into the area.
            moveDoors_[i].frame_ = 0;
            continue;
        }
        Map->OnDoorEnter(*this, door->id_, door->build_, door->arg_, door->p1_, door->p2_,
                         moveDoors_[i].frame_++);
    }
}

}  // namespace tarnwick::velto::framework::map::objects
