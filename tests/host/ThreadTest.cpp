/*
 * Checks the program's threads together with its clock: starting, interrupting, aborting and
 * joining workers, and sleeps that follow frames instead of real time. Once StartFrameTime is
 * called, a test moves the time itself with NextFrame, and sleeping workers wake by that. The
 * limits of 50 seconds are there to tell a sleep that was ended early from one that ran its full
 * length.
 */
#include "host/Thread.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <string>
#include <thread>
#include <vector>

#include "host/Clock.h"

namespace tarnwick::host {
namespace {

using Steady = std::chrono::steady_clock;

double SecondsSince(Steady::time_point start) {
    return std::chrono::duration<double>(Steady::now() - start).count();
}

TEST(ThreadTest, StartsOnceAndIsItselfInside) {
    std::shared_ptr<Thread> inside;
    // Written by the worker and read only after Join, so the plain pointer needs no lock.
    const auto thread = Thread::Create([&] { inside = Thread::Current(); });
    EXPECT_EQ(thread->CurrentState(), Thread::State::Created);
    EXPECT_TRUE(thread->Start());
    EXPECT_FALSE(thread->Start());
    thread->Join();
    EXPECT_EQ(inside, thread);
    EXPECT_NE(Thread::Current()->Id(), thread->Id());
    EXPECT_EQ(Thread::Current(), Thread::Current());
}

TEST(ThreadTest, InterruptEndsTheSleepOrTheNextOne) {
    std::atomic<int> interrupted{0};
    std::atomic<bool> firstOver{false};
    const auto thread = Thread::Create([&] {
        // Sleep returns false when it is interrupted. The first Interrupt may come before this
        // sleep has begun or during it, and must end it either way.
        interrupted += !Thread::Sleep(60'000);
        firstOver = true;
        // Stays awake until the second Interrupt has been sent, so that one has to be kept for the
        // next sleep. It is then used up: the sleep of 1 ms runs through, and the count is 2 and
        // not 3.
        while (firstOver)
            std::this_thread::yield();
        interrupted += !Thread::Sleep(60'000);
        interrupted += !Thread::Sleep(1);
    });
    const auto start = Steady::now();
    thread->Start();
    thread->Interrupt();
    while (!firstOver)
        std::this_thread::yield();
    thread->Interrupt();
    firstOver = false;
    thread->Join();
    EXPECT_EQ(interrupted, 2);
    EXPECT_LT(SecondsSince(start), 50);
}

TEST(ThreadTest, AbortEndsAllWorkersWhileTheUiThreadGoesOn) {
    // Its destructor runs only if the abort unwinds the worker's stack. The sleep in there must
    // succeed, so an abort may not strike again during clean-up.
    struct Undo {
        std::atomic<int>& count;
        ~Undo() {
            EXPECT_TRUE(Thread::Sleep(1));  // clean-up may wait for the UI thread
            ++count;
        }
    };
    std::atomic<int> undone{0};
    for (int i = 0; i < 10; ++i) {
        // The returned pointer is dropped at once, so a started worker has to live on without it.
        Thread::Create([&] {
            const Undo undo{undone};
            for (;;)
                (void)Thread::Sleep(60'000);
        })->Start();
    }
    Thread::Create([] { throw std::runtime_error("an error that ends only its thread"); })->Start();
    const auto start = Steady::now();
    Thread::AbortAll();
    EXPECT_TRUE(Thread::Sleep(1));
    int served = 0;
    Thread::JoinAll([&] { ++served; });
    EXPECT_EQ(undone, 10);
    EXPECT_LT(SecondsSince(start), 50);
}

TEST(ThreadTest, FramesMoveTheClockAndWakeSleepers) {
    Clock::StartFrameTime();
    Clock::SetUtcMillis(1'000'000);
    const int64_t frame = Clock::kTicksPerSecond / 10;
    EXPECT_EQ(Clock::UtcMillis(), 1'000'000);
    Clock::NextFrame(frame);
    // The frame has moved the clock by 100 ms and the sleep adds 30, which gives 130. The next
    // frame leads to 200 and not to 230, because the sleep is counted as part of the frame before.
    EXPECT_TRUE(Thread::Sleep(30));  // a sleep is part of its frame
    EXPECT_EQ(Clock::UtcMillis(), 1'000'130);
    Clock::NextFrame(frame);
    EXPECT_EQ(Clock::UtcMillis(), 1'000'200);

    const auto start = Steady::now();
    std::atomic<bool> awake{false};
    Thread::Create([&] { awake = Thread::Sleep(600'000); })->Start();
    // Each frame is a minute long, so the sleep of ten minutes is over after about ten of them,
    // counted from when the worker has begun it.
    while (!awake)
        Clock::NextFrame(60 * Clock::kTicksPerSecond);
    EXPECT_LT(SecondsSince(start), 50);
    Thread::JoinAll();
}

// However long their work takes, each frame finds the workers equally far.
TEST(ThreadTest, InTurnsWorkersGoFromOneSleepToTheNextBetweenTwoFrames) {
    Clock::StartFrameTime();
    Thread::RunInTurns(true);
    std::string seen;
    const auto work = [&](char name, int32_t millis) {
        for (int i = 0; i < 3; i++) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            seen += name;
            EXPECT_TRUE(Thread::Sleep(millis));
        }
    };
    const auto eager = Thread::Create([&] { work('a', 1); });
    const auto lazy = Thread::Create([&] { work('b', 150); });
    eager->Start();
    lazy->Start();
    EXPECT_EQ(seen, "");
    // Frames end 100, 200, 300 and 400 ms after the start. 'a' sleeps 1 ms and so comes in each of
    // the first three, then it is finished. 'b' sleeps from 100 to 250 and comes at 300, then
    // sleeps until 450: the fourth frame is too early for it, and the Sleep(100) below reaches it.
    for (int frame = 0; frame < 4; frame++) {
        Clock::NextFrame(Clock::kTicksPerSecond / 10);
        Thread::GiveTurns();
        seen += '.';
    }
    EXPECT_EQ(seen, "ab.a.ab..");
    EXPECT_TRUE(Thread::Sleep(100));  // has turns to give as well
    EXPECT_EQ(seen, "ab.a.ab..b");
    // No further frame is given here, so Join itself has to bring 'b' through its last sleep.
    lazy->Join();
    EXPECT_EQ(lazy->CurrentState(), Thread::State::Ended);
}

TEST(ClockDeathTest, InFrameTimeTheStopwatchDoesNotTellHowLongTheStartTook) {
    // Runs in a child process, so the clock of the other tests stays as it is. The exit code tells
    // whether the first reading is exactly 60 seconds, however long the start took.
    const auto begin = [] {
        Clock::StartFrameTime();
        ::_exit(Clock::Ticks() == 60 * Clock::kTicksPerSecond ? 0 : 1);
    };
    EXPECT_EXIT(begin(), testing::ExitedWithCode(0), "");
}

}  // namespace
}  // namespace tarnwick::host
