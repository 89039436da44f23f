// The game's own answers to a touch. Kinds that it doesn't draw itself get the framework's.
#pragma once

#include "framework/surface/VfTouchEffect.h"

namespace tarnwick::surface {

class TouchEffect : public velto::framework::surface::VfTouchEffect {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    static constexpr int32_t ID_BUILDTAB = 1;
    static constexpr int32_t ID_HUMAN = 2;       // shows nothing
    static constexpr int32_t ID_MAPCHIP = 3;     // with cell x, cell y and the id of the model
    static constexpr int32_t ID_CHART_CHIP = 4;  // the same, and the frame
    static constexpr int32_t ID_CHART_PLANE = 5;

    void Draw(Graphics& g) override;

private:
    void DrawBuildTab(Graphics& g, int32_t step) const;
    void DrawMapChip(Graphics& g, int32_t step) const;
    void DrawChartChip(Graphics& g, int32_t step) const;
};

}  // namespace tarnwick::surface
