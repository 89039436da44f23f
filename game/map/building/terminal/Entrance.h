// The two leaves of the terminal's door. The map opens them for whoever comes near; they close by themselves.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class Entrance : public BehaviourOf<ChipModel::ID_ENTRANCE> {
public:
    static constexpr int32_t TIMELENGTH = 20;

    bool opening_ = false;
    int32_t frame_ = 0;

    void Update() override;
    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
