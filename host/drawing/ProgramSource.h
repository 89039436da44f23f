#pragma once

#include <string>

#include "host/drawing/Drawing.h"

namespace tarnwick::host {

// The text of the programs with which a device turns triangles into pixels. They are few, as all other state
// is the device's own, and it makes them at its start.
struct ProgramSource {
    std::string vertex, fragment;

    // `mixes`: with the material's colour.
    ProgramSource(DrawState::Keep keep, bool mixes);
};

}  // namespace tarnwick::host
