// What the windows that play a scene have in common: words over somebody's head, a choice of two
// commands, and the sea.
#pragma once

#include "base/teskel/ui/text/Balloon.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

using velto::teskel::ui::Balloon;

// Side by side under the box, so far in from its sides. They are 0 and 1 of select_.
void DrawTwoCommands(const SubForm& w, const WindowInfo& window, int32_t inset, const String& first,
                     const String& second);

// A balloon so high above a figure's feet.
void Say(Graphics& g, int32_t x, int32_t y, int32_t height, const String& text,
         int32_t color = Balloon::COLOR_BLUE);

// Under an aircraft that heads right: it drifts the other way. The caller clips it to the view.
void DrawSea(Graphics& g, const velto::teskel::type::Rect& view, int32_t time);

}  // namespace tarnwick::form
