// What the player's devices do in this frame, in a few flags that the application refreshes before anything
// else. For meanings, ask the canvas; these are keys by the host's codes.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::ui {

class KInput {
public:
    static constexpr int32_t STATE_UP = -1, STATE_NONE = 0, STATE_DOWN = 1, STATE_PRESS = 2;

    static void Update();

    static inline bool anyKey = false;       // of keyboard, controller or mouse
    static inline bool anyJoystick = false;  // a button or a stick
    static inline bool anyKeyboard = false;  // one that means something to the canvas

    static bool GetKey(int32_t keyCode);
    static bool GetKeyDown(int32_t keyCode);
    static bool GetKeyUp(int32_t keyCode);

    static float GetMouseWheel() { return wheel_; }  // 0.1 a notch, up is positive
    // Whether the wheel turned in this frame or the last one, whose pinch only arrives now.
    static bool IsMouseWheelMove() { return mouseWheelMoveWait_ > 0; }

    // A wheel that is spun gives several notches in a frame, and a touch pad only parts of one. A list takes
    // one whole step in a frame, so they wait here: 1 is up, -1 down, 0 none.
    static int32_t TakeWheelStep();
    static void ForgetWheelSteps() { wheelSteps_ = 0; }

private:
    static inline float wheel_ = 0;
    static inline float wheelSteps_ = 0;
    static inline int32_t mouseWheelMoveWait_ = 0;
};

}  // namespace tarnwick::velto::teskel::ui
