// Guest rooms, seats, and the facilities in which nothing can be seen.
#include "game/game/flights/TimeTable.h"
#include "game/game/human/stays/Stay.h"
#include "game/map/effect/MyEffect.h"

namespace tarnwick::game::stays {

namespace {

// Sends a passenger to the gate if his flight has been called, else to whatever he does next.
bool GetsUpForFlight(Human& passenger) {
    const Ref<TimeTable>& plan = passenger.plan_;
    const bool isOpen =
        plan && (plan->state_ == TimeTable::States::CheckIn || plan->state_ == TimeTable::States::Boarding);
    return isOpen && !passenger.Check(Human::FLAG_NEED_SECURTYCHECK) ? passenger.GotoBoardingGate()
                                                                     : passenger.DoAction();
}

// Returns whether the sitter has rested enough now.
bool Recover(Human& sitter, const map::Building& seat) {
    const auto most = static_cast<float>(sitter.staminaMax_);
    if (sitter.stamina_ >= most) return true;
    const auto gain = static_cast<float>(seat.Model().data_[0] * (100 + seat.GetHealBonus())) / 10000;
    sitter.stamina_ = std::min(sitter.stamina_ + gain, most);
    return sitter.stamina_ >= most;
}

}  // namespace

Outcome SleepInRoom(Stay& s) {
    constexpr int32_t kBlanket = 0, kCurtain = 2, kNightLight = 3;
    const int32_t side = s.facility->GetRotation() == Dir::DOWN ? -1 : 1;
    const Point bedside(4 * side, -2, 7);
    s.HideBag();
    s.Pose(Body::SLEEP_D, 2, Point(7 * side, -5, 7));

    s.Reveal(kCurtain);
    s.Pay();
    if (s.Now()) {
        s.agent.showInviteGague_ = false;
        const Point center = s.facility->GetCenter();
        map::effect::MyEffect::AddCheckIn(center.X - 4 * side, center.Y, 46);
    }
    s.Act(30, Body::SIT_R, 0, bedside);
    if (s.Now()) s.agent.ChangeState(Human::STATE_SLEEP);
    s.Reveal(kBlanket);
    s.Reveal(kNightLight);
    s.Wait(20);
    if (s.Now() && s.agent.CheckSleepTime()) return s.Hold();

    if (s.Now()) s.agent.ChangeState(Human::STATE_NORMAL);
    s.Conceal(kBlanket);
    s.Conceal(kNightLight);
    s.Judge();
    s.Act(20, Body::SIT_R, 0, bedside);
    s.Conceal(kCurtain);
    if (s.Now()) {
        s.agent.showInviteGague_ = true;
        s.agent.dir_ = Dir::RIGHT;
    }
    return s.Done();
}

// A customer who has rested looks for something to do every ten frames, and stays seated until he finds it.
Outcome RestOnSeat(Stay& s) {
    Human& sitter = s.agent;
    const int32_t modelId = s.facility->ModelId();
    s.PoseAsItFaces(Body::SIT_U);
    if (sitter.groupParent_ && sitter.CheckDisbandGroup())
        return sitter.groupParent_->targetBuild_.Get() == s.facility.Get() ? Outcome::GoesOn : Outcome::Done;
    if (sitter.Check(Human::FLAG_BOARDING_ANNOUNCE))
        return GetsUpForFlight(sitter) ? Outcome::BrokenOff : Outcome::Held;

    if (s.Now() && sitter.lastStayModelId_ != modelId)
        sitter.staminaMax_ = modelId == ChipModel::ID_SOFA ? 150 : 100;
    s.Wait(10);
    const bool hasRested = Recover(sitter, *s.facility);
    if (!s.IsThrough() || !(hasRested || sitter.CheckSleepTime())) return Outcome::GoesOn;
    if (sitter.DoAction()) return Outcome::Done;

    sitter.lastStayModelId_ = modelId;
    s.task.Frame = 0;
    s.task.L = nullptr;
    if (sitter.customerType_ != Human::CustomerTypes::Immigrator || sitter.state_ != Human::STATE_SLEEP)
        return Outcome::GoesOn;
    sitter.ReturnExit();  // somebody whose journey ends here sleeps at home
    return Outcome::Done;
}

Outcome Visit(Stay& s) {
    if (!s.facility->Model().Check(ChipModel::FLAG_VISIT)) return Outcome::GoesOn;
    s.Wait(s.facility->Model().useTime_);
    return s.Done();
}

}  // namespace tarnwick::game::stays
