// How the game puts texts together: translation, placeholders, sums, grouped digits, columns. Screens have it
// through MyFormBase; Macro writes the sums of records.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
class TextFormat;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::form {

// A sum of money in each form in which one may be asked for. `Style` writes it.
template <class Style>
class Sums {
public:
    static String YEN(const String& unit, int64_t value, bool comma = true) {
        return Style::WriteSum(unit, value, comma);
    }
    static String YEN(int64_t value, const String& unit, bool comma = true) {
        return YEN(unit, value, comma);
    }
    // A literal would be taken for the flag.
    template <size_t N>
    static String YEN(int64_t value, const char16_t (&unit)[N]) {
        return YEN(unit, value, true);
    }
    static String YEN(int64_t value, bool comma = true) { return YEN(u"G", value, comma); }
};

class Wording : public Sums<Wording> {
public:
    using TextFormat = velto::teskel::ui::TextFormat;

    // The tab-separated parts of `arg` fill "<0>", "<1>" …, and are translated too.
    static String LT(const String& text);
    static String LT(const String& text, const String& arg) { return Replace(LT(text), arg); }
    static String LT(const String& text, int64_t arg) { return LT(text, String::Of(arg)); }
    static String Replace(const String& text, const String& arg);
    static String Replace(const String& text, const String& from, const String& to) {
        return text.Replace(from, to);
    }

    // Formats are good until the next one is asked for. The second is the largest, from `format` down, in
    // which the text fits the width; it is null in Japanese, for which the boxes were made.
    static const TextFormat* LF(const String& format);
    static const TextFormat* LF(const String& format, const velto::teskel::ui::Graphics& g,
                                const String& text, int32_t width);

    static String Unit(int64_t value, bool comma, char16_t separator = u',');  // `comma`: in groups of three
    static String Comma(int64_t value, char16_t separator = u',') { return Unit(value, true, separator); }

    // Filled from the left.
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

    static bool IsCommonLanguage();  // one of those that the boxes were tried with

    // The value of a touch area: what it sets, and to what.
    static constexpr int32_t Tv(int32_t type, int32_t index) { return type | (index & 0xFFFF); }

protected:
    static constexpr char16_t kYenSign[] = u"\\";  // as Japanese letters show it

    static int64_t InUnit(const String& unit, int64_t value);
    // Only Japanese has counters behind its numbers. A count of myriads becomes one of thousands elsewhere.
    static String Count(const String& unit, bool myriads, int64_t value, bool comma, char16_t separator);
};

}  // namespace tarnwick::form
