// Texts from bytes and values. Stored texts are UTF-8; older files and some tools write Shift_JIS.
#pragma once

#include "base/Value.h"

namespace tarnwick::java::lang {

class JString {
public:
    // UTF-8, without the byte-order mark that some editors put in front.
    static String New() { return u""; }
    static String New(const String& value) { return value; }
    static String New(const Bytes& bytes);
    static String New(const Bytes& bytes, int32_t offset, int32_t length);  // keeps a byte-order mark
    // The encoding by its name, see Encoding.h.
    static String New(const Bytes& bytes, const String& encoding);
    static String New(const Bytes& bytes, int32_t offset, int32_t length, const String& encoding);

    // The general text of a value, "null" for none.
    template <class T>
    static String ValueOf(const T& value) {
        if constexpr (std::is_arithmetic_v<T>) {
            return String::Of(value);
        } else {
            return Value(value).ToString();
        }
    }
    static String ValueOf(const Array<char16_t>& units) { return ValueOf(units, 0, units.Length()); }
    static String ValueOf(const Array<char16_t>& units, int32_t offset, int32_t count);

    // Codes that Shift_JIS doesn't know become U+0000; a text that ends inside a character is an error.
    static String GetSJIS(const Bytes& bytes, int32_t offset, int32_t length);
    static char16_t GetUnicode(int32_t sjis);
};

}  // namespace tarnwick::java::lang
