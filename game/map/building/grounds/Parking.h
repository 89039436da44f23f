// A car park with two rows of three places. One car at a time may drive in, and one out.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class Parking : public BehaviourOf<ChipModel::ID_PARKING> {
public:
    static constexpr int32_t CAR_MAX = 6;

    Parking() { Reset(); }
    void Reset();
    int32_t GetFullRatio() const;  // percent
    void GetParkingPoint(int32_t index, Point& pos, int32_t& dir) const;

    Array<Ref<Human>> drivers_{CAR_MAX};  // null where a place is free
    Array<int32_t> vehicles_{CAR_MAX};    // ids of their records
    bool enterLock_ = false, exitLock_ = false;

    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
