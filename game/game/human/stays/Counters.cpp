// A passenger's way to the aircraft, and from it to the bag.
#include "base/teskel/math/VeltoMath.h"
#include "game/Announcements.h"
#include "game/data/Rules.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/flights/TimeTable.h"
#include "game/game/human/Airside.h"
#include "game/game/human/stays/Stay.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/map/building/terminal/ArrivalCounter.h"
#include "game/map/building/terminal/BeltConveyor.h"
#include "game/map/building/terminal/CheckInCounter.h"
#include "game/map/building/terminal/SecurityCheck.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::game::stays {

using namespace map::building;
using data::Character;
using data::EventData;
using data::FacilitiesOf;
using data::QuestData;
using ui::AppData;
using Baggages = Human::Baggages;

namespace {

// ---- The ticket

void SellTicket(Human& passenger, const TimeTable& flight) {
    const auto ticket = flight.TicketOf(passenger);
    // Without a ticket of their own, passengers pay the economy price and no fare is noted.
    const auto seatClass = ticket ? ticket->seatClass_ : TimeTable::SeatClass::Economy;
    const int32_t price = flight.GetTicketPrice(seatClass);
    if (ticket) ticket->fare_ = price;
    passenger.AddMoney(price, false, false, AppData::REPORT_TICKET);

    const Character& chara = passenger.Character();
    AppData::TryExecEvent(chara, EventData::ID_FIRST_PASSANGER, chara.name_ + u"\t" + flight.city_->name_);
    if (seatClass != TimeTable::SeatClass::First) return;
    const Point at(passenger.GetFukidashiPosition());
    map::effect::MyEffect::AddFirstClass(at.X, at.Y, at.H + 20);
    AppData::TryExecEvent(EventData::ID_FIRST_FIRSTCLASS, passenger.GetName());
}

// False if the passenger can't fly.
bool IssueTicket(Human& passenger) {
    const Ref<TimeTable> flight = passenger.plan_;
    if (!flight || flight->IsOver()) return false;
    // Flights of other airlines skip both the security question and the sale; their passengers are
    // just marked as checked in.
    if (flight->airlineCompany_ == &data::AirlineData::My()) {
        if (passenger.Check(Human::FLAG_NEED_SECURTYCHECK) &&
            FacilitiesOf(ChipModel::ID_SECURITY_CHECK).empty()) {
            // Stands before SellTicket, so a passenger turned away for want of a security check
            // hasn't paid. The caller then sends them out.
            passenger.flag_ &= ~Human::FLAG_NEED_SECURTYCHECK;
            Screens().AskForSecurityCheck();
            return false;
        }
        SellTicket(passenger, *flight);
    }
    // CheckIn tests this flag before it calls here, so a passenger who comes to a counter again
    // isn't charged twice.
    passenger.flag_ |= Human::FLAG_CHECK_IN;
    const QuestData* tour = walkers::InvitedTour(passenger);
    if (tour && tour->Tour().progress_ == data::TourData::ProgressStates::None) passenger.DoEnter();
    return true;
}

// ---- The security check

Outcome LoadTray(Stay& s) {
    constexpr int32_t kTray = 3, kOfficer = 4;
    s.Wait(3);
    s.Set(kOfficer, 12);
    s.Wait(5);
    s.Reveal(kTray, 6);
    s.Act(8, Body::HAND_L, 0);
    s.Set(kOfficer, 11);
    s.Set(kTray, 7);
    s.Act(8, Body::HAND_L, 1);
    s.Set(kTray, 8);
    s.Act(8, Body::HAND_L, 1);
    s.Set(kTray, 9);
    s.Act(8, Body::HAND_L, 0);
    s.Set(kTray, 10);
    s.Wait(8);
    s.Set(kOfficer, 13);
    // The officer's return to rest is started on its own, as the passenger moves on without
    // waiting for it.
    s.Start(kOfficer, {Cue::Wait(20), Cue::Reset()});
    s.Conceal(kTray);
    // The tray drawn as a part of the facility has just been concealed; from here the check keeps
    // one for this passenger, which EmptyTray looks up again.
    if (s.Now()) s.Its<SecurityCheck>().AddTray(RefTo(&s.agent));
    return s.MoveOn(1);
}

Outcome EmptyTray(Stay& s) {
    constexpr int32_t kOfficer = 5;
    SecurityCheck& check = s.Its<SecurityCheck>();
    s.Wait(8);
    s.Act(8, Body::HAND_L, 1);
    // The tray may be missing, hence the test. It is emptied here but stays in the check's keeping
    // until the end of the script.
    if (auto* tray = check.GetTray(s.agent); s.Now() && tray) tray->load_ = false;
    s.Wait(8);
    s.Set(kOfficer, 16);
    s.Start(kOfficer, {Cue::Wait(8), Cue::Reset()});
    // The need for a check is lifted only at the very end, so a passenger whose stay breaks off
    // earlier still has to pass.
    if (s.IsThrough()) {
        check.RemoveTray(s.agent);
        s.agent.flag_ &= ~Human::FLAG_NEED_SECURTYCHECK;
    }
    return s.Done();
}

// ---- The gate

Ref<Human> WaitingBus(const Human& passenger) {
    const Ref<Human> bus = airside::BusOf(passenger);
    // A bus counts only while idling for riders is its first task. Otherwise Board uses the
    // aircraft, or waits.
    return bus && bus->task_().FirstId() == HumanTask::ID_RIDE_IDLE ? bus : nullptr;
}

// Which last words the passenger says, if any. Those of the first passenger are said only once.
std::optional<int32_t> ClaimFarewell(const Human& passenger) {
    // Later cases overrule earlier ones: a star guest's farewell beats that of an invited guest,
    // which beats that of the first exit.
    std::optional<int32_t> occasion;
    EventData* firstExit = EventData::Find(EventData::ID_FIRST_EXIT);
    const auto& firstCustomers = Character::initCustomers_;
    if (firstExit && !firstExit->executed_ && firstCustomers.size() > 1 &&
        firstCustomers[1] == passenger.GetCharacter()) {
        // Spent even if a later case overrules it, so this function must be called just once the
        // passenger is certain to leave.
        firstExit->executed_ = true;
        occasion = EventData::ID_FIRST_EXIT;
    }
    if (passenger.IsInvited() && QuestData::Get(passenger.inviteQuestId_).type_ == QuestData::Types::Invite)
        occasion = tasks::kFarewellOfInvited;
    if (passenger.Character().IsStarGuest()) occasion = tasks::kFarewellOfStar;
    return occasion;
}

Point ToTheLeft(int32_t dir, int32_t steps) {
    // Adding 3 modulo the four directions is one turn back: 1 becomes 0, and 0 becomes 3.
    return Dir::GetIsometricOffset((dir + 3) % Dir::END) * steps;
}

void StepAsideAndWave(Human& passenger, int32_t outward, int32_t occasion) {
    HumanTask& next = passenger.task_();
    // Both points are fixed now, since the tasks run later, when Position has changed. Ending at
    // `here` lets the route that Board adds next start from the same place as without a farewell.
    const PointF here = passenger.Position, aside = here + ToTheLeft(outward, 6);
    airside::MoveTo(passenger, aside);
    next.AddDir(walkers::Opposite(outward));
    next.AddByeEvent(occasion);
    next.AddFlagOn(Human::FLAG_SKIP_OK);
    airside::MoveTo(passenger, here);
}

void CrossApron(Human& passenger, const map::Building& gate, const Human& aircraft) {
    HumanTask& next = passenger.task_();
    // The first cell beyond the gate, one step from its corner in the direction it faces. The
    // passenger is sent there before being kept to the apron's routes.
    const map::Location outside = gate.RightBottom() + Dir::GetCellOffset(gate.GetRotation());
    next.AddRoute(gate.Map().GetMapchip(outside.Xi, outside.Yi).GetCenter(), false, false);
    airside::KeepTo(passenger, ChipModel::RouteGroups::Apron);
    next.AddFlagOn(Human::FLAG_SKIP_OK);
    walkers::WalkTo(passenger, Point(aircraft.Position));
    next.AddRideOnAirplane(aircraft.Id());
}

// ---- The belt

BeltConveyor::Baggage* BagOf(const Human& owner, BeltConveyor& belt) {
    const auto bag =
        std::ranges::find_if(belt.baggageList_, [&](const auto& it) { return it.owner_.Get() == &owner; });
    return bag == belt.baggageList_.end() ? nullptr : &*bag;
}

// A bag is expected on every belt until it is unloaded. If it has come out on another belt, it is moved to
// the owner's.
void FetchFromOtherBelts(const Human& owner, BeltConveyor& belt) {
    bool isFound = false;
    for (const Ref<map::Building>& facility : FacilitiesOf(ChipModel::ID_BELT_CONVEYOR)) {
        auto& bags = facility->GetExtension<BeltConveyor>()->baggageList_;
        const auto bag = std::ranges::find_if(
            bags, [&](const auto& it) { return it.owner_.Get() == &owner && !it.unloadLock_; });
        // Lists are compared by address to leave out the owner's own belt, whose entry must
        // survive.
        if (&bags == &belt.baggageList_ || bag == bags.end()) continue;
        bags.erase(bag);
        isFound = true;
    }
    if (!isFound) return;
    // Nothing is copied over: the owner's waiting entry on this belt is unlocked in place of the
    // erased one. That entry must exist, which TakeBagFromBelt checks before calling.
    BagOf(owner, belt)->unloadLock_ = false;
    // Also clears out bags still locked whose owner is gone, as nobody would come to take them.
    std::erase_if(belt.baggageList_,
                  [](const auto& it) { return it.unloadLock_ && (!it.owner_ || it.owner_->IsDisposed()); });
}

// The owner takes the bag when it passes in front of him.
void GrabIfInReach(const Human& owner, const BeltConveyor& belt, BeltConveyor::Baggage& bag) {
    constexpr float kReach = 20, kPull = 5;
    const Point next = belt.GetBaggagePosition(bag.frame_ + 1);
    // A bag already picked is left alone, and so is one without a place on the belt now or in the
    // next frame.
    if (bag.pick_ || bag.pos_.IsEmpty() || next.IsEmpty()) return;
    const PointF ahead = Dir::GetIsometricOffset(owner.dir_).Normalize();
    // Tests whether the owner's reach of 20 crosses the bag's path to its next position, so a bag
    // can't slip by between two frames.
    if (!velto::teskel::math::VeltoMath::CheckHitLine(owner.Position, owner.Position + ahead * kReach,
                                                      bag.pos_, next))
        return;
    bag.pick_ = true;
    // Pulled 5 towards the owner and lifted by 3.
    bag.pos_ = bag.pos_ - Point(ahead * kPull) + Point(0, 0, 3);
}

}  // namespace

Outcome CheckIn(Stay& s) {
    Human& passenger = s.agent;
    s.Wait(10);
    // Runs before the clerk's gestures, so a refused passenger drops the flight and heads for the
    // exit at once.
    if (s.Now() && !passenger.Check(Human::FLAG_CHECK_IN) && !IssueTicket(passenger)) {
        passenger.plan_ = nullptr;
        passenger.flag_ |= Human::FLAG_EXIT;
        return Outcome::BrokenOff;
    }
    s.Act(5, Body::HAND_U, 2);
    s.Set(kClerk, 2);
    s.Act(4, Body::HAND_U, 2);
    s.Show(4, kClerk, 3);
    s.Alternate(3, 4, kClerk, 2, 3);
    s.Show(4, kClerk, 1);
    s.Set(kClerk, 4);
    s.Act(10, Body::HAND_U, 0);
    s.Set(kClerk, 1);
    s.Wait(10);
    // Only suitcases are handed in; other bags stay with the passenger. The kind is copied to the
    // counter before baggage_ is cleared.
    if (s.Now() && Human::IsSuitCase(passenger.baggage_)) {
        s.Its<CheckInCounter>().baggageList_.push_back(
            {RefTo(&passenger), static_cast<int32_t>(passenger.baggage_)});
        passenger.baggage_ = Baggages::None;
    }
    return s.Done();
}

Outcome PassSecurity(Stay& s) {
    s.HideBag();
    s.Pose(Body::STAND_L);
    // Group 0 is the loading end and group 1 the collecting end, reached by MoveOn(1) in LoadTray.
    // In other groups the passenger just stands and the stay goes on.
    return s.group == 0 ? LoadTray(s) : s.group == 1 ? EmptyTray(s) : Outcome::GoesOn;
}

Outcome ShowPassport(Stay& s) {
    s.HideBag();
    s.Pose(Body::STAND_U);
    s.Wait(8);
    s.Set(kClerk, 3);
    s.Act(8, Body::HAND_U, 2);
    s.Show(8, kClerk, 4);
    s.Alternate(3, 8, kClerk, 5, 6);
    s.Alternate(1, 8, kClerk, 5, 7);
    if (s.Now())
        s.facility->SetFukidashi(Point(s.facility->GetRotation() == Dir::RIGHT ? 25 : -25, 0),
                                 ui::Fukidashi::OK, 20, 0);
    s.Set(kClerk, 3);
    s.Act(10, Body::HAND_U, 2);
    s.Reset(kClerk);
    s.Wait(8);
    // Clears both needs, so the same script serves departures and arrivals.
    if (s.IsThrough()) s.agent.flag_ &= ~(Human::FLAG_NEED_IMMIGRATION | Human::FLAG_NEED_EMIGRATION);
    return s.DoneAndTidied();
}

Outcome Board(Stay& s) {
    Human& passenger = s.agent;
    if (!passenger.plan_ || passenger.plan_->IsOver()) return Outcome::Done;
    // Before boarding starts the passenger keeps waiting, whereas a missing or finished flight
    // ends the stay just above.
    if (passenger.plan_->state_ != TimeTable::States::Boarding) return Outcome::GoesOn;
    const Ref<Human> aircraft = AppData::GetInstance().GetAirplaneObject(passenger.plan_),
                     bus = WaitingBus(passenger);
    // With neither an aircraft nor a waiting bus there is nowhere to go yet, so the stay goes on
    // and asks again.
    if (!aircraft && !bus) return Outcome::GoesOn;

    // Claimed after the tests above, because claiming uses up the first passenger's words. The
    // farewell is queued first and so comes before the way to the bus or aircraft.
    if (const auto occasion = ClaimFarewell(passenger))
        StepAsideAndWave(passenger, s.facility->GetRotation(), *occasion);
    // A waiting bus is preferred even if the aircraft is there too.
    if (bus) {
        passenger.task_().AddRoute(Point(bus->Position) + ToTheLeft(bus->dir_, 5), false, false);
        passenger.task_().AddRideOnBus();
    } else {
        CrossApron(passenger, *s.facility, *aircraft);
    }
    // The stay ends here and the tasks queued above take over.
    return Outcome::BrokenOff;
}

Outcome AskForBag(Stay& s) {
    auto& onCounter = s.Its<ArrivalCounter>().baggageList_;
    s.Wait(10);
    s.Act(8, Body::HAND_U, 2);
    s.Wait(5);
    s.Alternate(5, 4, kClerk, 2, 3);
    s.Show(4, kClerk, 2);
    // The suitcase appears on the counter in the same moment as its entries leave the belts, so it
    // can't turn up in both places.
    if (s.Now()) {
        onCounter.push_back(
            {static_cast<int32_t>(s.agent.ownPlanePassenger_ ? Baggages::SuitCase2 : Baggages::SuitCase)});
        for (const Ref<map::Building>& belt : FacilitiesOf(ChipModel::ID_BELT_CONVEYOR))
            belt->GetExtension<BeltConveyor>()->RemoveBaggage(s.agent);
    }
    s.Show(4, kClerk, 3);
    s.Set(kClerk, 1);
    s.Wait(10);
    s.Act(8, Body::HAND_U, 0);
    if (s.Now()) {
        onCounter.clear();
        s.agent.baggage_ = Baggages::SuitCase;
    }
    return s.Done();
}

Outcome TakeBagFromBelt(Stay& s) {
    BeltConveyor& belt = s.Its<BeltConveyor>();
    s.PoseAsItFaces(Body::STAND_L);
    if (s.Now()) {
        // Without an entry on this belt there is nothing to wait for, so the owner gets a suitcase
        // straight away.
        if (!BagOf(s.agent, belt)) {
            s.agent.baggage_ = Baggages::SuitCase;
            return Outcome::BrokenOff;
        }
        // Looks at the other belts once in 100 counts, at 80, 180 and so on, and just while the
        // bag is still locked here.
        if (BagOf(s.agent, belt)->unloadLock_ && s.task.Count % 100 == 80) FetchFromOtherBelts(s.agent, belt);
        // Looked up afresh, because FetchFromOtherBelts may have erased entries of this list.
        BeltConveyor::Baggage& bag = *BagOf(s.agent, belt);
        GrabIfInReach(s.agent, belt, bag);
        // Holds the script here until the bag passes within reach.
        if (!bag.pick_) return s.Hold();
    }
    if (s.For(9)) s.PoseAsItFaces(Body::HAND_L);
    if (s.Now()) {
        // The bag stays on the belt while the hand reaches for it and goes over to the owner after
        // those nine frames.
        belt.RemoveBaggage(s.agent);
        s.agent.baggage_ = Baggages::SuitCase;
    }
    s.Wait(5);
    return s.Done();
}

}  // namespace tarnwick::game::stays
