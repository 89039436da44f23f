/*
 * Puts into words why an aircraft stands still. WhyItWaits settles the cases that need no task,
 * then goes by the plane's first task and leaves several of the answers to a helper. A plane
 * without any task counts as parked, and its flight plan supplies the reason. Where no cause is
 * found, the answer is a default String.
 */
#include "game/game/human/tasks/Waiting.h"

#include "game/game/human/Airside.h"

namespace tarnwick::game::tasks {

using namespace airside;
using States = TimeTable::States;

namespace {

String Clock(int64_t time) {
    const String text = GameCalender(time).ToString();
    return text.Substring(0, text.LastIndexOf(u":"));  // no seconds
}

String WhyNoStand() {
    // Vacancy is asked first, as a way can only matter once some stand is free.
    if (AppData::GetInstance().GetVacantSpots().empty()) return u"no stand is free";
    return u"no way leads to a stand";
}

String WhyParked(const Human& plane) {
    const Ref<TimeTable>& flight = plane.plan_;
    if (!flight) return u"it has no flight";
    if (flight->state_ != States::CheckIn) return u"its flight doesn't check in";
    return u"its flight leaves only at " + Clock(flight->time_);
}

String WhyDoorsAreOpen(const TimeTable& flight) {
    if (flight.state_ == States::CheckIn) return u"boarding begins at " + Clock(flight.GetBoardingTime());
    // During check-in the hour of boarding is the reason, so a passenger is looked up only in the
    // other states.
    const Ref<Passenger> next = NextToBoard(flight);
    return next ? u"it expects " + next->chara_->name_ : String();
}

String WhyNotOnRunway(const Ref<RunWay>& runway) {
    return runway && runway->usingPlane_ ? u"the runway is held by #" + String::Of(runway->usingPlane_->Id())
                                         : String();
}

}  // namespace

String WhyItWaits(const Human& plane) {
    if (plane.type_ != Human::TYPE_PLANE) return nullptr;
    // Tested before the tasks, so this reason wins whatever the plane's first task is.
    if (plane.reserveGoRunway_ > 0) return u"no way leads to a runway";
    const auto task = plane.task_().First();
    if (!task) return WhyParked(plane);
    if (task->Id == HumanTask::ID_SPOT_WAITING) return WhyNoStand();
    if (task->Id == HumanTask::ID_BOARDING_IDLE && plane.plan_) return WhyDoorsAreOpen(*plane.plan_);
    if (task->Id == HumanTask::ID_PUSHBACK_WAIT) return u"its tug isn't done";
    if (task->Id == HumanTask::ID_STANDBY_RUNWAY)
        return WhyNotOnRunway(plane.map_().GetRunway(Unpack<parameters::StandByRunway>(task->I).runwayId));
    // The task's kind is tested first, so the target is read and the block checked only for a
    // plane that taxies.
    const bool isBlocked =
        task->Id == HumanTask::ID_TAXING && plane.CheckTaxingBlock(TargetOf(*task), true, 1);
    return isBlocked ? u"another aircraft is in its way" : String();
}

}  // namespace tarnwick::game::tasks
