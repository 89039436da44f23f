/*
 * Words numbers and sums for the current language, and finds text formats that fit a width. Unit
 * groups the digits; WriteSum, POINT and Count build on it and decide whether a unit is written
 * and where. InUnit and Count also convert values between units, so a number may change before it
 * is grouped.
 */
#include "game/Wording.h"

#include <cmath>

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/ui/text/TextFormat.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::form {

using velto::teskel::ui::TextFormat;
using velto::teskel::util::Language;
using velto::teskel::util::StringUtil;
using Languages = Language::Languages;

String Wording::LT(const String& text) {
    return Language::TranslateText(text);
}

String Wording::Replace(const String& text, const String& arg) {
    return StringUtil::Replace(text, arg);
}

const TextFormat* Wording::LF(const String& format) {
    return TextFormat::Create(format);
}

// Returns null in Japanese, so callers must accept that. Otherwise the given format is tried
// first, then smaller and smaller sizes. If even the smallest is too wide, it is returned all the
// same.
const TextFormat* Wording::LF(const String& format, const velto::teskel::ui::Graphics& g, const String& text,
                              int32_t width) {
    constexpr int32_t kSmallest = 2, kLineHeight = 13;
    if (Language::Japanese()) return nullptr;
    const velto::teskel::ui::Font font = g.GetFont();
    int32_t size = font.GetHeight();
    String xRule = u"";
    if (!format.IsNull()) {
        const TextFormat* given = LF(format);
        if (font.StringWidth(given, text) <= width) return given;
        // This size has just proved too wide, so the search starts one below it.
        if (given->GetFont() != -1) size = given->GetFont() - 1;
        if (const std::vector<String> parts = format.Split(u','); parts.size() > 1) xRule = parts[1];
    }
    const TextFormat* smaller = nullptr;
    for (; size >= kSmallest; size--) {
        // The last part is half of what the size lacks to the line height: size 9 without an xRule
        // gives "9,,+2".
        smaller = LF(String::Of(size) + u"," + xRule + u",+" + String::Of((kLineHeight - size) / 2));
        if (font.StringWidth(smaller, text) <= width) break;
    }
    return smaller;
}

String Wording::Unit(int64_t value, bool comma, char16_t separator) {
    constexpr int32_t kGroup = 3;
    const String plain = String::Of(value);
    const int32_t firstDigit = value < 0 ? 1 : 0;
    if (!comma || plain.Length() - firstDigit <= kGroup) return plain;
    std::u16string grouped(plain.View());
    // Works from the right, so that the positions still to come stay valid: -1234567 becomes
    // -1234,567, then -1,234,567. The limit keeps a separator from following the minus sign.
    for (int32_t at = plain.Length() - kGroup; at > firstDigit; at -= kGroup)
        grouped.insert(static_cast<size_t>(at), 1, separator);
    return String(grouped);
}

String Wording::Format(const String& text, int32_t length, char16_t fill) {
    return StringUtil::FormatString(text, length, fill);
}

String Wording::WriteSum(const String& unit, int64_t value, bool comma) {
    if (unit == kYenSign) return Language::Japanese() ? unit + Unit(value, comma) : YEN(u"", value, comma);
    value = InUnit(unit, value);
    const Languages language = Language::GetLanguage();
    if (language == Languages::French) return Unit(value, comma, u' ') + u" " + unit;
    if (language == Languages::German) return Unit(value, comma, u'.') + u" " + unit;
    return Unit(value, comma) + unit;
}

String Wording::POINT(int64_t value, bool comma) {
    const String digits = Unit(value, comma);
    return Language::GetLanguage() == Languages::Chinese ? digits : digits + u"P";
}

String Wording::UNI(const String& unit, int64_t value, bool comma, char16_t separator) {
    return Count(unit, unit.Contains(u"万"), value, comma, separator);
}

String Wording::FIXED(int64_t value) {
    return Comma(value, Language::Japanese() ? u',' : u' ');
}

String Wording::FIXED(double value, int32_t decimals) {
    if (decimals < 1) return FIXED(ToLong(value));
    // The sign is written apart, because the whole part of -0.5 is 0 and would lose it.
    if (value < 0) return u"-" + FIXED(-value, decimals);
    const double fraction = value - std::trunc(value);
    // Zeros keep the place of the digits: 2.0625 with 4 decimals leaves 625, written as "0625".
    return FIXED(ToLong(value)) + u"." + Format(ToLong(fraction * std::pow(10, decimals)), decimals, u'0');
}

bool Wording::IsCommonLanguage() {
    // Depends on the order of Languages: one inserted before Korean would count as common.
    return Language::GetLanguage() <= Languages::Korean;
}

// If the unit is a hundred million, the value is counted in ten thousands.
int64_t Wording::InUnit(const String& unit, int64_t value) {
    constexpr int64_t kMyriad = 10'000;
    // The unit must already be translated to match. The remainder is dropped, so 123,456,789
    // becomes 12,345.
    return unit == LT(u"億") ? value / kMyriad : value;
}

String Wording::Count(const String& unit, bool myriads, int64_t value, bool comma, char16_t separator) {
    constexpr int64_t kThousandsOfMyriad = 10;
    if (Language::Japanese()) return Unit(value, comma, separator) + unit;
    // Outside Japanese the unit itself is left out. 25 ten thousands are 250 thousands, hence
    // "250k".
    return myriads ? Unit(value * kThousandsOfMyriad, comma, separator) + u"k"
                   : Unit(value, comma, separator);
}

}  // namespace tarnwick::form
