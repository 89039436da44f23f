// The first half of an agent's frame: an agent without tasks finds something to do.
#include "game/data/people/InterestData.h"
#include "game/game/human/Walkers.h"

namespace tarnwick::game {

using namespace walkers;

namespace {

// Values of errLine_: the first stands while OnControl2 runs, the second once it has returned.
constexpr int32_t kInControl = 0, kControlled = -1;

bool IsBedtime(const Human& customer) {
    return customer.CheckSleepTime(S::Gametime());
}

void PassTheTime(Human& customer) {
    if (customer.GotoBench()) return;
    customer.Stroll();
    customer.flag_ |= Human::FLAG_BORING;
}

bool FindsAction(Human& customer) {
    // Cleared before each search and set again by PassTheTime, so that it marks a stroll taken for
    // want of something better.
    customer.flag_ &= ~Human::FLAG_BORING;
    return customer.Action();
}

// ---- A lodger

bool HasUsedUpNights(const Human& lodger) {
    // FLAG_CHECKOUT keeps the last morning from starting anew in each frame, except for a lodger
    // who is still asleep.
    return lodger.home_ && lodger.lodgingDays_ >= lodger.lodgingDaysMax_ && !lodger.CheckDisbandGroup() &&
           lodger.wakeupTime_ <= S::Gametime() &&
           (!lodger.Check(Human::FLAG_CHECKOUT) || lodger.state_ == Human::STATE_SLEEP);
}

void StayAnotherNight(Human& lodger) {
    constexpr int32_t kBothGenders = 3;
    const data::Character& chara = lodger.Character();
    lodger.task_().AddState(Human::STATE_HOME);
    lodger.task_().AddContinuesStay();
    // With 2 of 2 nights spent, the limit becomes 3, and HasUsedUpNights is false until the third
    // night is counted.
    lodger.lodgingDaysMax_++;
    // One bit for each gender: a single lodger gets 1 << 0 = 1 or 1 << 1 = 2, a group gets both,
    // which is 3.
    lodger.groupBathInterest_ = chara.CheckGroupCustomer() ? kBothGenders : 1 << chara.gender_;
    AppData::GetInstance().AddLodgingLog(lodger.charaId_, AppData::LOGTYPE_CONTINUE, lodger.lodgingDaysMax_);
    lodger.flag_ &= ~(Human::FLAG_ALREADY_BATH | Human::FLAG_NIGHTINTERST);
    lodger.ChangeInteresting(static_cast<int32_t>(data::InterestData::Events::WakeUp));
}

void BeginLastMorning(Human& lodger) {
    lodger.task_().Clear();
    lodger.ClearQueue();
    lodger.plan_ ? lodger.Stroll() : lodger.ReturnHome();

    // HasUsedUpNights has made sure of a home, so it can be null here only if the calls above took
    // it away.
    if (!lodger.home_) {
        lodger.costume_ = Human::Costumes::Plain;
        if (lodger.Check(Human::FLAG_EXIT)) return;
    } else if (lodger.home_->reserver_.Get() == &lodger && !lodger.IsInvited()) {
        return StayAnotherNight(lodger);
    } else {
        lodger.task_().AddCostumeChange(Human::Costumes::Plain, false);
    }
    lodger.flag_ |= Human::FLAG_CHECKOUT;
}

bool IsAtHome(const Human& lodger) {
    return FacilityOf(lodger.GetBuilding()) == lodger.home_;
}

void SleepOnceSilent(Human& lodger) {
    // As long as there is an id, nothing happens, and SitAtHome tries again in a later frame.
    if (lodger.GetFukidashiId() == -1) lodger.ChangeState(Human::STATE_SLEEP);
}

// A guest in a bad mood goes out only half as often.
void SitAtHome(Human& lodger) {
    constexpr int32_t kSettlesAfter = 40;
    lodger.visitTime_++;
    if (!IsAtHome(lodger)) return lodger.ChangeState(Human::STATE_NORMAL);
    if (lodger.CheckDisbandGroup()) return;

    if (!lodger.Check(Human::FLAG_EXIT | Human::FLAG_CHECKOUT) && lodger.visitTime_ >= kSettlesAfter) {
        if (IsBedtime(lodger)) {
            SleepOnceSilent(lodger);
        } else if (lodger.state_ != Human::STATE_REST) {
            lodger.ChangeState(Human::STATE_REST);
        }
    }
    // A guest in a bad mood tries Action when visitTime_ is 40, 60, 80 and so on, any other at 20,
    // 30, 40.
    const int32_t interval = lodger.temper_ == Human::Temper::Bad ? 20 : 10, first = 2 * interval;
    if (lodger.visitTime_ < first || lodger.visitTime_ % interval != 0 || lodger.Action()) return;
    // Reached when such a try has failed. A guest can thus fall asleep at 20, before
    // kSettlesAfter, and even with FLAG_CHECKOUT set.
    if (lodger.visitTime_ >= first && IsBedtime(lodger)) SleepOnceSilent(lodger);
}

// ---- By the reason of the visit

// A visitor must not begin a stroll late in the evening. It takes longer than a night, in which the clock
// runs fast, and would keep him here for days.
bool StrollsPastBedtime(const Human& guest) {
    return guest.customerType_ == CustomerTypes::Guest && guest.Check(Human::FLAG_BORING) &&
           S::CustomerPositiveness() == 0 && guest.task_().Search(HumanTask::ID_STROLL);
}

void ControlGuest(Human& guest) {
    if (guest.state_ != Human::STATE_NORMAL || FindsAction(guest)) return;
    const bool lingers = guest.longVisitGuest_ && S::CustomerPositiveness() == 1;
    lingers ? PassTheTime(guest) : guest.ReturnHome();
}

// If he has nothing left to do after midnight, he leaves at once.
bool IsDueToLeave(Human& immigrant) {
    constexpr int32_t kLeavingHour = 21;
    if (immigrant.returnTime_ == -1) {
        // The time is fixed once and then only compared. From OPEN_HOUR on it is 21:00 of that
        // day, which is already past for somebody first idle at 22:00. Earlier, it is the midnight
        // just gone, so he is due at once.
        const GameCalender now = HotelTime::Calender();
        immigrant.returnTime_ = now.At(now.Hour() >= HotelTime::OPEN_HOUR ? kLeavingHour : 0);
    }
    return HotelTime::Time() >= immigrant.returnTime_;
}

void ControlIdlePassenger(Human& passenger) {
    if (FindsAction(passenger)) return;
    if (passenger.customerType_ == CustomerTypes::Immigrator)
        return IsDueToLeave(passenger) ? passenger.ReturnExit() : PassTheTime(passenger);
    if (!passenger.plan_ && passenger.customerType_ != CustomerTypes::Stay) return passenger.ReturnExit();
    if (IsBedtime(passenger) && passenger.CheckNeedNapRoom() && passenger.GotoNapRoom()) return;
    PassTheTime(passenger);
}

void ControlPassenger(Human& passenger) {
    if (passenger.groupParent_ && IsSettled(passenger) && IsSettled(*passenger.groupParent_))
        return passenger.GatherGroup(*passenger.groupParent_);
    switch (passenger.state_) {
        case Human::STATE_NORMAL:
            return ControlIdlePassenger(passenger);
        case Human::STATE_HOME:
        case Human::STATE_REST:
            return SitAtHome(passenger);
        case Human::STATE_SLEEP:
            // Control gets here only without tasks, so a sleeper away from home wakes when his
            // tasks run out, and looks for something to do in a later frame.
            if (!IsAtHome(passenger)) passenger.ChangeState(Human::STATE_NORMAL);
    }
}

}  // namespace

void Human::OnControl() {
    if (state_ == STATE_RIDE) return;
    errLine_ = kInControl;
    OnControl2();
    errLine_ = kControlled;
}

void Human::OnControl2() {
    // Must come before the check for tasks, which would otherwise let the stroll go on. In the
    // normal state, the guest then finds an action or goes home, since lingering needs a
    // positiveness of 1.
    if (StrollsPastBedtime(*this)) task_().Clear();
    if (!task_().Empty() || track_ || type_ == TYPE_VEHICLE) return;
    if (type_ == TYPE_PLANE) return ActionPlane();
    if (Character().type_ != data::Character::TYPE_CUSTOMER) return;

    // Comes before the choice by state, so that a resting or sleeping lodger is reached too.
    if (IsCustomer(*this) && HasUsedUpNights(*this)) return BeginLastMorning(*this);
    if (customerType_ == CustomerTypes::Passer) return ReturnExit();
    customerType_ == CustomerTypes::Guest ? ControlGuest(*this) : ControlPassenger(*this);
}

}  // namespace tarnwick::game
