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
void PrintDate(const Arguments&);
void PrintRandom(const Arguments&);
void Ease(const Arguments&);
void PrintChecksum(const Arguments&);
void Compress(const Arguments&);
void Expand(const Arguments&);
void Seal(const Arguments&);
void Open(const Arguments&);
void PrintProps(const Arguments&);

// ---- What several commands need

struct WrongUse {};  // raised for arguments that make no sense: the program shows how to use it

int64_t ToNumber(const std::string& argument);
Bytes ReadFile(const std::string& path);
void WriteFile(const std::string& path, const Bytes& data);  // the whole file, or nothing changes
void PrintLine(const String& line);

}  // namespace tarnwick::basetool
