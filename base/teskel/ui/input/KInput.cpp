#include "base/teskel/ui/input/KInput.h"

#include <algorithm>

#include "base/teskel/ui/input/Canvas.h"
#include "host/Input.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using host::Input;

bool IsJoystickUsed() {
    for (int32_t index = 0; index < Canvas::JOYSTICK_INDEX_MAX; index++) {
        const bool isStick = index >= Canvas::JOYSTICK_INDEX_StickLLeft;
        if (isStick ? Canvas::GetJoystickAxis(index) != 0 : Canvas::GetJoystickButton(index)) return true;
    }
    return false;
}

}  // namespace

void KInput::Update() {
    constexpr int32_t kWheelFrames = 2;
    const Input& input = Input::Current();
    anyKey = input.AnyKey();
    anyKeyboard = false;
    anyJoystick = IsJoystickUsed();
    wheel_ = input.Axis("Mouse ScrollWheel");
    mouseWheelMoveWait_ = wheel_ != 0 ? kWheelFrames : std::max(mouseWheelMoveWait_ - 1, 0);

    Canvas& canvas = Canvas::GetInstance();
    if (anyJoystick) canvas.SetCurrentInputDevice(Canvas::InputDevices::Joystick);
    if (canvas.IsFingerTouch() && !input.Touches().empty())
        canvas.NotePointer(Canvas::InputDevices::Touch, Canvas::GetTouchPosition(input.Touches().front()));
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
