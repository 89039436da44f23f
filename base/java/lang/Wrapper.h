// What the boxed values JInteger, JDouble and their kin share. A box carries a plain value where only objects
// can go; it equals another box of the same kind with the same value. Their classes also parse texts.
#pragma once

#include <cmath>
#include <functional>
#include <limits>

#include "base/Ref.h"

namespace tarnwick::java::lang {

template <class T>
class Wrapper : public Object {
public:
    static constexpr T MIN_VALUE = std::numeric_limits<T>::lowest();
    static constexpr T MAX_VALUE = std::numeric_limits<T>::max();

    Wrapper(T value) : value_(value) {}
    operator T() const { return value_; }

    bool Equals(const Object& other) const override {
        const auto* same = dynamic_cast<const Wrapper*>(&other);
        return same && same->value_ == value_;
    }
    int32_t GetHashCode() const override { return static_cast<int32_t>(std::hash<T>()(value_)); }
    String ToString() const override { return ToString(value_); }
    static String ToString(T value) { return String::Of(value); }

protected:
    const T value_;
};

template <class T>
class FloatWrapper : public Wrapper<T> {
public:
    static constexpr T NaN = std::numeric_limits<T>::quiet_NaN();
    static constexpr T POSITIVE_INFINITY = std::numeric_limits<T>::infinity();
    static constexpr T NEGATIVE_INFINITY = -POSITIVE_INFINITY;

    using Wrapper<T>::Wrapper;

    bool IsNaN() const { return IsNaN(this->value_); }
    bool IsInfinite() const { return IsInfinite(this->value_); }
    static bool IsNaN(T value) { return std::isnan(value); }
    static bool IsInfinite(T value) { return std::isinf(value); }
};

// A decimal number with an optional sign and spaces around it. With radix 16, nothing but the hexadecimal
// digits of the number's `bits`, so that "FF" is -1 in eight bits; every other radix is read as decimal. What
// is no number is a FormatException, what doesn't fit an OverflowException.
int64_t ParseInteger(const String& text, int32_t radix, int32_t bits);

// "-1,234.5", or the sign behind the digits; no exponent. The errors are those of ParseInteger.
double ParseReal(const String& text);

}  // namespace tarnwick::java::lang
