// How worker threads meet the form stack. The background save waits for the end of a step, copies the game's
// state, and asks whether a step began meanwhile; if so, it copies again with further steps held back. While
// it holds them back, the UI thread answers nothing: the copying must not ask anything of it.
#pragma once

#include <atomic>
#include <mutex>

namespace tarnwick::velto::teskel::form {

class UpdateLock {
public:
    // Returns at the end of the step that runs or comes next; at once on the UI thread. False when the UI
    // thread waits for something itself and would never get there.
    bool WaitLateUpdate();
    // When the latest step began; no two steps have the same.
    int64_t GetUpdateStartTime() const { return updateStartTime_; }

    // Holds further steps back until as many unlocks; the last one returns for how many milliseconds the UI
    // thread had to wait.
    void LockUpdate();
    int64_t UnlockUpdate();

protected:
    void BeginPass();                                   // waits while locked
    void ReleaseWaiting() { waitLateUpdate_ = false; }  // at the end of a step

private:
    void WaitForUnlock();

    std::atomic<bool> waitLateUpdate_ = false;
    std::atomic<int64_t> updateStartTime_ = 0;

    std::mutex mutex_;  // guards the next two
    int32_t lockUpdateCount_ = 0;
    int64_t lockUpdateTime_ = 0;  // since when the UI thread waits; 0 while it doesn't
    std::atomic<bool> lockUpdate_ = false;
};

}  // namespace tarnwick::velto::teskel::form
