// Loads everything that ships with the game while the screen goes on, and shows a sprite set.
#include <gtest/gtest.h>

#include <set>

#include "host/Files.h"
#include "host/PictureFile.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

class ResourceDemoTest : public ToolTest {
protected:
    ResourceDemoTest() : ToolTest("demo") {}

    // How many colours the picture of a frame has: an empty screen has one, a picture many.
    size_t CountColours(int32_t frames) const {
        const Result result =
            Run("resources --headless --frames " + std::to_string(frames) + " --shot shot.png");
        EXPECT_EQ(result.Status, 0) << result.Output;
        const host::Picture picture =
            host::ReadPicture(host::Files::Read(folder_ / "shot.png").value()).value();
        return std::set<int32_t>(picture.argb.begin(), picture.argb.end()).size();
    }
};

TEST_F(ResourceDemoTest, ShowsTheLoadingAndThenWhatWasLoaded) {
    EXPECT_GT(CountColours(5), 8u);
    EXPECT_GT(CountColours(40), 8u);
}

}  // namespace
}  // namespace tarnwick::demo
