// The canvas's ways to be deaf for a while, so that the key that closed one thing doesn't act on the next.
// While a guard holds, every question about keys is answered with no. Touches are not guarded.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace tarnwick::velto::teskel::form {
class FormBase;
}

namespace tarnwick::velto::teskel::ui {

class InputGuards {
public:
    void SetInputGuard(int32_t millis);
    void SetInputGuard(form::FormBase& form, bool on);     // while it is the top form
    void SetInputGuardKey() { inputGuardAnyKey_ = true; }  // until no key is held
    bool CheckInputGuard();

    // Guards the controller alone, until none of its buttons and sticks is held, and for two more frames.
    void SetInputGuardJoystick() { inputGuardJoystick_ = true; }
    bool CheckJoystickGuard();
    int32_t inputGuardJoystickAppFrame_ = 0;  // the first of those two

private:
    bool CheckTimeGuard();
    bool CheckFormGuard();

    int64_t inputGuardTime_ = 0;  // its end; 0 for none
    bool inputGuardAnyKey_ = false;
    bool inputGuardJoystick_ = false;
    std::vector<std::weak_ptr<form::FormBase>> inputGuardForms_;
};

}  // namespace tarnwick::velto::teskel::ui
