// Large textures with the pictures of the map. The boot screen loads those that were prepared. If the game's
// settings say so, it makes them from the folders instead, and for a developer it also writes them to files.
#pragma once

#include <cstdint>

namespace tarnwick::resource {

void LoadPreparedAtlas();  // called before any folder is loaded
// Only one season's ground and one grade of the terminal are in the textures at a time. This loads them
// before their folder is loaded.
void LoadSeasonAtlas(int32_t season);
void LoadGradeAtlas(int32_t grade);

bool NeedsAtlasStage();
void BuildAtlas();  // called after all folders are loaded

}  // namespace tarnwick::resource
