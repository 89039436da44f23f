// Reads a text from left to right. The files of the languages have a handful of small, fixed patterns, and
// this is all that it takes to match them.
#pragma once

#include <optional>

#include "base/String.h"

namespace tarnwick::velto::teskel::util::language {

inline bool IsDigit(char16_t c) {
    return c >= u'0' && c <= u'9';
}
inline bool IsSmallLetter(char16_t c) {
    return c >= u'a' && c <= u'z';
}
inline bool IsLetter(char16_t c) {
    return IsSmallLetter(c) || (c >= u'A' && c <= u'Z');
}

class Scanner {
public:
    explicit Scanner(String text) : rest_(std::move(text)) {}

    bool AtEnd() const { return rest_.IsNullOrEmpty(); }
    const String& Rest() const { return rest_; }

    bool Accept(const String& word);  // takes it if it comes next
    Scanner& SkipBlanks();
    // What stands before the next `end`, which is taken too. Without one nothing is taken, and the result is
    // null.
    String Until(char16_t end);
    String Line();  // up to a line feed or the end
    String While(bool (*fits)(char16_t));

private:
    String Take(int32_t length, int32_t skip = 0);

    String rest_;
};

std::optional<int32_t> TryParseInt(const String& text);  // decimal, with a sign and blanks around it
String Only(const String& text, bool (*fits)(char16_t));
String TrimAny(const String& text, std::u16string_view characters);
String Join(const std::vector<String>& parts, char16_t separator);

String WithoutCountry(const String& code);       // "pt" of "pt-BR"
String PositionTag(const String& text);          // the "<po=…>" with which it begins; else empty
String WithoutPositionTags(const String& text);  // opening and closing ones, wherever they stand
String WithBreakTags(const String& text);        // "<br>" for each line break

}  // namespace tarnwick::velto::teskel::util::language
