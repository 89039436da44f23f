// What many windows do alike when a key is pressed or a child of theirs closes. They are called in the
// update.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

// The left and right keys turn the pages, and go round at both ends. Afterwards `page` is valid, or 0 if
// there are none.
void TurnWithArrows(int32_t& page, int32_t count);
// Opens `next` over this window. When it closes with another result than -1, this window closes with the same
// result.
void PushAndPassOn(SubForm& w, const Ref<SubForm>& next);
void ToastDone(const String& text);

// ---- Why something can't be done

void Refuse(const String& reason);              // a short message that vanishes by itself
void Refuse(SubForm& w, const String& reason);  // in a box that the player has to close
// Tells the player if he hasn't enough money, and returns true then.
bool RefuseUnlessPaid(int64_t price, const String& reason = nullptr);
bool RefuseUnlessPaidInPoints(int64_t points, const String& reason = nullptr);

}  // namespace tarnwick::form
