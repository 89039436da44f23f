// The airport's map with as little of the game as it takes to look at it: its models are drawn in the light
// of day, or of its lamps and rooms.
#pragma once

#include "framework/map/VfMap.h"

namespace tarnwick::demo {

class LitMap : public velto::framework::map::VfMap {
    using VfBuilding = velto::framework::map::VfBuilding;
    using VfMapChip = velto::framework::map::VfMapChip;

public:
    bool IsNight() const { return isNight_; }
    void SetNight(bool night);

private:
    void LightRooms();
    void LightLamps();

    void OnStaticRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                               int32_t groundHeight, int32_t floorHeight, VfBuilding* building) override;
    void OnDynamicRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                int32_t groundHeight, int32_t floorHeight, VfBuilding* building) override;

    bool isNight_ = false;
};

}  // namespace tarnwick::demo
