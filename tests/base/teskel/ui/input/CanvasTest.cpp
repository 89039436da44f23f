// How the host's keys, wheel and controller become what forms ask of the canvas.
#include <gtest/gtest.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Keypad.h"
#include "base/teskel/util/text/Language.h"
#include "host/Clock.h"
#include "tests/base/teskel/ui/input/Player.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
namespace key = host::key;

class BackForm : public form::FormBase {
public:
    BackForm() : FormBase(1) {}
    bool ProcessBackKey() override { return ++backs; }
    int32_t backs = 0;
};

class CanvasTest : public testing::Test, protected KeyCodes {
protected:
    CanvasTest() {
        host::Clock::StartFrameTime();
        Config::TESKEL_EDITOR = false;
        canvas.Init();
        forms.Push(form);
        forms.ExecuteInitAndFinish();
    }
    ~CanvasTest() override {
        Config::TESKEL_EDITOR = editor_;
        Config::JOYSTICK_ENABLE = false;
    }

    // One frame in which exactly these keys are held.
    void Frame(const std::vector<int32_t>& held = {}) {
        // Keys held before but missing from the new set are released first; std::exchange stores
        // the new set for the next call in the same step.
        for (const int32_t code : std::exchange(held_, held))
            if (std::count(held.begin(), held.end(), code) == 0) player.input.ReportKey(code, false);
        for (const int32_t code : held)
            player.input.ReportKey(code, true);
        player.Wait();
        canvas.DecideKeyState();
        // A twentieth of a second, the same 50 ms that Player::Wait gives the input; the time
        // spans in these tests count on both.
        host::Clock::NextFrame(host::Clock::kTicksPerSecond / 20);
    }
    // A frame for each letter: "d" holds Down, "l" Left, "b" both, "." nothing. Gives an "x" where `ask`
    // holds.
    std::string Play(const std::string& frames, const std::function<bool()>& ask) {
        std::string answers;
        for (const char c : frames) {
            std::vector<int32_t> held;
            if (c == 'd' || c == 'b') held.push_back(key::Down);
            if (c == 'l' || c == 'b') held.push_back(key::Left);
            Frame(held);
            answers += ask() ? 'x' : '.';
        }
        // Lets go of everything and empties the buffer, so that the next Play starts without keys
        // held over.
        Frame();
        canvas.ClearKeyBuffer();
        return answers;
    }

    Player player;
    Canvas& canvas = Canvas::GetInstance();
    form::FormManagerBase forms;
    const Ref<BackForm> form = New<BackForm>();

private:
    const bool editor_ = Config::TESKEL_EDITOR;
    std::vector<int32_t> held_;
};

TEST_F(CanvasTest, WhatTheKeyboardPresses) {
    const struct {
        std::vector<int32_t> held;
        int32_t state;
    } frames[] = {
        {{'0', key::Keypad0}, KEY_0},
        {{'0'}, KEY_0},  // the other key of its group
        {{'w', key::Right}, KEY_UP | KEY_RIGHT},
        {{key::F11}, KEY_SOFT3},
        {{key::Return}, KEY_SELECT},
        {{'z'}, KEY_SOFT3 | KEY_SELECT},
        {{key::LeftShift}, KEY_SOFT1},
        {{key::LeftShift}, 0},  // soft keys are never held
        {{key::RightShift, key::RightControl}, 0},
        {{key::RightShift, key::LeftControl}, KEY_SOFT2},
        {{key::Backspace}, KEY_B_BACK},
    };
    // The rows build on each other, since a key held in one row and the next is no new press; on
    // failure the row's index is printed.
    for (const auto& frame : frames) {
        Frame(frame.held);
        EXPECT_EQ(canvas.GetKeyState(), frame.state) << &frame - frames;
    }
    canvas.SetDisableKeyBits(KEY_1);
    Frame({'1', '2'});
    EXPECT_EQ(canvas.GetKeyState(), KEY_2);
}

TEST_F(CanvasTest, PulsesRepeatsAndDoubles) {
    const auto repeats = [&] { return canvas.CheckKeyRepeat(Keys::Down); };
    const auto doubles = [&] { return canvas.CheckKeyDouble(KEY_DOWN); };
    EXPECT_EQ(Play("ddd.d", [&] { return canvas.CheckKeyPulse(KEY_DOWN) && !canvas.GetKeyPulse(KEY_DOWN); }),
              "x...x");
    // At 50 ms a frame, the press answers at once, the repeat starts at frame 10 (500 ms) and
    // holds again in the very next frame.
    EXPECT_EQ(Play("dddddddddddd.", repeats), "x.........xx.");
    // Letting go of Left at frame 2 starts the wait again: 2 + 10 = 12.
    EXPECT_EQ(Play("bbdddddddddddd", repeats), "x...........xx");
    // Presses at frames 0, 4 and 9: the gap of four frames makes a double, the next of five does
    // not.
    EXPECT_EQ(Play("d...d....d", doubles), "....x.....");
    EXPECT_EQ(Play("d.l.d", doubles), ".....");
}

TEST_F(CanvasTest, APressWithinOneFrameCountsOnce) {
    // Both reports arrive before the first frame, so the key is up again by then; its press must
    // still be seen once.
    player.input.ReportKey(key::Down, true);
    player.input.ReportKey(key::Down, false);
    const auto pulses = [&] { return canvas.CheckKeyPulse(KEY_DOWN); };
    EXPECT_EQ(Play("...", pulses), "x..");
    canvas.KeyClick(KEY_DOWN);
    EXPECT_EQ(Play("..", pulses), "x.");
    // With false the key counts as held but gives no pulse, and it stays held as no KeyUp follows.
    canvas.KeyDown(KEY_DOWN, false);
    EXPECT_EQ(Play("..", [&] { return canvas.CheckKeyState(KEY_DOWN) && !pulses(); }), "xx");
}

TEST_F(CanvasTest, EscapeAndMPressTheKeyThatSaysSo) {
    // `left`, `right` and `third` are the labels, `pressed` the soft key that `code` must turn
    // into, and `backs` how often the form is asked instead, as with `Yes`, where no label means
    // back.
    const struct {
        String left, right, third;
        int32_t code, pressed, backs;
    } cases[] = {{u"BACK", u"Menu", nullptr, key::Escape, KEY_SOFT1, 0},
                 {u"Cancel", u"戻る", nullptr, key::Escape, KEY_SOFT2, 0},  // registered first
                 {u"", u"", u"Back", key::Escape, KEY_SOFT3, 0},
                 {u"", u"", u"Back", key::Escape, KEY_SOFT3, 0},  // and it was let go again
                 {u"Yes", nullptr, nullptr, key::Escape, 0, 1},
                 {u"Back", u"ﾒﾆｭｰ", nullptr, 'm', KEY_SOFT2, 0}};
    for (const auto& c : cases) {
        canvas.SetSoftLabel(c.left, c.right, c.third, nullptr);
        canvas.UpdateSoftLabel();
        Frame({c.code});
        EXPECT_EQ(canvas.GetKeyState(), c.pressed) << &c - cases;
        EXPECT_EQ(canvas.CheckKeyPulse(KEY_BACK), c.code == key::Escape);
        EXPECT_EQ(std::exchange(form->backs, 0), c.backs);
        Frame();
        EXPECT_EQ(canvas.GetKeyState(), 0);
    }
}

TEST_F(CanvasTest, Guards) {
    const auto held = [&] { return canvas.CheckKeyState(KEY_DOWN); };
    canvas.SetInputGuard(150);
    // Frame moves the clock before `held` is asked, so the answers come at 50, 100, 150 and 200
    // ms, and the guard of 150 ms ends with the third.
    EXPECT_EQ(Play("dddd", held), "..xx");
    canvas.SetInputGuard(20'000);  // the clock must have jumped
    EXPECT_EQ(Play("d", held), "x");
    canvas.SetInputGuardKey();
    EXPECT_EQ(Play("dd.d", held), "...x");
    canvas.SetInputGuard(*form, true);
    Frame({key::Escape});
    EXPECT_EQ(form->backs, 0);
    forms.Pop();
    EXPECT_FALSE(canvas.CheckInputGuard());
}

TEST_F(CanvasTest, TheWheelStepsThroughAListOrElseThroughPages) {
    const auto scroll = [&](float notches) {
        player.input.ReportScroll({0, notches});
        Frame();
        return canvas.GetKeyState();
    };
    for (int32_t notch = 0; notch < 3; notch++) {
        // Asking for the repeat of up or down marks the form as a list, which turns the next wheel
        // step into KEY_UP or KEY_DOWN instead of a page key.
        canvas.CheckKeyRepeat(KEY_UP);
        EXPECT_EQ(scroll(-1), KEY_DOWN);
        EXPECT_TRUE(canvas.CheckKeyRepeat(KEY_DOWN));  // each notch, without the wait of a held key
    }
    // Still up, because the loop's last question came after its last frame.
    EXPECT_EQ(scroll(1), KEY_UP);
    EXPECT_EQ(scroll(-1), KEY_RIGHT);  // no form has asked for up or down
    canvas.CheckKeyRepeat(KEY_UP);
    EXPECT_EQ(scroll(1), KEY_LEFT);  // the wheel keeps to these until a key is pressed
    Frame({'1'});
    canvas.CheckKeyRepeat(KEY_UP);
    EXPECT_EQ(scroll(1), KEY_UP);
}

TEST_F(CanvasTest, ASpunWheelLosesNoNotchAndSoonComesToRest) {
    // The rows that a list moves down after these notches, one entry a frame.
    const auto rows = [&](std::vector<float> spin) {
        int32_t moved = 0;
        // The empty frames after the spin, up to 20 in all, give the wheel time to hand out the
        // notches it holds back.
        spin.resize(20);
        for (const float notches : spin) {
            canvas.CheckKeyRepeat(KEY_UP);
            player.input.ReportScroll({0, notches});
            Frame();
            moved += canvas.CheckKeyRepeat(KEY_DOWN) - canvas.CheckKeyRepeat(KEY_UP);
        }
        return moved;
    };
    EXPECT_EQ(rows({-3, -2, -1}), 6);
    // 15 * 0.1 is 1.5 notches: one whole row, and the half is not rounded up.
    EXPECT_EQ(rows(std::vector<float>(15, -0.1f)), 1) << "fingers on a touch pad";
    // Added up, the two give only -0.7, so the 0.3 upwards must not be set against the notch that
    // follows.
    EXPECT_EQ(rows({0.3f, -1}), 1) << "a wheel's notch counts at once";
    // One row down in the first frame, then the turn drops the four still waiting and moves one
    // up: 1 - 1 = 0.
    EXPECT_EQ(rows({-5, 1}), 0);
    // The store of waiting notches is capped, so a wild spin ends after eight rows.
    EXPECT_EQ(rows({-1000}), 8);

    player.input.ReportScroll({0, -5});
    Frame();
    canvas.ClearKeyBuffer();  // as when a window opens
    EXPECT_EQ(rows({}), 0);
}

TEST_F(CanvasTest, AKeyThatOpensAMenuIsNotLeftHeld) {
    Frame({key::Return});
    const auto menu = form->AddComponent(New<component::UIComponent>(u"menu"));
    menu->Enable = true;
    menu->KeyInputMode = component::UIComponent::KeyInputModes::Modal;
    Frame({key::Down});
    menu->Update();
    EXPECT_EQ(menu->Keypad()->GetKeyState(), KEY_DOWN);
    EXPECT_EQ(canvas.GetKeyState(), 0);
    menu->Dispose();
    Frame({key::Return});
    // A pulse needs a new press, so the canvas must have noticed Return's release while the menu
    // was open.
    EXPECT_TRUE(canvas.CheckKeyPulse(KEY_SELECT));
}

TEST_F(CanvasTest, AKeyOfThePadThatHidesAMenuIsNotLeftHeld) {
    const auto menu = form->AddComponent(New<component::UIComponent>(u"menu"));
    menu->Enable = true;
    menu->KeyInputMode = component::UIComponent::KeyInputModes::Modal;
    for (int32_t opened = 0; opened < 2; opened++) {
        menu->SetVisible(true);
        canvas.KeyDown(KEY_SELECT);
        menu->Update();
        EXPECT_TRUE(menu->Keypad()->CheckKeyPulse(KEY_SELECT)) << opened;
        menu->SetVisible(false);
        // The release comes while the menu is hidden; were it missed, the key would count as held
        // and the second round would see no pulse.
        canvas.KeyUp(KEY_SELECT);
        menu->Update();
    }
}

TEST_F(CanvasTest, WindowsOfTheFormEditorKnowNoDigits) {
    struct Edited : BackForm {
        const TypeInfo* GetType() const override {
            static const TypeInfo type = TypeInfo::Class<Edited>(u"test.SubFormEx");
            return &type;
        }
    };
    forms.Push(New<Edited>());
    Config::USE_FORMEDITOR = true;
    Frame({'1', '#', key::Down});
    // Reset at once, since the fixture does not restore this flag.
    Config::USE_FORMEDITOR = false;
    EXPECT_EQ(canvas.GetKeyState(), KEY_DOWN);
}

class Application : public IApplication {
public:
    void OnUpdate() override {}
    void OnDraw() override {}
};

TEST_F(CanvasTest, AController) {
    constexpr int32_t kA = key::Joystick0, kB = key::Joystick0 + 1;
    Application application;
    for (int32_t frame = 0; frame < 2; frame++)
        application.Callbacks().OnUpdate();
    Config::JOYSTICK_ENABLE = true;

    std::string downs;
    for (int32_t frame = 0; frame < 12; frame++) {
        Frame({kA});
        downs += canvas.CheckKeyRepeat(KEY_A) ? 'x' : '.';
        EXPECT_FALSE(canvas.CheckKeyPulse(KEY_SELECT));
    }
    EXPECT_EQ(downs, "x.........xx");
    Frame();
    // KEY_SELECT comes with the button's release and not while it is held, unlike KEY_A, which
    // repeated above.
    EXPECT_TRUE(canvas.CheckKeyPulse(KEY_A));
    EXPECT_TRUE(canvas.CheckKeyPulse(KEY_SELECT));

    canvas.SetJoystickKeyReverse(true);
    Frame({kB});
    Frame();
    EXPECT_EQ(canvas.GetKeyState(), KEY_SELECT);

    player.input.ReportAxis("dpad1_horizontal", -1);
    player.input.ReportAxis("leftstick1horizontal", 0.6f);
    Frame();
    EXPECT_EQ(canvas.GetKeyState(), KEY_UP | KEY_RIGHT);
    EXPECT_EQ(canvas.GetCurrentInputDevice(), Canvas::InputDevices::Joystick);

    canvas.ChangeControllerType();
    Frame();
    EXPECT_EQ(canvas.GetKeyState(), KEY_UP) << "the stick moves the cursor now";
    canvas.SetScreenCursor(2, 5000);
    // The cursor is kept 8 pixels inside the edges: 2 becomes 8 and 5000 becomes the height less
    // 8.
    EXPECT_EQ(canvas.GetScreenCursor(), type::PointF(8, static_cast<float>(canvas.GetHeight() - 8)));
}

TEST_F(CanvasTest, AddressesGetTheLanguage) {
    const std::string language = "_lh=" + util::Language::GetLanguageCode().ToUtf8();
    // The parameter opens the query with `?` or joins it with `&`, and goes before the last `#`. A
    // store address becomes STORE_DETAILS with id and referrer instead; the referrer's inner `=`
    // and `&` are escaped so that it stays one parameter.
    const std::pair<String, std::string> cases[] = {
        {u"https://a.invalid/p", "https://a.invalid/p?" + language},
        {u"https://a.invalid/p?q=1#x#y", "https://a.invalid/p?q=1#x&" + language + "#y"},
        {u"market://details?id=org.kite_2",
         Config::STORE_DETAILS.ToUtf8() +
             "org.kite_2&referrer=utm_source%3Dappli%26utm_medium%3Dhouse_ad"
             "%26utm_campaign%3Dgm" +
             std::to_string(Config::PID)}};
    Browser browser;
    for (const auto& [url, opened] : cases) {
        EXPECT_TRUE(Canvas::OpenBrowser(url));
        EXPECT_EQ(browser.opened, opened);
    }
    EXPECT_FALSE(Canvas::OpenBrowser(nullptr));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
