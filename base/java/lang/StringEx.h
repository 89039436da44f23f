// String operations that take positions as begin and end, and texts that may be null where callers rely on
// it.
#pragma once

#include "base/Array.h"

namespace tarnwick::java::lang {

class StringEx {
public:
    static int32_t Length(const String& str) { return str.IsNull() ? 0 : str.Length(); }
    static char16_t CharAt(const String& str, int32_t index);
    static String SubstringJ(const String& str, int32_t beginIndex) { return str.Substring(beginIndex); }
    static String SubstringJ(const String& str, int32_t beginIndex, int32_t endIndex) {
        return str.Substring(beginIndex, endIndex - beginIndex);
    }

    static int32_t IndexOf(const String& str, char16_t ch, int32_t fromIndex = 0) {
        return str.IndexOf(ch, fromIndex);
    }
    static int32_t LastIndexOf(const String& str, char16_t ch) { return str.LastIndexOf(ch); }
    static int32_t LastIndexOf(const String& str, char16_t ch, int32_t fromIndex);
    // Whether `prefix` stands at `toffset`.
    static bool StartsWith(const String& str, const String& prefix, int32_t toffset);

    static bool EqualsIgnoreCase(const String& str, const String& anotherString);
    static int32_t HashCode(const String& str);  // the same in every build, so that files may hold it
    static String ToLowerCase(const String& str) { return str.ToLower(); }
    static String ToUpperCase(const String& str) { return str.ToUpper(); }

    static Bytes GetBytes(const String& str, const String& encoding = u"UTF-8");  // null for null
};

}  // namespace tarnwick::java::lang
