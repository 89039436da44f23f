// Where tests find their fixtures. The programs of their own build they start by name.
#pragma once

#include <string>

namespace tarnwick {

std::string SourcePath(const std::string& inTree);  // "content/resources.txt"

}  // namespace tarnwick
