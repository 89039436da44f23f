// Taking something off the airport's map: what stands on a chip, or else its top layer, with all that belongs
// to it. Who may do so is another's question.
#pragma once

#include "game/map/Words.h"

namespace tarnwick::map {

void Remove(MapChip& chip);    // the street closes its gap, and a courtyard is floored
void Demolish(MapChip& chip);  // for good: back into stock, and its flights to another door

}  // namespace tarnwick::map
