// Plays the program without a window, as a player would with mouse, wheel and keys.
#include <gtest/gtest.h>

#include <algorithm>

#include "host/drawing/PictureFile.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

class InputDemoTest : public ToolTest {
protected:
    InputDemoTest() : ToolTest("demo") {}

    // What it tells of these deeds, one every fifteen frames: faster ones would be double clicks.
    std::string Play(const std::vector<std::string>& deeds, const std::string& options = "") const {
        std::string script;
        int32_t frame = 10;
        for (const std::string& deed : deeds)
            script += std::to_string(frame += 15) + " " + deed + "\n";
        Write("script", script);
        const Result told = Run("input --headless --script script --frames " + std::to_string(frame + 8) +
                                options + " 2>errors");
        EXPECT_EQ(told.Status, 0) << Read("errors");
        return told.Output;
    }
};

TEST_F(InputDemoTest, EachClickCountsOnce) {
    EXPECT_EQ(Play({"tap 436 458", "tap 436 458", "tap 44 458", "tap 432 152", "tap 240 770", "tap 420 770",
                    "tap 100 250", "tap 160 396", "down 262 458", "move 120 600", "up 120 600"}),
              "page 1\nvolume 5\nvolume 6\nvolume 5\npage 2\nhelp\npage 1\nboard TW 101: 0\nvolume 0\n");
}

TEST_F(InputDemoTest, TheWheelScrollsTheList) {
    EXPECT_EQ(Play(std::vector<std::string>(7, "wheel -1")), "page 1\ntop 1\ntop 2\n");
}

TEST_F(InputDemoTest, EscapeNeverMeansYes) {
    EXPECT_EQ(Play({"key Return", "key Escape", "tap 70 504", "key Escape", "key Escape", "key Escape",
                    "key Right"}),
              "page 1\nboard TW 100: -1\nno\npage 2\n");
}

TEST_F(InputDemoTest, ANameIsTyped) {
    EXPECT_EQ(Play({"tap 180 504", "type -Bay", "key Return"}), "page 1\nname Tarnwick-Bay\n");
}

// The screen is black where nothing was drawn, and nothing that is drawn is black.
TEST_F(InputDemoTest, NoPixelStaysBlackAtAnySize) {
    for (const std::string size : {"480x855", "333x777", "501x503", "1001x563"}) {
        Play({}, " --shot shot.png --size " + size);
        const std::string file = Read("shot.png");
        const host::Picture picture = host::ReadPicture(host::Bytes(file.begin(), file.end())).value();
        EXPECT_EQ(std::ranges::count_if(picture.argb, [](int32_t pixel) { return (pixel & 0xFFFFFF) == 0; }),
                  0)
            << size;
    }
}

}  // namespace
}  // namespace tarnwick::demo
