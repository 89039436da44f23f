// The thief, who looks around nervously, and the guard who takes him away.
#include "framework/map/data/ChipObject.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/data/Rules.h"
#include "game/data/story/EventData.h"
#include "game/game/human/Walkers.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/BodySet.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::game::tasks {

using namespace walkers;
using ui::BodySet;

namespace {

// Looks to one side and then to the other.
void Glance(const Human& agent, Task& task) {
    int32_t side = 0;
    for (const int32_t frames : {3, 6, 6, 6, 6}) {
        if (task.FrameChecker().Check(frames))
            PaintOf(task).SetSeb(BodySet::GetSeb(R::Body::LOOK_U, agent.dir_), side);
        side = 1 - side;
    }
}

// Null if he has got away in the meantime.
Ref<Human> FindThief(const Human& guard) {
    for (const Ref<Human>& agent : guard.GetWorld().GetObjects<Human>())
        if (IsCustomer(*agent) && agent->thief_) return agent;
    return nullptr;
}

// From now on the thief is no agent: he is drawn as a member of the guard's party.
void Seize(Human& guard, Human& thief) {
    constexpr int32_t kBalloonFrames = 20, kHolds = 30;
    thief.charaId_ = data::Character::ID_THIEF;
    guard.groupChara_.emplace_back(guard, guard.Character());
    guard.groupChara_.emplace_back(guard, thief.Character());
    thief.flag_ |= Human::FLAG_ARREST;
    AppData::GetInstance().RemoveHuman(thief);

    guard.SetFukidashi(ui::Fukidashi::ARREST, kBalloonFrames, 0);
    guard.task_().AddWait(kHolds);
    const Point spot(thief.Position);
    map::effect::MyEffect::AddSmoke(spot.X, spot.Y, spot.H);
    data::StopTelling(kThiefPopup);
    data::Tell(guard.charaId_, form::Macro::LT(u"泥棒を捕まえました"));
}

// While a guard is out, the figure in his box is hidden. By that he finds his own.
void ReturnToBox(Human& guard) {
    const Facilities boxes = guard.map_().GetFinishedList(ChipModel::ID_POLICE);
    const auto own = std::ranges::find_if(
        boxes, [](const Ref<map::Building>& box) { return !map::At(box->Objects(), 0)->Show; });
    if (own != boxes.end()) guard.task_().AddRoute(*own);
    guard.task_().AddRemove();
}

}  // namespace

Outcome LookAround(Human& agent, Task& task) {
    Glance(agent, task);
    return EndsIf(task.FrameChecker().IsFinished());
}

Outcome Arrest(Human& agent, Task&) {
    if (const Ref<Human> thief = FindThief(agent)) Seize(agent, *thief);
    ReturnToBox(agent);
    return Outcome::Ends;
}

Outcome ArrestAwait(Human& agent, Task& task) {
    constexpr int32_t kStandsStill = 20;
    PaintOf(task).SetSeb(BodySet::GetSeb(R::Body::STAND_U, agent.dir_), 0);
    Glance(agent, task);
    task.FrameChecker().Check(kStandsStill);
    if (task.FrameChecker().IsFinished()) task.Frame = 0;
    return Outcome::Stays;
}

}  // namespace tarnwick::game::tasks

namespace tarnwick::game {

void walkers::ConcludeSearch(Human& suspect) {
    constexpr int32_t kBounty = 500;
    if (suspect.thief_) {
        const int32_t reward = suspect.Money() + kBounty;
        AppData::ExecEvent(data::EventData::ID_ARREST, data::MoneyText(reward), Array<int32_t>::Of({reward}));
        suspect.flag_ |= Human::FLAG_ARREST;
        suspect.Dispose();
        S::SetThiefArrestCount(S::ThiefArrestCount() + 1);
    } else {
        suspect.stamina_ = 0;
        if (suspect.customerType_ == CustomerTypes::Guest) suspect.ReturnExit();
        suspect.temper_ = Human::Temper::Bad;
    }
}

}  // namespace tarnwick::game
