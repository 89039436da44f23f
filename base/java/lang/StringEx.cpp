/*
 * Carries out the string operations that need more than a plain call on String: checked access,
 * searches from a position, hashing, comparison without regard to capitals, and encoding.
 */
#include "base/java/lang/StringEx.h"

#include "base/java/lang/Encoding.h"

namespace tarnwick::java::lang {

char16_t StringEx::CharAt(const String& str, int32_t index) {
    if (index < 0 || index >= str.Length())
        throw ArgumentOutOfRangeException(u"character " + String::Of(index) + u" of " +
                                          String::Of(str.Length()));
    return str[index];
}

// Null and empty texts both give 0. The order of the units counts: "ab" is 31 * 97 + 98 = 3105,
// "ba" is 3135.
int32_t StringEx::HashCode(const String& str) {
    int32_t hash = 0;
    for (const char16_t unit : str.ViewOrEmpty())
        hash = 31 * hash + unit;
    return hash;
}

int32_t StringEx::LastIndexOf(const String& str, char16_t ch, int32_t fromIndex) {
    if (str.Length() == 0) return -1;
    if (fromIndex < 0 || fromIndex >= str.Length())
        throw ArgumentOutOfRangeException(u"start of search " + String::Of(fromIndex));
    // Cutting behind fromIndex makes the last match in the piece the last one at or before
    // fromIndex. For "abcabc" and 3 the piece is "abca", and 'a' is found at 3. The piece starts
    // at 0, so its positions hold for the whole text.
    return str.Substring(0, fromIndex + 1).LastIndexOf(ch);
}

bool StringEx::StartsWith(const String& str, const String& prefix, int32_t toffset) {
    // An empty prefix matches at every toffset, even past the end, because this comes before the
    // position is looked at.
    if (prefix.Length() == 0) return true;
    if (toffset >= str.Length()) return false;
    return str.Substring(toffset).StartsWith(prefix);
}

bool StringEx::EqualsIgnoreCase(const String& str, const String& anotherString) {
    if (str.IsNull() || anotherString.IsNull()) return str.IsNull() && anotherString.IsNull();
    const auto same = [](char16_t a, char16_t b) { return a == b || ToLower(a) == ToLower(b); };
    return std::ranges::equal(str.View(), anotherString.View(), same);
}

Bytes StringEx::GetBytes(const String& str, const String& encoding) {
    return str.IsNull() ? Bytes() : Encode(str, encoding);
}

}  // namespace tarnwick::java::lang
