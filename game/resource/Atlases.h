// The large textures that the pictures of the map share. The boot screen loads one that was prepared, or
// where the game's settings say so builds it from the folders, and for a developer writes it down.
#pragma once

#include <cstdint>

namespace tarnwick::resource {

void LoadPreparedAtlas();  // before any folder
// Those of the ground and of the terminal take each other's place in play, before their folder is loaded.
void LoadSeasonAtlas(int32_t season);
void LoadGradeAtlas(int32_t grade);

bool NeedsAtlasStage();
void BuildAtlas();  // after all of them

}  // namespace tarnwick::resource
