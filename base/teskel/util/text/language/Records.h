// A language pack is a list of numbered translations. What the numbers mean stands in the template, which
// ships with the game: for each the data file, the places in it, and the text that is there. This reads the
// two.
//
//     template                             pack
//     17,airlines,1-2&4-2,Bluebell Air     "@language","fr-FR"
//     18,talk,0-1,Good morning!            "#00017","Air Clochette"
//     ,,,A second line of 18               "#00018","=MID(#00017,1,3)&' Marais'"
#pragma once

#include <map>

#include "base/teskel/util/text/language/Scanner.h"

namespace tarnwick::velto::teskel::util::language {

// The "file" of the library's own texts.
inline constexpr char16_t kLibraryFile[] = u"lib.language";

struct Position {
    int32_t Line, Segment;  // from 0
};

struct LangPackRecord {
    int32_t Id = 0;
    String File;  // in small letters, without extension
    std::vector<Position> Positions;
    std::vector<String> From;  // the segments that stand there
    std::vector<String> To;    // those that take their place; none: not translated

    // While a pack is optimised
    bool RefOther = false;                      // another pack has lent the translation
    const LangPackRecord* RefRecord = nullptr;  // whose translation this one follows
};
using Records = std::map<int32_t, LangPackRecord>;  // by id

struct TemplateLine {
    String Id;  // empty: one more line of the record before
    String File, Positions, Text;
};
TemplateLine ReadTemplateLine(Scanner& text);

struct Template {
    Records ById;
    std::vector<int32_t> Order;  // of the ids in the text
};
Template ReadTemplate(const String& templateSource);

struct PackLine {
    String Key, Value;  // without the quotes around them

    std::optional<int32_t> RecordId() const;
};
// A line without a comma becomes part of the next one's key; when there is none it is an error.
PackLine ReadPackLine(Scanner& text);
String Unquoted(const String& field);
String LanguageCode(const String& value);  // of a header: letters and dashes

// The records of a pack as they stand, without a template.
Records ReadLangPackRecords(const String& langSource);

// Puts the texts in the place of the references "=#17" and the macros "=MID(#17,1,-1)&'2'".
void ResolveExpressions(Records& records);

// No translation comes near these. They keep a pack from making a lot out of little.
inline constexpr size_t kMaxRecordLines = 64;
inline constexpr int64_t kMaxTotalLength = 8 << 20;  // of all its texts
inline int32_t MaxLineLength(const LangPackRecord& record) {
    return 4096 + 2 * record.From[0].Length();
}

// An error for whoever wrote the pack: "#17 is not a text of this game.", and with the English for those who
// don't know the numbers "#17 (Bluebell Air) is too long."
[[noreturn]] void Refuse(int32_t id, const String& why);
[[noreturn]] void Refuse(const LangPackRecord& record, const String& why);

}  // namespace tarnwick::velto::teskel::util::language
