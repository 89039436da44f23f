#include <SDL.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>

#include "host/Process.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"
#include "host/loop/Application.h"

// The libraries behind a window keep no frame pointers. Only this way the search for leaks knows whose they
// are, and passes over those that tests/Main.cpp names.
extern "C" const char* __asan_default_options() {
    return "fast_unwind_on_malloc=0";
}

namespace tarnwick::host {
namespace {

using namespace std::chrono_literals;

constexpr int32_t kScreenHeight = 768;

// The game's window on a screen that nobody sees, and a hand that moves the mouse and presses keys there.
class PlayedWindowTest : public testing::Test {
protected:
    void SetUp() override {
        std::string number;
        while (number.find('\n') == std::string::npos) {
            const auto part = screen_.Read();
            ASSERT_TRUE(part) << "Xvfb doesn't start";
            number += *part;
            std::this_thread::sleep_for(5ms);
        }
        ::setenv("DISPLAY", (":" + number.substr(0, number.find('\n'))).c_str(), 1);
        ::setenv("SDL_VIDEODRIVER", "x11", 1);
        input_.SetControllers(false);
        window_ = Display::OpenWindow(480, 854, "Tarnwick");
        Do("windowfocus");
        ASSERT_TRUE(Comes([&] { return news_.focus; }));
    }

    // An action by its name in xdotool.
    void Do(const std::string& action) {
        Process hand({"sh", "-c", "xdotool search --name '^Tarnwick$' " + action});
        while (hand.Read())
            std::this_thread::sleep_for(1ms);
    }

    // Whether a frame comes in which it is so. It takes the machine a moment to tell of what was done.
    template <class Condition>
    bool Comes(Condition condition) {
        for (int frame = 0; frame < 2000; frame++) {
            if (writing_) input_.ExpectText({0, 0, 100, 20});
            news_ = window_->Poll();
            input_.NextFrame(0);
            typed_ += input_.Typed();
            if (condition()) return true;
            std::this_thread::sleep_for(5ms);
        }
        return false;
    }

    Process screen_{
        {"Xvfb", "-displayfd", "1", "-screen", "0", "1366x" + std::to_string(kScreenHeight) + "x24"}};
    std::unique_ptr<Display> window_;
    Display::News news_;
    Input& input_ = Input::Current();
    bool writing_ = false;
    std::u16string typed_;
};

TEST_F(PlayedWindowTest, HearsThePlayer) {
    // The window leaves room for its title bar.
    EXPECT_LE(Screen::Height(), kScreenHeight - 30);
    EXPECT_GT(Screen::Height(), kScreenHeight - 60);
    Do("mousemove 683 1");
    EXPECT_TRUE(Comes([&] { return input_.MouseAt().y == Screen::Height() - 1; }));

    Do("windowsize 300 400");
    EXPECT_TRUE(Comes([] { return Screen::Width() == 300 && Screen::Height() == 400; }));

    Do("mousemove --window %1 30 100 mousedown 1");
    ASSERT_TRUE(Comes([&] { return input_.MouseDown(0); }));
    ASSERT_EQ(input_.Touches().size(), 1u);
    EXPECT_EQ(input_.Touches()[0].at.x, 30);
    EXPECT_EQ(input_.Touches()[0].at.y, 300);
    Do("mousemove --window %1 50 90");
    EXPECT_TRUE(Comes([&] { return input_.Touches()[0].at == Point{50, 310}; }));
    Screen::SetSize(600, 800);  // the game draws finer than the window is
    Do("mousemove --window %1 60 80 mouseup 1");
    ASSERT_TRUE(Comes([&] { return input_.MouseUp(0); }));
    EXPECT_EQ(input_.MouseAt(), (Point{120, 640}));
    Do("click 3");
    EXPECT_TRUE(Comes([&] { return input_.MouseDown(1); }));
    Do("click 4");
    EXPECT_TRUE(Comes([&] { return input_.Scroll().y == 1; }));

    const std::pair<const char*, int32_t> keys[] = {
        {"Left", key::Left},
        {"Right", key::Right},
        {"Up", key::Up},
        {"Down", key::Down},
        {"Return", key::Return},
        {"Escape", key::Escape},
        {"space", key::Space},
        {"Home", key::Home},
        {"End", key::End},
        {"Shift_L", key::LeftShift},
        {"Shift_R", key::RightShift},
        {"Control_L", key::LeftControl},
        {"Control_R", key::RightControl},
        {"m", 'm'},
        {"KP_0", key::Keypad0},
        {"KP_9", key::Keypad0 + 9},
        {"KP_Add", key::KeypadPlus},
        {"KP_Subtract", key::KeypadMinus},
        {"KP_Multiply", key::KeypadMultiply},
        {"KP_Divide", key::KeypadDivide},
        {"KP_Enter", key::KeypadEnter},
        {"F1", key::F1},
        {"F12", key::F1 + 11},
    };
    for (const auto& [name, code] : keys) {
        Do(std::string("key ") + name);
        EXPECT_TRUE(Comes([&, code = code] { return input_.KeyDown(code); })) << name;
    }
    EXPECT_EQ(typed_, u"");
    EXPECT_EQ(::SDL_WasInit(SDL_INIT_JOYSTICK), 0u);
    EXPECT_TRUE(::SDL_IsScreenSaverEnabled());

    writing_ = true;
    Do("type aB");  // before the window hears of the text field
    Do("key BackSpace");
    EXPECT_TRUE(Comes([&] { return typed_ == u"aB\b"; }));

    input_.ReportComposition(u"x");
    writing_ = false;
    Comes([] { return true; });
    SDL_Event late{.text = {.type = SDL_TEXTINPUT, .text = "x"}};  // meant for the field that has closed
    ::SDL_PushEvent(&late);
    writing_ = true;
    Comes([] { return true; });
    Do("type c");
    EXPECT_TRUE(Comes([&] { return typed_.ends_with(u'c'); }));
    EXPECT_EQ(typed_, u"aB\bc");

    Do("keydown Left mousedown 1");
    ASSERT_TRUE(Comes([&] { return input_.Key(key::Left) && input_.Mouse(0); }));
    Do("search --maxdepth 0 --name '^$' windowfocus");  // the whole screen
    EXPECT_TRUE(Comes([&] { return !news_.focus; }));
    EXPECT_FALSE(input_.Key(key::Left));
    EXPECT_FALSE(input_.Mouse(0));
    Do("mouseup 1");  // SDL would remember it in the next test
    EXPECT_TRUE(Comes([] { return ::SDL_GetMouseState(nullptr, nullptr) == 0; }));
}

TEST_F(PlayedWindowTest, HearsTwoFingersAndLosesNone) {
    const auto report = [](uint32_t type, SDL_FingerID finger, float x) {
        SDL_Event event{.tfinger = {.type = type, .fingerId = finger, .x = x}};
        ::SDL_PushEvent(&event);
    };
    report(SDL_FINGERDOWN, 7, 0.25f);
    report(SDL_FINGERDOWN, 9, 0.75f);
    report(SDL_FINGERDOWN, 8, 0);
    ASSERT_TRUE(Comes([&] { return input_.Touches().size() == 2; }));
    EXPECT_EQ(input_.Touches()[0].finger, 0);
    EXPECT_EQ(input_.Touches()[1].finger, 1);
    EXPECT_GT(input_.Touches()[1].at.x, input_.Touches()[0].at.x);
    report(SDL_FINGERUP, 7, 0.25f);  // of the others the system may say nothing
    EXPECT_TRUE(Comes([&] { return input_.Touches().empty(); }));
}

}  // namespace
}  // namespace tarnwick::host
