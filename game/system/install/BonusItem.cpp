/*
 * Reads a bonus from its bytes, together with the list of game states at their end, which WriteAll
 * can put back into the same form.
 */
#include "game/system/install/BonusItem.h"

#include "base/java/io/ByteArrayInputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::system::install {

using velto::teskel::util::StreamUtil;

std::vector<GameAppliState> GameAppliState::ReadAll(java::io::InputStream& stream) {
    std::vector<GameAppliState> states;
    // The braces guarantee that the two reads run from left to right, gid_ first, as WriteAll
    // writes them. A count of zero or less gives an empty list.
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; left--)
        states.push_back({StreamUtil::ReadInt(stream), StreamUtil::ReadInt(stream)});
    return states;
}

void GameAppliState::WriteAll(java::io::OutputStream& stream, const std::vector<GameAppliState>& states) {
    StreamUtil::WriteInt(stream, static_cast<int32_t>(states.size()));
    for (const GameAppliState& state : states) {
        StreamUtil::WriteInt(stream, state.gid_);
        StreamUtil::WriteInt(stream, state.flag_);
    }
}

BonusItem::BonusItem(const Bytes& info) {
    // The order of these reads is the format itself.
    java::io::ByteArrayInputStream stream(info);
    gid_ = StreamUtil::ReadInt(stream);
    bonusValue_ = StreamUtil::ReadInt(stream);
    receivedTimeMillis_ = StreamUtil::ReadLong(stream);
    state_ = StreamUtil::ReadInt(stream);
    installDataGid_ = StreamUtil::ReadInt(stream);
    gameAppliStateList_ = GameAppliState::ReadAll(stream);
}

}  // namespace tarnwick::system::install
