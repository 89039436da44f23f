/*
 * Builds a waiting event from its values and lists its fields for a save.
 */
#include "game/game/events/DelayEvent.h"

#include "game/game/Fields.h"

namespace tarnwick::game {

using namespace saved;

// A null args or argi becomes an empty one, so Describe needn't handle null. The array is cloned,
// so the caller's later changes don't reach it.
DelayEvent::DelayEvent(int32_t delayId, int32_t line, int32_t wait, int32_t hour, int32_t rideChara,
                       const String& args, const Array<int32_t>& argi)
    : delayId_(delayId),
      line_(line),
      wait_(wait),
      hour_(hour),
      rideChara_(rideChara),
      args_(args.IsNull() ? String(u"") : args),
      argi_(argi.IsNull() ? Array<int32_t>(0) : argi.Clone()) {}

void DelayEvent::Describe(Fields& fields) {
    fields(delayId_, line_, wait_, hour_, rideChara_, args_, argi_);
}

}  // namespace tarnwick::game
