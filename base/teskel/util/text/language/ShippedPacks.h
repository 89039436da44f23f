// The language packs that ship with the game, in an archive of their own. The game lists and loads them, and
// the compiler of its content tries each one before it goes into that archive.
#pragma once

#include "base/teskel/util/text/language/LanguagePack.h"

namespace tarnwick::velto::teskel::util::language {

// The choice is stored by this name, which must be told from the place of a player's own pack.
bool IsPackName(const String& name);

// A pack may come as two files: its own translations, and those that were copied from another game's.
void AddPacks(const JarInflater& archive, std::vector<Language::PackFiles>& packs);

// `files` is that of PackFiles.
std::shared_ptr<LanguagePack> ReadPack(const JarInflater& archive, const String& files,
                                       const ReadText& read = ReadNeededAsset);

}  // namespace tarnwick::velto::teskel::util::language
