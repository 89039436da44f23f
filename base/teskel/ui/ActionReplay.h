// Records the player's input and plays it back. So far nothing is recorded.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::ui {

class ActionReplay {
public:
    static int32_t Mode() { return 0; }  // 1 recording, 2 playing back
};

}  // namespace tarnwick::velto::teskel::ui
