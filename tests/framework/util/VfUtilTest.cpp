/*
 * Checks the shared helpers: random draws, limits, layout, number tables in texts, isometric
 * coordinates, rounding and cursor movement in a table. The random source and the canvas keys are
 * static state, so their fixtures put them back after each test. Many tests are tables of inputs
 * with the expected results, and these show the rules at their edges.
 */
#include "framework/util/VfUtil.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/teskel/secure/XInt.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::framework::util {
namespace {

using teskel::type::Location;
using teskel::type::Point;
using teskel::type::PointF;
using teskel::ui::Canvas;
using testing::ElementsAre;
using Ints = Array<int32_t>;

class ChanceTest : public testing::Test {
protected:
    // The table is static and would feed the draws of later tests; null returns to the generator.
    void TearDown() override { VfUtil::SetRandomTable(nullptr); }

    static std::vector<int32_t> Draw(int32_t count) {
        std::vector<int32_t> draws;
        for (int32_t i = 0; i < count; i++)
            draws.push_back(VfUtil::Random(1000));
        return draws;
    }
};

TEST_F(ChanceTest, EqualSeedsGiveEqualDraws) {
    VfUtil::SetRandomSeed(5);
    const auto first = Draw(10);
    VfUtil::SetRandomSeed(5);
    Draw(3);
    // Pushing a seed starts its sequence from the beginning, whatever was drawn before.
    VfUtil::PushRandomSeed(5);
    EXPECT_EQ(Draw(10), first);
    VfUtil::PushRandomSeed(6);
    // Two seeds were pushed, 5 and 6, so it takes two pops to get back to the first level.
    VfUtil::PopRandomSeed();
    VfUtil::PopRandomSeed();
    const auto after = Draw(10);
    EXPECT_NE(after, first);
    VfUtil::PopRandomSeed();  // nothing is pushed any more

    VfUtil::SetRandomSeed(5);
    Draw(3);
    VfUtil::PushRandomSeed(99);
    VfUtil::PopRandomSeed();
    EXPECT_EQ(Draw(10), after);  // what comes after a pair doesn't depend on what was drawn within
}

TEST_F(ChanceTest, DrawsFromATable) {
    VfUtil::SetRandomSeed(1);
    const int32_t next = VfUtil::Random(0);
    VfUtil::SetRandomSeed(1);
    VfUtil::SetRandomTable(Array<int64_t>::Of({5, -7, 12, (int64_t{3} << 32) + 9}));
    // The result is the entry's absolute value modulo 10: -7 gives 7 and 12 gives 2. Draws of
    // int32_t use the lower 32 bits, so the last entry counts as 9; as a whole it is 12884901897
    // and would give 7.
    EXPECT_THAT((std::array{VfUtil::Random(10), VfUtil::Random(10), VfUtil::Random(10), VfUtil::Random(10)}),
                ElementsAre(5, 7, 2, 9));
    // A limit of 0 returns the entry unreduced. The table has four entries, so the fifth draw
    // starts again at 5.
    EXPECT_EQ(VfUtil::Random(0), 5);
    // Gives 0 but still uses up the entry -7, as the 12 in the next draw shows.
    EXPECT_EQ(VfUtil::Random(-1), 0);
    EXPECT_EQ(VfUtil::Random(int64_t{0}), 12);
    EXPECT_EQ(VfUtil::Random(int64_t{0}), (int64_t{3} << 32) + 9);
    VfUtil::SetRandomTable(nullptr);
    EXPECT_EQ(VfUtil::Random(0), next);  // the generator stood still meanwhile
}

TEST_F(ChanceTest, LogsSixteenDrawsALine) {
    VfUtil::BeginRandomLogger();
    Draw(17);
    const String log = VfUtil::EndRandomLogger();
    const std::vector<String> lines = log.Split(u'\n');
    ASSERT_EQ(lines.size(), 2u);
    // An entry has 11 characters: 0x, eight digits and a comma. The line breaks after the
    // sixteenth, which leaves the seventeenth alone on the second line.
    EXPECT_EQ(lines[0].Length(), 16 * 11);
    EXPECT_EQ(lines[1].Length(), 11);
    EXPECT_TRUE(log.StartsWith(u"0x"));
    EXPECT_TRUE(log.EndsWith(u","));
    // Ending the log also discards it, so there is nothing left to end.
    EXPECT_THROW(VfUtil::EndRandomLogger(), NullReferenceException);
}

TEST_F(ChanceTest, ChoosesByWeight) {
    // No array, an empty one and weights that are all zero have nothing to choose from and give
    // -1.
    EXPECT_EQ(VfUtil::RandomChoice(Ints()), -1);
    EXPECT_EQ(VfUtil::RandomChoice(Ints(0)), -1);
    EXPECT_EQ(VfUtil::RandomChoice(Ints::Of({0, 0})), -1);
    EXPECT_EQ(VfUtil::RandomChoice(std::vector<int32_t>{0, 5}), 1);
    const auto table = Array<Ints>::Of({Ints::Of({1, 0}), Ints::Of({0, 3})});
    EXPECT_EQ(VfUtil::RandomChoice(table, 0), 0);
    EXPECT_EQ(VfUtil::RandomChoice(table, 1), 1);

    // The weights add up to 6, so the entries 0 to 5 cover each possible draw once: 0 falls to
    // index 0, 1 to 3 to index 2, and 4 and 5 to index 3. Index 1 with weight 0 is never chosen.
    VfUtil::SetRandomTable(Array<int64_t>::Of({0, 1, 2, 3, 4, 5}));
    std::vector<int32_t> chosen;
    for (int i = 0; i < 6; i++)
        chosen.push_back(VfUtil::RandomChoice(Ints::Of({1, 0, 3, 2})));
    EXPECT_THAT(chosen, ElementsAre(0, 2, 2, 2, 3, 3));
}

TEST(VfUtilTest, Limits) {
    EXPECT_EQ(VfUtil::Clamp(5, 0, 3), 3);
    EXPECT_EQ(VfUtil::Clamp(5, 4, 3), 4);  // min wins
    // Mixed types meet in their common type; in 32 bits the large value would be lost.
    EXPECT_EQ(VfUtil::Max(0, int64_t{1} << 40), int64_t{1} << 40);
    EXPECT_EQ(VfUtil::Min(1, 0.5f), 0.5f);
    EXPECT_EQ(VfUtil::ClampMin(teskel::secure::XInt(3), 7), 7);
    EXPECT_EQ(VfUtil::Max(String(u"a"), String(u"b")), u"b");
    const float nan = std::numeric_limits<float>::quiet_NaN();
    // Comparisons with NaN are false, so Clamp finds no limit exceeded and passes it through,
    // while Max falls back to its second argument.
    EXPECT_TRUE(std::isnan(VfUtil::Clamp(nan, 0.0f, 1.0f)));
    EXPECT_EQ(VfUtil::Max(nan, 1.0f), 1.0f);
}

TEST(VfUtilTest, DivisionAreas) {
    const struct {
        bool Fix;
        int32_t P1, P2;
        std::array<int32_t, 6> Edges;
    } cases[] = {
        {false, -1, -1, {0, 26, 36, 62, 72, 98}},
        {true, -1, -1, {0, 26, 36, 62, 72, 100}},
        {false, 50, -1, {0, 13, 23, 56, 66, 99}},
        {false, 100, 200, {0, 26, 36, 88, 98, 100}},
    };
    for (const auto& c : cases) {
        for (int32_t i = 0; i < 3; i++) {
            const auto area = VfUtil::GetDivisionArea(0, 100, 10, i, 3, c.Fix, c.P1, c.P2);
            EXPECT_EQ(area.Left, c.Edges[static_cast<size_t>(2 * i)]);
            EXPECT_EQ(area.Right, c.Edges[static_cast<size_t>(2 * i + 1)]);
        }
    }
    const VfUtil::DivisionArea area{10, 15};
    EXPECT_EQ(area.Center(), 12);
    EXPECT_EQ(area.Width(), 5);
    // Indexes 0 and 1 are the two edges; 7, like Center, gives the middle, 25 / 2 rounded down to
    // 12.
    EXPECT_THAT((std::array{area[0], area[1], area[7]}), ElementsAre(10, 15, 12));
    EXPECT_THROW(VfUtil::GetDivisionArea(0, 100, 10, 0, 0), IndexOutOfRangeException);
}

TEST(VfUtilTest, TablesFromTexts) {
    EXPECT_EQ(VfUtil::GetIntArray(u"").Length(), 0);
    EXPECT_THAT(VfUtil::GetIntArray(u"1, -2").Span(), ElementsAre(1, -2));
    // From the inside out, the separators are comma, &, @, # and $. Here $ splits off the 6, # the
    // 5, @ the 4 and & the 3, which leaves 1,2 as the innermost array.
    const auto tables = VfUtil::GetInt5Array(u"1,2&3@4#5$6");
    EXPECT_THAT(tables[1][0][0][0].Span(), ElementsAre(6));
    const auto& table = tables[0];  // as GetInt4Array reads it
    EXPECT_EQ(table.Length(), 2);
    EXPECT_THAT(table[0][0][0].Span(), ElementsAre(1, 2));
    EXPECT_THAT(table[0][0][1].Span(), ElementsAre(3));
    EXPECT_THAT(table[0][1][0].Span(), ElementsAre(4));
    EXPECT_THAT(table[1][0][0].Span(), ElementsAre(5));
    // A missing number is an error and not a 0. An empty text, in contrast, is an empty array, and
    // a null text throws.
    EXPECT_THROW(VfUtil::GetInt2Array(u"1,,2"), FormatException);
    EXPECT_THROW(VfUtil::GetIntArray(u"3000000000"), OverflowException);
    EXPECT_THROW(VfUtil::GetIntArray(nullptr), NullReferenceException);
}

TEST(VfUtilTest, IsometricAndTopView) {
    EXPECT_EQ(VfUtil::GetTopView(3, 1), Point(5, 0));
    // Whole numbers lose the half on the way: (3, 1) gives x = 3 + 2 * 1 = 5 and y = 1 - 3 / 2 =
    // 0, and coming back gives (2, 1). The float version below keeps -0.5 and returns to (3, 1).
    EXPECT_EQ(VfUtil::GetIsometricView(5, 0), Point(2, 1));
    EXPECT_EQ(VfUtil::GetTopView(3.0f, 1.0f), PointF(5, -0.5f));
    EXPECT_EQ(VfUtil::GetIsometricView(5.0f, -0.5f), PointF(3, 1));
    const auto corners = VfUtil::GetCrossPointIsometric(0, 0, 0, 10);  // a square, seen from corner to corner
    EXPECT_EQ(corners[0], PointF(10, 5));
    EXPECT_EQ(corners[1], PointF(-10, 5));
    EXPECT_EQ(VfUtil::GetCrossPointIsometric(0, 0, 0, 10, false), corners[1]);

    const Location cell(1, 0, 3);  // in a grid of 4 x 3 cells
    // A quarter turn swaps the sides, so the new x counts from the height: 3 - 1 - 0 = 2, and the
    // old x becomes y. Half a turn mirrors both axes: (4 - 1 - 1, 3 - 1 - 0) = (2, 2).
    EXPECT_EQ(VfUtil::GetRotateLocation(1, cell, 4, 3), Location(2, 1));
    EXPECT_EQ(VfUtil::GetRotateLocation(-2, cell, 4, 3), Location(2, 2));
    EXPECT_EQ(VfUtil::GetRotateLocation(3, cell, 4, 3), Location(0, 2));
    EXPECT_EQ(VfUtil::GetRotateLocation(4, cell, 4, 3), cell);
    EXPECT_EQ(VfUtil::GetRotateLocation(-5, cell, 4, 3), cell);
}

TEST(VfUtilTest, Numbers) {
    // Up to two digits stay as they are, three to five digits keep the first two and the longer
    // values here the first three. The rest becomes zero, towards zero for negative values too.
    // The smallest int64_t is included because it has no positive counterpart.
    const std::pair<int64_t, int64_t> rounded[] = {
        {0, 0},
        {99, 99},
        {101, 100},
        {123, 120},
        {9999, 9900},
        {12345, 12000},
        {100999, 100000},
        {123456, 123000},
        {98765432, 98700000},
        {-987, -980},
        {std::numeric_limits<int64_t>::min(), -9220000000000000000}};
    for (const auto& [value, result] : rounded)
        EXPECT_EQ(VfUtil::GetRoundValue(value), result);

    EXPECT_EQ(VfUtil::GetLevelValue(10, 2, 0, 1), 10);
    EXPECT_EQ(VfUtil::GetLevelValue(10, 2, 0.5f, 3), 16);
    // The type of the level decides the type of the result: with int32_t it stops at 1000000000,
    // with int64_t the full value comes through.
    EXPECT_EQ(VfUtil::GetLevelValue(3e9f, 0, 0, 1), 1000000000);
    EXPECT_EQ(VfUtil::GetLevelValue(3e9f, 0, 0, int64_t{1}), 3000000000);
    EXPECT_EQ(VfUtil::GetRiseValue(100, 10, 3, 4), 188);
    EXPECT_EQ(VfUtil::GetRiseValue(100, 10, 3, 4, true), 180);
    // The sum wraps around in 32 bits and neither throws nor stops at the maximum.
    EXPECT_EQ(VfUtil::Sum(Ints::Of({2147483647, 2})), -2147483647);

    const std::pair<int64_t, String> grouped[] = {
        {0, u"0"}, {100, u"100"}, {-100, u"-100"}, {-1234, u"-1,234"}, {1234567, u"1,234,567"}};
    for (const auto& [value, text] : grouped)
        EXPECT_EQ(VfUtil::Comma(value), text);

    EXPECT_EQ(VfUtil::Base64EncodePadding(Bytes(0)), u"AA==");
    EXPECT_EQ(VfUtil::Base64EncodePadding(Bytes::Of({1})), u"AQ==");
    EXPECT_EQ(VfUtil::Base64EncodePadding(Bytes::Of({1, 2})), u"AQIAAA==");
    // The lower half goes in without its sign; extended to 64 bits, the -1 would overwrite the 1
    // above it.
    EXPECT_EQ(VfUtil::IntsToLong(1, -1), 0x1FFFFFFFF);
}

class CursorTest : public testing::Test, public teskel::ui::KeyCodes {
protected:
    void TearDown() override { Canvas::GetInstance().Init(); }
    // Init drops the keys of the previous row, and DecideKeyState makes the click the state that
    // ControlTable reads.
    static void Press(int32_t keys) {
        Canvas& canvas = Canvas::GetInstance();
        canvas.Init();
        canvas.KeyClick(keys);
        canvas.DecideKeyState();
    }
};

TEST_F(CursorTest, OnOnePage) {
    const struct {
        int32_t Key, From, To;
    } cases[] = {
        {KEY_RIGHT, 0, 1}, {KEY_RIGHT, 2, 0}, {KEY_RIGHT, 4, 3}, {KEY_LEFT, 3, 4},
        {KEY_LEFT, 0, 2},  {KEY_DOWN, 1, 4},  {KEY_DOWN, 4, 1},  {KEY_DOWN, 2, 2},
        {KEY_UP, 1, 4},    {KEY_UP, 4, 1},    {KEY_UP, 2, 2},    {KEY_RIGHT | KEY_DOWN, 0, 4},
    };
    for (const auto& c : cases) {
        Press(c.Key);
        int32_t select = c.From;
        VfUtil::ControlTable(select, 5, 3);
        EXPECT_EQ(select, c.To) << c.Key << " from " << c.From;
    }
}

TEST_F(CursorTest, OverSeveralPages) {
    const struct {
        int32_t Key, Page, From, ToPage, To;
    } cases[] = {
        {KEY_RIGHT, 0, 2, 1, 0},
        {KEY_RIGHT, 1, 1, 2, 0},
        {KEY_LEFT, 0, 3, 2, 0},
        {KEY_LEFT, 1, 0, 0, 2},
        {KEY_RIGHT, 2, 0, 2, 0},             // the last page has no items: nothing moves
        {KEY_RIGHT | KEY_DOWN, 0, 2, 1, 0},  // a new page ends the step
    };
    for (const auto& c : cases) {
        Press(c.Key);
        int32_t page = c.Page;
        int32_t select = c.From;
        VfUtil::ControlTable(page, select, Ints::Of({5, 2, 0}), 3);
        EXPECT_EQ(page, c.ToPage) << c.Key << " from " << c.Page << ", " << c.From;
        EXPECT_EQ(select, c.To) << c.Key << " from " << c.Page << ", " << c.From;
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::util
