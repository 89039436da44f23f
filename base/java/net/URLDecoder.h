#pragma once

#include "base/String.h"

namespace tarnwick::java::net {

// Reads percent-encoded text. A "%" without two hexadecimal digits is a FormatException.
class URLDecoder {
public:
    static String Decode(const String& s, const String& encoding = u"UTF-8");
};

}  // namespace tarnwick::java::net
