// Compiles the folder content/tables into the tables that the game loads, in both languages, with the texts
// of their scripts. content/README.md teaches how it is written.
#pragma once

#include "host/files/Files.h"
#include "tools/content/Names.h"
#include "tools/content/Resources.h"

namespace tarnwick::content {

// The files of the archive "xls", by name. A SourceError tells all mistakes that were found, one a line.
std::map<std::string, host::Bytes> CompileTables(const std::filesystem::path& folder,
                                                 const std::vector<Resource>& resources);

// For other sources that name records. Afterwards these are there as in the game: ChipModel::Get(id).
Names LoadTables(const std::filesystem::path& folder, const std::vector<Resource>& resources);

}  // namespace tarnwick::content
