// What stands on the route chart, a city or the player's airport, and the cells below it.
#pragma once

#include "framework/map/VfBuilding.h"
#include "framework/map/VfFloor.h"
#include "framework/map/VfMapChip.h"

namespace tarnwick {

namespace data {
class ChartChip;
}

namespace chart {

class Building : public velto::framework::map::VfBuilding {
public:
    data::ChartChip* Model() const;  // null without one
    bool SetModelId(int32_t id, int32_t frame) override;
    using VfBuilding::SetModelId;

    velto::teskel::type::Point GetCityPoint() const;  // where routes and aircraft meet it
};

class MapChip : public velto::framework::map::VfMapChip {
public:
    Ref<chart::Building> Building() const;  // null without one
    data::ChartChip* Model() const;         // of the building, or else of the top layer; null when it is bare
    bool Check(int64_t flag) const;         // whether that model has any of these bits
    using VfMapChip::Check;
    int32_t GetLightingColor(int32_t emissiveColor) const { return GetSurfaceColor(emissiveColor); }

    void DestructEnd(bool /*dust*/) override { VfMapChip::DestructEnd(true); }
};

class Floor : public velto::framework::map::VfFloor {};
class Stage : public velto::framework::map::VfStage {};

}  // namespace chart
}  // namespace tarnwick
