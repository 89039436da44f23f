// How long each type of effect lives, and how it is drawn.
#pragma once

#include "game/map/effect/MyEffect.h"

namespace tarnwick::map::effect {

// The passes of a frame.
enum class Pass {
    None,
    Update,
    Map,     // drawn into the world, before and behind other things
    Over,    // drawn flat over the map, in the map's units
    Screen,  // drawn over the view, in the view's units
};

// What ends an effect early.
enum class Bound {
    Free,
    ToItsForm,   // when another form opens over the one in which it was added
    ToItsWorld,  // when its world isn't on the top form any more
};

struct Look {
    Pass counts = Pass::None;  // the pass in which its frame is counted after drawing
    int32_t (*life)(const MyEffect&) = nullptr;
    Pass shows = Pass::None;
    void (*draw)(Graphics&, const MyEffect&) = nullptr;
    Bound bound = Bound::Free;
};

const Look& LookOf(MyEffect::Types type);

inline constexpr int32_t kBurstFrame = 40;  // of fireworks

}  // namespace tarnwick::map::effect
