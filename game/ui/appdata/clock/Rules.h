// The rules of the hours, days and years, by subject. Clock.cpp calls them, and tells when and in which
// order.
#pragma once

#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui::clock {

using namespace flights;
using data::ChipModel;
using data::EventData;
using game::Human;
using map::Building;
using savedata::SaveData;

// One advance of the clock: a few minutes at most, and sometimes none.
struct TimeStep {
    GameCalender before, now;
    bool wasNight, isNight;

    int64_t Length() const { return now.GetTimeInMillis() - before.GetTimeInMillis(); }
    bool Reaches(int64_t moment) const {
        return before.GetTimeInMillis() < moment && moment <= now.GetTimeInMillis();
    }
    // Doesn't work for midnight: use BeginsDay for that.
    bool Crosses(int32_t hour) const { return before.Hour() < hour && hour <= now.Hour(); }
    bool BeginsDay() const { return now.Month() != before.Month(); }
    bool BeginsYear() const { return now.Year() != before.Year(); }
    bool IsDawn() const { return wasNight && !isNight; }
    bool IsDusk() const { return !wasNight && isNight; }
};

// A copy of the list, so that agents who come or go meanwhile don't disturb a loop.
inline Array<Ref<Human>> Agents(AppData& app) {
    return app.world_->GetObjects<Human>();
}

namespace rest {
void CountVisitTime(AppData& app, const TimeStep& step);
void WakeSleepers(AppData& app, const TimeStep& step);
void LeaveBenches(AppData& app, const TimeStep& step);
void NoticeBenchSleepers(AppData& app);
void JudgeWakefulness(AppData& app, const TimeStep& step);
void JudgeQuiet(AppData& app, const TimeStep& step);
void CountLodgingDay(AppData& app);
void PutLodgersToBed(AppData& app, const TimeStep& step);
}  // namespace rest

namespace fairs {
void OpenOrClose(AppData& app, const TimeStep& step);
}

namespace traffic {
void CancelHopelessDepartures(AppData& app);
void KeepAircraftFreeForTour(AppData& app);
void LetAircraftAppear(AppData& app);
void TurnAwayHoldingAircraft(AppData& app);
void ResetTallies(AppData& app);
void AnnounceRegularFlights(AppData& app);
void ShareFriendship(AppData& app);
}  // namespace traffic

namespace requests {
void ExpireOffers(const TimeStep& step);
void AgePublicity();
void CancelOverdueInvitation(AppData& app);
}  // namespace requests

namespace labos {
void Work(AppData& app);
}

namespace story {
void BringFirstClient(AppData& app, const TimeStep& step);
void BringNeighbour(AppData& app);
void HoldRanking(const TimeStep& step);
void BookThief(AppData& app);
void ExpectPedlar(const TimeStep& step);
void SuggestUpgrade(AppData& app);
void End(const TimeStep& step);
}  // namespace story

namespace news {
void Broadcast();
void Age();
void PickNext();
}  // namespace news

namespace sky {
void FollowSeason(AppData& app);
void SwitchDaylight(AppData& app);
void BeginMorning(AppData& app);
void BeginNight();
void FadeLamps();
}  // namespace sky

namespace books {
void OpenDay(AppData& app, const TimeStep& step);
void PayUpkeep(AppData& app);
void CloseAccounts(AppData& app);
}  // namespace books

}  // namespace tarnwick::ui::clock
