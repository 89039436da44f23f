/*
 * Checks the search for ways over small maps drawn as text, and the open list that orders its
 * nodes. FinderOver turns rows of characters into the costs of a finder, Search gives the cells of
 * a way, and Steps writes these as letters that a table can compare. The open list is tested apart
 * from any map, by random steps against a plain sorted list.
 */
#include "base/teskel/graph/PassFinder.h"

#include <gtest/gtest.h>

#include <list>
#include <random>
#include <string>

#include "base/teskel/type/Dir.h"

namespace tarnwick::velto::teskel::graph {
namespace {

using type::Dir;
using type::Location;
using type::Rect;

// '#' is blocked, 'o' costs 100, all else 1.
PassFinder FinderOver(const std::vector<std::string>& rows) {
    PassFinder finder;
    finder.Init(Array<Array<int32_t>>(static_cast<int32_t>(rows.size())));
    for (size_t y = 0; y < rows.size(); y++) {
        finder.graph_[y] = Array<int32_t>(static_cast<int32_t>(rows[y].size()));
        for (size_t x = 0; x < rows[y].size(); x++)
            finder.graph_[y][x] = rows[y][x] == '#' ? -1 : rows[y][x] == 'o' ? 100 : 1;
    }
    return finder;
}

// A null way means that no way was found and reads "none". A way that holds just the start reads
// "", so the two cases stay apart.
std::string Steps(const Array<Location>& way) {
    if (way.IsNull()) return "none";
    std::string steps;
    // Begins at 1 because the way includes the start: n cells make n - 1 letters.
    for (int32_t i = 1; i < way.Length(); i++)
        steps += "URDL"[Dir::GetDirect(way[i - 1], way[i], true)];
    return steps;
}

TEST(PassFinder, FindsTheCheapestWayWithTheFewestTurns) {
    // In the fifth case the straight way costs 100 + 1 = 101 and the way around 4, so it goes
    // around. In the sixth the wall below leaves just the dear cell.
    const struct {
        std::vector<std::string> rows;
        Rect goal;
        int32_t priorityDir;
        const char* steps;
    } cases[] = {
        {{"...", "...", "..."}, {2, 2, 1, 1}, Dir::RIGHT, "RRDD"},
        {{"...", "...", "..."}, {2, 2, 1, 1}, Dir::DOWN, "DDRR"},
        {{"...", "...", "..."}, {2, 2, 1, 1}, Dir::UP, "RRDD"},  // a quarter turn is less than a half
        {{"...", "...", "..."}, {1, 1, 2, 2}, Dir::DOWN, "DR"},
        {{".o.", "..."}, {2, 0, 1, 1}, -1, "DRRU"},
        {{".o.", ".#."}, {2, 0, 1, 1}, -1, "RR"},
        {{"#.."}, {2, 0, 1, 1}, -1, "RR"},  // the start itself may be blocked
        {{"..."}, {0, 0, 2, 1}, -1, ""},
        {{"..#"}, {2, 0, 1, 1}, -1, "none"},
        {{"..."}, {7, 0, 1, 1}, -1, "none"},
        {{"...", "..."}, {1, 1, 0, 0}, -1, "none"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Steps(FinderOver(c.rows).Search(0, 0, c.goal, c.priorityDir)), c.steps) << c.rows[0];
}

TEST(PassFinder, TellsTheCostAndRefusesWhatItCannotSearch) {
    int32_t cost = 0;
    FinderOver({"...."}).Search(0, 0, 3, 0, cost, -1);
    // The running costs of the three steps are added up, so the answer is 6 and not 3.
    EXPECT_EQ(cost, 1 + 2 + 3);
    EXPECT_TRUE(FinderOver({"...."}).Search(-1, 0, 3, 0, cost, -1).IsNull());
    EXPECT_EQ(cost, -1);
    EXPECT_THROW(PassFinder().Search(0, 0, 1, 1, -1), InvalidOperationException);
}

TEST(PassFinder, HasRoomForAnyNumberOfOpenCells) {
    std::vector<std::string> rows(150, std::string(150, '.'));
    // Both entrances to the goal cost 100, so the cheap cells are opened before the goal is
    // reached and the open list grows large. The way has 74 + 74 steps and thus 149 cells.
    rows[149][148] = rows[148][149] = 'o';
    EXPECT_EQ(FinderOver(rows).Search(75, 75, 149, 149, -1).Length(), 149);
}

// The heap must give the order of a plain list that is kept sorted by the two rules.
TEST(OpenList, PutsNewNodesBehindTheirEqualsAndMovedOnesBefore) {
    // A fixed seed, so that a failure comes again with the same steps.
    std::mt19937 random(1);
    std::vector<PassNode> nodes(40);
    OpenList<PassNode> open;
    std::list<PassNode*> plain;
    for (int step = 0; step < 5000; step++) {
        if (random() % 3 == 0 && !plain.empty()) {
            ASSERT_EQ(&open.Take(), plain.front());
            plain.pop_front();
            continue;
        }
        PassNode& node = nodes[random() % nodes.size()];
        const bool moved = node.IsQueue();
        // A queued node may stay or get cheaper by 1, never dearer. New ones get -2 to 3, a range
        // small enough for many ties.
        node.Hcost =
            moved ? node.Hcost - static_cast<int32_t>(random() % 2) : static_cast<int32_t>(random() % 6) - 2;
        plain.remove(&node);
        // With equal costs of 2, a moved node stops at the first equal, since 2 + 1 > 2, and goes
        // before it. A new one passes, since 2 > 2 is false, and goes behind the last equal.
        plain.insert(
            std::ranges::find_if(plain, [&](PassNode* other) { return other->Hcost + moved > node.Hcost; }),
            &node);
        open.Put(node);
    }
}

}  // namespace
}  // namespace tarnwick::velto::teskel::graph
