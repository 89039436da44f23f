// Agents in the save.
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/VehicleData.h"
#include "game/game/flights/TimeTable.h"
#include "tests/game/game/AgentFixture.h"
#include "tests/game/game/Stored.h"
#include "tests/game/savedata/Blocks.h"

namespace tarnwick::game {
namespace {

using testing::ElementsAre;

// An agent's own block, without what every object of a world has.
struct Block : Human {
    using Human::Human;
    using Human::OnDeserialize;
    using Human::OnSerialize;
};

// Builds an agent's block by hand in Record, loads it through Block in Read, and finds the agents
// of a loaded game with Now. Where Record and the reader disagree about the length of one field,
// whatever follows is read from the wrong place.
class HumanRecordTest : public AgentFixture {
protected:
    // version is the number behind the block's own VER mark and saveVersion that of the whole
    // save; each decides on different fields.
    struct Form {
        int32_t type = Human::TYPE_CUSTOMER, id = kBaker;
        int32_t version = 3, saveVersion = 20;
    };

    HumanRecordTest() {
        app().depatureTimeTable_ = {};
        app().arriveTimeTable_ = {flight_};
        // The character wishes for the cafe at 80 while the record stores 33, so finding 33 after
        // a load shows that the stored number wins.
        Character::Get(kBaker).interests_ = velto::framework::util::VfUtil::GetInt2Array(u"29,80");
    }

    static Stored Record(const Form& form) {
        const bool customer = form.type == Human::TYPE_CUSTOMER;
        Stored s;
        if (form.version > 0) s.Flags({'V', 'E', 'R'}).Ints({form.version});
        s.Longs({-1}).Checked({3, -1});
        if (form.type == Human::TYPE_VEHICLE)
            s.Shorts({form.id});  // not checked: another vehicle takes the place of an unknown one
        else
            s.Checked({form.id}, 2);
        s.Checked({form.type}, 1).Floats({1, 2}).Ints({3, 4});
        // Blocks up to version 2 lack this pair, and moveMotionWait_ is then expected to be 0.
        if (form.version > 2) s.Ints({1, 2});
        s.Ints({512})
            .Checked({1, 0})
            .Checked({0, 3, 1})
            .Flags({1, 0, 0})
            .Ints({5})
            .Name("SuitCase2")
            .Byte(1)
            .Ints({2});
        s.Byte(0).Byte(1).Checked({31, 41}).Flags({1, 0, 0, 1}).Checked({0, -1, -1, 1, -1}, 2).Shorts({6});
        s.Checked({7}, 1).Flags({2, 1}).Floats({50});
        // Older saves have more numbers here, which the reader must skip. They are 9 and the 10
        // behind them is wakeupTime_, so skipping one long too few would leave 9 in it.
        if (form.saveVersion <= 3) s.Floats({9});
        s.Floats({0});
        if (form.saveVersion <= 3) s.Longs({9, 9});
        if (form.saveVersion <= 2) s.Longs({9, 9});
        s.Longs({10, 11, 12})
            .Byte(1)
            .Longs({13})
            .Checked({customer ? kInvitation : -1}, 2)
            .Byte(1)
            .Ints({14, 15, 16, 17});
        s.Checked({5}).Ints({0, 8, 29, 30, 35}).Checked({2}).Ints({18, 19, 1, 20, 21, 22, 23}).Checked({-1});
        if (customer) s.Ints({24});
        s.Checked({2}).Ints({25}).Floats({70}).Ints({100});
        // A customer stores its interests, here the cafe (29) at 33; the other kinds have -1 and
        // an empty list in this place.
        if (customer) s.Checked({kBaker}).Byte(1).Checked({1}).Ints({29, 33}).Byte(0).Ints({1});
        if (!customer) s.Checked({-1}).Byte(1).Checked({0});
        s.Ints({900, 1000}).Flags({0, 2, -1, 3});
        s.Checked({1}, 1)
            .Checked({kTeacher})
            .Floats({1, 2, 0})
            .Checked({3})
            .Shorts({3})
            .Checked({0})
            .Flags({1, 0});
        // In version 0, without this part, stayPayCharge_ has to come out false.
        if (form.version > 0) s.Checked({3}).Flags({0, 1});
        s.Floats({1.5, 2}).Checked({1, 200}).Ints({1}).Byte(1).Ints({26}).Byte(0).Byte(0).Checked({-1});
        s.Checked({1}).Byte(1).Checked({29}).Text("Cafe").Ints({4, 500}).Longs({27}).Ints({30, 35});
        if (customer) s.Checked({1, 29, -1}).Ints({5}).Checked({1, 1, 52}).Ints({6}).Byte(1).Byte(1);
        s.Floats({7, 8, 0})
            .Checked({1})
            .Floats({7, 8})
            .Checked({2})
            .Ints({-1, 0, 50, 1, 2})
            .Floats({3})
            .Byte(0);
        s.Longs({-1, -1, 4250}).Byte(1).Checked({2, 1, 3, 1, -1}).Byte(1).Checked({1, 0, 11}).Byte(1);
        s.Ints({0, 1}).Checked({29}).Ints({-1});
        if (form.type == Human::TYPE_VEHICLE && form.id == data::VehicleData::ID_TOWING_CAR) s.Longs({-1});
        // 29 is reserveGoRunway_, and 30 is landingFeeBonus_, stored from save version 6 on. They
        // stand at the end, so a right 29 also shows that the fields before it were read at their
        // proper lengths.
        if (form.type == Human::TYPE_PLANE) s.Ints({28}).Byte(1).Ints({29});
        if (form.type == Human::TYPE_PLANE && form.saveVersion > 5) s.Ints({30});
        return s;
    }

    // The save version is shared state: it must be set before the stream is read, and it still
    // holds when the agent is written back.
    static Ref<Block> Read(const Form& form) {
        S::SetSavedataVersion(form.saveVersion);
        const Ref<Block> agent = New<Block>(RefTo(&airport()));
        Stored::Load(Record(form).data(), [&](auto& stream) { agent->OnDeserialize(stream); });
        return agent;
    }
    // A load makes new objects with the old ids, while the test's references keep the old agents.
    // Without this, expectations after a load would look at the agents from before it.
    static Ref<Human> Now(const Ref<Human>& before) { return app().world_->GetObject<Human>(before->Id()); }

    const Ref<TimeTable> flight_ = New<TimeTable>();
};

TEST_F(HumanRecordTest, EachKindHasItsBytes) {
    for (const Form& form :
         {Form{}, Form{Human::TYPE_VEHICLE, 1}, Form{Human::TYPE_VEHICLE, 2}, Form{Human::TYPE_PLANE, 0}}) {
        SCOPED_TRACE(form.type);
        const Ref<Block> agent = Read(form);
        EXPECT_EQ(Stored::Written([&](auto& stream) { agent->OnSerialize(stream); }), Record(form).data());
        Record(form).ExpectDamageDoesNotSpread(
            [] { return New<Block>(RefTo(&airport())); },
            [](Block& owner, auto& stream) { owner.OnDeserialize(stream); },
            [](const Block& owner, auto& stream) { owner.OnSerialize(stream); });
    }

    const Ref<Block> agent = Read({});
    EXPECT_EQ(agent->plan_, flight_);
    EXPECT_EQ(agent->visit_, airport().GetBuilding(1));
    EXPECT_EQ(agent->guestCheckChip_, &airport().GetMapchip(31, 41));
    EXPECT_EQ(agent->interest_.Item(ChipModel::ID_CAFE), 33);
    EXPECT_EQ(std::tuple(agent->wakeupTime_, agent->inviteSatisfaction_, agent->money_, agent->propSpeed_),
              std::tuple(10, 24, 900, 50));
    EXPECT_EQ(std::tuple(agent->lodgingDaysMax_, agent->addSatisfactionFace_, agent->passingGate_),
              std::tuple(2, 1, true));
    EXPECT_THAT(agent->carry_, ElementsAre(Human::Baggages::SuitCase2, Human::Baggages::None));
}

TEST_F(HumanRecordTest, OlderOnesAreRead) {
    for (const auto& [version, saveVersion] : {std::pair(2, 6), {1, 5}, {0, 4}, {0, 3}, {0, 2}}) {
        SCOPED_TRACE(saveVersion);
        const Ref<Block> plane = Read({Human::TYPE_PLANE, 0, version, saveVersion});
        EXPECT_EQ(std::tuple(plane->moveMotionWait_, plane->wakeupTime_, plane->reserveGoRunway_),
                  std::tuple(0, 10, 29));
        EXPECT_EQ(plane->stayPayCharge_, version > 0);
        EXPECT_EQ(plane->landingFeeBonus_, saveVersion > 5 ? 30 : 0);
    }
}

TEST_F(HumanRecordTest, AWholeAirportOfThemComesBack) {
    const Ref<map::Building> cafe = Place(ChipModel::ID_CAFE, 30, 35);
    const Ref<Human> party = Customer(kDayTrippers), member = SplitOff(party), follower = Customer();
    const Ref<Human> plane = Add(Human::TYPE_PLANE, 0),
                     porter = Add(Human::TYPE_WORKER, Character::ID_PORTER);
    const Ref<Human> tug = Add(Human::TYPE_VEHICLE, data::VehicleData::ID_TOWING_CAR);
    flight_->data_ = plane->GetPlaneData();
    flight_->airlineCompany_ = &data::AirlineData::My();
    flight_->city_ = &data::CityData::Get(data::CityData::ID_NEIGHBOUR);
    flight_->AddCrewPassenger(kBaker, false);
    flight_->passengerList_[0]->human_ = follower;
    // The flight and the plane point at each other, so whichever is read first names something
    // that doesn't exist yet; such links can be joined only afterwards.
    flight_->planeObject_ = tug->towingPlane_ = follower->charter_ = plane;
    plane->plan_ = follower->plan_ = flight_;
    porter->plan_ = New<TimeTable>();  // in no list
    follower->track_ = party;
    party->trackers_ = {follower};
    party->PayCharge(*cafe, 12);
    party->task_().AddQueue(cafe, 0, -1);
    party->task_().AddStay(cafe, 0, -1, 0);
    // The queue task is first, so Next is the stay. Its 50 was not given to AddStay and shows that
    // a task's progress is saved too.
    party->task_().First()->Next->Frame = 50;
    member->task_().AddEvent(120, u"hello", nullptr);
    plane->task_().AddTaxing(5, 6, 1.5f);
    tug->task_().AddRefuel(*plane);
    tug->task_().AddPushBack(7, 8);

    SaveAndLoad();
    EXPECT_EQ(Now(member)->groupParent_, Now(party));
    EXPECT_THAT(Now(party)->trackers_, ElementsAre(Now(follower)));
    EXPECT_EQ(Now(follower)->track_, Now(party));
    EXPECT_EQ(Now(follower)->plan_->passengerList_.at(0)->human_, Now(follower));
    EXPECT_EQ(Now(tug)->towingPlane_->plan_->planeObject_, Now(plane));
    // The porter's flight stood in neither list, and an agent doesn't bring a flight into the save
    // by itself.
    EXPECT_FALSE(Now(porter)->plan_);
    EXPECT_THAT(airport().vehicles_, ElementsAre(Now(tug)));
    EXPECT_EQ(Now(party)->payChargeDelay_->wait, 12);
    EXPECT_EQ(Now(party)->task_().Search(HumanTask::ID_STAY)->Frame, 50);
    EXPECT_EQ(Now(member)->task_().First()->S[0], u"hello");
    EXPECT_EQ(Now(plane)->task_().First()->F[0], 1.5f);
    // The task holds the plane's id rather than a pointer, so the old agent's id still fits.
    EXPECT_EQ(Now(tug)->task_().First()->L[0], plane->Id());
    EXPECT_EQ(Now(tug)->task_().Last()->Id.Key(), u"game.HumanTask.48");

    SaveAndLoad();
    // After two loads, what a load drops, like the porter's flight, is gone already. One more must
    // leave the blocks as they are.
    const Bytes stored = StoredRecord();
    SaveAndLoad();
    EXPECT_THAT(savedata::DifferingBlocks(stored, StoredRecord()), ElementsAre());
}

TEST_F(HumanRecordTest, ThoseOfTheGameBeforeAreFreed) {
    app().arriveTimeTable_ = {};
    std::weak_ptr<Human> weak;
    {
        const Ref<Human> party = Customer(kDayTrippers), member = SplitOff(party);
        // The party reaches itself again through its member and through its plan. Counted
        // references in such circles don't fall to zero by themselves, so the load has to cut
        // them.
        party->trackers_ = {member};
        member->track_ = member->charter_ = party;
        party->plan_ = New<TimeTable>();
        party->plan_->planeObject_ = party;
        // The weak pointer doesn't keep the party alive, and the braces end the test's own
        // references before the load.
        weak = party.Shared();
    }
    SaveAndLoad();
    EXPECT_TRUE(weak.expired());
}

TEST_F(HumanRecordTest, APartyWhoseOtherHalfIsGoneIsWholeAgainAndNoneLeadsItself) {
    app().arriveTimeTable_ = {};
    const Ref<Human> party = Customer(kDayTrippers);
    // A split party reports true from CheckDisbandGroup. Here its other half is gone before the
    // save, so the loaded party has to count as whole.
    SplitOff(party)->Dispose();
    SaveAndLoad();
    EXPECT_FALSE(Now(party)->CheckDisbandGroup());

    // The new half already has the party as its parent. With the party as its child too, each
    // leads the other, and the load must refuse that.
    SplitOff(Now(party))->groupChildren_ = {Now(party)};
    EXPECT_THROW(SaveAndLoad(), Exception);
}

}  // namespace
}  // namespace tarnwick::game
