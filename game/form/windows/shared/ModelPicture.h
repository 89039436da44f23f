// A facility on show: whole, however large it is on the map.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

// Draws it with its moving parts and on its ground. The point is the lowest corner of the ground.
void DrawModel(Graphics& g, const data::ChipModel& model, int32_t frame,
               const velto::teskel::type::Point& foot);
// Draws it in the middle of `room`, smaller if it wouldn't fit.
void DrawModelWithin(Graphics& g, const data::ChipModel& model, int32_t frame,
                     const velto::teskel::type::Rect& room);

}  // namespace tarnwick::form
