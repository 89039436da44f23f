// What the board and the window of a request both show of it.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::requests {

// A red band over the picture of the request that the player has taken on.
void DrawAttempted(Graphics& g, const data::QuestData& quest, int32_t x, int32_t y, int32_t width);
void DrawFulfilled(Graphics& g, int32_t right, int32_t y);

// Opens the question for a fair, where the player chooses which one.
bool PlansFair(const data::QuestData& quest);
Ref<SubForm> MakeFairChoice(data::QuestData& quest);

}  // namespace tarnwick::form::requests
