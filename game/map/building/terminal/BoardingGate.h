// The gate's sliding door and its barrier. The map opens them for whoever comes near; they close by
// themselves.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class BoardingGate : public BehaviourOf<ChipModel::ID_BOARDING_GATE> {
public:
    static constexpr int32_t DOORTIMELENGTH = 20, GATETIMELENGTH = 5;

    bool doorOpening_ = false;
    int32_t doorFrame_ = 0;
    bool gateOpening_ = false;
    int32_t gateFrame_ = 0;

    void Update() override;
    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
