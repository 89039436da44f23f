// Turns the whole folder of sources into the content that ships with the game. Archives whose sources are the
// same as last time stay as they are.
#pragma once

#include "tools/content/Source.h"

namespace tarnwick::content {

// Returns how many archives were made. Sources with errors leave their archive as it was. `only` may name
// the archives that are wanted.
int32_t Build(const std::filesystem::path& sources, const std::filesystem::path& output,
              const std::vector<std::string>& only = {});

}  // namespace tarnwick::content
