// Who has left a bag in the lockers.
#pragma once

#include <vector>

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class Coinlocker : public BehaviourOf<ChipModel::ID_COINLOCKER> {
public:
    void Reset() { deposit_.clear(); }

    std::vector<Ref<Human>> deposit_;

    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
