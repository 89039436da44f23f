// The first days of the long runs, with the sanitizers. `.ci/run` makes the full runs.
#include "tests/tools/ToolTest.h"

namespace tarnwick::sim {
namespace {

class SimTest : public ToolTest {
protected:
    SimTest() : ToolTest("sim") {}
};

TEST_F(SimTest, TheFirstThreeDaysAreThoseOfTheOptimisedProgramThoughNobodySeesThem) {
    const Result result = Run("--days 3 --unseen >days.txt");
    ASSERT_EQ(result.Status, 0) << result.Output;
    std::filesystem::create_symlink(SourcePath("tests/tools/sim/thirty-days.txt"),
                                    folder_ / "thirty-days.txt");
    EXPECT_EQ(Shell("head -3 days.txt").Output, Shell("head -3 thirty-days.txt").Output)
        << "If the game was meant to change, tests/tools/sim/long-runs --renew writes the text anew.";
}

TEST_F(SimTest, ADaySurvivesWreckingAndLoading) {
    const Result result = Run("--days 1 --seed 2 --story --wreck --reload");
    EXPECT_EQ(result.Status, 0) << result.Output;
}

}  // namespace
}  // namespace tarnwick::sim
