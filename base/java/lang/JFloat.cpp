/*
 * Parses text as a double, narrows it to float and refuses what becomes infinite there, such as a
 * 1 with 39 zeros.
 */
#include "base/java/lang/JFloat.h"

namespace tarnwick::java::lang {

float JFloat::ParseFloat(const String& s) {
    const auto value = static_cast<float>(ParseReal(s));
    if (IsInfinite(value)) throw OverflowException(u"too large: " + s);
    return value;
}

}  // namespace tarnwick::java::lang
