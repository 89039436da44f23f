// The content may have changed since a map was saved: models may be missing, have other pictures, or be
// another kind of facility. While such a map is read, its parts ask this object. What has to be removed is
// kept until everything is loaded.
#pragma once

#include <vector>

#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

struct EarlierContent {
    static inline EarlierContent* Reading = nullptr;  // null unless a save is being read

    // The kind of facility as which a building's record is read; -1 for the kind that its model has.
    int32_t Kind = -1;
    std::vector<Ref<VfBuilding>> LostBuildings;  // each stands as a building site of another model
    std::vector<VfMapChip*> ThinnedChips;        // chips that have lost a layer

    // The default frame for one that the model's picture lacks.
    static int32_t KnownFrame(const data::ModelCore& model, int32_t frame);
};

}  // namespace tarnwick::velto::framework::map
