// A cafe with a table for two. Customers fetch their order at the counter and carry it to their seat.
#pragma once

#include "game/map/building/food/Tables.h"

namespace tarnwick::map::building {

class Cafe : public BehaviourOf<ChipModel::ID_CAFE, Tables> {
public:
    Cafe() : BehaviourOf(2, 0) {}
    void Reset() override;

    Array<int32_t> cookGoods_;  // the order at the counter; null without one

    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void OnRenderObject(Graphics& g, int32_t objectId, const Point& pos, velto::teskel::ui::Seb& seb,
                        int32_t frame) override;
    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
