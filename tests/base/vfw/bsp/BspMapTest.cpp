/*
 * Checks a map that files objects by their rectangles into square buckets, here five units wide,
 * and finds them again by area. The tests move a box by writing its rect and then tell the map
 * with Update, since the map isn't told of the write itself.
 */
#include "base/vfw/bsp/BspMap.h"

#include <gmock/gmock.h>

namespace tarnwick::vfw::bsp {
namespace {

using testing::ElementsAre;

struct Box : IBspObject {
    explicit Box(std::array<float, 4> at) : rect(at) {}
    // A box without width reports that it has no place, which is how a test offers the map an
    // object it must not take.
    bool GetBspRect(float& x, float& y, float& width, float& height) const override {
        std::tie(x, y, width, height) = std::tuple_cat(rect);
        return width > 0;
    }
    Ref<BspKey> GetBspKey() const override { return key; }
    void SetBspKey(const Ref<BspKey>& newKey) override { key = newKey; }

    std::array<float, 4> rect;
    Ref<BspKey> key;
};

// Far edges don't count: 0 to 6 reaches bucket 1, 0 to 5 only bucket 0. Below zero, -4 is in
// bucket -1 but -5 already in -2, so bucket -1 is four units wide.
TEST(BspMapTest, TheBucketBelowZeroIsNarrower) {
    const BspMap<Box> map(5, 5);
    EXPECT_EQ(map.GetBspPoints(0, 0, 6, 5), (BspRange{0, 0, 1, 0}));
    EXPECT_EQ(map.GetBspPoints(-5, -4, 1, 2), (BspRange{-2, -1, -2, -1}));
}

TEST(BspMapTest, FindsEachObjectOnceWhileTheGridGrowsAndObjectsMove) {
    BspMap<Box> map(5, 5);
    const auto find = [&](float x, float y, float size) {
        const auto found = map.GetRange(x, y, size, size);
        return std::vector(found.begin(), found.end());
    };
    const auto wide = New<Box>(std::array<float, 4>{0, 0, 15, 1}),
               small = New<Box>(std::array<float, 4>{-3, -3, 2, 2});
    map.Add(wide);
    // Update also adds a box that has never been in the map.
    map.Update(small);
    map.Add(New<Box>(std::array<float, 4>{}));
    EXPECT_EQ(map.Count(), 2);
    // The wide box spans three buckets but is listed once. The order follows the buckets and not
    // the order of adding.
    EXPECT_THAT(find(-20, -20, 60), ElementsAre(small.Get(), wide.Get()));
    EXPECT_THAT(find(100, 100, 5), ElementsAre());

    wide->rect = {10, 0, 15, 8};
    map.Update(wide);
    // The box now starts at 10, so the buckets it has left must no longer hold it.
    EXPECT_THAT(find(0, 0, 10), ElementsAre());
    EXPECT_THAT(find(20, 5, 1), ElementsAre(wide.Get()));

    map.Remove(wide);
    wide->rect = {0, 0, 1, 1};
    // Once removed, a box isn't brought back by Update, unlike one that was never added.
    map.Update(wide);
    EXPECT_THAT(find(-20, -20, 60), ElementsAre(small.Get()));
    EXPECT_EQ(map.Item(0), small);
}

// A second Add changes nothing, so one Remove is enough to take the box out of both the count and
// the buckets.
TEST(BspMapTest, WhatIsAddedTwiceIsThereOnce) {
    BspMap<Box> map(5, 5);
    const auto box = New<Box>(std::array<float, 4>{0, 0, 1, 1});
    map.Add(box);
    map.Add(box);
    EXPECT_EQ(map.GetRange(0, 0, 1, 1).size(), 1u);
    map.Remove(box);
    EXPECT_EQ(map.Count(), 0);
    EXPECT_TRUE(map.GetRange(0, 0, 1, 1).empty());
}

}  // namespace
}  // namespace tarnwick::vfw::bsp
