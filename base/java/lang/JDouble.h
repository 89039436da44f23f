// A boxed double; see Wrapper.h.
#pragma once

#include "base/java/lang/Wrapper.h"

namespace tarnwick::java::lang {

class JDouble : public FloatWrapper<double> {
public:
    using FloatWrapper::FloatWrapper;
    double DoubleValue() const { return value_; }

    static double ParseDouble(const String& s) { return ParseReal(s); }
    // The parsed double becomes a box through the constructor inherited from Wrapper; a text that
    // is no number throws before that.
    static JDouble ValueOf(const String& s) { return ParseDouble(s); }
};

}  // namespace tarnwick::java::lang
