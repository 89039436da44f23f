// What many windows do alike when a key is pressed or a child of theirs closes. They are called in the
// update.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

// Left and right step through `count` pages, round at the ends. Afterwards `page` is one of them, or 0.
void TurnWithArrows(int32_t& page, int32_t count);
// Opens `next` over the window, which closes with any result of that one but -1.
void PushAndPassOn(SubForm& w, const Ref<SubForm>& next);
void ToastDone(const String& text);

// ---- Why something can't be done

void Refuse(const String& reason);              // in passing
void Refuse(SubForm& w, const String& reason);  // in a box that the player has to close
// True when he hasn't so much. Then he has been told.
bool RefuseUnlessPaid(int64_t price, const String& reason = nullptr);
bool RefuseUnlessPaidInPoints(int64_t points, const String& reason = nullptr);

}  // namespace tarnwick::form
