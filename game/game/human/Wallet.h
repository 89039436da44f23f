// Where the sums rise that an agent pays, earns or draws.
#pragma once

#include "game/game/Human.h"

namespace tarnwick::game {

// How far a figure begins above the place of a balloon: clear of one that is shown, or of a guest's gauge.
inline constexpr int32_t kAboveBalloon = 22, kAboveGauge = 5;

velto::teskel::type::Point PlaceOfFigure(const Human& agent, int32_t aboveGauge = kAboveGauge);

}  // namespace tarnwick::game
