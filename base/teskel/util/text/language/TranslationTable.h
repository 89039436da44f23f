// Source texts and their translations. A table of texts finds its sources in the spellings that callers use:
// with colours in either notation, with or without closing tags and position.
#pragma once

#include <unordered_map>

#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::util::language {

using TranslationTable = std::unordered_map<String, String>;

// The first row of a source holds. With `yen`, a backslash becomes the sign that Japanese fonts show for it.
TranslationTable MakeTextTable(const Language::Rows& rows, bool yen);
TranslationTable MakeSoftLabelTable(const Language::Rows& rows);

String Find(const TranslationTable& table, const String& source);      // null when it isn't there
String FindText(const TranslationTable& table, const String& source);  // however it writes its colours

String WithYen(const String& text);
String WithSmallColorTags(const String& text);  // "<co=00FF00>" as tables hold it

}  // namespace tarnwick::velto::teskel::util::language
