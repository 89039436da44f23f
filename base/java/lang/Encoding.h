// Texts as bytes in an encoding that is known by its name: "UTF-8", "Shift_JIS", "UTF-16", "ASCII" and, for
// reading only, "JIS". Capitals don't matter; another name is an argument error.
#pragma once

#include "base/Array.h"

namespace tarnwick::java::lang {

// What the encoding can't stand for becomes U+FFFD; in Shift_JIS U+0000, and a text that ends inside a
// character is an error.
String Decode(std::span<const uint8_t> bytes, const String& encoding);
// What the encoding can't stand for becomes a question mark.
Bytes Encode(const String& text, const String& encoding);

// The character of one Shift_JIS code, 0 when there is none.
char16_t ShiftJisCharacter(int32_t code);

}  // namespace tarnwick::java::lang
