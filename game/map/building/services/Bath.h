// The bath and the foot bath, over which steam rises.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class Bath : public BehaviourOf<ChipModel::ID_BATH> {
public:
    int32_t gender_ = 0;  // only a save can tell it

    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;
};

class FootBath : public BehaviourOf<ChipModel::ID_FOOT_BATH> {
public:
    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
};

}  // namespace tarnwick::map::building
