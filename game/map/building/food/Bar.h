// A bar with two stools. The keeper mixes for one guest at a time.
#pragma once

#include "game/map/building/food/Tables.h"

namespace tarnwick::map::building {

class Bar : public BehaviourOf<ChipModel::ID_BAR, Tables> {
public:
    Bar() : BehaviourOf(2, kNotServed) {}
    void Reset() override;

    int32_t cookTarget_ = -1;  // the seat that is being served
    int32_t cookDish_ = -1;

    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
