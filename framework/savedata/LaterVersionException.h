#pragma once

#include "base/Exception.h"

namespace tarnwick::velto::framework::savedata {

// Raised by a game's hooks: the record is whole, but a later version has written it. So nothing else is
// offered in its place.
TARNWICK_EXCEPTION(LaterVersionException, IOException);

}  // namespace tarnwick::velto::framework::savedata
