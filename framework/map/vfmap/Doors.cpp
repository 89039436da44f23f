// The map's list of doors. Ids are never given twice.
#include <algorithm>

#include "framework/map/Door.h"
#include "framework/map/VfMap.h"

namespace tarnwick::velto::framework::map {
namespace {

// Agents that stand in a door hold it, and let go when they see the mark. False when none went.
template <class Test>
bool RemoveWhere(std::vector<Ref<Door>>& doors, Test goes) {
    return 0 < std::erase_if(doors, [&](const Ref<Door>& door) {
               if (!goes(*door)) return false;
               door->IsDispose = true;
               return true;
           });
}

}  // namespace

int64_t VfMap::AddDoor(const Ref<VfBuilding>& build, const PointF& p1, const PointF& p2, float range,
                       const String& arg) {
    for (const auto& door : doors_) {
        if (door->build_ == build && door->p1_ == p1 && door->p2_ == p2 && door->range_ == range &&
            door->arg_ == arg) {
            return door->id_;
        }
    }
    const auto door = New<Door>(*this);
    door->Place(p1, p2, range);
    door->id_ = doorId_++;
    door->build_ = build;
    door->arg_ = arg;
    doors_.push_back(door);
    logDoor_ = true;
    return door->id_;
}

void VfMap::RemoveDoor(int64_t id) {
    logDoor_ |= RemoveWhere(doors_, [&](const Door& door) { return door.id_ == id; });
}

void VfMap::RemoveDoors(const VfBuilding* building) {
    logDoor_ |= RemoveWhere(doors_, [&](const Door& door) { return door.build_.Get() == building; });
}

void VfMap::ClearDoors() {
    logDoor_ |= RemoveWhere(doors_, [](const Door&) { return true; });
}

Ref<Door> VfMap::GetDoor(int64_t id) const {
    const auto found = std::ranges::find(doors_, id, [](const Ref<Door>& door) { return door->id_; });
    return found == doors_.end() ? nullptr : *found;
}

}  // namespace tarnwick::velto::framework::map
