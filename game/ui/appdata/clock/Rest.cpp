// The evening and the night: who goes to bed and who gets up, and whether the airport has come to rest.
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/HumanTask.h"
#include "game/game/flights/Reserver.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::rest {
namespace {

using CustomerTypes = Human::CustomerTypes;

constexpr int32_t kLateHour = 19;

bool IsBench(const Ref<map::VfBuilding>& building) {
    return building && ChipModel::Get(building->ModelId()).type_ == ChipModel::TYPE_BENCH;
}

// Visitors who came by late, and passers-by, are going to leave anyway.
bool MeansToStay(const Human& agent, int32_t hour) {
    if (agent.type_ != Human::TYPE_CUSTOMER || agent.Check(Human::FLAG_EXIT | Human::FLAG_BORING))
        return false;
    if (agent.customerType_ == CustomerTypes::Guest) return hour < kLateHour;
    return agent.customerType_ != CustomerTypes::Passer || agent.reservedStay_;
}

bool IsBedtime(AppData& app, int32_t hour) {
    int32_t staying = 0, awake = 0;
    for (const Ref<Human>& agent : Agents(app)) {
        if (!MeansToStay(*agent, hour)) continue;
        staying++;
        awake += agent->state_ != Human::STATE_SLEEP && agent->state_ != Human::STATE_REST;
    }
    return staying == 0 || hour <= HotelTime::STOP_HOUR || (hour >= kLateHour && awake <= staying / 8 + 1);
}

// After midnight nobody stays awake for the guests of the coming day. They are booked at three o'clock, and
// the clock stops at four until all are asleep: both would wait for each other.
bool AreGuestsExpected(const AppData& app, const GameCalender& now) {
    const int64_t day = now.At(HotelTime::STOP_HOUR + 1);
    return std::ranges::any_of(app.reservers_, [&](const Ref<game::Reserver>& booking) {
        return now.Hour() > HotelTime::STOP_HOUR || booking->time_ < day;
    });
}

bool DisturbsNight(const Ref<Human>& agent) {
    if (agent->type_ == Human::TYPE_PLANE) {
        const TimeTable* flight = agent->plan_.Get();
        return flight && !IsCanceled(*flight) &&
               (flight->type_ == TimeTable::Types::Arrival || flight->state_ != TimeTable::States::Boarding);
    }
    return agent->type_ == Human::TYPE_CUSTOMER &&
           (agent->customerType_ == CustomerTypes::Stay ||
            agent->customerType_ == CustomerTypes::Departure) &&
           !agent->Check(Human::FLAG_EXIT) && agent->state_ != Human::STATE_SLEEP;
}

// Guests who stay overnight go to bed after a while in their room, or after a moment if they are tired.
bool IsReadyForBed(const Human& lodger, int64_t now) {
    constexpr int32_t kMoment = 4, kWhile = 40;
    if (lodger.Check(Human::FLAG_EXIT | Human::FLAG_CHECKOUT) || lodger.CheckDisbandGroup()) return false;
    if (lodger.state_ == Human::STATE_SLEEP) return true;
    if (lodger.state_ == Human::STATE_HOME && lodger.visitTime_ >= kWhile) return true;
    return (lodger.state_ == Human::STATE_HOME || lodger.state_ == Human::STATE_REST) &&
           lodger.visitTime_ >= kMoment && lodger.CheckSleepTime(now);
}

}  // namespace

void CountVisitTime(AppData& app, const TimeStep& step) {
    for (const Ref<Human>& agent : Agents(app))
        if (agent->entered_) agent->totalVisitTime_ += step.Length();
}

void WakeSleepers(AppData& app, const TimeStep& step) {
    for (const Ref<Human>& agent : Agents(app))
        if (agent->state_ == Human::STATE_SLEEP && step.Reaches(agent->wakeupTime_)) agent->WakeUp();
}

// Customers on benches now decide what to do next, as if they were fully rested.
void LeaveBenches(AppData& app, const TimeStep& step) {
    constexpr int32_t kRested = 100;
    for (const Ref<Human>& agent : Agents(app)) {
        if (!step.IsDusk() && !step.Reaches(agent->bedTime_)) continue;
        const game::HumanTask& tasks = agent->task_();
        if (tasks.FirstId() == tasks.ID_STAY && IsBench(agent->targetBuild_)) tasks.First()->Frame = kRested;
    }
}

// After some nights on benches, somebody asks for a nap room.
void NoticeBenchSleepers(AppData& app) {
    constexpr int32_t kNights = 5;
    const Character* sleeper = nullptr;
    for (const Ref<Human>& agent : Agents(app))
        if (agent->type_ == Human::TYPE_CUSTOMER && agent->state_ == Human::STATE_SLEEP &&
            IsBench(agent->GetBuilding()))
            sleeper = &agent->Character();
    if (!sleeper) return;

    S::SetBenchSleepCount(S::BenchSleepCount() + 1);
    const EventData* plea = EventData::Find(EventData::ID_APPEAR_NAP_ROOM);
    if (S::BenchSleepCount() < kNights || !plea || plea->executed_) return;
    if (data::QuestData* request =
            data::QuestData::Find(data::ArgumentOf(plea->execsScript_, formula::CustomFormula::QUEST)))
        request->client_ = sleeper->id_;
    app.ExecEvent(*sleeper, plea->id_);
}

void JudgeWakefulness(AppData& app, const TimeStep& step) {
    const bool isBedtime =
        step.isNight && !AreGuestsExpected(app, step.now) && IsBedtime(app, step.now.Hour());
    S::SetCustomerPositiveness(!isBedtime);
}

// When nothing more happens tonight, customers who are only on their way home or to their aircraft fade out.
void JudgeQuiet(AppData& app, const TimeStep& step) {
    const bool isQuiet = step.isNight && std::ranges::none_of(Agents(app), DisturbsNight);
    S::SetAllSleeped(isQuiet);
    if (!isQuiet) return;
    for (const Ref<Human>& agent : Agents(app))
        if (agent->Check(Human::FLAG_SKIP_OK) && agent->delaySleep_ == 0) agent->delaySleep_ = 1;
}

void CountLodgingDay(AppData& app) {
    for (const Ref<Human>& agent : Agents(app))
        if (agent->type_ == Human::TYPE_CUSTOMER) agent->lodgingDays_++;
}

// People who share a room go to bed at the same time.
void PutLodgersToBed(AppData& app, const TimeStep& step) {
    const int64_t now = step.now.GetTimeInMillis();
    for (const Ref<Building>& room : app.map_().GetTypeMapChips(ChipModel::TYPE_GUEST_ROOM)) {
        const std::vector<Ref<Human>> lodgers = room->humans_;
        if (!std::ranges::all_of(lodgers, [&](const Ref<Human>& one) { return IsReadyForBed(*one, now); }))
            continue;
        for (const Ref<Human>& lodger : lodgers)
            if (lodger->state_ != Human::STATE_SLEEP)
                lodger->ChangeState(lodger->CheckSleepTime(now) ? Human::STATE_SLEEP : Human::STATE_REST);
    }
}

}  // namespace tarnwick::ui::clock::rest
