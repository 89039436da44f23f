/*
 * Checks the on-screen pad from the outside: a test sets captions or a pad style, lets frames run,
 * looks up a key's rectangle and taps or drags there. Key codes that reach the form collect in
 * screen->pressed, in order, and are compared with the expected list. Because the rectangles
 * follow what the pad last laid out, a change of caption, style or screen size is followed by
 * frames before the next lookup.
 */
#include "host/Errors.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::surface {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using ui::VfSoftLabel;

class VfGamePadTest : public ScreenFixture {
protected:
    void Show(const ui::SoftButton& left, const ui::SoftButton& right, const ui::SoftButton& third) {
        // The order is left, right, third. Keys recorded earlier are dropped, so a comparison
        // covers what happens after this call.
        screen->captions = {left.Id, right.Id, third.Id};
        screen->pressed.clear();
        Frames(2);
    }
    // A key that the pad does not have gives the null rectangle, so IsEmpty() on the result
    // doubles as a test for absence.
    static Rect Key(int32_t id) {
        const auto area = pad().GetComponentId(id);
        return area ? AreaOf(pad(), id, area->value) : Rect::Null;
    }
};

TEST_F(VfGamePadTest, InEveryStyleATapOnASoftKeyPressesItOnce) {
    const struct {
        Pad::Styles style;
        const char* size;
        // Overlap reports its third key as KEY_SOFT4, where Plain and Full report KEY_SOFT3.
        int32_t third;  // 0: the style has no key for it
    } cases[] = {{Pad::Styles::Plain, "size 480 854", Canvas::KEY_SOFT3},
                 {Pad::Styles::Plain, "size 690 700", Canvas::KEY_SOFT3},
                 {Pad::Styles::Overlap, "size 700 700", Canvas::KEY_SOFT4},
                 {Pad::Styles::Full, "size 480 854", Canvas::KEY_SOFT3},
                 {Pad::Styles::Tiny, "size 480 854", 0},
                 {Pad::Styles::Overlap, "size 1280 720", Canvas::KEY_SOFT4}};
    for (const auto& c : cases) {
        SCOPED_TRACE(static_cast<int32_t>(c.style));
        Pad::DefaultStyle = c.style;
        Play(c.size);
        Show(VfSoftLabel::KETTEI, VfSoftLabel::MODORU, VfSoftLabel::HELP);
        std::vector<int32_t> expected{Canvas::KEY_SOFT1, Canvas::KEY_SOFT2};
        Tap(pad().LeftSoftRect);
        Tap(pad().RightSoftRect);
        if (c.third != 0) {
            Tap(pad().MiddleSoftRect);
            expected.push_back(c.third);
        }
        // Comparing the whole list also catches a key that arrives twice or in the wrong order.
        EXPECT_EQ(screen->pressed, expected);
    }
}

TEST_F(VfGamePadTest, KeysWithoutACaptionAreAbsentOrDisabled) {
    // EMPTY leaves no rectangle at all, whereas NONE keeps the right one but gives it no touch
    // component.
    Show(VfSoftLabel::EMPTY, VfSoftLabel::NONE, VfSoftLabel::HELP);
    EXPECT_TRUE(pad().LeftSoftRect.IsEmpty());
    EXPECT_FALSE(pad().RightSoftRect.IsEmpty());
    EXPECT_TRUE(Key(Pad::ID_SOFT2).IsEmpty());
    EXPECT_TRUE(Key(Pad::ID_PAD).IsEmpty()) << "the middle key has the handle's place";

    pad().ShowCommand(u",ヘルプ", false);
    Frames();
    EXPECT_EQ(pad().GetComponentLength(), 0);
    pad().ShowCommand(u"ヘルプ", true);
    Pad::DefaultStyle = Pad::Styles::Hide;
    Frames();
    EXPECT_EQ(pad().GetComponentLength(), 0);
    EXPECT_TRUE(pad().RightSoftRect.IsEmpty());
}

TEST_F(VfGamePadTest, ThePulledOutPadIsRememberedAndAFingerSlidesAroundItsCross) {
    Tap(Key(Pad::ID_PAD));
    EXPECT_EQ(pad().Style, Pad::Styles::Full);
    EXPECT_TRUE(screen->IsKeyMode());
    // Clearing the flag first proves that LoadSetting brings back a stored value and not the one
    // still in memory.
    pad().PullFullPad = false;
    pad().LoadSetting();
    EXPECT_TRUE(pad().PullFullPad);

    const auto up = Key(Pad::ID_UP).Center(), right = Key(Pad::ID_RIGHT).Center();
    Finger("down", up.X, up.Y);
    // While a finger holds the cross, the select key is gone; it can be tapped again once the
    // finger is lifted.
    EXPECT_TRUE(Key(Pad::ID_SELECT).IsEmpty());
    Finger("move", right.X, right.Y);
    Frames();
    EXPECT_EQ(canvas().GetKeyState(), Canvas::KEY_RIGHT);
    Finger("up", right.X, right.Y);
    Frames();
    EXPECT_EQ(canvas().GetKeyState(), 0);
    Tap(Key(Pad::ID_SELECT));
    EXPECT_THAT(screen->pressed, ElementsAre(Canvas::KEY_UP, Canvas::KEY_RIGHT, Canvas::KEY_SELECT));
}

TEST_F(VfGamePadTest, TheSitesMascotMovesOnADeviceThatLivesBefore1970) {
    // This is about eleven and a half days before 1970, so the clock stays negative for the whole
    // test.
    host::Clock::SetUtcMillis(-1'000'000'007);
    const int64_t errors = host::Errors::Count();
    Show(VfSoftLabel::SITE, VfSoftLabel::NONE, VfSoftLabel::EMPTY);
    Frames(40);
    EXPECT_EQ(host::Errors::Count(), errors);
}

TEST_F(VfGamePadTest, TheSitesKeyHeldOnTheTitleCallsForSupportOnce) {
    Show(VfSoftLabel::SITE, VfSoftLabel::NONE, VfSoftLabel::EMPTY);
    const auto key = Key(Pad::ID_WEB).Center();
    for (const auto style : {form::FormStyles::Action, form::FormStyles::Title}) {
        screen->FormStyle = style;
        Finger("down", key.X, key.Y);
        Frames(100);
        // In the Title round this also shows that the full 105 frames of the Action round made no
        // call.
        EXPECT_EQ(supportCalls(), 0);
        Frames(5);
        Finger("up", key.X, key.Y);
    }
    EXPECT_EQ(supportCalls(), 1);
}

TEST_F(VfGamePadTest, ADevelopersKeysTurnPagesAndSwitchAids) {
    EXPECT_TRUE(Key(Pad::ID_OPTION).IsEmpty());
    Config::DEBUG = true;
    Frames();
    EXPECT_TRUE(Key(Pad::ID_PAD).IsEmpty());
    // Each tap on the option key turns a page: the first leads to the pause key, the second to the
    // layout key, the third to the hide key.
    Tap(Key(Pad::ID_OPTION));
    Tap(Key(Pad::ID_PAUSE));
    EXPECT_TRUE(forms().IsPause());
    Tap(Key(Pad::ID_PAUSE));
    Tap(Key(Pad::ID_OPTION));
    Tap(Key(Pad::ID_LAYOUT));
    EXPECT_EQ(view().GetGameHeight(), 240);
    Tap(Key(Pad::ID_OPTION));

    Tap(Key(Pad::ID_HIDE));
    EXPECT_TRUE(Key(Pad::ID_OPTION).IsEmpty());
    // The hidden option key can no longer be found by its id, so the tap goes to a fixed position.
    Tap(30, 420);
    EXPECT_TRUE(pad().ShowDebug() && Config::SHOW_FPS);

    Play("size 1280 720");
    EXPECT_FALSE(Key(Pad::ID_OPTION).IsEmpty()) << "the panel comes with the wide screen";
    EXPECT_THAT(screen->pressed, IsEmpty());
}

TEST_F(VfGamePadTest, F1SlidesADevelopersPanelInAndOut) {
    Config::DEBUG = true;
    Pad::DefaultStyle = Pad::Styles::Tiny;
    // The surfaces are built anew so that they start with the debug flag and the Tiny style set
    // above.
    SurfaceManager::Dispose();
    SurfaceManager::Setup();
    const std::string f1 = "key " + std::to_string(host::key::F1);
    Play(f1);
    // Right after the key the panel is still above the upper edge; four frames later it has slid
    // into view.
    EXPECT_LT(Key(Pad::ID_INFO).Y, 0);
    Frames(4);
    EXPECT_GT(Key(Pad::ID_INFO).Y, 0);
    Play(f1);
    Frames(4);
    EXPECT_TRUE(Key(Pad::ID_INFO).IsEmpty());
}

TEST_F(VfGamePadTest, Cells) {
    const auto cell = [](int32_t index) {
        const Pad::Cell c = Pad::GetDivisionArea(5, 235, 0, index, 4);
        return std::array{c.Left, c.Right, c.Center};
    };
    // Four columns share 5 to 235, 57.5 each: column 1 runs from 62.5, cut to 62, up to 120, and
    // its centre is 91.
    EXPECT_THAT(cell(1), ElementsAre(62, 120, 91));
    // An index past the end gets the last column, 177 to 235.
    EXPECT_THAT(cell(9), ElementsAre(177, 235, 206));
}

}  // namespace
}  // namespace tarnwick::velto::framework::surface
