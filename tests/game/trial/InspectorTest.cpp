#include "game/trial/Inspector.h"

#include "game/map/RunWay.h"
#include "game/map/building/grounds/Parking.h"
#include "tests/game/game/AgentFixture.h"

namespace tarnwick::trial {
namespace {

using game::Human;

class InspectorTest : public game::AgentFixture {};

TEST_F(InspectorTest, FindsWhatHeLooksFor) {
    Inspector inspector;
    S::SetMoney(S::Money() + 10);
    Customer()->customerType_ = Human::CustomerTypes::Guest;
    for (int32_t step = 0; step < 4500; step++)
        inspector.Watch();
    const Ref<Human> gone = Customer();
    gone->Dispose();
    airport().runways_.at(0)->usingPlane_ = gone;
    Place(ChipModel::ID_SPOT, 34, 30)->humans_.push_back(gone);
    const auto cars = Place(ChipModel::ID_PARKING, 39, 40)->GetExtension<map::building::Parking>();
    cars->drivers_[0] = gone;
    cars->exitLock_ = true;
    for (int32_t step = 0; step < 50; step++)
        inspector.Watch();

    std::vector<std::string> complaints;
    for (const String& complaint : inspector.Complaints())
        complaints.push_back(complaint.ToUtf8());
    using testing::HasSubstr;
    EXPECT_THAT(complaints, testing::ElementsAre(HasSubstr("lacks 10"), HasSubstr("night doesn't end"),
                                                 HasSubstr("stuck"), HasSubstr("runway is held"),
                                                 HasSubstr("is home to somebody"),
                                                 HasSubstr("barrier is held"), HasSubstr("place is held")));
}

// In a long night the clock may stand for more steps than a day has.
TEST_F(InspectorTest, ExpectsWhoeverStaysOvernightToWaitByTheClock) {
    SetTime(3, 5, 4);
    Customer()->state_ = Human::STATE_HOME;
    Inspector inspector;
    const auto complaints = [&](int32_t steps) {
        for (int32_t step = 0; step < steps; step++)
            inspector.Watch();
        return inspector.Complaints().size();
    };
    EXPECT_EQ(complaints(15'000), 1u) << "that the night doesn't end";
    SetTime(3, 8, 5);
    EXPECT_EQ(complaints(50), 2u);
}

}  // namespace
}  // namespace tarnwick::trial
