// An agent's states, its interests and its log, and what it lets go of.
#include "game/data/flights/VehicleData.h"
#include "game/data/people/InterestData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/map/building/grounds/Parking.h"
#include "game/map/building/terminal/BeltConveyor.h"
#include "tests/game/game/AgentFixture.h"

namespace tarnwick::game {
namespace {

using testing::ElementsAre;
using velto::framework::util::VfUtil;
using HumanTest = AgentFixture;

// A customer begins with money, and a party is whole until SplitOff makes a second agent of it.
// The car, the plane and the worker begin with no money and no interests.
TEST_F(HumanTest, EachKindBeginsWithWhatItNeeds) {
    const Ref<Human> party = Customer(kDayTrippers), car = Add(Human::TYPE_VEHICLE, 4);
    EXPECT_EQ(party->groupChara_.size(), 2u);
    EXPECT_EQ(party->groupBathInterest_, 3);
    EXPECT_GT(party->Money(), 0);
    EXPECT_FALSE(party->CheckDisbandGroup());
    EXPECT_EQ(SplitOff(party)->GetName(), party->GetName());
    EXPECT_TRUE(party->CheckDisbandGroup());

    for (const Ref<Human>& agent : {car, Add(Human::TYPE_PLANE, 0), Add(Human::TYPE_WORKER, 9999)})
        EXPECT_EQ(std::pair(agent->Money(), agent->interest_.Count()), std::pair(0, 0));
    // The plane and the worker must not get into this list, and RemoveHuman must take the car out
    // again, or the airport would go on holding a car that has left.
    EXPECT_THAT(airport().vehicles_, ElementsAre(car));
    app().RemoveHuman(*car);
    EXPECT_TRUE(airport().vehicles_.empty());
}

TEST_F(HumanTest, StatesDecideHowItIsSeen) {
    const Ref<Human> guest = Customer(), guard = Add(Human::TYPE_WORKER, Character::ID_GUARDMAN);
    for (const Ref<Human>& agent : {guest, guard})
        agent->ChangeState(Human::STATE_SLEEP);
    EXPECT_TRUE(guest->Visible() && !guest->showInviteGague_);
    EXPECT_FALSE(guard->Visible());

    // The guest sleeps already, so this changes it into the state it is in: frame_ keeps its 7,
    // while visitTime_ goes back to 0 and the bag is put away.
    guest->frame_ = guest->visitTime_ = 7;
    guest->baggage_ = Human::Baggages::HandBag;
    guest->ChangeState(Human::STATE_SLEEP);
    EXPECT_EQ(std::tuple(guest->frame_, guest->visitTime_, guest->baggage_),
              std::tuple(7, 0, Human::Baggages::None));

    const Ref<map::Building> toilet = Place(ChipModel::ID_TOILET, 30, 35);
    guest->ClearQueue();
    // SetStay alone doesn't hide the guest; the stay task added to its queue afterwards does.
    guest->SetStay(*toilet, 0, 0);
    EXPECT_TRUE(guest->Visible());
    guest->task_().AddStay(toilet, 0, 0, 0);
    EXPECT_FALSE(guest->Visible());
}

TEST_F(HumanTest, ItsTrailHoldsTheLastSteps) {
    const Ref<Human> agent = Customer();
    // step / 2 is a whole-number division, so each place is recorded twice: 80 steps give the 40
    // places 0 to 39.
    for (int32_t step = 0; step < 80; step++) {
        agent->Position.X = static_cast<float>(step / 2);
        agent->RecordPosition();
    }
    // The newest place comes first, and 39 down to 9 makes 31 entries. If repeats took up room,
    // the last of 31 would be 24.
    ASSERT_EQ(agent->positionRecord_.size(), 31u);
    EXPECT_EQ(std::pair(agent->positionRecord_.front().x_, agent->positionRecord_.back().x_),
              std::pair(39.f, 9.f));
}

TEST_F(HumanTest, ACarSeesTheNearestInItsLaneThatGoesItsWay) {
    const auto carAt = [](float x, float y) {
        const Ref<Human> car = Add(Human::TYPE_VEHICLE, 4);
        car->Position = {x, y};
        return car;
    };
    const Ref<Human> me = carAt(0, 0);
    // Looking from 0 towards growing x, -20 is behind, 30 is 11 to the side and out of the lane,
    // 100 is 10 to the side and still in it, and 200 is farther away.
    carAt(-20, 0), carAt(30, 11), carAt(100, 10), carAt(200, 0);
    // This one is nearer than 100, but its task takes it back to (0, 0), against the direction
    // looked in.
    carAt(50, 0)->task_().AddMove(0, 0, 100);

    float distance;
    EXPECT_TRUE(Human::CheckHitCar(me.Get(), {0, 0}, {1, 0}, distance));
    // This is measured along the lane; the straight line to (100, 10) would be a little longer.
    EXPECT_EQ(distance, 100);
    // With no car to compare directions with, the oncoming one counts as well. The car at the
    // starting point itself is not reported at distance 0.
    EXPECT_TRUE(Human::CheckHitCar(nullptr, {0, 0}, {1, 0}, distance));
    EXPECT_EQ(distance, 50);
    EXPECT_FALSE(Human::CheckHitCar(nullptr, {201, 0}, {202, 0}, distance));
}

// ---- Interests

class InterestTest : public AgentFixture {
protected:
    static constexpr int32_t kCafe = ChipModel::ID_CAFE, kBar = ChipModel::ID_BAR,
                             kVendor = ChipModel::ID_VENDOR;

    InterestTest() {
        Character::Get(kBaker).interests_ = VfUtil::GetInt2Array(u"23,60&29,80&48,60&-3,100");
        for (const int32_t id : {kCafe, kBar, kVendor})
            ChipModel::Get(id).visitRatio_ = 100;
    }
    // This is more than a look: Sort puts the agent's own list in order, highest value first.
    static std::vector<std::pair<int32_t, int32_t>> Wishes(Human& agent) {
        agent.interest_.Sort();
        std::vector<std::pair<int32_t, int32_t>> wishes;
        for (const auto& interest : agent.interest_)
            wishes.emplace_back(interest.Id(), interest.Value());
        return wishes;
    }
    using P = std::pair<int32_t, int32_t>;
};

TEST_F(InterestTest, EventsAndUsesChangeThemAndTheMorningBringsThemBack) {
    const Ref<Human> agent = Customer();
    EXPECT_THAT(Wishes(*agent), ElementsAre(P(-3, 100), P(kCafe, 80), P(kVendor, 60), P(kBar, 60)));

    data::InterestData morning;
    morning.event_ = -3;
    morning.interests_ = VfUtil::GetInt2Array(u"29,13&23,1&48,-1&23,0");
    // The event uses up the wish with its own number, -3, from 100 to 0. Its interests move the
    // cafe from 80 to 200, the vendor from 60 to 160 and the bar from 60 to 30.
    agent->InterestChange(morning);
    EXPECT_THAT(Wishes(*agent), ElementsAre(P(kCafe, 200), P(kVendor, 160), P(kBar, 30), P(-3, 0)));

    // This is the percentage of the wish left on the morning after a use: 80 of 80 for the cafe,
    // 30 of 60 for the vendor, nothing for the bar. The vendor is used twice but halved once; two
    // halvings would leave 15.
    ChipModel::Get(kCafe).visitNextDay_ = 100;
    ChipModel::Get(kVendor).visitNextDay_ = 50;
    ChipModel::Get(kBar).visitNextDay_ = 0;
    for (const int32_t id : {kCafe, kVendor, kVendor, kBar})
        agent->ChangeInteresting(ChipModel::Get(id));
    // The morning starts from the character's own values, so the cafe returns to 80 and not to
    // 200. Of the uses, the vendor's two leave a count of 1 and the cafe's one leaves 0.
    agent->interest_.NextDay();
    EXPECT_THAT(Wishes(*agent), ElementsAre(P(-3, 100), P(kCafe, 80), P(kVendor, 30), P(kBar, 0)));
    EXPECT_EQ(agent->interest_.Search(kVendor)->UseCount(), 1);
    EXPECT_EQ(agent->interest_.Search(kCafe)->UseCount(), 0);
}

TEST_F(InterestTest, ALoadKeepsTheirOrder) {
    const Ref<Human> agent = Customer(kTeacher);
    // The weakest wish becomes the strongest, an order that a load rebuilding the wishes from the
    // character alone would lose.
    agent->interest_.SetItem(Wishes(*agent).back().first, 300);
    const auto wishes = Wishes(*agent);
    const int64_t id = agent->Id();
    SaveAndLoad();
    EXPECT_EQ(Wishes(*app().world_->GetObject<Human>(id)), wishes);
}

TEST_F(InterestTest, CustomersGrowChoosyWithTheChoice) {
    for (const int32_t id : {kCafe, kBar, kVendor})
        ChipModel::Get(id).interestCutRatio_[Character::Get(kBaker).customerZone_] = 60;
    const Ref<Human> agent = Customer();
    // Of the hundred numbers that can be drawn.
    const auto drawsWithoutCafe = [&] {
        // Fixing the draw at each number from 0 to 99 gives an exact count instead of a chance, so
        // 19 means 19 percent.
        int32_t draws = 0;
        for (int32_t number = 0; number < 100; number++) {
            AlwaysDraw(number);
            // This has to bring back what the round before removed, or one removal would be
            // counted in the later rounds too.
            agent->ResetRemoveInterst();
            draws += agent->interest_.Item(kCafe) == 0;
        }
        return draws;
    };
    // The airport's own vendors go first, so that the cafe has no rival and no number removes it.
    for (const Ref<map::Building>& vendor : airport().GetModelList(kVendor))
        airport().Destruct(vendor->Mapchip());
    Place(kCafe, 30, 35);
    EXPECT_EQ(drawsWithoutCafe(), 0);
    Place(kVendor, 33, 35);
    EXPECT_EQ(drawsWithoutCafe(), 19);
    agent->temper_ = Human::Temper::Bad;
    // Bad temper doubles the 19 to 38 and adds 50. An invitation then brings the 88 down to 8,
    // although the temper stays bad.
    EXPECT_EQ(drawsWithoutCafe(), 38 + 50);
    agent->inviteQuestId_ = kInvitation;
    EXPECT_EQ(drawsWithoutCafe(), 8);
}

TEST_F(HumanTest, TheLogSumsUpEachVisit) {
    const Ref<map::Building> cafe = Place(ChipModel::ID_CAFE, 30, 35),
                             vendor = Place(ChipModel::ID_VENDOR, 33, 35);
    const Ref<Human> party = Customer(kDayTrippers);
    // -1 stands for no value. A charge without an entry to go into is not logged.
    party->AddActionRecord(*cafe, 100, -1);
    EXPECT_TRUE(party->actionRecord_.empty());

    // Opens the cafe's entry, to which the next two calls add: 100 and 50 make 150, with a
    // satisfaction of 3.
    party->AddActionRecord(*cafe, -1, -1);
    party->AddActionRecord(*cafe, 100, -1);
    party->AddActionRecord(*cafe, 50, 3);
    // The split-off half writes into the party's log. Another building begins another entry, whose
    // charge stays -1 as nothing was paid.
    SplitOff(party)->AddActionRecord(*vendor, -1, 2);
    const auto& log = party->actionRecord_;
    ASSERT_EQ(log.size(), 2u);
    EXPECT_EQ(std::tuple(log[0].Charge, log[0].Satisfaction, log[1].Charge, log[1].Satisfaction),
              std::tuple(150, 3, -1, 2));
}

// ---- Leaving

TEST_F(HumanTest, FollowersLeaveWithItEvenInARing) {
    const Ref<Human> first = Customer(), second = Customer();
    const Ref<map::Building> park = Place(ChipModel::ID_PARKING, 22, 40);
    // The first is among its own followers and the second leads back to it, so Dispose meets
    // agents that are already leaving and must not go round forever.
    first->trackers_ = {first, second};
    second->trackers_ = {first};
    second->flag_ = Human::FLAG_DRIVER;
    // The second is never disposed of directly; a full ratio of 0 shows that its leaving freed
    // this place.
    park->GetExtension<map::building::Parking>()->drivers_[4] = second;
    first->home_ = park;
    park->humans_ = {first};

    first->Dispose();
    EXPECT_TRUE(second->IsDisposed());
    EXPECT_EQ(park->GetExtension<map::building::Parking>()->GetFullRatio(), 0);
    EXPECT_TRUE(park->humans_.empty());
}

TEST_F(HumanTest, ACartThatVanishesLosesNoBag) {
    using Bag = TimeTable::Passenger::BaggageStates;
    const auto belt = Place(ChipModel::ID_BELT_CONVEYOR, 30, 35)->GetExtension<map::building::BeltConveyor>();
    const Ref<Human> cart = Add(Human::TYPE_VEHICLE, data::VehicleData::ID_TOWING_TRACK);
    const Ref<TimeTable> flight = cart->plan_ = New<TimeTable>();
    for (int32_t i = 0; i < 3; i++) {
        flight->AddCrewPassenger(kBaker, false);
        flight->passengerList_[i]->baggageState_ = Bag::Unloading;
        // Bags 1 and 2 are on the belt though still marked Unloading; bag 0 is not.
        if (i > 0) belt->AddBaggage(flight->passengerList_[i], true);
        cart->carry_.push_back(Human::Baggages::SuitCase);
    }
    cart->Dispose();
    // Bag 0 would be lost with the cart and goes back to Stock, while bag 2 stays on the belt,
    // unlocked. It has index 1 there, because bag 0 was never added.
    EXPECT_EQ(flight->passengerList_[0]->baggageState_, Bag::Stock);
    EXPECT_EQ(flight->passengerList_[2]->baggageState_, Bag::Belt);
    EXPECT_EQ(std::pair(belt->baggageList_.at(1).unloadLock_, belt->baggageList_.at(1).wait_),
              std::pair(false, 10));
}

TEST_F(HumanTest, AnAgentThatLeavesEarlyHasConsequencesButNotWhenTheGameIsClosed) {
    data::QuestData& quest = data::QuestData::Get(kInvitation);
    quest.state_ = data::QuestData::STATE_CHALLENGE;
    S::SetChallengeQuest(kInvitation);
    S::SetDeliverPlane(2);
    Customer()->thief_ = true;
    Customer()->inviteQuestId_ = kInvitation;
    Add(Human::TYPE_PLANE, 2)->isDelivery_ = true;

    // The load clears away the old agents too, but that must not count as leaving: no event comes
    // up, plane 2 is still to be delivered and the quest goes on.
    SaveAndLoad();
    EXPECT_EQ(std::tuple(S::GameEventId(), S::DeliverPlane(), S::ChallengeQuest()),
              std::tuple(-1, 2, kInvitation));

    // These are the loaded agents, leaving a running game. The thief brings its event, plane 2
    // passes from DeliverPlane to BuyPlaneReserved, and the quest is no longer a challenge.
    for (const Ref<Human>& agent : app().world_->GetObjects<Human>())
        agent->Dispose();
    EXPECT_EQ(S::GameEventId(), data::GameEventData::ID_THIEF_TROUBLE);
    EXPECT_EQ(std::pair(S::DeliverPlane(), S::BuyPlaneReserved()), std::pair(-1, 2));
    EXPECT_NE(quest.state_, data::QuestData::STATE_CHALLENGE);
}

}  // namespace
}  // namespace tarnwick::game
