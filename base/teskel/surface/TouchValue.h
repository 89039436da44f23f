// The answer of a component or an engine that was asked for one of its settings. An inactive answer means
// "not mine": whoever asked goes on to the form.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::surface {

struct TouchValue {
    int32_t Value = 0;
    bool Active = false;

    static const TouchValue Empty;

    constexpr TouchValue() = default;
    constexpr TouchValue(int32_t value) : Value(value), Active(true) {}
    constexpr TouchValue(bool active) : Active(active) {}

    constexpr explicit operator bool() const { return Active; }
    constexpr explicit operator int32_t() const { return Value; }
    String ToString() const { return String::Of(Value); }
};

inline constexpr TouchValue TouchValue::Empty;

}  // namespace tarnwick::velto::teskel::surface
