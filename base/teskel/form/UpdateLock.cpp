/*
 * Both sides meet by polling flags with sleeps of a millisecond. A worker raises waitLateUpdate_
 * and sleeps until ReleaseWaiting clears it, while the UI thread sleeps in BeginPass as long as
 * lockUpdate_ is set. So each LockUpdate needs its UnlockUpdate, or no further step begins.
 */
#include "base/teskel/form/UpdateLock.h"

#include <algorithm>
#include <utility>

#include "base/java/lang/JSystem.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/IApplication.h"

namespace tarnwick::velto::teskel::form {

using java::lang::JSystem;
using java::lang::JThread;
using ui::IApplication;

bool UpdateLock::WaitLateUpdate() {
    if (IApplication::CheckUiThread()) return true;
    waitLateUpdate_ = true;
    while (waitLateUpdate_) {
        if (IApplication::IsWaiting()) {
            waitLateUpdate_ = false;
            return false;
        }
        JThread::Sleep(1);
    }
    return true;
}

void UpdateLock::LockUpdate() {
    const std::lock_guard lock(mutex_);
    lockUpdateCount_++;
    lockUpdate_ = true;
}

int64_t UpdateLock::UnlockUpdate() {
    const std::lock_guard lock(mutex_);
    lockUpdateCount_ = std::max(0, lockUpdateCount_ - 1);
    if (lockUpdateCount_ > 0) return 0;
    lockUpdate_ = false;
    const int64_t since = std::exchange(lockUpdateTime_, 0);
    return since == 0 ? 0 : JSystem::CurrentTimeMillis() - since;
}

void UpdateLock::BeginPass() {
    while (lockUpdate_)
        WaitForUnlock();
    // Two steps within one millisecond still differ: after 500, another step at 500 gets 501.
    updateStartTime_ = std::max(JSystem::CurrentTimeMillis(), updateStartTime_ + 1);
}

void UpdateLock::WaitForUnlock() {
    {
        const std::lock_guard lock(mutex_);
        // Only the first round notes the time. The count is looked at again because the last
        // unlock may have come since BeginPass checked.
        if (lockUpdateCount_ > 0 && lockUpdateTime_ == 0) lockUpdateTime_ = JSystem::CurrentTimeMillis();
    }
    JThread::Sleep(1);
}

}  // namespace tarnwick::velto::teskel::form
