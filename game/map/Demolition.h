// Removes something from the airport's map: what stands on a chip, or else its top layer, with everything
// that belongs to it. Whether the player may do so is decided elsewhere.
#pragma once

#include "game/map/Words.h"

namespace tarnwick::map {

void Remove(MapChip& chip);  // closes the gap in the street, or lays floor in a courtyard
// Removes it for good: it goes back into stock, and its flights change to another gate or exit.
void Demolish(MapChip& chip);

}  // namespace tarnwick::map
