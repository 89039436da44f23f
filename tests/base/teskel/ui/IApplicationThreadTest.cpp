/*
 * Lets a worker hand functions to the UI thread and checks what comes back: a result, an
 * exception, or nothing if the worker is aborted first. The test thread declares itself the UI
 * thread and must call ExecuteUIMethods for queued work to run.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "base/java/lang/JThread.h"
#include "base/teskel/ui/IApplication.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using java::lang::JThread;

TEST(IApplicationThreadTest, WorkersGetResultsAndErrorsFromTheUiThread) {
    IApplication::SetUiThread();
    std::atomic<int> served = 0;
    JThread worker([&] {
        // Adds 1 if the function ran on the UI thread and 100 if not, so the final sum of 2 proves
        // the right thread.
        served += IApplication::RunOnUiThread([] { return IApplication::CheckUiThread() ? 1 : 100; });
        EXPECT_THROW(IApplication::RunOnUiThread([] { throw IOException(u"no disk"); }), IOException);
        served++;
    });
    worker.Start();
    // The worker waits inside RunOnUiThread, so joining it before serving the queue would block
    // both threads.
    while (served < 2) {
        IApplication::ExecuteUIMethods();
        JThread::Sleep(1);
    }
    worker.Join();
    EXPECT_EQ(served, 2);
}

TEST(IApplicationThreadTest, WorkOfAnEndedThreadIsNotDoneAnyMore) {
    IApplication::SetUiThread();
    std::atomic<bool> asked = false;
    JThread worker([&] {
        int32_t local = 0;  // gone when the thread has ended
        asked = true;
        IApplication::RunOnUiThread([&] { local++; });
    });
    worker.Start();
    while (!asked)
        JThread::Yield();
    host::Thread::AbortAll();
    worker.Join();
    // The queued function refers to a local variable of the ended worker, so it must be dropped:
    // the count of executed functions is 0.
    EXPECT_EQ(IApplication::ExecuteUIMethods(), 0);
    host::Thread::JoinAll();
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
