// Single decisions and single frames of an agent, against figures worked out by hand.
#include <gmock/gmock.h>

#include "framework/map/data/ChipObject.h"
#include "framework/world/Camera.h"
#include "game/R.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/story/EventData.h"
#include "game/game/flights/Airplane.h"
#include "game/map/building/grounds/Parking.h"
#include "game/map/building/terminal/BeltConveyor.h"
#include "tests/game/game/human/WalkersFixture.h"

namespace tarnwick::game::walkers {
namespace {

using testing::ElementsAre;
using testing::MatchesRegex;
using M = ChipModel;

// What the player has been told.
struct News : Listener {
    // Adds up over the calls, so a test can ask whether fans came at all without knowing in how
    // many calls they were reported.
    void TellMoreFans(data::Character&, int32_t fans, int32_t) override { newFans += fans; }
    void AskForSecurityCheck() override { lacksSecurityCheck = true; }

    int32_t newFans = 0;
    bool lacksSecurityCheck = false;
};

class Decisions : public WalkersFixture {
protected:
    // GoogleTest builds a new fixture for every test, so the sum starts at 0 and the flag at false
    // each time.
    News news_;
};

TEST_F(Decisions, SpeedFollowsKindHasteAndGround) {
    const Ref<Human> walker = Enter(kBaker, CustomerTypes::Departure);
    EXPECT_FLOAT_EQ(walker->GetMoveSpeed(), 2.23f);
    walker->flag_ |= Human::FLAG_BOARDING_ANNOUNCE;
    EXPECT_FLOAT_EQ(walker->GetMoveSpeed(), 3.345f);
    // The boarding flag is still set here, so 4.46 stands for haste and walkway together and not
    // for the walkway alone.
    Place(M::ID_MOVE_WALK, kMiddle.Xi, kMiddle.Yi);
    EXPECT_FLOAT_EQ(walker->GetMoveSpeed(), 4.46f);

    // These agents are not added to the world. The speed is read from a temporary that is dropped
    // at the end of the statement, so it must not depend on a first frame having run.
    const auto speedOf = [](int32_t type, int32_t id) {
        return New<Human>(RefTo(&airport()), type, id)->GetMoveSpeed();
    };
    EXPECT_FLOAT_EQ(speedOf(Human::TYPE_WORKER, data::Character::ID_GUARDMAN), 4.46f);
    EXPECT_FLOAT_EQ(speedOf(Human::TYPE_VEHICLE, 3), 6.69f);
    EXPECT_FLOAT_EQ(speedOf(Human::TYPE_VEHICLE, 4), 6);

    const float x = map::GameMap::STEP_X, y = map::GameMap::STEP_Y;
    // Each direction is a diagonal on the screen, half a cell picture across and down. An offset
    // of zero has no direction of its own and must still give a valid one, which is UP.
    EXPECT_THAT(
        (std::array{Human::GetHumanDirect(0, 0), Human::GetHumanDirect(x, -y), Human::GetHumanDirect(x, y),
                    Human::GetHumanDirect(-x, y), Human::GetHumanDirect(-x, -y)}),
        ElementsAre(Dir::UP, Dir::UP, Dir::RIGHT, Dir::DOWN, Dir::LEFT));
}

// The walkway covers cells 28 to 33 of row 36, while start and target lie in row 35, one cell
// beyond either end. The straight way would miss it, so the detour has to be the cheaper route in
// both directions.
TEST_F(Decisions, WhoWalksBesideAMovingWalkwayStepsOnItEitherWay) {
    for (int32_t x = 28; x < 34; x++)
        Place(M::ID_MOVE_WALK, x, 36);
    for (const auto& [from, to] : {std::pair{27, 34}, std::pair{34, 27}}) {
        const Ref<Human> walker = Enter(kBaker, CustomerTypes::Guest, {from, 35});
        WalkTo(*walker, airport().GetCellCenter(to, 35));
        EXPECT_TRUE(StepUntil([&] { return IsRunningWalkway(ChipUnder(*walker)); }, 100)) << from;
    }
}

// Else people would leave the pavement to cut across a car park or a stand.
TEST_F(Decisions, NothingButAMovingWalkwayIsBetterToWalkOnThanTheFloor) {
    for (const M& model : M::data()) {
        // The walkway is the one model allowed to undercut the floor. An equal cost passes as
        // well, since it gives a route no reason to leave the floor.
        if (model.id_ == M::ID_MOVE_WALK) continue;
        EXPECT_GE(model.moveCostOK_, M::Get(M::ID_FLOOR).moveCostOK_) << model.name_.ToUtf8();
    }
}

// Every walker further along DOWN costs a factor of 0.8. The first has two of them, at 4 and 8
// steps, and gets 0.8 * 0.8 = 0.64; the second has one and gets 0.8; the last has a free way and
// keeps 1.
TEST_F(Decisions, ALaneOfThreeSlowsDownFromFrontToBack) {
    std::vector<Ref<Human>> lane;
    for (int32_t i = 0; i < 3; i++) {
        lane.push_back(Enter(kBaker, CustomerTypes::Guest));
        lane.back()->Position += Dir::GetIsometricOffset(Dir::DOWN) * (4 * i);
    }
    EXPECT_FLOAT_EQ(lane[0]->GetSpeedCorrect(), 0.64f);
    EXPECT_FLOAT_EQ(lane[1]->GetSpeedCorrect(), 0.8f);
    EXPECT_FLOAT_EQ(lane[2]->GetSpeedCorrect(), 1);
}

// Fixes the length of each task in frames, so that a change to a timeline shows up here. A limit
// of n frames gives n + 1, because the task still runs in the frame in which Count reaches n: a
// stroll of 80 takes 81, and an open wait of three frame times takes 4.
TEST_F(Decisions, TimelinesEndOnTheirFrame) {
    struct Case {
        std::function<void(HumanTask&)> add;
        int32_t steps;
    };
    const Case cases[] = {
        {[](HumanTask& tasks) { tasks.AddLookAround(); }, 28},
        {[](HumanTask& tasks) { tasks.AddSeb(R::Body::STAND_U, 0, 0); }, 1},
        {[](HumanTask& tasks) { tasks.AddByeEvent(-1); }, 46},
        {[](HumanTask& tasks) { tasks.AddStroll(0, 0, 80); }, 81},
        {[](HumanTask& tasks) { tasks.AddRest(1, 0); }, 101},
        {[](HumanTask& tasks) { tasks.AddRest(7, 50); }, 1},
        {[](HumanTask& tasks) { tasks.AddContinuesStay(); }, 121},
        {[](HumanTask& tasks) { tasks.AddOpenWait(S::Gametime() + 3 * AppData::FRAME_TIME); }, 4},
    };
    for (const Case& row : cases) {
        const Ref<Human> agent = Passenger(kBaker, Departure(12));
        row.add(agent->task_());
        // Held on to because Count is read after the task has left the front of the list.
        // Comparing with it also ends the wait when a different task follows, not just when the
        // list is empty.
        const auto task = agent->task_().First();
        StepUntil([&] { return agent->task_().First() != task; });
        EXPECT_EQ(task->Count + 1, row.steps) << &row - cases;
        agent->Dispose();
    }
}

// The agent goes in the frame that brings delaySleep_ to 30, wherever the count began. From 1 it
// takes 28 frames and one more, from 20 it takes 9 and one more.
TEST_F(Decisions, AnAgentThatFadesOutIsGoneAfterThirtyFrames) {
    for (const int32_t start : {1, 20}) {
        const auto truck = app().world_->Add(New<Human>(RefTo(&airport()), Human::TYPE_VEHICLE, 0));
        truck->delaySleep_ = start;
        Step(29 - start);
        EXPECT_FALSE(truck->IsDisposed());
        Step();
        EXPECT_TRUE(truck->IsDisposed());
    }
}

// PayCharge does not take the money at once but leaves a pending charge behind. If another model
// stands on the cell when it falls due, the customer keeps its 100'000; in both cases
// payChargeDelay_ must be empty afterwards, or the charge would stay pending.
TEST_F(Decisions, ADelayedChargeIsDroppedWhenAnotherFacilityStandsThere) {
    for (const bool isReplaced : {false, true}) {
        const Ref<Human> customer = Passenger(kBaker, Departure(12));
        customer->task_().AddEstimation();
        customer->PayCharge(*Place(M::ID_VENDOR, 27, 36), 5);
        // Put on the same cell after the charge was made and before any frame has run, so the
        // change falls within the delay.
        if (isReplaced) Place(M::ID_MASSAGE_CHAIR, 27, 36);
        Step(5);
        EXPECT_EQ(customer->Money() == 100'000, isReplaced);
        EXPECT_FALSE(customer->payChargeDelay_);
    }
}

// The character's own figures change at once, while the bar shown over the customer follows frame
// by frame. Asking for 2 more than the maximum fills the bar and leaves a rest that has to go into
// repeater_.
TEST_F(Decisions, TheBarRunsOverIntoNewFans) {
    data::Character& baker = data::Character::Get(kBaker);
    const Ref<Human> customer = Passenger(kBaker, Departure(12));
    customer->task_().AddEstimation();
    customer->AddSatisfaction(baker.GetSatisfactionMax() + 2, nullptr);
    // Checked before the first frame, since the last comparisons are made against this value. With
    // 0 they could pass although nothing had run over.
    ASSERT_GT(baker.repeater_, 0);

    // The bar waits before it moves: after 19 frames it still shows 0.
    Step(19);
    EXPECT_EQ(customer->addSatisfactionNow_, 0);
    ASSERT_TRUE(
        StepUntil([&] { return customer->addSatisfactionFrame_ == 0 && customer->addRepeaterFrame_ == 0; }));
    // Once both frame counters are back at 0, the shown figures must have arrived exactly at the
    // stored ones.
    EXPECT_EQ(customer->addSatisfactionNow_, baker.satisfaction_);
    EXPECT_EQ(customer->addRepeaterNow_, baker.repeater_);
    EXPECT_GT(news_.newFans, 0);
}

TEST_F(Decisions, AFacilityIsScoredByInterestCharmAndBother) {
    const Ref<map::Building> vendor = Place(M::ID_VENDOR, 30, 35);
    const Ref<Human> customer = Enter(kBaker, CustomerTypes::Transit);
    // Offers the vendor alone, so the result is its score, or -1 when ChoiceBuild turns it down.
    const auto points = [&] {
        const auto choice = customer->ChoiceBuild(std::vector<Human::BuildStay>{{vendor}});
        return choice ? choice->points_ : -1;
    };
    // Worked out from the vendor itself, so the test holds for whatever mood and affinity the data
    // give.
    const int32_t charm = vendor->GetMood() / 10 + 5 * vendor->GetAffinityRank(*customer) + 50;
    Want(*customer, {{M::ID_VENDOR, 300}});
    // This is 100 + charm, doubled and then taken ten times. With a charm of 50 it comes to (200 +
    // 100) * 10 = 3000.
    EXPECT_EQ(points(), (200 + 2 * charm) * 10) << "new, and before the first satisfaction";
    // Both bonuses are taken away together, so what remains is the plain sum: with a charm of 50
    // and an interest of 20 it is 70 + 50 = 120.
    data::EventData::Get(data::EventData::ID_FIRST_SATISFACTION).executed_ = true;
    vendor->Model().gotoCount_ = 1;
    Want(*customer, {{M::ID_VENDOR, 20}});
    EXPECT_EQ(points(), 70 + charm);

    // One more student queues in each round, so the percentages belong to queues of one to seven.
    // Of 120 points, one student leaves 96 and seven leave -30. A score below zero is still a
    // choice; the vendor is refused outright with the eighth.
    for (const int32_t percent : {80, 50, 35, 20, 5, -10, -25}) {
        Enter(kStudent, CustomerTypes::Guest)->StartQueue(*vendor, 0, kAnyNode, false);
        EXPECT_EQ(points(), (70 + charm) * percent / 100);
    }
    Enter(kStudent, CustomerTypes::Guest)->StartQueue(*vendor, 0, kAnyNode, false);
    EXPECT_EQ(points(), -1) << "eight are too many";
}

// The number after QUEUE is the model's id: 23 is the vendor and 39 the cash machine, to which a
// customer without money goes first although it wants the vendor.
TEST_F(Decisions, LeisureDependsOnMoneyHourAndReason) {
    Place(M::ID_VENDOR, 30, 35);
    Place(M::ID_ATM, 34, 35);
    const auto plans = [&](CustomerTypes type, int32_t money) {
        const Ref<Human> customer = Passenger(kBaker, Departure(12));
        // Set after the passenger was made, so all kinds start with the same booking and differ in
        // their reason alone.
        customer->customerType_ = type;
        customer->SetMoney(money);
        Want(*customer, {{M::ID_VENDOR, 1000}});
        customer->Action();
        const std::string tasks = TasksOf(*customer);
        // Removed before the next question, because a customer left in the queue would lower the
        // vendor's score for the one after it.
        customer->Dispose();
        return tasks;
    };
    EXPECT_EQ(plans(CustomerTypes::Departure, 5000), "QUEUE:23 STAY");
    EXPECT_EQ(plans(CustomerTypes::Guest, 5000), "QUEUE:23 STAY");
    EXPECT_EQ(plans(CustomerTypes::Departure, 0), "QUEUE:39 STAY");
    EXPECT_EQ(plans(CustomerTypes::Passer, 5000), "");
    // Money and interest are as before, so the hour alone makes the guest lose its leisure.
    SetTime(1, 6, 20);
    EXPECT_EQ(plans(CustomerTypes::Guest, 5000), "");
    S::SetCustomerPositiveness(0);
    EXPECT_EQ(plans(CustomerTypes::Departure, 5000), "");
}

TEST_F(Decisions, AnImmigrantShowsItsPassportAndFetchesItsSuitcase) {
    const Ref<Human> immigrant = Enter(kBaker, CustomerTypes::Immigrator);
    // The old plan is cleared first, so one immigrant can be asked again after each change to the
    // airport or its flags.
    const auto plans = [&] {
        immigrant->task_().Clear();
        immigrant->Action();
        return TasksOf(*immigrant);
    };
    // The vendor is wanted strongly from the start, which shows that passport and suitcase come
    // before leisure. It turns up in a plan only after the conveyor, once the suitcase lies there.
    Want(*immigrant, {{M::ID_VENDOR, 1000}});
    Place(M::ID_VENDOR, 30, 35);
    Place(M::ID_IMMIGRATION, 26, 36);
    Place(M::ID_ARRIVAL_COUNTER, 35, 34);
    immigrant->flag_ |= Human::FLAG_NEED_IMMIGRATION;
    EXPECT_EQ(plans(), "QUEUE:38 STAY");
    immigrant->flag_ = 0;
    EXPECT_EQ(plans(), "QUEUE:15 STAY");
    Place(M::ID_BELT_CONVEYOR, 34, 37)->GetExtension<map::building::BeltConveyor>()->AddBaggage(immigrant);
    EXPECT_EQ(plans(), "QUEUE:75 STAY QUEUE:23 STAY");
}

TEST_F(Decisions, WithoutASecurityCheckAPassengerGivesUpItsFlight) {
    // Twice, because the second passenger must give up in the same way when the player has already
    // been told.
    for (int32_t i = 0; i < 2; i++) {
        const Ref<Human> passenger = Passenger(kBaker, Departure(1, true));
        passenger->flag_ |= Human::FLAG_NEED_SECURTYCHECK;
        EXPECT_TRUE(passenger->Action());
        EXPECT_FALSE(passenger->plan_);
        EXPECT_EQ(TasksOf(*passenger), "STATE ROUTE REMOVE");
    }
    EXPECT_TRUE(news_.lacksSecurityCheck);
}

TEST_F(Decisions, FlightsSpreadOverGatesAndDoWithoutOne) {
    const Ref<map::Building> first = airport().GetFinishedList(M::ID_BOARDING_GATE).at(0);
    const Ref<map::Building> second = Place(M::ID_BOARDING_GATE, 31, 33);
    const auto plane = app().world_->Add(New<Human>(RefTo(&airport()), Human::TYPE_PLANE, 0));
    plane->Position = airport().GetCellCenter(27, 28);
    const Ref<TimeTable> early = Departure(2), late = Departure(2);
    early->planeObject_ = late->planeObject_ = plane;
    // Both flights leave at the same hour, so the second must move on to the free gate. Once it
    // has departed, its gate counts as free again and goes to the next flight, while the first
    // gate is still held.
    Human::UpdateGate(early);
    Human::UpdateGate(late);
    EXPECT_EQ(early->gate_, first);
    EXPECT_EQ(late->gate_, second);
    late->state_ = TimeTable::States::Departed;
    const Ref<TimeTable> next = Departure(2);
    next->planeObject_ = plane;
    Human::UpdateGate(next);
    EXPECT_EQ(next->gate_, second);

    const auto arrival = app().arriveTimeTable_.emplace_back(New<TimeTable>());
    arrival->type_ = TimeTable::Types::Arrival;
    arrival->planeObject_ = plane;
    Human::UpdateGate(arrival);
    EXPECT_EQ(arrival->gateLoc_, Location(33, 32));
    EXPECT_EQ(arrival->gate_->Objects().at(0)->Frame, 2);

    const Ref<Human> passenger = Passenger(kBaker, early);
    passenger->flag_ |= Human::FLAG_BOARDING_ANNOUNCE;
    // Tearing down the gate must not strand the passenger: its flight is moved to the gate that is
    // left. When that one goes too, no plan is made, and the passenger keeps an empty task list.
    airport().Destruct(first->Mapchip());
    EXPECT_TRUE(passenger->GotoBoardingGate());
    EXPECT_EQ(early->gate_, second);
    airport().Destruct(second->Mapchip());
    EXPECT_FALSE(passenger->Action());
    EXPECT_EQ(TasksOf(*passenger), "");
}

TEST_F(Decisions, StrollersKeepApartAndAThiefLooksAround) {
    std::set<std::pair<int32_t, int32_t>> spots;
    // No frame runs in this test, so every chosen cell stays taken. The set grows by one per
    // stroller only if no cell is chosen twice.
    for (size_t i = 1; i <= 40; i++) {
        const Ref<Human> stroller = Enter(kBaker, CustomerTypes::Guest);
        stroller->Stroll();
        EXPECT_THAT(TasksOf(*stroller), MatchesRegex("ROUTE( DIR)? STROLL"));
        const auto stroll = stroller->task_().Search(HumanTask::ID_STROLL);
        const auto its = Unpack<parameters::Stroll>(stroll->I);
        EXPECT_EQ(airport().ModelAt(its.xi, its.yi), M::ID_FLOOR);
        spots.emplace(its.xi, its.yi);
        ASSERT_EQ(spots.size(), i);
    }
    const Ref<Human> thief = Enter(kStranger, CustomerTypes::Guest);
    thief->thief_ = true;
    thief->Stroll();
    EXPECT_THAT(TasksOf(*thief), MatchesRegex("ROUTE( DIR)? STROLL LOOK_AROUND STROLL"));

    // Uses up the remaining floor. The last stroller then has no cell to go to and must wait where
    // it is instead of sharing one.
    for (int32_t i = 0; i < 30; i++)
        Enter(kBaker, CustomerTypes::Guest)->Stroll();
    const Ref<Human> last = Enter(kBaker, CustomerTypes::Guest);
    last->Stroll();
    EXPECT_EQ(TasksOf(*last), "WAIT LOOK_AROUND WAIT") << "no floor is left";
}

// Before five o'clock the night still counts to the month before, as a month passes like a single
// day here. At 4 in month 6 the evening is that of month 5, and at 0 in month 1 that of month 0,
// the last of the year before. Hours run on past 24, so 30:00 is six in the morning.
TEST_F(Decisions, TheSmallHoursBelongToTheNightBefore) {
    const Ref<Human> passenger = Passenger(kBaker, Departure(30));
    for (const auto& [year, month, hour, eve] : {std::array{1, 6, 5, 6}, {1, 6, 4, 5}, {2, 1, 0, 0}}) {
        SetTime(year, month, hour);
        passenger->ResetActionTime();
        const auto at = [&](int32_t h, int32_t minute) { return AppData::GetGameTime(year, eve, h, minute); };
        EXPECT_TRUE(passenger->bedTime_ > at(22, 0) && passenger->bedTime_ <= at(23, 30));
        EXPECT_TRUE(passenger->wakeupTime_ >= at(30, 0) && passenger->wakeupTime_ < at(31, 30));
    }
    // A room is needed from 22:00 on and up to 6:59, but no longer at 7:00.
    SetTime(1, 6, 22);
    EXPECT_TRUE(passenger->CheckNeedNapRoom());
    SetTime(1, 7, 6, 59);
    EXPECT_TRUE(passenger->CheckNeedNapRoom());
    SetTime(1, 7, 7);
    EXPECT_FALSE(passenger->CheckNeedNapRoom());
}

TEST_F(Decisions, ADriverLeavesByCarAndAnybodyElseEvenWithoutAnExit) {
    const Ref<map::Building> park = airport().BuildParking(M::Get(M::ID_PARKING), 0, {22, 40}).Building();
    const Ref<Human> driver = Enter(kBaker, CustomerTypes::Guest);
    driver->flag_ |= Human::FLAG_DRIVER;
    park->GetExtension<map::building::Parking>()->drivers_[4] = driver;
    driver->ReturnExit();
    EXPECT_EQ(TasksOf(*driver), "STATE ROUTE ROUTE DIR WAIT PARKING_OUT");
    // The second task is the first of the two routes, the one on foot. Slot 4 of the drivers leads
    // to usage position 3, so the two numbers must not be mixed up.
    const auto footpath = driver->task_().First()->Next;
    EXPECT_EQ(Point(footpath->I[0], footpath->I[1]), park->GetUsagePosition(3, 0));
    driver->Dispose();

    // Without an entry point on foot there is no way out to walk to, so the passer has to vanish
    // instead of staying for good.
    airport().entryPointData_[map::GameMap::kOnFoot].clear();
    EXPECT_TRUE(StepUntilGone(Enter(kBaker, CustomerTypes::Passer), 1));
}

TEST_F(Decisions, APartySplitsByGenderOnlyIfItHasBoth) {
    const Ref<Human> party = Enter(kDayTrippers, CustomerTypes::Guest);
    EXPECT_FALSE(party->DisbandGroup(true));
    // Makes the party mixed, which it was not before, and the next line brings it to three. One of
    // them differs in gender, so a split by gender takes one away and the other kind of split
    // takes two.
    party->groupChara_[1].chara_ = &data::Character::Get(kFisherman);
    party->groupChara_.emplace_back(*party, data::Character::Get(kStudent));
    EXPECT_EQ(party->GetRequiredSeats(*Place(M::ID_VENDOR, 30, 35), 0), 3);
    EXPECT_EQ(party->GetRequiredSeats(*Place(M::ID_BENCH, 35, 35), 0), 1);

    for (const auto& [byGender, leaving] : {std::pair{true, 1u}, {false, 2u}}) {
        const Ref<Human> member = party->DisbandGroup(byGender);
        EXPECT_EQ(member->groupChara_.size(), leaving);
        EXPECT_EQ(member->GetDisbandGroupHuman(), party);
        auto& camera = party->GetWorld().Camera();
        // The camera follows the member that is about to vanish, so gathering has to hand it back
        // to the party. The second round relies on all three being together again.
        camera.SetFollowTarget(member, 1, 0, 0);
        party->GatherGroup(*member);
        EXPECT_TRUE(member->IsDisposed());
        EXPECT_EQ(camera.FollowTarget(), party);
        EXPECT_EQ(party->groupChara_.size(), 3u);
    }
}

// The leader comes first in the passenger list and its companions follow in the order of
// trackers_, so trackers_[1] belongs to entry 2. Appearing also takes the booking off the list, or
// the same party would come twice.
TEST_F(Decisions, BookingsBringCompanionsAndEntryPointsNeedTime) {
    const Ref<TimeTable> flight = Departure(6, true);
    const Ref<Reserver> booking = Booking({kBaker, kFisherman, kStudent}, flight);
    const Ref<Human> leader = app().AppearCustomer(booking, false);
    EXPECT_EQ(std::ranges::count(app().reservers_, booking), 0);
    EXPECT_EQ(TasksOf(*leader), "PASSER_ROUTE REMOVE");
    ASSERT_EQ(leader->trackers_.size(), 2u);
    EXPECT_EQ(flight->passengerList_[0]->human_, leader);
    EXPECT_EQ(flight->passengerList_[2]->human_, leader->trackers_[1]);
    EXPECT_TRUE(leader->trackers_[0]->Check(Human::FLAG_NEED_SECURTYCHECK));

    // No frame runs in between, so the places to appear at fill up until nobody more can come. The
    // bound of 20 ends the loop if that never happens.
    int32_t came = 0;
    while (app().AppearCustomer(nullptr))
        ASSERT_LT(++came, 20);
    EXPECT_TRUE(app().AppearCustomer(nullptr, true, false)) << "at the entrance nobody is in the way";
}

TEST_F(Decisions, GuestCarsComeByThePlacesOrByTheHoursLeft) {
    // The list is emptied first, so the result holds the cars of this call alone. It is returned
    // as a copy and outlives the next call.
    const auto cars = [](bool temporary) {
        app().reservers_.clear();
        app().MakeGuestCars(temporary);
        return app().reservers_;
    };
    EXPECT_TRUE(cars(false).empty());
    airport().BuildParking(M::Get(M::ID_PARKING), 0, {22, 40});
    const auto day = cars(false);
    EXPECT_TRUE(day.size() >= 4 && day.size() <= 7);
    EXPECT_EQ(TasksOf(*app().AppearCustomer(day.at(0), false)), "CAR_MOVE PARKING_IN");

    // What counts now is the time left in the day: at 10 there is room for two cars an hour apart,
    // at 18 for none.
    SetTime(1, 6, 10);
    const auto late = cars(true);
    ASSERT_EQ(late.size(), 2u);
    EXPECT_EQ(late[1]->time_ - late[0]->time_, GameCalender::TIME_HOUR);
    SetTime(1, 6, 18);
    EXPECT_TRUE(cars(true).empty());

    using data::VehicleData;
    // Several rounds, since the number of cars may differ from call to call, and every vehicle
    // booked must be one that can park.
    for (int32_t days = 0; days < 5; days++)
        for (const Ref<Reserver>& booking : cars(false))
            EXPECT_TRUE(VehicleData::Get(booking->vehicleId_).Check(VehicleData::FLAG_PARK));
}

}  // namespace
}  // namespace tarnwick::game::walkers
