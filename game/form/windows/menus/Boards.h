// The boards around the main menu: what is in stock, who comes by, the next flights, the laboratories' work.
// A touch on one opens its window in the menu's place.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::main_menu {

struct State {
    int32_t nextDeparture = -1, nextArrival = -1;  // places in the timetables
    Ints regulars;                                 // characters
    bool isGroupOpen = false;                      // in the menu, at its last update
};

void PrepareBoards(SubForm& w, State& state);
void DrawBoards(const SubForm& w, const State& state, Graphics& g);

}  // namespace tarnwick::form::main_menu
