// The airport is drawn at work, in every weather: a pose or a frame that is missing would be an error. And it
// is looked at as a player does.
#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

class AirportDemoTest : public ToolTest {
protected:
    AirportDemoTest() : ToolTest("demo") {}

    std::string Shoot(const std::string& script) {
        Write("script.txt", script);
        const Result result =
            Run("airport --headless --seed 1 --script script.txt --shot shot.png --frames 74");
        EXPECT_EQ(result.Status, 0) << result.Output;
        return Read("shot.png");
    }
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

TEST_F(AirportDemoTest, MouseWheelAndKeysMoveTheView) {
    const std::string still = Shoot("");
    for (const char* script :
         {"64 down 300 300\n66 move 260 300\n68 move 200 280\n", "65 wheel -3\n", "65 hold Right\n"})
        EXPECT_TRUE(Shoot(script) != still) << script;
    EXPECT_TRUE(Shoot("") == still);
}

}  // namespace
}  // namespace tarnwick::demo
