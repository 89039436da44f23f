// A boxed float; see Wrapper.h.
#pragma once

#include "base/java/lang/Wrapper.h"

namespace tarnwick::java::lang {

class JFloat : public FloatWrapper<float> {
public:
    using FloatWrapper::FloatWrapper;
    // Narrows without the check in ParseFloat: 1e39 is stored as infinity here, while the same
    // number written out as text throws there.
    explicit JFloat(double value) : FloatWrapper(static_cast<float>(value)) {}
    float FloatValue() const { return value_; }

    static float ParseFloat(const String& s);
    static JFloat ValueOf(const String& s) { return ParseFloat(s); }
};

}  // namespace tarnwick::java::lang
