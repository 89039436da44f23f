// The wording of the records and their rules. It is that of the screens, but sums look the same in every
// language.
#pragma once

#include "game/Wording.h"

namespace tarnwick::form {

class Macro : public Wording {
public:
    static String YEN(const String& unit, int64_t value, bool comma = true);
    static String YEN(int64_t value, const String& unit, bool comma = true) {
        return YEN(unit, value, comma);
    }
    // A literal would be taken for the flag.
    template <size_t N>
    static String YEN(int64_t value, const char16_t (&unit)[N]) {
        return YEN(unit, value, true);
    }
    static String YEN(int64_t value, bool comma) { return YEN(u"G", value, comma); }

    static String UNI(const String& unit, int64_t value, bool comma = true);

    static bool Jp();
    static bool En();
    static constexpr bool Check(int64_t flags, int64_t bit) { return (flags & bit) != 0; }
};

}  // namespace tarnwick::form
