// The device hands a list of texts over as one text: each element in quotes, with a comma between them. A
// backslash stands before every comma, "&", "@" and backslash of an element. A null element is written as
// nothing at all.
//
//     GetString({u"a,b", u"", nullptr})    "a\,b","",
//
// Between the lists of a list of them stands "&", and "@" one level further out.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::native::util {

class StringUtil {
public:
    // Null stands for a null list.
    static String GetString(const Array<String>& list);
    static String GetString(const Array<Array<String>>& lists);
    static String GetString(const Array<Array<Array<String>>>& lists);
    static Array<String> GetStrArray(const String& text);
    static Array<Array<String>> GetStrArray2(const String& text);
    static Array<Array<Array<String>>> GetStrArray3(const String& text);

    // One element.
    static String Escape(const String& text);
    static String Unescape(const String& text);

    // Cuts at every separator that has no backslash before it; there is always one piece more than cuts.
    static Array<String> Split(const String& text, char16_t separator);
};

}  // namespace tarnwick::velto::teskel::native::util
