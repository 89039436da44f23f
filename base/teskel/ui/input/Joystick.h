// The controller, and which of its buttons the screen shows. So far what forms ask of it.
#pragma once

namespace tarnwick::velto::teskel::ui {

class Joystick {
public:
    // Buttons without a key of their own are given one while the screen is drawn.
    static inline bool AutoDisplayAssign = false;

    static void UpdateOnceButtons() {}  // hints that are shown only once; in every paint
};

}  // namespace tarnwick::velto::teskel::ui
