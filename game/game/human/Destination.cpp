// What a customer does next. Duties come first, in the order of a journey: passport, suitcase, security
// check, gate. A customer who has none does what interests it (Leisure.cpp).
#include "game/Announcements.h"
#include "game/Macro.h"
#include "game/data/flights/CityData.h"
#include "game/data/story/QuestData.h"
#include "game/game/human/Walkers.h"
#include "game/map/building/terminal/BeltConveyor.h"

namespace tarnwick::game {

using namespace walkers;

namespace {

bool Leave(Human& customer) {
    customer.ReturnExit();
    return true;
}

// The way to a counter that the customer has to reach, even across the apron if there is no other.
class Errand {
public:
    explicit Errand(Human& passenger) : passenger_(passenger) {}

    // Null if the airport has no such counter.
    Ref<map::Building> Choose(int32_t modelId) {
        const Facilities counters = passenger_.map_().GetFinishedList(modelId);
        const RouteMap::NearList near = passenger_.GetPassableBuildings(counters, RouteMap::kNoLimit);
        if (!near.empty()) return passenger_.ChoiceBuild(near);
        Widen();
        return passenger_.ChoiceBuild(ReachableOrAll(passenger_, counters));
    }

    void Widen() {
        usualWays_ = passenger_.routeGroup_;
        AllowApron(passenger_);
    }

    void GoTo(const Ref<map::Building>& counter) const {
        HumanTask& tasks = passenger_.task_();
        tasks.AddQueue(counter, 0, kAnyNode);
        if (usualWays_) tasks.AddRouteGroup(Listed(*usualWays_));
        tasks.AddStay(counter, kAnyGroup, kAnyNode, 0);
    }

    void GiveUp() const { passenger_.routeGroup_ = usualWays_.value_or(passenger_.routeGroup_); }

private:
    static Array<int32_t> Listed(RouteGroup ways) {
        constexpr int32_t kGroups = 8;
        std::vector<int32_t> list;
        for (int32_t group = 0; group < kGroups; group++)
            if (ways.Contains(group)) list.push_back(group);
        return Array<int32_t>::Of(list);
    }

    Human& passenger_;
    std::optional<RouteGroup> usualWays_;
};

// ---- Whose visit is over

bool HasOverstayed(const Human& customer) {
    constexpr int32_t kCheckOutHour = 10;
    return customer.customerType_ == CustomerTypes::Stay && !HasFlightToCatch(customer) &&
           HotelTime::Time() >= GameCalender(customer.wakeupTime_).At(kCheckOutHour);
}

// A passenger is sent to the check-in counter when it comes in or wakes up. This catches the others: those
// who were already awake, and those who lost their place because the counter was moved. These may have a
// ticket, but still hold the suitcase for which all bags of the flight would wait.
bool HasYetToCheckIn(const Human& customer) {
    const bool isDone = customer.Check(Human::FLAG_CHECK_IN) && !Human::IsSuitCase(customer.baggage_);
    if (!HasFlightToCatch(customer) || isDone) return false;
    return customer.customerType_ == CustomerTypes::Departure ||
           (customer.customerType_ == CustomerTypes::Stay && HotelTime::Time() >= customer.wakeupTime_);
}

bool ChecksIn(Human& customer) {
    const Ref<map::Building> counter = HasYetToCheckIn(customer) ? ChooseCheckInCounter(customer) : nullptr;
    if (counter) GoToCheckIn(customer, counter);
    return bool{counter};
}

bool IsTourCalledOff(const Human& customer) {
    return InvitedTour(customer) && customer.inviteQuestId_ != S::ChallengeQuest();
}

bool GiveUpFlight(Human& passenger, int32_t flags) {
    passenger.flag_ &= ~flags;
    passenger.plan_ = nullptr;
    return Leave(passenger);
}

// ---- Arriving

// The player has built a first immigration counter. One transit passenger ends his journey here instead, so
// that it is used soon.
bool BecomesFirstImmigrant(const Human& passenger) {
    if (passenger.customerType_ != CustomerTypes::Transit || S::FirstImmigration() != 0) return false;
    const data::CityData* home = data::CityData::Find(passenger.Character().city_);
    const bool isBoarding = passenger.plan_ && passenger.plan_->state_ == TimeTable::States::Boarding;
    return home && !home->Check(data::CityData::FLAG_NATIONAL) && !isBoarding && !passenger.IsInvited() &&
           AppData::GetInstance().GetImmigrationCounters() > 0;
}

void Immigrate(Human& passenger) {
    passenger.customerType_ = CustomerTypes::Immigrator;
    passenger.flag_ |= Human::FLAG_NEED_IMMIGRATION;
    passenger.SetReturnTime(passenger.plan_);
    S::SetFirstImmigration(1);
}

bool GoesToPassportControl(Human& passenger) {
    if (!passenger.Check(Human::FLAG_NEED_IMMIGRATION | Human::FLAG_NEED_EMIGRATION)) return false;
    Errand errand(passenger);
    const Ref<map::Building> counter = errand.Choose(ChipModel::ID_IMMIGRATION);
    if (counter) errand.GoTo(counter);
    return bool{counter};
}

Ref<map::Building> BeltWithBagOf(const Human& owner) {
    using map::building::BeltConveyor;
    const auto isOwn = [&](const BeltConveyor::Baggage& bag) { return bag.owner_.Get() == &owner; };
    Ref<map::Building> last;
    for (const Ref<map::Building>& belt : owner.map_().GetModelList(ChipModel::ID_BELT_CONVEYOR))
        if (std::ranges::any_of(belt->GetExtension<BeltConveyor>()->baggageList_, isOwn)) last = belt;
    return last;
}

// Sends the passenger to the belt if his suitcase is there, else to the arrivals counter. False after the
// belt, because what he does next is planned at once.
bool GoesForSuitcase(Human& passenger) {
    if (passenger.customerType_ != CustomerTypes::Immigrator || Human::IsSuitCase(passenger.baggage_))
        return false;
    Errand errand(passenger);
    if (const Ref<map::Building> belt = BeltWithBagOf(passenger)) {
        if (passenger.GetPassableBuildings(std::array{belt}, RouteMap::kNoLimit).empty()) errand.Widen();
        errand.GoTo(belt);
        return false;
    }
    const Ref<map::Building> counter = errand.Choose(ChipModel::ID_ARRIVAL_COUNTER);
    counter ? errand.GoTo(counter) : errand.GiveUp();
    return bool{counter};
}

// ---- Departing

// The more hours are left until the flight, the more often the passenger puts off the security check.
bool IsReadyForSecurity(const Human& passenger) {
    if (!passenger.Check(Human::FLAG_NEED_SECURTYCHECK)) return false;
    if (!passenger.plan_) return true;
    const int64_t hours = (passenger.plan_->GetBoardingTime() - HotelTime::Time()) / GameCalender::TIME_HOUR;
    return VfUtil::Random(100) < (hours < 1 ? 100 : std::max<int64_t>(115 - 15 * hours, 1));
}

bool GoToSecurity(Human& passenger) {
    const Facilities checks = passenger.map_().GetFinishedList(ChipModel::ID_SECURITY_CHECK);
    if (checks.empty()) {
        Screens().AskForSecurityCheck();
        return GiveUpFlight(passenger, 0);
    }
    Errand(passenger).GoTo(QuickestOf(ReachableOrAll(passenger, checks), nullptr));
    return true;
}

bool IsDueAtGate(const Human& passenger) {
    return passenger.plan_ && !passenger.Check(Human::FLAG_NEED_SECURTYCHECK) &&
           (passenger.CheckBoardingGateTime() || passenger.Check(Human::FLAG_BOARDING_ANNOUNCE));
}

bool GoesAboutJourney(Human& customer) {
    if (HasOverstayed(customer) || HasMissedFlight(customer)) return Leave(customer);
    if (ChecksIn(customer)) return true;
    if (BecomesFirstImmigrant(customer)) Immigrate(customer);
    if (GoesToPassportControl(customer) || GoesForSuitcase(customer)) return true;

    const Ref<TimeTable> flight = customer.plan_;
    if (flight && flight->state_ == TimeTable::States::Canceled)
        return GiveUpFlight(customer, Human::FLAG_BOARDING_ANNOUNCE);
    if (IsCustomer(customer) && IsTourCalledOff(customer)) return Leave(customer);
    if (IsReadyForSecurity(customer)) return GoToSecurity(customer);
    if (IsDueAtGate(customer) && customer.GotoBoardingGate()) return true;
    if (!flight || !flight->IsOver()) return false;

    std::erase(flight->passengerList_, flight->TicketOf(customer));
    return GiveUpFlight(customer, Human::FLAG_NEED_SECURTYCHECK | Human::FLAG_BOARDING_ANNOUNCE);
}

// ---- On a bench

bool SitsOnBench(const Human& customer) {
    const Ref<map::Building> seat = FacilityOf(customer.GetBuilding());
    return seat && IsBench(seat->Model());
}

bool FindsNapRoom(Human& customer) {
    return customer.CheckNeedNapRoom() && customer.GotoNapRoom();
}

// Returns true if the customer has got up instead.
bool NodsOff(Human& customer) {
    if (customer.customerType_ == CustomerTypes::Guest) return Leave(customer);
    customer.bedTime_ =
        std::min(customer.bedTime_, GameCalender(customer.bedTime_).At(HotelTime::NIGHT_HOUR()));
    if (FindsNapRoom(customer)) return true;
    customer.ChangeState(Human::STATE_SLEEP);
    return false;
}

}  // namespace

bool Human::Action() {
    if (type_ == TYPE_PLANE) {
        ActionPlane();
        return true;
    }

    if (!routeGroup_.Contains(static_cast<int32_t>(ChipModel::RouteGroups::Human))) {
        const map::MapChip* chip = ChipUnder(*this);
        if (chip && chip->Check(ChipModel::FLAG_INDOOR)) routeGroup_ = kFootways;
    }
    if (plan_ && plan_->type_ == TimeTable::Types::Arrival) TakeConnectingFlight(*this);
    stayPayFacility_ = nullptr;
    if (CheckDisbandGroup()) return GatherGroupAction();
    if (GoesAboutJourney(*this)) return true;

    const bool isLodger = lodgingDaysMax_ != 0;
    if (isLodger && CheckSleepTime()) return false;
    return PursueInterests(*this, isLodger && !IsSettled(*this) && visit_ ? &visit_->Model() : nullptr);
}

bool Human::DoAction() {
    if (CheckDisbandGroup()) return GatherGroupAction();
    if (HasMissedFlight(*this)) return Leave(*this);
    if (CheckSleepTime()) {
        if (customerType_ == CustomerTypes::Guest) return Leave(*this);
        if (!CheckZzz() && FindsNapRoom(*this)) return true;
        if (SitsOnBench(*this)) {
            if (state_ != STATE_SLEEP) ChangeState(STATE_SLEEP);
            return false;
        }
    }

    const bool wasAsleep = state_ == STATE_SLEEP;
    if (Action()) {
        freeCount_ = 0;
        if (wasAsleep) ChangeState(STATE_NORMAL);
        return true;
    }
    if (wasAsleep) return false;
    freeCount_ = targetBuild_ && IsPlaceToRest(FacilityOf(*targetBuild_).Model()) ? freeCount_ + 1 : 0;
    return freeCount_ >= 2 && SitsOnBench(*this) && NodsOff(*this);
}

}  // namespace tarnwick::game
