/*
 * Drives a counter's waiting line through simulated frames and checks who holds a seat, who holds
 * which turn and where they stand. The Counter fixture places single walkers by hand and edits the
 * structure of the standing counter to vary its line, while Crowd sends forty guests through the
 * same hall and checks them after each frame. An agent goes from a turn to a seat, and the tests
 * read this straight from its target fields, where a turn of -1 means that it isn't waiting. The
 * last tests save and load the world in between, whole and damaged.
 */
#include <gmock/gmock.h>

#include <random>
#include <set>

#include "framework/main/ErrorInfo.h"
#include "framework/map/Cursor.h"
#include "framework/util/VfUtil.h"
#include "host/Log.h"
#include "tests/framework/map/TestHall.h"

namespace tarnwick::velto::framework::map::objects {
namespace {

using data::QueueLogics;
using data::QueuePoints;
using testing::ElementsAre;

// A hall with a counter of two seats and two places to wait.
class Counter : public testing::Test {
protected:
    // The fixed seed makes runs repeatable. The counter covers two cells, (9, 4) and (10, 4), and
    // is named by the right one; the coordinates in the tests are chosen around these.
    Counter() {
        util::VfUtil::SetRandomSeed(1);
        hall.map->BuildAtOnce(TestFolder::kCounter, 10, 4);
    }

    // Looked up on each call instead of being kept, so it stays right after a load or a rebuild.
    // The counter has to be the first building on the map.
    Ref<VfBuilding> Desk() const { return hall.map->GetBuildings().at(0); }
    // Hands out the structure by reference, so a test changes the rules of the counter that
    // already stands.
    static data::FrameSet& Structure() { return TestHall::Structure(TestFolder::kCounter); }
    static data::QueueData& Rule() { return Structure().Queue[0]; }

    // The agent gets a free seat at once if there is one, else the next turn in the line. To get
    // agents that wait, fill both seats with Seat() first.
    Ref<Walker> Join(int32_t x = 10, int32_t y = 9) const {
        const auto agent = hall.Enter(x, y);
        agent->StartQueue(*Desk(), 0, -1, false);
        return agent;
    }
    // Claims a seat past the line. The agent holds it from now on but still has to walk there, so
    // run some frames before relying on its arrival.
    Ref<Walker> Seat() const {
        const auto agent = hall.Enter(10, 9);
        EXPECT_TRUE(agent->SetStay(*Desk(), 0));
        return agent;
    }
    // Turn, location and place.
    static std::array<int32_t, 3> Standing(const Ref<Walker>& agent) {
        // The turn counts from 0 at the head of the whole line. The location is -1 in the line
        // itself and the number of a cell when the agent waits round the building; the place
        // counts within that location.
        return {agent->targetQueueIndex_, agent->targetOuterQueueLocation_, agent->targetOuterQueueIndex_};
    }
    static constexpr std::array<int32_t, 3> kNotWaiting{-1, -1, -1};

    TestHall hall{16, 16};
};

TEST_F(Counter, TheLineMovesUpWhenASeatIsFreed) {
    const auto left = Seat(), right = Seat();
    EXPECT_FALSE(hall.Enter(1, 1)->SetStay(*Desk(), 0));
    // A refused SetStay must not put the agent in the line: turn 0 is still free.
    EXPECT_EQ(Desk()->GetLastQueueIndex(0), 0);
    const auto a = Join(), b = Join(), c = Join();
    hall.Run(200);
    EXPECT_THAT(Standing(c), ElementsAre(2, -1, 2));
    EXPECT_THAT(Desk()->GetQueueObjects(true), ElementsAre(left, right, a, b, c));
    EXPECT_EQ(Desk()->GetQueueArrivedNum({}), 3);
    // Copied before the line moves, to compare with where b and c end up.
    const PointF first = a->Position, second = b->Position;

    right->ClearQueue();
    hall.Run();
    EXPECT_EQ(Desk()->GetStayObject(0, 1, false), a);
    // One frame is enough to hand over the seat but not to walk there: a holds seat 1, yet only
    // left counts as arrived.
    EXPECT_EQ(Desk()->GetStayNum({.onlyArrived = true}), 1);
    EXPECT_THAT(Standing(c), ElementsAre(1, -1, 1));
    hall.Run(50);
    EXPECT_TRUE(a->targetNodeArrived_ && a->task_->Empty());
    EXPECT_EQ(a->Position, Desk()->GetUsagePosition(0, 1));
    EXPECT_EQ(b->Position, first);
    EXPECT_EQ(c->Position, second);
}

TEST_F(Counter, SeatsAreCountedNotAgents) {
    const auto seated = Seat();
    const auto pair = hall.Enter(10, 9), pusher = hall.Enter(10, 9), coach = hall.Enter(10, 9);
    pair->seats = 2;
    // One seat is free, but 1 + 2 is more than the two there are, so the pair has to wait.
    pair->StartQueue(*Desk(), 0, -1, false);
    EXPECT_EQ(pair->targetQueueIndex_, 0);
    // With true an agent may pass those who wait if it fits, and 1 + 1 does. The coach with its 5
    // doesn't, so in spite of the flag it waits behind the pair.
    pusher->StartQueue(*Desk(), 0, -1, true);
    EXPECT_EQ(Standing(pusher), kNotWaiting);
    coach->seats = 5;
    coach->StartQueue(*Desk(), 0, -1, true);
    // Two seated with 1 each, the pair with 2 and the coach with 5 make 9 seats for four agents.
    EXPECT_EQ(Desk()->GetQueueNum(0, {.staying = true, .seats = true}), 9);

    // Each round empties the seats and lets in the next in line. The coach needs more than the two
    // seats there are, and would block the line forever if an empty counter didn't admit it.
    for (const auto& next : {pair, coach}) {
        for (const auto& agent : Desk()->GetStayObjects(0, false))
            agent->Destroy();
        hall.Run(100);
        EXPECT_THAT(Desk()->GetStayObjects(0, true), ElementsAre(next)) << "alone, anybody gets in";
    }
}

TEST_F(Counter, GroupsMayShareTheSeatsOfTheWholeBuilding) {
    // The limit of the building counts over all its groups. Group 1, a copy of group 0, has its
    // own seats free, yet the one agent seated in group 0 uses up the capacity of 1.
    Structure().Parent->UsageCapacity = 1;
    for (auto& groups : Structure().Nodes)
        groups.push_back(groups[0]);
    const auto seated = Seat(), other = hall.Enter(10, 9);
    other->StartQueue(*Desk(), 1, -1, false);
    hall.Run(100);
    EXPECT_THAT(Standing(other), ElementsAre(0, -1, 0));
    seated->ClearQueue();
    hall.Run();
    EXPECT_EQ(Standing(other), kNotWaiting);
}

TEST_F(Counter, APartyTooLargeForTheWholeBuildingGetsInWhenThatIsEmpty) {
    Structure().Parent->UsageCapacity = 3;
    const auto seated = Seat(), coach = hall.Enter(10, 9);
    // 4 is over the capacity of 3 even with nobody inside, so only the rule for an empty building
    // can let the coach in.
    coach->seats = 4;
    coach->StartQueue(*Desk(), 0, -1, false);
    hall.Run(100);
    EXPECT_EQ(coach->targetQueueIndex_, 0);
    seated->ClearQueue();
    hall.Run();
    EXPECT_EQ(Standing(coach), kNotWaiting);
}

TEST_F(Counter, AnAgentThatIsThereGoesBeforeOneThatIsStillFarAway) {
    Seat();
    // One seat is still free, so far gets it at once although it has to cross the hall. That
    // leaves turn 0 to alsoFar and turn 1 to near.
    const auto far = Join(1, 15), alsoFar = Join(2, 15), near = Join(10, 6);
    EXPECT_EQ(Standing(far), kNotWaiting);
    EXPECT_EQ(near->targetQueueIndex_, 1);
    hall.Run(60);
    // A seat that is held but not yet reached goes to an agent that is already on the spot, so
    // near sits down and far falls back into the line.
    EXPECT_TRUE(near->targetNodeArrived_);
    hall.Run(400);
    // The two hold turns 0 and 1 in either order, which makes the sum 1.
    EXPECT_EQ(far->targetQueueIndex_ + alsoFar->targetQueueIndex_, 1);
    for (const auto& agent : {far, alsoFar})
        EXPECT_EQ(agent->Position, Desk()->GetQueuePosition(*agent, {}, 0, agent->targetQueueIndex_).Pos);
}

TEST_F(Counter, TheFirstInLineGetsInThoughTheSecondStandsNearerToTheSeat) {
    // Puts the first designed place 60 lower, farther from the seat than the second. Among agents
    // that have both reached their places the turn decides, not the distance.
    Structure().Nodes[1][0][0].Pos += Point(0, 60);
    Seat();
    const auto right = Seat(), first = Join(), second = Join();
    hall.Run(200);
    right->ClearQueue();
    hall.Run(100);
    EXPECT_TRUE(first->targetNodeArrived_);
    EXPECT_EQ(second->targetQueueIndex_, 0);
}

TEST_F(Counter, BehindTheDesignedPlacesOneWaitsRoundTheBuilding) {
    Rule().Point = QueuePoints::Outside;
    std::string ring;
    // Each entry is a cell and the direction to face there, towards the counter. Its index is the
    // number of the location: 3 is 11,4 and 5 is 10,5.
    for (const auto [x, y, dir] : Desk()->OuterQueueLocations())
        ring += std::to_string(x) + "," + std::to_string(y) + "URDL"[dir] + " ";
    EXPECT_EQ(ring, "9,3D 10,3D 8,4R 11,4L 9,5U 10,5U ");

    const auto seated = Seat();
    // The comma operator works from left to right, so the turns are fixed: the two that join get 0
    // and 1 and fill the designed places.
    Seat(), Join(), Join();
    hall.Run(100);
    // These get turns 2 to 4 and wait round the building. The first two come from (10, 9) and
    // share location 5, while the third takes location 3, on the side it comes from.
    const auto below = Join(), behind = Join(), beside = Join(14, 4);
    hall.Run(100);
    EXPECT_THAT(Standing(behind), ElementsAre(3, 5, 1));
    EXPECT_THAT(Standing(beside), ElementsAre(4, 3, 0));
    EXPECT_EQ(Desk()->GetOuterQueueNum(0, 5), 2);
    EXPECT_EQ(beside->Position, hall.map->GetCellCenter(11, 4));
    seated->ClearQueue();
    hall.Run(2);
    // With turn 1 this agent leaves its cell for the second designed place. The one at location 3
    // stays where it is, and just its turn drops from 4 to 3.
    EXPECT_THAT(Standing(below), ElementsAre(1, -1, 1));
    EXPECT_THAT(Standing(beside), ElementsAre(3, 3, 0));

    // At the edge of the map some of those cells don't exist.
    hall.map->Replace(10, 4, 15, 0, -1);
    Seat(), Seat(), Join(), Join();
    // On (14, 0) and (15, 0) the counter has no cells above it or to its right. Location 5 keeps
    // its number although earlier ones are missing, and turn 2 shows that the move emptied the old
    // line.
    EXPECT_THAT(Standing(Join(15, 5)), ElementsAre(2, 5, 0));
}

TEST_F(Counter, PlacesAreLaidOutAsTheModelSays) {
    const auto agent = hall.Enter(10, 9);
    // The second argument is the point the line grows towards, so where a new place lies depends
    // on who asks for it.
    const auto place = [&](int32_t index) {
        return Desk()->GetQueuePosition(*agent, Point(agent->Position), 0, index);
    };
    const Point anchor = hall.map->GetCellPosition(10, 4);
    EXPECT_EQ(place(1).Pos, anchor + Point(10, 26));
    for (int32_t index = 2; index < 8; index++) {
        // A step of (12, 6) is sqrt(144 + 36) = 6 * sqrt(5) long, about 13.4, whichever diagonal
        // it follows.
        EXPECT_NEAR(PointF(place(index).Pos - place(index - 1).Pos).Length(), 6 * std::sqrt(5), 1.5) << index;
        EXPECT_EQ(place(index).Dir, Dir::UP) << "the line grows towards the agent, and looks ahead";
    }

    Rule().Logic = QueueLogics::Straight, Rule().PriorityDir = Dir::RIGHT, Rule().Interval = 4;
    // Places are kept once they are laid out, so after a change of the rule those from index 2 on
    // must be dropped, or the old ones would come back. place(1) is a designed one and serves as
    // the fixed start.
    Desk()->RemoveQueuePositions(0, 2);
    // An interval of 4 makes a step of 8 across and 4 down or up: RIGHT on the map runs down the
    // screen, UP runs up it. The agents look back along the line, hence LEFT.
    EXPECT_EQ(place(2).Pos, place(1).Pos + Point(8, 4));
    EXPECT_EQ(place(2).Dir, Dir::LEFT);
    Rule().PriorityDir = Dir::UP;
    Desk()->RemoveQueuePositions(0, 2);
    EXPECT_EQ(place(2).Pos, place(1).Pos + Point(8, -4));
    Structure().Obstacle = Grid<uint8_t>(6, 6, true);
    Desk()->RemoveQueuePositions(0, 2);
    EXPECT_NE(place(2).Pos, place(1).Pos + Point(8, -4)) << "something stands there";
    Structure().Obstacle = {};

    Rule().Point = QueuePoints::Outside;
    Structure().Nodes[1][0].clear();
    // The line now begins at the cell below the counter, so even place 0 changes and everything
    // has to be dropped. The two offsets add up to (6, -3).
    Desk()->RemoveQueuePositions(0, 0);
    EXPECT_EQ(place(0).Pos, hall.map->GetCellCenter(10, 5) + Point(15, -7) + Point(-9, 4));

    // The line also grows if there is no way to the agent.
    Rule().Logic = QueueLogics::Meandering;
    // (40, 40) is outside the hall of 16 by 16 cells. Without a route to follow the step must
    // still keep its length, 4 * sqrt(5) or about 8.9.
    agent->Position = hall.map->GetCellCenter(40, 40);
    EXPECT_NEAR(PointF(place(1).Pos - place(0).Pos).Length(), 4 * std::sqrt(5), 1);
}

TEST_F(Counter, PlacesWhoseNumbersHaveAGapAreTakenInTheirOrder) {
    const auto agent = hall.Enter(10, 9);
    const PointF second = Desk()->GetQueuePosition(*agent, {}, 0, 1).Pos;
    // Ids give the order and are no indices: the place with number 7 is still the second and is
    // found at index 1.
    Structure().Nodes[1][0][1].Id = 7;
    Desk()->RemoveQueuePositions(0, 0);
    EXPECT_EQ(Desk()->GetQueuePosition(*agent, {}, 0, 1).Pos, second);
}

TEST_F(Counter, AWindingLineNeverFoldsBackOntoItself) {
    const auto agent = hall.Enter(10, 9);
    std::vector<Point> places;
    for (int32_t index = 0; index < 30; index++) {
        // Some come from far away, some from the front, and some stand where the line ends.
        const Point start =
            index % 3 == 0 ? Point(agent->Position) : places.at(index % 3 == 1 ? 0 : index - 1);
        const Point place = Desk()->GetQueuePosition(*agent, start, 0, index).Pos;
        for (const Point& taken : places)
            EXPECT_GT(PointF(place - taken).Length(), 6) << index;
        places.push_back(place);
    }
}

TEST_F(Counter, TwoLinesThatBeginAtOneEntranceStandSideBySide) {
    Rule().Point = QueuePoints::Outside;
    Structure().Nodes[1][0].clear();
    for (auto& groups : Structure().Nodes)
        groups.push_back(groups[0]);
    // The second group needs its own entry here, at the same index as its nodes.
    Structure().Queue.push_back(Rule());
    const auto agent = hall.Enter(10, 9);
    std::vector<Point> places;
    for (int32_t guest = 0; guest < 20; guest++) {
        // The guests alternate between the lines: guest 5 asks for index 2 of group 1.
        const int32_t group = guest % 2;
        const Point place = Desk()->GetQueuePosition(*agent, Point(agent->Position), group, guest / 2).Pos;
        for (const Point& taken : places)
            EXPECT_GT(PointF(place - taken).Length(), 6) << guest;
        places.push_back(place);
        const auto waiting = hall.Enter(10, 9);
        waiting->SetStay(*Desk(), group);
        // Written by hand to make the agent one that waits at this turn, since -1 would count it
        // as seated. So the lines fill up without running any frames.
        waiting->targetQueueIndex_ = guest / 2;
    }
}

TEST_F(Counter, PlansCountWhenAskedForAndFollowTheBuilding) {
    Seat();
    const auto planner = hall.Enter(1, 1);
    planner->seats = 3;
    // The wait comes first in the list, so the queueing after it is just a plan: the planner holds
    // neither a seat nor a turn yet.
    planner->task_->AddWait(5);
    EXPECT_EQ(Desk()->GetQueueNum({.staying = true, .planned = true}), 1);
    planner->task_->AddQueue(Desk(), 0, 1);
    EXPECT_EQ(Desk()->GetQueueNum({.staying = true, .planned = true}), 2);
    // 1 for the seated agent and 3 for the planner.
    EXPECT_EQ(Desk()->GetQueueNum({.staying = true, .planned = true, .seats = true}), 4);
    EXPECT_EQ(Desk()->GetQueueNum({.planned = true}), 1);
    EXPECT_EQ(Desk()->GetQueueNum({.staying = true}), 1);
    EXPECT_EQ(Desk()->GetQueueNum(1, {.staying = true, .planned = true}), 0);
    EXPECT_FALSE(planner->GetQueue(*Desk(), Array<int32_t>::Of({1})));

    hall.map->Replace(10, 4, 5, 12, -1);
    EXPECT_EQ(planner->GetQueue().Target, Desk());
    EXPECT_EQ(Desk()->GetQueueNum({.staying = true, .planned = true}), 1) << "who was there is free";
    hall.map->Destruct(Desk()->Mapchip());
    // A plan without its building can't be carried out, and the wait before it goes as well.
    EXPECT_TRUE(planner->task_->Empty());
    EXPECT_FALSE(planner->GetQueues());
}

// ---- Forty guests

class Crowd : public Counter {
protected:
    static constexpr int32_t kGuests = 40;

    Crowd() {
        // Called when a guest is served, which must happen within 1 of its own seat. The ids land
        // in the log in the order of serving, which the tests compare with the order of the line.
        Guest::served = [this](Guest& guest) {
            EXPECT_LE(
                (guest.Position - guest.targetBuild_->GetUsagePosition(0, guest.targetNodeId_)).Length(), 1);
            log.push_back(guest.Id());
        };
    }

    void Arrive() {
        for (int32_t i = 0; i < kGuests; i++) {
            // The factors scatter the guests over columns 2 to 14 and rows 8 to 15: number 2
            // enters at (3, 14), since 14 % 13 is 1 and 6 % 8 is 6.
            hall.Enter<Guest>(2 + i * 7 % 13, 8 + i * 3 % 8);
            Run(3);
        }
    }
    void Run(int32_t frames) {
        // The frames are an upper limit, as an empty hall ends the run. HasFailure() is needed
        // because a failed ASSERT leaves just the helper it is in, and the loop would repeat it
        // each frame.
        while (frames-- > 0 && !hall.world->Agents().empty() && !HasFailure()) {
            hall.Run();
            CheckNobodyShares();
        }
    }
    void CheckNobodyShares() const {
        std::set<int32_t> seats, turns;
        std::set<std::pair<int32_t, int32_t>> places;
        for (const MapObject* guest : hall.world->Agents()) {
            // Guests without a target are on their way in or out and claim nothing. The others
            // either hold a seat or both a turn and a place, and no two may hold the same; this
            // relies on one counter with one group.
            if (!guest->targetBuild_) continue;
            if (guest->targetQueueIndex_ == -1) {
                ASSERT_TRUE(seats.insert(guest->targetNodeId_).second);
            } else {
                ASSERT_TRUE(turns.insert(guest->targetQueueIndex_).second);
                ASSERT_TRUE(
                    places.emplace(guest->targetOuterQueueLocation_, guest->targetOuterQueueIndex_).second);
                CheckStandsInPlace(*guest);
            }
        }
    }
    void CheckStandsInPlace(const MapObject& guest) const {
        // Someone still walking up can't be in place yet: it hasn't arrived, or its first task has
        // child tasks to finish.
        if (!guest.targetQueueArrived_ || !guest.task_->First()->Childs.empty()) return;
        const auto place = Desk()->GetOuterQueuePosition(guest, {}, 0, guest.targetOuterQueueLocation_,
                                                         guest.targetOuterQueueIndex_);
        ASSERT_LE((guest.Position - place.Pos).Length(), 1) << guest.Id();
    }
    void ExpectAllServedAndGone() {
        Run(5000);
        EXPECT_THAT(hall.world->Agents(), ElementsAre());
        // The set counts a guest once however often it was served. Tests that must rule out a
        // second serving check the size of the log as well.
        EXPECT_EQ(std::set(log.begin(), log.end()).size(), kGuests);
    }

    std::vector<int64_t> log;
};

// The order matters: AnyLine compares with >= to give the last two the outside rule.
enum class Line { Winding, Straight, RoundTheBuilding, FromTheEntrance };
class AnyLine : public Crowd, public testing::WithParamInterface<Line> {
protected:
    AnyLine() {
        if (GetParam() == Line::Straight) Rule().Logic = QueueLogics::Straight;
        if (GetParam() >= Line::RoundTheBuilding) Rule().Point = QueuePoints::Outside;
        // With no designed places left, the whole line has to form outside.
        if (GetParam() == Line::FromTheEntrance) Structure().Nodes[1][0].clear();
    }
};
INSTANTIATE_TEST_SUITE_P(, AnyLine,
                         testing::Values(Line::Winding, Line::Straight, Line::RoundTheBuilding,
                                         Line::FromTheEntrance));

TEST_P(AnyLine, AllAreServedInTurnAndLeaveNothingBehind) {
    // Taken before the first guest enters, so the count at the end shows whether a guest or one of
    // its tasks outlives the run.
    const int64_t living = Object::Living();
    Arrive();
    Run(400);  // by now all stand in the line
    std::vector<int64_t> expected = log;
    for (const auto& guest : Desk()->GetQueueObjects(false))
        expected.push_back(guest->Id());
    // Those called but not yet seated belong between the served and the line: with 12 in the log
    // they go in at index 12. The ones that have arrived are in the log already.
    for (const auto& guest : Desk()->GetStayObjects(0, false))
        if (!guest->targetNodeArrived_) expected.insert(expected.begin() + std::ssize(log), guest->Id());
    ExpectAllServedAndGone();
    ASSERT_EQ(log.size(), kGuests);
    // Two that are called together may reach their seats in either order.
    for (size_t i = 0; i < log.size(); i++)
        EXPECT_NEAR(std::ranges::find(expected, log[i]) - expected.begin(), i, 1) << "guest " << log[i];
    EXPECT_EQ(Object::Living(), living);
}

TEST_P(AnyLine, NobodyIsStuckWhenTheCounterIsMovedOrDemolished) {
    Arrive();
    Run(200);
    hall.map->Replace(10, 4, 6, 11, 1);
    Run(400);
    hall.map->Destruct(Desk()->Mapchip());
    // The checks in Run must not ask for Desk() now, as there is no building. They don't, because
    // nobody has a target any more.
    Run(1);
    for (const MapObject* guest : hall.world->Agents())
        EXPECT_FALSE(guest->targetBuild_);
    hall.map->BuildAtOnce(TestFolder::kCounter, 13, 13);
    ExpectAllServedAndGone();
}

TEST_P(AnyLine, ASaveInTheMiddleLosesNobody) {
    hall.map->AddDoor(Desk(), hall.map->GetCellCenter(7, 6), hall.map->GetCellCenter(12, 6), 6, u"door");
    Arrive();
    for (int save = 0; save < 6; save++) {
        const Bytes saved = hall.Save();
        hall.Load(saved);
        // A loaded world has to save to the very same bytes, so whatever a load drops or reorders
        // shows up at once, before the frames that follow.
        ASSERT_TRUE(std::ranges::equal(hall.Save(), saved));
        Run(150);
    }
    ExpectAllServedAndGone();
    EXPECT_EQ(log.size(), kGuests);
}

TEST_F(Crowd, AGameGoesOnAfterLoadingAsItWouldHave) {
    Rule().Logic = QueueLogics::Straight;
    Arrive();
    const Bytes saved = hall.Save();
    std::vector<int64_t> logs[2];
    // The first round goes on with the live world, the second with the loaded one. Both get the
    // same seed, so a difference can come only from what the save lost.
    for (auto& rest : logs) {
        log.clear();
        util::VfUtil::SetRandomSeed(5);
        Run(5000);
        rest = log;
        hall.Load(saved);
    }
    EXPECT_EQ(logs[0], logs[1]);
}

// Saves don't hold the places: they are where people stand.
TEST_F(Crowd, AnAgentThatComesAfterALoadWaitsBehindTheOthers) {
    Arrive();
    Run(200);
    hall.Load(hall.Save());
    for (const int32_t corner : {2, 14})
        hall.Enter<Guest>(corner, 2), hall.Enter<Guest>(corner, 14);
    Run(300);
    const auto line = Desk()->GetQueueObjects(false);
    // Makes sure that there are enough agents in the line for the comparison of pairs to mean
    // something.
    ASSERT_GT(line.size(), 20);
    for (size_t i = 0; i < line.size(); i++)
        for (size_t j = 0; j < i; j++)
            EXPECT_GT((line[i]->Position - line[j]->Position).Length(), 5) << i << " on " << j;
}

TEST(WorldRecord, ADamagedOneIsAnErrorOrAWorldThatRuns) {
    host::SetLogSink([](auto) {});
    TestHall hall({"....", "...C", "....", "...."});
    hall.map->AddDoor(nullptr, hall.map->GetCellCenter(0, 2), hall.map->GetCellCenter(3, 2), 6, u"door");
    for (int32_t i = 0; i < 5; i++)
        hall.Enter<Guest>(i % 4, 3)->AddBoundingLine({0, 0}, {1, 1});
    hall.Run(12);
    const Bytes saved = hall.Save();
    // Loaded once before counting, so that the count at the end, also taken after a load, compares
    // like with like.
    hall.Load(saved);
    const int64_t living = Object::Living();
    hall.map->Cursor()->SetFocusObject(hall.world->GetObject<Guest>());  // which holds the map in turn

    // Starts with an empty record. One that is cut off anywhere must be refused, never loaded in
    // part.
    for (int32_t length = 0; length < saved.Length(); length += 7)
        EXPECT_THROW(hall.Load(Bytes::Of(saved.Span(0, length))), Exception) << length;
    std::mt19937 random(1);
    const char* const wanted = std::getenv("TARNWICK_DAMAGE_RUNS");
    // The variable allows longer runs than the usual 1500; the fixed seed lets a failing run be
    // repeated.
    for (int32_t run = wanted ? std::atoi(wanted) : 1500; run > 0; run--) {
        // The damage goes into a copy, as the whole record is needed for the later rounds and the
        // last load.
        const Bytes damaged = saved.Clone();
        for (uint32_t changes = 1 + random() % 3; changes > 0; changes--)
            damaged[random() % damaged.Length()] =
                random() % 2 ? random() : "\x00\x01\x7F\x80\xFF"[random() % 5];
        try {
            hall.Load(damaged);
            hall.Run(3);
            hall.Save();
        } catch (const Exception&) {
            // Takes the stored error away so that it doesn't carry over into the next round. An
            // exception of another type isn't caught and fails the test.
            main::ErrorInfo::Take();
        }
    }
    hall.Load(saved);
    // Loads that broke off halfway must have released what they had built, and the old world must
    // be gone in spite of the focus.
    EXPECT_EQ(Object::Living(), living);
}

}  // namespace
}  // namespace tarnwick::velto::framework::map::objects
