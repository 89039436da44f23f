// A decimal number with exactly two fraction digits, kept as a count of hundredths: content tables and gauges
// use it. Mixed with another number, the result has the type of the left one:
//
//     7 + FixedFloat::Parse(u"1.99")       is the int 8: whole units only
//     FixedFloat(1, 50) * 3                is 4.50
//
// Each operand is brought to hundredths in its own way, and content relies on it. For a float there are two:
// FixedFloat(1.05f) cuts the inexact product off and gives 1.04, FixedFloat::Of(1.05f) gives 1.05; adding and
// subtracting take the second, everything else the first.
#pragma once

#include <compare>
#include <concepts>
#include <cstdint>

#include "base/Number.h"

namespace tarnwick {

class TypeInfo;
class Value;

namespace java::io {
class InputStream;
class OutputStream;
}  // namespace java::io

namespace velto::teskel::type {

class FixedFloat {
public:
    constexpr FixedFloat() = default;
    constexpr FixedFloat(int32_t value) : value_(int64_t{value} * 100) {}
    constexpr explicit FixedFloat(float value) : value_(ToLong(value * 100)) {}
    // Neither cut to an int on the way nor converted by chance.
    FixedFloat(double) = delete;
    FixedFloat(int64_t) = delete;
    // Negative when either part is; (-1, 50) is -1.50.
    constexpr FixedFloat(int32_t intValue, int32_t decimalValue)
        : value_(Signed(intValue < 0 || decimalValue < 0, Abs(intValue) * 100 + Abs(decimalValue) % 100)) {}
    static constexpr FixedFloat Of(float value) {
        // The tenth of a hundredth lifts floats that lie just below the decimal number they were written as.
        const float hundredths = (value < 0 ? -value : value) * 100;
        return Count(Signed(value < 0, ToLong(hundredths + 0.1f)));
    }
    static constexpr FixedFloat Count(int64_t hundredths) {
        FixedFloat result;
        result.value_ = hundredths;
        return result;
    }

    // Text as ToString writes it; anything else is an error. A single fraction digit counts hundredths too.
    static FixedFloat Parse(const String& text);
    static bool TryParse(const String& text, FixedFloat& result);  // 0.00 when it fails

    template <std::floating_point F>
    constexpr operator F() const {
        return static_cast<float>(value_) / 100;
    }
    constexpr explicit operator int32_t() const { return Integer(); }

    constexpr int64_t Value() const { return value_; }  // the hundredths
    constexpr void SetValue(int64_t hundredths) { value_ = hundredths; }
    // The part before and the part after the point, both with the number's sign. The sign of a part that is
    // set becomes the number's.
    constexpr int32_t Integer() const { return static_cast<int32_t>(value_ / 100); }
    constexpr int32_t Decimal() const { return static_cast<int32_t>(value_ % 100); }
    constexpr void SetInteger(int32_t v) { value_ = Signed(v < 0, Abs(v) * 100 + Abs(value_) % 100); }
    constexpr void SetDecimal(int32_t d) { value_ = Signed(d < 0, Abs(value_) / 100 * 100 + Abs(d)); }

    constexpr FixedFloat& operator++() { return *this = Count(value_ + 100); }
    constexpr FixedFloat& operator--() { return *this = Count(value_ - 100); }
    template <class B>
    constexpr FixedFloat& operator+=(const B& b) {
        return *this = *this + b;
    }
    template <class B>
    constexpr FixedFloat& operator-=(const B& b) {
        return *this = *this - b;
    }
    template <class B>
    constexpr FixedFloat& operator*=(const B& b) {
        return *this = *this * b;
    }
    template <class B>
    constexpr FixedFloat& operator/=(const B& b) {
        return *this = *this / b;
    }

    // ---- Arithmetic. Divided by a whole zero, everything is 0.

    friend constexpr FixedFloat operator+(FixedFloat a, FixedFloat b) { return Count(a.value_ + b.value_); }
    friend constexpr FixedFloat operator-(FixedFloat a, FixedFloat b) { return Count(a.value_ - b.value_); }
    friend constexpr FixedFloat operator*(FixedFloat a, FixedFloat b) {
        return Count(a.value_ * b.value_ / 100);
    }
    friend constexpr FixedFloat operator/(FixedFloat a, FixedFloat b) {
        return Count(Over(a.value_ * 100, b.value_));
    }

    friend constexpr FixedFloat operator+(FixedFloat a, int32_t b) {
        return Count(a.value_ + int64_t{b} * 100);
    }
    friend constexpr FixedFloat operator-(FixedFloat a, int32_t b) {
        return Count(a.value_ - int64_t{b} * 100);
    }
    friend constexpr FixedFloat operator*(FixedFloat a, int32_t b) { return Count(a.value_ * b); }
    friend constexpr FixedFloat operator/(FixedFloat a, int32_t b) { return Count(Over(a.value_, b)); }

    friend constexpr FixedFloat operator+(FixedFloat a, int64_t b) {
        return Count(a.value_ + int64_t{b} * 100);
    }
    friend constexpr FixedFloat operator-(FixedFloat a, int64_t b) {
        return Count(a.value_ - int64_t{b} * 100);
    }
    friend constexpr FixedFloat operator*(FixedFloat a, int64_t b) { return Count(a.value_ * b); }
    friend constexpr FixedFloat operator/(FixedFloat a, int64_t b) { return Count(Over(a.value_, b)); }

    friend constexpr FixedFloat operator+(FixedFloat a, float b) { return a + Of(b); }
    friend constexpr FixedFloat operator-(FixedFloat a, float b) { return a - Of(b); }
    friend constexpr FixedFloat operator*(FixedFloat a, float b) { return Count(ToLong(a.Hundredths() * b)); }
    friend constexpr FixedFloat operator/(FixedFloat a, float b) { return Count(ToLong(a.Hundredths() / b)); }

    friend constexpr int32_t operator+(int32_t a, FixedFloat b) { return a + b.Integer(); }
    friend constexpr int32_t operator-(int32_t a, FixedFloat b) { return a - b.Integer(); }
    friend constexpr int32_t operator*(int32_t a, FixedFloat b) {
        return static_cast<int32_t>(int64_t{a} * b);
    }
    friend constexpr int32_t operator/(int32_t a, FixedFloat b) {
        return static_cast<int32_t>(int64_t{a} / b);
    }

    friend constexpr int64_t operator+(int64_t a, FixedFloat b) { return a + b.Integer(); }
    friend constexpr int64_t operator-(int64_t a, FixedFloat b) { return a - b.Integer(); }
    friend constexpr int64_t operator*(int64_t a, FixedFloat b) { return a * b.value_ / 100; }
    friend constexpr int64_t operator/(int64_t a, FixedFloat b) { return Over(a * 100, b.value_); }

    friend constexpr float operator+(float a, FixedFloat b) { return a + float{b}; }
    friend constexpr float operator-(float a, FixedFloat b) { return a - float{b}; }
    friend constexpr float operator*(float a, FixedFloat b) { return b.Hundredths() * a / 100; }
    friend constexpr float operator/(float a, FixedFloat b) { return a * 100 / b.Hundredths(); }

    // ---- Order. Equality with a float cuts its hundredths off, the others compare exactly.

    friend constexpr bool operator==(FixedFloat a, FixedFloat b) { return a.value_ == b.value_; }
    friend constexpr bool operator==(FixedFloat a, int32_t b) { return a.value_ == int64_t{b} * 100; }
    friend constexpr bool operator==(FixedFloat a, int64_t b) { return a.value_ == b * 100; }
    friend constexpr bool operator==(FixedFloat a, float b) { return a.value_ == ToLong(b * 100); }
    friend constexpr auto operator<=>(FixedFloat a, FixedFloat b) { return a.value_ <=> b.value_; }
    friend constexpr auto operator<=>(FixedFloat a, int32_t b) { return a.value_ <=> int64_t{b} * 100; }
    friend constexpr auto operator<=>(FixedFloat a, int64_t b) { return a.value_ <=> b * 100; }
    friend constexpr auto operator<=>(FixedFloat a, float b) { return a.Hundredths() <=> b * 100; }

    // An int32, int64, float or FixedFloat compares; any other value is not equal and has no order, 0.
    bool Equals(const tarnwick::Value& other) const;
    int32_t CompareTo(const tarnwick::Value& other) const;
    constexpr int32_t CompareTo(FixedFloat other) const { return Sign(value_ <=> other.value_); }

    constexpr int32_t GetHashCode() const { return static_cast<int32_t>(value_ ^ value_ >> 32); }
    String ToString() const;  // "-1.05"
    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);
    static const TypeInfo& Type();

private:
    static constexpr int64_t Abs(int64_t v) { return v < 0 ? -v : v; }
    static constexpr int64_t Signed(bool negative, int64_t magnitude) {
        return negative ? -magnitude : magnitude;
    }
    static constexpr int64_t Over(int64_t a, int64_t b) { return b == 0 ? 0 : Div(a, b); }
    static constexpr int32_t Sign(std::partial_ordering order) { return (order > 0) - (order < 0); }
    constexpr float Hundredths() const { return static_cast<float>(value_); }

    int64_t value_ = 0;  // hundredths
};

}  // namespace velto::teskel::type
}  // namespace tarnwick
