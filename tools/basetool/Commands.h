// The commands of basetool, each in a file of its own. They get exactly as many arguments as main.cpp lists
// for them, and write to standard output; any error they raise ends the program with one line about it.
#pragma once

#include <string>
#include <vector>

#include "base/Array.h"

namespace tarnwick::basetool {

using Arguments = std::vector<std::string>;

void PrintConfig(const Arguments&);
void Decode(const Arguments&);
void PrintChecksum(const Arguments&);
void Compress(const Arguments&);
void Expand(const Arguments&);
void Seal(const Arguments&);
void Open(const Arguments&);
void PrintProps(const Arguments&);

// ---- What several commands need

Bytes ReadFile(const std::string& path);
void WriteFile(const std::string& path, const Bytes& data);  // the whole file, or nothing changes
void PrintLine(const String& line);

}  // namespace tarnwick::basetool
