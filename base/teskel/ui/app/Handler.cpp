/*
 * Passes actions to the UI thread, directly or from a queue ordered by due time. PostAtTime starts
 * a worker when none runs, or else interrupts its sleep; Run posts what is due and ends once the
 * queue is empty. `mutex_` guards both `postQueue_` and `thread_`.
 */
#include "base/teskel/ui/app/Handler.h"

#include <algorithm>

#include "base/java/lang/JSystem.h"
#include "base/teskel/ui/app/UiThread.h"

namespace tarnwick::velto::teskel::ui {

using java::lang::JSystem;
using java::lang::JThread;

Handler::~Handler() {
    JThread worker;
    {
        const std::lock_guard lock(mutex_);
        postQueue_.clear();
        worker = thread_;
    }
    // Joined without the lock, since Run needs it to find the queue empty and return.
    worker.Interrupt();
    worker.Join();
}

bool Handler::Post(std::function<void()> action) {
    UiThread::RunOnUiThread(std::move(action), false);
    return true;
}

bool Handler::PostDelayed(std::function<void()> action, int64_t delayMillis) {
    return PostAtTime(std::move(action), JSystem::CurrentTimeMillis() + delayMillis);
}

bool Handler::PostAtTime(std::function<void()> action, int64_t uptimeMillis) {
    const std::lock_guard lock(mutex_);
    postQueue_.emplace(uptimeMillis, std::move(action));
    if (thread_) {
        thread_.Interrupt();  // it may sleep for something that is due later than this
    } else {
        thread_ = JThread([this] { Run(); });
        thread_.Start();
    }
    return true;
}

void Handler::Run() {
    constexpr int64_t kLongestSleep = 1000;  // the clock may be set meanwhile
    for (;;) {
        std::function<void()> action;
        int64_t wait = 0;
        {
            const std::lock_guard lock(mutex_);
            if (postQueue_.empty()) {
                // Cleared under the same lock under which the queue was found empty, so a later
                // PostAtTime starts a new worker instead of waking one that is leaving.
                thread_ = JThread();
                return;
            }
            const auto next = postQueue_.begin();
            wait = next->first - JSystem::CurrentTimeMillis();
            if (wait <= 0) {
                action = std::move(next->second);
                postQueue_.erase(next);
            }
        }
        if (action) {
            Post(std::move(action));
        } else {
            // Something due in 2500 ms is slept for in steps of 1000, 1000 and 500.
            static_cast<void>(host::Thread::Sleep(static_cast<int32_t>(std::min(wait, kLongestSleep))));
        }
    }
}

}  // namespace tarnwick::velto::teskel::ui
