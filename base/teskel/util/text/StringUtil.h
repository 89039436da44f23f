// The text toolbox: filling placeholders, splitting lines of data, columns of fixed width, and texts from
// bytes whose encoding nobody wrote down.
#pragma once

#include "base/Array.h"

namespace tarnwick::java::io {
class InputStream;
}

namespace tarnwick::velto::teskel::util {

class JarInflater;

class StringUtil {
public:
    // While on, filling "<0>さん" with a name that ends in "さん" keeps only one of the two.
    static inline bool SanSanRemove = false;

    // Fills "<0>", "<1>" … with the translated, tab-separated parts of `args`; without any they stay.
    static String Replace(const String& value, const String& args);
    // Every occurrence; what was put in is not searched again. A null argument changes nothing.
    static String Replace(const String& value, const String& oldStr, const String& newStr);

    // `trim` drops spaces and control characters around each part. With `escape`, a separator behind a
    // backslash belongs to the part, and escapes are resolved.
    static Array<String> Split(String text, const String& sep, bool trim, bool excludeZeroLength,
                               bool escape);
    static Array<String> Split(const String& text, const String& sep, bool zeroSkip = false) {
        return Split(text, sep, true, zeroSkip, false);
    }
    static Array<int32_t> SplitIntegers(const String& src, const String& sep);
    static String Escape(const String& text);  // "\t", "\n" and "\\"; other escapes vanish

    // The texts of all elements, those of arrays one by one; a null text leaves only its separator.
    template <class... Args>
    static String Join(const String& sep, const Args&... args) {
        std::u16string joined;
        (Append(joined, sep, args), ...);
        return String(joined);
    }

    // Widths count the bytes of the text in UTF-8: a Japanese character is three wide. `left` puts the text
    // left and the filling behind it.
    static String FormatString(const String& value, int32_t len, char16_t padding = u' ', bool left = false);
    static String FormatString(int64_t value, int32_t len, char16_t padding = u' ', bool left = false) {
        return FormatString(String::Of(value), len, padding, left);
    }
    static String Format(int64_t value, int32_t len, char16_t padding = u' ', bool left = false) {
        return FormatString(String::Of(value), len, padding, left);
    }
    static String ToWideString(const String& text);  // Latin letters, digits and signs in full width

    // The lines of a text file, untrimmed; null when the pack has no such file.
    static Array<String> LoadStringArray(java::io::InputStream& stream, bool zeroSkip = false);
    static Array<String> LoadStringArray(JarInflater& jar, const String& fileName, bool zeroSkip = false);

    // "UTF-8" (also for plain ASCII), "Shift_JIS", "UTF-16" or "JIS"; null when the bytes are no text.
    static String GetCode(const Bytes& bytes);
    // The text in its detected encoding, else read as UTF-8.
    static String GetString(const Bytes& bytes);

private:
    template <class T>
    static void Append(std::u16string& joined, const String& sep, const T& element) {
        if constexpr (std::is_arithmetic_v<T>) {
            Append(joined, sep, String::Of(element));
        } else {
            if (!joined.empty()) joined += sep.View();
            joined += String(element).ViewOrEmpty();
        }
    }
    template <class T>
    static void Append(std::u16string& joined, const String& sep, const Array<T>& elements) {
        for (const T& element : elements)
            Append(joined, sep, element);
    }
};

}  // namespace tarnwick::velto::teskel::util
