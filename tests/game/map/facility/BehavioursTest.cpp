// What the behaviours time, and their records.
#include "framework/map/data/ChipObject.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/ItemData.h"
#include "game/map/building/food/Bar.h"
#include "game/map/building/food/Cafe.h"
#include "game/map/building/food/Dining.h"
#include "game/map/building/food/Restaurant.h"
#include "game/map/building/food/Sushi.h"
#include "game/map/building/grounds/Forest.h"
#include "game/map/building/grounds/Parking.h"
#include "game/map/building/grounds/Spot.h"
#include "game/map/building/services/Bath.h"
#include "game/map/building/services/Labo.h"
#include "game/map/building/terminal/ArrivalCounter.h"
#include "game/map/building/terminal/BeltConveyor.h"
#include "game/map/building/terminal/BoardingExit.h"
#include "game/map/building/terminal/BoardingGate.h"
#include "game/map/building/terminal/CheckInCounter.h"
#include "game/map/building/terminal/Coinlocker.h"
#include "game/map/building/terminal/Entrance.h"
#include "game/map/building/terminal/SecurityCheck.h"
#include "game/ui/Fukidashi.h"
#include "tests/game/map/facility/FacilityFixture.h"

namespace tarnwick::map::building {
namespace {

using game::TimeTable;

// Checks facility behaviours one at a time: what they write and read back, and in which frame
// something happens. RoundTrip opens a facility, fills its behaviour and passes the bytes to fresh
// behaviours of the same building, first damaged through TryToRead, then whole through Read.
// Several timing tests set fields directly, step to the frame before a change and then take one
// step more, so that an event early or late by a frame fails. Arriving books a passenger on a new
// flight, which becomes the last in the arrival table.
class BehavioursTest : public FacilityFixture {
protected:
    static Ref<TimeTable::Passenger> Arriving() {
        const auto flight = app().arriveTimeTable_.emplace_back(New<TimeTable>());
        return flight->passengerList_.emplace_back(New<TimeTable::Passenger>(SomeCustomer()));
    }

    // A fresh one takes the record of one that was filled, and writes the same again. With any of its numbers
    // out of range it refuses the record, or goes on without harm.
    template <class T>
    static Ref<T> RoundTrip(size_t bytes, const std::function<void(T&)>& fill,
                            const Location& cell = kInHall) {
        SCOPED_TRACE(typeid(T).name());
        const auto written = Open<T>(cell);
        // Made anew for each reading, so that none starts from fields that a damaged record has
        // already filled.
        const auto fresh = [&] { return Cast<T>(written->Building().MakeExtension()); };
        fill(*written);
        const std::vector<uint8_t> record = Record(*written);
        EXPECT_EQ(record.size(), bytes);
        // Each byte in turn becomes 0x7F and then 0xFF, so a record of 20 bytes is tried in 40
        // damaged forms. In the leading byte of a number these make it huge or negative. A
        // behaviour that accepts such a record must still get through 31 frames.
        for (size_t at = 0; at < record.size(); at++) {
            for (const uint8_t hostile : {0x7F, 0xFF}) {
                std::vector<uint8_t> damaged = record;
                damaged[at] = hostile;
                if (const auto survivor = fresh(); TryToRead(*survivor, damaged)) Step(*survivor, 31);
            }
        }
        const auto read = fresh();
        Read(*read, record);
        EXPECT_EQ(Record(*read), record);
        return read;
    }

    // A thrown Exception counts as a proper refusal; anything else that is thrown passes through
    // and fails the test. Finish stands inside the try, so that a refusal at the end of the load
    // counts too.
    static bool TryToRead(Behaviour& behaviour, const std::vector<uint8_t>& record) {
        try {
            java::io::ByteArrayInputStream stream(Bytes::Of(record));
            StreamUtil::LoadScope load;
            behaviour.Deserialize(stream);
            load.Finish();
            return true;
        } catch (const Exception&) {
            return false;
        }
    }
};

TEST_F(BehavioursTest, EachRecordComesBackAndNoneCanHurt) {
    const auto human = Customer(), gone = Customer();
    gone->Dispose();
    const auto passenger = Arriving();
    const int32_t soup = GoodsData::ID_SANDWICH, car = (*data::VehicleData::data().begin()).id_;
    const Ints job = app().analyzeItems_.emplace_back(Ints::Of({data::ItemData::ID_SEED_QUALITY, 30}));

    const auto counter = RoundTrip<CheckInCounter>(20, [&](auto& it) { it.baggageList_ = {{human, 1, 7}}; });
    EXPECT_EQ(counter->baggageList_.at(0).owner_, human);
    RoundTrip<ArrivalCounter>(13, [](auto& it) { it.baggageList_ = {{3, 11, true}}; });
    RoundTrip<SecurityCheck>(17, [&](auto& it) { it.trayList_ = {{human, false, 12.5f}}; });
    RoundTrip<BoardingGate>(5, [](auto& it) { it.doorOpening_ = true, it.doorFrame_ = 4; });
    RoundTrip<BoardingExit>(4, [](auto& it) { it.count_ = 9; });
    RoundTrip<Entrance>(5, [](auto& it) { it.opening_ = true, it.frame_ = 4; });
    // Neither the disposed owner nor the null comes back, so three deposits are read as one.
    const auto lockers = RoundTrip<Coinlocker>(12, [&](auto& it) { it.deposit_ = {gone, nullptr, human}; });
    EXPECT_THAT(lockers->deposit_, ElementsAre(human));
    // The record has 4 bytes, then 35 for the bag of a human and 43 for the bag of a passenger.
    // The nine steps put the belt in motion before it is written.
    const auto belt = RoundTrip<BeltConveyor>(4 + 35 + 43, [&](auto& it) {
        it.AddBaggage(human);
        it.AddBaggage(passenger, true);
        Step(it, 9);
    });
    EXPECT_EQ(belt->baggageList_.at(1).passenger_, passenger);

    const std::array order{soup, soup};
    RoundTrip<Bar>(48, [&](auto& it) { it.cookTarget_ = 1, it.cookDish_ = soup, it.Order(1, order); });
    RoundTrip<Cafe>(24, [&](auto& it) { it.cookGoods_ = Ints::Of({soup}); });
    // With nothing being cooked the record is 4 bytes shorter than above, and the goods come back
    // as null, not as an empty array.
    EXPECT_TRUE(RoundTrip<Cafe>(20, [](auto&) {})->cookGoods_.IsNull());
    RoundTrip<Dining>(60, [&](auto& it) { it.cookDish_ = soup, it.Order(3, order); });
    RoundTrip<Restaurant>(72, [&](auto& it) {
        it.serveTargetGroup_ = it.serveTargetNode_ = 1, it.serveDish_ = soup, it.Order(3, order);
    });
    RoundTrip<Sushi>(24, [](auto& it) { it.cookSushi_ = 9, it.cookTarget_ = 0, it.sushi_[1] = {4, 1}; });

    const auto spot = RoundTrip<Spot>(40, [&](auto& it) {
        it.ChangeMarshallerState(Spot::MarshallerStates::Straight);
        it.marshallerDir_ = Dir::LEFT, it.tractor_ = human, it.bus_ = gone;
    });
    EXPECT_EQ(spot->tractor_, human);
    RoundTrip<Forest>(21, [](auto& it) { it.develop_ = true, it.offset_ = {1, 2}, it.shake_ = -1; });
    const auto parking = RoundTrip<Parking>(
        74,
        [&](auto& it) {
            it.drivers_[0] = it.drivers_[2] = it.drivers_[3] = it.drivers_[5] = human;
            it.vehicles_[5] = car, it.exitLock_ = true;
        },
        kOutside);
    // Four drivers were set; four of six places are 66 in whole percent, rounded down.
    EXPECT_EQ(parking->GetFullRatio(), 66);
    RoundTrip<Bath>(4, [](auto& it) { it.gender_ = 1; });

    const auto labo = RoundTrip<Labo>(
        8, [&](auto& it) { it.researchType_ = LaboTypes::Analyze, it.researchObject_ = job; }, kOutside);
    // Raised only after the reading: the labo sees 31 because it found the very array in
    // analyzeItems_ and holds no copy of it.
    job[1]++;
    EXPECT_EQ(labo->GetProgress().Done, 31);
    // Without the entry the type is still read, but there is no work left to measure, so the total
    // is 0.
    app().analyzeItems_.clear();
    Read(*labo, Record(*labo));
    EXPECT_EQ(labo->researchType_, LaboTypes::Analyze);
    EXPECT_EQ(labo->GetProgress().Total, 0);
}

TEST_F(BehavioursTest, OldRecordsAreReadToTheirEnd) {
    // The version decides how the bytes are taken apart, and Read fails on leftovers, so each old
    // layout must be matched exactly. The setting outlives the test; the fixture's constructor
    // puts it back for the next one.
    S::SetSavedataVersion(10);
    const auto restaurant = Open<Restaurant>();
    Read(*restaurant, BytesOf({-1, 1, 0, 12, 1, 2, 3, 4, 5, 6, 7, 8}));
    EXPECT_EQ(restaurant->serveFrame_, 12);

    S::SetSavedataVersion(11);
    const auto bar = Open<Bar>();
    Read(*bar, BytesOf({1, 1, 2, 3, 4, 5, 6}));
    EXPECT_EQ(bar->cookTarget_, 1);

    S::SetSavedataVersion(12);
    const auto check = Open<SecurityCheck>();
    // Given byte by byte, since 13 bytes do not divide into the four-byte numbers of BytesOf. The
    // old tray is read past but not kept.
    Read(*check, {0, 0, 0, 1, 0, 0, 0, 5, 1, 0, 0, 0, 0});
    EXPECT_TRUE(check->trayList_.empty());

    S::SetSavedataVersion(15);
    const auto spot = Open<Spot>();
    // The state is stored by name: 4 is the length, and the next number packs the four letters of
    // "Idle".
    Read(*spot, BytesOf({2, 5, 4, 'I' << 24 | 'd' << 16 | 'l' << 8 | 'e', 8}));
    EXPECT_EQ(spot->marshallerState_, Spot::MarshallerStates::Idle);
}

TEST_F(BehavioursTest, ABagIsBookedBehindTheCounterAndChimesOnceInTheScanner) {
    const auto human = Customer();
    const auto passenger = Arriving();
    // The bag is booked on the passenger, not on the human, so the two are linked here and the
    // human's plan is the flight that Arriving has just added.
    passenger->human_ = human;
    human->plan_ = app().arriveTimeTable_.back();
    const auto counter = Open<CheckInCounter>();
    counter->baggageList_ = {{human, 3}};
    Step(*counter, 39);
    EXPECT_EQ(passenger->baggage_, -1);
    Step(*counter, 1);
    EXPECT_EQ(passenger->baggage_, 3);
    EXPECT_EQ(passenger->baggageCounter_, counter->Building().LeftTop());
    EXPECT_TRUE(counter->baggageList_.empty());

    const auto check = Open<SecurityCheck>();
    VfBuilding& scanner = check->Building();
    check->AddTray(human);
    // Puts the owner a number of steps along the scanner, clears the balloon and updates once, so
    // a MARU seen afterwards was set by that update.
    const auto chimesAt = [&](int32_t steps) {
        const Point along =
            Dir::GetIsometricOffset(scanner.GetRotation() == Dir::RIGHT ? Dir::UP : Dir::LEFT);
        human->Position = scanner.GetUsagePosition(0, 0) + along * steps;  // each is 2.24 long
        scanner.SetFukidashi(-1, 0, 0);
        check->Update();
        return scanner.GetFukidashiId() == ui::Fukidashi::MARU;
    };
    // The calls run in this order, and the tray remembers between them. 14 steps are 31.4 and too
    // short, 15 are 33.6 and chime, 20 stay silent because it has chimed already. Going back to -5
    // readies it for another chime at 15.
    EXPECT_THAT((std::vector{chimesAt(14), chimesAt(15), chimesAt(20), chimesAt(-5), chimesAt(15)}),
                ElementsAre(false, true, false, false, true));
    scanner.ResetObjects();
    EXPECT_TRUE(check->trayList_.empty()) << "it was moved away from its owner";
    check->AddTray(human);
    human->Dispose();
    check->Update();
    EXPECT_TRUE(check->trayList_.empty());
}

TEST_F(BehavioursTest, BagsKeepTheirDistanceOnTheBeltAndGoWithTheirOwners) {
    const auto belt = Open<BeltConveyor>();
    const auto first = Customer(), second = Customer();
    const auto passenger = Arriving();
    belt->AddBaggage(first);
    belt->AddBaggage(second);
    belt->AddBaggage(passenger, true);
    const auto& bags = belt->baggageList_;
    // Five frames pass before the first bag moves, so after 15 it has come 10. The second is 3
    // behind, and the third still waits at 0.
    Step(*belt, 5 + 10);
    EXPECT_THAT((std::vector{bags[0].frame_, bags[1].frame_, bags[2].frame_}), ElementsAre(10, 7, 0));

    const VfMapChip& anchor = belt->Building().Mapchip();
    EXPECT_EQ(belt->GetBaggagePosition(21), Point(anchor.X() + 44, anchor.Y(), 3));
    EXPECT_FALSE(belt->GetBaggagePosition(64).IsEmpty());
    EXPECT_TRUE(belt->GetBaggagePosition(65).IsEmpty());
    // 10 + 71 = 81 brings the first bag round to 0 again.
    Step(*belt, 71);
    EXPECT_EQ(bags[0].frame_, 0);

    first->Dispose();
    // The passenger's bag now has second as its owner, so only the bag of the disposed first is
    // dropped and two remain.
    passenger->human_ = second;
    belt->Update();
    EXPECT_EQ(bags.size(), 2u);
    EXPECT_TRUE(belt->Building().Objects().at(0)->Play);
    belt->RemoveBaggage(*second);
    belt->Update();
    EXPECT_FALSE(belt->Building().Objects().at(0)->Play);
}

TEST_F(BehavioursTest, DishesComeWithTheWaiterAndGoAfterTheLastIsFinished) {
    const auto restaurant = Open<Restaurant>();
    restaurant->Order(2, std::array{GoodsData::ID_SANDWICH, GoodsData::ID_WINE});
    // Group 1, node 0 is the place 2 that ordered, as group 1, node 1 is place 3 in the record
    // test. The dishes arrive in the 30th frame.
    restaurant->serveTargetGroup_ = 1, restaurant->serveTargetNode_ = 0;
    Step(*restaurant, 29);
    EXPECT_EQ(restaurant->goodsIndex_[2], Tables::kNotServed);
    Step(*restaurant, 1);
    EXPECT_EQ(restaurant->goodsIndex_[2], 0);

    std::vector<Dish>& dishes = restaurant->goods_[2];
    // The first dish is finished 30 frames before the second, yet stays. The table is cleared as a
    // whole, 20 frames after the last dish is done.
    dishes[0].Timer = Dish::kClearTime;
    Step(*restaurant, 30);
    dishes.at(1).Timer = Dish::kClearTime;
    Step(*restaurant, 19);
    EXPECT_EQ(dishes.size(), 2u);
    Step(*restaurant, 1);
    EXPECT_TRUE(dishes.empty());
}

TEST_F(BehavioursTest, DoorsAndSignalsEndByThemselves) {
    const auto entrance = Open<Entrance>();
    const auto& leaves = entrance->Building().Objects();
    entrance->opening_ = true;
    // A leaf slides by 2 and 1 a frame, so 5 frames give 10 and 5. At frame 39 it is one such step
    // from closed, and at 40 it is shut.
    Step(*entrance, 5);
    EXPECT_EQ(leaves.at(0)->Offset, Point(-10, -5));
    Step(*entrance, 34);
    EXPECT_EQ(leaves.at(1)->Offset, Point(2, 1));
    Step(*entrance, 1);
    EXPECT_EQ(leaves.at(1)->Offset, Point());

    const auto spot = Open<Spot>();
    // The pairs stand on both sides of each limit: the grade rises at a mood of 4, of 9 and of 16.
    for (const auto [mood, grade] : {std::array{3, 0}, {4, 1}, {8, 1}, {9, 2}, {15, 2}, {16, 3}}) {
        static_cast<Building&>(spot->Building()).mood_ = mood;
        EXPECT_EQ(spot->GetGrade(), grade);
    }
    spot->ChangeMarshallerState(Spot::MarshallerStates::Go);
    Step(*spot, 59);
    EXPECT_EQ(spot->marshallerState_, Spot::MarshallerStates::Go);
    Step(*spot, 1);
    EXPECT_EQ(spot->marshallerState_, Spot::MarshallerStates::Wait);
}

}  // namespace
}  // namespace tarnwick::map::building
