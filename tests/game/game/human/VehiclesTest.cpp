// Cars, their car park, and the ship.
#include "game/map/building/grounds/Parking.h"
#include "tests/game/game/human/AirsideFixture.h"

namespace tarnwick::game::airside {
namespace {

using map::building::Parking;

// The car park and its barrier state are looked up afresh at each call, since loading or
// rebuilding replaces them. Don't keep the reference from lot() across either, and build a car
// park first, as at(0) throws without one.
class Vehicles : public AirsideFixture {
protected:
    static constexpr int32_t kCar = 4;

    static void BuildCarPark() { airport().BuildParking(M::Get(M::ID_PARKING), 0, {22, 40}); }
    static Ref<map::Building> CarPark() { return airport().GetModelList(M::ID_PARKING).at(0); }
    static Parking& lot() { return *CarPark()->GetExtension<Parking>(); }

    // Returns the car, which is a Human too. The driver appears as a customer of his own once it
    // has parked.
    static Ref<Human> Drive() {
        const Ref<Reserver> booking = Booking({kBaker}, nullptr);
        booking->vehicleId_ = kCar;
        return app().AppearCustomer(booking, false);
    }
    static void DriveInColumn(int32_t cars) {
        for (; cars > 0; cars--) {
            Drive();
            Step(20);
        }
    }
    static bool AllHaveLeft() { return Agents() == 0; }
};

TEST_F(Vehicles, ACarParksAndLeavesWithItsDriver) {
    BuildCarPark();
    Ref<Human> car = Drive();
    Watch(car);
    ASSERT_TRUE(UntilGone(car));
    EXPECT_EQ(ChainOf(car), "CAR_MOVE PARKING_IN:0 ROUTE DIR PARKING_IN:1");
    const Ref<Human> driver = Find(Human::TYPE_CUSTOMER, kBaker);
    ASSERT_TRUE(driver);
    // Exactly one place is taken in his name, so he neither lacks one nor blocks two.
    EXPECT_EQ(std::ranges::count(lot().drivers_, driver), 1);
    EXPECT_EQ(app().dayReport_()->guests_, 1);
    EXPECT_FALSE(lot().enterLock_);

    S::SetCustomerPositiveness(0);
    // The car that leaves is a new object, so it has to be found and watched again.
    car = Await(Human::TYPE_VEHICLE, kCar);
    EXPECT_TRUE(driver->IsDisposed());
    EXPECT_TRUE(lot().exitLock_);
    Watch(car);
    ASSERT_TRUE(UntilGone(car));
    EXPECT_THAT(ChainOf(car),
                testing::EndsWith("DIR PARKING_OUT:1 CAR_MOVE PARKING_OUT:2 CAR_MOVE DIR ROUTE REMOVE"));
    const auto& road = *airport().entryPoints_[GameMap::kByRoad].at(0);
    EXPECT_LT(WayTo(car->Position, road.GetExitPosition(nullptr)).Length(), 10);
    EXPECT_EQ(lot().GetFullRatio(), 0);
    EXPECT_FALSE(lot().exitLock_);
}

TEST_F(Vehicles, CarsQueueAtADistanceAndDriveOnWhenAllPlacesAreTaken) {
    BuildCarPark();
    // Locked by hand, the barrier stops the first car and makes the second queue behind it.
    lot().enterLock_ = true;
    const Ref<Human> first = Drive();
    Step(20);
    const Ref<Human> second = Drive();
    Step(2 * kHour);
    EXPECT_NEAR(WayTo(second->Position, first->Position).Length(), 60, 3);

    // One stranger fills every place, so the waiting cars must give up and drive on. The lock set
    // by hand has to be released along the way.
    std::ranges::fill(lot().drivers_, New<Human>(RefTo(&airport())));
    EXPECT_TRUE(Until(AllHaveLeft, 2 * kHour));
    EXPECT_FALSE(lot().enterLock_);
}

TEST_F(Vehicles, NoBarrierStaysLockedAndNoCarStandsForEver) {
    // Each upheaval strikes at six moments, from 40 to 890 in steps of 170, to meet the cars at
    // different stages of parking and leaving.
    const std::function<void()> upheavals[] = {
        SaveAndLoad,
        [] {
            // An hour passes without any car park before the new one is built.
            airport().DestructParking(airport().GetMapchip(CarPark()->xi_, CarPark()->yi_)), Step(kHour),
                BuildCarPark();
        },
        [] {
            // Loops over a copy, so that disposing cars can't disturb the loop if it changes the
            // list.
            for (const Ref<Human>& car : std::vector(airport().vehicles_))
                if (car->carSpeedMax_ != 0) car->Dispose();
        },
        [] { lot().Reset(); },
    };
    BuildCarPark();
    S::SetCustomerPositiveness(0);  // drivers don't stay long
    for (int32_t day = 1; const auto& upheaval : upheavals) {
        for (int32_t moment = 40; moment < 900; moment += 170) {
            SCOPED_TRACE(testing::Message() << day << " " << moment);
            SetTime(2, day++, 8);
            DriveInColumn(3);
            Step(moment);
            upheaval();
            ASSERT_TRUE(Until(AllHaveLeft, 16 * kHour)) << Everyone();
            EXPECT_FALSE(lot().enterLock_ || lot().exitLock_);
            EXPECT_EQ(lot().GetFullRatio(), 0);
        }
    }
}

TEST_F(Vehicles, TheShipCallsAtAFinishedPierAndItsPassengersWalkOn) {
    for (const int32_t id : {kBaker, kFisherman}) {
        data::Character::Get(id).ChangeState(data::Character::STATE_FINDED);
        data::Character::Get(id).repeater_ = 2;
    }
    // Still under construction, so the ship must not come yet.
    const Ref<map::Building> pier = airport().BuildPier()->Building();
    app().AppearShip();
    EXPECT_EQ(Agents(), 0);

    pier->CompleteWorking();
    // The finished pier has to be entered among the entry points before the ship is called again.
    airport().UpdateEntryPoints();
    app().AppearShip();
    const Ref<Human> ship = Find(Human::TYPE_VEHICLE, VehicleData::ID_WATER_BUS);
    ASSERT_TRUE(ship);
    Watch(ship);
    EXPECT_THAT(ship->crew_.size(), testing::AllOf(testing::Ge(4u), testing::Le(8u)));
    EXPECT_EQ(Await(Human::TYPE_CUSTOMER)->GetBuilding(), pier);
    ASSERT_TRUE(UntilGone(ship));
    EXPECT_EQ(ChainOf(ship), "CAR_MOVE WAIT:20 GET_OFF WAIT:20 CAR_MOVE REMOVE");
    EXPECT_TRUE(Until([] { return app().dayReport_()->guests_ > 0; }));
    S::SetCustomerPositiveness(0);
    EXPECT_TRUE(Until(AllHaveLeft, 16 * kHour)) << Everyone();
}

TEST_F(Vehicles, FollowersTrailTheirLeaderAndCloseUp) {
    const Ref<Human> leader = Enter(kBaker, CustomerTypes::Guest),
                     second = Enter(kFisherman, CustomerTypes::Guest),
                     third = Enter(kStudent, CustomerTypes::Guest);
    // Linked from the back on purpose: when the second starts to follow the leader, the third must
    // be passed on to him as well.
    third->SetTrack(second, Human::TrackPurposes::Group);
    second->SetTrack(leader, Human::TrackPurposes::Group);
    EXPECT_EQ(third->track_, leader);
    EXPECT_TRUE(third->GetTrackPoint().IsEmpty());

    // Positions are recorded by hand, one unit apart, so that a distance along the trail equals a
    // number of records.
    for (float x = 1; x <= 30; x++) {
        leader->Position = {x, 0};
        leader->RecordPosition();
    }
    // The leader is at 30 and the third in the group trails by 20 records, ten for each place.
    // When the second drops out, the third moves up to ten behind, at 20.
    EXPECT_EQ(third->GetTrackPoint().X, 10);
    second->SetTrack(nullptr, Human::TrackPurposes::Group);
    EXPECT_EQ(third->GetTrackPoint().X, 20);
}

}  // namespace
}  // namespace tarnwick::game::airside
