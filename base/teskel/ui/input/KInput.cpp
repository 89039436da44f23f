/*
 * Condenses the host's input into static flags once a frame and tells the canvas which device is
 * in use. Wheel movement is also saved up across frames, for TakeWheelStep to hand out singly.
 */
#include "base/teskel/ui/input/KInput.h"

#include <algorithm>

#include "base/teskel/ui/input/Canvas.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using host::Input;

bool IsJoystickUsed() {
    for (int32_t index = 0; index < Canvas::JOYSTICK_INDEX_MAX; index++) {
        // A stick counts as used at the slightest deflection, a button only by its own threshold.
        const bool isStick = index >= Canvas::JOYSTICK_INDEX_StickLLeft;
        if (isStick ? Canvas::GetJoystickAxis(index) != 0 : Canvas::GetJoystickButton(index)) return true;
    }
    return false;
}

}  // namespace

void KInput::Update() {
    constexpr int32_t kWheelFrames = 2;
    constexpr float kMostSteps = 8;  // with more, a list would run on long after the wheel has stopped
    const Input& input = Input::Current();
    anyKey = input.AnyKey();
    anyKeyboard = false;
    anyJoystick = IsJoystickUsed();
    wheel_ = input.Axis("Mouse ScrollWheel");
    // 2 in the frame of the turn and 1 in the next, so IsMouseWheelMove holds for both.
    mouseWheelMoveWait_ = wheel_ != 0 ? kWheelFrames : std::max(mouseWheelMoveWait_ - 1, 0);
    const float notches = input.Scroll().y;
    // Negative only for opposite signs: with 3 waiting, a notch of -1 leaves -1, not 2.
    if (notches * wheelSteps_ < 0) wheelSteps_ = 0;  // turning back drops them
    wheelSteps_ = std::clamp(wheelSteps_ + notches, -kMostSteps, kMostSteps);

    Canvas& canvas = Canvas::GetInstance();
    if (anyJoystick) canvas.SetCurrentInputDevice(Canvas::InputDevices::Joystick);
    if (canvas.IsFingerTouch() && !input.Touches().empty())
        canvas.NotePointer(Canvas::InputDevices::Touch, Canvas::GetTouchPosition(input.Touches().front()));
}

int32_t KInput::TakeWheelStep() {
    // Three waiting notches give 1 in each of three calls; what isn't taken stays.
    const int32_t step = std::clamp(ToInt(wheelSteps_), -1, 1);
    wheelSteps_ -= static_cast<float>(step);
    return step;
}

bool KInput::GetKey(int32_t keyCode) {
    return Input::Current().Key(keyCode);
}

bool KInput::GetKeyDown(int32_t keyCode) {
    return Input::Current().KeyDown(keyCode);
}

bool KInput::GetKeyUp(int32_t keyCode) {
    return Input::Current().KeyUp(keyCode);
}

}  // namespace tarnwick::velto::teskel::ui
