// Where a customer goes when its money or its strength has run out, and how it spends the night.
#include "game/game/human/Walkers.h"

namespace tarnwick::game {

using namespace walkers;

namespace {

constexpr auto kMinute = static_cast<int32_t>(GameCalender::TIME_MINUTE);

std::optional<Human::ChoiceData> ChooseAmong(Human& customer, const map::VfMap::Buildings& buildings,
                                             const auto& isFree) {
    std::vector<Human::BuildStay> stays;
    for (const Ref<map::VfBuilding>& building : buildings)
        if (isFree(FacilityOf(*building))) stays.push_back({FacilityOf(building)});
    return customer.ChoiceBuild(stays);
}

bool VisitIfAny(Human& customer, const std::optional<Human::ChoiceData>& choice) {
    if (choice) Visit(customer, *choice);
    return choice.has_value();
}

// Whether the customer came the evening before. Such a customer is only booked on a flight when the airport
// opens.
bool HasNoFlightYet(const Human& lodger) {
    const GameCalender now = HotelTime::Calender();
    // The opening hour itself still counts as before opening. Once it has passed, a lodger without
    // a flight is no longer held back, and WakeUp goes on to send him out.
    return lodger.customerType_ == CustomerTypes::Stay && !lodger.plan_ &&
           now.GetTimeInMillis() <= now.At(HotelTime::OPEN_HOUR);
}

// Somebody in a nap room first finishes his stay there.
void CheckInOrLeave(Human& lodger) {
    const bool isInNapRoom =
        ModelUnder(lodger) == ChipModel::ID_NAP_ROOM && lodger.task_().FirstId() == HumanTask::ID_STAY;
    const Ref<map::Building> counter = ChooseCheckInCounter(lodger);
    // Without a counter, a flight or an open check-in he leaves. In a nap room the exit is only
    // added to his tasks, so that the stay in front of it ends first.
    if (!counter || !lodger.plan_ || lodger.plan_->state_ != TimeTable::States::CheckIn)
        return isInNapRoom ? lodger.task_().AddReturnExit() : lodger.ReturnExit();
    if (!isInNapRoom) {
        lodger.ClearQueue();
        lodger.task_().Clear();
    }
    GoToCheckIn(lodger, counter);
}

}  // namespace

// ---- Places

int32_t walkers::SeatsNotSleptOn(const map::Building& bench) {
    const auto isAsleep = [](const auto* visitor) { return static_cast<const Human*>(visitor)->CheckZzz(); };
    // Only sleepers are subtracted, so this is not the number of free seats: with a capacity of 3,
    // one sleeper and two visitors awake, the result is 2.
    return bench.GetUsageCapacity(0) -
           static_cast<int32_t>(std::ranges::count_if(bench.Visitors(), isAsleep));
}

bool Human::GotoAtm() {
    const auto any = [](const Building&) { return true; };
    return VisitIfAny(*this, ChooseAmong(*this, Map->GetModelList(ChipModel::ID_ATM), any));
}

bool Human::GotoBench() {
    const auto hasSeat = [](const Building& bench) { return SeatsNotSleptOn(bench) >= 1; };
    return VisitIfAny(*this, ChooseAmong(*this, Map->GetTypeMapChips(ChipModel::TYPE_BENCH), hasSeat));
}

bool Human::CheckNeedNapRoom() const {
    if (customerType_ == CustomerTypes::Stay) return true;
    if (customerType_ != CustomerTypes::Departure || !plan_ || plan_->state_ != TimeTable::States::CheckIn)
        return false;
    const GameCalender now = HotelTime::Calender(), flight(plan_->time_);
    return flight.DayNumber() > now.DayNumber() ||
           (flight.Month() == now.Month() && now.Hour() < HotelTime::OPEN_HOUR);
}

bool Human::GotoNapRoom() {
    const auto isVacant = [](const Building& room) {
        return room.GetQueueNum({.staying = true, .planned = true}) == 0;
    };
    const auto choice = ChooseAmong(*this, Map->GetFinishedList(ChipModel::ID_NAP_ROOM), isVacant);
    // The queue is given up only once a room is chosen; a customer who finds none keeps his place.
    if (choice) ClearQueue();
    return VisitIfAny(*this, choice);
}

// ---- The night

bool Human::CheckSleepTime(int64_t time) const {
    if (S::CustomerPositiveness() == 0) return true;
    // A bedTime_ of -1 means that no bedtime is set. The wake-up time itself is already outside
    // the range.
    return bedTime_ != -1 && !Check(FLAG_BOARDING_ANNOUNCE) && bedTime_ <= time && time < wakeupTime_;
}

bool Human::CheckSleepTime() const {
    return CheckSleepTime(S::Gametime());
}

bool Human::CheckZzz() const {
    return state_ == STATE_SLEEP && (HotelTime::IsNight() || HotelTime::Time() < wakeupTime_ - 10 * kMinute);
}

// The hours after midnight still belong to the evening before.
void Human::ResetActionTime(bool) {
    constexpr int32_t kFirstHour = 5, kSpread = 90;  // minutes
    GameCalender day = HotelTime::Calender();
    // A night runs from one month of this calendar into the next, so going back one evening means
    // going back one month. Called at 2:00, this yields a bedtime already past and a wake-up time
    // on the same morning.
    if (day.Hour() < kFirstHour) day.SetMonth(day.Month() - 1);
    const int64_t morning = day.At(HotelTime::WAKEUP_HOUR) + GameCalender::TIME_MONTH;
    // Random(90) gives 0 to 89, so bedtimes fall between 22:01 and 23:30, in whole minutes.
    bedTime_ = day.At(23, 30) - VfUtil::Random(kSpread) * kMinute;
    wakeupTime_ = morning + VfUtil::Random(kSpread * kMinute);

    const bool isFirstNight = day.Year() == 1 && day.Month() == 4;
    if (isFirstNight) wakeupTime_ = morning + (charaId_ == data::Character::ID_GUARDMAN ? 0 : 30 * kMinute);
}

void Human::WakeUp() {
    constexpr int32_t kRested = 100;
    // He stays asleep, because nothing below, such as the change of state, is reached. The test is
    // made anew at the next call, by then with a wake-up time one hour later.
    if (HasNoFlightYet(*this)) {
        wakeupTime_ += GameCalender::TIME_HOUR;
        return;
    }
    if (customerType_ == CustomerTypes::Stay) CheckInOrLeave(*this);
    interest_.NextDay();
    ResetRemoveInterst();
    CountLodger();
    flag_ &= ~FLAG_ATM;
    // This plans the coming night only from 5:00 on; earlier, ResetActionTime would set the night
    // just slept once more.
    ResetActionTime();
    stamina_ = staminaMax_ = kRested;
    ChangeState(STATE_NORMAL);
}

}  // namespace tarnwick::game
