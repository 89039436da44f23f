// The pieces of the game's step, by the file that they are in. Common.cpp and Game.cpp tell their order.
#pragma once

#include "framework/component/WorldComponent.h"
#include "game/data/Rules.h"
#include "game/data/story/EventData.h"
#include "game/form/GameFormBase.h"
#include "game/game/human/Walkers.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::form::step {

using data::Character;
using data::ChipModel;
using data::EventData;
using game::Human;
using game::TimeTable;
using game::walkers::Ways;
using main::GameCalender;
using map::Building;
using map::Dir;
using map::GameMap;
using map::Location;
using map::Point;
using ui::Any;
using ui::AppData;
using ui::HotelTime;
using velto::framework::util::VfUtil;

// ---- Unfolding.cpp: what the story has ready, once its terms hold

void SendFirstPlane(AppData& app);  // there must be a runway
void RetryFirstPlane(AppData& app);
void RescueFromRuin();
bool RunAutomaticEvents(const GameFormBase& screen);  // true when one has opened a window
void ReleaseWares();
void ExpectNewCustomers();
void HearVisitors(AppData& app);
void RecheckRank();
void AnnounceRank(AppData& app);

// ---- Pace.cpp

int32_t ChooseTimeStep(AppData& app);

// ---- Street.cpp: those who happen to pass

void SendPassersBy(AppData& app);
void SendCar(AppData& app);
void ClearEntries(GameMap& map);

// ---- Apron.cpp

void AssignHangars(AppData& app);
void ServeAircraft(AppData& app);
void ReleaseRunways(AppData& app);

// ---- Police.cpp

void HuntThief(AppData& app);

}  // namespace tarnwick::form::step
