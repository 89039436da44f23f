// What building and moving do to the airport, apart from the screen on which the player asks for it. None of
// these tests whether it may be done, or takes money. The play screen uses them, and so do the trials that
// run without it. Demolishing is in game/map/Demolition.h.
#pragma once

#include "game/form/play/build/Verdict.h"
#include "game/map/Demolition.h"

namespace tarnwick::form::build {

// Does what the verdict says, and nothing else.
MapChip& CarryOut(const Placing& placing, const Verdict& verdict);
void CarryOut(const Filling& filling, const Verdict& verdict);

MapChip& Erect(const Placing& placing);  // a new facility, with its name and number; the work on it begins
// The model may be the facility's indoor or outdoor form, which is then built in its place.
MapChip& Move(const Placing& placing);
void Move(RunWay& runway, int32_t pattern, const Location& end);

void PrepareGround(const Placing& placing);
// Gives it the name and number that it had in stock, or the lowest free number.
void GiveNameAndNumber(Building& facility);
void ClearLand(const Rect& strip);  // clears wilderness, which belongs to the player from now on

}  // namespace tarnwick::form::build
