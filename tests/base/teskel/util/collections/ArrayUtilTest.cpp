#include "base/teskel/util/collections/ArrayUtil.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numeric>
#include <random>

#include "base/teskel/secure/XString.h"

namespace tarnwick::velto::teskel::util {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Ints = Array<int32_t>;
using Pair = std::pair<int32_t, char>;

int64_t ByKey(const Pair& x, const Pair& y) {
    return x.first - y.first;
}

TEST(ArrayUtilTest, NewArraysFromOld) {
    const Ints array = Ints::Of({1, 2, 3});
    EXPECT_THAT(ArrayUtil::Expand(array, 4).Span(), ElementsAre(1, 2, 3, 0));
    EXPECT_THAT(ArrayUtil::Expand(array, 2).Span(), ElementsAre(1, 2));
    EXPECT_THROW(ArrayUtil::Expand(array, -1), Exception);
    EXPECT_THAT(ArrayUtil::Insert(array, 1, 9).Span(), ElementsAre(1, 9, 2, 3));
    EXPECT_THAT(ArrayUtil::Insert(array, 3, 9).Span(), ElementsAre(1, 2, 3, 9));
    EXPECT_THROW(ArrayUtil::Insert(array, 4, 9), IndexOutOfRangeException);
    EXPECT_THROW(ArrayUtil::Insert(array, -1, 9), IndexOutOfRangeException);
    EXPECT_THAT(ArrayUtil::Remove(array, 0).Span(), ElementsAre(2, 3));
    EXPECT_THAT(ArrayUtil::Remove(Ints::Of({5}), 0).Span(), IsEmpty());
    EXPECT_THROW(ArrayUtil::Remove(array, 3), IndexOutOfRangeException);
    EXPECT_TRUE(ArrayUtil::Add(Ints(), 1).IsNull());
    EXPECT_THROW(ArrayUtil::Expand(Ints(), 1), NullReferenceException);

    const Ints copy = ArrayUtil::Copy(array);
    EXPECT_TRUE(ArrayUtil::Equals(copy, array));
    ArrayUtil::Init(copy, -1);
    EXPECT_THAT(copy.Span(), ElementsAre(-1, -1, -1));
    EXPECT_FALSE(ArrayUtil::Equals(copy, array));
    EXPECT_TRUE(ArrayUtil::Equals(Ints(0), Ints(0)));
    EXPECT_TRUE(ArrayUtil::Equals(Ints(), Ints()));
    EXPECT_FALSE(ArrayUtil::Equals(Ints(), Ints(0)));
}

TEST(ArrayUtilTest, Search) {
    const Ints slots = Ints::Of({4, -1, 7, -1});
    EXPECT_EQ(ArrayUtil::Search(slots, -1), 1);
    EXPECT_EQ(ArrayUtil::Search(slots, -1, 2), 3);
    EXPECT_EQ(ArrayUtil::Search(slots, -1, 2, 1), -1);
    EXPECT_EQ(ArrayUtil::Search(slots, 5), -1);
    EXPECT_EQ(ArrayUtil::Search(Ints(), 5), -1);
    EXPECT_EQ(ArrayUtil::Search(Array<String>::Of({u"a", nullptr, u"b"}), u"b"), 2);

    const std::vector<Pair> pairs = {{2, 'a'}, {1, 'b'}};
    EXPECT_EQ(ArrayUtil::Search(pairs, 'b', [](const Pair& pair, char c) { return pair.second == c; }), 1);
    EXPECT_EQ(ArrayUtil::Search(pairs, Pair(1, 'x'), ByKey), 1);
    EXPECT_EQ(ArrayUtil::Search(slots, 7, ArrayUtil::CompareMethod<int32_t>()), 2);
    EXPECT_EQ(ArrayUtil::Search(slots, 7, nullptr), 2);
}

TEST(ArrayUtilTest, SortKeepsTheOrderOfEqualElements) {
    std::vector<Pair> pairs = {{2, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}};
    ArrayUtil::Sort(pairs, ByKey);
    EXPECT_THAT(pairs, ElementsAre(Pair(1, 'b'), Pair(1, 'd'), Pair(2, 'a'), Pair(2, 'c')));

    java::util::Vector<String> texts;
    for (const String& text : {String(u"b"), String(), String(u"a")})
        texts.Add(text);
    ArrayUtil::Sort(texts);
    EXPECT_THAT(texts.List(), ElementsAre(String(), String(u"a"), String(u"b")));

    std::vector<int32_t> part = {5, 4, 3, 2, 1};
    ArrayUtil::Sort(part, 1, 3);
    EXPECT_THAT(part, ElementsAre(5, 2, 3, 4, 1));
    EXPECT_THROW(ArrayUtil::Sort(part, 3, 4), IndexOutOfRangeException);
}

TEST(ArrayUtilTest, SortLeavesExchangesToItsCaller) {
    const Ints list = Ints::Of({3, 2, 1});
    std::vector<std::pair<int32_t, int32_t>> calls;
    ArrayUtil::Sort(list, nullptr, [&](int32_t a, int32_t b) { calls.emplace_back(a, b); });
    EXPECT_THAT(list.Span(), ElementsAre(3, 2, 1));
    EXPECT_THAT(calls, ElementsAre(std::pair(1, 2), std::pair(0, 1), std::pair(1, 2)));
}

// The steps of the written quicksort, worked by hand: equal keys end up where players are used to see them.
TEST(ArrayUtilTest, QuickSortPlacesEqualElementsAsAlways) {
    std::vector<Pair> pairs = {{2, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}, {0, 'e'}};
    ArrayUtil::QuickSort(pairs, ByKey);
    EXPECT_THAT(pairs, ElementsAre(Pair(0, 'e'), Pair(1, 'b'), Pair(1, 'd'), Pair(2, 'c'), Pair(2, 'a')));

    int exchanges = 0;
    const Ints same = Ints::Of({4, 4, 4});
    ArrayUtil::QuickSort(same, nullptr, [&](int32_t, int32_t) { exchanges++; });
    EXPECT_EQ(exchanges, 0);
}

TEST(ArrayUtilTest, QuickSortSortsRanges) {
    std::mt19937 random(3);
    std::vector<int32_t> values(500);
    for (int32_t& value : values)
        value = static_cast<int32_t>(random() % 100);
    std::vector<int32_t> expected = values;
    std::sort(expected.begin() + 10, expected.end() - 1);
    ArrayUtil::QuickSort(values, 10, 489);
    EXPECT_EQ(values, expected);
    ArrayUtil::QuickSort(values, [](int32_t, int32_t) { return 1; });  // contradicts itself, but must end
}

TEST(ArrayUtilTest, OnlyListsWithoutElementsNeedNoComparison) {
    std::vector<Pair> none;
    ArrayUtil::Sort(none);
    std::vector<type::Rect> areas(2);
    EXPECT_THROW(ArrayUtil::Sort(areas), ArgumentException);
    EXPECT_THROW(ArrayUtil::QuickSort(areas), ArgumentException);
    areas.clear();
    ArrayUtil::QuickSort(areas);
    ArrayUtil::Sort(Ints());
}

TEST(ArrayUtilTest, ShufflesAndExchanges) {
    std::vector<int32_t> values(100);
    std::iota(values.begin(), values.end(), 0);
    std::vector<int32_t> other = values;
    ArrayUtil::Shuffle(values);
    ArrayUtil::Shuffle(other);
    EXPECT_NE(values, other);
    EXPECT_THAT(values, testing::UnorderedElementsAreArray(other));
    ArrayUtil::Shuffle(Ints());

    FastVector<int32_t> fast(3);
    fast.Add(1);
    ArrayUtil::Change(fast, 0, 2);  // the third place exists, though nothing was added there
    EXPECT_EQ(fast.ElementAt(2), 1);
    EXPECT_THROW(ArrayUtil::Change(values, 0, 100), IndexOutOfRangeException);
}

TEST(ArrayUtilTest, QuestionsAboutNumbers) {
    const Ints array = Ints::Of({3, 1, 1, 3});
    EXPECT_EQ(ArrayUtil::GetHigh(array), 3);
    EXPECT_EQ(ArrayUtil::GetLow(array), 1);
    EXPECT_EQ(ArrayUtil::GetHighIndex(array), 0);
    EXPECT_EQ(ArrayUtil::GetLowIndex(array), 1);
    EXPECT_THAT(ArrayUtil::GetHighIndices(array).Span(), ElementsAre(0, 3));
    EXPECT_THAT(ArrayUtil::GetLowIndices(array).Span(), ElementsAre(1, 2));
    EXPECT_EQ(ArrayUtil::GetHigh({}), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(ArrayUtil::GetLow({}), std::numeric_limits<int32_t>::max());
    EXPECT_EQ(ArrayUtil::GetHighIndex({}), -1);
    EXPECT_THROW(ArrayUtil::GetHigh(Ints()), NullReferenceException);
}

TEST(ArrayUtilTest, TrimArea) {
    const auto isEmpty = [](int32_t xi, int32_t yi) { return !(xi == yi && xi > 0); };
    EXPECT_EQ(ArrayUtil::GetTrimArea(4, 3, isEmpty), type::Rect(1, 1, 2, 2));
    EXPECT_EQ(ArrayUtil::GetTrimArea(1, 3, isEmpty), type::Rect(-1, -1, 1, 1));
    EXPECT_EQ(ArrayUtil::GetTrimArea(0, 3, isEmpty), type::Rect(-1, -1, 1, 1));
}

TEST(ArrayUtilTest, NullListsAreLeftAloneAndMaskedTextsHaveAnOrder) {
    const Array<int32_t> none;
    ArrayUtil::Sort(none, 0, 5);
    ArrayUtil::QuickSort(none, 0, 5);
    const auto names = Array<secure::XString>::Of({String(u"b"), String(u"a")});
    ArrayUtil::Sort(names);
    EXPECT_EQ(names[0], u"a");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
