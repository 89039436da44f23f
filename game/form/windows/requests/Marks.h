// What the board and the window of a request both show of it.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::requests {

// A red band over its picture, if it is the one that the player has taken on.
void DrawAttempted(Graphics& g, const data::QuestData& quest, int32_t x, int32_t y, int32_t width);
void DrawFulfilled(Graphics& g, int32_t right, int32_t y);

// Asks for a fair, and lets the player choose which one.
bool PlansFair(const data::QuestData& quest);
Ref<SubForm> MakeFairChoice(data::QuestData& quest);

}  // namespace tarnwick::form::requests
