/*
 * Resizes the host's window and checks what the screen derives from it: the scale, the orientation
 * and the lowered resolution. The window size belongs to the host and outlives a test, while the
 * set ratio, orientation code and resolution belong to the screen object, so TearDown has to put
 * the window back.
 */
#include "base/teskel/ui/app/ApplicationScreen.h"

#include <gtest/gtest.h>

#include "base/teskel/util/diagnostics/DisplayMetrics.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using type::Size;

class Screen : public ApplicationScreen {
public:
    using ApplicationScreen::KeepResolution;
};

class ApplicationScreenTest : public testing::Test {
protected:
    void TearDown() override { host::Screen::SetSize(480, 854); }

    Screen screen_;
};

TEST_F(ApplicationScreenTest, ScalesTheDesignToFit) {
    // The ratios fit a design of 240 x 320, laid on its side for a wide window, by the tighter
    // direction. 720 x 800 gives min(720 / 240, 800 / 320) = 2.5, hence 250.
    const struct {
        int32_t width, height;
        float ratio, half;
    } cases[] = {
        {480, 854, 200, 50}, {1080, 1920, 450, 66.6667f}, {2560, 1440, 600, 50},
        {960, 960, 300, 50}, {720, 800, 250, 66.6667f},   {200, 300, 83.3333f, 100},
    };
    for (const auto& [width, height, ratio, half] : cases) {
        host::Screen::SetSize(width, height);
        EXPECT_NEAR(screen_.GetScaleRatio(), ratio, 0.001) << width;
        EXPECT_NEAR(screen_.GetHalfResolutionScaleRatio(), half, 0.001) << width;
    }
    screen_.SetScaleRatio(150);
    EXPECT_EQ(screen_.GetScaleRatio(), 150);
    // With true, the 150 set above is passed over: 83.3333 is what the last window of the table,
    // 200 x 300, gives.
    EXPECT_NEAR(screen_.GetScaleRatio(true), 83.3333, 0.001);
}

TEST_F(ApplicationScreenTest, OrientationFollowsTheShapeOfTheWindow) {
    // The shape of the window decides between upright and lying, and the code picks which way
    // round. 180 counts as 2, 270 as 3, and 45 falls back to 0.
    const struct {
        int32_t code, upright, lying;
    } cases[] = {{0, 0, 1},   {1, 0, 1}, {90, 0, 1},  {2, 2, 1},
                 {180, 2, 1}, {3, 0, 3}, {270, 0, 3}, {45, 0, 1}};
    for (const auto& [code, upright, lying] : cases) {
        screen_.SetOrientation(code);
        host::Screen::SetSize(480, 854);
        EXPECT_EQ(screen_.GetOrientation(), upright) << code;
        EXPECT_FALSE(screen_.IsSide());
        host::Screen::SetSize(854, 480);
        EXPECT_EQ(screen_.GetOrientation(), lying) << code;
        EXPECT_TRUE(screen_.IsSide());
    }
}

TEST_F(ApplicationScreenTest, LowerResolutionsFollowTheWindow) {
    host::Screen::SetSize(1080, 1920);
    screen_.SetResolutionScaleRatio(100);
    EXPECT_EQ(screen_.GetWidth(), 1080);
    screen_.SetResolutionScaleRatio(50);
    EXPECT_EQ(Size(screen_.GetWidth(), screen_.GetHeight()), Size(540, 960));
    EXPECT_EQ(util::DisplayMetrics::WidthPixels(), 540);
    EXPECT_EQ(Size(screen_.GetWidth2(), screen_.GetHeight2()), Size(1080, 1920));

    host::Screen::SetSize(800, 600);  // the player resized the window
    screen_.KeepResolution();
    // The second call must change nothing: the half is taken from the window's 800 x 600 and not
    // from the 400 x 300 already in force.
    screen_.KeepResolution();
    EXPECT_EQ(Size(screen_.GetWidth(), screen_.GetHeight()), Size(400, 300));
    EXPECT_EQ(screen_.GetWidth2(), 800);
    screen_.SetResolutionScaleRatio(100);
    EXPECT_EQ(screen_.GetWidth(), 800);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
