// All that happens because time goes by, in the order in which it happens. The rules themselves are in
// clock/, a file for each subject.
#include "game/Announcements.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/QuestData.h"
#include "game/ui/TimeManager.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui {

using namespace clock;

namespace {

// Both old values must be read before the clock is set, because HotelTime answers from the current
// time. The rules compare the two sides of the step to see what it has passed.
TimeStep AdvanceClock(int32_t add) {
    const GameCalender before = HotelTime::Calender();
    const bool wasNight = HotelTime::IsNight();
    S::SetGametime(before.GetTimeInMillis() + add);
    return {before, HotelTime::Calender(), wasNight, HotelTime::IsNight()};
}

// Called in every step, even while the clock stands.
void RunEachStep(AppData& app, const TimeStep& step) {
    rest::CountVisitTime(app, step);
    rest::WakeSleepers(app, step);
    rest::LeaveBenches(app, step);
    if (step.Crosses(4)) rest::NoticeBenchSleepers(app);
    fairs::OpenOrClose(app, step);
    traffic::CancelHopelessDepartures(app);
    traffic::KeepAircraftFreeForTour(app);
    rest::JudgeWakefulness(app, step);
    rest::JudgeQuiet(app, step);
    app.UpdateAirplanes();
    app.UpdateQuest();
    app.UpdateMapPlanes();
    requests::ExpireOffers(step);
    data::ItemData::UpdateResearches();
    data::AirplaneData::UpdateImproves();
    labos::Work(app);
}

// Called in every step. Rules behind Crosses wait for the step that passes their hour, the others
// are asked each time and decide for themselves.
void RunHours(AppData& app, const TimeStep& step) {
    story::BringFirstClient(app, step);
    if (step.Crosses(7) && S::FairWait() == 1) S::SetFairWait(0);
    if (step.Crosses(7) && step.now.CheckTime(1, 6, 0)) app.UpdateShopArrival();
    if (step.Crosses(7) && step.now.CheckTime(1, 5, 0)) story::BringNeighbour(app);
    if (step.Crosses(9) && app.CheckGW()) app.ExecEvent(EventData::ID_GW);
    if (step.Crosses(3)) app.MakeGuestReservers();
    story::HoldRanking(step);
    if (step.Crosses(6)) story::BookThief(app);
    if (step.Crosses(7)) news::Broadcast();
    story::ExpectPedlar(step);
    if (step.Crosses(6)) app.AppearShip();
    // A second call on the same day, six hours after the first, and only if ShipNum is above 1.
    if (step.Crosses(12) && S::ShipNum() > 1) app.AppearShip();
    if (step.Crosses(12)) story::SuggestUpgrade(app);
    sky::FollowSeason(app);
    if (step.Crosses(6)) app.NextHotelLog();
    traffic::LetAircraftAppear(app);
    if (step.Crosses(HotelTime::CANCEL_ARRIVE_HOUR)) traffic::TurnAwayHoldingAircraft(app);
    // Runs at both changes of light, ahead of what belongs to the morning or the night alone.
    if (step.IsDawn() || step.IsDusk()) sky::SwitchDaylight(app);
    if (step.IsDawn()) sky::BeginMorning(app);
    if (step.IsDusk()) sky::BeginNight();
}

void BeginDay(AppData& app, const TimeStep& step) {
    requests::AgePublicity();
    if (app.GetWeather() != AppData::Weathers::Sunny) app.ChangeWeather(AppData::Weathers::Sunny);
    news::Age();
    news::PickNext();
    for (CityData& city : CityData::data())
        if (IsFound(city)) city.UpdateTourism();
    books::OpenDay(app, step);
    // RunLastRules comes later in the same step and counts on this timetable.
    app.MakeTimeTable();
    if (data::QuestData* quest = app.GetChallengeQuest()) quest->ChangeMonth();
    app.AddFairGauge(AppData::FAIRGAUGE_MONTH);
    traffic::ResetTallies(app);
    requests::CancelOverdueInvitation(app);
    Screens().TellDayReport();
}

// What needs the timetable of the new day, and what must come last.
void RunLastRules(AppData& app, const TimeStep& step) {
    if (step.Crosses(4)) traffic::AnnounceRegularFlights(app);
    if (step.Crosses(7)) app.MakeReservers();
    if (step.Crosses(7)) traffic::ShareFriendship(app);
    if (step.Crosses(5)) app.requestAutoSave_ = true;
    // Looks at the hour in which the step ends. A step from 7 into 8 resets the number, further
    // steps within 8 don't.
    if (step.now.Hour() != step.before.Hour() && step.now.Hour() % 4 == 0) S::SetGuestIn(0);
    story::End(step);
    // Stands before the daily bookkeeping below. Further down it would also wipe whatever that had
    // entered for the new year.
    if (step.BeginsYear()) app.recordReports_[AppData::REPORTTERM_YEAR] = {};
    TimeManager::Update();
    if (step.BeginsDay()) books::PayUpkeep(app);
    if (step.BeginsDay()) books::CloseAccounts(app);
    sky::FadeLamps();
    if (step.BeginsDay()) rest::CountLodgingDay(app);
    app.UpdateReserver();
    if (step.isNight) rest::PutLodgersToBed(app, step);
}

}  // namespace

// The step is worked out once and handed to all four groups, so every rule sees the same old and
// new time. The argument is in milliseconds. With 0 the clock stands still, yet the rules of each
// step still run. BeginDay must stay between the other two groups: the hours of the step are dealt
// with first, and the last rules need the new day's timetable.
void AppData::ProgressTime(int32_t add) {
    const TimeStep step = AdvanceClock(add);
    RunEachStep(*this, step);
    RunHours(*this, step);
    if (step.BeginsDay()) BeginDay(*this, step);
    RunLastRules(*this, step);
}

}  // namespace tarnwick::ui
