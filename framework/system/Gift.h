// Something that came from outside the game and waits for the notice window to hand it out.
#pragma once

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::framework::system {

struct Gift {
    enum class Creators : int32_t { Compensation, Push };

    void Serialize(java::io::OutputStream& stream) const {
        teskel::util::StreamUtil::WriteInt(stream, static_cast<int32_t>(Creator));
        teskel::util::StreamUtil::WriteString(stream, Data);
    }
    void Deserialize(java::io::InputStream& stream) {
        Creator = static_cast<Creators>(teskel::util::StreamUtil::ReadInt(stream));
        Data = teskel::util::StreamUtil::ReadString(stream);
    }

    bool operator==(const Gift&) const = default;

    Creators Creator = Creators::Compensation;
    String Data;  // an item and its number, "gold_500"; or "@" and the numbers of a script
};

}  // namespace tarnwick::velto::framework::system
