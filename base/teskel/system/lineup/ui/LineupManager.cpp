#include "base/teskel/system/lineup/ui/LineupManager.h"

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::system::lineup::ui {

using util::StreamUtil;

void LineupManager::Load(const Bytes& data) {
    java::io::ByteArrayInputStream stream(data);
    std::vector<int32_t> counts;
    for (int32_t left = StreamUtil::ReadShort(stream); left > 0; left--)
        counts.push_back(StreamUtil::ReadByte(stream));
    showCount_ = std::move(counts);
}

Bytes LineupManager::Write() const {
    java::io::ByteArrayOutputStream stream;
    StreamUtil::WriteShort(stream, static_cast<int16_t>(showCount_.size()));
    for (const int32_t count : showCount_)
        StreamUtil::WriteByte(stream, static_cast<int8_t>(count));
    return stream.ToByteArray();
}

}  // namespace tarnwick::velto::teskel::system::lineup::ui
