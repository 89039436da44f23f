// Poses, balloons, bars and the game's small helpers.
#include <functional>

#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/Balloon.h"
#include "game/R.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/GUtil.h"
#include "game/ui/Util.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::ui {
namespace {

using R::Body;
using velto::teskel::type::Dir;
using velto::teskel::ui::Balloon;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Image;

// One line of pixels through what was drawn on white: "#" is black, "." white, "o" anything else.
std::string Scan(int32_t length, bool upright, int32_t across, const std::function<void(Graphics&)>& draw) {
    // The image is square, so one length serves for scans in both directions.
    const Ref<Image> image = Image::CreateImage(length, length);
    velto::teskel::graphics::Offscreen::Render(image, [&](Graphics& g, auto&) {
        g.FillRect(0, 0, length, length, Graphics::WHITE);
        draw(g);
        return true;
    });
    std::string line;
    for (int32_t i = 0; i < length; i++) {
        // The fixed coordinate is x for an upright scan and y for a level one.
        const int32_t color = upright ? image->GetARGBPixel(across, i) : image->GetARGBPixel(i, across);
        line += color == Graphics::BLACK ? '#' : color == Graphics::WHITE ? '.' : 'o';
    }
    return line;
}

using DrawingKitTest = GameFixture;

TEST_F(DrawingKitTest, PosesTurnAndMove) {
    EXPECT_EQ(BodySet::GetSeb(Body::STAND_D, Dir::LEFT), Body::STAND_L);
    // Neither SLEEP_R nor BUSTUP turns for the directions asked here; each comes back as it went
    // in.
    EXPECT_EQ(BodySet::GetSeb(Body::SLEEP_R, Dir::UP), Body::SLEEP_R);
    EXPECT_EQ(BodySet::GetSeb(Body::BUSTUP, Dir::RIGHT), Body::BUSTUP);
    EXPECT_TRUE(BodySet::CheckGroup(Body::STAND_U, Body::STAND_L));
    // Standing and walking are separate groups even when they face the same way.
    EXPECT_FALSE(BodySet::CheckGroup(Body::STAND_U, Body::WALK_U));
    EXPECT_FALSE(BodySet::CheckGroup(Body::BUSTUP, Body::HEAD));
    EXPECT_EQ(BodySet::GetDir(Body::STAND_D, 10003), Dir::RIGHT);

    ASSERT_EQ(Body::WalkR()->Length(), 4);
    // By default frame 20 goes on cycling through the four images and lands on 1. With false it
    // stops at the last image, index 3.
    EXPECT_EQ(BodySet::GetFrame(Body::WALK_R, 20), 1);
    EXPECT_EQ(BodySet::GetFrame(Body::WALK_R, 20, false), 3);
    EXPECT_EQ(BodySet::GetFrame(Body::GOLF, 20), 20);
}

TEST_F(DrawingKitTest, OnlyABalloonInTheWorldShowsItsAmount) {
    EXPECT_EQ(Fukidashi::GetSize(), Fukidashi::SPOT_NOROUTE + 1);
    // The using declaration makes OnMakeBalloon a public member here, so the test can call it
    // directly.
    struct Catalogue : Fukidashi {
        using Fukidashi::OnMakeBalloon;
    };
    Balloon balloon(u"", Balloon::Red);
    Catalogue().OnMakeBalloon(balloon, Fukidashi::CHARGE_DOWN, -1200);
    EXPECT_EQ(balloon.Text(), u"1,200G");
    // Scan only supplies a Graphics here and its line of pixels is dropped. The same kind and
    // amount as above must give an empty text when drawn through Show.
    Scan(8, false, 0, [](Graphics& g) {
        EXPECT_EQ(Fukidashi::Show(g, 0, 0, 0, Fukidashi::CHARGE_DOWN, 0, -1200)->Text(), u"");
    });
}

TEST_F(DrawingKitTest, BarsEndWhereTheyShould) {
    const auto bar = [](int32_t value, int32_t value2, int32_t max) {
        // Row 2 runs through the middle of the five-pixel bar. Its frame takes columns 0 and 11,
        // which leaves ten pixels inside, one per unit when max is 10. Red and blue both scan as
        // "o".
        return Scan(12, false, 2, [=](Graphics& g) {
            AppDraw::DrawPlainBar(g, 0, 0, 12, 5, value, value2, max, Graphics::BLACK, Graphics::WHITE,
                                  Graphics::RED, Graphics::BLUE);
        });
    };
    // A max of 0 must give an empty bar, not a division by zero.
    EXPECT_EQ(bar(5, 0, 0), "#..........#");
    // Three units fill columns 1 to 3 and a black line closes them at column 4. With a second
    // value of 4 the fill is seven wide and the line moves to column 8. At 99 the fill is cut to
    // ten and no room is left for the line.
    EXPECT_EQ(bar(3, 0, 10), "#ooo#......#");
    EXPECT_EQ(bar(3, 4, 10), "#ooooooo#..#");
    EXPECT_EQ(bar(99, 0, 10), "#oooooooooo#");

    // A thumb that would pass the end is cut there.
    EXPECT_EQ(Scan(14, true, 2, [](Graphics& g) { AppDraw::DrawVerticalScroll(g, 0, 0, 3, 12, 4, 5, 4); }),
              "o.......oooo..");
}

TEST_F(DrawingKitTest, ASumIsAsWideAsItsDigitsAndItsUnit) {
    Scan(8, false, 0, [](Graphics& g) {
        const auto left = [&](int64_t sum) {
            return AppDraw::DrawMoney(g, 0, 0, sum, Graphics::ANCHOR_RIGHT, R::Com::NUM_MONEY, true);
        };
        // The anchor is at x = 0, so the left edge is minus the width: four digits of 8 and a unit
        // of 9 make 41. A sum of 0 takes only the width of the unit.
        EXPECT_EQ(left(1234), -41);
        EXPECT_EQ(left(0), -9);
        // The magnitude of INT64_MIN does not fit into int64_t, yet all 19 of its digits must be
        // counted. No width is added for a sign.
        EXPECT_EQ(left(INT64_MIN), -19 * 8 - 9);
    });
}

TEST_F(DrawingKitTest, ALossHasOneSignAndItIsAMinus) {
    const auto scan = [](int32_t change, bool upright, int32_t across) {
        return Scan(32, upright, across, [&](Graphics& g) { GUtil::DrawAddNumImage(g, change, 0, 0, 0); });
    };
    // Counts the coloured pixels in column 3, which runs through the sign: a minus is lower there
    // than a plus.
    const auto height = [&](int32_t change) { return 32 - std::ranges::count(scan(change, true, 3), '.'); };
    EXPECT_LT(height(-8), height(8));
    // Both numbers must end at the same column. A second sign before the 8 would push the loss
    // further right.
    EXPECT_EQ(scan(-8, false, 4).find_last_not_of('.'), scan(8, false, 4).find_last_not_of('.'));
}

TEST(UtilTest, AnEasingComesBack) {
    // The value climbs to its top at half the duration and is back at the start when the duration
    // is over.
    EXPECT_EQ(Util::Easing2(0, 10, 10, 5, 0), 10);
    EXPECT_EQ(Util::Easing2(0, 10, 10, 10, 0), 0);
    // In whole numbers half of 9 is 4, so step 4 is already the top. In floats half is 4.5, and 4
    // / 4.5 of 9 gives 8.
    EXPECT_EQ(Util::Easing2(0, 10, 9, 4, 0), 10);
    EXPECT_FLOAT_EQ(Util::Easing2(0.f, 9.f, 9.f, 4.f, 0.f), 8);
}

TEST(UtilTest, ListsAsBytes) {
    const Bytes stored = Util::BooleanToByteArray(Array<bool>::Of({true, false}));
    // Six bytes leave room for a four-byte count and one byte for each of the two flags.
    EXPECT_EQ(stored.Length(), 6);
    EXPECT_TRUE(Util::ByteArrayToBoolean(stored, 3)[0]);
    // The second argument limits the result: two flags are stored, but only one is asked for.
    EXPECT_EQ(Util::ByteArrayToBoolean(stored, 1).Length(), 1);
    EXPECT_EQ(Util::ByteArrayToInt(Util::IntToByteArray(Array<int32_t>::Of({1, -1})))[1], -1);
    // Two ints alone would need eight bytes, so these six must be refused instead of giving a
    // shortened list.
    EXPECT_THROW(Util::ByteArrayToInt(stored), IOException);
}

}  // namespace
}  // namespace tarnwick::ui
