#include "base/teskel/form/UnaskedForms.h"

#include "base/teskel/ui/app/Dialog.h"
#include "base/vfw/panel/MainPanel.h"
#include "framework/ui/VfSoftLabel.h"
#include "host/Clock.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::form {
namespace {

using host::Clock;
using teskel::form::UnaskedForms;
using teskel::ui::Dialog;
using testing::ElementsAre;
using testing::IsEmpty;

class UnaskedFormsTest : public ScreenFixture {
protected:
    UnaskedFormsTest() { UnaskedForms::AlsoForPrograms = true; }
    ~UnaskedFormsTest() override { UnaskedForms::AlsoForPrograms = false; }

    // With a button at (70, 70).
    Ref<PlayedForm> Open(
        bool unasked, std::function<void()> onDraw = [] {}) {
        const auto window = New<PlayedForm>();
        window->onDraw = [=](Graphics& g) {
            onDraw();
            View::AddTouch(&g, View::ID_BUTTON, 50, 50, 40, 40, View::VALUE_SELECT | 1);
        };
        if (unasked) UnaskedForms::Add(*window);
        forms().Push(window);
        Frames(2);
        return window;
    }
};

TEST_F(UnaskedFormsTest, WhatWasMeantForAnotherFormIsForgotten) {
    const auto window = Open(true);
    Play("key Return");
    Finger("down", 70, 70);  // and lifted when the form already hears the player
    Play("hold Down");
    Frames(6);
    Finger("up", 70, 70);
    EXPECT_THAT(window->pressed, IsEmpty());
    EXPECT_EQ(window->writes, 0);
    EXPECT_FALSE(canvas().CheckKeyState(Canvas::KEY_DOWN));
    Play("release Down");

    Tap(70, 70);
    EXPECT_EQ(window->values[View::VALUE_SELECT], 1);
    Play("key Return");
    EXPECT_THAT(window->pressed, ElementsAre(Canvas::KEY_SELECT, Canvas::KEY_SELECT));
}

TEST_F(UnaskedFormsTest, AFormThatThePlayerOpensOverItHearsHimAtOnce) {
    Open(true);
    const auto asked = Open(false);
    Play("key Return");
    EXPECT_THAT(asked->pressed, ElementsAre(Canvas::KEY_SELECT));
}

// The first paint takes a second here, as when a form loads its pictures.
TEST_F(UnaskedFormsTest, HalfASecondIsCountedFromTheFirstPictureOn) {
    int32_t paints = 0;
    const auto window = Open(true, [&] {
        if (paints++ == 0) Clock::AddSleep(Clock::kTicksPerSecond);
    });
    Frames(8);
    Play("key Return");
    EXPECT_THAT(window->pressed, IsEmpty());
    Play("key Return");
    EXPECT_THAT(window->pressed, ElementsAre(Canvas::KEY_SELECT));
}

// Each click is only seen after two frames, so clicks in slow frames wait for a long time.
TEST_F(UnaskedFormsTest, ClicksThatWaitedInASlowFrameAreForgotten) {
    const auto window = Open(true);
    const float at = 70 * view().scaleRatio_ / 100;
    for (int32_t i = 0; i < 10; i++)
        for (const bool down : {true, false})
            host::Input::Current().ReportFinger(0, {at, host::Screen::Height() - at}, down);
    for (const bool down : {true, false, true, false})
        host::Input::Current().ReportKey(host::key::Return, down);
    Clock::AddSleep(Clock::kTicksPerSecond);
    Frames(30);
    EXPECT_THAT(window->pressed, IsEmpty());
    EXPECT_EQ(window->writes, 0);
}

// The player hasn't noticed a window yet when another one covers it in its first frames, so a quick click on
// the upper window doesn't answer the lower one as well.
TEST_F(UnaskedFormsTest, WhatIsCoveredIsNotNoticed) {
    const auto below = Open(true);
    Frames(4);
    const auto above = Open(true);
    Frames(12);
    forms().Pop(above);
    Frames(1);
    Play("key Return");
    EXPECT_THAT(below->pressed, IsEmpty());
    Frames(10);
    Play("key Return");
    EXPECT_THAT(below->pressed, ElementsAre(Canvas::KEY_SELECT));
}

// Until the text entry is closed, no form is updated.
TEST_F(UnaskedFormsTest, ATextThatIsBeingEnteredIsHeard) {
    using vfw::panel::MainPanel;
    Config::GUI_DIALOG = Config::GUI_INPUTPANEL = true;
    String name;
    New<MainPanel>(u"Name", u"Tarn", 14, MainPanel::TextBox::KANA)->Show(canvas(), [&](const String& typed) {
        name = typed;
    });
    Frames(4);
    Dialog::TellError(u"Nothing can be saved.");
    Frames(20);
    Play("key Return");
    Frames(2);
    EXPECT_EQ(name, u"Tarn");
}

TEST_F(UnaskedFormsTest, NoStrayClickClosesAMessageOfTheProgram) {
    Config::GUI_DIALOG = true;
    std::vector<int32_t> answers;
    Dialog::TellError(u"Nothing can be saved.", [&] { answers.push_back(0); });
    Frames(2);
    Tap(70, 70);
    Play("key Return");
    EXPECT_THAT(answers, IsEmpty());
    Frames(6);
    Tap(70, 70);
    EXPECT_THAT(answers, ElementsAre(0));
}

}  // namespace
}  // namespace tarnwick::velto::framework::form
