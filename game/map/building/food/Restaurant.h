// A restaurant with two tables for two, and a waiter who serves one seat at a time.
#pragma once

#include "game/map/building/food/Tables.h"

namespace tarnwick::map::building {

class Restaurant : public BehaviourOf<ChipModel::ID_RESTAURANT, Tables> {
public:
    // From the anchor chip: idle, at either seat of the first table, at the second.
    static constexpr std::array WAITER_POSITIONS{Point(-9, 3), Point(23, -15), Point(46, -4), Point(0, 8)};

    Restaurant() : BehaviourOf(4, kNotServed) {}
    void Reset() override;
    Point GetDishPosition(int32_t group, int32_t node) const { return BeforeSeat(group, node); }
    Point GetWaiterPosition(int32_t group, int32_t node) const;

    int32_t serveDish_ = -1;
    int32_t serveTargetGroup_ = -1, serveTargetNode_ = -1;  // the seat; group -1 while the waiter is idle
    int32_t serveFrame_ = 0;

    void Update() override;
    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;

private:
    bool IsServing() const { return serveTargetGroup_ != -1; }
    void EndServing() { serveDish_ = serveTargetGroup_ = serveTargetNode_ = -1; }
    void DrawCarriedDish(Graphics& g, const Point& waiter) const;
};

}  // namespace tarnwick::map::building
