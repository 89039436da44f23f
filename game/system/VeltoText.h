// The texts of the game's services in the player's language. If the language has no translation, a table of
// their own is searched.
#pragma once

#include <vector>

#include "base/String.h"

namespace tarnwick::system {

class VeltoText {
public:
    static String LT(const String& text);
    static String LT(const String& text, const String& argument);  // which fills "<0>", "<1>" …
    static String LT(const String& text, int64_t number) { return LT(text, String::Of(number)); }

    // Rows of a text and its translation. "\n" and "<br>" are the same here.
    static inline std::vector<std::vector<String>> TRANSLATE_TABLE;
};

}  // namespace tarnwick::system
