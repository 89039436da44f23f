// Pictures of what is in a map folder, drawn by the game's own code: a whole map, or one model with its plan
// laid over it.
#pragma once

#include <filesystem>
#include <string>

#include "tools/content/Canvas.h"

namespace tarnwick::content {

// `name` is a map of the folder or one of its models; a negative `frame` is the model's usual one. The
// archives that it takes are first brought up to date in `output`.
Canvas DrawFromMapFolder(const std::filesystem::path& sources, const std::filesystem::path& output,
                         const std::string& folder, const std::string& name, int32_t frame);

}  // namespace tarnwick::content
