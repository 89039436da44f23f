// How parts get from the store into facilities, and back.
#pragma once

#include "base/Ref.h"
#include "game/form/windows/Forward.h"

namespace tarnwick::form {

// Takes such a part out of the store and fits it; with null, the facility stays without one. Returns the old
// part, which is back in the store, or null.
Ref<game::Parts> Refit(map::Building& facility, const Ref<game::Parts>& parts);

}  // namespace tarnwick::form
