// All that the good player does. A chore looks at the airport, and does one thing or nothing; its result
// tells which. It begins on the running play screen, and may leave any windows open. None remembers anything.
#pragma once

#include "tools/autoplay/good/Hands.h"

namespace tarnwick::data {
class QuestData;
}

namespace tarnwick::autoplay::good {

// ---- Purse.cpp

bool CanAfford(int64_t price);  // for what the airport needs
// For things that aren't necessary: money for the next necessary one must be left.
bool CanSpare(int64_t price);
bool CanSpareForFleet(int64_t price);  // for an aircraft, which comes after all other needs
bool CanRisk(int64_t price);           // for what soon pays for itself

// ---- Building.cpp

bool BuildAirfield(Hands& hands);
bool BuildCheckpoints(Hands& hands);
bool BuildNovelty(Hands& hands);
bool BuildAnother(Hands& hands);
bool Plant(Hands& hands);
ChipModel* NextNovelty();  // the cheapest place of leisure that the airport lacks; null for none

// ---- Shelves.cpp

bool Restock(Hands& hands);
bool FitPart(Hands& hands);
void FillShelves(Hands& hands);  // in the window of goods that opens next

// ---- Shopping.cpp

bool Shop(Hands& hands);
bool UseItem(Hands& hands);
bool SpendMedals(Hands& hands);
void Haggle(Hands& hands, const SubForm& sale);   // the pedlar's
void TakeOut(Hands& hands, const Object& thing);  // from the inventory

// ---- Flights.cpp

bool SignAirline(Hands& hands);
bool PlanFlights(Hands& hands);
bool RenewFleet(Hands& hands);
bool WantsHangar();
AirplaneData* NextAircraft();  // the next one to buy; null while the player has enough

// ---- Research.cpp

bool Research(Hands& hands);
bool IsAircraftInReach();  // there are points enough to develop one

// ---- Requests.cpp

bool Invest(Hands& hands);
bool TakeChallenge(Hands& hands);
bool HoldFair(Hands& hands);
bool RankUp(Hands& hands);
data::QuestData* NextRequest();  // the cheapest that leads somewhere; null for none

// ---- Rounds.cpp

bool PickTip(Hands& hands);
bool CatchThief(Hands& hands);
bool FollowFinger(Hands& hands);
bool LookAround(Hands& hands);
void AttendAward(Hands& hands);                              // whose window is on top
Ref<SubForm> Visit(Hands& hands, const Building& facility);  // its window

}  // namespace tarnwick::autoplay::good
