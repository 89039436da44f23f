// A boxed truth value; see Wrapper.h.
#pragma once

#include "base/java/lang/Wrapper.h"

namespace tarnwick::java::lang {

class JBoolean : public Wrapper<bool> {
public:
    using Wrapper::Wrapper;
    bool BooleanValue() const { return value_; }
};

}  // namespace tarnwick::java::lang
