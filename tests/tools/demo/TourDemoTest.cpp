// Every city's tour is drawn, and the ticker opens and closes: a missing frame or layer
// would be an error.
#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

class TourDemoTest : public ToolTest {
protected:
    TourDemoTest() : ToolTest("demo") {}
};

TEST_F(TourDemoTest, RunsWithoutAnError) {
    const Result result = Run("tour --headless --seed 1 --size 240x480 --frames 520");
    EXPECT_EQ(result.Status, 0) << result.Output;
}

}  // namespace
}  // namespace tarnwick::demo
