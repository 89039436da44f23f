#include "base/teskel/ui/app/UiThread.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <exception>
#include <memory>
#include <mutex>
#include <thread>

#include "base/Finally.h"
#include "base/java/lang/JSystem.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::ui {

using java::lang::JSystem;
using java::lang::JThread;
using util::Log;

namespace {

struct MethodTask {
    std::function<void()> method;
    bool awaited = false;  // its error is for the thread that waits
    std::exception_ptr error;
    std::atomic<bool> finished = false;
};

std::mutex lockUITask;
std::condition_variable uiMethodQueued;
std::deque<std::shared_ptr<MethodTask>> uiMethodTasks;
std::atomic<std::thread::id> uiThread;  // that of no thread until SetUiThread
std::atomic<bool> isWaiting = false;
std::atomic<bool> isCreating = false;

std::deque<std::function<void()>> updateMethodTasks;  // UI thread only
bool updating = false;

std::shared_ptr<MethodTask> TakeTask() {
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
    } catch (const std::exception& error) {
        task.error = std::current_exception();
        if (!task.awaited) Log::Survived(u"work for the UI thread", error);
        Log::Info(u"ExecuteUIMethods:" + DescribeError(task.error));
    }
    task.finished = true;
    return !task.error;
}

// Stays until the task is done. When the waiting thread is ended meanwhile, it takes the task back: the
// method may refer to what lies on the thread's stack.
struct Waiter {
    const std::shared_ptr<MethodTask>& task;

    ~Waiter() {
        if (task->finished || TakeBack()) return;
        WaitForEnd();
    }
    void WaitForEnd() const {
        bool interrupted = false;
        while (!task->finished)
            interrupted |= !host::Thread::Sleep(1);
        if (interrupted) host::Thread::Current()->Interrupt();  // it was meant for the thread's own sleeps
    }
    bool TakeBack() const {
        const std::lock_guard lock(lockUITask);
        return std::erase(uiMethodTasks, task) > 0;
    }
};

void AdjustSurfaceLayout() {
    surface::SurfaceManagerBase* manager = Canvas::GetInstance().surfaceManager_;
    if (manager) manager->DoAdjustSurfaceLayout();
}

}  // namespace

void UiThread::SetUiThread() {
    uiThread = std::this_thread::get_id();
}

void UiThread::SetCreating(bool creating) {
    isCreating = creating;
}

bool UiThread::CheckUiThread() {
    if (isCreating && isCreating.exchange(false))  // once is enough
        Log::Info(
            u"アプリケーションの初期化が完了していません。MyConfigでstatic変数の初期値に関数を指定してません"
            u"か？");
    // Not by host::Thread::Current(): objects that are destroyed with the program may still ask here.
    const std::thread::id thread = uiThread;
    return thread == std::thread::id() || thread == std::this_thread::get_id();
}

void UiThread::Run(std::function<void()> method, bool wait) {
    const auto task = std::make_shared<MethodTask>();
    task->method = std::move(method);
    task->awaited = wait;
    if (CheckUiThread()) {
        Execute(*task);
    } else {
        const std::lock_guard lock(lockUITask);
        uiMethodTasks.push_back(task);
        uiMethodQueued.notify_one();
    }
    if (!wait) return;
    Waiter{task}.WaitForEnd();
    if (task->error) std::rethrow_exception(task->error);
}

void UiThread::RunOnUiThread(std::function<void()> method, bool wait) {
    if (wait && CheckUiThread()) return method();
    Run(std::move(method), wait);
}

void UiThread::Await(void (*call)(const void* method), const void* method) {
    Run([=] { call(method); }, true);
}

int32_t UiThread::ExecuteUIMethods() {
    // Workers that ask again and again would otherwise keep the queue from ever being empty and the game from
    // its next frame; what is left runs in the next call. Workers that run in turns can't ask meanwhile.
    constexpr std::chrono::milliseconds kLongestRun{200};
    const auto start = std::chrono::steady_clock::now();
    int32_t succeeded = 0;
    while (host::Thread::AreInTurns() || std::chrono::steady_clock::now() - start < kLongestRun) {
        const auto task = TakeTask();
        if (!task) break;
        succeeded += Execute(*task);
    }
    return succeeded;
}

bool UiThread::WaitForUIMethods(std::chrono::nanoseconds time) {
    std::unique_lock lock(lockUITask);
    return uiMethodQueued.wait_for(lock, time, [] { return !uiMethodTasks.empty(); });
}

void UiThread::SetUpdating(bool on) {
    updating = on;
}

bool UiThread::RunOnUpdate(std::function<void()> action) {
    if (updating) {
        action();
        return true;
    }
    updateMethodTasks.push_back(std::move(action));
    return false;
}

int32_t UiThread::ExecuteUpdateMethods() {
    int32_t done = 0;
    for (; !updateMethodTasks.empty(); done++) {
        const auto action = std::move(updateMethodTasks.front());
        updateMethodTasks.pop_front();
        action();
    }
    return done;
}

bool UiThread::Wait(const std::function<bool()>& condition, int64_t interval, int64_t timeout) {
    const bool onUi = CheckUiThread();
    const bool before = onUi && isWaiting.exchange(true);  // one wait may run inside another
    const Finally end([=] {
        if (onUi) isWaiting = before;
    });
    const int64_t start = JSystem::CurrentTimeMillis();
    while (!condition()) {
        if (timeout >= 1 && JSystem::CurrentTimeMillis() - start > timeout) return false;
        if (onUi) {
            ExecuteUIMethods();
            AdjustSurfaceLayout();
        }
        // In frame time, the time-out only comes nearer while something sleeps.
        if (interval >= 1 || host::Clock::IsFrameTime()) JThread::Sleep(std::max<int64_t>(interval, 1));
    }
    return true;
}

bool UiThread::IsWaiting() {
    return isWaiting;
}

void UiThread::Sleep(int32_t millis) {
    constexpr int64_t kLayoutInterval = 50;  // milliseconds
    const int64_t start = JSystem::CurrentTimeMillis();
    for (int64_t now = start; now >= start && now - start <= millis; now = JSystem::CurrentTimeMillis()) {
        try {
            AdjustSurfaceLayout();
        } catch (const std::exception& error) {
            // The thread that sleeps here isn't to blame for this error, and the next layout may succeed.
            Log::Survived(u"the layout of the screen", error);
        }
        JThread::Sleep(std::max<int64_t>(0, kLayoutInterval - (JSystem::CurrentTimeMillis() - now)));
    }
}

}  // namespace tarnwick::velto::teskel::ui
