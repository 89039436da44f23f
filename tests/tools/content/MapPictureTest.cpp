// "content draw" on the game's own map folder.
#include <gmock/gmock.h>

#include "host/drawing/PictureFile.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick::content {
namespace {

class MapPictureTest : public ToolTest {
protected:
    MapPictureTest() : ToolTest("content") {
        // A link and not a copy: whatever a test wrote below content would end up in the game's
        // own files.
        std::filesystem::create_directory_symlink(SourcePath("content"), folder_ / "content");
    }

    host::Picture Draw(const std::string& name) const {
        const Result result = Run("draw map/" + name + " out.png");
        EXPECT_EQ(result.Status, 0) << result.Output;
        const std::string file = Read("out.png");
        return host::ReadPicture(host::Bytes(file.begin(), file.end())).value();
    }
};

TEST_F(MapPictureTest, DrawsAMapAndAModelWithItsPlaces) {
    const host::Picture map = Draw("map00");
    // The first pixel stands for the background. An empty picture would be that colour throughout,
    // so less than two thirds of it means that something has been drawn.
    EXPECT_LT(std::ranges::count(map.argb, map.argb[0]), std::ssize(map.argb) * 2 / 3)
        << "that is the background";

    // The cast is there because 0xFF1060F0 is too large for a signed 32-bit number. One pixel of
    // this colour is enough to show that a place was marked.
    constexpr auto kPlaceToStay = static_cast<int32_t>(0xFF1060F0);
    EXPECT_GT(std::ranges::count(Draw("restaurant").argb, kPlaceToStay), 0);
    EXPECT_THAT(Run("draw map/moon out.png").Output, testing::HasSubstr("neither a map nor a model"));
}

}  // namespace
}  // namespace tarnwick::content
