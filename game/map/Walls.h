// Which facilities would have to make room for the terminal's walls if something was built. The map itself
// moves the walls at the end of a batch.
#pragma once

#include <vector>

#include "game/map/Words.h"

namespace tarnwick::map {

// A model that isn't built yet, or a facility that would stand elsewhere.
struct Planned {
    const data::ChipModel& model;
    int32_t frame;
    std::vector<Rect> sites;          // more than one if a range is filled
    const Building* moved = nullptr;  // its old place would be free
};
std::vector<Ref<Building>> LostToWalls(const GameMap& map, const Planned& planned);  // each only once

}  // namespace tarnwick::map
