// Held by the form stack during each of its steps and by every save, so that neither begins inside the other.
// The thread that holds it may take it again.
#pragma once

#include <algorithm>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <thread>

namespace tarnwick::velto::teskel::ui {

class SaveLock {
public:
    // By these names std::lock_guard can hold it.
    void lock() {
        std::unique_lock own(mutex_);
        const auto self = std::this_thread::get_id();
        free_.wait(own, [&] { return depth_ == 0 || holder_ == self; });
        holder_ = self;
        ++depth_;
    }
    void unlock() {
        SetDepth([](int32_t depth) { return std::max(depth - 1, 0); });
    }
    // Gives the lock back, however often it was taken.
    void Free() {
        SetDepth([](int32_t) { return 0; });
    }

private:
    template <class Change>
    void SetDepth(Change change) {
        const std::lock_guard own(mutex_);
        depth_ = change(depth_);
        if (depth_ == 0) free_.notify_one();
    }

    std::mutex mutex_;
    std::condition_variable free_;
    std::thread::id holder_;
    int32_t depth_ = 0;
};

}  // namespace tarnwick::velto::teskel::ui
