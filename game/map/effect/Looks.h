// How long each type of effect lives, and how it is drawn.
#pragma once

#include "game/map/effect/MyEffect.h"

namespace tarnwick::map::effect {

// The passes of a frame.
enum class Pass {
    None,
    Update,
    Map,     // among all that stands there, under a depth
    Over,    // flat over the map, in its units
    Screen,  // in the units of the view
};

// When it ends early.
enum class Bound {
    Free,
    ToItsForm,   // another form has come over the one in which it was made
    ToItsWorld,  // its world isn't on the top form
};

struct Look {
    Pass counts = Pass::None;  // in which its frame goes on, after it was drawn
    int32_t (*life)(const MyEffect&) = nullptr;
    Pass shows = Pass::None;
    void (*draw)(Graphics&, const MyEffect&) = nullptr;
    Bound bound = Bound::Free;
};

const Look& LookOf(MyEffect::Types type);

inline constexpr int32_t kBurstFrame = 40;  // of fireworks

}  // namespace tarnwick::map::effect
