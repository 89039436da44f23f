// A boxed int64; see Wrapper.h.
#pragma once

#include "base/java/lang/Wrapper.h"

namespace tarnwick::java::lang {

class JLong : public Wrapper<int64_t> {
public:
    using Wrapper::Wrapper;
    int64_t LongValue() const { return value_; }

    static int64_t ParseLong(const String& s, int32_t radix = 10) {
        // With radix 16 all sixteen digits can be used: "FFFFFFFFFFFFFFFF" is -1, because
        // ParseInteger makes no size check of its own at 64 bits.
        return static_cast<int64_t>(ParseInteger(s, radix, 8 * sizeof(int64_t)));
    }
};

}  // namespace tarnwick::java::lang
