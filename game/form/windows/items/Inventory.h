// What the player owns, in the tabs of dataTable_: the first has all rows, and each other the very same packs
// of one kind. qPage_ is the tab of the last update. While item_ is being used, mode_ lays a little scene
// over the list, whose time is frame_.
#pragma once

#include "game/form/windows/shared/Lines.h"

namespace tarnwick::form::inventory {

enum Mode : int32_t { kList = 0, kOpening = 1, kCalling = 4 };

// Rows follow the stock, but stay when nothing of them is left.
void Recount(SubForm& w);
void List(SubForm& w, data::ItemData& item);  // unless they have their row
void List(SubForm& w, const game::Parts& parts);

// ---- Boxes, and the item that improves facilities (Unpacking.cpp)
void BeginOpening(SubForm& w, data::ItemData& item);
void UpdateOpening(SubForm& w);
void DrawOpening(SubForm& w, Graphics& g, const WindowInfo& window);

// ---- The telephone (PhoneCall.cpp)
void BeginCall(SubForm& w, data::ItemData& phone);
void UpdateCall(SubForm& w);
void DrawCall(SubForm& w, Graphics& g, const WindowInfo& window);

}  // namespace tarnwick::form::inventory
