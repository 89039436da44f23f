/*
 * Carries work from any thread to the UI thread and hands its outcome back. Run wraps a method in
 * a shared task and either executes it at once, on the UI thread, or queues it under a lock until
 * ExecuteUIMethods takes it. A waiting caller polls the finished flag and then raises the task's
 * error as its own. The task is shared because a caller that doesn't wait is gone before it runs.
 * The common control is kept here as well.
 */
#include "base/teskel/ui/IApplication.h"

#include <atomic>
#include <deque>
#include <exception>
#include <memory>
#include <mutex>

#include "base/Exception.h"
#include "base/teskel/ui/CommonControl.h"
#include "host/Log.h"
#include "host/Thread.h"

namespace tarnwick::velto::teskel::ui {

namespace {

struct MethodTask {
    std::function<void()> method;
    std::exception_ptr error;
    std::atomic<bool> finished = false;
};

std::mutex lockUITask;
std::deque<std::shared_ptr<MethodTask>> uiMethodTasks;
std::atomic<int64_t> uiThread = -1;  // no thread yet

std::shared_ptr<MethodTask> TakeTask() {
    // The lock covers only the removal; the method runs without it and may therefore queue more
    // work itself.
    const std::lock_guard lock(lockUITask);
    if (uiMethodTasks.empty()) return nullptr;
    auto task = std::move(uiMethodTasks.front());
    uiMethodTasks.pop_front();
    return task;
}

// Whether the task ran without an error; an error stays with it for the thread that waits.
bool Execute(MethodTask& task) {
    try {
        task.method();
    } catch (const std::exception&) {
        task.error = std::current_exception();
        host::LogLine("on the UI thread: " + DescribeError(task.error).ToUtf8());
    }
    // Set last: the waiting thread reads the error only after it has seen this flag.
    task.finished = true;
    return !task.error;
}

// Stays until the task is done. When the waiting thread is ended meanwhile, it takes the task back: the
// method may refer to what lies on the thread's stack.
struct Waiter {
    const std::shared_ptr<MethodTask>& task;

    ~Waiter() {
        // After a normal wait the task is finished and nothing is left to do. If the wait was
        // broken off by an exception, a task still in the queue is removed and never runs; one
        // already taken has to be waited out.
        if (task->finished || TakeBack()) return;
        WaitForEnd();
    }
    void WaitForEnd() const {
        while (!task->finished)
            static_cast<void>(host::Thread::Sleep(1));
    }
    bool TakeBack() const {
        const std::lock_guard lock(lockUITask);
        return std::erase(uiMethodTasks, task) > 0;
    }
};

std::unique_ptr<CommonControl>& TheCommonControl() {
    // Made on first use, so there is a control even if none was ever set.
    static auto control = std::make_unique<CommonControl>();
    return control;
}

}  // namespace

void IApplication::SetUiThread() {
    uiThread = host::Thread::Current()->Id();
}

bool IApplication::CheckUiThread() {
    return uiThread < 0 || uiThread == host::Thread::Current()->Id();
}

void IApplication::Run(std::function<void()> method, bool wait) {
    const auto task = std::make_shared<MethodTask>();
    task->method = std::move(method);
    // The UI thread must not queue and wait, as it would wait for itself. Its method therefore
    // runs at once, ahead of tasks already queued.
    if (CheckUiThread()) {
        Execute(*task);
    } else {
        const std::lock_guard lock(lockUITask);
        uiMethodTasks.push_back(task);
    }
    if (!wait) return;
    Waiter{task}.WaitForEnd();
    // Raises the method's own exception on the calling thread, with its type intact.
    if (task->error) std::rethrow_exception(task->error);
}

int32_t IApplication::ExecuteUIMethods() {
    int32_t succeeded = 0;
    while (const auto task = TakeTask())
        succeeded += Execute(*task);
    return succeeded;
}

CommonControl& IApplication::GetCommonControl() {
    return *TheCommonControl();
}

void IApplication::SetCommonControl(std::unique_ptr<CommonControl> control) {
    // Destroys the former control, so references obtained from GetCommonControl before this no
    // longer hold.
    TheCommonControl() = std::move(control);
}

}  // namespace tarnwick::velto::teskel::ui
