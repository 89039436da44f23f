// The route chart: land, sea and the cities that flights go to, seen from above. It is a second chip map, in
// a world of its own beside the airport's. A city is drawn once the player has heard of it.
#pragma once

#include "framework/map/VfMapOf.h"
#include "game/chart/Building.h"

namespace tarnwick::chart {

class ChartMap : public velto::framework::map::VfMapOf<Stage, Floor, MapChip, Building> {
    using Rect = velto::teskel::type::Rect;
    using VfBuilding = velto::framework::map::VfBuilding;
    using VfMapChip = velto::framework::map::VfMapChip;

public:
    // The size of a chip on the screen, and the step from one to the next, which is the same here.
    static inline int32_t SIZE_W = 0, SIZE_H = 0, STEP_X = 0, STEP_Y = 0;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    void UpdateViewRange() override;
    Ref<velto::teskel::ui::ResourceManager> GetResource(int32_t seb) const override;

    static int32_t GetAmbientColor();
    void UpdateBrightness() { UpdateLigting(Bounds()); }  // when night falls or ends, and on a new chart
    void UpdateLigting(const Rect& area);

protected:
    void OnSettingLoaded() override;
    void OnSetup(int32_t stage) override;
    void OnStaticRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                               int32_t groundHeight, int32_t floorHeight, VfBuilding* building) override;
    void OnDynamicRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                int32_t groundHeight, int32_t floorHeight, VfBuilding* building) override;
};

}  // namespace tarnwick::chart
