// A cell of the airport. It adds nothing to the framework's chip or to its record, but answers in the game's
// own classes. Floors and stages are the framework's as they are.
#pragma once

#include "framework/map/VfFloor.h"
#include "framework/map/VfMapChip.h"
#include "game/map/Words.h"

namespace tarnwick::map {

class MapChip : public VfMapChip {
public:
    GameMap& Map() const;
    Ref<map::Building> Building() const;  // null without one
    data::ChipModel* Model() const;       // of the facility, or else of the top layer; null when it is bare

    bool Check(int64_t flag) const;  // whether that model has any of these bits
    using VfMapChip::Check;

    int32_t GetLightingColor(int32_t emissiveColor) const;  // -1 when it is unlit

    void DestructEnd(bool /*dust*/) override { VfMapChip::DestructEnd(true); }
};

class Floor : public velto::framework::map::VfFloor {};
class Stage : public velto::framework::map::VfStage {};

}  // namespace tarnwick::map
