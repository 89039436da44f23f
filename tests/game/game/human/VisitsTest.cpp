// Whole visits, from the pavement to the way out.
#include <gmock/gmock.h>

#include "framework/map/data/ChipObject.h"
#include "game/component/PopupMessage.h"
#include "game/data/story/GameEventData.h"
#include "game/game/reports/DayReport.h"
#include "game/ui/appdata/Lottery.h"
#include "host/Seed.h"
#include "tests/game/game/human/WalkersFixture.h"

namespace tarnwick::game::walkers {
namespace {

using testing::ElementsAre;
using M = ChipModel;

class Visits : public WalkersFixture {
protected:
    // The models at which it stays, in their order, until it is at the last or gone.
    static std::vector<int32_t> StaysOf(const Ref<Human>& agent, int32_t last = -1) {
        // The check runs after each step, so a stay that lasts many steps would be seen many
        // times. The short circuit leaves seen at the last stay task, and the exchange lets a task
        // count once: a second stay at the same model is a new task and is listed again. The model
        // is recorded before the end is tested, so the last one is in the list too.
        std::vector<int32_t> models;
        Ref<velto::teskel::task::Task> seen;
        StepUntil(
            [&] {
                const auto task = agent->task_().First();
                if (task && task->Id == HumanTask::ID_STAY && std::exchange(seen, task) != task)
                    models.push_back(agent->targetBuild_->ModelId());
                return agent->IsDisposed() || IsIn(*agent, last);
            },
            14 * kHour);
        return models;
    }

    // A thief is a customer without a flight whose booking is marked before he appears. He is
    // handed over once strolling is his current task, so a test can start from there or clear it.
    static Ref<Human> Thief() {
        const Ref<Reserver> booking = Booking({kStranger}, nullptr);
        booking->thief_ = true;
        const Ref<Human> thief = app().AppearCustomer(booking, true);
        EXPECT_TRUE(StepUntil([&] { return thief->task_().FirstId() == HumanTask::ID_STROLL; }));
        return thief;
    }
    // The guard starts at his box, whose first object is hidden as if he had just left it. The
    // goal is the thief's position at the moment of the call, so whoever is to be caught has to
    // stay where he is. The walk is queued before the arrest, and he joins the world when both are
    // in place.
    static Ref<Human> Guard(const map::Building& box, const Human& thief) {
        const auto guard = New<Human>(RefTo(&airport()), Human::TYPE_WORKER, data::Character::ID_GUARDMAN);
        guard->Position = box.GetCenter();
        box.Objects().at(0)->Show = false;
        WalkTo(*guard, Point(thief.Position));
        guard->task_().AddArrest();
        return app().world_->Add(guard);
    }
};

TEST_F(Visits, APasserByWalksOnAndAGuestComesInBuysAndGoes) {
    const Ref<Human> passer = app().AppearCustomer(nullptr);
    // The condition never comes true, so this runs the whole eight hours, 1440 steps, in which the
    // passer-by also has to disappear.
    EXPECT_FALSE(StepUntil([&] { return passer->entered_; }));
    EXPECT_TRUE(passer->IsDisposed());

    // The passer-by used up the day from eight to sixteen o'clock; the guest gets a fresh morning.
    SetTime(1, 7, 8);
    Place(M::ID_VENDOR, 30, 35);
    const int64_t money = S::Money();
    const Ref<Human> guest = app().AppearCustomer(Booking({kBaker}, nullptr), false);
    ASSERT_TRUE(StepUntil([&] { return guest->passedGate_; }));
    EXPECT_EQ(app().GetGuests(), 1);
    EXPECT_EQ(app().dayReport_()->guests_, 1);
    // The gate has to be passed first, since the counts above depend on it. With both marks
    // cleared and the vendor as the one wish left, the list of stays must hold exactly that single
    // visit.
    guest->flag_ &= ~Human::FLAG_FIRST_RESIDENT;
    guest->longVisitGuest_ = false;
    Want(*guest, {{M::ID_VENDOR, 1000}});
    EXPECT_THAT(StaysOf(guest), ElementsAre(M::ID_VENDOR));
    EXPECT_TRUE(guest->IsDisposed());
    EXPECT_GT(S::Money(), money);
}

// The player is told to look for it.
TEST_F(Visits, OnlyTheThiefHasAGreenRucksack) {
    constexpr int32_t kGreen = 2;
    const Ref<Reserver> disguised = app().AddReserver(kStranger, HotelTime::Time(), true, -1);
    disguised->thief_ = true;
    EXPECT_EQ(app().AppearCustomer(disguised, true)->backpack_, kGreen);
    // The same character again, so nothing but thief_ can make the difference. Another colour or
    // no rucksack would both do here.
    EXPECT_NE(app().AppearCustomer(Booking({kStranger}, nullptr), true)->backpack_, kGreen);
    EXPECT_EQ(app().AppearGuest(nullptr)->backpack_, -1);
}

TEST_F(Visits, APassengerChecksInPassesSecurityAndWaitsAtItsGate) {
    Place(M::ID_CHECKIN_COUNTER, 27, 38);
    Place(M::ID_SECURITY_CHECK, 34, 35);
    const Ref<TimeTable> flight = Departure(8, true);
    Human::UpdateGate(flight);
    const Ref<Human> passenger = app().AppearCustomer(Booking({kBaker}, flight), false);
    Want(*passenger, {});
    // The security check is listed twice because the passenger has two separate stay tasks there,
    // one after the other. At the gate the list ends, for he would sit there until something
    // happens to the flight.
    EXPECT_THAT(
        StaysOf(passenger, M::ID_BOARDING_GATE),
        ElementsAre(M::ID_CHECKIN_COUNTER, M::ID_SECURITY_CHECK, M::ID_SECURITY_CHECK, M::ID_BOARDING_GATE));
    EXPECT_GE(S::Gametime(), flight->GetBoardingGatherTime());

    // The fixture changes no flight by itself, so without this the passenger would have no reason
    // to leave the gate.
    flight->ChangeState(TimeTable::States::Canceled);
    EXPECT_TRUE(StepUntilGone(passenger));
}

// Otherwise the flight waits in vain for the bag of the other one, and leaves without all bags.
TEST_F(Visits, APassengerTakesNoTicketOfSomeoneInTransit) {
    // The list ends up with three tickets for the same character: one in transit at 0, a plain one
    // at 1, and at 2 the one that Booking adds. The one in transit stands first, so a search by
    // character alone would stop there; the right one skips it and takes number 1.
    const Ref<TimeTable> flight = Departure(8);
    for (const bool isInTransit : {true, false}) {
        const auto ticket = New<TimeTable::Passenger>(data::Character::Get(kBaker));
        ticket->isTransit_ = isInTransit;
        flight->passengerList_.push_back(ticket);
    }
    const Ref<Human> passenger = app().AppearCustomer(Booking({kBaker}, flight), false);
    EXPECT_FALSE(flight->passengerList_.at(0)->human_);
    EXPECT_EQ(flight->passengerList_.at(1)->human_, passenger);
}

TEST_F(Visits, APassengerComesThoughHisWayIsGoneAndOthersAreJustSettingOut) {
    const Ref<Reserver> booking = Booking({kBaker}, Departure(8));
    // All three points of the way are put on the cell 1, 1, so the booking holds no usable route
    // from earlier.
    booking->enter_ = booking->exit_ = booking->gate_ = {1, 1};
    // Step would count these waits down, but none is made before the customer appears, so no route
    // on foot is free at that moment.
    for (const Ref<map::EntryPointInfo>& route : airport().entryPoints_[map::GameMap::kOnFoot])
        route->appearWait_ = 20;
    EXPECT_TRUE(app().AppearCustomer(booking, false));
}

// The second member becomes another character than the leader. The flight is fourteen hours off
// and the party has checked in, so the toilet is the one thing that can part them.
TEST_F(Visits, APartyPartsAtTheToiletAndLeavesTogether) {
    Place(M::ID_TOILET, 35, 34);
    const Ref<TimeTable> flight = Departure(14);
    const Ref<Human> party = Passenger(kDayTrippers, flight);
    party->groupChara_[1].chara_ = &data::Character::Get(kFisherman);
    Want(*party, {{M::ID_TOILET, 1000}});

    ASSERT_TRUE(StepUntil([&] { return party->CheckDisbandGroup(); }));
    const Ref<Human> member = party->GetDisbandGroupHuman();
    // The two halves must head for different targets, or they would crowd at the same place.
    EXPECT_NE(member->targetNodeGroup_, party->targetNodeGroup_);
    EXPECT_TRUE(StepUntil([&] { return IsIn(*member, M::ID_TOILET); }));
    // The member disappears by joining the party again, not by going home: that is why the party
    // counts two afterwards.
    EXPECT_TRUE(StepUntilGone(member));
    EXPECT_EQ(party->groupChara_.size(), 2u);

    flight->ChangeState(TimeTable::States::Canceled);
    EXPECT_TRUE(StepUntilGone(party));
}

// Either half may be the one that vanishes. The other has no flight and must find its own way out
// within sixteen hours, 2880 steps; the trailing value tells which case failed.
TEST_F(Visits, HalfAPartyDoesNotWaitForAHalfThatHasGone) {
    for (const bool leaderGoes : {false, true}) {
        const Ref<Human> party = Enter(kDayTrippers, CustomerTypes::Guest);
        const Ref<Human> member = party->DisbandGroup(false);
        (leaderGoes ? party : member)->Dispose();
        EXPECT_TRUE(StepUntil([] { return Agents() == 0; }, 16 * kHour)) << leaderGoes;
    }
}

TEST_F(Visits, OneSleepsInTheNapRoomAndOneOnTheBenchAndBothCheckInNextMorning) {
    Place(M::ID_CHECKIN_COUNTER, 27, 38);
    Place(M::ID_NAP_ROOM, 35, 35);
    Place(M::ID_BENCH, 31, 34);
    SetTime(1, 6, 17);
    // Twenty hours from 17 o'clock is 13 o'clock on the next day, late enough for both to sleep
    // and still check in.
    const Ref<TimeTable> flight = Departure(20);
    std::vector<Ref<Human>> lodgers;
    for (const int32_t charaId : {kBaker, kFisherman}) {
        const Ref<Reserver> booking = Booking({charaId}, flight);
        booking->stay_ = true;
        Want(*lodgers.emplace_back(app().AppearCustomer(booking, true)), {});
    }

    // This ends at three in the night, when both must be asleep.
    Step(10 * kHour);
    EXPECT_TRUE(lodgers[0]->CheckZzz() && lodgers[1]->CheckZzz());
    // The sum of the two answers is 1 if exactly one of them is there. Who gets the nap room and
    // who the bench is left open.
    EXPECT_EQ(IsIn(*lodgers[0], M::ID_NAP_ROOM) + IsIn(*lodgers[1], M::ID_NAP_ROOM), 1);
    EXPECT_EQ(IsIn(*lodgers[0], M::ID_BENCH) + IsIn(*lodgers[1], M::ID_BENCH), 1);

    // The clock jumps over the rest of the night, and the test wakes them itself, as the fixture
    // runs none of the rules that would do it.
    SetTime(1, 7, 7, 30);
    for (const Ref<Human>& lodger : lodgers)
        lodger->WakeUp();
    EXPECT_TRUE(StepUntil(
        [&] { return lodgers[0]->Check(Human::FLAG_CHECK_IN) && lodgers[1]->Check(Human::FLAG_CHECK_IN); }));
    EXPECT_EQ(lodgers[0]->customerType_, CustomerTypes::Departure);
}

// Flights are booked in the morning. One guest sleeps until then; the other got up in the night and is awake.
TEST_F(Visits, AnOvernightGuestSleepsUntilThereIsAFlightForIt) {
    Place(M::ID_CHECKIN_COUNTER, 27, 38);
    SetTime(1, 6, 20);
    std::vector<Ref<Human>> lodgers;
    for (const int32_t charaId : {kBaker, kFisherman}) {
        Want(*lodgers.emplace_back(Enter(charaId, CustomerTypes::Stay)), {});
        lodgers.back()->ResetActionTime();
    }
    SetTime(1, 7, 6, 10);
    // Without a flight, waking must change nothing: the lodger stays in its sleeping state and is
    // not sent to the exit either.
    lodgers[0]->ChangeState(Human::STATE_SLEEP);
    lodgers[0]->WakeUp();
    EXPECT_EQ(lodgers[0]->state_, Human::STATE_SLEEP);
    EXPECT_FALSE(lodgers[0]->Check(Human::FLAG_EXIT));

    SetTime(1, 7, 8, 30);
    const Ref<TimeTable> flight = Departure(5);
    // Both get the same flight, but WakeUp is called for the sleeper alone. The other one is awake
    // and has to notice by itself that it can check in now.
    lodgers[0]->plan_ = lodgers[1]->plan_ = flight;
    lodgers[0]->WakeUp();
    EXPECT_TRUE(StepUntil(
        [&] { return lodgers[0]->Check(Human::FLAG_CHECK_IN) && lodgers[1]->Check(Human::FLAG_CHECK_IN); }));
}

// The counter at 27, 38 stays throughout and is the one to which he can turn. The second is built
// and demolished once per pass, so its site is free again for the next.
TEST_F(Visits, APassengerGoesToAnotherCounterWhenItsOwnIsTakenAwayAndPaysOnce) {
    Place(M::ID_CHECKIN_COUNTER, 27, 38);
    const Location site(35, 36);
    for (const bool hasTicket : {false, true}) {
        const Ref<map::Building> counter = Place(M::ID_CHECKIN_COUNTER, site.Xi, site.Yi);
        const Ref<Human> passenger = Enter(kBaker, CustomerTypes::Departure);
        passenger->plan_ = Departure(10);
        passenger->plan_->airlineCompany_ = &data::AirlineData::My();
        passenger->baggage_ = Human::Baggages::SuitCase;
        Want(*passenger, {});
        const int64_t before = S::Money();
        GoToCheckIn(*passenger, counter);
        Step(3);
        // In the first pass the counter goes after three steps, before he has checked in. In the
        // second he has his ticket but still carries the suitcase, so he must queue again for the
        // bag without paying a second time.
        if (hasTicket) StepUntil([&] { return passenger->Check(Human::FLAG_CHECK_IN); });
        // Makes sure that he has not chosen the other counter already, in which case the
        // demolition would prove nothing.
        EXPECT_EQ(passenger->targetBuild_.Get(), counter.Get());
        airport().Destruct(airport().GetMapchip(site.Xi, site.Yi), false);
        EXPECT_TRUE(StepUntil([&] { return passenger->baggage_ == Human::Baggages::None; }, 3 * kHour));
        // The money is compared from before he went to the counter, so two payments, or none,
        // would show in either pass.
        EXPECT_EQ(S::Money() - before, passenger->plan_->GetTicketPrice());
    }
}

TEST_F(Visits, ABagThatWasHandedInGoesAlongThoughTheCounterIsTakenAway) {
    const Ref<map::Building> counter = Place(M::ID_CHECKIN_COUNTER, 35, 36);
    const Ref<Human> passenger = Enter(kBaker, CustomerTypes::Departure);
    passenger->plan_ = Departure(10);
    // Enter makes no booking and so no ticket; this one is tied to him by hand, since the state of
    // the bag is kept on the ticket.
    const auto ticket = New<TimeTable::Passenger>(data::Character::Get(kBaker));
    ticket->human_ = passenger;
    passenger->plan_->passengerList_.push_back(ticket);
    passenger->baggage_ = Human::Baggages::SuitCase;
    GoToCheckIn(*passenger, counter);
    ASSERT_TRUE(StepUntil([&] { return passenger->baggage_ == Human::Baggages::None; }));
    airport().Destruct(airport().GetMapchip(35, 36), false);
    // No step is made after the demolition: the bag must have reached the stock by the time the
    // counter is gone, not at some later update.
    EXPECT_EQ(ticket->baggageState_, TimeTable::Passenger::BaggageStates::Stock);
}

TEST_F(Visits, APartyWaitsForAMemberThatTakesANapByDay) {
    Place(M::ID_NAP_ROOM, 35, 35);
    SetTime(1, 6, 9);
    const Ref<Human> party = Enter(kDayTrippers, CustomerTypes::Stay);
    party->plan_ = Departure(10);
    const Ref<Human> member = party->DisbandGroup(false);
    // The nap begins at nine in the morning. The leader is then called to gather, and must wait
    // until the sleeper is back and the party counts two, without being marked to leave.
    ASSERT_TRUE(member->GotoNapRoom());
    party->GatherGroupAction();
    EXPECT_TRUE(StepUntil([&] { return party->groupChara_.size() == 2; }));
    EXPECT_FALSE(party->Check(Human::FLAG_EXIT));
}

TEST_F(Visits, AMemberWhoJoinsHisPartyAgainKeepsNoSeatOfHisOwn) {
    const Ref<Human> party = Enter(kDayTrippers, CustomerTypes::Stay);
    const Ref<Human> member = party->DisbandGroup(false);
    const Ref<TimeTable> flight = member->plan_ = Departure(10);
    // While they are apart each half holds a ticket of its own. Joining must remove the member's
    // and keep the leader's, or the flight would count a passenger who no longer exists.
    for (const Ref<Human>& lodger : {party, member})
        flight->passengerList_.emplace_back(New<TimeTable::Passenger>(lodger->Character()))->human_ = lodger;
    party->GatherGroup(*member);
    EXPECT_TRUE(flight->TicketOf(*party));
    EXPECT_EQ(flight->passengerList_.size(), 1u);
}

TEST_F(Visits, ALodgerKeepsARoomThatIsHeldForItAndLeavesAnyOther) {
    const Ref<map::Building> room = Place(M::ID_NAP_ROOM, 35, 35);
    const Ref<Human> lodger = Enter(kBaker, CustomerTypes::Stay);
    Want(*lodger, {});
    lodger->CheckIn();
    // The link has two sides: the lodger knows its home and the room knows for whom it is held.
    // The last part of the test breaks the second side alone.
    lodger->home_ = room;
    room->reserver_ = lodger;
    lodger->ReturnHome();
    // It walks to the room, turns, and then changes its state, which is the rest awaited next.
    EXPECT_EQ(TasksOf(*lodger), "ROUTE DIR STATE");
    EXPECT_TRUE(StepUntil([&] { return lodger->state_ == Human::STATE_REST; }));
    SetTime(1, 6, 23, 30);
    EXPECT_TRUE(StepUntil([&] { return lodger->CheckZzz(); }));

    // Counts one more night, jumps to the hour at which the lodger wakes and makes one step, so
    // that the lodger itself acts on the new time.
    const auto nextMorning = [&] {
        lodger->lodgingDays_++;
        S::SetGametime(lodger->wakeupTime_);
        Step();
    };
    const int32_t purse = lodger->Money();
    nextMorning();
    // The room is still held, so the stay is extended to two days, paid for, and given a new time
    // to wake that lies ahead.
    EXPECT_EQ(lodger->lodgingDaysMax_, 2);
    EXPECT_TRUE(StepUntil([&] { return lodger->wakeupTime_ > S::Gametime(); }));
    EXPECT_LT(lodger->Money(), purse);

    // The home is still set, but the room is held for nobody now, so the same morning ends in a
    // checkout.
    room->reserver_ = nullptr;
    Want(*lodger, {});
    nextMorning();
    EXPECT_TRUE(lodger->Check(Human::FLAG_CHECKOUT));
    EXPECT_TRUE(StepUntilGone(lodger));
}

TEST_F(Visits, AStarIsWonOnlyByAFullBar) {
    data::Character& star = data::Character::Get(data::Character::ID_GORREL);
    star.repeater_ = 0;
    // The order matters: the pass with one point lacking leaves repeater_ at 0, which the second
    // pass needs at its start. Lacking 1 gives no star and keeps the satisfaction; lacking 0 gives
    // one star and empties the bar.
    for (const int32_t lacking : {1, 0}) {
        const Ref<Human> guest = Passenger(star.id_, Departure(12));
        star.satisfaction_ = star.GetSatisfactionMax() - lacking;
        guest->task_().AddByeEvent(-3);
        // The event takes effect in its 46th step: after 45 nothing has changed yet, and one more
        // decides.
        Step(45);
        EXPECT_EQ(star.repeater_, 0);
        Step();
        EXPECT_EQ(star.repeater_, 1 - lacking);
        EXPECT_EQ(star.satisfaction_ == 0, lacking == 0);
    }
}

TEST_F(Visits, TheLastOfTheLastArrivalClosesTheExit) {
    for (int32_t i = 0; i < 2; i++) {
        const auto arrival = app().arriveTimeTable_.emplace_back(New<TimeTable>());
        arrival->type_ = TimeTable::Types::Arrival;
        arrival->departure_ = Departure(12);
        Human::UpdateGate(arrival);
    }
    // Kept here because passing the exit clears gate_ of the arrival, while the frame of the exit
    // is still to be looked at.
    const Ref<map::Building> exit = app().arriveTimeTable_.back()->gate_;
    // First the passenger of the last arrival goes, and the exit shows frame 2, as the other
    // arrival is still to come through. Then the one of the first arrival goes, and it shows frame
    // 1, closed.
    for (const auto& [back, frame] : {std::pair{1, 2}, {2, 1}}) {
        const Ref<TimeTable> arrival = *(app().arriveTimeTable_.end() - back);
        const Ref<Human> passenger = Passenger(kBaker, arrival);
        passenger->customerType_ = CustomerTypes::Transit;
        passenger->task_().AddPassExit(true);
        Step();
        EXPECT_EQ(exit->Objects().at(0)->Frame, frame);
        EXPECT_FALSE(arrival->gate_);
        // A passenger in transit goes on with the departure that belongs to his arrival.
        EXPECT_EQ(passenger->plan_, arrival->departure_);
    }
}

TEST_F(Visits, TheGuardTakesTheThiefToHisBox) {
    const Ref<map::Building> box = Place(M::ID_POLICE, 35, 34);
    const Ref<Human> thief = Thief();
    EXPECT_EQ(S::ThiefFrame(), 0);
    // The thief must stand still, because the guard walks to the place where he was when the guard
    // set out.
    thief->task_().Clear();
    thief->task_().AddArrestAwait();
    const Ref<Human> guard = Guard(*box, *thief);

    ASSERT_TRUE(StepUntilGone(thief));
    // The thief is gone as a person of his own and walks along as the second member of the guard's
    // group.
    EXPECT_EQ(guard->groupChara_.at(1).chara_->id_, data::Character::ID_THIEF);
    EXPECT_EQ(TasksOf(*guard), "WAIT ROUTE REMOVE");
    EXPECT_TRUE(StepUntilGone(guard));
    // The figure that Guard hid at the box is back once the guard has returned.
    EXPECT_TRUE(box->Objects().at(0)->Show);
    EXPECT_NE(S::GameEventId(), data::GameEventData::ID_THIEF_TROUBLE);
}

// A stroll would outlast a night that flies by, and the next day begins with another.
TEST_F(Visits, AGuestWhoOnlyStrollsLeavesAtBedtime) {
    const Ref<Human> guest = Enter(kBaker, CustomerTypes::Guest);
    guest->longVisitGuest_ = true;
    Want(*guest, {});
    ASSERT_TRUE(StepUntil([&] { return guest->task_().FirstId() == HumanTask::ID_STROLL; }));
    // Shows first that the guest would go on strolling; the positiveness of 0 then sends it out in
    // the very next step.
    Step(10);
    EXPECT_FALSE(guest->Check(Human::FLAG_EXIT));
    S::SetCustomerPositiveness(0);
    Step();
    EXPECT_TRUE(guest->Check(Human::FLAG_EXIT));
    EXPECT_TRUE(StepUntilGone(guest));
}

TEST_F(Visits, AThiefGetsAwayWithHisLootAndALateGuardTurnsBack) {
    const Ref<map::Building> box = Place(M::ID_POLICE, 35, 34);
    const Ref<Human> thief = Thief();
    const int32_t purse = thief->Money();
    // The counter is set ahead instead of waiting, first to where he takes money and then past the
    // time of his escape.
    S::SetThiefFrame(101);
    EXPECT_TRUE(StepUntil([&] { return thief->Money() > purse; }));
    S::SetThiefFrame(Human::THIEF_ESCAPE_TIME + 1);
    ASSERT_TRUE(StepUntilGone(thief));
    EXPECT_EQ(S::GameEventId(), data::GameEventData::ID_THIEF_TROUBLE);

    // The thief is away already, so the guard is sent to an ordinary passenger. He must arrest
    // nobody and go back with an empty group.
    const Ref<Human> guard = Guard(*box, *Passenger(kBaker, Departure(12)));
    EXPECT_TRUE(StepUntilGone(guard));
    EXPECT_TRUE(guard->groupChara_.empty());
}

// The facilities to which they go, where they wait or in which they sit are demolished, moved and built
// again, also with saves in between.
TEST_F(Visits, NobodyIsStuckWhileTheHallIsRebuilt) {
    constexpr std::array kModels{M::ID_VENDOR,         M::ID_BENCH,     M::ID_TOILET,
                                 M::ID_MASSAGE_CHAIR,  M::ID_NAP_ROOM,  M::ID_CHECKIN_COUNTER,
                                 M::ID_SECURITY_CHECK, M::ID_GIFT_SHOP, M::ID_CAFE};
    const std::vector<Location> sites{{28, 35}, {28, 38}, {35, 35}, {35, 38}, {32, 35}};
    for (const int32_t seed : {1, 2}) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        // All chance in a run hangs on the seed, which the trace names, so a failure can be
        // repeated.
        host::Seed::Set(seed);
        NewGame();
        OpenHall();
        SetTime(1, 6, 7);
        velto::framework::util::VfUtil::SetRandomSeed(seed);
        Departure(12, true);
        for (int32_t round = 0; round < 60; round++) {
            // A free site is built on. A taken one is moved to the other site if that is free, and
            // else demolished, which is also what happens when both draws are the same site.
            const Location site = ui::Any(sites), other = ui::Any(sites);
            const Ref<map::Building> old = airport().GetBuildingFromLocation(site.Xi, site.Yi);
            if (!old) {
                Place(kModels[round % kModels.size()], site.Xi, site.Yi);
            } else if (!airport().GetBuildingFromLocation(other.Xi, other.Yi)) {
                airport().Replace(site.Xi, site.Yi, other.Xi, other.Yi, -1);
            } else {
                airport().Destruct(old->Mapchip());
            }
            // Every third round brings a party, the others single characters from 61 to 64: round
            // 1 gives 62, round 2 gives 63, round 3 the party 70.
            const int32_t charaId = round % 3 == 0 ? kDayTrippers : kBaker + round % 4;
            // Even rounds bring passengers, odd ones guests. The flight is looked up in each
            // round, as loading a save may have replaced the object.
            const Ref<TimeTable> flight = round % 2 == 0 ? app().depatureTimeTable_.back() : nullptr;
            app().AppearCustomer(Booking({charaId}, flight), true);
            // Sixty rounds of 30 steps are ten hours, from 7 to 17 o'clock, so the flight at 19
            // o'clock is still ahead. Saves fall after rounds 19, 39 and 59.
            Step(30);
            if (round % 20 == 19) SaveAndLoad();
        }
        // With an almost empty hall the rest would prove little.
        EXPECT_GT(Agents(), 10);

        app().depatureTimeTable_.back()->ChangeState(TimeTable::States::Canceled);
        S::SetCustomerPositiveness(0);
        // The result is not checked here, because the loop below reports each person left over by
        // name, with the tasks in which he is stuck.
        StepUntil([] { return Agents() == 0; }, 14 * kHour);
        for (const Ref<Human>& stuck : app().world_->GetObjects<Human>())
            ADD_FAILURE() << stuck->ToString().ToUtf8() << ": " << TasksOf(*stuck);
    }
}

}  // namespace
}  // namespace tarnwick::game::walkers
