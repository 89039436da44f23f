// The screens' side of what the rules announce; game/Announcements.h lists it.
#pragma once

#include "game/Announcements.h"

namespace tarnwick::form {

Announcements& Announcer();

}  // namespace tarnwick::form
