/*
 * Translates an SDL key into the game's number by three attempts in order: ASCII symbols pass
 * unchanged, other known keys are found in a table of ranges, and letters are finally taken from
 * the key's place on the keyboard.
 */
#include "host/desktop/Keys.h"

#include <algorithm>
#include <iterator>

#include "host/input/Input.h"

namespace tarnwick::host {
namespace {

struct Range {
    SDL_Keycode first;
    int32_t count;
    int32_t code;  // of the first
};

// The keypad's 0 has its own entry because SDL numbers it after 9, while the game's numbers begin
// with it.
constexpr Range kRanges[] = {
    {SDLK_KP_0, 1, key::Keypad0},
    {SDLK_KP_1, 9, key::Keypad0 + 1},
    {SDLK_KP_DIVIDE, 1, key::KeypadDivide},
    {SDLK_KP_MULTIPLY, 1, key::KeypadMultiply},
    {SDLK_KP_MINUS, 1, key::KeypadMinus},
    {SDLK_KP_PLUS, 1, key::KeypadPlus},
    {SDLK_KP_ENTER, 1, key::KeypadEnter},
    {SDLK_UP, 1, key::Up},
    {SDLK_DOWN, 1, key::Down},
    {SDLK_RIGHT, 1, key::Right},
    {SDLK_LEFT, 1, key::Left},
    {SDLK_HOME, 1, key::Home},
    {SDLK_END, 1, key::End},
    {SDLK_F1, 12, key::F1},
    {SDLK_RSHIFT, 1, key::RightShift},
    {SDLK_LSHIFT, 1, key::LeftShift},
    {SDLK_RCTRL, 1, key::RightControl},
    {SDLK_LCTRL, 1, key::LeftControl},
};

constexpr SDL_Keycode kLastAscii = 127;

}  // namespace

int32_t KeyCode(const SDL_Keysym& key) {
    if (key.sym <= kLastAscii) return key.sym;
    const auto range = std::find_if(std::begin(kRanges), std::end(kRanges), [&](const Range& candidate) {
        return key.sym >= candidate.first && key.sym < candidate.first + candidate.count;
    });
    // Keypad 5 is 4 past the first of its range, so it gives Keypad0 + 1 + 4.
    if (range != std::end(kRanges)) return range->code + (key.sym - range->first);
    // On a keyboard without Latin letters, the letters are found by their place.
    if (key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z)
        return 'a' + (key.scancode - SDL_SCANCODE_A);
    // The window's key handler reports no key for 0.
    return 0;
}

}  // namespace tarnwick::host
