/*
 * Writes a world to a stream and reads it back: first the camera, the next id, the border, the
 * scale and the cursor, then the objects in one group per class. A class name stands once before
 * its objects, and the reader creates each object from that name before the object reads its own
 * record. The values carry no labels, so both directions must keep the same order. The latest map
 * read is handed on to the agents that follow it, which is why the order of the groups matters
 * too.
 */
#include <algorithm>

#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/VeltoEngine.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"
#include "framework/world/Camera.h"

namespace tarnwick::velto::framework::component {

using java::io::InputStream;
using java::io::OutputStream;
using teskel::util::StreamUtil;
using world::objects::WorldObject;

namespace {

// The least that each can take in a record.
constexpr int32_t kGroupBytes = 8, kObjectBytes = 105;

// The objects of one class. The class that comes first in the world is first, so a map precedes its agents.
struct Group {
    const TypeInfo* type;
    std::vector<const WorldObject*> members;
};

// Objects without the Serialize flag are left out and make no group of their own. Classes met in
// the order A, B, A give A with two members, then B with one; members keep the order of the world.
std::vector<Group> GroupByClass(const std::vector<Ref<WorldObject>>& objects) {
    std::vector<Group> groups;
    for (const Ref<WorldObject>& entry : objects) {
        const WorldObject& object = *entry;
        if (!object.Check(WorldObject::Flags::Serialize)) continue;
        const TypeInfo* type = &object.GetType()->Describing(typeid(object));
        auto group = std::ranges::find(groups, type, &Group::type);
        // Inserting may move the whole vector, so the returned iterator replaces the one from the
        // search.
        if (group == groups.end()) group = groups.insert(group, {type, {}});
        group->members.push_back(&object);
    }
    return groups;
}

}  // namespace

void WorldComponent::Serialize(OutputStream& stream) const {
    camera_->Serialize(stream);
    StreamUtil::WriteLong(stream, nextObjectId_);
    for (const float side : {border_.left, border_.top, border_.right, border_.bottom})
        StreamUtil::WriteFloat(stream, side);
    StreamUtil::WriteInt(stream, zScale_);
    StreamUtil::WritePoint(stream, cursor_);

    const std::vector<Group> groups = GroupByClass(objects_);
    StreamUtil::WriteInt(stream, static_cast<int32_t>(groups.size()));
    for (const Group& group : groups) {
        StreamUtil::WriteString(stream, group.type->FullName);
        StreamUtil::WriteInt(stream, static_cast<int32_t>(group.members.size()));
        for (const WorldObject* object : group.members)
            object->Serialize(stream);
    }
}

void WorldComponent::Deserialize(InputStream& stream) {
    camera_->Deserialize(stream);
    nextObjectId_ = StreamUtil::ReadLong(stream);
    for (float* side : {&border_.left, &border_.top, &border_.right, &border_.bottom})
        *side = StreamUtil::ReadFloat(stream);
    zScale_ = StreamUtil::ReadInt(stream);
    cursor_ = StreamUtil::ReadPoint(stream);

    DropAll();
    // Kept outside the loop because the map and its agents are in different groups. It is null
    // until a map has been read.
    Ref<map::VfMap> lastMap;
    for (int32_t left = StreamUtil::ReadCount(stream, kGroupBytes); left > 0; left--)
        ReadGroup(stream, lastMap);
    RemoveDisposedObjects();
}

void WorldComponent::ReadGroup(InputStream& stream, Ref<map::VfMap>& lastMap) {
    const String name = StreamUtil::ReadString(stream);
    const TypeInfo* type = name.IsNull() ? nullptr : VeltoEngine::GetType(name);
    // A null name, an unknown name and a class that is no world object all end here, before
    // anything is created.
    if (!type || !type->Is(WorldObject::Type()))
        throw FormatException(u"a world holds the unknown class " + name);
    const bool isAgent = type->Is(map::objects::MapObject::Type());

    for (int32_t left = StreamUtil::ReadCount(stream, kObjectBytes); left > 0; left--) {
        const auto object = Cast<WorldObject>(isAgent ? VeltoEngine::Types::Create(*type, lastMap)
                                                      : VeltoEngine::Types::Create(*type));
        object->SetWorld(this);
        departed_.push_back(object);  // so that it can be disposed if reading its record fails
        object->Deserialize(stream);
        // Not reached when reading throws, so a half-read object stays in the list and does not
        // enter the world.
        std::erase(departed_, object);
        Enter(object);
        if (const auto map = As<map::VfMap>(object)) lastMap = map;
    }
}

}  // namespace tarnwick::velto::framework::component
