// Standard Base64 with padding and without line breaks.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::util {

class Base64 {
public:
    static String Encode(const Bytes& bytes);
    static String Encode(const String& str);  // of its UTF-8 bytes

    // Null when the text is no Base64. White space in it doesn't count.
    static Bytes Decode(const String& str);
    static Bytes Decode(const Bytes& bytes);  // the text in UTF-8
};

}  // namespace tarnwick::velto::teskel::util
