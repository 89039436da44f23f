#include "game/map/building/terminal/BoardingExit.h"

namespace tarnwick::map::building {

void BoardingExit::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, count_);
}

void BoardingExit::Deserialize(InputStream& stream) {
    count_ = StreamUtil::ReadInt(stream);
}

}  // namespace tarnwick::map::building
