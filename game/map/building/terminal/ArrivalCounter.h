// A bag is pushed over the counter to the passenger who has asked for it, and who then empties the list.
#pragma once

#include <vector>

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class ArrivalCounter : public BehaviourOf<ChipModel::ID_ARRIVAL_COUNTER> {
public:
    struct Baggage {
        int32_t baggage_ = 0;  // its kind
        int32_t frame_ = 0;
        bool ok_ = false;  // it may be taken
    };

    std::vector<Baggage> baggageList_;

    void OnResetObjects() override { baggageList_.clear(); }
    void Update() override;
    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
