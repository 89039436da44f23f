// Makes sure that an English player never meets Japanese: asks the game's own look-up for every literal in
// the code.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace tarnwick::content {

// The complaints, each with file and line. `tree` is the folder that holds the code and "content".
std::vector<std::string> CheckTexts(const std::filesystem::path& tree);

}  // namespace tarnwick::content
