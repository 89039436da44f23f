// What the windows of the award share: the pictures of its stage, which the result of a fair borrows, and the
// plate on which a field's score is shown.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::stage {

// R::Ranking stays loaded for as long as one of those windows is open.
void Load();
void Release(SubForm& w);

velto::teskel::type::Rect PlateOf(const WindowInfo& window, int32_t field);
// The part of the bar up to `before` is darker, if the score has risen above it.
void DrawField(Graphics& g, const WindowInfo& window, int32_t field, int32_t score, int32_t before = 0);

}  // namespace tarnwick::form::stage
