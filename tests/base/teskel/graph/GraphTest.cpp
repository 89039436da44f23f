// The curves must give exactly these values: records keep them by level, and players see them move.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/teskel/graph/Graph.h"

namespace tarnwick::velto::teskel::graph {
namespace {

using testing::ElementsAre;

TEST(GraphTest, Easing) {
    // Frames outside the range stop at the ends: -1 gives 0 and 99 gives 100. A length of 0 gives
    // the end value at once. Results are cut, not rounded, so at frame 5 with edging 100 rising
    // gives 81 and falling 18, which do not add up to 100.
    const struct {
        int32_t v0, v1, length, frame, edging, result;
    } cases[] = {{0, 100, 10, -1, 0, 0},    {0, 100, 10, 3, 0, 30},   {0, 100, 10, 9, 0, 90},
                 {0, 100, 10, 10, 0, 100},  {0, 100, 10, 99, 0, 100}, {0, 100, 10, 5, 100, 81},
                 {0, 100, 10, 5, -100, 18}, {100, 0, 10, 5, 100, 18}, {0, 100, 10, 5, 200, 100},
                 {0, 100, 10, 1, 100, 19},  {0, 100, 10, 9, 100, 99}, {0, 100, 0, 0, 0, 100},
                 {0, 50, 50, 29, 0, 29},  // 28 in double precision
                 {0, 100, 10, 2, -300, 0}};
    for (const auto& c : cases) {
        EXPECT_EQ(Graph::Easing(c.v0, c.v1, c.length, c.frame, c.edging), c.result)
            << c.frame << ' ' << c.edging;
        EXPECT_EQ(Graph::Easing(int64_t{c.v0}, int64_t{c.v1}, int64_t{c.length}, int64_t{c.frame}, c.edging),
                  c.result);
    }
    EXPECT_EQ(Graph::Easing(0.5f, 1.5f, 10.0f, 0.0f, 100.0f), 0.5f);
    EXPECT_EQ(Graph::Easing(0.5f, 1.5f, 10.0f, 10.0f, 100.0f), 1.5f);
    EXPECT_EQ(Graph::Easing(0.0f, 1.0f, 4.0f, 1.0f, 0.0f), 0.25f);
    // Multiplying by the frame before dividing by the length would reach 2 to the 63rd and
    // overflow.
    EXPECT_EQ(Graph::Easing(int64_t{0}, int64_t{1} << 62, int64_t{4}, int64_t{2}, 0), int64_t{1} << 61);
}

// The steps shrink from 19 to nothing, and the last frame stops one short of the goal: 1 instead
// of 0, 9 instead of 10.
TEST(GraphTest, LerpSlowsDown) {
    std::vector<int32_t> down, up;
    for (int frame = 0; frame <= 10; frame++)
        down.push_back(Graph::Lerp(100, 0, 10, frame));
    for (int frame = 0; frame <= 4; frame++)
        up.push_back(Graph::Lerp(0, 10, 4, frame));
    EXPECT_THAT(down, ElementsAre(100, 81, 65, 50, 38, 27, 18, 10, 5, 1, 1));
    EXPECT_THAT(up, ElementsAre(0, 4, 7, 9, 9));
}

TEST(GraphTest, Bezier) {
    // t runs to 4096. At 1024, a quarter, x is 0.375 * 100 + 0.0625 * 200 = 50 and y is 0.375 *
    // 200 = 75.
    const int32_t points[][3] = {{0, 0, 0}, {1024, 50, 75}, {2048, 100, 100}, {4096, 200, 0}};
    for (const auto& [t, x, y] : points) {
        EXPECT_THAT(Graph::Bezier(0, 0, 100, 200, 200, 0, t), ElementsAre(x, y));
        EXPECT_THAT(Graph::BezierF(0, 0, 100, 200, 200, 0, t), ElementsAre(x, y));
    }
}

}  // namespace
}  // namespace tarnwick::velto::teskel::graph
