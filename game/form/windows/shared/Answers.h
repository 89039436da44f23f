// What many windows do alike when a key is pressed or a child of theirs closes. They are called in the
// update.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

// Left and right step through `count` pages, round at the ends. Afterwards `page` is one of them, or 0.
void TurnWithArrows(int32_t& page, int32_t count);
// Opens `next` over the window, which closes with any result of that one but -1.
void PushAndPassOn(SubForm& w, const Ref<SubForm>& next);
void ToastDone(const String& text);  // AppData::AbortDialog is for refusals

}  // namespace tarnwick::form
