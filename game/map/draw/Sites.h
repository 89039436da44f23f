// What shows that work is going on at a facility. `lift` is the height of its ground.
#pragma once

#include "game/map/Words.h"

namespace tarnwick::map {

// Drawn in place of a facility that is being built: an earthwork outdoors, a floor with fences and tools
// indoors.
void DrawBuildingSite(Graphics& g, const Building& facility, int32_t lift, int32_t floorHeight);
void DrawUpgradeFences(Graphics& g, const Building& facility, int32_t lift);
void DrawProgress(Graphics& g, const Building& facility, int64_t done, int64_t total);

}  // namespace tarnwick::map
