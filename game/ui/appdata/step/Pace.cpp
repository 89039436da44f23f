// How fast the clock runs. If nothing happens any more in a night, it passes quickly. If something still
// does, the clock stops at four o'clock until it is over.
#include "game/data/people/InterestData.h"
#include "game/ui/appdata/Flights.h"
#include "game/ui/appdata/step/Rules.h"

namespace tarnwick::ui::step {
namespace {

using States = TimeTable::States;

// The hours before the first opening don't count as a night.
bool IsAfterHours(const GameCalender& now) {
    const bool isFirstDay = now.Year() == 1 && now.Month() == 4;
    return HotelTime::IsNight() || (now.Hour() < HotelTime::OPEN_HOUR && !isFirstDay);
}

// An arrival whose aircraft can't come yet doesn't count. Otherwise it would wait for the clock, and the
// clock for it.
bool IsFlightDue(AppData& app, const GameCalender& now) {
    const int64_t soon = now.GetTimeInMillis() + 15 * GameCalender::TIME_MINUTE;
    const auto arrives = [&](const Ref<TimeTable>& flight) {
        return flight->state_ != States::Canceled && flight->state_ != States::Arrived &&
               flight->time_ <= soon && (flight->appear_ || ui::flights::CanAppear(app, *flight));
    };
    const auto leavesTonight = [&](const Ref<TimeTable>& flight) {
        return !flight->IsOver() && GameCalender(flight->time_).Month() == now.Month();
    };
    return std::ranges::any_of(app.arriveTimeTable_, arrives) ||
           (now.Hour() >= HotelTime::OPEN_HOUR && std::ranges::any_of(app.depatureTimeTable_, leavesTonight));
}

bool IsActive(const Ref<Human>& agent) {
    if (agent->Check(Human::FLAG_EXIT)) return false;
    if (agent->type_ == Human::TYPE_PLANE)
        return agent->state_ != Human::STATE_HOME && agent->reserveGoRunway_ <= 0;
    return agent->type_ == Human::TYPE_CUSTOMER && agent->customerType_ != Human::CustomerTypes::Passer &&
           agent->state_ != Human::STATE_SLEEP &&
           !(agent->Check(Human::FLAG_BORING) && agent->task_().Search(game::HumanTask::ID_STROLL));
}

void NoteClosing(bool isIdle, int32_t hour) {
    if (S::ClosingMode() == -1) {
        if (isIdle && S::AllSleeped() == 1 && (hour > 20 || hour <= 11)) S::SetClosingMode(1);
    } else if (!HotelTime::IsNight()) {
        S::SetClosingMode(-1);
    }
}

// The kind of facility for which most customers wait who are still awake, and these customers.
struct Line {
    const ChipModel* facility = nullptr;
    std::vector<Ref<Human>> guests;
};

Line Bottleneck(const AppData& app) {
    std::map<int32_t, std::vector<Ref<Human>>> guests;
    size_t all = 0;
    for (const Ref<Human>& agent : app.world_->GetObjects<Human>()) {
        if (agent->type_ != Human::TYPE_CUSTOMER || !IsActive(agent)) continue;
        all++;
        if (agent->targetBuild_) guests[agent->targetBuild_->ModelId()].push_back(agent);
    }
    const auto most =
        std::ranges::max_element(guests, {}, [](const auto& line) { return line.second.size(); });
    if (most == guests.end() || 2 * most->second.size() <= all) return {};
    return {&ChipModel::Get(most->first), most->second};
}

// If everybody waits for the only arrivals desk, somebody in line wishes for a second one.
void WishForAnotherDesk(const AppData& app) {
    const Line line = Bottleneck(app);
    if (line.facility && line.facility->id_ == ChipModel::ID_ARRIVAL_COUNTER)
        AppData::TryExecEvent(line.guests.back()->Character(), EventData::ID_LONG_NIGHT,
                              line.facility->name_);
}

// Without a gate, passengers who have checked in would wait for ever, and so would their aircraft.
bool LacksBoardingGate(AppData& app) {
    const auto wantsToBoard = [](const Ref<Human>& agent) {
        return IsActive(agent) && agent->Check(Human::FLAG_CHECK_IN);
    };
    return app.map_().GetModelNum(ChipModel::ID_BOARDING_GATE) == 0 &&
           std::ranges::any_of(app.world_->GetObjects<Human>(), wantsToBoard);
}

String WhatTheNightWaitsFor(AppData& app, bool isFlightDue) {
    if (LacksBoardingGate(app)) {
        const String& gate = ChipModel::Get(ChipModel::ID_BOARDING_GATE).name_;
        return Wording::LT(u"<co=60,100,200><0></co>が必要です", gate);
    }
    if (isFlightDue) return Wording::LT(u"夜の最後の便を待っています");
    if (const Line line = Bottleneck(app); line.facility)
        return Wording::LT(u"<0>にいるお客様<1>名を待っています",
                           line.facility->name_ + u"\t" + String::Of(std::ssize(line.guests)));
    return Wording::LT(u"まだ空港にいるお客様を待っています");
}

// While the clock stands, the game seems to have stopped. So the player is told what it waits for.
void ExplainStandstill(AppData& app, bool stands, bool isFlightDue) {
    static constexpr char16_t kKey[] = u"night";
    constexpr int32_t kPatience = 60, kLong = 300;
    static int32_t steps = 0;
    steps = stands ? steps + 1 : 0;
    if (steps == 0)
        data::StopTelling(kKey);
    else if (steps > kPatience)
        data::KeepTelling(kKey, WhatTheNightWaitsFor(app, isFlightDue));
    if (steps == kLong) WishForAnotherDesk(app);
}

// They are only on their way out. If they didn't fade out now, they would still be walking in the morning.
void FadeOutLeavers(AppData& app) {
    for (const Ref<Human>& agent : app.world_->GetObjects<Human>())
        if ((agent->type_ == Human::TYPE_CUSTOMER || agent->type_ == Human::TYPE_PLANE) &&
            agent->Check(Human::FLAG_EXIT) && agent->delaySleep_ == 0)
            agent->delaySleep_ = 1;
}

}  // namespace

int32_t ChooseTimeStep(AppData& app) {
    constexpr int32_t kHaste = 20;
    const GameCalender now = HotelTime::Calender();
    const bool isLate = IsAfterHours(now), isFlightDue = isLate && IsFlightDue(app, now);
    const bool isIdle =
        isLate && !isFlightDue && std::ranges::none_of(app.world_->GetObjects<Human>(), IsActive);
    const bool stands = !isIdle && now.Hour() == HotelTime::STOP_HOUR;
    NoteClosing(isIdle, now.Hour());
    ExplainStandstill(app, stands, isFlightDue);
    if (!isIdle) return stands ? 0 : AppData::FRAME_TIME;
    FadeOutLeavers(app);
    return kHaste * AppData::FRAME_TIME;
}

// People want other things in the morning, after lunch and in the evening.
void PassTime(AppData& app, int32_t time) {
    using Events = data::InterestData::Events;
    constexpr int32_t kAfternoon = 14;
    const int32_t hour = HotelTime::Calender().Hour();
    const bool wasNight = HotelTime::IsNight();
    app.ProgressTime(time);

    const auto tellAll = [&](Events event) {
        for (const Ref<Human>& agent : app.world_->GetObjects<Human>())
            agent->ChangeInteresting(static_cast<int32_t>(event));
    };
    if (HotelTime::IsNight() != wasNight) {
        tellAll(wasNight ? Events::Morning : Events::Evening);
    } else if (hour < kAfternoon && HotelTime::Calender().Hour() >= kAfternoon) {
        tellAll(Events::Noon);
    }
}

}  // namespace tarnwick::ui::step
