// Air traffic control: which aircraft may come in, on which runway, and which flights must be called off.
#include <map>

#include "game/Wording.h"
#include "game/data/story/QuestData.h"
#include "game/map/building/terminal/BoardingExit.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::traffic {
namespace {

using form::Wording;
using map::RunWay;
using States = TimeTable::States;

Ref<TimeTable> FirstInCheckIn(const AppData& app, const auto& test) {
    for (const Ref<TimeTable>& flight : app.depatureTimeTable_)
        if (flight->state_ == States::CheckIn && test(*flight)) return flight;
    return nullptr;
}

// The least busy of the runways that are free. One of the player's aircraft takes one from which it can reach
// its hangar, if there is any.
Ref<RunWay> ChooseRunway(AppData& app, const TimeTable& arrival) {
    constexpr int32_t kCutOff = 10'000;
    const Ref<Building> hangar = arrival.plane_ ? arrival.plane_->hangar_ : nullptr;
    Lottery<Ref<RunWay>> best;
    int32_t least = INT32_MAX;
    for (const Ref<RunWay>& runway : app.map_().runways_) {
        if (runway->isConstructing_ || runway->usingPlane_) continue;
        const bool isCutOff = hangar && !hangar->IsDisposed() && !app.CheckRunwayConnect(*runway, hangar);
        const int32_t load = runway->busy_ + 1 + (isCutOff ? kCutOff : 0);
        if (load < least) best = {}, least = load;
        if (load == least) best.Add(runway, load);
    }
    const auto lot = best.Pick();
    return lot ? lot->prize : nullptr;
}

void Approach(AppData& app, const Ref<TimeTable>& arrival) {
    const bool hovers = arrival->data_->FliesVertically();
    const std::vector<Ref<RunWay>>& all = app.map_().runways_;
    if (hovers && all.empty()) return;
    const Ref<RunWay> runway = hovers ? Any(all) : ChooseRunway(app, *arrival);
    if (!runway) {
        arrival->holding_ = true;
        return;
    }
    app.AppearPlane(arrival, *runway);
    S::SetNextPlaneFrame(0);
    const AirlineData& airline = *arrival->airlineCompany_;
    if (airline.Check(AirlineData::FLAG_RANDOM)) app.TryExecEvent(airline.GetAppearEvent());
}

}  // namespace

// Cancels departures that are due and whose aircraft won't come. They wait longer only if the player's own
// aircraft is here, or if it is still expected for a requested tour. When an arrival is cancelled, so is the
// departure that follows it.
void CancelHopelessDepartures(AppData& app) {
    const int64_t now = HotelTime::Time();
    for (const Ref<TimeTable>& flight : app.depatureTimeTable_) {
        const bool isOurTour = flight->plane_ && flight->questId_ != -1;
        if (now >= flight->time_ && flight->state_ == States::CheckIn && !isOurTour &&
            !app.GetAirplaneObject(flight->plane_))
            flight->ChangeState(States::Canceled);
    }

    for (const Ref<TimeTable>& arrival : app.arriveTimeTable_) {
        const Ref<TimeTable>& onward = arrival->departure_;
        if ((IsCanceled(*arrival) || arrival->state_ == States::Departed) && onward &&
            onward->state_ == States::CheckIn)
            onward->ChangeState(States::Canceled);
    }
}

void KeepAircraftFreeForTour(AppData& app) {
    const data::QuestData* quest = app.GetChallengeQuest();
    if (!quest || quest->type_ != data::QuestData::Types::Tour) return;
    const auto tour = FirstInCheckIn(app, [&](const TimeTable& one) { return one.questId_ == quest->id_; });
    if (!tour || !tour->plane_) return;
    const auto regular = FirstInCheckIn(
        app, [&](const TimeTable& one) { return one.questId_ == -1 && one.plane_ == tour->plane_; });
    if (regular) regular->ChangeState(States::Canceled);
}

// Aircraft set out this long before they are due, to be in sight on time.
constexpr int64_t kLead = 40 * AppData::FRAME_TIME;

// By index, because an event may add to the list.
void LetAircraftAppear(AppData& app) {
    const int64_t now = HotelTime::Time();
    for (size_t i = 0; i < app.arriveTimeTable_.size(); i++) {
        const Ref<TimeTable> arrival = app.arriveTimeTable_[i];
        if (arrival->appearFrame_ > 0)
            arrival->appearFrame_ = (arrival->appearFrame_ + 1) % TimeTable::APPEAR_FRAME_LENGTH;
        if (!arrival->appear_ && !IsCanceled(*arrival) && now >= arrival->GetAppearTime() - kLead &&
            CanAppear(app, *arrival))
            Approach(app, arrival);
    }
}

void TurnAwayHoldingAircraft(AppData& app) {
    for (const Ref<TimeTable>& arrival : app.arriveTimeTable_)
        if (!arrival->appear_ && arrival->holding_ && arrival->IsOtherPlane() && arrival->questId_ == -1)
            arrival->ChangeState(States::Canceled);
}

// These counts spread a day's traffic over runways and exits.
void ResetTallies(AppData& app) {
    for (const Ref<RunWay>& runway : app.map_().runways_)
        runway->busy_ = 0;
    for (const Ref<Building>& exit : data::FacilitiesOf(ChipModel::ID_BOARDING_EXIT))
        exit->GetExtension<map::building::BoardingExit>()->count_ = 0;
}

void AnnounceRegularFlights(AppData& app) {
    String times = u"";
    int32_t count = 0;
    for (const Ref<TimeTable>& flight : app.depatureTimeTable_) {
        if (!IsRegularOfOurs(*flight) || DaysAhead(*flight) != kToday) continue;
        const GameCalender due(flight->time_);
        if (count++ > 0) times = times + u" ";
        times = times + String::Of(due.Hour()) + u":" + Wording::Format(due.Minute(), 2, u'0');
    }
    if (count == 0) return;
    data::Tell(Character::ID_TAVISA,
               Wording::LT(u"本日の定期便は<co=60,100,200><0>発</co>の<co=60,100,200><1>本</co>です",
                           times + u"\t" + String::Of(count)));
}

// If several flights go to the same city on one day, the later ones earn less friendship.
void ShareFriendship(AppData& app) {
    std::map<CityData*, int32_t> counts;
    for (const Ref<TimeTable>& flight : app.depatureTimeTable_) {
        if (!flight->city_ || flight->IsOtherPlane() ||
            GameCalender(flight->time_).Month() != HotelTime::Calender().Month())
            continue;
        const int32_t count = ++counts[flight->city_];
        flight->city_->friendshipCorrect_ = count == 1 ? 100 : count == 2 ? 75 : 67;
    }
}

}  // namespace tarnwick::ui::clock::traffic

namespace tarnwick::ui::flights {

// If one of the player's aircraft left late, it may still be here, or on its way out, when its return is due.
bool CanAppear(AppData& app, const TimeTable& arrival) {
    constexpr int64_t kNightStep = 20 * AppData::FRAME_TIME;  // the flight home may begin this much too late
    const Ref<Airplane>& plane = arrival.plane_;
    if (!plane || plane->state_ == Airplane::STATE_AIRPORT) return !app.GetAirplaneObject(plane);
    return plane->state_ == Airplane::STATE_FLIGHT && plane->toCity_ == CityData::ID_MY &&
           plane->flightEndTime_ <= HotelTime::Time() + clock::traffic::kLead + kNightStep;
}

}  // namespace tarnwick::ui::flights
