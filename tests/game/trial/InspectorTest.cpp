/*
 * Breaks the state of a small airport by hand and checks which complaints an Inspector makes of
 * it. A test changes fields directly, calls Watch once for each step, and then reads the
 * complaints as text. They add up over the inspector's life, so a later check also sees the
 * earlier ones. What was there before the inspector was made can count differently from what
 * changes under its eyes, so the place where each test creates it matters.
 */
#include "game/trial/Inspector.h"

#include "framework/map/data/ChipObject.h"
#include "game/data/Rules.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/RunWay.h"
#include "game/map/building/grounds/Parking.h"
#include "game/map/building/terminal/BoardingExit.h"
#include "tests/game/game/AgentFixture.h"

namespace tarnwick::trial {
namespace {

using game::Human;
using game::TimeTable;
using testing::HasSubstr;

class InspectorTest : public game::AgentFixture {
protected:
    // The texts become UTF-8 strings so that HasSubstr can search them, and they keep the order in
    // which the inspector lists them.
    static std::vector<std::string> ComplaintsOf(const Inspector& inspector) {
        std::vector<std::string> complaints;
        for (const String& complaint : inspector.Complaints())
            complaints.push_back(complaint.ToUtf8());
        return complaints;
    }
};

TEST_F(InspectorTest, FindsWhatHeLooksFor) {
    Inspector inspector;
    // Setting the money directly goes past AddMoney, which would have booked it, so the books are
    // 10 short.
    S::SetMoney(S::Money() + 10);
    Customer()->customerType_ = Human::CustomerTypes::Guest;
    // Nothing but the inspector moves in these steps, so the night never ends and the customer
    // stays where he is.
    for (int32_t step = 0; step < 4500; step++)
        inspector.Watch();
    // The reference keeps the object alive after Dispose, so that the runway, the spot and the car
    // park can go on pointing at somebody who has left.
    const Ref<Human> gone = Customer();
    gone->Dispose();
    airport().runways_.at(0)->usingPlane_ = gone;
    Place(ChipModel::ID_SPOT, 34, 30)->humans_.push_back(gone);
    const auto cars = Place(ChipModel::ID_PARKING, 39, 40)->GetExtension<map::building::Parking>();
    cars->drivers_[0] = gone;
    cars->exitLock_ = true;
    for (int32_t step = 0; step < 50; step++)
        inspector.Watch();

    // ElementsAre also fixes the number and the order: each fault is told once, however many steps
    // it lasts.
    EXPECT_THAT(
        ComplaintsOf(inspector),
        testing::ElementsAre(HasSubstr("lacks 10"), HasSubstr("night doesn't end"), HasSubstr("stuck"),
                             HasSubstr("runway is held"), HasSubstr("is home to somebody"),
                             HasSubstr("barrier is held"), HasSubstr("place is held")));
}

TEST_F(InspectorTest, CountsGuestsCarsAndBags) {
    const auto cars = Place(ChipModel::ID_PARKING, 39, 40)->GetExtension<map::building::Parking>();
    const auto exit = data::FacilitiesOf(ChipModel::ID_BOARDING_EXIT).at(0);
    // Adds a departed flight with two passengers, the first of whom still has baggage in stock.
    const auto leaveBags = [](int64_t time) {
        const Ref<TimeTable> flight = app().depatureTimeTable_.emplace_back(New<TimeTable>());
        for (int32_t tickets = 0; tickets < 2; tickets++)
            flight->passengerList_.push_back(New<TimeTable::Passenger>(Character::Get(kBaker)));
        flight->passengerList_[0]->baggageState_ = TimeTable::Passenger::BaggageStates::Stock;
        flight->state_ = TimeTable::States::Departed;
        flight->time_ = time;
    };
    leaveBags(1);  // before anybody watched, so who was late isn't known
    const Ref<Human> driver = cars->drivers_[0] = Customer();
    Inspector inspector;
    const auto look = [&] {
        for (int32_t step = 0; step < 50; step++)
            inspector.Watch();
    };
    look();
    // Neither a driver who isn't a guest nor the flight from before the inspector is a reason to
    // complain.
    EXPECT_THAT(ComplaintsOf(inspector), testing::IsEmpty());

    // From here to the second look four things go wrong, and exactly four complaints must come of
    // them.
    driver->customerType_ = Human::CustomerTypes::Guest;
    cars->Reset();
    leaveBags(2);
    exit->Objects()[0]->Frame = map::building::BoardingExit::kOpen;
    look();
    EXPECT_THAT(ComplaintsOf(inspector),
                testing::ElementsAre(HasSubstr("lacks 1 of the guests"), HasSubstr("is open for nobody"),
                                     HasSubstr("gone without"), HasSubstr("left bags")));
}

// In a long night the clock may stand for more steps than a day has.
TEST_F(InspectorTest, ExpectsWhoeverStaysOvernightToWaitByTheClock) {
    SetTime(3, 5, 4);
    Customer()->state_ = Human::STATE_HOME;
    Inspector inspector;
    // Returns the number of complaints so far, not just those of these steps.
    const auto complaints = [&](int32_t steps) {
        for (int32_t step = 0; step < steps; step++)
            inspector.Watch();
        return inspector.Complaints().size();
    };
    EXPECT_EQ(complaints(15'000), 1u) << "that the night doesn't end";
    // The clock jumps ahead, and now 50 steps are enough for a second complaint, where 15,000 with
    // the clock standing brought none about the wait.
    SetTime(3, 8, 5);
    EXPECT_EQ(complaints(50), 2u);
}

}  // namespace
}  // namespace tarnwick::trial
