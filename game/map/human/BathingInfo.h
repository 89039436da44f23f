// How far somebody has got with a bath.
#pragma once

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::map::human {

class BathingInfo {
    using StreamUtil = velto::teskel::util::StreamUtil;

public:
    // Streams carry the position of the state, for example 2 for Bathing, so a new state in the
    // middle would change the meaning of data already written.
    enum class States : int32_t { Before, Undressing, Bathing, Clothing, After };

    void Reset() { *this = {}; }
    BathingInfo Clone() const { return *this; }

    // Writes four integers without names or a count. Deserialize has to take them in this same
    // order, or the counts change places.
    void Serialize(java::io::OutputStream& stream) const {
        for (const int32_t value : {static_cast<int32_t>(state_), washCount_, kakeyuCount_, bathingCount_})
            StreamUtil::WriteInt(stream, value);
    }
    void Deserialize(java::io::InputStream& stream) {
        state_ = static_cast<States>(StreamUtil::ReadInt(stream));
        for (int32_t* count : {&washCount_, &kakeyuCount_, &bathingCount_})
            *count = StreamUtil::ReadInt(stream);
    }

    States state_ = States::Before;
    int32_t washCount_ = 0;
    int32_t kakeyuCount_ = 0;  // rinses
    int32_t bathingCount_ = 0;
};

}  // namespace tarnwick::map::human
