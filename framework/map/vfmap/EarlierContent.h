// The content may have changed since a map was saved: models have gone, have other pictures, or are another
// kind of facility. While such a map is read, its parts ask here; what has to go is kept until all is loaded.
#pragma once

#include <vector>

#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

struct EarlierContent {
    static inline EarlierContent* Reading = nullptr;  // null unless a save is being read

    // What a subclass adds to a building's record is read as it would be for this model; -1 for its own.
    int32_t Kind = -1;
    std::vector<Ref<VfBuilding>> LostBuildings;  // each stands as a building site of another model
    std::vector<VfMapChip*> ThinnedChips;        // that have lost a layer

    // The default frame for one that the model's picture lacks.
    static int32_t KnownFrame(const data::ModelCore& model, int32_t frame);
};

}  // namespace tarnwick::velto::framework::map
