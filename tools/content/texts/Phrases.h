// Where the lines of a Japanese text end.
#pragma once

#include "base/String.h"

namespace tarnwick::content {

// The game breaks a Japanese line after any letter. This ends the lines of a text where a reader would pause,
// so that no word is torn apart. A line has room for so many Japanese letters. A text with line breaks of its
// own stays as it is.
String EndLinesAtPhrases(const String& japanese, float letters);

}  // namespace tarnwick::content
