// Buying, selling and renaming an aircraft, for the windows that offer it.
#pragma once

#include "game/form/windows/shared/Travel.h"

namespace tarnwick::form::dealings {

bool IsPurchasePending();                            // an aircraft is on its way, or its hangar is spoken for
void BuyPlane(data::AirplaneData& model);            // and has it sent for, whatever is in the till
void AwardTrophiesFor(const game::Airplane& plane);  // that owning it earns

// These two ask the player first, over `w`. A sale closes every window but the fleet list.
void Purchase(SubForm& w, const Ref<game::Airplane>& plane);  // the dealer's purchase: we sell
void Rename(SubForm& w, const Ref<game::Airplane>& plane);

}  // namespace tarnwick::form::dealings
