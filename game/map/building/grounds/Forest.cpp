/*
 * Saves and loads the forest's four fields in one fixed order.
 */
#include "game/map/building/grounds/Forest.h"

#include "game/game/Fields.h"

namespace tarnwick::map::building {

void Forest::Describe(Fields& fields) {
    fields(develop_, offset_, cuttingFrame_, shake_);
}

}  // namespace tarnwick::map::building
