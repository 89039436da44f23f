// The bags that passengers have handed in slide away behind the counter, and are then booked on their
// flights.
#pragma once

#include <vector>

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class CheckInCounter : public BehaviourOf<ChipModel::ID_CHECKIN_COUNTER> {
public:
    struct Baggage {
        Ref<game::Human> owner_;
        int32_t baggage_ = 0;  // its kind
        int32_t frame_ = 0;
    };

    std::vector<Baggage> baggageList_;

    void Update() override;
    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;

private:
    void Book(const Baggage& bag) const;
};

}  // namespace tarnwick::map::building
