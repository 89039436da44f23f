#pragma once

#include <functional>

namespace tarnwick::host {

// When the screen itself goes, as at the end of a session, the process has to end, and any call of the window
// can be the last. FrameLoop says here what is to be done before that; empty without one.
struct LostScreen {
    static inline std::function<void()> LastAct;
};

}  // namespace tarnwick::host
