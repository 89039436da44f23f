// The translations that the library carries in its code. Their rows stand in the BuiltIn….def files.
#pragma once

#include "base/teskel/util/text/language/TranslationTable.h"

namespace tarnwick::velto::teskel::util::language {

const Language::Rows& BUILTIN_TRANSLATE_TABLE();
const Language::Rows& BUILTIN_SOFTLABEL_TABLE();
const Language::Rows& BUILTIN_MULTI_LANG_TABLE();
const Language::Rows& BUILTIN_CONSOLE_TABLE();

// The first two tables above, ready for looking up. A pack has its own.
struct LibraryTexts {
    TranslationTable Texts, SoftLabels;
};
const LibraryTexts& EnglishLibrary();

}  // namespace tarnwick::velto::teskel::util::language
