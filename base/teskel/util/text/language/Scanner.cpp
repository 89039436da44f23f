/*
 * Reads by cutting: the methods find a length and hand it to Take, which returns that much and
 * shortens rest_. A pattern that doesn't fit leaves the text as it was and shows in the result, as
 * false, null or empty. The free functions work on whole strings and return new ones.
 */
#include "base/teskel/util/text/language/Scanner.h"

#include <algorithm>
#include <charconv>

namespace tarnwick::velto::teskel::util::language {

bool Scanner::Accept(const String& word) {
    if (!rest_.StartsWith(word)) return false;
    Take(word.Length());
    return true;
}

Scanner& Scanner::SkipBlanks() {
    While([](char16_t c) { return c == u' ' || (c >= u'\t' && c <= u'\r') || c == u'\u3000'; });
    return *this;
}

String Scanner::Until(char16_t end) {
    const int32_t at = rest_.IndexOf(end);
    // "17,airlines" with a comma as the end returns "17" and leaves "airlines". A comma in front
    // gives an empty string and not null, which tells a line without an id from a text without a
    // comma.
    return at < 0 ? String() : Take(at, 1);
}

String Scanner::Line() {
    const String line = Until(u'\n');
    // Taking the rest when no line feed is left brings the scanner to AtEnd, so loops over lines
    // come to an end.
    return line.IsNull() ? Take(rest_.Length()) : line;
}

String Scanner::While(bool (*fits)(char16_t)) {
    const std::u16string_view rest = rest_.View();
    return Take(static_cast<int32_t>(std::ranges::find_if_not(rest, fits) - rest.begin()));
}

String Scanner::Take(int32_t length, int32_t skip) {
    String taken = rest_.Substring(0, length);
    rest_ = rest_.Substring(length + skip);
    return taken;
}

std::optional<int32_t> TryParseInt(const String& text) {
    const std::string digits = text.Trim().ToUtf8();
    const char* end = digits.data() + digits.size();
    // std::from_chars accepts no plus sign, so it is skipped here; "+-5" is left whole and fails.
    // Numbers out of range and leftover characters, as in "12a", give nullopt too.
    const bool plus = digits.starts_with('+') && !digits.starts_with("+-");
    int32_t number = 0;
    const auto [stop, error] = std::from_chars(digits.data() + (plus ? 1 : 0), end, number);
    if (error != std::errc() || stop != end) return std::nullopt;
    return number;
}

String Only(const String& text, bool (*fits)(char16_t)) {
    std::u16string kept;
    std::ranges::copy_if(text.View(), std::back_inserter(kept), fits);
    return String(kept);
}

String TrimAny(const String& text, std::u16string_view characters) {
    const size_t first = text.View().find_first_not_of(characters);
    if (first == std::u16string_view::npos) return u"";
    const size_t last = text.View().find_last_not_of(characters);
    return text.Substring(static_cast<int32_t>(first), static_cast<int32_t>(last - first + 1));
}

String Join(const std::vector<String>& parts, char16_t separator) {
    std::u16string joined;
    for (const String& part : parts)
        joined.append(part.View()).push_back(separator);
    if (!joined.empty()) joined.pop_back();
    return String(joined);
}

String WithoutCountry(const String& code) {
    const int32_t dash = code.IndexOf(u'-');
    return dash < 0 ? code : code.Substring(0, dash);
}

String PositionTag(const String& text) {
    // For an unclosed tag IndexOf gives -1, so the length is 0 and the result empty.
    return text.Substring(0, text.StartsWith(u"<po=") ? text.IndexOf(u'>') + 1 : 0);
}

String WithoutPositionTags(const String& text) {
    String rest = text.Replace(u"</po>", u"");
    for (int32_t at = rest.IndexOf(u"<po="); at >= 0; at = rest.IndexOf(u"<po=", at)) {
        const String tag = PositionTag(rest.Substring(at));
        // Without this an unclosed tag would be found at the same place for ever.
        if (tag.IsNullOrEmpty()) break;
        rest = rest.Substring(0, at) + rest.Substring(at + tag.Length());
    }
    return rest;
}

String WithBreakTags(const String& text) {
    // The pair goes first, or a carriage return would stay in front of the tag.
    return text.Replace(u"\r\n", u"<br>").Replace(u"\n", u"<br>");
}

}  // namespace tarnwick::velto::teskel::util::language
