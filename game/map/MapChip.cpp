/*
 * Hands out what the framework's chip returns as the game's own classes. The static casts hold
 * because a GameMap is made of the game's chips and buildings.
 */
#include "game/map/MapChip.h"

#include "framework/map/data/ModelCore.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {

GameMap& MapChip::Map() const {
    return static_cast<GameMap&>(VfMapChip::Map());
}

Ref<Building> MapChip::Building() const {
    return Ref<map::Building>(std::static_pointer_cast<map::Building>(VfMapChip::Building().Shared()));
}

data::ChipModel* MapChip::Model() const {
    const auto& core = Core();
    return core ? &static_cast<data::ChipModel&>(core->Record()) : nullptr;
}

// A bare cell has no model, so it fails for every flag.
bool MapChip::Check(int64_t flag) const {
    const data::ChipModel* model = Model();
    return model && model->Check(flag);
}

}  // namespace tarnwick::map
