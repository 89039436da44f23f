/*
 * Sends simulated guests to facilities and checks what their stays do: at which frame they pay and
 * judge, what they leave behind, and how they cope when the building is turned, crowded or
 * demolished. A typical test opens a facility on an emptied site, sends guests whose queue task is
 * followed by a stay task, and steps the world until the stay tasks are gone. Exact timing is read
 * as a short story of frames and compared with a table that several tests share. Opening has to
 * come before sending, because it disposes the people present. Model records outlive a round, so
 * use counts are compared as differences.
 */
#include "base/Finally.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ModelCore.h"
#include "game/R.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/map/building/food/Bar.h"
#include "game/map/building/terminal/BeltConveyor.h"
#include "game/map/building/terminal/CheckInCounter.h"
#include "tests/game/game/human/AirsideFixture.h"

namespace tarnwick::game::walkers {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using M = ChipModel;
using map::Building;
using map::building::BeltConveyor;

class Stays : public WalkersFixture {
protected:
    // Facilities stand at kSite and guests enter at kAway, so there is a short walk before the
    // queue. One test also puts a second building on kAway.
    static constexpr Location kSite{30, 36}, kAway{33, 37};
    // A purse below kWallet is read as a purchase and an equal one as none. Send doesn't set the
    // purse, so the value has to match what a guest enters with.
    static constexpr int32_t kWallet = 100'000, kChoir = 73;  // a party of three

    Stays() {
        SilenceEvents();
        if (!R::Body::Resource()) R::Body::Load();  // to see whether a pose shows anything
    }

    // In an empty hall. Null when it is to be turned and can't be.
    static Ref<Building> Open(int32_t modelId, bool turned = false) {
        // Many tests call Open in a loop. Guests of the round before would otherwise still hold
        // places or stand in line.
        for (const Ref<Human>& agent : app().world_->GetObjects<Human>())
            agent->Dispose();
        Demolish();
        // Back to the same clock time, however long the round before took.
        SetTime(1, 6, 8);
        Ref<Building> facility = Place(modelId, kSite.Xi, kSite.Yi);
        if (!turned) return facility;
        // The unturned building stays on the site in this case; the next Open demolishes it.
        if (!facility->Core()->CheckRotate()) return nullptr;
        // Source and target are the same cell, so the building is turned where it stands and the
        // Ref taken before remains the one to use.
        airport().Replace(kSite.Xi, kSite.Yi, kSite.Xi, kSite.Yi, facility->Frame() + 10000);
        return facility;
    }
    static void Demolish() {
        // The check lets Open call this on a site where nothing stands yet.
        if (airport().GetBuildingFromLocation(kSite.Xi, kSite.Yi))
            airport().Destruct(airport().GetMapchip(kSite.Xi, kSite.Yi), false);
    }

    // The stay is queued behind the line task for the same facility and node, so it comes up once
    // the guest's turn has come. With kAnyNode the place is left open; tests that compare exact
    // frames across facilities pass node 0.
    static Ref<Human> Send(const Ref<Building>& facility, int32_t charaId = kBaker, int32_t node = kAnyNode) {
        const Ref<Human> customer = Enter(charaId, CustomerTypes::Guest, kAway);
        Want(*customer, {});
        customer->task_().AddQueue(facility, 0, node);
        customer->task_().AddStay(facility, 0, node, 0);
        return customer;
    }
    // Looks through the whole task list, not just its head. A guest still walking or waiting in
    // line therefore hasn't left, nor has one who goes from one stay to a second.
    static bool HasLeft(const Human& customer) {
        return customer.IsDisposed() || !customer.task_().Search(HumanTask::ID_STAY);
    }
    // False when somebody still has a stay task after 3000 steps. It sees just the people handed
    // in: a half that splits off a party is a person of its own and has to be listed or checked
    // separately.
    static bool AllLeave(const std::vector<Ref<Human>>& customers) {
        return StepUntil(
            [&] { return std::ranges::all_of(customers, [](const auto& it) { return HasLeft(*it); }); },
            3000);
    }

    // "pays@24 34 | judges@40 90": what happens at which frame, and the last frame of each stay.
    static std::string Watch(Human& customer) {
        // Steps the world itself, at most 1000 times, so a guest who gets stuck yields a story cut
        // short instead of an endless loop. Steps spent walking or in line add nothing to the
        // story but count towards that limit.
        std::string story;
        bool hasPaid = false, hasJudged = false;
        // Holding the task keeps its last frame readable after the guest has dropped it from his
        // list.
        Ref<velto::teskel::task::Task> stay;
        for (int32_t steps = 0; steps < 1000 && !HasLeft(customer); steps++) {
            // Taken before the step, this catches a stay that has followed directly on another.
            // The look after the step catches one that has just come to the front, but leaves a
            // stay already being followed alone, so that its end is still written.
            if (customer.task_().FirstId() == HumanTask::ID_STAY) stay = customer.task_().First();
            Step();
            if (!stay && customer.task_().FirstId() == HumanTask::ID_STAY) stay = customer.task_().First();
            if (!stay) continue;
            // No expected story contains "invisible", so one empty picture is enough to fail an
            // exact comparison. A Seb of -1 has to be ruled out first because it is used as an
            // index.
            const std::string frame = std::to_string(stay->Frame);
            if (const auto& pose = stay->Paint;
                pose->Seb != -1 && R::Body::seb()[pose->Seb]->CheckEmpty(pose->Frame))
                story += "invisible@" + frame + " ";
            // The exchange runs only once the flag is set, and then latches: each word appears at
            // most once, even if the flag stays set into the next stay. A second payment has to be
            // caught by use counts and visitor records instead. If both happen in one frame,
            // "pays" comes first, as in "pays@20 judges@20 220".
            if (customer.stayPayCharge_ && !std::exchange(hasPaid, true)) story += "pays@" + frame + " ";
            if (customer.stayPaySatisfaction_ && !std::exchange(hasJudged, true))
                story += "judges@" + frame + " ";
            // A stay ends here as soon as it is no longer the first task. The bar is added while
            // some stay task is left, so "judges@20 40 | pays@54 64" is one stay ending at 40 and
            // another ending at 64.
            if (customer.task_().First() == stay) continue;
            story += frame + (HasLeft(customer) ? "" : " | ");
            stay = nullptr;
        }
        return story;
    }

    // "1:5": object 1 is left showing frame 5.
    static std::string Disorder(const Building& facility) {
        // Compares each object with the one it was built from. Frame and offset matter just for
        // objects that are shown; a wrong Show counts by itself. An empty result means that
        // nothing differs, and several entries would follow each other without a separator.
        std::string text;
        for (int32_t i = 0; const auto& object : facility.Objects()) {
            const auto& built = *object->original_;
            if (object->Show != built.Show ||
                (object->Show && (object->Frame != built.Frame || object->Offset != built.Offset)))
                text += std::to_string(i) + ":" + std::to_string(object->Frame);
            i++;
        }
        return text;
    }
};

// For facilities without a timeline, it is enough that their visitors pay and judge.
const struct {
    // Matched against the id of the chip model; the first row that fits is used.
    int32_t model;
    // What Watch must return, letter by letter, for a lone guest at node 0.
    const char* story;
    // What Disorder must return once the guest has been gone for a while. Left out, it demands
    // that the facility looks as it was built.
    const char* disorder = "";
} kVisits[] = {
    {M::ID_VENDOR, "pays@10 judges@50 90"},
    {M::ID_SWEETS, "judges@10 pays@72 102"},
    {M::ID_BENTO, "pays@30 judges@69 94"},
    {M::ID_DRUG_STORE, "pays@62 judges@92 132"},
    {M::ID_BOOK_STORE, "judges@20 40 | pays@44 54", "1:5"},
    {M::ID_GIFT_SHOP, "judges@20 40 | pays@54 64"},
    {M::ID_GODDS_STORE, "judges@20 40 | pays@54 64"},
    {M::ID_BOUTIQUE, "judges@20 40 | pays@54 64"},
    {M::ID_ELECTRO_SHOP, "judges@20 50 | pays@54 64"},
    {M::ID_CAFE, "pays@24 34 | judges@40 90"},
    {M::ID_BAR, "judges@107 pays@167 167"},
    {M::ID_SUSHI, "judges@122 pays@162 162"},
    {M::ID_DINING, "pays@10 30 | 30 | judges@30 110"},
    {M::ID_RESTAURANT, "judges@40 pays@120 140"},
    {M::ID_MASSAGE_CHAIR, "pays@0 judges@22 52"},
    {M::ID_BEAUTY_SALON, "judges@42 pays@58 82"},
    {M::ID_SALON, "judges@36 pays@68 93"},
    {M::ID_O2CAPSULE, "pays@20 judges@157 166"},
    {M::ID_BATH, "pays@72 judges@76 80"},
    {M::ID_FOOT_BATH, "pays@72 judges@76 80"},
    {M::ID_DECK, "pays@72 judges@76 80"},
    {M::ID_PC_ROOM, "pays@79 judges@83 88"},
    {M::ID_SHRINE, "pays@10 judges@77 82"},
    {M::ID_GOLF_SIM, "pays@10 judges@110 130"},
    {M::ID_FLIGHT_SIM, "pays@10 judges@119 126"},
    {M::ID_THEATER_ROOM, "pays@20 judges@20 220"},
    {M::ID_NAP_ROOM, "pays@0 judges@50 70"},
    {M::ID_TOILET, "pays@36 judges@38 40"},
    {M::ID_CLINIC, "pays@108 judges@114 120"},
    {M::ID_SHOESHINE, "pays@131 judges@138 146"},
    {M::ID_ATM, "pays@77 judges@81 86"},
    {M::ID_INFOMATION, "pays@104 judges@106 116"},
    {M::ID_COINLOCKER, "pays@20 66 | judges@50 110"},
    {M::ID_POST, "pays@20 judges@68 88"},
    {M::ID_RENTAL, "pays@42 judges@58 62"},
    {M::ID_ARRIVAL_COUNTER, "89"},
    {M::ID_SECURITY_CHECK, "48 | 24"},
    {M::ID_IMMIGRATION, "106"},
};

// Walks through all chip models and not just the table, so a chargeable facility without a row is
// still held to paying and judging. Rows without a charge, such as the arrival counter, are
// checked for their story and order but not for money.
TEST_F(Stays, EachVisitTakesItsTimeIsPaidOnceAndLeavesTheFacilityInOrder) {
    for (const ChipModel& model : ChipModel::data()) {
        const auto visit =
            std::ranges::find_if(kVisits, [&](const auto& row) { return row.model == model.id_; });
        const bool isKnown = visit != std::end(kVisits);
        const bool isPaid = model.Check(M::FLAG_VISIT) && model.chargeType_ != M::ChargeTypes::None;
        if (!isKnown && !isPaid) continue;
        SCOPED_TRACE(model.name_.ToUtf8());
        for (const bool turned : {false, true}) {
            const Ref<Building> facility = Open(model.id_, turned);
            // Null says that this model can't be turned. Where it can, the same story is expected
            // both ways round.
            if (!facility) continue;
            // Read before the guest is sent. The model is a reference to the live record, so the
            // count read again further down includes his visit.
            const int32_t uses = model.useNum_;
            const int64_t cash = S::Money();
            const Ref<Human> customer = Send(facility, kBaker, 0);
            // The two matchers differ in type, so one branch has to name the common type for the
            // conditional to compile. The row is read just when there is one, since the search may
            // have ended past the table.
            EXPECT_THAT(Watch(*customer), isKnown ? testing::Matcher<std::string>(visit->story)
                                                  : AllOf(HasSubstr("pays@"), HasSubstr("judges@")));
            EXPECT_EQ(customer->lastStayModelId_, model.id_);
            EXPECT_TRUE(facility->Visitors().empty());

            // The wait outlasts the 60 steps that follow, so the guest starts nothing new while
            // doors and other objects come to rest.
            customer->task_().Clear();
            customer->task_().AddWait(100);
            Step(60);
            EXPECT_EQ(Disorder(*facility), isKnown ? visit->disorder : "");
            if (model.chargeType_ == M::ChargeTypes::None) continue;
            EXPECT_EQ(model.useNum_, uses + 1);
            // Fatal on purpose: a record is read by position below.
            ASSERT_EQ(facility->GetVisitorRecordNum(), 1);
            if (model.chargeType_ != M::ChargeTypes::Money) continue;
            EXPECT_GT(S::Money(), cash);
            // The guest is alone, so the whole gain must be the sum in his record.
            EXPECT_EQ(S::Money() - cash, facility->visitorRecord_[5].at(0).money_);
        }
    }
}

TEST_F(Stays, ACrowdWithAPartyInItGetsThroughEveryFacility) {
    for (const auto& visit : kVisits) {
        if (!M::Get(visit.model).groupTowards_ && !M::Get(visit.model).groupLine_) continue;
        SCOPED_TRACE(M::Get(visit.model).name_.ToUtf8());
        const Ref<Building> facility = Open(visit.model);
        const std::vector crowd{Send(facility), Send(facility, kDayTrippers), Send(facility, kStudent),
                                Send(facility, kFisherman)};
        // Counted before the first step, while the party is still whole. It may split to find
        // places and has to be back at this size after the visit.
        const size_t members = crowd[1]->groupChara_.size();
        ASSERT_GT(members, 1u);
        EXPECT_TRUE(AllLeave(crowd));
        EXPECT_TRUE(StepUntil([&] { return crowd[1]->groupChara_.size() == members; }));
        EXPECT_TRUE(StepUntil([&] { return facility->Visitors().empty(); }));
        if (facility->Model().chargeType_ != M::ChargeTypes::Money || visit.model == M::ID_ATM) continue;
        // Both sides are yes or no: somebody has spent money exactly if the facility gives him a
        // bonus above zero. A guest who didn't pay and has no bonus passes too.
        for (const Ref<Human>& customer : crowd)
            EXPECT_EQ(customer->Money() < kWallet, facility->GetAffinityBonus(*customer) > 0);
    }
}

TEST_F(Stays, APartyOfThreeGetsThroughFacilitiesWithTwoSeats) {
    for (const int32_t model : {M::ID_MASSAGE_CHAIR, M::ID_BAR, M::ID_CAFE}) {
        SCOPED_TRACE(M::Get(model).name_.ToUtf8());
        const Ref<Building> facility = Open(model);
        const Ref<Human> party = Send(facility, kChoir);
        ASSERT_EQ(party->groupChara_.size(), 3u);
        // This follows the leader alone. The next check waits until whoever split off has joined
        // him again.
        EXPECT_TRUE(AllLeave({party}));
        EXPECT_TRUE(StepUntil([&] { return party->groupChara_.size() == 3; }));
    }
}

// When the half that needs two seats is served first, it has the whole table.
TEST_F(Stays, HalfAPartyLeavesTheTableToTheHalfThatWaitsForItAtTheCounter) {
    const Ref<Human> party = Send(Open(M::ID_CAFE), kChoir);
    ASSERT_TRUE(StepUntil([&] { return party->GetDisbandGroupHuman() != nullptr; }));
    const Ref<Human> rest = party->GetDisbandGroupHuman();
    // Three people split into one and two. Exchanging the members gives each half the other's
    // size, which brings about the order of service described above.
    std::swap(party->groupChara_, rest->groupChara_);
    EXPECT_TRUE(AllLeave({party, rest}));
}

// A couple at the head of the line needs both chairs, and so never lets the other half pass.
TEST_F(Stays, HalfAPartyIsNotMassagedOnlyWhenTheOtherHalfGetsPastTheLine) {
    const Ref<Building> chairs = Open(M::ID_MASSAGE_CHAIR);
    const Ref<Human> party = Enter(kDayTrippers, CustomerTypes::Guest, kAway);
    // Split by hand, so that the halves can join the line separately with the couple between them.
    const Ref<Human> member = party->DisbandGroup(false);
    const auto join = [&](const Ref<Human>& customer) {
        customer->StartQueue(*chairs, 0, kAnyNode, false);
        customer->task_().AddStay(chairs, 0, kAnyNode, 0);
    };
    join(party);
    const Ref<Human> couple = Send(chairs, kDayTrippers);
    // One step is all that is allowed: the couple has to be at the head before the other half
    // joins, or the line would not have the order this test is about.
    ASSERT_TRUE(StepUntil([&] { return couple->targetQueueIndex_ == 0; }, 1));
    join(member);
    EXPECT_TRUE(AllLeave({party, member, couple}));
}

TEST_F(Stays, AVisitorGoesOnAfterItsFacilityWasDemolished) {
    for (const auto& visit : kVisits) {
        SCOPED_TRACE(M::Get(visit.model).name_.ToUtf8());
        const Ref<Building> facility = Open(visit.model);
        const std::vector inside{Send(facility, kDayTrippers), Send(facility)};
        // Either of the two may get in first, so both are watched.
        ASSERT_TRUE(
            StepUntil([&] { return IsIn(*inside[0], visit.model) || IsIn(*inside[1], visit.model); }));
        Step(32);
        Demolish();
        Step(2);
        // Looks at everybody in the world, since a couple that was split has become more people
        // than were sent. The held Ref keeps the demolished building comparable, and whatever the
        // stay did to visibility or state must be undone within two steps.
        for (const Ref<Human>& agent : app().world_->GetObjects<Human>()) {
            EXPECT_NE(agent->targetBuild_.Get(), facility.Get());
            EXPECT_NE(agent->task_().FirstId(), HumanTask::ID_STAY);
            EXPECT_TRUE(agent->Visible());
            EXPECT_NE(agent->state_, Human::STATE_SLEEP);
        }
    }
}

TEST_F(Stays, AStayGoesOnAfterALoad) {
    const Ref<Human> saved = Send(Open(M::ID_BAR));
    ASSERT_TRUE(StepUntil([&] { return IsIn(*saved, M::ID_BAR); }));
    // Well inside the visit but before the judgement at 107, so the story read after the load
    // still contains both events.
    Step(80);
    SaveAndLoad();
    // The guest is fetched from the world again because the old Ref belongs to the one before the
    // load. He is the sole person there.
    EXPECT_EQ(Watch(*app().world_->GetObjects<Human>()[0]), "judges@107 pays@167 167");
}

TEST_F(Stays, TheKeeperForgetsAGuestWhoHasVanished) {
    const Ref<Building> bar = Open(M::ID_BAR);
    const Ref<Human> first = Send(bar);
    ASSERT_TRUE(StepUntil([&] { return IsIn(*first, M::ID_BAR); }));
    first->Dispose();
    // Makes sure of the starting point: the keeper is still bound to the seat of the guest who is
    // gone. The next guest must nevertheless be served in the usual time.
    ASSERT_NE(bar->GetExtension<map::building::Bar>()->cookTarget_, -1);
    EXPECT_EQ(Watch(*Send(bar)), "judges@107 pays@167 167");
}

TEST_F(Stays, HalfAPartyThatOnlyWaitsForTheOtherDoesNotKeepTheKeeperBusy) {
    const Ref<Building> facility = Open(M::ID_BAR);
    // A reference, so the steps below change what it shows. It holds the node being served, or -1
    // for none.
    int32_t& servedSeat = facility->GetExtension<map::building::Bar>()->cookTarget_;
    const Ref<Human> party = Send(facility, kDayTrippers);
    ASSERT_TRUE(StepUntil([&] { return party->GetDisbandGroupHuman() != nullptr; }));
    const std::vector halves{party, party->GetDisbandGroupHuman()};
    ASSERT_TRUE(StepUntil([&] { return servedSeat != -1; }));
    // Copied, because the reference may move on to another seat.
    const int32_t firstSeat = servedSeat;
    const Ref<Human> first = halves[party->targetNodeId_ == firstSeat ? 0 : 1];
    first->task_().First()->Frame = 100;  // served, while the keeper is taken by a guest who has vanished
    EXPECT_TRUE(AllLeave(halves));
}

TEST_F(Stays, ThePostOfficeIsJudgedOnceHoweverManyFormsOneFillsIn) {
    const Ref<Building> office = Open(M::ID_POST);
    const int32_t uses = office->Model().useNum_;
    // With four guests, some have to write more than one form while the counter is taken, yet the
    // count may rise by four and no more.
    const std::vector crowd{Send(office), Send(office), Send(office), Send(office)};
    EXPECT_TRUE(AllLeave(crowd));
    EXPECT_EQ(office->Model().useNum_ - uses, std::ssize(crowd));
}

TEST_F(Stays, OneFormIsEnoughAtThePostOfficeHoweverBusyTheCounterIs) {
    const Ref<Building> office = Open(M::ID_POST);
    const Ref<Human> busy = Send(office, kBaker, 0);
    ASSERT_TRUE(StepUntil([&] { return IsIn(*busy, M::ID_POST); }));
    const Ref<Human> writer = Send(office);
    EXPECT_TRUE(StepUntil(
        [&] {
            // Put back to the start at each check, the first guest never finishes and keeps the
            // counter for the whole test. The writer has to leave all the same.
            busy->task_().First()->Frame = 0;
            return HasLeft(*writer);
        },
        2 * kHour));
}

TEST_F(Stays, ALineStandsStraightBehindTheDeskAndIsSoonServedFromWhereverPeopleCome) {
    constexpr int32_t kSteps = 15;
    for (const int32_t model : {M::ID_CHECKIN_COUNTER, M::ID_SECURITY_CHECK, M::ID_IMMIGRATION}) {
        for (const Location& from :
             {Location(27, 34), Location(35, 34), Location(27, 38), Location(35, 38)}) {
            for (const bool turned : {false, true}) {
                // Used without a check for null, so a model added to this list has to be one that
                // can be turned.
                const Ref<Building> desk = Open(model, turned);
                SCOPED_TRACE(desk->Model().name_.ToUtf8() + " from " + from.ToString().ToUtf8() +
                             (turned ? " turned" : ""));
                const std::vector line{Send(desk), Send(desk), Send(desk), Send(desk)};
                // Moved before the first step, so the whole walk starts from the chosen corner and
                // not from kAway.
                for (const Ref<Human>& customer : line)
                    customer->Position = airport().GetCellCenter(from);
                // Those still on their way to the desk don't count, so this turns false between
                // two customers.
                const auto isServed = [&] { return desk->GetStayNum(0, {.onlyArrived = true}) > 0; };
                ASSERT_TRUE(StepUntil([&] { return line[3]->targetQueueArrived_ && isServed(); }));
                Point seat;
                int32_t facing;
                desk->GetUsagePosition(0, 0, seat, facing);
                // The last in line must look the same way as the one at the desk, which a bent
                // line would not give.
                EXPECT_EQ(line[3]->dir_, facing);
                ASSERT_TRUE(StepUntil([&] { return !isServed(); }));
                // The gap between two customers may last at most kSteps steps.
                EXPECT_TRUE(StepUntil(isServed, kSteps));
            }
        }
    }
}

TEST_F(Stays, AtAGateThoseWhoMayBoardPassThoseWhoseFlightIsNotCalled) {
    const Ref<TimeTable> called = Departure(1), later = Departure(8);
    const Ref<Human> first = Passenger(kBaker, later), second = Passenger(kStudent, later),
                     last = Passenger(kFisherman, called);
    // One after the other, each settled before the next sets out. That fixes the order: the first
    // has the place, the second heads the line and the last stands behind him.
    for (const Ref<Human>& passenger : {first, second, last}) {
        passenger->GotoBoardingGate();
        ASSERT_TRUE(StepUntil(
            [&] { return IsIn(*passenger, M::ID_BOARDING_GATE) || passenger->targetQueueArrived_; }));
    }
    called->ChangeState(TimeTable::States::Boarding);
    EXPECT_TRUE(StepUntil([&] { return IsIn(*last, M::ID_BOARDING_GATE); }, kHour / 3));
    EXPECT_EQ(Point(last->Position), called->gate_->GetUsagePosition(0, 0)) << "or he might walk round";
    EXPECT_TRUE(IsIn(*first, M::ID_BOARDING_GATE));
    // He was passed but has kept his place at the head.
    EXPECT_EQ(second->targetQueueIndex_, 0);
}

TEST_F(Stays, AtAGateNobodyTakesASeatFromThoseWhoWalkThroughAndNeedNone) {
    const Ref<TimeTable> called = Departure(1), later = Departure(8);
    // Boarding is open from the start here and the three set out together, unlike in the test
    // above.
    called->ChangeState(TimeTable::States::Boarding);
    const Ref<Human> first = Passenger(kBaker, later), second = Passenger(kStudent, later),
                     last = Passenger(kFisherman, called, kAway);
    for (const Ref<Human>& passenger : {first, second, last})
        passenger->GotoBoardingGate();
    EXPECT_TRUE(StepUntil([&] { return IsIn(*last, M::ID_BOARDING_GATE); }));
    EXPECT_TRUE(IsIn(*first, M::ID_BOARDING_GATE));
    EXPECT_EQ(second->targetQueueIndex_, 0);
}

TEST_F(Stays, AVisitCountsOnceWhereRecordAndTimelineBothNameItsMoments) {
    ChipModel& model = M::Get(M::ID_VENDOR);
    // The record is shared by the whole program run, so the old values have to return even if the
    // test ends early. They are captured here, before the line below overwrites them.
    const Finally restored([&, before = std::pair(model.payChargeFrame_, model.paySatisfactionFrame_)] {
        std::tie(model.payChargeFrame_, model.paySatisfactionFrame_) = before;
    });
    const int32_t uses = model.useNum_;
    // The vendor's timeline pays at 10 and judges at 50, so it reaches both moments after the
    // record has already brought them about.
    model.payChargeFrame_ = model.paySatisfactionFrame_ = 5;  // percent, before its timeline says so
    const Ref<Building> vendor = Open(M::ID_VENDOR);
    const Ref<Human> customer = Send(vendor);
    EXPECT_TRUE(AllLeave({customer}));
    EXPECT_EQ(model.useNum_ - uses, 1);
    EXPECT_EQ(vendor->GetVisitorRecordNum(), 1);
}

// The player turns the theatre while somebody watches the film, which he is to judge some time later.
TEST_F(Stays, AJudgementThatComesLateDoesNotCountForTheNextVisit) {
    const Ref<Building> theatre = Open(M::ID_THEATER_ROOM);
    const Ref<Human> customer = Send(theatre);
    ASSERT_TRUE(StepUntil([&] { return customer->addSatisfactionDelay_.has_value(); }));
    airport().Replace(kSite.Xi, kSite.Yi, kSite.Xi, kSite.Yi, theatre->Frame() + 10000);
    // Turning the theatre has to end the visit at once, while the judgement is still outstanding.
    ASSERT_TRUE(StepUntil([&] { return HasLeft(*customer); }, 1));
    const Ref<Building> vendor = Place(M::ID_VENDOR, kAway.Xi, kAway.Yi);
    // Taken after he has left the theatre, so the late judgement must still raise the first count.
    const int32_t films = theatre->Model().useNum_, drinks = vendor->Model().useNum_;
    customer->task_().AddQueue(vendor, 0, kAnyNode);
    customer->task_().AddStay(vendor, 0, kAnyNode, 0);
    ASSERT_TRUE(StepUntil([&] { return IsIn(*customer, M::ID_VENDOR); }));
    ASSERT_TRUE(customer->addSatisfactionDelay_.has_value());
    // Brings the old judgement down to 5 at most, so it falls due before the vendor's own at 50.
    // Each facility must then count one use.
    customer->addSatisfactionDelay_->wait = std::min(customer->addSatisfactionDelay_->wait, 5);
    EXPECT_TRUE(AllLeave({customer}));
    EXPECT_EQ(theatre->Model().useNum_ - films, 1);
    EXPECT_EQ(vendor->Model().useNum_ - drinks, 1);
}

TEST_F(Stays, PartsChangeTheTimeline) {
    // Compare with kVisits: at the drug store the part takes 52 frames off the start, so 62, 92
    // and 132 become 10, 40 and 80. The massage chair is judged at 20 instead of 22 and still ends
    // at 52.
    for (const auto& [model, part, story] :
         {std::tuple{M::ID_ELECTRO_SHOP, data::PartsData::ID_SPEED_REGI, "judges@20 50 | pays@10 20"},
          {M::ID_DRUG_STORE, data::PartsData::ID_SPEED_REGI, "pays@10 judges@40 80"},
          {M::ID_MASSAGE_CHAIR, data::PartsData::ID_KNEADING_BALL, "pays@0 judges@20 52"}}) {
        const Ref<Building> facility = Open(model);
        facility->parts_ = New<Parts>(data::PartsData::Get(part), 1);
        EXPECT_EQ(Watch(*Send(facility)), story);
    }
}

TEST_F(Stays, AnEmptyShopTurnsItsCustomerAway) {
    const Ref<Building> shop = Open(M::ID_GIFT_SHOP);
    // The shelves keep their number and just lose their goods.
    std::ranges::fill(shop->goods_, nullptr);
    const Ref<Human> customer = Send(shop);
    EXPECT_TRUE(AllLeave({customer}));
    EXPECT_EQ(customer->Money(), kWallet);
    EXPECT_EQ(shop->GetVisitorRecordNum(), 0);
}

TEST_F(Stays, ASofaRestsBeyondTheUsualAndTheCallToTheGateEndsThat) {
    const Ref<Human> sitter = Send(Open(M::ID_SOFA));
    // Changed before the first step, so he reaches the sofa as an exhausted passenger who has
    // already checked in.
    sitter->customerType_ = CustomerTypes::Departure;
    sitter->plan_ = Departure(6);
    sitter->flag_ |= Human::FLAG_CHECK_IN;
    sitter->stamina_ = 0;
    EXPECT_TRUE(StepUntil([&] { return sitter->stamina_ > 110; }));
    EXPECT_EQ(sitter->staminaMax_, 150);
    sitter->flag_ |= Human::FLAG_BOARDING_ANNOUNCE;
    Step();
    // A single step must have replaced the rest on the sofa by a line and a stay.
    EXPECT_EQ(TasksOf(*sitter), "QUEUE:12 STAY");
    ASSERT_TRUE(StepUntil([&] { return IsIn(*sitter, M::ID_BOARDING_GATE); }));
    Step(50);
    EXPECT_TRUE(IsIn(*sitter, M::ID_BOARDING_GATE));
    // Nothing but the cancellation may get him out: he has just been seen to remain for 50 steps.
    sitter->plan_->ChangeState(TimeTable::States::Canceled);
    Step();
    EXPECT_FALSE(IsIn(*sitter, M::ID_BOARDING_GATE));
}

TEST_F(Stays, TheCounterSellsOnlyOurTicketsAndOnlyToThoseWhoCanFly) {
    enum Trouble { kNone, kCancelled, kNoSecurity };
    for (const auto& [isOurs, trouble] :
         {std::pair{true, kNone}, {false, kNone}, {true, kCancelled}, {true, kNoSecurity}}) {
        const Ref<Building> counter = Open(M::ID_CHECKIN_COUNTER);
        const Ref<TimeTable> flight = Departure(6);
        if (isOurs) flight->airlineCompany_ = &data::AirlineData::My();
        const Ref<Human> passenger = Send(counter);
        const auto seat =
            flight->passengerList_.emplace_back(New<TimeTable::Passenger>(passenger->Character()));
        seat->human_ = passenger;
        seat->seatClass_ = TimeTable::SeatClass::First;
        passenger->plan_ = flight;
        passenger->customerType_ = CustomerTypes::Departure;
        passenger->baggage_ = Human::Baggages::SuitCase;
        ASSERT_TRUE(StepUntil([&] { return IsIn(*passenger, M::ID_CHECKIN_COUNTER); }));
        // Trouble starts when he is already at the counter, so the running stay has to notice it
        // and not the way there.
        if (trouble == kNoSecurity) passenger->flag_ |= Human::FLAG_NEED_SECURTYCHECK;
        if (trouble == kCancelled) flight->state_ = TimeTable::States::Canceled;

        const int64_t cash = S::Money();
        // A foreign airline's passenger takes the full 71 frames as well; he differs just in the
        // fare, which stays 0.
        EXPECT_EQ(Watch(*passenger), trouble == kNone ? "71" : "10");
        EXPECT_EQ(seat->fare_, isOurs && trouble == kNone ? flight->GetTicketPrice(seat->seatClass_) : 0);
        // The division drops the last digit: a fare of 1234 would bring in 1230.
        EXPECT_EQ(S::Money() - cash, seat->fare_ / 10 * 10);
        EXPECT_EQ(passenger->Check(Human::FLAG_CHECK_IN), trouble == kNone);
        EXPECT_EQ(passenger->Check(Human::FLAG_EXIT), trouble != kNone);
        // The size is compared with a yes or no, so it must be exactly one bag after a check-in
        // and none otherwise.
        EXPECT_EQ(counter->GetExtension<map::building::CheckInCounter>()->baggageList_.size(),
                  trouble == kNone);
        EXPECT_TRUE(counter->Visitors().empty());
    }
}

TEST_F(Stays, TheBeltIsInReachFromEachPlaceAndABagComesOverFromAnother) {
    for (const bool turned : {false, true}) {
        const Ref<Building> belt = Open(M::ID_BELT_CONVEYOR, turned);
        for (int32_t node = 0; node < belt->GetUsageNodeNum(0); node++) {
            const Ref<Human> owner = Send(belt, kBaker, node);
            belt->GetExtension<BeltConveyor>()->AddBaggage(owner);
            // He leaves once he has his bag, so running out of steps means that it can't be
            // reached from this node.
            ASSERT_TRUE(AllLeave({owner})) << "node " << node << (turned ? ", turned" : "");
            EXPECT_EQ(owner->baggage_, Human::Baggages::SuitCase);
            EXPECT_TRUE(belt->GetExtension<BeltConveyor>()->baggageList_.empty());
        }
    }
    const Ref<Building> belt = Open(M::ID_BELT_CONVEYOR);
    const auto here = belt->GetExtension<BeltConveyor>(),
               there = Place(M::ID_BELT_CONVEYOR, 35, 35)->GetExtension<BeltConveyor>();
    const Ref<Human> owner = Send(belt);
    here->AddBaggage(owner);
    // Locked, the bag isn't handed over, and its owner must still be waiting 300 steps later.
    here->baggageList_.back().unloadLock_ = true;
    Step(300);
    EXPECT_TRUE(IsIn(*owner, M::ID_BELT_CONVEYOR));
    there->AddBaggage(owner);
    EXPECT_TRUE(AllLeave({owner}));
    // The bag from the other belt ends his wait, and the locked one must be gone as well.
    EXPECT_TRUE(here->baggageList_.empty() && there->baggageList_.empty());
}

using Gate = airside::AirsideFixture;

TEST_F(Gate, AStarStepsAsideToWaveAndThenBoardsOnFootOrByBus) {
    SilenceEvents();
    for (const bool hasBus : {false, true}) {
        const Ref<Building> stand = OnApron(M::ID_SPOT, hasBus ? 24 : 32);
        stand->mood_ = hasBus ? kMoodForBus : 0;
        const Ref<Human> plane = Land(hasBus ? kJet : kLight, {kBaker});
        const Ref<TimeTable> arrival = plane->plan_;
        // The plane gets a new plan after its arrival. The star has to be booked on that one, so
        // the test waits for it.
        ASSERT_TRUE(Until([&] { return plane->plan_ != arrival; }));

        const Ref<Human> star = Passenger(data::Character::ID_ZENTRIK, plane->plan_);
        const auto seat = plane->plan_->passengerList_.emplace_back(New<Ticket>(star->Character()));
        seat->human_ = star;
        Watch(star);
        ASSERT_TRUE(UntilGone(star)) << Everyone();
        // Both ways to the plane share these tasks; the bus adds a single one before the group's
        // route.
        EXPECT_THAT(ChainOf(star),
                    testing::EndsWith(std::string("STAY MOVE DIR BYE_EVENT FLAG_ON:4096 MOVE ROUTE ") +
                                      (hasBus ? "RIDE_ON_BUS " : "") +
                                      "ROUTE_GROUP FLAG_ON:4096 ROUTE RIDE_ON_AIRPLANE"));
        EXPECT_TRUE(seat->isBoarding_);
        // The stand is cleared for the next round only after the plane has gone.
        ASSERT_TRUE(UntilGone(plane));
        Demolish(stand);
    }
}

}  // namespace
}  // namespace tarnwick::game::walkers
