#include "game/trial/Inspector.h"

#include "framework/component/WorldComponent.h"
#include "framework/map/data/ChipObject.h"
#include "game/data/Rules.h"
#include "game/game/human/Airside.h"
#include "game/game/human/Walkers.h"
#include "game/game/human/tasks/Waiting.h"
#include "game/game/reports/DayReport.h"
#include "game/map/building/grounds/Parking.h"
#include "game/map/building/terminal/BoardingExit.h"

namespace tarnwick::trial {

using data::ChipModel;
using data::Game;
using game::Human;
using game::HumanTask;
using game::airside::IsBarrierInUse;
using main::GameCalender;
using ui::AppData;
using ui::HotelTime;

namespace {

constexpr int64_t kStepsADay = GameCalender::TIME_MONTH / AppData::FRAME_TIME;
constexpr int64_t kRound = 50;  // steps between two looks at everybody

// The longest waits are those for the airship, which stays overnight, and for a flight that is two days late.
// They go by the clock, which may stand for hours of steps while others are served.
constexpr int64_t kLongestWait = 3 * GameCalender::TIME_MONTH;
constexpr int64_t kLongestVisit = 5 * GameCalender::TIME_MONTH;
constexpr int64_t kLongestQueue = kStepsADay;  // in steps

int64_t UnbookedMoney() {
    const AppData::Report& year = Game().recordReports_[AppData::REPORTTERM_YEAR];
    int64_t money = S::Money();
    for (size_t category = 0; category < AppData::REPORT_CUSTOMER; category++)
        money -= year[AppData::REPORTTYPE_IN][category] - year[AppData::REPORTTYPE_OUT][category];
    return money;
}

bool IsGone(const Ref<Human>& agent) {
    return agent && agent->IsDisposed();
}

String Describe(const Human& agent) {
    const map::Location cell = agent.GetLocation();
    String text = agent.ToString() + u" at " + String::Of(cell.Xi) + u"," + String::Of(cell.Yi);
    if (agent.targetBuild_)
        text = text + u" for " + agent.targetBuild_->ToString() + u" group " +
               String::Of(agent.targetNodeGroup_) + u" node " + String::Of(agent.targetNodeId_) + u" turn " +
               String::Of(agent.targetQueueIndex_);
    if (agent.plan_)
        text = text + u" with " + agent.plan_->GetFlightNo() + u" due " +
               GameCalender(agent.plan_->time_).ToString() + u" in state " +
               String::Of(static_cast<int32_t>(agent.plan_->state_));
    if (const String reason = game::tasks::WhyItWaits(agent); !reason.IsNull())
        text = text + u" waits: " + reason;
    return text + u"\n" + agent.task_().ToString();
}

}  // namespace

Inspector::Inspector() : time_(HotelTime::Time()), unbooked_(UnbookedMoney()) {}

void Inspector::Watch() {
    step_++;
    WatchBooks();
    WatchClock();
    if (step_ % kRound != 0) return;
    WatchAgents();
    WatchHolders();
    WatchCars();
    WatchBags();
}

void Inspector::Complain(const String& what) {
    complaints_.push_back(HotelTime::Calender().ToString() + u": " + what);
}

void Inspector::WatchClock() {
    const GameCalender before(std::exchange(time_, HotelTime::Time()));
    if (before.GetTimeInMillis() != time_) timeSince_ = step_;
    if (before.Hour() < HotelTime::WAKEUP_HOUR && GameCalender(time_).Hour() >= HotelTime::WAKEUP_HOUR)
        WatchMemory();
    if (step_ - timeSince_ != kStepsADay) return;
    String awake = u"";
    for (const Ref<Human>& agent : Game().world_->GetObjects<Human>())
        if (agent->state_ != Human::STATE_SLEEP && agent->customerType_ != Human::CustomerTypes::Passer)
            awake = awake + u"\n" + Describe(*agent);
    Complain(u"the night doesn't end" + awake);
}

// With each new year, the report begins again.
void Inspector::WatchBooks() {
    const int64_t before = std::exchange(unbooked_, UnbookedMoney());
    if (before != unbooked_ && GameCalender(time_).Year() == HotelTime::Calender().Year())
        Complain(u"the report lacks " + String::Of(unbooked_ - before) + u" of money");
}

void Inspector::WatchAgents() {
    std::map<int64_t, Sighting> present;
    int32_t newGuests = 0;
    for (const Ref<Human>& agent : Game().world_->GetObjects<Human>()) {
        const auto known = sightings_.find(agent->Id());
        Sighting& seen = present[agent->Id()] =
            known != sightings_.end() ? known->second
                                      : Sighting{.since = step_, .sinceTime = time_, .cameAt = time_};
        WatchAgent(*agent, seen);
        if (agent->customerType_ == Human::CustomerTypes::Guest && !agent->groupParent_)
            newGuests += !std::exchange(seen.isGuest, true);
    }
    sightings_ = std::move(present);
    WatchReport(newGuests);
}

// With each new day, the report begins again.
void Inspector::WatchReport(int32_t newGuests) {
    const game::DayReport& today = *Game().dayReport_();
    const int32_t reported = today.guests_ - std::exchange(reportedGuests_, today.guests_);
    if (std::exchange(reportedDay_, today.month_) == today.month_ && newGuests > reported)
        Complain(u"the report lacks " + String::Of(newGuests - reported) + u" of the guests");
}

// Nobody may stay for ever, except one of the player's aircraft whose flight isn't overdue.
void Inspector::WatchAgent(const Human& agent, Sighting& seen) {
    const bool isOurs = agent.type_ == Human::TYPE_PLANE && agent.GetPlane();
    const bool isOverdue = agent.plan_ && agent.plan_->time_ < time_;
    const int32_t task = agent.task_().FirstId().Value;
    if (agent.Position != seen.position || agent.state_ != seen.state || task != seen.task ||
        (isOurs && !isOverdue && agent.state_ == Human::STATE_HOME))
        seen = {agent.Position, agent.state_, task, step_, time_, seen.cameAt, seen.isGuest};

    const bool isSettled =
        agent.state_ != Human::STATE_NORMAL || task == HumanTask::ID_STAY.Value || agent.track_;
    if (isSettled ? time_ - seen.sinceTime > kLongestWait : step_ - seen.since > kLongestQueue) {
        Complain(u"stuck: " + Describe(agent));
        seen.since = step_;
        seen.sinceTime = time_;
    } else if (!isOurs && time_ - seen.cameAt > kLongestVisit) {
        Complain(u"never leaves: " + Describe(agent));
        seen.cameAt = time_;
    }
}

void Inspector::WatchHolders() {
    for (const Ref<map::RunWay>& runway : Game().map_().runways_)
        if (IsGone(runway->usingPlane_) && runway->usingOffWait_ == 0)
            Complain(u"a runway is held by nobody");
    for (const Ref<map::Building>& facility : Game().map_().GetBuildings())
        if (std::ranges::any_of(facility->humans_, IsGone))
            Complain(facility->ToString() + u" is home to somebody who is gone");
    for (const Ref<map::Building>& carPark : data::FacilitiesOf(ChipModel::ID_PARKING)) {
        const auto lot = carPark->GetExtension<map::building::Parking>();
        if ((lot->enterLock_ && !IsBarrierInUse(HumanTask::ID_PARKING_IN)) ||
            (lot->exitLock_ && !IsBarrierInUse(HumanTask::ID_PARKING_OUT)))
            Complain(u"a barrier is held by nobody");
        if (std::ranges::any_of(lot->drivers_, IsGone)) Complain(u"a parking place is held by nobody");
    }
    for (const Ref<map::Building>& exit : data::FacilitiesOf(ChipModel::ID_BOARDING_EXIT)) {
        const auto arrivesHere = [&](const auto& agent) {
            return agent->plan_ && agent->plan_->gate_ == exit;
        };
        if (map::At(exit->Objects(), 0)->Frame == map::building::BoardingExit::kOpen &&
            std::ranges::none_of(Game().world_->GetObjects<Human>(), arrivesHere))
            Complain(exit->ToString() + u" is open for nobody");
    }
}

// Whoever came by car finds it where he has left it.
void Inspector::WatchCars() {
    for (const auto& [lot, drivers] : std::exchange(parked_, {}))
        for (const Ref<Human>& driver : drivers)
            if (driver && !driver->IsDisposed() && std::ranges::count(lot->drivers_, driver) == 0)
                Complain(u"the car has gone without " + Describe(*driver));
    for (const Ref<map::Building>& carPark : data::FacilitiesOf(ChipModel::ID_PARKING)) {
        const auto lot = carPark->GetExtension<map::building::Parking>();
        parked_.emplace_back(lot, lot->drivers_.Clone());
    }
}

// The bags of a flight wait for each other. Somebody who has come but not handed in his keeps back all
// others, mostly because he is late; why he didn't isn't asked here. For those who never came, none may stay
// behind.
void Inspector::WatchBags() {
    using game::TimeTable;
    using Bags = TimeTable::Passenger::BaggageStates;
    for (const Ref<TimeTable>& flight : Game().depatureTimeTable_) {
        bool isLeft = false, isSomebodyLate = false;
        for (const Ref<TimeTable::Passenger>& ticket : flight->passengerList_) {
            isLeft |= ticket->baggageState_ == Bags::Stock;
            if (ticket->baggageState_ != Bags::Customer) continue;
            const std::pair passenger(flight->time_, ticket->chara_->id_);
            // A save forgets who has left, so at the first look anybody may have been here.
            if (ticket->human_ || step_ == kRound) came_.insert(passenger);
            isSomebodyLate |= came_.contains(passenger);
        }
        if (flight->state_ == TimeTable::States::Departed && isLeft && !isSomebodyLate)
            Complain(flight->GetFlightNo() + u" has left bags behind");
    }
}

// The number of living objects depends on the size of the airport. Logs and ledgers grow for a year, and then
// stay about as they are. So from the second year on, no morning may have many more objects than the highest
// of the first.
void Inspector::WatchMemory() {
    constexpr size_t kYear = 12;
    constexpr int64_t kForEachAgent = 20, kForEachFlight = 30, kForEachBuilding = 5, kLeeway = 2000;
    AppData& app = Game();
    const int64_t flights = std::ssize(app.arriveTimeTable_) + std::ssize(app.depatureTimeTable_);
    living_.push_back(Object::Living() - kForEachAgent * std::ssize(sightings_) - kForEachFlight * flights -
                      kForEachBuilding * std::ssize(app.map_().GetBuildings()));
    if (living_.size() <= kYear) return;
    const int64_t usual = *std::max_element(living_.begin(), living_.begin() + kYear);
    if (living_.back() > usual + kLeeway)
        Complain(u"objects pile up: " + String::Of(living_.back()) + u" after " + String::Of(usual));
}

}  // namespace tarnwick::trial
