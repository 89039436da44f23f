// Where the sums rise that an agent pays, earns or draws.
#pragma once

#include "game/game/Human.h"

namespace tarnwick::game {

// How far above the place of a balloon the sum begins to rise, so that it doesn't cover a balloon or a
// guest's gauge.
inline constexpr int32_t kAboveBalloon = 22, kAboveGauge = 5;

velto::teskel::type::Point PlaceOfFigure(const Human& agent, int32_t aboveGauge = kAboveGauge);

}  // namespace tarnwick::game
