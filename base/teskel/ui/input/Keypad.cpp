/*
 * Gathers the key presses of a frame in work fields and turns them into one closed state when
 * DecideKeyState runs. Hold, Press, Click and Release only touch the gathered side, so their
 * effect shows at the next close; ClickImmediate writes straight to the closed side. Each closed
 * state also goes into a ring of 60 frames, from which StateAgo serves the tests for repeated and
 * doubled presses.
 */
#include "base/teskel/ui/input/Keypad.h"

#include <utility>

#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::ui {

void Keypad::Hold(int32_t key, bool physical) {
    keyStateWork_ |= key;
    physicalInputWork_ = physical;
}

void Keypad::Press(int32_t key, bool pulse, bool physical) {
    Hold(key, physical);
    keyEventState_ |= key;
    // Held keys stay in the gathered state, but a key marked here gives no pulse at the next
    // close. A later Press with `pulse` in the same frame lifts the mark again.
    keyPulseInvalid_ = pulse ? keyPulseInvalid_ & ~key : keyPulseInvalid_ | key;
}

void Keypad::Release(int32_t key, bool physical) {
    Release(key);
    physicalInputWork_ = physical;
}

void Keypad::Click(int32_t key, bool physical) {
    keyEventState_ |= key;
    physicalInputWork_ = physical;
}

void Keypad::ClickImmediate(int32_t key, bool physical) {
    keyPulse_ |= key;
    physicalInput_ = physical;
}

void Keypad::DecideKeyState() {
    const int32_t state = keyStateWork_ | std::exchange(keyEventState_, 0);
    // A pulse is a bit that is set now and wasn't in the last closed frame, so this must run
    // before keyState_ is overwritten.
    keyPulse_ = state & ~keyState_ & ~std::exchange(keyPulseInvalid_, 0);
    keyState_ = state;
    keyBuffer_[static_cast<size_t>(keyBufIndex_)] = state;
    keyBufIndex_ = (keyBufIndex_ + 1) % KEYBUFFER_SIZE;

    Release(KeyCodes::KEY_SOFT1 | KeyCodes::KEY_SOFT2);  // they are never held
    keyBack_ = std::exchange(keyBackWork_, false);
    physicalInput_ = std::exchange(physicalInputWork_, false);
}

void Keypad::ClearKeyBuffer() {
    keyBuffer_ = {};
    keyBufIndex_ = 0;
    keyPulse_ = keyEventState_ = keyStateWork_ = keyState_ = 0;
}

bool Keypad::GetKeyPulse(int32_t key) {
    return key == KeyCodes::KEY_BACK ? std::exchange(keyBack_, false) : (keyPulse_ & key) != 0;
}

bool Keypad::CheckKeyPulse(int32_t key) {
    const bool pressed = GetKeyPulse(key);
    if (key != KeyCodes::KEY_BACK) keyPulse_ &= ~key;
    return pressed;
}

int32_t Keypad::StateAgo(int32_t frames) const {
    // The index already points past the newest entry, hence the -1. With index 0 and `frames` 0
    // this gives 59, the slot written last.
    const int32_t index = (keyBufIndex_ + KEYBUFFER_SIZE - 1 - frames % KEYBUFFER_SIZE) % KEYBUFFER_SIZE;
    return keyBuffer_[static_cast<size_t>(index)];
}

bool Keypad::CheckKeyRepeat(int32_t key, int32_t interval) const {
    if (!CheckKeyState(key)) return false;
    if (InvalidKeyRepeat || (StateAgo(1) & key) == 0) return true;
    // Every older frame up to `interval` must hold the key and nothing else; one empty or mixed
    // frame stops the repeat.
    for (int32_t ago = 2; ago <= interval; ago++)
        if (StateAgo(ago) == 0 || (StateAgo(ago) & ~key) != 0) return false;
    return true;
}

bool Keypad::CheckKeyDouble(int32_t key, int32_t interval) const {
    if (!CheckKeyState(key) || (StateAgo(1) & key) != 0) return false;
    // The nearest earlier frame with any key decides: it must hold this key alone. If all of them
    // up to `interval` are empty, the first press is too old.
    for (int32_t ago = 2; ago <= interval; ago++)
        if (StateAgo(ago) != 0) return (StateAgo(ago) & ~key) == 0;
    return false;
}

bool Keypad::GetJoystickPress(int32_t index) {
    return Canvas::GetInstance().GetJoystickPress(index);
}

bool Keypad::GetJoystickDown(int32_t index) {
    return Canvas::GetInstance().GetJoystickDown(index);
}

String Keypad::ToString() const {
    return u"[" + (owner_ ? owner_->ToString() : String(u"default")) + u"] " + String::Of(keyPulse_);
}

}  // namespace tarnwick::velto::teskel::ui
