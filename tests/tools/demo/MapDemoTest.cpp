// The real map, played without a window: what is seen of the watchman's lantern, and what the player's hands
// do.
#include <gmock/gmock.h>

#include <regex>

#include "host/drawing/PictureFile.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

// Shoot plays the map and returns the pixels of its last picture, while told_ keeps what the
// program said for ArrivalAt to search. The seed is fixed, so a run with the same script can be
// repeated with another length to look at a chosen moment.
class MapDemoTest : public ToolTest {
protected:
    // Pixels are ARGB in a signed integer: opaque, no red, full green and blue. The literal is too
    // large for int32_t, hence the cast.
    static constexpr auto kLantern = static_cast<int32_t>(0xFF00FFFF);

    MapDemoTest() : ToolTest("demo") {}

    std::vector<int32_t> Shoot(int32_t frames, const std::string& script) {
        Write("script.txt", script);
        const Result result = Run("map --headless --seed 1 --script script.txt --shot shot.png --frames " +
                                  std::to_string(frames));
        EXPECT_EQ(result.Status, 0) << result.Output;
        told_ = result.Output;
        const std::string file = Read("shot.png");
        return host::ReadPicture(host::Bytes(file.begin(), file.end())).value().argb;
    }

    // The frame in which he first came to this corner of the hangar.
    int32_t ArrivalAt(const std::string& corner) const {
        std::smatch found;
        // The search stops at the first match, which makes it the first arrival. Without a match
        // the failure is noted, and stoi then throws on the empty group.
        if (!std::regex_search(told_, found, std::regex("watchman " + corner + " (\\d+)")))
            ADD_FAILURE() << told_;
        return std::stoi(found[1]);
    }

    std::string told_;
};

TEST_F(MapDemoTest, TheHangarHidesTheWatchmanOnlyAtItsBackWhileTravellersCheckIn) {
    const std::string follow = "15 key Return\n";
    Shoot(480, follow);
    EXPECT_THAT(
        told_, testing::ContainsRegex("traveller 0 checks in.*traveller 1 checks in.*traveller 2 checks in"));

    // Both frames are read before the next Shoot, which overwrites told_.
    const int32_t back = ArrivalAt("back"), front = ArrivalAt("front");
    // If he came to the back in frame 200, 210 frames are played, so the picture shows him shortly
    // after his arrival.
    EXPECT_EQ(std::ranges::count(Shoot(back + 10, follow), kLantern), 0);
    EXPECT_GT(std::ranges::count(Shoot(front + 10, follow), kLantern), 0);
}

TEST_F(MapDemoTest, NightFallsOutdoorsAndTheHallStaysLit) {
    const std::vector<int32_t> day = Shoot(20, ""), night = Shoot(20, "15 key 2\n");
    const auto green = [](int32_t color) { return color >> 8 & 255; };
    // The pixels lie row by row, 480 to a row: this is row 500, column 240, index 240240.
    const size_t hall = 480 * 500 + 240;
    EXPECT_EQ(night[hall], day[hall]);
    size_t darker = 0;
    for (size_t i = 0; i < day.size(); i++)
        darker += green(night[i]) < green(day[i]) / 2;
    EXPECT_GT(darker, day.size() / 5);
}

TEST_F(MapDemoTest, MouseWheelAndKeysMoveTheView) {
    // The same 24 frames without any input: what moves by itself is in both pictures and can't
    // pass for a moved view.
    const std::vector<int32_t> still = Shoot(24, "");
    for (const char* script :
         {"14 down 300 300\n16 move 260 300\n18 move 200 280\n", "15 wheel -3\n", "15 hold Right\n"})
        EXPECT_TRUE(Shoot(24, script) != still) << script;
}

}  // namespace
}  // namespace tarnwick::demo
