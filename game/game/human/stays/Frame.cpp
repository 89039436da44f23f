// One frame of any stay: what comes before its timeline and after it.
#include "base/teskel/ui/sprite/Seb.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/PartsData.h"
#include "game/game/human/stays/Stay.h"

namespace tarnwick::game {

using namespace stays;
using velto::teskel::ui::Seb;

namespace {

Outcome RunTimeline(Stay& s) {
    const ChipModel& model = s.facility->Model();
    if (model.type_ == ChipModel::TYPE_GUEST_ROOM) return SleepInRoom(s);
    if (model.type_ == ChipModel::TYPE_BENCH && model.id_ != ChipModel::ID_VENDOR) return RestOnSeat(s);
    switch (model.id_) {
#define STAY(MODEL, Timeline) \
    case ChipModel::MODEL:    \
        return Timeline(s);
#include "game/game/human/stays/Stays.def"
#undef STAY
        default:
            return Visit(s);
    }
}

std::vector<data::GoodsData*> ChooseGoods(const Human& customer, const map::Building& facility) {
    if (facility.goods_.Length() == 0) return {};
    if (!facility.Model().HasGoods()) {
        data::GoodsData* usual = facility.GetBuildSetting();
        return usual ? std::vector{usual} : std::vector<data::GoodsData*>{};
    }
    const Array<data::GoodsData*> chosen = facility.ChoiseGoods(customer);
    return chosen.IsNull() ? std::vector<data::GoodsData*>{} : std::vector(chosen.begin(), chosen.end());
}

// False if the customer likes nothing that is sold there.
bool Enter(Stay& s) {
    Human& agent = s.agent;
    const ChipModel& model = s.facility->Model();
    agent.buildGoods_ = ChooseGoods(agent, *s.facility);
    if (model.HasGoods() && agent.buildGoods_.empty()) {
        agent.ChangeInteresting(model);
        return false;
    }
    agent.buildParts_ = data::PartsData::Find(s.facility->GetPartsId());
    agent.gadget_.Reset();
    agent.isCarry_ = false;  // these two are left over when a visit was cut short
    agent.showInviteGague_ = true;
    if (model.HasGoods()) TakeInHand(s, *agent.buildGoods_.front(), false);
    agent.stayPayFacility_ = s.facility;
    agent.stayPaySatisfaction_ = agent.stayPayCharge_ = false;
    if (model.Check(ChipModel::FLAG_VISIT) && !s.facility->IsRunwayMap())
        agent.AddActionRecord(*s.facility, -1, -1);
    return true;
}

// For models whose timeline doesn't say when the customer pays and judges.
void PayWhatIsDue(Stay& s) {
    const ChipModel& model = s.facility->Model();
    const auto isDue = [&](int32_t percent) {
        return percent != -1 && s.task.Frame == percent * s.task.FrameChecker().Length() / 100;
    };
    if (isDue(model.payChargeFrame_)) s.PayOnce();
    if (isDue(model.paySatisfactionFrame_)) s.JudgeOnce();
}

// The two halves of a party leave together. But if the other is still at the counter, it needs this seat, so
// this one doesn't wait.
bool WaitsForPartner(Stay& s) {
    if (!s.agent.CheckDisbandGroup() || !s.facility->Model().groupExit_) return false;
    s.agent.groupStayFinish_ = true;
    const Ref<Human> partner = s.agent.GetDisbandGroupHuman();
    if (!partner || (partner->targetNodeGroup_ == 0 && s.group != 0)) return false;
    return !partner->groupStayFinish_ && partner->task_().FirstId() == HumanTask::ID_STAY;
}

// Whether the stay is over.
bool EndFrame(Stay& s, Outcome outcome) {
    if (outcome == Outcome::Held) return false;
    if (outcome == Outcome::BrokenOff) return true;
    PayWhatIsDue(s);
    if (outcome == Outcome::GoesOn) return false;
    if (s.agent.stayWait_ > 0) {
        s.agent.stayWait_--;
        return false;
    }
    if (outcome == Outcome::Done && WaitsForPartner(s)) return false;

    s.agent.ChangeInteresting(s.facility->Model());
    if (!s.task.Next) s.agent.DoStamina(*s.facility);
    return true;
}

bool IsTurned(const Ref<map::Building>& building) {
    return building && building->GetRotation() != building->GetRotationBase();
}

}  // namespace

bool Human::DoStay(TaskController& controller, Task& task, bool& finish) {
    const Ref<Building> facility = Cast<Building>(targetBuild_);
    bool rotate = true;
    doStay(controller, task, finish, rotate);
    if (rotate && task.Paint) Rotate(facility, *task.Paint);
    if (finish && facility) lastStayModelId_ = facility->ModelId();
    return true;
}

void Human::doStay(TaskController&, Task& task, bool& finish, bool& rotate) {
    finish = rotate = true;
    if (!targetBuild_ || targetBuild_->IsDisposed()) return ClearQueue();

    Stay stay(*this, task);
    const bool isTurnedAway = task.Frame == 0 && stayPayFacility_ != stay.facility && !Enter(stay);
    finish = EndFrame(stay, isTurnedAway ? Outcome::BrokenOff : RunTimeline(stay));
    rotate = stay.isMirrored;
    if (finish) ClearQueue();
}

void Human::Rotate(const Ref<Building>& building, Task::PaintInfo& paint) {
    if (paint.Seb != -1 && IsTurned(building)) paint.Frame = std::max(paint.Frame, 0) + Seb::FLIP_FRAME;
}

int32_t Human::Rotate(const Ref<Building>& building, int32_t dir) {
    return dir != -1 && IsTurned(building) ? Dir::LEFT - dir : dir;
}

bool Human::SyncGroup(Task& task) {
    const Ref<Human> partner = GetDisbandGroupHuman();
    if (!partner || partner->targetBuild_ != targetBuild_) return false;
    const HumanTask& its = partner->task_();
    const bool hasCaughtUp = its.FirstId() == HumanTask::ID_STAY && its.First()->Frame >= task.Frame - 1;
    // There are cases in which the partner only gets a seat when this one leaves: the rest of a party of
    // three needs two seats, and somebody else may be first in the line. Then waiting would never end.
    const int32_t freeSeats =
        targetBuild_->GetUsageCapacity(0) - targetBuild_->GetStayNum({.onlyArrived = true, .seats = true});
    const bool findsNoSeat =
        its.FirstId() == HumanTask::ID_QUEUE &&
        (partner->targetQueueIndex_ > 0 || freeSeats < partner->GetRequiredSeats(*targetBuild_, 0));
    if (hasCaughtUp || findsNoSeat) return false;
    task.Frame--;
    return true;
}

void Human::DoStamina(const Building& facility) {
    const auto most = static_cast<float>(staminaMax_),
               cost = static_cast<float>(facility.Model().staminaCost_);
    if (facility.ModelId() == ChipModel::ID_DRUG_STORE)
        stamina_ = std::max(stamina_, most);
    else if (cost > 0)
        stamina_ = std::max(stamina_ - cost, 0.f);
    else if (cost < 0)
        stamina_ = std::min(stamina_ - cost, std::max(most, -cost));
}

}  // namespace tarnwick::game
