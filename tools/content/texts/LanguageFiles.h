// The files by which translations reach the running game. The content tables lie in their archive once in
// each language; the English for the code's texts joins them there. From the cells in which the two languages
// differ come the templates, which give language packs their numbers.
#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "host/files/Files.h"

namespace tarnwick::content {

using NamedFiles = std::map<std::string, host::Bytes>;

// Adds the English for the code's texts, behind the lines that the tables have put into the same two files.
void AddEnglish(const std::filesystem::path& sources, NamedFiles& tables);

NamedFiles MakeTemplates(const NamedFiles& tables);  // both, and the formats of the files they name
NamedFiles CollectLanguagePacks(const std::filesystem::path& sources);  // what the folder "languages" holds
// Tries each pack as the game will load it. An error names the packs that it would refuse, and why.
void CheckLanguagePacks(const NamedFiles& packs, const NamedFiles& tables, const NamedFiles& templates);
NamedFiles MakePairPacks();  // the library's few texts that no pack has to translate

}  // namespace tarnwick::content
