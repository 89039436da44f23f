/*
 * Slides the two leaves of the door apart in opposite directions, both from one shared frame, and
 * saves that frame with the opening flag.
 */
#include "game/map/building/terminal/Entrance.h"

#include "framework/map/data/ChipObject.h"
#include "game/game/Fields.h"
#include "game/map/building/terminal/SlidingDoor.h"

namespace tarnwick::map::building {

void Entrance::Update() {
    if (!StepDoor(opening_, frame_, TIMELENGTH) || !Part(1)) return;
    Part(0)->Offset = LeafOffset(frame_, Dir::LEFT);
    Part(1)->Offset = LeafOffset(frame_, Dir::RIGHT);
}

void Entrance::Describe(Fields& fields) {
    fields(opening_, frame_);
}

}  // namespace tarnwick::map::building
