// Lines that tell what was going on when an error came, gathered on its way up for the report that the
// application writes: which object was being updated, with which tasks. UI thread only.
#pragma once

#include <utility>

#include "base/String.h"

namespace tarnwick::velto::framework::main {

class ErrorInfo {
public:
    static void Add(const String& line) {
        errorExtention_ = errorExtention_.IsNullOrEmpty() ? line : errorExtention_ + u"\n" + line;
    }
    static void Clear() { errorExtention_ = u""; }
    // All since the last time; null without any.
    static String Take() { return std::exchange(errorExtention_, nullptr); }

private:
    static inline String errorExtention_;
};

}  // namespace tarnwick::velto::framework::main
