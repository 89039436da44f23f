// A sushi counter with two stools. The cook makes one piece at a time, and puts it on the guest's plate.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class Sushi : public BehaviourOf<ChipModel::ID_SUSHI> {
public:
    static constexpr int32_t kKinds = 10;

    struct Plate {
        int32_t Kind = -1;  // -1: no plate stands there
        int32_t Full = 0;   // 1 until the piece is eaten
    };

    void Reset();

    int32_t cookSushi_ = -1;   // the kind that is being made
    int32_t cookTarget_ = -1;  // and for which seat
    Array<Plate> sushi_{2};    // by seat

    void Render(Graphics& g, VfMapChip& mc, const Point& pos, int32_t frame) override;
    void Describe(Fields& fields) override;
};

}  // namespace tarnwick::map::building
