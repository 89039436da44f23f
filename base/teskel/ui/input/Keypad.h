// The keys of one receiver, frame by frame: the canvas has a keypad for the forms, and each modal component
// has its own. Presses are gathered during a frame; DecideKeyState closes it, and from then on the keypad
// tells what is held, was pressed, repeats or was pressed twice. UI thread only.
#pragma once

#include <array>

#include "base/Ref.h"
#include "base/teskel/ui/input/KeyCodes.h"

namespace tarnwick::velto::teskel::ui {

class Keypad {
public:
    static constexpr int32_t KEYBUFFER_SIZE = 60;  // frames that it remembers
    // While the wheel presses a key, the key repeats in every frame, so that each notch is a step.
    static inline bool InvalidKeyRepeat = false;

    explicit Keypad(const Object* owner = nullptr) : owner_(owner) {}  // a form or a component

    // ---- Gathering. `physical`: somebody really pressed something.
    void Hold(int32_t key, bool physical);
    void Press(int32_t key, bool pulse, bool physical);  // seen in the next frame even if released before
    void Release(int32_t key) { keyStateWork_ &= ~key; }
    void Release(int32_t key, bool physical);
    void Click(int32_t key, bool physical);
    void ClickImmediate(int32_t key, bool physical);  // a pulse of the frame that is closed already
    void RequestBack() { keyBackWork_ = true; }

    void DecideKeyState();
    void ClearKeyBuffer();

    // ---- The closed frame
    int32_t GetKeyState() const { return keyState_; }
    int32_t GetKeypadState() const { return keyStateWork_; }  // but this: what is being gathered
    bool CheckPhysicalKey() const { return physicalInput_; }
    bool CheckKeyState(int32_t key) const { return (keyState_ & key) != 0; }
    bool CheckKeyPulse(int32_t key);  // true once for each press
    bool GetKeyPulse(int32_t key);    // leaves it for others, unless it is KEY_BACK
    // Just pressed, or held alone for more than `interval` frames.
    bool CheckKeyRepeat(int32_t key, int32_t interval) const;
    // Pressed again after fewer than `interval` frames without any key.
    bool CheckKeyDouble(int32_t key, int32_t interval) const;

    static bool GetJoystickPress(int32_t index);
    static bool GetJoystickDown(int32_t index);

    String ToString() const;

private:
    int32_t StateAgo(int32_t frames) const;  // 0 is the closed frame

    const Object* owner_;
    std::array<int32_t, KEYBUFFER_SIZE> keyBuffer_{};
    int32_t keyBufIndex_ = 0;  // where the next frame goes

    int32_t keyStateWork_ = 0;
    int32_t keyEventState_ = 0;
    int32_t keyPulseInvalid_ = 0;
    bool keyBackWork_ = false;
    bool physicalInputWork_ = false;

    int32_t keyState_ = 0;
    int32_t keyPulse_ = 0;
    bool keyBack_ = false;
    bool physicalInput_ = false;
};

}  // namespace tarnwick::velto::teskel::ui
