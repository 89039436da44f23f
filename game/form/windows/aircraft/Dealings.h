// Buying, selling and renaming an aircraft, for the windows that offer it.
#pragma once

#include "game/form/windows/shared/Travel.h"

namespace tarnwick::form::dealings {

bool IsPurchasePending();                            // an aircraft is on its way, or its hangar is spoken for
void SendFor(const data::AirplaneData& model);       // it is flown in as soon as a runway is free
void BuyPlane(data::AirplaneData& model);            // pays for that too, whatever is in the till
void AwardTrophiesFor(const game::Airplane& plane);  // that owning it earns

// These two ask the player first, over `w`. A sale closes every window but the fleet list.
void Purchase(SubForm& w, const Ref<game::Airplane>& plane);  // the dealer's purchase: we sell
void Rename(SubForm& w, const Ref<game::Airplane>& plane);

}  // namespace tarnwick::form::dealings
