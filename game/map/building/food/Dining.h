// A dining hall: a counter where meals are handed over, and two tables for two, which are node groups 2
// and 3.
#pragma once

#include "game/map/building/food/Tables.h"

namespace tarnwick::map::building {

class Dining : public BehaviourOf<ChipModel::ID_DINING, Tables> {
public:
    static constexpr int32_t kFirstTable = 2;

    Dining() : BehaviourOf(4, 0) {}
    void Reset() override;
    Point GetDishPosition(int32_t group, int32_t node) const { return BeforeSeat(kFirstTable + group, node); }

    int32_t cookDish_ = -1;  // on the counter

    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
