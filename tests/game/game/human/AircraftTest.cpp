// Aircraft from their approach to their take-off, and all that is torn down under them meanwhile.
#include "game/component/PopupMessage.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/QuestData.h"
#include "game/form/play/build/Works.h"
#include "game/game/tours/TourismResult.h"
#include "game/map/building/terminal/BeltConveyor.h"
#include "game/ui/DataPack.h"
#include "game/ui/appdata/Flights.h"
#include "tests/game/game/human/AirsideFixture.h"

namespace tarnwick::game::airside {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

// Pieces of the task chains with which many tests compare what an aircraft has done. The names,
// numbers and order all count, so a changed wait or an added task has to be entered here as well.
const std::string kShutDown = "WAIT:10 PROP_SPEED:0 WAIT:10";
const std::string kTakeOff = "TAXING DIR STANDBY_RUNWAY TAXING DIR WAIT:5 PROP_SPEED:100 WAIT:5 TAKEOFF";
const std::string kSink = "FLY WAIT:10 BALLOON_DIR LANDING PROP_SPEED:10 WAIT:21 PROP_SPEED:0 WAIT:10";

class Aircraft : public AirsideFixture {
protected:
    // A hangar or a stand has to be there already, or the aircraft doesn't come to rest. EXPECT is
    // used because ASSERT can't leave a function that returns a value.
    Ref<Human> Deliver(int32_t model) {
        const Ref<Human> plane = app().BuyAirplane(model);
        Watch(plane);
        EXPECT_TRUE(UntilIdle(plane));
        plane->isDelivery_ = false;  // as the ceremony ends
        S::SetDeliverPlane(-1);
        return plane;
    }
    // The aircraft needs its record by now, so this comes after the delivery. Without plane_ the
    // flight would not belong to this aircraft.
    static Ref<TimeTable> OwnDeparture(const Human& plane, int32_t inHours) {
        const Ref<TimeTable> flight = Departure(inHours);
        flight->airlineCompany_ = &AirlineData::My();
        flight->plane_ = plane.GetPlane();
        return flight;
    }
    static Ref<Human> Booked(int32_t charaId, const Ref<TimeTable>& flight) {
        const Ref<Human> passenger = Passenger(charaId, flight);
        // The ticket and the passenger have to know each other: the flight finds the person
        // through human_, the person the flight through the plan. The fare of 500 makes 1000 for
        // the two that most tests book.
        const Ref<Ticket> ticket = flight->passengerList_.emplace_back(New<Ticket>(passenger->Character()));
        ticket->human_ = passenger;
        ticket->fare_ = 500;
        ticket->baggage_ = static_cast<int32_t>(Human::Baggages::SuitCase);
        ticket->baggageState_ = BaggageStates::Stock;
        return passenger;
    }
    // Customers don't count: they may still be walking about when the aircraft, the vehicles and
    // the workers are gone. A runway must not be held either, even by an aircraft that no longer
    // exists.
    static bool AirfieldIsClear() {
        const auto isHeld = [](const Ref<RunWay>& one) { return one->usingPlane_ != nullptr; };
        return !Find(Human::TYPE_PLANE) && !Find(Human::TYPE_VEHICLE) && !Find(Human::TYPE_WORKER) &&
               std::ranges::none_of(airport().runways_, isHeld);
    }
};

TEST_F(Aircraft, AVisitorLandsUnloadsRefuelsBoardsAndLeaves) {
    const Ref<map::Building> stand = OnApron(M::ID_SPOT, 32);
    const auto belt = Place(M::ID_BELT_CONVEYOR, 34, 36)->GetExtension<map::building::BeltConveyor>();
    const Ref<Human> plane = Land(kLight, {kBaker, kFisherman, kStudent});
    // Kept here because plan_ changes to the departure later, while the fee and the baggage belong
    // to the arrival.
    const Ref<TimeTable> arrival = plane->plan_;
    Watch(plane);
    EXPECT_EQ(runway().usingPlane_, plane);

    // Taken while the aircraft is still in the air. The fee has been paid when the porter appears,
    // so the difference in money must be exactly what the day's report shows for this airline.
    const int64_t money = S::Money();
    const Ref<Human> porter = Await(Human::TYPE_WORKER, data::Character::ID_PORTER);
    EXPECT_EQ(plane->Position, PointF(stand->GetCenter()));
    EXPECT_TRUE(plane->Visible());
    EXPECT_FALSE(runway().usingPlane_);
    EXPECT_EQ(runway().busy_, 0);
    EXPECT_EQ(porter->carry_.size(), 2u);
    const int32_t fee = app().dayReport_()->airlineLandingFee_[arrival->airlineCompany_->id_];
    EXPECT_GT(fee, 0);
    EXPECT_EQ(S::Money() - money, fee);

    const Ref<Human> first = Await(Human::TYPE_CUSTOMER, kBaker);
    EXPECT_THAT(TasksOf(*first), EndsWith("PASS_EXIT ROUTE_GROUP ACTION"));
    // The change of plan marks the end of the arrival. The chain is compared at that moment,
    // before any task of the departure is added to it.
    ASSERT_TRUE(Until([&] { return plane->plan_ != arrival; }));
    EXPECT_EQ(ChainOf(plane),
              "FLY LANDING GO_SPOT TAXING " + kShutDown + " STATE:5 PAY_LANDING_FEE GET_OFF SET_BEACON:-1");
    ASSERT_TRUE(UntilGone(porter));
    EXPECT_EQ(belt->baggageList_.size(), 2u);
    EXPECT_EQ(arrival->passengerList_[0]->baggageState_, BaggageStates::Belt);
    EXPECT_TRUE(Until([&] { return IsIndoors(*first); }));

    // From here on plan_ is the departure. It is kept because the aircraft is gone when its state
    // and its passengers are looked at.
    const Ref<TimeTable> departure = plane->plan_;
    const Ref<Human> truck = Await(Human::TYPE_VEHICLE, VehicleData::ID_FUEL);
    Watch(truck);
    ASSERT_TRUE(UntilGone(plane));
    EXPECT_EQ(ChainOf(truck), "MOVE DIR REFUEL MOVE");
    EXPECT_GE(plane->fuel_.Integer(), 100);
    EXPECT_EQ(ChainOf(plane),
              "BOARDING_IDLE SET_BEACON:0 WAIT:10 PROP_SPEED:1 WAIT:10 FLAG_ON:8 " + kTakeOff);
    EXPECT_EQ(departure->state_, States::Departed);
    ASSERT_EQ(departure->passengerList_.size(), 1u);
    EXPECT_TRUE(departure->passengerList_[0]->isBoarding_);
    EXPECT_EQ(app().mapPlanes_.size(), 1u);
    // The aircraft may leave before its helpers do, so they get another hour to go.
    EXPECT_TRUE(Until(AirfieldIsClear, kHour));
}

TEST_F(Aircraft, AFineStandHasATractorAndABusAndAJetIsPushedBack) {
    // The mood of the stand decides about the service: with this one passengers ride on a bus, and
    // the baggage is drawn by a tractor.
    OnApron(M::ID_SPOT, 24)->mood_ = kMoodForBus;
    const Ref<Human> plane = Land(kJet, {kBaker, kFisherman, kStudent});
    const Ref<Human> tractor = Await(Human::TYPE_VEHICLE, VehicleData::ID_TOWING_TRACK);
    Ref<Human> bus = Await(Human::TYPE_VEHICLE, VehicleData::ID_PASSENGER_BUS);
    EXPECT_EQ(bus->crew_.size(), 3u);
    EXPECT_THAT(TasksOf(*bus), EndsWith("GET_OFF WAIT FADE_OUT ROUTE"));
    // The student has to be found after the bus has gone, because a passenger who was still aboard
    // would have gone with it.
    ASSERT_TRUE(UntilGone(bus));
    EXPECT_TRUE(Find(Human::TYPE_CUSTOMER, kStudent));
    EXPECT_TRUE(UntilGone(tractor));

    const Ref<TimeTable> departure = plane->plan_;
    // The same variable now stands for a second bus, which takes passengers to the departure. It
    // has to be watched from the beginning, or the start of its chain would be lost.
    bus = Await(Human::TYPE_VEHICLE, VehicleData::ID_PASSENGER_BUS);
    Watch(bus);
    Watch(plane);
    const Ref<Human> tug = Await(Human::TYPE_VEHICLE, VehicleData::ID_TOWING_CAR);
    EXPECT_EQ(ChainOf(bus), "ROUTE_GROUP ROUTE DIR GET_OFF FADE_OUT:20");
    EXPECT_TRUE(departure->passengerList_.at(0)->isBoarding_);
    Watch(tug);
    const int32_t facing = plane->dir_;
    const PointF parked = plane->Position;
    // WAIT comes after PUSHBACK_WAIT in the chain, so the push is over here. The aircraft still
    // faces the same way but has moved against it: the product with its direction is below -60.
    ASSERT_TRUE(UntilAt(plane, HumanTask::ID_WAIT));
    EXPECT_EQ(plane->dir_, facing);
    EXPECT_LT(WayTo(parked, plane->Position).Dot(Dir::GetIsometricOffset(facing)), -60);
    ASSERT_TRUE(UntilGone(plane));
    EXPECT_EQ(ChainOf(tug), "WAIT:5 DELAY_SLEEP:1 MOVE");
    EXPECT_EQ(ChainOf(plane), "SET_BEACON:0 PUSHBACK_WAIT FLAG_ON:8 WAIT:10 PROP_SPEED:1 " + kTakeOff);
}

TEST_F(Aircraft, ABoughtOneIsDeliveredFliesItsRouteAndComesHome) {
    const Ref<map::Building> stand = OnApron(M::ID_SPOT, 28), hangar = OnApron(M::ID_HANGAR, 36);
    Ref<Human> plane = Deliver(kLight);
    EXPECT_EQ(ChainOf(plane), "FLY LANDING GO_HANGAR TAXING " + kShutDown +
                                  " DELIVERY_FINISH SET_BEACON:-1 STATE:5 SET_BEACON:-1");
    const Ref<Airplane> record = plane->GetPlane();
    ASSERT_TRUE(record);
    EXPECT_EQ(record->hangar_, hangar);

    const Ref<TimeTable> flight = OwnDeparture(*plane, 8);
    // The flight was entered eight hours ahead. The aircraft leaves the hangar for the stand one
    // hour later, when exactly seven are left.
    ASSERT_TRUE(Until([&] { return plane->home_ == stand; }));
    EXPECT_EQ(flight->time_ - S::Gametime(), 7 * GameCalender::TIME_HOUR);
    ASSERT_TRUE(UntilAt(plane, HumanTask::ID_BOARDING_IDLE));
    Booked(kBaker, flight);
    Booked(kFisherman, flight);
    // Only the fuel is paid at the departure. The two fares of 500 aren't booked as money yet but
    // kept in lastCruiseProfit_ until the aircraft is back.
    const int64_t money = S::Money();
    ASSERT_TRUE(UntilGone(plane));
    EXPECT_EQ(money - S::Money(), record->GetFuelCost(*flight->city_));
    EXPECT_EQ(flight->passengerList_[0]->baggageState_, BaggageStates::Airplane);
    EXPECT_EQ(record->state_, Airplane::STATE_FLIGHT);
    EXPECT_THAT(record->crews_, testing::ElementsAre(kBaker, kFisherman));
    EXPECT_EQ(record->lastCruiseProfit_, 1000);

    const Ref<TimeTable> back = app().GetNextFlight(record, TimeTable::Types::Arrival);
    ASSERT_TRUE(back);
    // The clock jumps to the hour at which the return appears, so the cruise isn't stepped
    // through. AppearPlane makes a new object on the map, and only the record stays the same.
    S::SetGametime(back->GetAppearTime());
    plane = app().AppearPlane(back, runway());
    Watch(plane);
    ASSERT_TRUE(UntilIdle(plane));
    // It unloads at the stand first and then taxis to its hangar, which is why the engines are
    // shut down twice.
    EXPECT_THAT(ChainOf(plane), EndsWith("STATE:5 GET_OFF WAIT:20 PROP_SPEED:1 WAIT:20 TAXING " + kShutDown +
                                         " SET_BEACON:-1 STATE:5 SET_BEACON:-1"));
    EXPECT_EQ(Under(*plane, M::ID_HANGAR), hangar);

    // A parked aircraft that is sold leaves the map, and its record goes from the list as well.
    record->sold_ = true;
    EXPECT_TRUE(UntilGone(plane));
    EXPECT_TRUE(app().airplanes_.empty());
}

TEST_F(Aircraft, AnEmptyFlightAbroadIsExplainedByTheMissingSecurityCheck) {
    OnApron(M::ID_SPOT, 28);
    OnApron(M::ID_HANGAR, 36);
    const Ref<Human> plane = Deliver(kLight);
    const Ref<TimeTable> flight = OwnDeparture(*plane, 8);
    // The first city that isn't national will do. No security check has been built, and a flight
    // abroad needs one.
    flight->city_ = data::CityData::data().FirstWhere(
        [](const auto& city) { return !city.Check(data::CityData::FLAG_NATIONAL); });
    ASSERT_TRUE(UntilAt(plane, HumanTask::ID_BOARDING_IDLE));
    // This ticket has no person behind it, so nobody can come aboard and the aircraft leaves empty
    // although a seat was booked.
    flight->passengerList_.push_back(New<Ticket>(data::Character::Get(kBaker)));
    ASSERT_TRUE(UntilGone(plane));
    EXPECT_TRUE(app().CheckAlreadyEvent(data::EventData::ID_PASSENGER_ZERO_SECURITY));
}

TEST_F(Aircraft, AParkedOneForgetsAFlightThatIsStruckFromThePlan) {
    OnApron(M::ID_HANGAR, 36);
    const Ref<Human> plane = Deliver(kLight);
    const Ref<TimeTable> tomorrow = OwnDeparture(*plane, 26);
    Step();
    ASSERT_EQ(plane->plan_, tomorrow);

    // The aircraft has already taken the flight as its plan, so striking it from the table isn't
    // enough. If plan_ stayed, the aircraft would wait for a flight that nobody lists and pass
    // over the new one.
    app().RemoveDepatureTimeTable(plane->GetPlane());
    const Ref<TimeTable> instead = OwnDeparture(*plane, 28);
    Step();
    EXPECT_EQ(plane->plan_, instead);
}

TEST_F(Aircraft, OneOfOursWithoutAStandLeavesAtFourAndComesBackInTheMorning) {
    SetTime(2, 1, 1);
    const Ref<TimeTable> arrival = Arrival(kLight, {kBaker});
    arrival->airlineCompany_ = &AirlineData::My();
    arrival->plane_ = app().RegistAirplane(AirplaneData::Get(kLight), AirlineData::My());
    ASSERT_TRUE(UntilGone(app().AppearPlane(arrival, runway())));
    // A flight of ours isn't cancelled like that of a visitor. It goes back to waiting and gets a
    // new time at ten in the morning.
    EXPECT_EQ(arrival->state_, States::ArriveWait);
    EXPECT_EQ(GameCalender(arrival->time_).Hour(), 10);

    OnApron(M::ID_SPOT, 28);
    // The condition also does work: ProgressTime lets in the flights that are due, so it has to be
    // called in every step for the arrival to appear again.
    EXPECT_TRUE(Until([&] {
        app().ProgressTime(0);
        return arrival->state_ == States::Arrived;
    }));
}

TEST_F(Aircraft, OneOfOursThatLeftLateComesHomeLater) {
    OnApron(M::ID_HANGAR, 36);
    const Ref<Human> plane = Deliver(kLight);
    const Ref<Airplane> record = plane->GetPlane();
    const Ref<TimeTable> back = Arrival(kLight);
    back->airlineCompany_ = &AirlineData::My();
    back->plane_ = record;
    // Sets the clock and lets the app look at the flights that are due. Once appear_ is set it
    // stays, so the calls have to go from the times that must fail to the one that must not.
    const auto isLetIn = [&](int64_t time) {
        S::SetGametime(time);
        app().ProgressTime(0);
        return back->appear_;
    };
    EXPECT_FALSE(isLetIn(back->time_)) << "it is still here";
    // The aircraft is taken off the map, and its record alone begins the flight out. The arrival's
    // own time has already passed, but the record now decides when it can be back.
    plane->Dispose();
    record->StartCruising(back->city_->id_);
    EXPECT_FALSE(isLetIn(S::Gametime())) << "it has just left";
    // This look at the end of the way out also starts the way home. The record then has a new
    // beginning, which is now, and a new end.
    EXPECT_FALSE(isLetIn(record->flightEndTime_)) << "it has just got there";
    EXPECT_EQ(record->flightBeginTime_, S::Gametime()) << "on the chart it would begin half way home";
    // The same field is read again, but it now holds the end of the way home.
    EXPECT_TRUE(isLetIn(record->flightEndTime_));
}

TEST_F(Aircraft, OursAndGuestsAreAwaitedForAnyTime) {
    S::SetMakeTimetable(0);
    const Ref<TimeTable> other = Arrival(kLight), ours = Arrival(kLight), guest = Arrival(kLight);
    ours->plane_ = app().RegistAirplane(AirplaneData::Get(kLight), AirlineData::My());
    guest->questId_ = 0;
    // At ten o'clock the new plan drops the arrival of the other airline. Ours is kept for its
    // plane_ and the guest's for its questId_, where 0 is a real quest and -1 would mean none.
    SetTime(1, 10, 0);
    app().MakeTimeTable();
    EXPECT_THAT(app().arriveTimeTable_, testing::UnorderedElementsAre(ours, guest));
}

TEST_F(Aircraft, APassengerWhoWalksInAtMidnightCatchesTheNextFlightAfterALoad) {
    S::SetMakeTimetable(0);
    OnApron(M::ID_SPOT, 28);
    const Ref<TimeTable> arrival = Land(kLight, {kBaker, kFisherman})->plan_;
    Await(Human::TYPE_CUSTOMER, kFisherman);
    // One unit in the past is enough for the new plan to treat the arrival as over. The passenger
    // still points to it and finds the next flight only through its departure_, so the arrival has
    // to be saved with him.
    arrival->time_ = S::Gametime() - 1;
    app().MakeTimeTable();
    SaveAndLoad();
    // He is looked up again, because the load has built new objects.
    const Ref<Human> transit = Find(Human::TYPE_CUSTOMER, kFisherman);
    ASSERT_TRUE(transit->plan_);
    const Ref<TimeTable> next = transit->plan_->departure_;
    EXPECT_TRUE(next && Until([&] { return transit->plan_ == next; }));
}

TEST_F(Aircraft, ANewPlanLeavesThoseAloneWhoAreAboard) {
    OnApron(M::ID_SPOT, 28);
    OnApron(M::ID_HANGAR, 36);
    const Ref<Human> plane = Deliver(kLight);
    const Ref<Airplane> record = plane->GetPlane();
    const Ref<TimeTable> flight = OwnDeparture(*plane, 4);
    Booked(kBaker, flight);
    // The second passenger starts far from the first, so there is a moment when one is aboard and
    // the other is still on the way.
    Booked(kFisherman, flight)->Position = airport().GetCellCenter(35, 36);
    const auto hasBoarded = [](const Ref<Ticket>& ticket) { return ticket->isBoarding_; };
    ASSERT_TRUE(Until([&] { return std::ranges::any_of(flight->passengerList_, hasBoarded); }));
    // Striking the departures now must not touch this flight. If it did, the one aboard would be
    // stranded and the other would have nothing to board.
    app().RemoveDepatureTimeTable(record);
    ASSERT_TRUE(UntilGone(plane));
    EXPECT_THAT(record->crews_, testing::ElementsAre(kBaker, kFisherman));
}

TEST_F(Aircraft, ATouristWhoBoardsWithoutTheBusIsAsHappyOnTheTourAsBefore) {
    OnApron(M::ID_SPOT, 28);
    OnApron(M::ID_HANGAR, 36);
    const Ref<Human> plane = Deliver(kLight);
    const Ref<TimeTable> flight = OwnDeparture(*plane, 4);
    const data::QuestData& quest = data::QuestData::Get(60);
    const data::TourData& tour = quest.Tour();
    flight->questId_ = quest.id_;
    const Ref<Human> member = Booked(tour.members_[1][0], flight);
    member->inviteQuestId_ = quest.id_;
    member->inviteSatisfaction_ = 17;
    // He is put into the state of a rider without any bus, and boarding has to carry his
    // satisfaction over all the same. He is the second member, so his 17 belongs at index 1.
    member->ChangeState(Human::STATE_RIDE);
    ASSERT_TRUE(UntilGone(plane));
    EXPECT_TRUE(flight->passengerList_.at(0)->isBoarding_);
    EXPECT_EQ(tour.satisfaction_[1], 17);
    EXPECT_EQ(tour.satisfactionMax_[1], member->GetEvalMax());
}

// The hours that one of the party spends in line.
class RequestedTour : public Aircraft, public testing::WithParamInterface<int32_t> {};

TEST_P(RequestedTour, IsNotLeftStandingInLineButNotAwaitedAllNight) {
    constexpr int32_t kSchoolTrip = 60, kUntilMidnight = 16;
    // With 6 hours the member is through before midnight, and with 24 he isn't. All that is
    // checked below turns on this one value.
    const bool isInTime = GetParam() < kUntilMidnight;
    Place(M::ID_CHECKIN_COUNTER, 27, 38);
    OnApron(M::ID_SPOT, 28);
    OnApron(M::ID_HANGAR, 36);
    const Ref<Human> plane = Deliver(kLight);
    const Ref<TimeTable> flight = OwnDeparture(*plane, 4);
    data::QuestData& quest = data::QuestData::Get(kSchoolTrip);
    // Quest, tour and flight have to agree that the party has arrived and leaves with this
    // aircraft. They are set by hand here instead of playing the request from its beginning.
    quest.state_ = data::QuestData::STATE_CHALLENGE;
    data::TourData& tour = quest.Tour();
    tour.progress_ = data::TourData::ProgressStates::Arrived;
    tour.airplane_ = plane->GetPlane();
    tour.city_ = flight->city_;
    flight->questId_ = kSchoolTrip;
    S::SetChallengeQuest(kSchoolTrip);
    const Ref<Human> guide = Booked(tour.members_[0][0], flight),
                     member = Booked(tour.members_[1][0], flight);
    guide->inviteQuestId_ = member->inviteQuestId_ = kSchoolTrip;
    // Without the check-in he has to join the line, and the wait in front of his tasks keeps him
    // there for the given hours.
    member->flag_ &= ~Human::FLAG_CHECK_IN;
    member->task_().AddWait(GetParam() * kHour);

    ASSERT_TRUE(UntilGone(guide));
    const int64_t money = S::Money();
    // The limit is a whole day, as the aircraft waits for the party far beyond its hour of
    // departure.
    ASSERT_TRUE(Until([&] { return plane->IsDisposed(); }, 24 * kHour));
    // In time, the party flies and the request goes on. Too late, the aircraft leaves without him,
    // the request falls back to where it can be accepted again, and the tour keeps its progress.
    EXPECT_EQ(member->Check(Human::FLAG_BOARDING), isInTime);
    EXPECT_EQ(quest.state_, isInTime ? data::QuestData::STATE_CHALLENGE : data::QuestData::STATE_FINDED);
    EXPECT_EQ(tour.progress_,
              isInTime ? data::TourData::ProgressStates::Depatured : data::TourData::ProgressStates::Arrived);
    EXPECT_EQ(app().CheckAlreadyEvent(data::EventData::ID_TOUR_MISSED), !isInTime);
    // The cost is paid back only when the tour is missed. Other income may be added to it, hence
    // the comparison with at least.
    EXPECT_EQ(S::Money() >= money + quest.cost_, !isInTime);
    // The flight back is entered at the departure and stands last. It carries the quest only when
    // the party is really aboard, otherwise -1.
    EXPECT_EQ(app().arriveTimeTable_.back()->questId_, isInTime ? kSchoolTrip : -1);
}
INSTANTIATE_TEST_SUITE_P(Aircraft, RequestedTour, testing::Values(6, 24));

// One way of coming home: with or without a bus, what goes wrong on the way, and how many of the
// party must be indoors when the result is told.
struct Homecoming {
    bool byBus;
    enum { kSmooth, kReload, kLastIsLost, kBusIsLost } course;
    int32_t asked;
};

class PartyOnItsWayHome : public Aircraft {
protected:
    static constexpr int32_t kGrandTour = 69;

    // How many of the party were through the door each time that its result was told.
    struct Results : Listener {
        void TellRequestedTourResult(data::QuestData& quest, Human&) override {
            // Each telling adds a new number, so the length of the list shows how often it
            // happened and the numbers show how many had come in.
            asked.push_back(0);
            for (const Ref<Human>& agent : app().world_->GetObjects<Human>())
                asked.back() += IsCustomer(*agent) && agent->inviteQuestId_ == quest.id_ && IsIndoors(*agent);
        }
        std::vector<int32_t> asked;
    };

    // Brings the party back on an aircraft of ours that has just appeared. The jet and the good
    // stand belong together for the bus, the light one and a mood of 0 for walking. The quest has
    // to be under way and its tour returning before the aircraft appears.
    static data::QuestData& ComeHome(bool byBus) {
        const int32_t model = byBus ? kJet : kLight;
        OnApron(M::ID_HANGAR, 36);
        OnApron(M::ID_SPOT, 28)->mood_ = byBus ? kMoodForBus : 0;
        data::QuestData& quest = data::QuestData::Get(kGrandTour);
        quest.state_ = data::QuestData::STATE_CHALLENGE;
        quest.Tour().progress_ = data::TourData::ProgressStates::Return;
        S::SetChallengeQuest(kGrandTour);
        const Ref<TimeTable> arrival = Arrival(model);
        arrival->airlineCompany_ = &AirlineData::My();
        arrival->plane_ = app().RegistAirplane(AirplaneData::Get(model), AirlineData::My());
        arrival->questId_ = kGrandTour;
        app().AppearPlane(arrival, runway());
        return quest;
    }
};

class ReturningTour : public PartyOnItsWayHome, public testing::WithParamInterface<Homecoming> {};

TEST_P(ReturningTour, IsJudgedOnceWhenItsLastMemberComes) {
    const auto& [byBus, course, asked] = GetParam();
    Results results;
    data::QuestData& quest = ComeHome(byBus);
    const auto memberOffBoard = [&](int32_t member) {
        return Await(Human::TYPE_CUSTOMER, quest.Tour().members_[member][0]);
    };
    // The members get out in their order. When the bus is to be lost, the wait ends with the
    // second of four, so two are outside and two go with the bus. In the other courses it ends
    // with the last.
    const Ref<Human> latest = memberOffBoard(course == Homecoming::kBusIsLost ? 1 : 3);
    if (course == Homecoming::kReload) SaveAndLoad();
    if (course == Homecoming::kLastIsLost) latest->Dispose();
    if (course == Homecoming::kBusIsLost) Find(Human::TYPE_VEHICLE, VehicleData::ID_PASSENGER_BUS)->Dispose();
    // The last member is outside but not yet through the door, so it must still be too early for a
    // result.
    EXPECT_THAT(results.asked, testing::IsEmpty());
    EXPECT_TRUE(Until([&] { return !results.asked.empty(); }, 2 * kHour)) << Everyone();
    // Another hour passes so that a second telling would show up. ElementsAre accepts exactly one
    // entry.
    Until([] { return false; }, kHour);
    EXPECT_THAT(results.asked, testing::ElementsAre(asked));
    EXPECT_EQ(quest.state_, data::QuestData::STATE_CHALLENGE);
}
INSTANTIATE_TEST_SUITE_P(
    Aircraft, ReturningTour,
    testing::Values(Homecoming{false, Homecoming::kSmooth, 4}, Homecoming{false, Homecoming::kReload, 4},
                    Homecoming{false, Homecoming::kLastIsLost, 3}, Homecoming{true, Homecoming::kSmooth, 4},
                    Homecoming{true, Homecoming::kReload, 4}, Homecoming{true, Homecoming::kBusIsLost, 2}));

TEST_F(PartyOnItsWayHome, IsNotWaitedForWhenNobodyIsLeftOfIt) {
    Results results;
    const data::QuestData& quest = ComeHome(true);
    const int64_t money = S::Money();
    // The bus is removed while the party is in it. With nobody left there is no result to tell:
    // the request is called off at once and its cost is paid back.
    Await(Human::TYPE_VEHICLE, VehicleData::ID_PASSENGER_BUS)->Dispose();
    EXPECT_EQ(quest.state_, data::QuestData::STATE_FINDED);
    EXPECT_EQ(S::Money(), money + quest.GetCost());
    EXPECT_THAT(results.asked, testing::IsEmpty());
}

TEST_F(Aircraft, TheOneOfAPartyThatWasCalledOffTakesItsNextFlight) {
    OnApron(M::ID_SPOT, 28);
    OnApron(M::ID_HANGAR, 36);
    const Ref<Human> plane = Deliver(kLight);
    data::QuestData& quest = data::QuestData::Get(60);
    quest.state_ = data::QuestData::STATE_CHALLENGE;
    const Ref<TimeTable> tour = OwnDeparture(*plane, 4);
    tour->questId_ = quest.id_;
    // The aircraft has to be boarding for the tour already. Calling it off later must free it from
    // a flight that has begun, not from one that was only planned.
    ASSERT_TRUE(UntilAt(plane, HumanTask::ID_BOARDING_IDLE));
    quest.CallOff(data::EventData::ID_GUESTS_LOST);
    const Ref<TimeTable> next = OwnDeparture(*plane, 8);
    ASSERT_TRUE(UntilGone(plane));
    EXPECT_EQ(next->state_, States::Departed);
    EXPECT_EQ(tour->state_, States::Canceled);
}

TEST_F(Aircraft, WhatIsLeftOfAPartyFliesWithoutHarmToItsNextAttempt) {
    OnApron(M::ID_SPOT, 28);
    OnApron(M::ID_HANGAR, 36);
    const Ref<Human> plane = Deliver(kLight);
    data::QuestData& quest = data::QuestData::Get(60);
    const Ref<TimeTable> flight = OwnDeparture(*plane, 4);
    flight->questId_ = quest.id_;
    quest.state_ = data::QuestData::STATE_CHALLENGE;
    for (const auto& member : quest.Tour().members_) {
        const Ref<Human> passenger = Booked(member[0], flight);
        passenger->inviteQuestId_ = quest.id_;
        // Six hours are longer than the four until the departure, so nobody has boarded when the
        // last member is lost.
        passenger->task_().AddWait(6 * kHour);
    }
    ASSERT_TRUE(Until([&] { return flight->state_ == States::Boarding; }));
    flight->passengerList_.back()->human_->Dispose();
    EXPECT_EQ(quest.state_, data::QuestData::STATE_FINDED);

    quest.state_ = data::QuestData::STATE_CHALLENGE;  // the player asks them again at once
    // The members that are left still carry the id of the quest, which is under way again. Their
    // flight must not count as the new attempt, so the request stays as it is and the flight back
    // carries -1.
    ASSERT_TRUE(UntilGone(plane));
    EXPECT_TRUE(flight->passengerList_.front()->isBoarding_);
    EXPECT_EQ(quest.state_, data::QuestData::STATE_CHALLENGE);
    EXPECT_EQ(app().arriveTimeTable_.back()->questId_, -1);
}

TEST_F(Aircraft, HelicoptersAndBalloonsNeedNoRunway) {
    OnApron(M::ID_SPOT, 28);
    const Ref<Human> visitor = Land(kHelicopter, {kBaker});
    Watch(visitor);
    // The runway stays free from the start, as this visitor goes straight from the air to the
    // stand. The chain has no taxiing in it, neither before the landing nor before the take-off.
    EXPECT_FALSE(runway().usingPlane_);
    ASSERT_TRUE(UntilGone(visitor));
    EXPECT_EQ(ChainOf(visitor), "FLY WAIT:10 GO_SPOT DIR FLY MARSHALLER_CHANGE:4 " + kSink +
                                    " STATE:5 PAY_LANDING_FEE GET_OFF SET_BEACON:-1 BOARDING_IDLE"
                                    " WAIT:20 PROP_SPEED:50 WAIT:20 PROP_SPEED:100 TAKEOFF");

    // Both deliveries stay, so each needs a hangar of its own.
    OnApron(M::ID_HANGAR, 34);
    OnApron(M::ID_HANGAR, 36);
    EXPECT_THAT(ChainOf(Deliver(kBalloon)), StartsWith("FLY WAIT:10 GO_HANGAR DIR FLY " + kSink));
    // A delivered helicopter first comes down and rises again before it flies on to its hangar,
    // while the balloon goes there directly. Neither may hold the runway for it.
    EXPECT_THAT(ChainOf(Deliver(kHelicopter)),
                StartsWith("FLY LANDING PROP_SPEED:100 ASCEND DIR FLY " + kSink));
    EXPECT_EQ(app().airplanes_.size(), 2u);
    EXPECT_FALSE(runway().usingPlane_);
}

TEST_F(Aircraft, TwoThatLeaveTogetherKeepApartAndTakeTheRunwayInTurn) {
    std::vector<Ref<Human>> planes;
    for (const int32_t xi : {28, 32}) {
        OnApron(M::ID_SPOT, xi);
        ASSERT_TRUE(UntilIdle(planes.emplace_back(Land(kLight))));
    }
    // Both are at their stands and now leave at the same time, so they have to sort out the way
    // and the runway between themselves.
    planes[0]->plan_->time_ = planes[1]->plan_->time_;
    float nearest = 1000;
    ASSERT_TRUE(Until([&] {
        // Only the time when both are on the map counts. The position of one that has gone would
        // spoil the smallest distance.
        if (!planes[0]->IsDisposed() && !planes[1]->IsDisposed())
            nearest = std::min(nearest, WayTo(planes[0]->Position, planes[1]->Position).Length());
        // As long as the first is on the ground, the two must not both be faster than 5. Otherwise
        // they would share the runway for their take-offs.
        EXPECT_FALSE(planes[1]->rapid_ > 5 && planes[0]->rapid_ > 5 && planes[0]->Position.H == 0);
        return AirfieldIsClear();
    }));
    EXPECT_GT(nearest, ModelOf(*planes[0]).radius_);
    EXPECT_EQ(runway().busy_, 0);
}

TEST_F(Aircraft, AnArrivalHoldsUntilTheOneAheadHasLeftTheRunway) {
    OnApron(M::ID_SPOT, 28);
    OnApron(M::ID_SPOT, 32);
    const Ref<Human> first = Land(kLight);
    const Ref<TimeTable> next = Arrival(kJet);
    const auto isLetIn = [&] {
        app().ProgressTime(0);
        return next->appear_;
    };
    // Sixty steps are too few for the first to get off the runway, so the next has to be marked as
    // holding and must not appear.
    EXPECT_FALSE(Until(isLetIn, 60));
    EXPECT_TRUE(next->holding_);
    ASSERT_TRUE(Until(isLetIn));
    // It is let in as soon as the first taxis and has left the runway, not only when that one has
    // reached its stand.
    EXPECT_EQ(first->task_().FirstId(), HumanTask::ID_TAXING);
    EXPECT_NE(ModelUnder(*first), M::ID_RUNWAY);

    const Ref<Human> second = app().GetAirplaneObject(next);
    ASSERT_TRUE(UntilIdle(second));
    EXPECT_NE(second->home_, first->home_);
}

TEST_F(Aircraft, AnInvitedGuestPaysNoFeeAndHisAircraftStaysTheNight) {
    OnApron(M::ID_SPOT, 28);
    data::QuestData& request = *data::QuestData::data().FirstWhere([](const data::QuestData& one) {
        return one.type_ == data::QuestData::Types::Invite && one.planeId_ != -1;
    });
    request.Guest().city_ = Departure(48, true)->city_->id_;  // a foreigner, before a counter that is new
    Place(M::ID_IMMIGRATION, 34, 36);
    const Ref<TimeTable> arrival = app().AddInvitePlan(request, S::Gametime());
    const Ref<Human> plane = app().AppearPlane(arrival, runway());
    Watch(plane);
    ASSERT_TRUE(UntilIdle(plane));
    // PAY_LANDING_FEE would stand between these two tasks for an ordinary visitor.
    EXPECT_THAT(ChainOf(plane), HasSubstr("STATE:5 GET_OFF"));
    EXPECT_EQ(plane->plan_->time_, AppData::GetGameTime(1, 7, 12));
    // The guest is booked for the departure as a passenger in transit, so the aircraft has to wait
    // for him until then.
    ASSERT_EQ(plane->plan_->passengerList_.size(), 1u);
    EXPECT_EQ(plane->plan_->passengerList_[0]->human_->inviteQuestId_, request.id_);
    EXPECT_EQ(plane->plan_->passengerList_[0]->human_->customerType_, CustomerTypes::Transit);
}

TEST_F(Aircraft, BackFromACityThatIsAllFriendsItsFindsComeAsMessages) {
    OnApron(M::ID_SPOT, 28);
    const Ref<Airplane> record = app().RegistAirplane(AirplaneData::Get(kLight), AirlineData::My());
    const Ref<TimeTable> arrival = Arrival(kLight);
    arrival->airlineCompany_ = &AirlineData::My();
    arrival->plane_ = record;
    // This city has no more friends to win, so no report opens, and the finds need another way to
    // the player.
    arrival->city_->checkedFriendMax_ = true;
    record->lastCruiseProfit_ = 700;
    record->tourResult_ = New<TourismResult>();
    record->tourResult_->city_ = arrival->city_->id_;
    record->tourResult_->pickItems_ = {ui::DataPack::Make(data::ItemData::Get(0), 300),
                                       ui::DataPack::Make(M::Get(M::ID_BENCH))};
    component::PopupMessage::ClearAll();
    ASSERT_TRUE(UntilIdle(app().AppearPlane(arrival, runway())));
    EXPECT_FALSE(record->tourResult_);
    // The profit of the last cruise is booked when the aircraft is back. Nobody was aboard, so the
    // money must not depend on counted passengers.
    EXPECT_EQ(app().dayReport_()->ticketProfit_, 700);
    EXPECT_EQ(app().dayReport_()->passengerNum_, 0);
    component::PopupMessage::Clear();  // leaves those that bring something
    // There is one message for each pack, so the 300 of the item come as one and the bench as the
    // other.
    EXPECT_EQ(component::PopupMessage::Count(), 2);
}

// Its report tells how the members liked it, and has no place for that.
TEST_F(Aircraft, BackFromARequestedTourItsFindsComeAsMessages) {
    OnApron(M::ID_SPOT, 28);
    const Ref<TimeTable> arrival = Arrival(kLight);
    arrival->airlineCompany_ = &AirlineData::My();
    const auto isTour = [](const auto& request) { return request.type_ == data::QuestData::Types::Tour; };
    // The quest makes this a requested tour. The city isn't marked as all friends here, so the
    // message has to come from the quest alone.
    arrival->questId_ = data::QuestData::data().FirstWhere(isTour)->id_;
    const Ref<Airplane> record = arrival->plane_ =
        app().RegistAirplane(AirplaneData::Get(kLight), AirlineData::My());
    record->tourResult_ = New<TourismResult>();
    record->tourResult_->city_ = arrival->city_->id_;
    record->tourResult_->pickItems_ = {ui::DataPack::Make(M::Get(M::ID_BENCH))};
    component::PopupMessage::ClearAll();
    ASSERT_TRUE(UntilIdle(app().AppearPlane(arrival, runway())));
    EXPECT_FALSE(record->tourResult_);
    component::PopupMessage::Clear();  // leaves those that bring something
    EXPECT_EQ(component::PopupMessage::Count(), 1);
}

TEST_F(Aircraft, WithoutAStandItWaitsOnTheRunwayAndMakesRoomForOneThatHolds) {
    const Ref<Human> plane = Land(kLight, {kBaker});
    const Ref<TimeTable> turnedAway = plane->plan_;
    // Having no stand, it stops on the runway and keeps it. As long as no other flight holds, it
    // may stay there, and two hours change nothing.
    ASSERT_TRUE(UntilAt(plane, HumanTask::ID_SPOT_WAITING));
    EXPECT_FALSE(Until(AirfieldIsClear, 2 * kHour));
    const auto notice = component::PopupMessage::Get(u"spot");
    ASSERT_TRUE(notice);
    const Ref<map::Building> stand =
        airport().Build(M::ID_SPOT, 40, 26, 0).Building();  // away from all apron
    // The notice follows the cause. While the stand is being built it says that stands are short.
    // When the stand is ready but touches no apron, it names the apron instead.
    for (const String& lacking : {String(u"不足"), String(u"エプロン")}) {
        Until([] { return false; }, 20);
        EXPECT_TRUE(notice->Text.Contains(lacking));
        if (stand->IsConstructing()) stand->CompleteWorking();
    }

    const Ref<TimeTable> next = Arrival(kLight);
    // An arrival that holds makes the waiting aircraft give up. Its flight is cancelled, and the
    // runway becomes free for the one in the air.
    next->holding_ = true;
    ASSERT_TRUE(Until(AirfieldIsClear, kHour));
    EXPECT_EQ(turnedAway->state_, States::Canceled);

    // An aircraft that had to circle comes from a place ten minutes away.
    const Ref<Human> second = app().AppearPlane(next, runway());
    EXPECT_NEAR(WayTo(second->Position, TargetOf(*second->task_().First())).Length(), 30 * 9, 0.1);
    ASSERT_TRUE(UntilAt(second, HumanTask::ID_SPOT_WAITING));
    // The second waits on the runway in the same way, but now it gets a stand on the apron and
    // goes there, which frees the runway without a cancellation.
    OnApron(M::ID_SPOT, 28);
    EXPECT_TRUE(UntilAt(second, HumanTask::ID_BOARDING_IDLE));
    EXPECT_FALSE(runway().usingPlane_);
}

TEST_F(Aircraft, OneThatCannotLeaveTriesAgainAndACancelledOneDoesNotStay) {
    OnApron(M::ID_SPOT, 28);
    const Ref<Human> plane = Land(kLight);
    ASSERT_TRUE(UntilIdle(plane));
    // The values are copied before the runway is destroyed, as they are needed to build the same
    // one again.
    const auto [pattern, end] = std::pair(runway().pattern_, runway().end_);
    airport().Destruct(runway());
    // The cancelled aircraft wants to leave but has no runway to go to. It has to stay and keep
    // trying, which reserveGoRunway_ above 0 shows.
    plane->plan_->ChangeState(States::Canceled);
    EXPECT_FALSE(Until(AirfieldIsClear, kHour));
    EXPECT_GT(plane->reserveGoRunway_, 0);

    airport().BuildRunway(pattern, end);
    EXPECT_TRUE(Until(AirfieldIsClear, 3 * kHour));
    // The stand has to be free again as well, not only the airfield.
    EXPECT_EQ(app().GetVacantSpots().size(), 1u);
}

TEST_F(Aircraft, ADeliveryThatLosesItsRunwayIsOrderedAgainAndOneThatLosesItsHangarTakesAnother) {
    const Ref<map::Building> near = OnApron(M::ID_HANGAR, 36), far = OnApron(M::ID_HANGAR, 24);
    Ref<Human> plane = app().BuyAirplane(kLight);
    // On the ground, but not yet off the runway. If the runway goes now, the delivery fails and
    // the model is put back on order.
    ASSERT_TRUE(Until([&] { return plane->Position.H == 0; }));
    const auto [pattern, end] = std::pair(runway().pattern_, runway().end_);
    airport().Destruct(runway());
    ASSERT_TRUE(UntilGone(plane));
    EXPECT_EQ(S::BuyPlaneReserved(), kLight);

    airport().BuildRunway(pattern, end);
    // The order is cleared by hand so that only the purchase in the next line brings an aircraft.
    S::SetBuyPlaneReserved(-1);
    plane = app().BuyAirplane(kLight);
    ASSERT_TRUE(UntilAt(plane, HumanTask::ID_TAXING));
    // The hangar is already chosen while the aircraft taxis. Taking this one away forces a second
    // choice on the way, and there must still be just one record.
    ASSERT_EQ(plane->hangar_, near);
    Demolish(near);
    ASSERT_TRUE(UntilIdle(plane));
    ASSERT_EQ(app().airplanes_.size(), 1u);
    EXPECT_EQ(Under(*plane, M::ID_HANGAR), far);
    plane->isDelivery_ = true;  // as long as it isn't presented
    S::SetDeliverPlane(kLight);
    ui::flights::Sell(app().airplanes_[0]);
    EXPECT_EQ(S::BuyPlaneReserved(), -1) << "what is sold doesn't come again";
}

TEST_F(Aircraft, ADeliveryThatFindsNoHangarIsHandedOverOnAStand) {
    const Ref<map::Building> stand = OnApron(M::ID_SPOT, 28);
    const Ref<Human> plane = app().BuyAirplane(kLight);
    // The record exists only after the delivery is done, so this waits for the handing over.
    ASSERT_TRUE(Until([&] { return plane->GetPlane() != nullptr; }));
    EXPECT_EQ(Under(*plane, M::ID_SPOT), stand);

    const Ref<map::Building> hangar = OnApron(M::ID_HANGAR, 36);
    // It moves over as soon as a hangar is there. The count of 1 shows that this isn't a second
    // delivery.
    EXPECT_TRUE(Until([&] { return Under(*plane, M::ID_HANGAR) == hangar; }));
    EXPECT_EQ(app().airplanes_.size(), 1u);
}

TEST_F(Aircraft, AHangarIsKeptForTheModelInTheLaboratoryUnlessABoughtOneIsHere) {
    const Ref<map::Building> hangar = OnApron(M::ID_HANGAR, 36);
    EXPECT_TRUE(app().HasHangarForAnother());
    // The only hangar is now kept for the model under research. Another purchase has to wait, and
    // the hangar itself may not be removed.
    data::ItemData::planeItems_.at(0)->ChangeState(data::ItemData::STATE_RESEARCH);
    EXPECT_FALSE(app().HasHangarForAnother());
    EXPECT_EQ(form::build::WhyNeeded(*hangar), form::build::Refusal::HangarsNeeded);

    const Ref<Airplane> bought = Deliver(kLight)->GetPlane();  // as older versions sold it
    ASSERT_TRUE(bought);
    EXPECT_EQ(bought->hangar_, hangar);
}

TEST_F(Aircraft, EachKindOfRunwayServes) {
    // On cleared land: its last cell, a piece of apron, and the stand behind that.
    constexpr struct {
        Location end, apron, stand;
    } kKinds[RunWay::kPatterns] = {{{19, 7}, {18, 9}, {18, 11}},
                                   {{19, 11}, {18, 7}, {18, 5}},
                                   {{11, 19}, {7, 6}, {5, 6}},
                                   {{7, 19}, {9, 6}, {11, 6}}};
    for (int32_t pattern = 0; const auto& [end, apron, stand] : kKinds) {
        SCOPED_TRACE(pattern);
        SetTime(2, 1 + pattern, 7);
        airport().Destruct(runway());
        {
            // The changes to the map belong to one batch. The braces end it before the aircraft
            // lands, so that it finds the finished airport.
            const GameMap::Batch batch(airport());
            for (const auto [x, y] : map::CellsOf({2, 2, 20, 20}))
                airport().Destruct(airport().GetMapchip(x, y), false);
            // The pattern is counted up only here, after SetTime and the trace have used the old
            // number.
            airport().BuildRunway(pattern++, end);
            Place(M::ID_APRON, apron.Xi, apron.Yi);
            Place(M::ID_SPOT, stand.Xi, stand.Yi);
        }
        const Ref<Human> plane = Land(kJet);
        ASSERT_TRUE(UntilAt(plane, HumanTask::ID_TAXING)) << Everyone();
        const PointF heading = Dir::GetIsometricOffset(runway().GetDirect()).Normalize();
        // The product measures the distance along the runway only. Near 0 the aircraft starts to
        // taxi level with the exit, neither short of it nor past it.
        EXPECT_NEAR(heading.Dot(WayTo(plane->Position, runway().exit_)), 0, 6);
        ASSERT_TRUE(UntilIdle(plane)) << Everyone();
        ASSERT_TRUE(UntilAt(plane, HumanTask::ID_TAKEOFF)) << Everyone();
        // The first moment in the air has to be above the runway still, so the run was long enough
        // for the take-off.
        ASSERT_TRUE(Until([&] { return plane->Position.H > 0; }));
        EXPECT_EQ(ModelUnder(*plane), M::ID_RUNWAY);
        EXPECT_TRUE(Until(AirfieldIsClear, kHour));
    }
}

// Something happens at one moment after another of a jet's whole visit.
class Upheaval : public Aircraft, public testing::WithParamInterface<int32_t> {
public:
    // The parameter is otherwise the id of a chip model, and the negative number keeps this case
    // apart from those.
    enum : int32_t { kSaveAndLoad = -1 };

protected:
    static void Strike(int32_t what) {
        if (what == kSaveAndLoad) return SaveAndLoad();
        if (what == M::ID_RUNWAY) {
            const auto [pattern, end] = std::pair(runway().pattern_, runway().end_);
            airport().Destruct(runway());
            Until([] { return false; }, kHour);
            airport().BuildRunway(pattern, end);
            return;
        }
        // The reference keeps the building readable after it is demolished, so the same model can
        // be put back at its place an hour later. The frame is read beforehand.
        const Ref<map::Building> victim = airport().GetModelList(what).at(0);
        const int32_t frame = victim->Frame();
        Demolish(victim);
        Until([] { return false; }, kHour);
        airport().BuildAtOnce(what, victim->xi_, victim->yi_, frame);
    }
};

TEST_P(Upheaval, LeavesNothingHeld) {
    OnApron(M::ID_SPOT, 24);
    // Sixteen visits are struck, at the steps 20, 130 and so on up to 1670, from the approach to
    // well after the landing.
    for (int32_t day = 1, moment = 20; moment < 1700; day++, moment += 110) {
        SCOPED_TRACE(moment);
        SetTime(2, day, 7);
        // Odd days have the bus and even ones don't. The stand is looked up each time, because a
        // strike may have replaced it.
        airport().GetModelList(M::ID_SPOT).at(0)->mood_ = day % 2 * kMoodForBus;
        Land(kJet, {kBaker, kStudent});
        Until([] { return false; }, moment);
        Strike(GetParam());
        ASSERT_TRUE(Until(AirfieldIsClear, 16 * kHour)) << Everyone();
        EXPECT_EQ(app().GetVacantSpots().size(), 1u);
        // People may be left over but none as a rider, since no vehicle is there to let them out.
        // They are removed so that the next visit begins without them.
        for (const Ref<Human>& left : app().world_->GetObjects<Human>()) {
            EXPECT_NE(left->state_, Human::STATE_RIDE);
            left->Dispose();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Aircraft, Upheaval,
                         testing::Values(Upheaval::kSaveAndLoad, ChipModel::ID_RUNWAY, ChipModel::ID_SPOT,
                                         ChipModel::ID_BOARDING_GATE, ChipModel::ID_BOARDING_EXIT));

// Something happens at one moment after another while our aircraft comes home from a tour and leaves for the
// next one.
class OurFlight : public Upheaval {
public:
    // -1 is already the plain save and load of the base class.
    enum : int32_t { kMidnightAndLoad = -2, kRunwayMoved = -3 };

protected:
    OurFlight() {
        S::SetMakeTimetable(0);
        OnApron(M::ID_SPOT, 24);
        OnApron(M::ID_SPOT, 32);
        OnApron(M::ID_HANGAR, 28);
        app().RegistAirplane(AirplaneData::Get(kLight), AirlineData::My());
    }

    // This hides the function of the base class and passes on what it doesn't know itself.
    static void Strike(int32_t what) {
        if (what == kMidnightAndLoad) {
            app().MakeTimeTable();
            SaveAndLoad();
        } else if (what == kRunwayMoved) {
            // An even column moves up by one and an odd one down by one, so 10 becomes 11 and then
            // 10 again. The runway swings between two places and doesn't wander off over the days.
            const int32_t aside = runway().end_.Xi % 2 == 0 ? 1 : -1;
            form::build::Move(runway(), runway().pattern_, runway().end_ + Location(aside, 0));
        } else {
            Upheaval::Strike(what);
        }
    }
    // A baker is on board who knows the neighbouring city.
    static Ref<TimeTable> Return() {
        // The record is fetched from the app each time, because a load in between makes new ones.
        const Ref<Airplane>& record = app().airplanes_.at(0);
        const Ref<TimeTable> arrival = Arrival(kLight);
        arrival->airlineCompany_ = &AirlineData::My();
        arrival->plane_ = record;
        arrival->city_->checkedFriendMax_ = true;
        arrival->crew_ = {&data::Character::Get(kBaker)};
        // The record is set back from the flight on which the day before ended. Otherwise HasLeft
        // would be true at once.
        record->ChangeState(Airplane::STATE_AIRPORT);
        record->tourResult_ = New<TourismResult>();
        record->tourResult_->city_ = arrival->city_->id_;
        return arrival;
    }
    // Lets in what is due and then asks the record, so it works as a condition for Until and
    // doesn't need the aircraft on the map.
    static bool HasLeft() {
        app().ProgressTime(0);
        return app().airplanes_.at(0)->state_ == Airplane::STATE_FLIGHT;
    }
};

TEST_P(OurFlight, BringsEverybodyHomeAndTakesTheNextThere) {
    for (int32_t day = 1, moment = 20; moment < 1500; day++, moment += 90) {
        SCOPED_TRACE(moment);
        SetTime(3, day, 9);
        // The flights of the day before are removed, so that only the two made here can be served.
        app().arriveTimeTable_.clear();
        app().depatureTimeTable_.clear();
        app().AppearPlane(Return(), runway());
        const Ref<TimeTable> next = Departure(6);
        next->airlineCompany_ = &AirlineData::My();
        next->plane_ = app().airplanes_.at(0);
        Booked(kFisherman, next);
        // Seventeen moments are tried, from 20 to 1460. If the aircraft has left before the moment
        // comes, the strike follows its departure directly.
        Until(HasLeft, moment);
        Strike(GetParam());
        ASSERT_TRUE(Until(HasLeft, 30 * kHour)) << Everyone();
        const Ref<Airplane>& record = app().airplanes_.at(0);
        EXPECT_FALSE(record->tourResult_);
        // Exactly the fisherman may be aboard. The baker would mean that somebody wasn't let out,
        // and an empty list that the aircraft left without its passenger.
        EXPECT_THAT(record->crews_, testing::ElementsAre(kFisherman)) << Everyone();
        for (const Ref<Human>& left : app().world_->GetObjects<Human>())
            left->Dispose();
    }
}

INSTANTIATE_TEST_SUITE_P(Aircraft, OurFlight,
                         testing::Values(OurFlight::kMidnightAndLoad, OurFlight::kRunwayMoved,
                                         ChipModel::ID_RUNWAY, ChipModel::ID_SPOT, ChipModel::ID_HANGAR,
                                         ChipModel::ID_BOARDING_GATE));

TEST_F(Aircraft, VehiclesServeItFromBothSides) {
    const auto plane = New<Human>(RefTo(&airport()), Human::TYPE_PLANE, kLight);
    plane->Position = {100, 100};
    plane->dir_ = Dir::RIGHT;
    // The points are offsets from the aircraft's place at 100, 100. To the right the fuel truck
    // stands at 28 across and -4 down, and for DOWN the first is mirrored to -28, which gives 72.
    EXPECT_EQ(plane->GetFuelPoint(), Point(128, 96));
    EXPECT_EQ(plane->GetBaggagePoint(), Point(78, 107));
    EXPECT_EQ(plane->GetBusPoint(), Point(72, 110));
    EXPECT_EQ(plane->GetTowingPoint(), Point(110, 105));
    plane->dir_ = Dir::DOWN;
    EXPECT_EQ(plane->GetFuelPoint(), Point(72, 96));
}

}  // namespace
}  // namespace tarnwick::game::airside
