// Buying, selling and renaming an aircraft, for the windows that offer it.
#pragma once

#include "game/form/windows/shared/Travel.h"

namespace tarnwick::form::dealings {

void BuyPlane(data::AirplaneData& model);  // and orders its delivery, even if there isn't enough money

// These two ask the player first, over `w`. A sale closes every window but the fleet list.
void Purchase(SubForm& w, const Ref<game::Airplane>& plane);  // the dealer buys it from the player
void Rename(SubForm& w, const Ref<game::Airplane>& plane);

}  // namespace tarnwick::form::dealings
