// The tasks around the use of a facility: waiting for it, staying in it, paying, and resting in one's room.
#include "game/R.h"
#include "game/data/story/EventData.h"
#include "game/game/human/Walkers.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::game::tasks {

using namespace walkers;

namespace {

// ---- In line

void TellOfCongestion(const ChipModel& model) {
    // Other facilities are passed over in silence, however long their line is.
    constexpr std::array kCounters{ChipModel::ID_ARRIVAL_COUNTER, ChipModel::ID_CHECKIN_COUNTER,
                                   ChipModel::ID_SECURITY_CHECK};
    if (std::ranges::count(kCounters, model.id_) > 0)
        AppData::TryExecEvent(data::EventData::ID_CONGESTION, model.name_);
}

// Standing on the facility's own cell or on a neighbouring one both count. An agent that is on no
// chip is at no door.
bool IsAtDoorOf(const Human& agent, const map::Building& facility) {
    const map::VfMapChip* chip = agent.GetMapchip();
    return chip && (chip->Building().Get() == &facility || facility.CheckNeighbor(*chip));
}

void SplitIfUsedSingly(Human& party, map::Building& facility) {
    const bool isToilet = facility.ModelId() == ChipModel::ID_TOILET,
               isSingly = facility.Model().groupIndividual_;
    // The split waits until the party stands at the door, so Queue may come here many frames in a
    // row before anything happens.
    if (!(isToilet || isSingly) || party.CheckDisbandGroup() || !IsAtDoorOf(party, facility)) return;
    const Ref<Human> member = party.DisbandGroup(isToilet);
    if (!member) return;

    // At a toilet the member queues at the nodes for its own gender, whatever the party is heading
    // for. Elsewhere it takes the party's node group. The queue and the stay below must get the
    // same group.
    const int32_t nodeGroup = isToilet ? member->GetGender() : party.targetNodeGroup_;
    member->StartQueue(facility, nodeGroup, kAnyNode, true);
    member->task_().AddStay(RefTo(&facility), nodeGroup, kAnyNode, 0);
    party.groupStayFinish_ = member->groupStayFinish_ = false;
    member->groupChildSatisfact_ = isSingly;
}

// Null if it no longer exists.
Ref<map::Building> FacilityNamed(const parameters::Facility& name, const Human& agent) {
    // Without a model, the name means where the agent is: its own room in STATE_HOME, otherwise
    // the facility it is heading for.
    if (name.modelId == -1)
        return agent.state_ == Human::STATE_HOME ? agent.home_ : FacilityOf(agent.targetBuild_);
    const Ref<map::Building> facility = agent.map_().GetBuildingFromLocation(name.xi, name.yi);
    // The model must still match. If model 12 was noted at 5, 8 and model 30 stands there now, the
    // result is null and nothing is paid for the wrong facility.
    return facility && facility->ModelId() == name.modelId ? facility : nullptr;
}

// ---- In its room

void BookAnotherNight(Human& lodger) {
    // ContinuesStay calls this once, and clears FLAG_FIRE again 70 frames later. The balloon shows
    // the coming night, so with lodgingDays_ at 2 it says 3.
    constexpr int32_t kBalloonFrames = 40;
    lodger.interest_.Reset();
    lodger.ResetRemoveInterst();
    lodger.flag_ |= Human::FLAG_FIRE;
    lodger.SetFukidashi(ui::Fukidashi::LODGING_NEXT, kBalloonFrames, 0, String::Of(lodger.lodgingDays_ + 1));
    if (lodger.home_) lodger.PaySatisfaction(*lodger.home_);
    CountLodger();
    lodger.flag_ &= ~Human::FLAG_ATM;
}

// The first and last Check set no pose, so the three poses 5, 6 and 5 lie between two pauses of
// the same length.
Outcome Stretch(Task& task) {
    constexpr int32_t kHold = 20;
    auto& time = task.FrameChecker();
    time.Check(kHold);
    for (const int32_t frame : {5, 6, 5})
        if (time.Check(kHold)) PaintOf(task).SetSeb(R::Body::SIT_D, frame);
    time.Check(kHold);
    return EndsIf(time.IsFinished());
}

// With 60 frames the head is down from frame 0 to 59, and the task ends on frame 60 without
// touching the pose.
Outcome Doze(Task& task, int32_t frames) {
    constexpr int32_t kHeadDown = 7;
    if (task.Frame >= frames) return Outcome::Ends;
    PaintOf(task).SetSeb(R::Body::SIT_D, kHeadDown);
    return Outcome::Stays;
}

}  // namespace

// If somebody sleeps on each seat, nobody waits for one until the morning.
Outcome Queue(Human& agent, Task&) {
    if (!agent.targetBuild_) return Outcome::PassesOn;
    map::Building& facility = FacilityOf(*agent.targetBuild_);
    const int32_t turn = agent.targetQueueIndex_;
    if (turn > 2) TellOfCongestion(facility.Model());
    if (turn == 0 && IsPlaceToRest(facility.Model()) && SeatsNotSleptOn(facility) < 1) {
        // The whole list goes, not just the queueing, because the stay planned behind it couldn't
        // begin either.
        agent.task_().Clear();
        agent.ClearQueue();
        return Outcome::Stays;
    }
    if (turn == -1 && agent.groupChara_.size() > 1) SplitIfUsedSingly(agent, facility);
    return Outcome::PassesOn;
}

// DoStay reports the end through its last argument. As long as it leaves that false, the task is
// kept and called again.
Outcome Stay(Human& agent, Task& task) {
    bool finish = false;
    agent.DoStay(agent.task_(), task, finish);
    return EndsIf(finish);
}

Outcome CostumeChange(Human& agent, Task& task) {
    const auto [costume, isFast] = Unpack<parameters::CostumeChange>(task.I);
    if (isFast) agent.costume_ = costume;
    Human::Rotate(FacilityOf(agent.GetBuilding()), PaintOf(task));
    return Outcome::Ends;
}

// This never ends by itself; something else has to take the task off the list.
Outcome Hold(Human&, Task&) {
    return Outcome::Stays;
}

Outcome PaySatisfaction(Human& agent, Task& task) {
    const auto [name, delay, isSpecial] = Unpack<parameters::PaySatisfaction>(task.I);
    // The task ends even if the facility is gone, so that the agent's later steps aren't held up.
    if (const Ref<map::Building> facility = FacilityNamed(name, agent))
        agent.PaySatisfaction(*facility, delay, isSpecial);
    return Outcome::Ends;
}

Outcome PayCharge(Human& agent, Task& task) {
    const auto [name, delay] = Unpack<parameters::PayCharge>(task.I);
    if (const Ref<map::Building> facility = FacilityNamed(name, agent)) agent.PayCharge(*facility, delay);
    return Outcome::Ends;
}

// The steps hang on exact frame numbers, so each happens once: satisfaction at 20, the charge at
// 100, the end at 120. Without a home, both payments are left out but the rest runs on.
Outcome ContinuesStay(Human& agent, Task& task) {
    PaintOf(task);
    if (task.Frame == 20) BookAnotherNight(agent);
    if (task.Frame == 30) agent.lodgingEffectFrame_ = 1;
    if (task.Frame == 90) agent.flag_ &= ~Human::FLAG_FIRE;
    if (task.Frame == 100 && agent.home_) agent.PayCharge(*agent.home_, 0);
    if (task.Frame < 120) return Outcome::Stays;
    agent.ResetActionTime(true);
    return Outcome::Ends;
}

Outcome Rest(Human& agent, Task& task) {
    enum Pattern { kSit, kStretch, kDoze };
    constexpr int32_t kThinksEvery = 20;
    PaintOf(task);
    // Sleep comes before everything else and breaks off any pattern, even in the middle of a
    // stretch.
    if (!agent.Check(Human::FLAG_EXIT | Human::FLAG_CHECKOUT) && agent.CheckSleepTime()) {
        agent.ChangeState(Human::STATE_SLEEP);
        return Outcome::Ends;
    }
    // The agent looks for something to do at frames 40, 60, 80 and so on. Frame 20 is left out, so
    // it rests a little first.
    if (task.Frame > kThinksEvery && task.Frame % kThinksEvery == 0 && agent.Action()) return Outcome::Ends;
    const auto [pattern, frames] = Unpack<parameters::Rest>(task.I);
    if (pattern == kStretch) return Stretch(task);
    if (pattern == kDoze) return Doze(task, frames);
    // Only sitting and dozing use the given number of frames; a stretch has its own length. An
    // unknown pattern ends at once.
    return EndsIf(pattern != kSit || task.Frame >= frames);
}

}  // namespace tarnwick::game::tasks
