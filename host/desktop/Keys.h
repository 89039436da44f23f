#pragma once

#include <SDL.h>

#include <cstdint>

namespace tarnwick::host {

// The game's number of a key, or 0 for one it doesn't know.
int32_t KeyCode(const SDL_Keysym& key);

}  // namespace tarnwick::host
