// Buying, selling and renaming an aircraft, for the windows that offer it, and what holds for any purchase.
#pragma once

#include "game/form/windows/shared/Travel.h"

namespace tarnwick::form::dealings {

// Two quick clicks buy from a list, and mustn't cost the savings of a year: the player is asked first.
bool TakesMostOfTheMoney(int32_t price);

bool IsPurchasePending();                            // an aircraft is on its way, or its hangar is spoken for
void BuyPlane(data::AirplaneData& model);            // and has it sent for, whatever is in the till
void AwardTrophiesFor(const game::Airplane& plane);  // that owning it earns

// These two ask the player first, over `w`. A sale closes every window but the fleet list.
void Purchase(SubForm& w, const Ref<game::Airplane>& plane);  // the dealer's purchase: we sell
void Rename(SubForm& w, const Ref<game::Airplane>& plane);

}  // namespace tarnwick::form::dealings
