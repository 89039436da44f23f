/*
 * Sends agents over small maps drawn in letters and checks the way they plan, the places they pass
 * and where they stop. Each test builds a TestHall, lets agents enter, gives them tasks through
 * task_ and then runs the world frame by frame. PlannedMoves looks at the plan after a single
 * frame, while Track follows an agent until its tasks are done. A test that changes a model's
 * structure does so after the hall is built, and must report the whole map as changed before
 * anyone walks.
 */
#include "framework/map/objects/MapObject.h"

#include <gmock/gmock.h>

#include <random>

#include "framework/main/ErrorInfo.h"
#include "tests/framework/map/TestHall.h"

namespace tarnwick::velto::framework::map::objects {
namespace {

using script::MapTaskController;
using testing::ElementsAre;
using testing::HasSubstr;

// The points of the moves that its route has become in the first frame.
std::vector<Point> PlannedMoves(const TestHall& hall, Walker& agent, const Point& goal, bool strict = true) {
    // The route task turns into move tasks when it is first updated, hence the single frame. The
    // result is empty when no way was found.
    agent.task_->AddRoute(goal, strict, false);
    hall.Run();
    std::vector<Point> points;
    for (const auto& move : agent.task_->SearchAll(MapTaskController::ID_MOVE))
        points.emplace_back(std::lround(move->F[0]), std::lround(move->F[1]));
    return points;
}

// Where it is after each frame, until it has nothing left to do.
std::vector<PointF> Track(const TestHall& hall, Walker& agent) {
    std::vector<PointF> track;
    // The position is added after the frame has run, so the starting point is not in the list. The
    // limit of 2000 frames ends the loop for an agent that never gets done.
    for (; !agent.task_->Empty() && track.size() < 2000; track.push_back(agent.Position))
        hall.Run();
    return track;
}

TEST(MapObject, KnowsItsRouteAsPoints) {
    const TestHall hall(8, 8);
    const auto agent = hall.Enter(2, 4);
    const auto center = [&](int32_t x) { return hall.map->GetCellCenter(x, 4); };
    const Point goal = center(5) + Point(3, 1);
    EXPECT_THAT(agent->GetRoute(goal.X, goal.Y),
                ElementsAre(center(2), center(3), center(4), center(5), goal));
    // The next cell is half a chip away in both directions, 30 and 15, so a step is about 33.54
    // long and three make 100.62.
    EXPECT_NEAR(agent->GetRouteDistance(center(5).X, center(5).Y), 3 * std::hypot(30, 15), 0.01);
    // A point that cannot be reached gives just that point.
    EXPECT_THAT(agent->GetRoute(-500, -500), ElementsAre(Point(-500, -500)));

    // The route has to win over the move queued before it, and the turn after it has no place to
    // offer.
    agent->task_->AddMove(1, 2, 100);
    agent->task_->AddRoute(goal, true, false);
    agent->task_->AddDir(Dir::LEFT);
    EXPECT_EQ(agent->GetTargetPoint(), goal);
}

TEST(MapObject, KeepsItsLaneAndTurnsOnce) {
    const TestHall hall(8, 8);
    const auto center = [&](int32_t x, int32_t y) { return hall.map->GetCellCenter(x, y); };
    // Three cells in a straight line become one move.
    EXPECT_THAT(PlannedMoves(hall, *hall.Enter(2, 4), center(5, 4)), ElementsAre(center(5, 4)));

    const auto turner = hall.Enter(2, 2);
    turner->dir_ = Dir::RIGHT;
    turner->Position += Point(-4, 2);
    // Along x a cell lies (30, 15) further, along y (-30, 15). The start is off its centre only
    // along y, by (-4, 2), and the goal only along x, by (6, 3). The lanes therefore cross at (2,
    // 5), their sum, and that is the one turn.
    EXPECT_THAT(PlannedMoves(hall, *turner, center(5, 5) + Point(6, 3)),
                ElementsAre(center(5, 2) + Point(2, 5), center(5, 5) + Point(6, 3)));

    for (const bool strict : {true, false}) {
        const auto aside = hall.Enter(2, 4);
        aside->Position += Point(-2, 4);
        // It keeps its offset of (-2, 4) all the way. Only a strict route adds the short last move
        // to the exact goal.
        std::vector<Point> expected{center(5, 4) + Point(-2, 4)};
        if (strict) expected.push_back(center(5, 4) + Point(10, 2));
        EXPECT_EQ(PlannedMoves(hall, *aside, center(5, 4) + Point(10, 2), strict), expected);
    }
    EXPECT_THAT(PlannedMoves(hall, *hall.Enter(2, 4), {-500, -500}), ElementsAre());
}

TEST(MapObject, ArrivesFromAnywhereWithoutTouchingWallsOrFurniture) {
    const TestHall hall({"..........",  //
                         "....#..:..",  //
                         "....#..:..",  //
                         ".:::#::::.",  //
                         "....###...",  //
                         "..:....#..",  //
                         ".::::..#..",  //
                         ".........."});
    // A post in the middle of each piece of floor, which is otherwise like grass.
    TestHall::Structure(TestFolder::kGrass).Obstacle = TestHall::Structure(TestFolder::kWall).Obstacle = {};
    TestHall::Structure(TestFolder::kFloor).Obstacle = {3, 3};
    TestHall::Structure(TestFolder::kFloor).Obstacle[1][1] = true;
    // Floor costs 2 by default; with 1, as for grass, it gives no reason to go round it.
    TestFolder::Model(TestFolder::kFloor).moveCostOK_ = 1;
    hall.map->ReportChange(hall.map->Bounds());

    // Free is any ninth of a cell that is neither on a wall nor the middle one of a floor cell,
    // where the post stands.
    const auto isFree = [&](const PointF& point) {
        Location cell, sub;
        hall.map->GetGridLocation(point, cell, sub);
        const int32_t model = hall.map->GetMapchip(cell.Xi, cell.Yi).ModelId();
        return model != TestFolder::kWall && (model != TestFolder::kFloor || sub != Location(1, 1));
    };
    std::mt19937 random(3);
    const auto somewhere = [&] {
        // Draws again until the point is free, from columns 2 to 9 and rows 0 to 7.
        for (;;) {
            const Location cell(2 + random() % 8, random() % 8), sub(random() % 3, random() % 3);
            const Point point(hall.map->GetGridCenter(cell, sub));
            if (isFree(point)) return point;
        }
    };
    const auto agent = hall.Enter(9, 7);
    // Each walk starts where the last one ended, so the starts are as varied as the goals.
    for (int walk = 0; walk < 200; walk++) {
        const Point goal = somewhere();
        agent->task_->AddRoute(goal, true, false);
        PointF before = agent->Position;
        for (const PointF& point : Track(hall, *agent)) {
            ASSERT_TRUE(isFree(point)) << "walk " << walk;
            // exchange hands back the previous position and stores the new one, so this is the
            // length of one frame's step. The small allowance is for float rounding.
            ASSERT_LE((point - std::exchange(before, point)).Length(),
                      MapObject::DEFAULT_MOVE_SPEED + 0.001f);
        }
        ASSERT_EQ(agent->Position, goal) << "walk " << walk;
    }
}

TEST(MapObject, WalksRoundTheCellAtTheOriginLikeRoundAnyOther) {
    // Only row 0 and column 0 are open, so the way from (0, 3) to (4, 0) has to turn in cell (0,
    // 0).
    const TestHall hall({".....", ".####", ".####", ".####"});
    const auto agent = hall.Enter(0, 3);
    const Point goal = hall.map->GetCellCenter(4, 0);
    agent->task_->AddRoute(goal, true, false);
    for (const PointF& point : Track(hall, *agent)) {
        const VfMapChip* chip = hall.map->GetCell(point);
        // A null chip would mean a step off the map, another model a corner cut through the wall.
        ASSERT_TRUE(chip && chip->ModelId() == TestFolder::kGrass);
    }
    EXPECT_EQ(agent->Position, goal);
}

TEST(MapObject, FindsItsWayFromBesideTheMapAndOverBareCells) {
    const TestHall hall({"......", "....C.", "......", "......"});
    const auto agent = hall.Enter(0, 2);
    // Back along x by two thirds of a cell, which is more than the half that would still be on the
    // map.
    agent->Position += Point(-20, -10);
    ASSERT_FALSE(agent->GetMapchip());
    EXPECT_EQ(agent->GetPassableBuildings(hall.map->GetBuildings(), 20).size(), 1);

    // With no default ground, the cell stays bare after Destruct.
    hall.map->ground = -1;
    hall.map->Destruct(hall.map->GetMapchip(3, 3));
    const Point bare = hall.map->GetCellCenter(3, 3);
    agent->task_->AddRoute(hall.BuildingAt(4, 1));
    agent->task_->AddRoute(bare, true, false);
    Track(hall, *agent);
    EXPECT_EQ(agent->Position, bare);
}

TEST(MapObject, StepsOverTheSideOfItsCellOnlyWhenToldTo) {
    // The shop covers (2, 1) to (4, 2), so the searches from (2, 1) to (1, 1) below start inside
    // it and have to cross its wall.
    const TestHall hall({".....", ".....", "....S", "....."});
    TestHall::Structure(TestFolder::kShop).Route[1][1].fill(RouteKind::Stop);
    hall.map->ReportChange(hall.map->Bounds());
    for (const bool directMove : {false, true}) {
        hall.Routes().SetOpenStart(directMove);
        EXPECT_EQ(hall.Routes().Update(nullptr, 2, 1, 1, 1, -1, true) != nullptr, directMove);
    }
    // The loop ends with an open start. It is closed here so that the last check can tell whether
    // the failed search left it open.
    hall.Routes().SetOpenStart(false);

    // Also a search that fails must leave the way as it was.
    const auto lost = hall.Enter(-3, 1);
    lost->task_->AddRoute(hall.map->GetCellCenter(1, 1), true, true);
    // Drops what earlier errors may have left, so that the text read below comes from this one.
    main::ErrorInfo::Take();
    EXPECT_THROW(hall.Run(), ArgumentOutOfRangeException);
    EXPECT_THAT(main::ErrorInfo::Take().ToUtf8(), HasSubstr("\n[0] MapTaskController.ID_ROUTE(20000),0"));
    EXPECT_EQ(hall.Routes().Update(nullptr, 2, 1, 1, 1, -1, true), nullptr);
}

TEST(MapObject, WalksIntoABuildingAndDoesItsOtherTasks) {
    const TestHall hall({"......", "......", ".....C"});
    const auto agent = hall.Enter(1, 2);
    agent->task_->AddRoute(hall.BuildingAt(5, 2));
    agent->task_->AddDir(Dir::UP);
    agent->task_->AddRouteGroup(Array<int32_t>::Of({1, 2}));
    Track(hall, *agent);
    // The counter covers (4, 2) and (5, 2); the agent stops in the first of them that it reaches.
    EXPECT_EQ(agent->GetLocation(), Location(4, 2));
    EXPECT_EQ(agent->dir_, Dir::UP);
    // Groups are bits: 1 and 2 give 2 + 4 = 6.
    EXPECT_EQ(agent->routeGroup_.ToInt(), 6);
    EXPECT_THAT(agent->ToString().ToUtf8(), testing::EndsWith("MapObject task=null"));

    // The Ref keeps the building alive after it has left the map, and a route to it must still be
    // refused. The refused calls may not leave a task behind.
    const Ref<VfBuilding> gone = hall.BuildingAt(5, 2);
    hall.map->Destruct(gone->Mapchip());
    EXPECT_THROW(agent->task_->AddRoute(gone), ArgumentException);
    EXPECT_THROW(agent->task_->AddQueue(nullptr, 0, -1), ArgumentException);
    EXPECT_TRUE(agent->task_->Empty());
}

TEST(MapObject, FiresPassageHooksAfterTheirDelay) {
    const TestHall hall(4, 4);
    const auto agent = hall.Enter(1, 1);
    // The delay is also the argument, so hooks shows which one fired. The longer comes first, so
    // firing in the order of adding would show.
    for (const int32_t delay : {2, 0})
        agent->AddPassageHook({&hall.map->GetMapchip(2, 1)}, delay, Array<int32_t>::Of({delay}));
    hall.Run();
    EXPECT_THAT(agent->hooks, ElementsAre());
    agent->Position = hall.map->GetCellCenter(2, 1);
    hall.Run();
    // The agent has left the chip by now, yet the hook with delay 2 still has to fire.
    agent->Position = hall.map->GetCellCenter(3, 3);
    hall.Run();
    EXPECT_THAT(agent->hooks, ElementsAre(0));
    hall.Run(5);
    EXPECT_THAT(agent->hooks, ElementsAre(0, 2));
}

TEST(MapObject, FollowsAnotherFiveStepsBehind) {
    const TestHall hall(12, 4);
    const auto leader = hall.Enter(1, 1), follower = hall.Enter(1, 1);
    follower->task_->AddTrace(leader, 3);
    leader->task_->AddRoute(hall.map->GetCellCenter(10, 1), true, false);
    const std::vector<PointF> track = Track(hall, *leader);
    // Gives the follower time to close up; even then it stays behind a leader that stands still.
    hall.Run(10);
    // The last entry is size - 1, so size - 6 is where the leader was five frames before its last.
    EXPECT_EQ(follower->Position, track[track.size() - 6]);
    EXPECT_EQ(follower->dir_, Dir::RIGHT);
    EXPECT_EQ(leader->GetTracer(), follower);
    // A null leader ends the trace.
    follower->task_->AddTrace(nullptr, 0);
    hall.Run();
    EXPECT_EQ(leader->GetTracersNum(), 0);
}

TEST(MapObject, HoldsOpenOnlyTheDoorsThatItCrosses) {
    struct Doorman : TestMap {
        void OnDoorEnter(MapObject& agent, int64_t, const Ref<VfBuilding>&, const String&, const PointF&,
                         const PointF&, int32_t frame) override {
            frames[agent.Id()].push_back(frame);
        }
        std::map<int64_t, std::vector<int32_t>> frames;
    };
    const auto doorman = New<Doorman>();
    const TestHall hall(std::vector<std::string>(8, "........"), doorman);
    const PointF middle = hall.map->GetCellCenter(4, 4);
    // The line of the door runs along y through the middle of the cell, so whoever walks along x
    // crosses it.
    hall.map->AddDoor(nullptr, middle + Point(10, -5), middle + Point(-10, 5), 4, u"gate");

    // One walks through, one stands in the doorway without a task, and one starts just before the
    // door, 0.4 of a cell back along x.
    const auto crosser = hall.Enter(1, 4), stander = hall.Enter(4, 4), near = hall.Enter(4, 4);
    crosser->task_->AddRoute(hall.map->GetCellCenter(7, 4), true, false);
    near->Position -= Point(12, 6);  // within the door's radius before it has a plan
    near->task_->AddWait(3);
    near->task_->AddRoute(hall.map->GetCellCenter(7, 4), true, false);
    Track(hall, *crosser);
    EXPECT_THAT(doorman->frames[crosser->Id()], ElementsAre(0, 1, 2));
    EXPECT_THAT(doorman->frames[near->Id()], testing::Not(ElementsAre()));
    // An agent that was never noted has no entry, and operator[] makes an empty one for it.
    EXPECT_THAT(doorman->frames[stander->Id()], ElementsAre());
}

TEST(MapObject, IsCutWhereItReachesIntoOtherCells) {
    const TestHall hall(6, 6);
    const auto agent = hall.Enter(3, 3);
    // Left and right ends of each slice, measured from the agent, so they do not depend on where
    // it stands.
    const auto spans = [&](float radius) {
        std::vector<std::pair<float, float>> list;
        for (const RenderPartition& slice : agent->GetRenderPartition(radius))
            list.emplace_back(slice.Clip.X - agent->Position.X, slice.Clip.Right() - agent->Position.X);
        return list;
    };
    using testing::Pair;
    // A clip reaches 100 further than the radius: 5 gives 105 to each side, and 25 and 40 below
    // give 125 and 140.
    EXPECT_THAT(spans(5), ElementsAre(Pair(-105, 105)));
    agent->Position.Y += 8;
    EXPECT_THAT(spans(25), ElementsAre(Pair(-125, 0), Pair(0, 125)));
    agent->Position.Y -= 16;
    hall.map->GetMapchip(2, 3).SetBorder(Dir::DOWN, true);
    // With the border set, the cut moves from the agent's middle to -30, the left corner of its
    // cell, which is 60 wide.
    EXPECT_THAT(spans(40), ElementsAre(Pair(-140, -30), Pair(-30, 140)));
}

}  // namespace
}  // namespace tarnwick::velto::framework::map::objects
