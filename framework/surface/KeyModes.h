// What the player steers with beside a finger. With keys, screens show a cursor and hints.
#pragma once

#include <cstdint>

namespace tarnwick::velto::framework::surface {

enum class KeyModes : int32_t { None, Keyboard, Joystick };

}  // namespace tarnwick::velto::framework::surface
