// The boards around the main menu: what is in stock, who comes by, the next flights, the laboratories' work.
// A touch on one opens its window in the menu's place.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::main_menu {

void PrepareBoards(SubForm& w);
void DrawBoards(SubForm& w, Graphics& g);

}  // namespace tarnwick::form::main_menu
