// What the walls of the terminal would do to something that isn't there yet. The map then does it at
// the end of a batch.
#pragma once

#include <vector>

#include "game/map/Words.h"

namespace tarnwick::map {

// A model that isn't built yet, or a facility that would stand elsewhere.
struct Planned {
    const data::ChipModel& model;
    int32_t frame;
    std::vector<Rect> sites;          // several, when each cell of a range gets one
    const Building* moved = nullptr;  // it would be gone from where it is
};
std::vector<Ref<Building>> LostToWalls(const GameMap& map, const Planned& planned);  // each once

}  // namespace tarnwick::map
