// Carries out on the screens what the rules announce; game/Announcements.h lists it.
#pragma once

#include "game/Announcements.h"

namespace tarnwick::form {

class SubForm;

Announcements& Announcer();

// Opens a window that the player hasn't asked for, over whatever he is doing.
void ShowUnasked(const Ref<SubForm>& window);

}  // namespace tarnwick::form
