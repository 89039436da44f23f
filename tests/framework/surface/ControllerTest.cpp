// A controller on a running screen: the hints that show its buttons, and what holding its triggers does.
#include "base/teskel/ui/input/Joystick.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework {
namespace {

using teskel::io::PlayerPrefs;
using teskel::ui::Joystick;

class ControllerTest : public ScreenFixture {
protected:
    // The hints are kept in static state, which would otherwise carry over into the next test.
    ~ControllerTest() override { Joystick::ResetOnceButtons(); }

    // Long enough for a developer's hold, then let go.
    void PullTrigger(const std::string& axis) {
        Config::JOYSTICK_ENABLE = Config::DEBUG = true;
        canvas().SetJoystickKeyCode(0, 0);
        Play("stick " + axis + " 1");
        // As many frames as the target rate amount to one second of holding.
        Frames(forms().GetTargetFps());
        // The flag must be read before the trigger is let go, since the release clears it.
        skipped = canvas().joystickSkip_;
        Play("stick " + axis + " 0");
        Frames(3);
    }

    bool skipped = false;
};

TEST_F(ControllerTest, AHintIsShownUntilItsWindowCloses) {
    Joystick::ResetOnceButtons();
    // Only the middle line is well formed. The others must disappear when the list is next
    // written, while the old entry stays.
    PlayerPrefs::SetString(Joystick::ONCEBUTTON_PREF_KEY, u"damaged\n\n1,Old_go,0\nx,y,z");
    const auto window = New<PlayedForm>(form::FormStyles::Dialog);
    window->onDraw = [](Graphics& g) { Joystick::ShowOnceButton(g, Joystick::Buttons::Y, 9, 9, u"go"); };
    const auto stored = [] { return PlayerPrefs::GetString(Joystick::ONCEBUTTON_PREF_KEY); };
    const String before = u"1,Old_go,0\n3," + window->GetTypeName() + u"_go,";

    forms().Push(window);
    Frames(3);
    // Until a controller is used, no hint is recorded and the stored text isn't even tidied.
    EXPECT_TRUE(stored().StartsWith(u"damaged")) << "nobody has touched a controller";
    Play("stick leftstick1vertical 1");
    Frames(3);
    // The last field is 1 while the window with the hint is open and turns to 0 once it has
    // closed.
    EXPECT_EQ(stored(), before + u"1");
    window->Pop();
    Frames(2);
    EXPECT_EQ(stored(), before + u"0");
}

TEST_F(ControllerTest, AHeldLeftTriggerIsTheLeftSoftKey) {
    PullTrigger("axis13");
    EXPECT_THAT(screen->pressed, testing::ElementsAre(Canvas::KEY_SOFT1));
}

TEST_F(ControllerTest, AHeldRightTriggerSkipsAndPressesNothing) {
    PullTrigger("axis12");
    EXPECT_TRUE(skipped);
    EXPECT_FALSE(canvas().joystickSkip_);
    EXPECT_THAT(screen->pressed, testing::IsEmpty());

    // Let go at once, the same trigger counts as a key and skips nothing.
    Play("stick axis12 1");
    Play("stick axis12 0");
    EXPECT_THAT(screen->pressed, testing::ElementsAre(Canvas::KEY_SOFT4));
}

}  // namespace
}  // namespace tarnwick::velto::framework
