// Records the player's input and plays it back. So far nothing is recorded.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::form {
class FormBase;
}

namespace tarnwick::velto::teskel::ui {

class ActionReplay {
public:
    static int32_t Mode() { return 0; }          // 1 recording, 2 playing back
    static void Start(const form::FormBase&) {}  // with the first form that is no start-up screen
};

}  // namespace tarnwick::velto::teskel::ui
