/*
 * Decides whether input is to be ignored just now, from a time, held keys, the top form and the
 * controller. Setting a guard only stores it; the checks themselves find out that it has ended and
 * clear it, so asking changes state. CheckInputGuard joins the first three, and CheckJoystickGuard
 * stands apart.
 */
#include "base/teskel/ui/input/InputGuards.h"

#include <algorithm>

#include "base/java/lang/JSystem.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/KInput.h"

namespace tarnwick::velto::teskel::ui {

using form::FormManagerBase;
using java::lang::JSystem;

void InputGuards::SetInputGuard(int32_t millis) {
    inputGuardTime_ = JSystem::CurrentTimeMillis() + millis;
}

void InputGuards::SetInputGuard(form::FormBase& form, bool on) {
    // Removing the form first keeps it from being listed twice, and is all that switching off
    // needs.
    std::erase_if(inputGuardForms_, [&](const auto& guarded) { return guarded.lock().get() == &form; });
    if (on) inputGuardForms_.push_back(RefTo(&form).Shared());
}

bool InputGuards::CheckInputGuard() {
    // Once no key is held the flag stays down, so a later press doesn't bring the guard back.
    inputGuardAnyKey_ = inputGuardAnyKey_ && KInput::anyKey;
    return inputGuardAnyKey_ || CheckTimeGuard() || CheckFormGuard();
}

bool InputGuards::CheckTimeGuard() {
    constexpr int64_t kLongest = 10'000;  // an end further off means that the clock was set back
    if (inputGuardTime_ == 0) return false;
    const int64_t left = inputGuardTime_ - JSystem::CurrentTimeMillis();
    // A guard set for more than 10,000 ms is dropped here at its first check.
    if (left <= 0 || left > kLongest) inputGuardTime_ = 0;
    return inputGuardTime_ != 0;
}

bool InputGuards::CheckFormGuard() {
    const IApplication* application = IApplication::GetCurrentApp();
    if (application && application->IsOpenGUI()) return false;  // a text entry lies over all forms
    std::erase_if(inputGuardForms_, [](const auto& guarded) {
        const auto form = guarded.lock();
        return !form || form->GetProcessMode() == FormManagerBase::MODE_FINISH;
    });
    // Forms that are gone were removed above, so a missing top form can't match one of them.
    return std::any_of(inputGuardForms_.begin(), inputGuardForms_.end(),
                       [](const auto& guarded) { return guarded.lock() == FormManagerBase::Top().Shared(); });
}

bool InputGuards::CheckJoystickGuard() {
    constexpr int32_t kFramesAfter = 2;
    if (inputGuardJoystick_) {
        if (KInput::anyJoystick) return true;
        inputGuardJoystick_ = false;
        inputGuardJoystickAppFrame_ = IApplication::TotalFrames();
    }
    // Let go at frame 100, the controller is still guarded in 100 and 101 and heard from 102.
    return IApplication::TotalFrames() - inputGuardJoystickAppFrame_ < kFramesAfter;
}

}  // namespace tarnwick::velto::teskel::ui
