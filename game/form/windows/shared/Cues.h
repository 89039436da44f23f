// What tells the player how to go on: a line under the box, a choice of two commands, words over
// somebody's head; and the steps by which he does.
#pragma once

#include "base/teskel/ui/text/Balloon.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

using velto::teskel::ui::Balloon;

// In the middle of the line under the box, and no wider than that.
void DrawFooter(Graphics& g, const WindowInfo& window, const String& text, int32_t color = kHeadingBlue);

// Side by side under the box, so far in from its sides. They are 0 and 1 of select_.
void DrawTwoCommands(const SubForm& w, const WindowInfo& window, int32_t inset, const String& first,
                     const String& second);

// A balloon so high above a figure's feet.
void Say(Graphics& g, int32_t x, int32_t y, int32_t height, const String& text,
         int32_t color = Balloon::COLOR_BLUE);

// One further or back among `count`, round at the ends, if one of the two keys says so.
int32_t Stepped(int32_t index, int32_t count, int32_t backKey, int32_t forwardKey);
inline int32_t SteppedSideways(int32_t index, int32_t count) {
    return Stepped(index, count, Canvas::KEY_LEFT, Canvas::KEY_RIGHT);
}

// Opens the next window of a chain. A result other than -1 closes this one with the same.
void Continue(SubForm& w, const Ref<SubForm>& next);

}  // namespace tarnwick::form
