// Where the lines of a Japanese talk end.
#pragma once

#include "base/String.h"

namespace tarnwick::content {

// The game breaks a Japanese line after any letter. This ends the lines of a talk where a reader would pause, so
// that no word is torn apart. A text with line breaks of its own stays as it is.
String EndLinesAtPhrases(const String& talk);

}  // namespace tarnwick::content
