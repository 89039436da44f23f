// A boxed byte with a sign; see Wrapper.h.
#pragma once

#include "base/java/lang/Wrapper.h"

namespace tarnwick::java::lang {

class JByte : public Wrapper<int8_t> {
public:
    using Wrapper::Wrapper;
    int8_t ByteValue() const { return value_; }

    static int8_t ParseByte(const String& s, int32_t radix = 10) {
        return static_cast<int8_t>(ParseInteger(s, radix, 8 * sizeof(int8_t)));
    }
};

}  // namespace tarnwick::java::lang
