// What happens in each step of the game, apart from what agents do and from the rules of the clock, sorted by
// file. ComUpdate and GameUpdate in GameFormBase.cpp call these functions, and show their order.
#pragma once

#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/Wording.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/game/human/Walkers.h"
#include "game/map/GameMap.h"
#include "game/ui/HotelTime.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::ui::step {

using data::Character;
using data::ChipModel;
using data::EventData;
using form::Wording;
using game::Human;
using game::TimeTable;
using game::walkers::Ways;
using main::GameCalender;
using map::Building;
using map::Dir;
using map::GameMap;
using map::Location;
using map::Point;
using velto::framework::util::VfUtil;

// ---- Unfolding.cpp: what the story lets happen when its conditions are met

void SendFirstPlane(AppData& app);  // there must be a runway
void RetryFirstPlane(AppData& app);
void RescueFromRuin();
// True if an event has opened a window over the screen.
bool RunAutomaticEvents(const velto::teskel::form::FormBase& screen);
void ReleaseWares();
void ExpectNewCustomers();
void HearVisitors(AppData& app);
void RecheckRank();
void AnnounceRank();

// ---- Grounds.cpp

void CheckRoads(GameMap& map);    // also right after the player has changed the map
void RecheckRoads(GameMap& map);  // now and then
void BuildPier(const GameMap& map);

// ---- Pace.cpp

int32_t ChooseTimeStep(AppData& app);
void PassTime(AppData& app, int32_t time);

// ---- Street.cpp: people and cars that only pass

void SendPassersBy(AppData& app);
void SendCar(AppData& app);
void ReopenEntries(GameMap& map);  // some steps after somebody has come in there

// ---- Apron.cpp

void AssignHangars(AppData& app);
void ServeAircraft(AppData& app);
void ReleaseRunways(AppData& app);

// ---- Police.cpp

void HuntThief(AppData& app);

}  // namespace tarnwick::ui::step
