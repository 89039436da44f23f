// The texts of the records and their rules. They are worded like those of the screens, but sums look the same
// in every language.
#pragma once

#include "game/Wording.h"

namespace tarnwick::form {

class Macro : public Wording, public Sums<Macro> {
public:
    using Sums<Macro>::YEN;
    static String WriteSum(const String& unit, int64_t value, bool comma);
    static String UNI(const String& unit, int64_t value, bool comma = true);

    static bool Jp();
    static bool En();
    static constexpr bool Check(int64_t flags, int64_t bit) { return (flags & bit) != 0; }
};

}  // namespace tarnwick::form
