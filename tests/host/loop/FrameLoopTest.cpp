/*
 * Runs FrameLoop against a display that shows nothing and applications that write down each call
 * as a letter, so that a whole frame can be compared as one short string. A test sets the news
 * that the display's Poll will return, runs Frame and looks at the letters. Input, the log sink
 * and the frame rate are shared state that the loop also uses, and the destruction of the loop is
 * part of what is checked.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <ctime>
#include <stdexcept>
#include <string>

#include "host/Clock.h"
#include "host/Log.h"
#include "host/Thread.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"
#include "host/loop/Application.h"
#include "host/loop/LostScreen.h"

namespace tarnwick::host {
namespace {

class FakeDisplay : public Display {
public:
    News Poll() override { return news; }
    void Present() override { ++presented; }

    News news;
    int presented = 0;
};

// Writes down every call, as one letter.
class Recorder : public Application {
public:
    void OnCreate() override { calls += 'C'; }
    void OnStart() override { calls += 'S'; }
    void OnUpdate() override {
        calls += 'u';
        if (fails) throw std::runtime_error("an update that fails");
    }
    void OnLateUpdate() override { calls += 'l'; }
    void OnBeforeRender() override { calls += 'b'; }
    // The event's value picks the letter, so the string has to follow the order of the GuiEvent
    // values.
    void OnGui(GuiEvent event) override { calls += "DMUOr"[static_cast<int>(event)]; }
    void OnFocus(bool on) override { calls += on ? "F" : "f"; }
    void OnPause(bool on) override { calls += on ? "P" : "p"; }
    void OnQuit() override { calls += 'Q'; }
    void OnJoining() override { answered = true; }

    std::string TakeCalls() { return std::exchange(calls, {}); }

    std::string calls;
    bool fails = false;
    // Atomic because a worker thread reads it in a loop while the UI thread sets it.
    std::atomic<bool> answered{false};
};

// The machine calls LostScreen::LastAct in the middle of any of the window's calls.
TEST(FrameLoopTest, AScreenThatGoesEndsTheGameInOrderButForAnUpdate) {
    struct : FakeDisplay {
        void Present() override { LostScreen::LastAct(); }
    } display;
    struct : Recorder {
        void OnUpdate() override {
            Recorder::OnUpdate();
            LostScreen::LastAct();
        }
    } game;
    {
        FrameLoop loop(game, display);
        loop.Frame();
        // The Q comes from the LastAct inside Present, after the repaint. The one inside OnUpdate
        // adds nothing, so the frame goes on with l.
        EXPECT_EQ(game.TakeCalls(), "CSFulbrQ");
    }
    EXPECT_EQ(game.TakeCalls(), "") << "once";
    EXPECT_FALSE(LostScreen::LastAct);
}

TEST(FrameLoopTest, CallsInOrderAndSurvivesErrors) {
    std::string log;
    // The sink writes into a local string, so it has to be taken away again before the test
    // returns.
    SetLogSink([&](std::string_view line) { log += line; });
    FakeDisplay display;
    Recorder game;
    {
        FrameLoop loop(game, display);
        EXPECT_TRUE(loop.Frame());
        EXPECT_EQ(game.TakeCalls(), "CSFulbr");

        // All that fingers did in a frame is one event; the repaint comes last.
        Input& input = Input::Current();
        input.ReportFinger(0, {1, 1}, true);
        input.ReportFinger(1, {5, 5}, true);
        loop.Frame();
        EXPECT_EQ(game.TakeCalls(), "ulbDr");
        input.ReportFinger(0, {2, 1}, true);
        loop.Frame();
        EXPECT_EQ(game.TakeCalls(), "ulbMr");
        loop.Repaint();
        EXPECT_EQ(game.TakeCalls(), "br");
        input.ReportFinger(0, {2, 1}, false);
        input.ReportFinger(1, {2, 1}, false);
        loop.Frame();
        EXPECT_EQ(game.TakeCalls(), "ulbUr");

        display.news = {.focus = false, .visible = false};
        game.fails = true;
        EXPECT_TRUE(loop.Frame());
        // The pause comes before the loss of focus, and the late update runs although the update
        // has thrown. While hidden, the game gets neither b nor r.
        EXPECT_EQ(game.TakeCalls(), "Pful");
        EXPECT_NE(log.find("an update that fails"), std::string::npos);

        // The worker ends only when the UI thread still answers it.
        Thread::Create([&game] {
            while (!game.answered)
                std::this_thread::yield();
        })->Start();
        FrameLoop::Quit();
        EXPECT_FALSE(loop.Frame());
        EXPECT_EQ(game.TakeCalls(), "ul");
        // The five are the first four frames and the Repaint; the two frames after the window was
        // hidden add none.
        EXPECT_EQ(display.presented, 5) << "a minimised window paints nothing";
    }
    // Quit only makes Frame return false. The Q follows when the loop is destroyed.
    EXPECT_EQ(game.calls, "Q");
    SetLogSink({});
}

TEST(FrameLoopTest, TheGameMayAskBeforeItsWindowClosesButNotWhenTheSystemEndsIt) {
    struct : Recorder {
        bool OnClose() override { return agrees; }
        bool agrees = false;
    } game;
    FakeDisplay display;
    FrameLoop loop(game, display);
    display.news = {.close = true};
    EXPECT_TRUE(loop.Frame());
    // The game still refuses at this point, but the end of the system does not ask it.
    display.news = {.end = true};
    EXPECT_FALSE(loop.Frame());
    display.news = {.close = true};
    game.agrees = true;
    EXPECT_FALSE(loop.Frame());
}

TEST(FrameLoopTest, AnotherApplicationTakesOverBetweenTwoFrames) {
    // Static because a local class cannot use the automatic variables of the function around it.
    static std::string calls;  // of both
    struct Letter : Application {
        explicit Letter(char letter) : name(letter) { calls += name; }
        ~Letter() override { calls += '~'; }
        void OnStart() override { calls += 'S'; }
        void OnUpdate() override { calls += 'u'; }
        void OnFocus(bool) override { calls += 'F'; }
        void OnQuit() override { calls += 'Q'; }
        char name;
    };
    FakeDisplay display;
    {
        FrameLoop loop(std::make_shared<Letter>('a'), display);
        loop.Frame();
        FrameLoop::Replace([] { return std::make_shared<Letter>('b'); });
        loop.Frame();
        loop.Frame();
        // The loop holds the only pointer to the first game, so letting go of it destroys it. Q
        // and ~ stand before b: the old game is gone before the factory makes the next one.
        EXPECT_EQ(calls, "aSFuQ~bSFuu");

        FrameLoop::Replace(
            []() -> std::shared_ptr<Application> { throw std::runtime_error("no successor"); });
        // The old game has already had its Q and ~ when the factory fails, so the loop's
        // destruction adds nothing more.
        EXPECT_THROW(loop.Frame(), std::runtime_error);
    }
    EXPECT_EQ(calls, "aSFuQ~bSFuuQ~");
}

TEST(FrameLoopTest, KeepsTheRateAndIdlesInBetween) {
    class Counter : public Application {
        void OnUpdate() override {
            if (++frames == 20) FrameLoop::Quit();
        }
        int frames = 0;
    } game;
    FakeDisplay display;
    Clock::Reset();
    Screen::SetFrameRate(50);
    const std::clock_t processor = std::clock();
    const auto start = std::chrono::steady_clock::now();
    FrameLoop(game, display).Run();
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
    // 20 frames at 50 a second have 19 gaps of 20 ms, 0.38 s; the bound leaves a little room below
    // that.
    EXPECT_GE(passed.count(), 0.37);
    EXPECT_LT(passed.count(), 60);  // a busy machine may take its time
    // std::clock counts processor time, so a loop that waited by spinning would use about 0.4 s
    // and break this limit of 0.1 s.
    EXPECT_LT(std::clock() - processor, CLOCKS_PER_SEC / 10);
    Screen::SetFrameRate(60);
}

}  // namespace
}  // namespace tarnwick::host
