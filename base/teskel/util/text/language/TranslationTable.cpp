/*
 * Turns rows of source and translation into lookup tables and finds texts in them. A colour can be
 * written in hex or as three decimal numbers, so a source is entered under several spellings, and
 * FindText tries the hex one if the text as given isn't there. ChangeColors does the walking for
 * these conversions, and AdjustMacroScope closes tags that a text leaves open.
 */
#include "base/teskel/util/text/language/TranslationTable.h"

#include "base/java/lang/JInteger.h"
#include "base/teskel/util/text/StringUtil.h"
#include "base/teskel/util/text/language/Scanner.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

using java::lang::JInteger;

constexpr int32_t kHexDigits = 6;

// The text with the value of each colour tag as `change` answers it.
String ChangeColors(const String& text, String (*change)(const String& value)) {
    const String open = u"<co=";
    std::u16string changed;
    int32_t done = 0;
    // The search goes on from the closing bracket, so a changed value isn't read again. A tag
    // without that bracket ends the loop, and the rest of the text stays as it is.
    for (int32_t tag = text.IndexOf(open); tag >= 0; tag = text.IndexOf(open, done)) {
        const int32_t start = tag + open.Length(), end = text.IndexOf(u'>', start);
        if (end < 0) break;
        changed += text.Substring(done, start - done).View();
        changed += change(text.Substring(start, end - start)).View();
        done = end;
    }
    return done == 0 ? text : String(changed) + text.Substring(done);
}

String SmallValue(const String& value) {
    const auto fits = [](char16_t c) { return IsDigit(c) || (c >= u'A' && c <= u'Z'); };
    return std::ranges::all_of(value.View(), fits) ? value.ToLower() : value;
}

// 255,128,0 becomes ff8000. What isn't three numbers of at least 0 comes back unchanged, so a hex
// value passes through.
String HexValue(const String& value) {
    const std::vector<String> parts = value.Split(u',');
    if (parts.size() != 3) return value;
    String hex = u"";
    for (const String& part : parts) {
        const auto channel = TryParseInt(part);
        if (!channel || *channel < 0) return value;
        hex = hex + StringUtil::FormatString(JInteger::ToHexString(*channel), 2, u'0');
    }
    return hex;
}

// ff8000 becomes 255,128,0, and digits after the sixth are dropped. Capitals don't count as hex
// here, so the value must have gone through SmallValue first.
String DecimalValue(const String& value) {
    const auto isHex = [](char16_t c) { return IsDigit(c) || (c >= u'a' && c <= u'f'); };
    if (value.Length() < kHexDigits || !std::ranges::all_of(value.View(), isHex)) return value;
    const auto channel = [&](int32_t at) { return JInteger::ParseInt(value.Substring(at, 2), 16); };
    return StringUtil::Join(u",", channel(0), channel(2), channel(4));
}

String WithoutPosition(const String& text) {
    return text.Substring(PositionTag(text).Length());
}

}  // namespace

TranslationTable MakeTextTable(const Language::Rows& rows, bool yen) {
    TranslationTable table;
    for (const std::vector<String>& row : rows) {
        if (row.size() < 2) continue;
        String source = WithoutPosition(ChangeColors(WithSmallColorTags(row[0]), HexValue));
        String text = WithoutPosition(row[1]);
        if (text != row[1]) text = Language::AdjustMacroScope(text);
        if (yen) source = WithYen(source), text = WithYen(text);

        const String decimal = ChangeColors(Language::AdjustMacroScope(source), DecimalValue);
        // The full-width tilde and the wave dash are used for the same sign in Japanese text, so
        // both are entered. try_emplace keeps what is there, so of two rows with the same source
        // the first counts.
        for (const String& spelling : {source, decimal, decimal.Replace(u"\uFF5E", u"\u301C")})
            table.try_emplace(spelling, text);
    }
    return table;
}

TranslationTable MakeSoftLabelTable(const Language::Rows& rows) {
    TranslationTable table;
    for (const std::vector<String>& row : rows)
        if (row.size() >= 2) table.try_emplace(WithYen(row[0]), WithYen(row[1]));
    return table;
}

String Find(const TranslationTable& table, const String& source) {
    const auto found = table.find(source);
    // Null, not empty, means not found, so an empty translation still counts as one.
    return found == table.end() ? String() : found->second;
}

String FindText(const TranslationTable& table, const String& source) {
    const String found = Find(table, source);
    return found.IsNull() ? Find(table, ChangeColors(source, HexValue)) : found;
}

String WithYen(const String& text) {
    return text.Replace(u"\\", u"¥");
}

String WithSmallColorTags(const String& text) {
    return ChangeColors(text, SmallValue);
}

}  // namespace language

String Language::AdjustMacroScope(const String& text) {
    static const std::pair<String, String> kScopes[] = {
        {u"<co=", u"</co>"}, {u"<si=", u"</si>"}, {u"<st=", u"</st>"}};
    std::vector<String> missing;
    // An end tag cancels the nearest open tag of its kind, and one without a partner is ignored.
    // What remains is appended in the order of opening: an open co and then an open si give the
    // end of co, then that of si.
    for (int32_t at = text.IndexOf(u'<'); at >= 0; at = text.IndexOf(u'<', at + 1)) {
        const String rest = text.Substring(at);
        for (const auto& [open, close] : kScopes) {
            if (rest.StartsWith(open)) missing.push_back(close);
            if (!rest.StartsWith(close)) continue;
            const auto last = std::find(missing.rbegin(), missing.rend(), close);
            if (last != missing.rend()) missing.erase(std::next(last).base());
        }
    }
    String closed = text;
    for (const String& close : missing)
        closed = closed + close;
    return closed;
}

}  // namespace tarnwick::velto::teskel::util
