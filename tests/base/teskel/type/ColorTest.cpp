// Colours as words and floats, and the four directions.
#include "base/teskel/type/Color.h"

#include <gtest/gtest.h>

#include "base/teskel/type/Dir.h"

namespace tarnwick::velto::teskel::type {
namespace {

// The constructor clamps each channel, so 300 becomes 255 and -5 becomes 0, while the setters keep
// the low eight bits: 300 - 256 = 44, -1 gives 255 and 256 gives 0.
TEST(ColorTest, Channels) {
    Color color(300, -5, 128);
    EXPECT_EQ(color.ToString(), u"ARGB(255,255,0,128)");
    color.SetR(300);
    color.SetG(-1);
    color.SetA(256);
    EXPECT_EQ(color.ToString(), u"ARGB(0,44,255,128)");
    // A single word carries alpha in its top byte, and 0x80 is 128.
    EXPECT_EQ(Color(0x80000000u).A(), 128);
}

TEST(ColorTest, SurvivesTheDrawingDevice) {
    // The four channels differ in each step, so a swapped or badly rounded channel would show.
    for (int32_t step = 0; step < 256; step++) {
        const Color color(step, 255 - step, step / 2, step);
        EXPECT_EQ(Color(color.GetColor()), color);
    }
    // Floats are clamped to 0..1 and then cut: 0.5 * 255 = 127.5 gives 127.
    EXPECT_EQ(Color(host::Color{2, 0.5f, -1, 1}), Color(255, 127, 0));
}

TEST(DirTest, TheWayToAnotherCell) {
    // The last argument set to true accepts neighbouring cells only, so four cells down give -1. A
    // diagonal or a different height has no direction in either mode.
    EXPECT_EQ(Dir::GetDirect(5, 5, 5, 9, false), Dir::DOWN);
    EXPECT_EQ(Dir::GetDirect(5, 5, 5, 9, true), -1);
    EXPECT_EQ(Dir::GetDirect(5, 5, 6, 5, true), Dir::RIGHT);
    EXPECT_EQ(Dir::GetDirect(5, 5, 7, 7, false), -1);
    EXPECT_EQ(Dir::GetDirect(Location(5, 5, 1), Location(5, 5, 2), false), -1);
    EXPECT_EQ(Dir::GetCellOffset(Dir::UP), Location(0, -1));
    EXPECT_EQ(Dir::GetIsometricOffset(Dir::LEFT), Point(-2, -1));
    EXPECT_THROW(Dir::GetCellOffset(-1), IndexOutOfRangeException);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::type
