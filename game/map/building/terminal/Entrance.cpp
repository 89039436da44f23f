#include "game/map/building/terminal/Entrance.h"

#include "framework/map/data/ChipObject.h"
#include "game/map/building/terminal/SlidingDoor.h"

namespace tarnwick::map::building {

void Entrance::Update() {
    if (!StepDoor(opening_, frame_, TIMELENGTH) || !Part(1)) return;
    Part(0)->Offset = LeafOffset(frame_, Dir::LEFT);
    Part(1)->Offset = LeafOffset(frame_, Dir::RIGHT);
}

void Entrance::Serialize(OutputStream& stream) const {
    StreamUtil::WriteBoolean(stream, opening_);
    StreamUtil::WriteInt(stream, frame_);
}

void Entrance::Deserialize(InputStream& stream) {
    opening_ = StreamUtil::ReadBoolean(stream);
    frame_ = StreamUtil::ReadInt(stream);
}

}  // namespace tarnwick::map::building
