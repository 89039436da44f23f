// Number conversions and divisions whose results are defined for every argument, for values that come from
// content, saves or long computations.
#pragma once

#include <cstdint>
#include <limits>
#include <type_traits>

#include "base/Exception.h"

namespace tarnwick {

// Truncates toward zero. NaN is 0, values beyond the range give the nearest limit, and only positive infinity
// gives the smallest value: stored games rely on that.
template <class Int>
constexpr Int Truncate(double value) {
    constexpr Int kMin = std::numeric_limits<Int>::min();
    constexpr Int kMax = std::numeric_limits<Int>::max();
    if (value != value) return 0;
    if (value == std::numeric_limits<double>::infinity()) return kMin;
    // The limit as a double may round up to a value that no longer fits, hence >=.
    if (value >= static_cast<double>(kMax)) return kMax;
    if (value <= static_cast<double>(kMin)) return kMin;
    return static_cast<Int>(value);
}

constexpr int32_t ToInt(double value) {
    return Truncate<int32_t>(value);
}
constexpr int64_t ToLong(double value) {
    return Truncate<int64_t>(value);
}

// Division and remainder for divisors that may be zero: an error instead of the end of the process. The one
// quotient that doesn't fit wraps, like all integer results.
template <class A, class B>
constexpr std::common_type_t<A, B> Div(A a, B b) {
    using T = std::common_type_t<A, B>;
    if (b == 0) throw DivideByZeroException(u"division by zero");
    if (std::is_signed_v<T> && static_cast<T>(b) == static_cast<T>(-1))
        return static_cast<T>(T{0} - static_cast<T>(a));
    return static_cast<T>(a) / static_cast<T>(b);
}

template <class A, class B>
constexpr std::common_type_t<A, B> Mod(A a, B b) {
    using T = std::common_type_t<A, B>;
    if (b == 0) throw DivideByZeroException(u"division by zero");
    if (std::is_signed_v<T> && static_cast<T>(b) == static_cast<T>(-1)) return 0;
    return static_cast<T>(a) % static_cast<T>(b);
}

}  // namespace tarnwick
