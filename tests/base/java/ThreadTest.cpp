// Threads by their names, and how they end.
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <atomic>

#include "base/java/lang/JSystem.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/IApplication.h"

namespace tarnwick::java::lang {
namespace {

TEST(JThreadTest, NamesOfOneThreadAreEqual) {
    // Keeps the handle that the thread sees from inside, to compare it with the one its starter
    // holds.
    struct Task : JRunnable {
        void Run() override {
            inside = JThread::CurrentThread();
            current = JThread::IsCurrentThread(inside);
        }
        JThread inside;
        bool current = false;
    };
    const auto task = New<Task>();
    JThread thread{Ref<JRunnable>(task)};
    thread.Start();
    thread.Join();
    EXPECT_EQ(task->inside, thread);
    EXPECT_TRUE(task->current);
    EXPECT_NE(thread, JThread::CurrentThread());
    EXPECT_EQ(JThread::CurrentThread(), JThread::CurrentThread());
    // A thread runs once, even after it has ended.
    EXPECT_THROW(thread.Start(), InvalidOperationException);

    // A handle without a thread: starting or interrupting it does nothing, and it never counts as
    // the current one.
    JThread none;
    none.Start();
    none.Interrupt();
    EXPECT_FALSE(none);
    EXPECT_FALSE(JThread::IsCurrentThread(none));
}

TEST(JThreadTest, InterruptionIsAnErrorThatTheThreadMaySurvive) {
    std::atomic<int> caught = 0;
    JThread thread([&] {
        try {
            JThread::Sleep(60'000);
        } catch (const InterruptedException&) {
            caught++;
        }
        JThread::Sleep(0);
        caught++;
    });
    // Comes before Start, so the interruption has to be remembered until the first Sleep, which
    // throws at once instead of lasting a minute. Throwing uses it up: the Sleep(0) after it
    // returns, and the count reaches 2.
    thread.Interrupt();
    thread.Start();
    thread.Join();
    EXPECT_EQ(caught, 2);
}

TEST(JThreadTest, ALowPriorityLeavesTheMachineToOthers) {
    std::atomic<int> niceness = 0;
    // On Linux niceness belongs to a single thread, and 0 asks for the calling one. The priority
    // was set before Start and must be carried over.
    JThread thread([&] { niceness = getpriority(PRIO_PROCESS, 0); });
    thread.SetPriority(JThread::MIN_PRIORITY);
    thread.Start();
    thread.Join();
    EXPECT_EQ(niceness, host::Thread::kNicest);
    EXPECT_EQ(thread.GetPriority(), JThread::MIN_PRIORITY);
}

TEST(JThreadTest, TheEndOfTheProgramEndsWorkersAtTheirSleep) {
    std::atomic<int> yielded = 0;
    std::atomic<int> survived = 0;
    for (int i = 0; i < 10; i++) {
        // The handle is a temporary, and the thread runs on without it. Once the program is
        // ending, Yield still returns but Sleep does not. What ends the worker there is no
        // std::exception, or the handler would count it as survived.
        JThread([&] {
            while (!host::Thread::IsAborting())
                JThread::Yield();
            JThread::Yield();
            yielded++;
            try {
                JThread::Sleep(10);
                survived++;
            } catch (const std::exception&) {
                survived++;
            }
        }).Start();
    }
    // Must come before JoinAll, since the workers loop until they see the abort. JoinAll in turn
    // must finish before the counters they refer to go out of scope.
    host::Thread::AbortAll();
    JThread::Sleep(1);  // the UI thread goes on
    host::Thread::JoinAll();
    EXPECT_EQ(yielded, 10);
    EXPECT_EQ(survived, 0);
}

TEST(JSystemDeathTest, AnyThreadCanEndTheProgram) {
    // Runs in the child process of a death test. The first thread sleeps for ever, so Exit may not
    // wait for it to finish. When a worker calls Exit, this thread goes on serving UI methods in a
    // loop without an end, which only the exit can stop.
    const auto exitFrom = [](bool worker) {
        velto::teskel::ui::IApplication::SetUiThread();
        JThread([] {
            for (;;)
                JThread::Sleep(60'000);
        }).Start();
        if (!worker) JSystem::Exit(3);
        JThread([] { JSystem::Exit(3); }).Start();
        for (;;)
            velto::teskel::ui::IApplication::ExecuteUIMethods();
    };
    EXPECT_EXIT(exitFrom(false), testing::ExitedWithCode(3), "");
    EXPECT_EXIT(exitFrom(true), testing::ExitedWithCode(3), "");
}

}  // namespace
}  // namespace tarnwick::java::lang
