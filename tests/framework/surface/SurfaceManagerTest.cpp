/*
 * Resizes the window and checks where the view, the pad and the strip between corner keys end up,
 * in window pixels as well as in the game's own units. Styles and switches are set before the
 * resize, which works out the layout from them. Further tests cover the stored choice of rotation
 * and the life of touch effects, which depends on the clock and on the size of the surface they
 * belong to.
 */
#include "framework/surface/TouchEffectManager.h"
#include "framework/surface/VfGameBanner.h"
#include "host/Clock.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::surface {
namespace {

class SurfaceManagerTest : public ScreenFixture {
protected:
    void Resize(int32_t width, int32_t height) {
        Play("size " + std::to_string(width) + " " + std::to_string(height));
    }
    static Rect PlaceOf(const teskel::surface::SurfaceBase& s) { return {s.x_, s.y_, s.width_, s.height_}; }
};

TEST_F(SurfaceManagerTest, Layouts) {
    using enum Pad::Styles;
    using Size = Pad::PlainSize;
    // The scale is in percent, and the height of the pad is in game units. For 480 x 854 the pad's
    // 65 at 200 percent take 130 pixels, leaving 724 for the view, or 362 units. At 300 percent a
    // width of 1280 gives 426 units, rounded down.
    const struct {
        int32_t width, height;
        bool pulled;
        float scale;
        Pad::Styles style;
        std::optional<Size> size;
        int32_t padHeight;
        Rect view;
        int32_t gameWidth, gameHeight;
    } cases[] = {
        {480, 854, false, 200, Plain, Size::Smart, 65, {0, 0, 480, 724}, 240, 362},
        {480, 800, false, 200, Plain, Size::Smart, 57, {0, 0, 480, 685}, 240, 342},
        {720, 1280, false, 300, Plain, Size::Smart, 65, {0, 0, 720, 1085}, 240, 361},
        {480, 640, false, 200, Plain, Size::Mini, 45, {0, 0, 480, 550}, 240, 275},
        {480, 640, true, 200, Plain, Size::Mini, 45, {0, 0, 480, 550}, 240, 275},
        {480, 1000, false, 200, Plain, Size::Full, 67, {0, 0, 480, 866}, 240, 433},
        {480, 854, true, 200, Full, {}, 120, {0, 0, 480, 614}, 240, 307},
        {1280, 720, true, 300, Overlap, {}, 0, {0, 0, 1280, 720}, 426, 240},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.width << " x " << c.height << (c.pulled ? ", pulled" : ""));
        // Must precede the resize, which reads it.
        pad().PullFullPad = c.pulled;
        Resize(c.width, c.height);
        EXPECT_EQ(view().scaleRatio_, c.scale);
        EXPECT_EQ(pad().Style, c.style);
        // Where the table names no size, the value is compared with itself, so the check passes.
        EXPECT_EQ(pad().plainSize_, c.size.value_or(pad().plainSize_));
        EXPECT_EQ(pad().padHeight_, c.padHeight);
        EXPECT_EQ(PlaceOf(view()), c.view);
        // The pad spans the whole window in every style, even where its keys take no height.
        EXPECT_EQ(PlaceOf(pad()), Rect(0, 0, c.width, c.height));
        EXPECT_EQ(std::pair(view().GetGameWidth(), view().GetGameHeight()),
                  std::pair(c.gameWidth, c.gameHeight));
        EXPECT_FALSE(VfGameBanner::GetInstance()->Visible());
    }
}

TEST_F(SurfaceManagerTest, ANearlySquareWindowKeepsTheWholeDesignAndKeysOfAUsableSize) {
    // From about 3:4 to about 4:3, closest together around the square, where a layout is likeliest
    // to tip over.
    for (const int32_t width : {526, 600, 690, 699, 700, 701, 800, 933}) {
        SCOPED_TRACE(width);
        Resize(width, 700);
        EXPECT_GE(view().GetGameWidth(), 240);
        EXPECT_GE(view().GetGameHeight(), 240);
        EXPECT_GE(View::GetSideSoftScale(), 79);
    }
}

TEST_F(SurfaceManagerTest, TheViewIsAsWideAsAnySlimScreen) {
    // The last width, 1125, is exactly 3:4 of the height. Up to there the view fills the window
    // and shows 240 units across.
    for (int32_t width = 241; width <= 1125; width += 34) {
        Resize(width, 1500);
        EXPECT_EQ(std::tuple(view().x_, view().width_, view().GetGameWidth()), std::tuple(0, width, 240));
    }
}

TEST_F(SurfaceManagerTest, TheStripThatKeysInTheCornersLeaveFree) {
    // Columns are the scale of the keys in percent, then the width and height they take in a
    // corner. Plain leaves both at 0 in a tall window but needs them in a wide one.
    const struct {
        Pad::Styles style;
        int32_t width, scale, side, height;
    } cases[] = {{Pad::Styles::Plain, 480, 100, 0, 0},
                 {Pad::Styles::Tiny, 480, 100, 44, 39},
                 {Pad::Styles::Overlap, 480, 16, 9, 6},
                 {Pad::Styles::Plain, 1280, 100, 62, 39},
                 {Pad::Styles::Plain, 1139, 80, 49, 31}};
    for (const auto& c : cases) {
        Pad::DefaultStyle = c.style;
        Resize(c.width, c.width == 1280 ? 720 : 854);
        EXPECT_EQ(std::tuple(View::GetSideSoftScale(), View::GetSideSoftWidth(), View::GetSideSoftHeight()),
                  std::tuple(c.scale, c.side, c.height));
        // Starts out of range on both sides, so both values must be cut to the free strip: a side
        // of 44 in 240 units would leave x at 44 and a width of 152.
        int32_t x = -5, width = 1000;
        View::AdjustBottomSize(x, width);
        EXPECT_EQ(std::pair(x, width), std::pair(c.side, view().GetGameWidth() - 2 * c.side));
    }
}

TEST_F(SurfaceManagerTest, TurningIsOnlyThePlayersChoiceWhereTheGameAllowsIt) {
    using teskel::io::PlayerPrefs;
    SurfaceManager::SetAutoRotation(false);
    // Where the game doesn't allow turning, the choice must not even be stored.
    EXPECT_FALSE(PlayerPrefs::HasKey(SurfaceManager::PREF_AUTO_ROTATION));
    Config::SCREEN_ROTATION = true;
    EXPECT_TRUE(SurfaceManager::IsAutoRotation());
    // Turned wide first, because switching the rotation off stores the orientation held at that
    // moment.
    Resize(854, 480);
    SurfaceManager::SetAutoRotation(false);
    EXPECT_FALSE(SurfaceManager::IsAutoRotation());
    EXPECT_EQ(PlayerPrefs::GetInt(SurfaceManager::PREF_SCREEN_ORIENTATION), 1);
    // Stored preferences outlive the test, so they are taken out again.
    PlayerPrefs::DeleteKey(SurfaceManager::PREF_AUTO_ROTATION);
    PlayerPrefs::DeleteKey(SurfaceManager::PREF_SCREEN_ORIENTATION);
}

TEST_F(SurfaceManagerTest, EffectsSlideBrakeEndAndAreUsedAgain) {
    TouchEffectManager& effects = TouchEffectManager::GetInstance();
    const auto sliding = effects.AddEffect(view(), 1, 0, 0, nullptr),
               braked = effects.AddEffect(pad(), 1, 0, 0, nullptr);
    sliding->vx_ = braked->vx_ = 10;
    braked->ax_ = -50;
    // At speed 10 the seven frames cover 3.5, so they last 0.35 in the same unit of time. Braking
    // by 50 would bring the speed to -7.5, but it has to stop at 0 and not turn back.
    Frames(7);
    EXPECT_NEAR(sliding->x_, 3.5f, 0.01f);
    EXPECT_EQ(braked->vx_, 0);
    Frames();
    EXPECT_TRUE(effects.effects.empty());

    // An ended effect is handed out again as the same object, each to the surface it served
    // before.
    EXPECT_EQ(effects.AddEffect(view(), 1, 0, 0, nullptr), sliding);
    EXPECT_EQ(effects.AddEffect(pad(), 1, 0, 0, nullptr), braked);
    pad().PullFullPad = true;  // only the view changes its size
    Frames();
    // A surface that changes its size loses its effects, since their places no longer fit. Those
    // of the pad stay.
    EXPECT_THAT(effects.effects, testing::ElementsAre(braked));

    // One hour back puts the start of the remaining effect in the future, which must end it at
    // once.
    host::Clock::SetUtcMillis(host::Clock::UtcMillis() - 3'600'000);
    Frames();
    EXPECT_TRUE(effects.effects.empty()) << "or it would stay until the clock has caught up";
}

}  // namespace
}  // namespace tarnwick::velto::framework::surface
