// Hands work to the UI thread, at once or after a while, and never waits for it. The application has one; any
// thread may use it. A thread of its own watches the clock as long as something is due later.
//
//     application.GetHandler().PostDelayed([] { … }, 500);
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <mutex>

#include "base/java/lang/JThread.h"

namespace tarnwick::velto::teskel::ui {

class Handler {
public:
    Handler() = default;
    ~Handler();  // what is due later is dropped
    Handler(const Handler&) = delete;
    Handler& operator=(const Handler&) = delete;

    // All return true.
    static bool Post(std::function<void()> action);
    bool PostDelayed(std::function<void()> action, int64_t delayMillis);
    bool PostAtTime(std::function<void()> action, int64_t uptimeMillis);  // as JSystem::CurrentTimeMillis

private:
    void Run();

    std::mutex mutex_;
    std::multimap<int64_t, std::function<void()>> postQueue_;  // by the time when they are due
    java::lang::JThread thread_;                               // names none while the queue is empty
};

}  // namespace tarnwick::velto::teskel::ui
