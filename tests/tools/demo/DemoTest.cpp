// What the demonstrations have in common: how they are called, and that some draw the same in two ways.
#include <gtest/gtest.h>

#include "host/drawing/Texture.h"
#include "host/files/Files.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

class DemoTest : public ToolTest {
protected:
    DemoTest() : ToolTest("demo") {}
};

TEST_F(DemoTest, DrawsTheSameAtOnceAndCollected) {
    // The sheet shows the same drawing twice, one above the other, so it has to be at least 848
    // high.
    constexpr int32_t kHeight = 424;  // of each half
    for (const std::string demonstration : {"draw", "pictures"}) {
        const Result result = Run(demonstration + " --headless --frames 8 --shot shot.png");
        ASSERT_EQ(result.Status, 0) << result.Output;
        host::Texture sheet(1, 1);
        ASSERT_TRUE(sheet.Decode(host::Files::Read(folder_ / "shot.png").value()));
        // Turns y round, so that 0 is the last row of the texture.
        const auto at = [&](int32_t x, int32_t y) { return sheet.Pixel(x, sheet.Height() - 1 - y); };
        int32_t others = 0;
        for (int32_t y = 0; y < kHeight; y++) {
            for (int32_t x = 0; x < sheet.Width(); x++)
                others += at(x, y) != at(x, y + kHeight);
        }
        // A few points may differ, out of 424 rows over the full width; a shape that is missing or
        // moved in one half would give far more.
        EXPECT_LT(others, 400) << demonstration
                               << ": only edges, and the bends that are filled when lines are drawn at once";
        // Two empty halves would be equal as well, so two points must have different colours.
        EXPECT_NE(at(30, 270), at(100, 270)) << "there is something to see";
    }
}

TEST_F(DemoTest, TellsWhatItCantDo) {
    // A misspelt name, a picture that can't be written since /dev/null is no folder, a number that
    // is none, a script that isn't there, and options without what they need. Each must fail and
    // also say something.
    for (const char* wrong : {"drwa", "draw --headless --shot /dev/null/x.png", "draw --frames x",
                              "draw --headless --script nowhere", "--shot", "windows --help"}) {
        const Result result = Run(wrong);
        EXPECT_NE(result.Status, 0) << wrong;
        EXPECT_FALSE(result.Output.empty()) << wrong;
    }
    // "--help" must not be taken for the name of a file to write.
    EXPECT_FALSE(Exists("--help"));
}

}  // namespace
}  // namespace tarnwick::demo
