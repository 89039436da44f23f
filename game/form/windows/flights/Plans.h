// What the windows of the two regular flights share.
#pragma once

#include "game/form/windows/shared/Travel.h"
#include "game/game/flights/FlightSchedule.h"

namespace tarnwick::form::plans {

using Plan = game::FlightSchedule::Plan;

// Makes the departures follow a plan that was changed, and tells the player when the next one leaves.
void DecideFlightPlan(const Plan& edited, const Plan& before);

// What the last flights of these aircraft earned; dashes if there were none.
String TakingsText(std::span<const Ref<game::Airplane>> planes);
String LoadText(std::span<const Ref<game::Airplane>> planes);

void DrawLandscape(Graphics& g, const data::CityData& city, int32_t x, int32_t y, int32_t width,
                   int32_t height);

constexpr int32_t kShade = Graphics::GetColorOfRGB(20, 40, 90, 130);  // behind a name on a landscape

// Until the end of the block, only what lies within this rectangle with round corners is drawn.
[[nodiscard]] pushed::Pop ClipRound(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                                    int32_t radius);

}  // namespace tarnwick::form::plans
