// The airport is drawn at work, in every weather: a pose or a frame that is missing would be an error.
#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

class AirportDemoTest : public ToolTest {
protected:
    AirportDemoTest() : ToolTest("demo") {}
};

TEST_F(AirportDemoTest, AMorningIsDrawn) {
    int32_t frame = 60;
    std::string script;
    for (const char key : std::string_view("22426202205"))
        script += std::to_string(frame += 3) + " key " + key + "\n";
    Write("script.txt", script);
    const Result result = Run("airport --headless --seed 1 --size 240x320 --script script.txt --frames 100");
    EXPECT_EQ(result.Status, 0) << result.Output;
}

}  // namespace
}  // namespace tarnwick::demo
