/*
 * Checks Vector, a list in the manner of Java's, and the nested arrays of JTool::MakeArray. A
 * Vector checks positions, compares by identity and notices changes made during a loop over it.
 * Missing elements are nulls: in an empty Vector, after growing, and in arrays whose inner lengths
 * were not given.
 */
#include "base/java/util/Vector.h"

#include <gtest/gtest.h>

#include "base/java/util/JTool.h"

namespace tarnwick::java::util {
namespace {

using Texts = std::vector<String>;

// Copies into a std::vector, which compares by content; Array compares by identity.
template <class T>
std::vector<T> ListOf(const Array<T>& array) {
    return {array.begin(), array.end()};
}

TEST(VectorTest, KeepsOrderAndChecksPositions) {
    // The 2 is room, not length: the vector is still empty. Asking for its first element gives
    // null, where VList throws.
    Vector<String> gates(2);
    EXPECT_TRUE(gates.FirstElement().IsNull());
    EXPECT_TRUE(gates.LastElement().IsNull());
    EXPECT_EQ(gates.LastIndexOf(u"A"), -1);
    EXPECT_THROW(VList<String>().FirstElement(), ArgumentOutOfRangeException);

    for (const char16_t name : std::u16string_view(u"ABCA"))
        gates.AddElement(String::Of(name));
    // The list is A, B, C, A. Searching on from 1 finds the last A, and searching back from 2
    // finds the first.
    EXPECT_EQ(gates.IndexOf(u"A", 1), 3);
    EXPECT_EQ(gates.LastIndexOf(u"A", 2), 0);
    EXPECT_THROW(gates.IndexOf(u"A", 5), ArgumentOutOfRangeException);
    EXPECT_THROW(gates.LastIndexOf(u"A", 4), ArgumentOutOfRangeException);
    // Takes out just the first A and leaves B, C, A. D then goes in at 3, the very end, and E
    // replaces B.
    EXPECT_TRUE(gates.RemoveElement(u"A"));
    EXPECT_FALSE(gates.RemoveElement(u"Z"));
    gates.InsertElementAt(u"D", 3);
    gates.SetElementAt(u"E", 0);
    EXPECT_EQ(gates.List(), (Texts{u"E", u"C", u"A", u"D"}));
    EXPECT_THROW(gates.InsertElementAt(u"F", 5), ArgumentOutOfRangeException);
    EXPECT_THROW(gates.RemoveElementAt(-1), ArgumentOutOfRangeException);
    EXPECT_EQ(gates.Size(), 4);

    gates.SetSize(1);
    // Growing fills up with nulls; the elements cut off before do not return.
    gates.SetSize(3);
    EXPECT_EQ(ListOf(gates.ToArray()), (Texts{u"E", String(), String()}));
    const auto some = Array<String>::Of({u"x", u"x"});
    // The array has room for two of the three, and the rest is left out without an error.
    gates.CopyInto(some);
    EXPECT_EQ(ListOf(some), (Texts{u"E", String()}));
}

TEST(VectorTest, IsOnlyEqualToItself) {
    const auto one = New<Vector<int32_t>>();
    const auto other = New<Vector<int32_t>>();
    EXPECT_TRUE(*one == *one);
    // Both are empty, so comparing contents would call them equal.
    EXPECT_FALSE(*one == *other);
    EXPECT_TRUE(Equal(one, one));
}

TEST(VectorTest, ALoopNoticesChanges) {
    Vector<int32_t> counters;
    for (int32_t i = 0; i < 3; i++)
        counters.Add(i);
    int32_t sum = 0;
    for (const int32_t counter : counters)
        sum += counter * static_cast<int32_t>(counters.List().size());  // a look is no change
    // (0 + 1 + 2) times a size of 3.
    EXPECT_EQ(sum, 9);
    // The first Add succeeds and the next step of the loop throws, hence a size of 4.
    EXPECT_THROW(for (const int32_t counter : counters) counters.Add(counter), InvalidOperationException);
    EXPECT_EQ(counters.Size(), 4);
}

TEST(JToolTest, MakesNestedArrays) {
    using Grid = Array<Array<int32_t>>;
    const auto grid = JTool::MakeArray<Grid>({3, 4});
    EXPECT_EQ(grid.Length(), 3);
    EXPECT_EQ(ListOf(grid[2]), std::vector<int32_t>(4));
    // Both rows hold four zeros; they differ because each is an array of its own.
    EXPECT_NE(grid[0], grid[1]);
    EXPECT_TRUE(JTool::MakeArray<Grid>({2})[1].IsNull());
    EXPECT_TRUE(JTool::MakeArray<Grid>({}).IsNull());
    EXPECT_THROW(JTool::MakeArray<Grid>({2, -1}), ArgumentException);
}

}  // namespace
}  // namespace tarnwick::java::util
