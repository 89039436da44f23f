#include "game/map/building/grounds/Forest.h"

namespace tarnwick::map::building {

void Forest::Serialize(OutputStream& stream) const {
    StreamUtil::WriteBoolean(stream, develop_);
    StreamUtil::WritePoint(stream, offset_);
    StreamUtil::WriteInt(stream, cuttingFrame_);
    StreamUtil::WriteInt(stream, shake_);
}

void Forest::Deserialize(InputStream& stream) {
    develop_ = StreamUtil::ReadBoolean(stream);
    offset_ = StreamUtil::ReadPoint(stream);
    cuttingFrame_ = StreamUtil::ReadInt(stream);
    shake_ = StreamUtil::ReadInt(stream);
}

}  // namespace tarnwick::map::building
