/*
 * Checks how worker threads hand work to the UI thread and what becomes of it when something fails
 * or ends. The test itself plays the UI thread, so it calls SetUiThread first and has to serve the
 * queue, by Wait or ExecuteUIMethods, or a worker that waits for its result would hang. Work for
 * the next update has a queue of its own with other rules for errors. The last tests cover the end
 * of the program and time limits.
 */
#include "base/teskel/ui/app/UiThread.h"

#include <gtest/gtest.h>

#include <atomic>
#include <mutex>

#include "base/Exception.h"
#include "base/java/lang/JSystem.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/IApplication.h"
#include "host/Clock.h"
#include "tests/NoDisplay.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using java::lang::JSystem;
using java::lang::JThread;

TEST(UiThreadTest, WorkersGetResultsAndErrorsFromTheUiThread) {
    UiThread::SetUiThread();
    std::atomic<int> served = 0;
    JThread worker([&] {
        // Work that ran on the wrong thread would add 100, and the count could never reach 2.
        served += UiThread::RunOnUiThread([] { return UiThread::CheckUiThread() ? 1 : 100; });
        EXPECT_THROW(UiThread::RunOnUiThread([] { throw IOException(u"no disk"); }), IOException);
        served++;
    });
    worker.Start();
    // Wait serves the queue while it waits, and a limit of 0 means none.
    EXPECT_TRUE(UiThread::Wait([&] { return served == 2; }, 1, 0));
    worker.Join();
}

TEST(UiThreadTest, WorkOfAnEndedThreadIsNotDoneAnyMore) {
    UiThread::SetUiThread();
    std::atomic<bool> asked = false;
    JThread worker([&] {
        int32_t local = 0;  // gone when the thread has ended
        asked = true;
        UiThread::RunOnUiThread([&] { local++; });
    });
    worker.Start();
    while (!asked)
        JThread::Yield();
    // Ends the worker while its request is open. The request refers to a variable on the worker's
    // stack, so it must be dropped and not run later.
    host::Thread::AbortAll();
    worker.Join();
    EXPECT_EQ(UiThread::ExecuteUIMethods(), 0);
    host::Thread::JoinAll();
}

// A thread that waits for the UI thread can't be interrupted there, but at its next sleep.
TEST(UiThreadTest, AnInterruptionOutlastsTheWait) {
    UiThread::SetUiThread();
    std::atomic<bool> waiting = false, interrupted = false;
    JThread worker([&] {
        waiting = true;
        UiThread::RunOnUiThread([&] {
            worker.Interrupt();
            JThread::Sleep(20);  // while the worker goes on waiting
        });
        try {
            JThread::Sleep(10'000);
        } catch (const java::lang::InterruptedException&) {
            interrupted = true;
        }
    });
    worker.Start();
    // The count of executed work turns above 0 once the worker's request has been served.
    while (!waiting || UiThread::ExecuteUIMethods() == 0)
        JThread::Yield();
    worker.Join();
    // A lost interruption would let the worker sleep its ten seconds and leave this false.
    EXPECT_TRUE(interrupted);
}

TEST(UiThreadTest, QueuedWorkRunsInOrderWithWhatItQueuesItself) {
    UiThread::SetUiThread();
    std::string order;
    JThread worker([&] {
        UiThread::RunOnUiThread([&] { order += 'a'; }, false);
        // With nobody waiting, the error is swallowed and the rest of the queue still runs.
        UiThread::RunOnUiThread([] { throw IOException(u"nobody waits for this"); }, false);
        UiThread::RunOnUiThread(
            [&] {
                order += 'b';
                // Queued from another thread while the queue is being worked off: it is done in
                // the same call, but after "c", which doesn't go through the queue.
                JThread other([&] { UiThread::RunOnUiThread([&] { order += 'd'; }, false); });
                other.Start();
                other.Join();
                UiThread::RunOnUiThread([&] { order += 'c'; });  // on the UI thread: at once
            },
            false);
    });
    worker.Start();
    worker.Join();
    EXPECT_EQ(order, "");
    // These are a, b and d. The one that throws isn't counted, and neither is c, which ran inside
    // b.
    EXPECT_EQ(UiThread::ExecuteUIMethods(), 3);  // those without an error
    EXPECT_EQ(order, "abcd");
}

TEST(UiThreadTest, AnErrorInTheUpdateKeepsTheRestForTheNextOne) {
    UiThread::SetUiThread();
    std::string order;
    EXPECT_FALSE(UiThread::RunOnUpdate([&] { order += 'a'; }));
    UiThread::RunOnUpdate([] { throw IOException(u"no disk"); });
    UiThread::RunOnUpdate([&] { order += 'b'; });
    // Unlike the queue above, this one passes the error on to its caller. The failed work is gone,
    // and b waits for the next call.
    EXPECT_THROW(UiThread::ExecuteUpdateMethods(), IOException);
    EXPECT_EQ(order, "a");
    EXPECT_EQ(UiThread::ExecuteUpdateMethods(), 1);
    EXPECT_EQ(order, "ab");
}

TEST(UiThreadTest, WaitsEndAtTheConditionOrInTime) {
    UiThread::SetUiThread();
    const int64_t start = JSystem::CurrentTimeMillis();
    // The flag is set while the condition is asked, so the condition stays false and the time
    // limit ends the wait.
    EXPECT_FALSE(UiThread::Wait([] { return !UiThread::IsWaiting(); }, 1, 100));
    const int64_t waited = JSystem::CurrentTimeMillis() - start;
    EXPECT_GT(waited, 100);
    EXPECT_FALSE(UiThread::IsWaiting());
    EXPECT_THROW(UiThread::Wait([]() -> bool { throw IOException(u"no disk"); }, 1, 0), IOException);
    // An error in the condition must clear the flag as well.
    EXPECT_FALSE(UiThread::IsWaiting());
}

class BusyGame : public IApplication {
protected:
    void OnUpdate() override {}
    void OnDraw() override {}
};

// Whatever the workers do when the program ends, none of them holds it back.
TEST(UiThreadTest, NoWorkerOutlivesTheProgram) {
    IApplication::TerminateCheckEnable = false;
    std::mutex mutex;
    std::atomic<int> ended = 0;
    // Five ways to be busy: a long sleep, an endless wait, short and slow work for the UI thread,
    // and a lock that must be let go or the next worker would hang on it.
    const std::function<void()> kinds[] = {
        [] { JThread::Sleep(3'600'000); },
        [] { UiThread::Wait([] { return false; }, 10, 0); },
        [] { UiThread::RunOnUiThread([] {}); },
        [] { UiThread::RunOnUiThread([] { JThread::Sleep(5); }); },
        [&] {
            const std::lock_guard lock(mutex);
            JThread::Sleep(1);
        },
    };
    BusyGame game;
    NoDisplay display;
    int64_t start = 0;
    {
        host::FrameLoop loop(game.Callbacks(), display);
        loop.Frame();
        for (int i = 0; i < 10; i++) {
            // Each kind is copied, as the thread goes on after this round of the loop.
            JThread([&, kind = kinds[i % 5]] {
                struct Count {
                    std::atomic<int>& ended;
                    // The loop below has no way out but an exception, so a count of 10 shows that
                    // all threads were unwound.
                    ~Count() { ended++; }
                } count{ended};
                for (;;)
                    kind();
            }).Start();
        }
        loop.Frame();
        game.Terminate();
        loop.Frame();
        // Taken before the loop is destroyed, since that is where the workers are ended and waited
        // for.
        start = JSystem::CurrentTimeMillis();
    }
    EXPECT_LT(JSystem::CurrentTimeMillis() - start, 60'000);
    EXPECT_EQ(ended, 10);
    IApplication::TerminateCheckEnable = true;
}

TEST(UiThreadWaitTest, ATimeOutComesInFrameTimeToo) {
    UiThread::SetUiThread();
    host::Clock::StartFrameTime();
    // With no pause between the checks, the wait must still see time pass, or it would not return.
    EXPECT_FALSE(UiThread::Wait([] { return false; }, 0, 5));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
