#include "game/game/events/DelayEvent.h"

#include "game/game/Saved.h"

namespace tarnwick::game {

using namespace saved;

DelayEvent::DelayEvent(int32_t delayId, int32_t line, int32_t wait, int32_t hour, int32_t rideChara,
                       const String& args, const Array<int32_t>& argi)
    : delayId_(delayId),
      line_(line),
      wait_(wait),
      hour_(hour),
      rideChara_(rideChara),
      args_(args),
      argi_(argi.Clone()) {}

void DelayEvent::Serialize(OutputStream& stream) const {
    WriteInts(stream, {delayId_, line_, wait_, hour_, rideChara_});
    StreamUtil::WriteString(stream, args_.IsNull() ? String(u"") : args_);
    WriteIntList(stream, argi_.IsNull() ? std::span<int32_t>() : argi_.Span());
}

void DelayEvent::Deserialize(InputStream& stream) {
    ReadInts(stream, {&delayId_, &line_, &wait_, &hour_, &rideChara_});
    args_ = StreamUtil::ReadString(stream);
    argi_ = Array<int32_t>::Of(ReadList(stream, sizeof(int32_t), StreamUtil::ReadInt));
}

}  // namespace tarnwick::game
