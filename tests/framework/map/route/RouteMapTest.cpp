/*
 * Checks the route search on small maps drawn as text, one character to a cell, against ways,
 * costs and distances worked out by hand. Two kinds of search share the state of one RouteMap: a
 * weighted one towards a goal, which heeds turns, dear ground and bystanders, and a flood that
 * counts plain steps outwards from the start. Steps and Rings turn their results back into text.
 * Corrections, hooks and limits stay set between searches until they are reset, so the order of
 * calls within a test matters. An edited map is also compared with a freshly built RouteMap.
 */
#include "framework/map/route/RouteMap.h"

#include <gmock/gmock.h>

#include <random>

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "framework/main/ErrorInfo.h"
#include "framework/ui/Debug.h"
#include "host/Log.h"
#include "tests/Allocations.h"
#include "tests/framework/map/TestHall.h"

namespace tarnwick::velto::framework::map::route {
namespace {

using Rows = std::vector<std::string>;
using Layer = RouteMap::CorrectLayer;
using Pass = RouteMap::CorrectPass;
using testing::HasSubstr;

// An empty way means that there is none, while a way of one cell, the start, gives an empty text.
// (0,0), (1,0), (1,1) becomes "RD".
std::string Steps(const std::vector<Location>& way) {
    if (way.empty()) return "none";
    std::string steps;
    for (size_t i = 1; i < way.size(); i++)
        steps += "URDL"[Dir::GetDirect(way[i - 1], way[i], true)];
    return steps;
}

// The steps to each cell after a flood, '-' where it hasn't been.
Rows Rings(RouteMap& routes) {
    Rows rows(routes.Height(), std::string(routes.Width(), '-'));
    // Just the last digit of the distance fits into a cell, so 12 shows as 2.
    for (const auto [x, y] : CellsOf({0, 0, routes.Width(), routes.Height()}))
        if (routes.Get(x, y).IsFix()) rows[y][x] = static_cast<char>('0' + routes.Get(x, y).Dist % 10);
    return rows;
}

// ---- The search for a goal

TEST(RouteSearch, WalksTheCheapestWay) {
    // All searches start at (0, 0). C marks the right cell of a counter two cells wide, so in
    // ".C.." the start lies inside it and in "..C." the goal (2, 0) is entered through (1, 0).
    const struct {
        const char* what;
        Rows rows;
        Location goal;
        int32_t priorityDir;
        bool passOnly;
        const char* steps;
    } cases[] = {
        {"as it faces", {"...", "...", "..."}, {2, 2}, Dir::RIGHT, false, "RRDD"},
        {"as it faces", {"...", "...", "..."}, {2, 2}, Dir::DOWN, false, "DDRR"},
        {"there already", {"..."}, {0, 0}, -1, false, ""},
        {"round a wall", {".#.", ".#.", "..."}, {2, 0}, -1, false, "DDRRUU"},
        {"through a wall if it must", {".#.", ".#."}, {2, 0}, -1, false, "RR"},
        {"but not when told not to", {".#.", ".#."}, {2, 0}, -1, true, "none"},
        {"round dear ground", {".:::.", "....."}, {4, 0}, -1, false, "DRRRRU"},
        {"over a little of it", {".:.", "..."}, {2, 0}, -1, false, "RR"},
        {"round ground for others", {".m.", "..."}, {2, 0}, -1, false, "DRRU"},
        {"round a building that could be walked", {"..C.", "...."}, {3, 0}, -1, false, "DRRRU"},
        {"but into that of the goal", {"..C.", "...."}, {2, 0}, -1, true, "RR"},
        {"and out of that of the start", {".C..", "...."}, {3, 0}, -1, true, "RRR"},
        {"not off the map", {"..."}, {3, 0}, -1, false, "none"},
    };
    for (const auto& c : cases) {
        const TestHall hall(c.rows);
        const auto agent = New<Walker>(hall.map);
        // passOnly refuses walls altogether; without it they are crossed when no other way exists.
        EXPECT_EQ(
            Steps(hall.Routes().GetRoute(agent.Get(), 0, 0, c.goal.Xi, c.goal.Yi, c.priorityDir, c.passOnly)),
            c.steps)
            << c.what;
    }
}

TEST(RouteSearch, CountsStepsTurnsAndWhoStandsInTheWay) {
    const TestHall hall({"....C", "....."});
    RouteMap& routes = hall.Routes();
    // With no goal change between the calls, the differences in cost come from the direction and
    // from what stands on the map.
    const auto costTo = [&](int32_t x, int32_t y, int32_t dir) {
        return routes.Update(nullptr, 0, 0, x, y, dir, false)->Cost;
    };
    // A step costs 11 and a turn 1. Facing UP adds a turn at the start, 22 + 1 = 23; to (2, 1) it
    // is three steps and one turn, 33 + 1 = 34. A direction of -1 makes the first step free of a
    // turn.
    EXPECT_EQ(costTo(2, 0, -1), 22);
    EXPECT_EQ(costTo(2, 0, Dir::UP), 23);
    EXPECT_EQ(costTo(2, 1, Dir::RIGHT), 34);
    EXPECT_EQ(costTo(4, 0, -1), 44);

    const auto stander = hall.Enter(3, 0);
    EXPECT_EQ(costTo(4, 0, -1), 44) << "it has only just come";
    // Bystanders are taken into account once a frame has run. From then on the cell costs 10 more,
    // as long as the agent is visible.
    hall.Run();
    EXPECT_EQ(costTo(4, 0, -1), 54);
    stander->SetVisible(false);
    EXPECT_EQ(costTo(4, 0, -1), 44);
    // Changed on the model, yet it works at once for the counter that stands. The way leads over
    // both its cells and gets 2 cheaper.
    TestFolder::Model(TestFolder::kCounter).Structure()->InPriority = true;
    EXPECT_EQ(costTo(4, 0, -1), 42);
}

TEST(RouteSearch, EndsAtTheNearestOfSeveralGoals) {
    const TestHall hall({".....", "....C", "....."});
    RouteMap& routes = hall.Routes();
    // The first goal is off the map and must simply be passed over. The last two are one step away
    // each, and up is tried before down.
    const std::vector<Location> goals{{-1, 1}, {4, 2}, {0, 2}, {0, 0}};
    EXPECT_EQ(Steps(routes.GetRoute(nullptr, 0, 1, goals, -1)), "U") << "of equals, the first that is found";
    // The counter covers (3, 1) and (4, 1). The near chip is its own first cell, the neighbor the
    // last one before it; a start inside the building has no such neighbor.
    EXPECT_EQ(routes.GetNearMapchip(nullptr, 0, 1, *hall.BuildingAt(4, 1)), &hall.map->GetMapchip(3, 1));
    EXPECT_EQ(routes.GetNeighborMapchip(nullptr, 0, 1, *hall.BuildingAt(4, 1)), &hall.map->GetMapchip(2, 1));
    EXPECT_EQ(routes.GetNeighborMapchip(nullptr, 3, 1, *hall.BuildingAt(4, 1)), nullptr);

    // A rectangle without any extent holds no goal, so nothing is returned, but the costs of the
    // whole map can be read afterwards.
    EXPECT_EQ(routes.Update(nullptr, 0, 0, Rect(1, 1, 0, 0), -1, false), nullptr);
    EXPECT_TRUE(routes.Get(4, 2).IsFix()) << "without goals it goes everywhere";
    // Columns run from 0 to 4, so 5 is the first outside. The message gives the start and then the
    // size of the map.
    EXPECT_THAT([&] { routes.Update(nullptr, 5, 0, 1, 1, -1, false); },
                testing::ThrowsMessage<Exception>("開始地点が範囲外:5,0 / 5,3"));
}

TEST(RouteSearch, HeedsCorrectionsAndTheHook) {
    const TestHall hall({".#.", "..."});
    RouteMap& routes = hall.Routes();
    const auto steps = [&] { return Steps(routes.GetRoute(nullptr, 0, 0, 2, 0, -1, true)); };
    EXPECT_EQ(steps(), "DRRU");
    // Opens the wall both as a cell and for the step to the right, at a cost low enough to beat
    // the way round.
    routes.SetCollectCost(Layer::Global, 1, 0, Pass::OK, 100);
    routes.SetCollectCost(Layer::Global, 1, 0, Dir::RIGHT, Pass::OK, 100);
    EXPECT_EQ(steps(), "RR");
    // Local comes on top of Global. None leaves the passage open but 900 makes it dearer than the
    // detour.
    routes.SetCollectCost(Layer::Local, 1, 0, Pass::None, 900);
    EXPECT_EQ(steps(), "DRRU");
    // Clears one layer only: the flood still goes through the wall, as the 1 in the upper row
    // shows.
    routes.ResetCollectCost(Layer::Local);
    routes.Update(0, 0);
    EXPECT_EQ(Rings(routes), (Rows{"012", "123"}));

    // The hook bars the middle column, and with it each way to the right. It also applies when
    // just two neighboring cells are checked.
    routes.SetCheckRouteMethod([](VfMapChip& chip) { return chip.Xi() != 1; });
    EXPECT_EQ(steps(), "none");
    EXPECT_FALSE(routes.CheckPassNeighbor(0, 1, 1, 1));
    routes.Reset();
    // NG closes the lower way as the wall does the upper, so the right column stays unreached. The
    // opening to the left of (0, 0) leads off the map and must do no harm.
    routes.SetCollectCost(Layer::Local, 1, 1, Pass::NG, 100);
    routes.SetCollectCost(Layer::Local, 0, 0, Dir::LEFT, Pass::OK, 100);
    routes.Update(0, 0);
    EXPECT_EQ(Rings(routes), (Rows{"0--", "1--"}));
}

TEST(RouteSearch, DrawsItselfIntoTheLog) {
    const TestHall hall({"......", "......", "....b.", "......"});
    std::string log;
    host::SetLogSink([&](auto line) { log += line; });
    // Holds the old setting by value before it is changed below, and puts it back when the test
    // ends, since both settings are global.
    const Finally restore([print = common::cfg::Config::PRINT] {
        common::cfg::Config::PRINT = print;
        ui::Debug::DebugObject = nullptr;
    });
    common::cfg::Config::PRINT = true;
    const auto agent = hall.Enter(0, 0);
    agent->GetRoute(hall.map->GetMapchip(3, 0));
    EXPECT_EQ(log, "");
    // Printing alone isn't enough: a search is drawn only for the object chosen here. In the
    // picture 01 and 02 are the steps between the start and the goal.
    ui::Debug::DebugObject = agent;
    agent->GetRoute(hall.map->GetMapchip(3, 0));
    EXPECT_THAT(log, HasSubstr("☆0102★■\n□□□■■\n■■■■●\n(0,0)Grass => (3,0)Grass\n"));
    EXPECT_FALSE(ui::Debug::Route);
}

// The copy of the chips that searches use must follow every edit.
TEST(RouteSearch, FindsOnAnEditedMapWhatANewSearchFinds) {
    const TestHall hall(12, 12);
    std::mt19937 random(7);
    // Yields 3 to 10, which keeps the edits away from the rim of the map.
    const auto cell = [&] { return 3 + static_cast<int32_t>(random() % 8); };
    for (int edit = 0; edit < 120; edit++) {
        const int32_t x = cell(), y = cell(), toX = cell(), toY = cell();
        // Of four edits one tears down, one moves and two build. Without a building at the cell
        // the move becomes a build too, so edit 5 may do either.
        if (edit % 4 == 0) {
            hall.map->Destruct(hall.map->GetMapchip(x, y));
        } else if (edit % 4 == 1 && hall.BuildingAt(x, y)) {
            hall.map->Replace(x, y, toX, toY, -1);
        } else {
            hall.map->Build(static_cast<int32_t>(random() % TestFolder::kModels), x, y, edit % 3 != 0);
        }
        hall.Run();

        // Made anew after each edit, so it can't hold anything outdated and serves as the measure.
        const auto fresh = New<RouteMap>(*hall.map);
        // Without goals the search covers the map, so the costs can be compared cell by cell. The
        // flood below checks the same copy for a single group.
        for (RouteMap* routes : {&hall.Routes(), fresh.Get()})
            routes->Update(nullptr, toX, toY, Rect(), -1, false);
        for (const auto [xi, yi] : CellsOf(hall.map->Bounds()))
            ASSERT_EQ(hall.Routes().Get(xi, yi).Cost, fresh->Get(xi, yi).Cost) << "edit " << edit;
        for (RouteMap* routes : {&hall.Routes(), fresh.Get()})
            routes->Update(0, 0, RouteGroup::Only(0));
        ASSERT_EQ(Rings(hall.Routes()), Rings(*fresh)) << "edit " << edit;
    }
}

// ---- The flood

TEST(RouteFlood, ReachesWhatMayBeWalked) {
    const TestHall hall({".#..C", ".m.#.", "..b#."});
    RouteMap& routes = hall.Routes();
    routes.Update(0, 0);
    // The flood enters neither wall, counter nor bench. It does cross the m while all groups are
    // allowed, so (2, 0) is reached from below after 4 steps.
    EXPECT_EQ(Rings(routes), (Rows{"0-4--", "123--", "23---"}));
    // (1, 2) can be reached in 3 steps from above or from the left. The cell to the right of (0,
    // 1) is queued before the one below it, so it spreads first.
    EXPECT_EQ(routes.Get(1, 2).From, &routes.Get(1, 1)) << "right comes before down";
    // Here the cost is the number of steps, without the weights of the search for a goal.
    EXPECT_EQ(routes.Get(2, 0).Cost, 4);
    // For group 0 alone the m is closed, and (1, 2) is now reached from the left.
    routes.Update(0, 0, RouteGroup::Only(0));
    EXPECT_EQ(Rings(routes), (Rows{"0----", "1----", "23---"}));
    routes.Update(4, 0, RouteGroup::Only(0));
    EXPECT_EQ(Rings(routes), (Rows{"--210", "--3-1", "----2"})) << "the building of the start is open";
    // Stays in force for later floods, including the GetWay calls below: cells at distance 2 still
    // count, those at 3 don't.
    routes.SetSeekMax(2);
    routes.Update(0, 0);
    EXPECT_EQ(Rings(routes), (Rows{"0----", "12---", "2----"}));

    // Smaller than the map on purpose: only the cells that fit are filled in. The row comes first,
    // then the column.
    const auto small = Array<Array<bool>>::Of({Array<bool>(2)});
    routes.GetWay(0, 0, small);
    EXPECT_TRUE(small[0][0] && !small[0][1]);
    EXPECT_TRUE(routes.GetWay(0, 0)[2][0]);
    // Cells that touch at a corner aren't neighbors, and asking for them is an error instead of a
    // plain no.
    EXPECT_THROW(routes.CheckPassNeighbor(0, 0, 1, 1), ArgumentException);
}

TEST(RouteFlood, StopsAtAnAnswerAndGoesOnFromThere) {
    const TestHall hall(3, 2);
    std::string asked;
    const auto check = [&](const objects::MapObject*, int32_t x, int32_t y, int32_t dist,
                           const Array<int32_t>& args) {
        asked += std::to_string(x) + std::to_string(y) + " ";
        if (args[0] < 0) throw InvalidOperationException(u"asked");
        // The flood ends as soon as an object is returned; null lets it go on.
        return dist == args[0] ? New<Object>() : nullptr;
    };
    EXPECT_TRUE(hall.Routes().Update(0, 0, check, Array<int32_t>::Of({2}), true));
    // With false the last flood goes on and the start is ignored, or (9, 9) would be out of range.
    // It asks again at (2, 0), where the answer came, then visits the rest without finding
    // distance 7.
    EXPECT_FALSE(hall.Routes().Update(9, 9, check, Array<int32_t>::Of({7}), false));
    EXPECT_EQ(asked, "00 10 01 20 20 11 21 ");

    // Empties what earlier errors may have left, so that the text read below is from this search.
    main::ErrorInfo::Take();
    EXPECT_THROW(hall.Routes().Update(1, 0, check, Array<int32_t>::Of({-1}), true),
                 InvalidOperationException);
    // The exception passes through to the caller, and the start and the size of the map are noted
    // on the way.
    EXPECT_EQ(main::ErrorInfo::Take(), u"Route:Err,1,0,3,2,testmap,0/9");
}

TEST(RouteFlood, FindsTheNearestBuildingAndTheNext) {
    const TestHall hall({"...b....b", ".....C..."});
    RouteMap& routes = hall.Routes();
    const auto bench = routes.GetPassableBuilding(nullptr, 0, 0, TestFolder::kBench, 20);
    EXPECT_EQ(bench->Building(), hall.BuildingAt(3, 0));
    // The distance is that of the free cell before the bench, here (2, 0), not of the bench
    // itself. From below it is (3, 1), after 4 steps.
    EXPECT_EQ(bench->Distance(), 2);
    EXPECT_EQ(bench->Next()->Distance(), 4) << "the same from below";
    // A default array sets no filter and any building will do; one of length 0 lets none through.
    EXPECT_EQ(routes.GetPassableBuilding(nullptr, 7, 1, Array<int32_t>(), 20)->Building(),
              hall.BuildingAt(8, 0));
    EXPECT_FALSE(routes.GetPassableBuilding(nullptr, 0, 0, Array<int32_t>(0), 20));

    // The bench is at distance 2, just past this limit.
    EXPECT_FALSE(routes.GetPassableBuilding(nullptr, 0, 0, TestFolder::kBench, 1));
    routes.Update(0, 0);
    EXPECT_TRUE(routes.Get(3, 1).IsFix()) << "the limit has ended with its search";
}

TEST(RouteFlood, SortsBuildingsAndChipsByTheirDistance) {
    const TestHall hall({"b.#b.b", "..#...", "b.....", "...C.."});
    const auto describe = [](const RouteMap::NearList& list) {
        std::string text;
        for (const RouteMap::RouteBuilding& entry : list) {
            // Writes the cell, the direction of the last step into it and the distance of the cell
            // before it: 23R2 is entered to the right from (1, 3), two steps away. A question mark
            // stands for one that wasn't reached.
            text += std::to_string(entry.Chip->Xi()) + std::to_string(entry.Chip->Yi()) +
                    (entry.Pass ? "URDL"[entry.Dir] : '?') + std::to_string(entry.Distance) + " ";
        }
        return text;
    };
    const auto agent = hall.Enter(1, 1);
    const auto all = hall.map->GetBuildings();
    EXPECT_EQ(describe(agent->GetNearBuildings(all, 99)), "00U1 23R2 02U3 30U4 50U6 ")
        << "by the first side that is open";
    // With the limit of 2 the bench at (0, 2) is taken from above, as the cell below it is 3 away.
    // Those not reached come last with the distance as the crow walks, columns plus rows: (3, 0)
    // is 2 + 1 = 3 from (1, 1).
    EXPECT_EQ(describe(agent->GetNearBuildings(all, 2)), "02D1 00U1 23R2 30?3 50?5 ");
    // The passable variant leaves out what wasn't reached instead of guessing its distance.
    EXPECT_EQ(describe(agent->GetPassableBuildings(all, 1)), "02D1 00U1 ");
    EXPECT_EQ(agent->GetPassableBuildings(all, 1)[0].Neighbor, &hall.map->GetMapchip(0, 1));

    const std::vector<VfMapChip*> chips{&hall.map->GetMapchip(2, 0), &hall.map->GetMapchip(4, 2)};
    EXPECT_EQ(describe(hall.Routes().GetNearMapchips(nullptr, 1, 1, RouteGroup::All(), chips, 99)),
              "42U5 20?2 ");
    EXPECT_EQ(describe(hall.Routes().GetPassableMapchips(nullptr, 1, 1, chips, 99)), "42U5 ");
}

TEST(RouteMap, AllocatesNothingOnceItIsWarm) {
    if (!CanCountAllocations()) GTEST_SKIP();
    const TestHall hall({"......", "..#.C.", "..#...", "......"});
    hall.Enter(3, 1);
    hall.Run();
    const Ref<VfBuilding> counter = hall.BuildingAt(4, 1);
    // Built outside the lambda so that their memory isn't counted.
    const std::vector<Location> corners{{5, 0}, {5, 3}};
    const auto search = [&] {
        hall.Routes().Update(0, 0);
        hall.Routes().Update(nullptr, 0, 2, *counter, Dir::RIGHT, false);
        hall.Routes().Update(nullptr, 0, 2, corners, -1, true);
    };
    // The first round may allocate its buffers; that it does also proves that the counting works.
    EXPECT_GT(AllocationsOf(search), 0);
    // An edit makes the next search take over the changed chips, which must do with the memory it
    // has.
    hall.map->BuildAtOnce(TestFolder::kWall, 2, 3);
    EXPECT_EQ(AllocationsOf(search), 0);
}

TEST(RouteGroup, IsASetOfSmallNumbers) {
    // Numbers wrap at 32, so 35 becomes 35 - 32 = 3.
    RouteGroup groups(Array<int32_t>::Of({0, 31, 35}));
    EXPECT_EQ(groups.ToString(), u"0,3,31");
    // One common number is enough, and -1 or a default array fits any set.
    EXPECT_TRUE(groups.Contains(-1) && groups.Contains(Array<int32_t>()) &&
                groups.Contains(Array<int32_t>::Of({1, 3})));
    EXPECT_FALSE(groups.Contains(Array<int32_t>::Of({1, 2})));
    groups.Remove(Array<int32_t>::Of({31}));
    // Bits 0 and 3 are left: 1 + 8 = 9.
    EXPECT_EQ(groups.ToInt(), 9);
    // Adding -1 opens the set to all groups, whatever else is added with it.
    groups.Add(Array<int32_t>::Of({-1, 20}));
    EXPECT_EQ(groups, RouteGroup::All());
}

}  // namespace
}  // namespace tarnwick::velto::framework::map::route
