// Short games under the sanitizers. `long-runs`, beside this file, has the long ones.
#include <gmock/gmock.h>

#include "tests/tools/ToolTest.h"

namespace tarnwick::autoplay {
namespace {

using testing::HasSubstr;

class AutoplayTest : public ToolTest {
protected:
    AutoplayTest() : ToolTest("autoplay") {}

    // The data folder is relative to the folder that Shell enters. Two calls within one test thus
    // share their saved game, which the reload tests need, and the settings hold for this one
    // command only.
    Result Play(const std::string& arguments) const {
        return Shell("TARNWICK_DATA=data TARNWICK_LANGUAGE=en " + program_ + " " + arguments);
    }
};

TEST_F(AutoplayTest, AnIdlePlayerGoesOnWithTheAirportThatHeFinds) {
    const Result first = Play("--days 1 --shots pictures");
    EXPECT_EQ(first.Status, 0) << first.Output;
    EXPECT_TRUE(Exists("pictures/year-1-month-4.png") && Exists("pictures/TYPE_TALK.png"));

    // The second run takes up what the first one left in the data folder. It still reports days=1,
    // so the count is that of the run and not of the airport's whole life.
    const Result second = Play("--days 1 --reload --size 1280x720");
    EXPECT_EQ(second.Status, 0) << second.Output;
    EXPECT_THAT(second.Output, HasSubstr(" 1/6 "));
    EXPECT_THAT(second.Output, HasSubstr("days=1 ending=0 rank=1 "));
    EXPECT_THAT(second.Output, HasSubstr("untranslated=0 missing=0"));
}

TEST_F(AutoplayTest, AMonkeyBreaksNothing) {
    const Result result = Play("--player monkey --days 2 --seed 4");
    EXPECT_EQ(result.Status, 0) << result.Output;
}

TEST_F(AutoplayTest, AGoodPlayerGetsThroughTheOpening) {
    const Result result = Play("--player good --days 3 --reload");
    EXPECT_EQ(result.Status, 0) << result.Output;
    // The pattern accepts a popularity that begins with two digits from 20 up, so the exact course
    // of the game may change without breaking the test.
    EXPECT_THAT(result.Output, testing::ContainsRegex("popularity=[2-9][0-9] .* untranslated=0 missing=0"));
}

// A status of 2 tells wrong use from a game that failed. The cases include a missing value, a
// negative one and a number with a letter behind it, which must not be read as 1.
TEST_F(AutoplayTest, WrongUseIsRefused) {
    for (const char* arguments :
         {"--player nobody", "--days", "--days -1", "--size 480", "--seed 1x", "play"})
        EXPECT_EQ(Run(arguments).Status, 2) << arguments;
}

}  // namespace
}  // namespace tarnwick::autoplay
