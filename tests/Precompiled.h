// What nearly every test includes, compiled once.
#pragma once

#include <gmock/gmock.h>

#include "base/Precompiled.h"

namespace tarnwick {

// A comparison that fails shows the text. Declared here, because a test that didn't see it would show bytes.
inline void PrintTo(const String& text, std::ostream* out) {
    *out << (text.IsNull() ? "null" : testing::PrintToString(text.ToUtf8()));
}

}  // namespace tarnwick
