/*
 * Condenses a simulated run into text. At each step, Note compares the calendar's day with the one
 * it stored last; if they differ, it prints the stored figures before it overwrites them with the
 * present ones. Beside the figures of a day it gathers sets of tasks and models that are not
 * emptied between days, and Close holds these against the game's own lists to name what is
 * missing. TraceAircraft heads its lines with the day that Note stored, so Note has to come first
 * in a step.
 */
#include "tools/sim/Diary.h"

#include <cinttypes>
#include <cstdio>

#include "framework/component/WorldComponent.h"
#include "game/data/Rules.h"
#include "game/game/human/Walkers.h"
#include "game/game/human/tasks/Waiting.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::sim {

using data::ChipModel;
using game::Human;
using game::HumanTask;
using game::TimeTable;
using ui::AppData;

namespace {

// Both sides are reduced to day numbers, so the hour of a flight doesn't matter, and one that is
// still in the table from another day isn't counted.
int32_t Count(const std::vector<Ref<TimeTable>>& flights, TimeTable::States state,
              const main::GameCalender& day) {
    return static_cast<int32_t>(std::ranges::count_if(flights, [&](const Ref<TimeTable>& flight) {
        return flight->state_ == state && main::GameCalender(flight->time_).DayNumber() == day.DayNumber();
    }));
}

}  // namespace

void Diary::Note() {
    AppData& app = data::Game();
    const main::GameCalender now = app.GetGameCalendar();
    if (now.DayNumber() != day_.DayNumber()) {
        // At the first call nothing has been counted yet, so mostAgents_ is 0 and no line comes
        // out for the default date in day_.
        if (mostAgents_ > 0 && report_ != AppData::Report{}) PrintDay();
        steps_ = mostAgents_ = 0;
    }
    day_ = now;
    report_ = app.recordReports_[AppData::REPORTTERM_MONTH];
    landed_ = Count(app.arriveTimeTable_, TimeTable::States::Arrived, now);
    left_ = Count(app.depatureTimeTable_, TimeTable::States::Departed, now);
    cancelled_ = Count(app.depatureTimeTable_, TimeTable::States::Canceled, now);
    weather_ = S::Weather();
    steps_++;
    // The profit is looked at in every step, and an id stays in paid_ even if the figure falls
    // back to 0 later.
    for (const ChipModel* model : ChipModel::visitBuilds_)
        if (model->thisMonthProfit_ > 0) paid_.insert(model->id_);
    mostAgents_ = std::max(mostAgents_, ui::CountOf(app.world_->Agents()));

    for (const Ref<Human>& agent : app.world_->GetObjects<Human>()) {
        HumanTask::Walk(agent->task_().First().Get(), [&](const velto::teskel::task::Task& task) {
            tasks_.insert(task.Id.Value);
            return false;
        });
        // Being on the way isn't enough: the facility counts as visited once staying is the
        // agent's first task.
        if (agent->task_().FirstId() == HumanTask::ID_STAY && agent->targetBuild_)
            visited_.insert(agent->targetBuild_->ModelId());
    }
}

void Diary::TraceAircraft() {
    for (const Ref<Human>& plane : data::Game().world_->GetObjects<Human>()) {
        if (plane->type_ != Human::TYPE_PLANE) continue;
        const String reason = game::tasks::WhyItWaits(*plane);
        const String doing =
            plane->task_().FirstId().ToString() + (reason.IsNull() ? u"" : u" because " + reason);
        // Stores the new text and compares the old one in one go. The flight isn't part of the
        // comparison, so another flight alone brings no line.
        if (std::exchange(lastTraces_[plane->Id()], doing) == doing) continue;
        const String flight = plane->plan_ ? plane->plan_->GetFlightNo() + u" due " +
                                                 main::GameCalender(plane->plan_->time_).ToString()
                                           : String(u"no flight");
        const String line = day_.ToString() + u" #" + String::Of(plane->Id()) + u" " + doing + u", " + flight;
        std::puts(line.ToUtf8().c_str());
    }
}

void Diary::PrintDay() const {
    // The weather is the index: 0 is fine, 1 rain, 2 snow. For any other number at() throws
    // instead of reading past the array.
    constexpr std::array kSkies{"fine", "rain", "snow"};
    const auto& income = report_[AppData::REPORTTYPE_IN];
    std::printf("%2d/%-2d %s  %4d steps %3d agents %3" PRId64
                " customers  %2d landed %2d left %2d cancelled"
                "  facilities %6" PRId64 "  fees %6" PRId64 "  tickets %6" PRId64 "  money %8" PRId64
                "  points %5" PRId64 "\n",
                day_.Year(), day_.Month(), kSkies.at(static_cast<size_t>(weather_)), steps_, mostAgents_,
                income[AppData::REPORT_CUSTOMER], landed_, left_, cancelled_,
                income[AppData::REPORT_FACILITY], income[AppData::REPORT_LANDING_FEE],
                income[AppData::REPORT_TICKET], S::Money(), S::Point());
    // Into a pipe or a file stdout is buffered in blocks; without this the last days would be lost
    // in a crash.
    std::fflush(stdout);
}

void Diary::Close() const {
    std::string unvisited, unpaid, unseen;
    for (const ChipModel* model : ChipModel::visitBuilds_) {
        // Only what stands at the end of the run can be missed.
        if (model->PlacedNum() == 0) continue;
        if (!visited_.contains(model->id_)) unvisited += " " + std::to_string(model->id_);
        if (model->chargeType_ != ChipModel::ChargeTypes::None && !paid_.contains(model->id_))
            unpaid += " " + std::to_string(model->id_);
    }
// Tasks.def calls TASK for its entries, and #name turns the name into text; the handler is
// dropped.
#define TASK(number, name, handler) \
    if (!tasks_.contains(number)) unseen += " " #name;
#include "game/game/human/tasks/Tasks.def"
#undef TASK
    std::printf("Facilities that nobody used:%s\n", unvisited.c_str());
    std::printf("Facilities that earned nothing:%s\n", unpaid.c_str());
    std::printf("Tasks that nobody was seen with:%s\n", unseen.c_str());
    std::printf("Thieves: %d\n", S::ThiefAppearCount());
}

}  // namespace tarnwick::sim
