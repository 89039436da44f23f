// The large textures that the pictures of the map share. The boot screen loads one that was prepared, or
// where the game's settings say so builds it from the folders, and for a developer writes it down.
#pragma once

namespace tarnwick::form::boot {

void LoadPreparedAtlas();  // before any folder

bool NeedsAtlasStage();
void BuildAtlas();  // after all of them

}  // namespace tarnwick::form::boot
