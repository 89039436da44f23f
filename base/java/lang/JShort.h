// A boxed int16; see Wrapper.h.
#pragma once

#include "base/java/lang/Wrapper.h"

namespace tarnwick::java::lang {

class JShort : public Wrapper<int16_t> {
public:
    using Wrapper::Wrapper;
    int16_t ShortValue() const { return value_; }

    static int16_t ParseShort(const String& s, int32_t radix = 10) {
        // The cast loses nothing, since ParseInteger has refused what 16 bits can't hold: "8000"
        // in radix 16 is -32768, while decimal "32768" throws.
        return static_cast<int16_t>(ParseInteger(s, radix, 8 * sizeof(int16_t)));
    }
};

}  // namespace tarnwick::java::lang
