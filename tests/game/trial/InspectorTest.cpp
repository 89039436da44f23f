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

}  // namespace
}  // namespace tarnwick::trial
