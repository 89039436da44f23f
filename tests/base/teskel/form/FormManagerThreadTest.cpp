/*
 * Drives one form stack from two threads: the test's own, which is declared the UI thread and
 * keeps running steps and draws, and a worker. RunBeside joins them by running frames until the
 * worker's flag is set, so a worker that waits for a step gets one. The last two tests start no
 * worker themselves, because ChangeCurrentForm with true runs the form's Init off the UI thread.
 */
#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/IApplication.h"
#include "tests/base/teskel/form/FormStackFixture.h"

namespace tarnwick::velto::teskel::form {
namespace {

using java::lang::JThread;
using ui::IApplication;

class FormThreadTest : public FormStackTest {
protected:
    FormThreadTest() {
        IApplication::SetUiThread();
        manager.Push(Form('A'));
        Frame();
    }
    ~FormThreadTest() override { host::Thread::JoinAll(); }

    // Frames go on until the worker has ended.
    void RunBeside(const std::function<void()>& work) {
        std::atomic<bool> ended = false;
        JThread worker([&] {
            work();
            ended = true;
        });
        worker.Start();
        while (!ended) {
            IApplication::ExecuteUIMethods();
            Frame();
        }
        worker.Join();
    }
};

TEST_F(FormThreadTest, WorkersChangeTheStack) {
    RunBeside([&] {
        manager.Push(Form('B'));
        manager.Pop(Form('B'));
        manager.ChangeCurrentForm(Form('C'));
    });
    // The worker may end after the last frame of the loop began, so one more frame takes in what
    // it asked for.
    Frame();
    EXPECT_EQ(Stack(), "C1");
}

TEST_F(FormThreadTest, NoStepBeginsWhileOneHoldsTheLock) {
    int32_t updates = 0;  // no atomic: the lock keeps the threads apart
    Form('A')->onUpdate = [&] { return ++updates > 0; };
    RunBeside([&] {
        EXPECT_TRUE(manager.WaitLateUpdate());
        // UnlockUpdate gives 0 as long as no step was kept waiting, so a round in which the UI
        // thread never met the lock is played again.
        for (int64_t held = 0; held == 0;) {  // until the UI thread came to the lock
            manager.LockUpdate();
            // The lock counts: after two locks the first unlock gives 0 and still holds, which the
            // unchanged start time then proves.
            manager.LockUpdate();
            EXPECT_EQ(manager.UnlockUpdate(), 0);
            JThread::Sleep(20);  // the step that was running has ended
            const int64_t start = manager.GetUpdateStartTime();
            JThread::Sleep(20);
            EXPECT_EQ(manager.GetUpdateStartTime(), start);
            held = manager.UnlockUpdate();
        }
    });
    EXPECT_GT(updates, 0);
    EXPECT_EQ(manager.UnlockUpdate(), 0);   // once too often
    EXPECT_TRUE(manager.WaitLateUpdate());  // on the UI thread, at once
}

TEST_F(FormThreadTest, WaitingForAStepFailsWhileTheUiThreadWaits) {
    // Starts at -1 so that the wait below ends on either answer, 0 or 1.
    std::atomic<int32_t> answer = -1;
    JThread worker([&] { answer = manager.WaitLateUpdate(); });
    worker.Start();
    EXPECT_TRUE(IApplication::Wait([&] { return answer >= 0; }, 1, 5000));
    worker.Join();
    EXPECT_EQ(answer, 0);
}

TEST_F(FormThreadTest, FormsChangeInTheBackground) {
    std::atomic<bool> loaded = false;
    // On the UI thread this loop would never end, since the flag is set there after three frames.
    Form('B')->onInit = [&] {
        while (!loaded)
            JThread::Sleep(1);
        return IApplication::CheckUiThread() == false;
    };
    manager.ChangeCurrentForm(Form('B'), true);
    EXPECT_EQ(manager.GetTargetFps(), 120);
    for (int32_t i = 0; i < 3; i++)
        Frame();
    EXPECT_EQ(Stack(), "A4 B0");  // untouched while the forms work
    loaded = true;
    while (manager.IsFormChanging())
        Frame();
    EXPECT_EQ(Stack(), "B1");
}

TEST_F(FormThreadTest, AnErrorInTheBackgroundComesOutInAStep) {
    Form('B')->onInit = []() -> bool { throw InvalidOperationException(u"no such gate"); };
    manager.ChangeCurrentForm(Form('B'), true);
    const auto runOn = [&] {
        while (manager.IsFormChanging())
            Frame();
    };
    // The error leaves through the frame loop, not through ChangeCurrentForm.
    EXPECT_THROW(runOn(), InvalidOperationException);
    EXPECT_EQ(Stack(), "") << "it would fail again and again";
}

}  // namespace
}  // namespace tarnwick::velto::teskel::form
