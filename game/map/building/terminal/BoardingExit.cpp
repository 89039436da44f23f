/*
 * Saves and loads the exit's one field, its flight count.
 */
#include "game/map/building/terminal/BoardingExit.h"

#include "game/game/Fields.h"

namespace tarnwick::map::building {

void BoardingExit::Describe(Fields& fields) {
    fields(count_);
}

}  // namespace tarnwick::map::building
