// How the game puts texts together: translation, placeholders, sums, grouped digits, columns. Screens have it
// through MyFormBase; Macro writes the sums of records.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
class TextFormat;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::form {

// The different ways to ask for a sum of money. `Style` writes it.
template <class Style>
class Sums {
public:
    static String YEN(const String& unit, int64_t value, bool comma = true) {
        return Style::WriteSum(unit, value, comma);
    }
    static String YEN(int64_t value, const String& unit, bool comma = true) {
        return YEN(unit, value, comma);
    }
    // Without this overload, a literal would be converted to the bool `comma`.
    template <size_t N>
    static String YEN(int64_t value, const char16_t (&unit)[N]) {
        return YEN(unit, value, true);
    }
    static String YEN(int64_t value, bool comma = true) { return YEN(u"G", value, comma); }
};

class Wording : public Sums<Wording> {
public:
    using TextFormat = velto::teskel::ui::TextFormat;

    // The parts of `arg`, separated by tabs, replace "<0>", "<1>" …, and are translated, too.
    static String LT(const String& text);
    static String LT(const String& text, const String& arg) { return Replace(LT(text), arg); }
    static String LT(const String& text, int64_t arg) { return LT(text, String::Of(arg)); }
    static String Replace(const String& text, const String& arg);
    static String Replace(const String& text, const String& from, const String& to) {
        return text.Replace(from, to);
    }

    // A format is only valid until the next call. The second function returns the largest format, from
    // `format` downwards, in which the text fits the width. In Japanese it returns null, because the boxes
    // were made for Japanese.
    static const TextFormat* LF(const String& format);
    static const TextFormat* LF(const String& format, const velto::teskel::ui::Graphics& g,
                                const String& text, int32_t width);

    static String Unit(int64_t value, bool comma, char16_t separator = u',');  // `comma`: in groups of three
    static String Comma(int64_t value, char16_t separator = u',') { return Unit(value, true, separator); }

    // Fills the text up at the front until it has this length.
    static String Format(const String& text, int32_t length, char16_t fill = u' ');
    static String Format(int64_t value, int32_t length, char16_t fill = u' ') {
        return Format(String::Of(value), length, fill);
    }

    // Sums and numbers as the player's language writes them; `comma` puts their digits in groups of three.
    static String WriteSum(const String& unit, int64_t value, bool comma);
    static String POINT(int64_t value, bool comma);
    static String UNI(const String& unit, int64_t value, bool comma, char16_t separator);
    static String UNI(const String& unit, int64_t value, char16_t separator) {
        return UNI(unit, value, true, separator);
    }
    static String FIXED(int64_t value);
    static String FIXED(double value, int32_t decimals);  // cut off, not rounded

    static bool IsCommonLanguage();  // one of the languages that the boxes were tested with

    // The value of a touch area: what a touch sets (`type`), and to what (`index`).
    static constexpr int32_t Tv(int32_t type, int32_t index) { return type | (index & 0xFFFF); }

protected:
    static constexpr char16_t kYenSign[] = u"\\";  // as Japanese letters show it

    static int64_t InUnit(const String& unit, int64_t value);
    // Japanese puts a word behind numbers that are counted, other languages don't. A count of ten thousands
    // becomes one of thousands there.
    static String Count(const String& unit, bool myriads, int64_t value, bool comma, char16_t separator);
};

}  // namespace tarnwick::form
