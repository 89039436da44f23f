// How the map treats a model. Known to the game as ModelCore::Flags.
#pragma once

#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map::data {

enum class ModelFlags : int32_t {
    Lowest = 1,  // has the depth of its back corner
    Destructible = 2,
    Building = 4,               // is placed as a building, not as a layer
    NonStatics = 8,             // is no part of the picture that is painted once
    NonDynamics = 16,           // is not painted anew in each frame
    Closed = 32,                // hides whoever is inside
    Underlayer = 64,            // lies beneath everything
    ShowConstructGround = 128,  // the layers under it are drawn while it is being built
};

constexpr ModelFlags operator|(ModelFlags a, ModelFlags b) {
    return static_cast<ModelFlags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}

}  // namespace tarnwick::velto::framework::map::data
