// A facility on show: whole, however large it is on the map.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

// With its moving parts, on its ground, of which the point is the lowest corner.
void DrawModel(Graphics& g, const data::ChipModel& model, int32_t frame,
               const velto::teskel::type::Point& foot);
// In the middle of `room`, and made smaller where it wouldn't fit.
void DrawModelWithin(Graphics& g, const data::ChipModel& model, int32_t frame,
                     const velto::teskel::type::Rect& room);

}  // namespace tarnwick::form
