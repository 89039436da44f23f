// A boxed int32, and its digits in other bases; see Wrapper.h.
#pragma once

#include "base/java/lang/Wrapper.h"

namespace tarnwick::java::lang {

class JInteger : public Wrapper<int32_t> {
public:
    using Wrapper::Wrapper;
    int32_t IntValue() const { return value_; }

    static int32_t ParseInt(const String& s, int32_t radix = 10) {
        return static_cast<int32_t>(ParseInteger(s, radix, 32));
    }
    static JInteger ValueOf(const String& s, int32_t radix = 10) { return ParseInt(s, radix); }

    // The digits of all 32 bits without leading zeros: -1 is "ffffffff".
    static String ToBinaryString(int32_t i) { return BitDigits(i, 1); }
    static String ToOctalString(int32_t i) { return BitDigits(i, 3); }
    static String ToHexString(int32_t i) { return BitDigits(i, 4); }

private:
    static String BitDigits(int32_t value, int32_t bitsPerDigit);
};

}  // namespace tarnwick::java::lang
