// What shows that work is going on at a facility. `lift` is the height of its ground.
#pragma once

#include "game/map/Words.h"

namespace tarnwick::map {

// In its place while it is being built: an earthwork in the open, a floor with fences and tools indoors.
void DrawBuildingSite(Graphics& g, const Building& facility, int32_t lift, int32_t floorHeight);
void DrawUpgradeFences(Graphics& g, const Building& facility, int32_t lift);
void DrawProgress(Graphics& g, const Building& facility, int64_t done, int64_t total);

}  // namespace tarnwick::map
