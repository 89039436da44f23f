/*
 * Moves the door and the barrier in each update, each with its own flag, frame and length. The
 * door slides by an offset, while the barrier only changes its picture.
 */
#include "game/map/building/terminal/BoardingGate.h"

#include "framework/map/data/ChipObject.h"
#include "game/game/Fields.h"
#include "game/map/building/terminal/SlidingDoor.h"

namespace tarnwick::map::building {
namespace {

constexpr int32_t kDoor = 1, kBarrier = 2;  // among the moving parts
constexpr int32_t kBarrierShut = 3, kBarrierOpen = 4;

}  // namespace

void BoardingGate::Update() {
    // Stepping comes first in the condition, so the door's state advances even without a part to
    // move.
    if (StepDoor(doorOpening_, doorFrame_, DOORTIMELENGTH) && Part(kDoor))
        Part(kDoor)->Offset = LeafOffset(doorFrame_, Dir::LEFT);
    if (StepDoor(gateOpening_, gateFrame_, GATETIMELENGTH) && Part(kBarrier))
        Part(kBarrier)->Frame = gateFrame_ == 0 ? kBarrierShut : kBarrierOpen;
}

void BoardingGate::Describe(Fields& fields) {
    fields(doorOpening_, doorFrame_);
}

}  // namespace tarnwick::map::building
