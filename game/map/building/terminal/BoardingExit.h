// An exit to the apron counts the flights that use it, so that they spread over all exits.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class BoardingExit : public BehaviourOf<ChipModel::ID_BOARDING_EXIT> {
public:
    enum : int32_t { kClosed = 1, kOpen };  // frames of the door

    int32_t count_ = 0;

    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
