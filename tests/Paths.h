// Where tests find their fixtures and the programs of their own build.
#pragma once

#include <string>

namespace tarnwick {

std::string SourcePath(const std::string& inTree);  // "content/resources.txt"
std::string ProgramPath(const std::string& name);   // "demo"; in quotes, for a shell

}  // namespace tarnwick
