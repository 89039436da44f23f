// Every facility is drawn in every state: a missing frame, place or layer would be an error.
#include "host/drawing/PictureFile.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

class ShowroomDemoTest : public ToolTest {
protected:
    ShowroomDemoTest() : ToolTest("demo") {}

    // The mean of its green, after a key in each third frame.
    int64_t BrightnessAfter(std::string_view keys) {
        int32_t frame = 60;
        std::string script;
        for (const char key : keys)
            script += std::to_string(frame += 3) + " key " + key + "\n";
        Write("script.txt", script);
        const Result result =
            Run("showroom --headless --seed 1 --size 240x320 --script script.txt --shot shot.png --frames " +
                std::to_string(frame + 6));
        EXPECT_EQ(result.Status, 0) << result.Output;
        const std::string file = Read("shot.png");
        const auto pixels = host::ReadPicture(host::Bytes(file.begin(), file.end())).value().argb;
        int64_t sum = 0;
        for (const int32_t pixel : pixels)
            sum += pixel >> 8 & 0xFF;
        return sum / std::ssize(pixels);
    }
};

TEST_F(ShowroomDemoTest, AllIsDrawnInEveryLightAndStateAndTheNightIsDark) {
    const int64_t noon = BrightnessAfter("8259209277720");
    EXPECT_LT(BrightnessAfter("2"), noon * 3 / 4);
}

}  // namespace
}  // namespace tarnwick::demo
