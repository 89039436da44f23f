// A piece of the forest around the airport, and how it shakes while it is being felled.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class Forest : public BehaviourOf<ChipModel::ID_FOREST> {
public:
    Point offset_;
    bool develop_ = false;  // it is drawn in every frame
    int32_t cuttingFrame_ = -1;
    int32_t shake_ = 0;

    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
