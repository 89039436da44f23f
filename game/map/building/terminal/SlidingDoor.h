// How the doors of the terminal move: the frame goes up while a door opens, and down while it closes.
#pragma once

#include <algorithm>

#include "game/map/Words.h"

namespace tarnwick::map::building {

// One step. False if the door is closed and stays closed.
inline bool StepDoor(bool& opening, int32_t& frame, int32_t length) {
    const int32_t before = frame;
    frame = opening ? frame + 1 : std::max(frame - 1, 0);
    if (frame >= length) opening = false;
    return frame != before;
}

// A leaf is wide open after a few frames, and waits there.
inline Point LeafOffset(int32_t frame, int32_t dir) {
    constexpr int32_t kWideOpen = 5;
    return Dir::GetIsometricOffset(dir) * std::min(frame, kWideOpen);
}

}  // namespace tarnwick::map::building
