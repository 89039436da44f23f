/*
 * Writes an agent's target, place in line, doors and tasks to a stream and reads them back. The
 * stream has no field names, so reading must follow the order of writing exactly. Buildings are
 * stored by cell and doors by id; the lookups are put off to the final step of loading, when the
 * map is asked for them.
 */
#include <algorithm>

#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/map/Door.h"
#include "framework/map/Records.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"

namespace tarnwick::velto::framework::map::objects {

namespace {

constexpr int32_t kVersionWithDoors = 1;

// After a load a line is laid out place by place, each beside all before it: an absurd number would hold the
// game up for minutes.
int32_t ReadPlaceInLine(InputStream& stream) {
    constexpr int32_t kLongestLine = 1000;
    // -1 stands for no place and is kept; -7 also becomes -1, and 5000 becomes 1000.
    return std::clamp(StreamUtil::ReadInt(stream), -1, kLongestLine);
}

}  // namespace

void MapObject::SerializeLocal(OutputStream& stream) const {
    WorldObject::SerializeLocal(stream);
    StreamUtil::WriteVersion(stream, kVersionWithDoors);
    // The flag tells the reader whether two coordinates follow; without it, an agent with no
    // target would shift all later fields.
    StreamUtil::WriteBoolean(stream, bool{target_});
    if (target_) {
        StreamUtil::WriteInt(stream, target_->xi_);
        StreamUtil::WriteInt(stream, target_->yi_);
    }
    StreamUtil::WriteInt(stream, dir_);
    StreamUtil::WriteInt(stream, targetNodeGroup_);
    StreamUtil::WriteInt(stream, targetNodeId_);
    StreamUtil::WriteBoolean(stream, targetNodeArrived_);
    StreamUtil::WriteLong(stream, targetQueueTime_);
    StreamUtil::WriteInt(stream, targetQueueIndex_);
    StreamUtil::WriteInt(stream, targetOuterQueueLocation_);
    StreamUtil::WriteInt(stream, targetOuterQueueIndex_);
    StreamUtil::WriteBoolean(stream, targetQueueArrived_);
    StreamUtil::WriteInt(stream, routeGroup_.ToInt());

    WriteCount(stream, insideDoors_.size());
    for (const Ref<Door>& door : insideDoors_)
        StreamUtil::WriteLong(stream, door->id_);
    WriteCount(stream, moveDoors_.size());
    for (const OpenDoor& open : moveDoors_) {
        StreamUtil::WriteLong(stream, open.door_->id_);
        // The frame goes along so that a door already being passed carries on with its count and
        // doesn't begin at 0.
        StreamUtil::WriteInt(stream, open.frame_);
    }
    // No flag says whether tasks follow, so the object must have a task_ on loading just when it
    // had one on saving.
    if (task_) task_->Serialize(stream);
}

void MapObject::DeserializeLocal(InputStream& stream) {
    WorldObject::DeserializeLocal(stream);
    const auto version = StreamUtil::ReadVersion(stream);
    ReadTarget(stream);
    dir_ = std::clamp(StreamUtil::ReadInt(stream), -1, teskel::type::Dir::END - 1);
    targetNodeGroup_ = StreamUtil::ReadInt(stream);
    targetNodeId_ = StreamUtil::ReadInt(stream);
    targetNodeArrived_ = StreamUtil::ReadBoolean(stream);
    targetQueueTime_ = StreamUtil::ReadLong(stream);
    targetQueueIndex_ = ReadPlaceInLine(stream);
    targetOuterQueueLocation_ = StreamUtil::ReadInt(stream);
    targetOuterQueueIndex_ = ReadPlaceInLine(stream);
    targetQueueArrived_ = StreamUtil::ReadBoolean(stream);
    routeGroup_ = route::RouteGroup::FromInt(StreamUtil::ReadInt(stream));
    if (stream.Version() >= kVersionWithDoors) ReadDoors(stream);
    if (task_) task_->Deserialize(stream);
}

void MapObject::ReadTarget(InputStream& stream) {
    // Signs the agent out of the list of any building it had before, even if the stream holds no
    // target.
    SetTarget(nullptr);
    if (!StreamUtil::ReadBoolean(stream)) return;
    const int32_t xi = StreamUtil::ReadInt(stream);
    const int32_t yi = StreamUtil::ReadInt(stream);
    // The lambda holds a reference to the agent, which keeps it alive until then. SetTarget also
    // signs it in with the building, so assigning target_ directly wouldn't do.
    StreamUtil::AddFinalDeserialize(
        [self = RefTo(this), xi, yi] { self->SetTarget(self->Map->GetBuildingFromLocation(xi, yi)); });
}

void MapObject::ReadDoors(InputStream& stream) {
    insideDoors_.clear();
    moveDoors_.clear();
    // Both lists are read to the end before any door is looked up, so the stream stays in step
    // even if some doors are gone.
    std::vector<int64_t> inside(StreamUtil::ReadCount(stream, sizeof(int64_t)));
    for (int64_t& id : inside)
        id = StreamUtil::ReadLong(stream);
    std::vector<std::pair<int64_t, int32_t>> open(
        StreamUtil::ReadCount(stream, sizeof(int64_t) + sizeof(int32_t)));
    for (auto& [id, frame] : open) {
        id = StreamUtil::ReadLong(stream);
        frame = StreamUtil::ReadInt(stream);
    }
    if (inside.empty() && open.empty()) return;

    StreamUtil::AddFinalDeserialize([self = RefTo(this), inside, open] {
        // An id the map has no door for is dropped, so neither list ever receives a null door
        // here.
        for (const int64_t id : inside)
            if (const Ref<Door> door = self->Map->GetDoor(id)) self->insideDoors_.push_back(door);
        for (const auto& [id, frame] : open)
            if (const Ref<Door> door = self->Map->GetDoor(id)) self->moveDoors_.push_back({door, frame});
    });
}

}  // namespace tarnwick::velto::framework::map::objects
