// What points, sizes, rectangles and their like have in common: they are plain values, and each can be empty,
// which stands for no point, no rectangle at all and travels through fields and saves like any other value.
//
//     Point at = Point::Null;      if (at) …       a test asks whether there is a point
//     at == Point::Null, at == nullptr             two empty values are equal whatever their components
//
// Set, ++ and Deserialize change the components and keep the mark; other arithmetic clears it.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <tuple>

#include "base/Number.h"

namespace tarnwick {

class TypeInfo;
class Value;

namespace java::io {
class InputStream;
class OutputStream;
}  // namespace java::io

namespace velto::teskel::type {

// A type T describes itself by `Parts(value)`, references to its components in stored order, by kName, its
// full name, and by kText, its text with the number of a component in braces.
template <class T>
class ValueType {
public:
    constexpr bool IsEmpty() const { return empty_; }
    constexpr explicit operator bool() const { return !empty_; }
    // The same components, empty or not.
    constexpr T Marked(bool empty) const {
        T copy = Self();
        copy.empty_ = empty;
        return copy;
    }
    constexpr T AsEmpty() const { return Marked(true); }
    constexpr T AsFull() const { return Marked(false); }

    friend constexpr bool operator==(const T& a, const T& b) {
        return a.IsEmpty() == b.IsEmpty() && (a.IsEmpty() || T::Parts(a) == T::Parts(b));
    }
    friend constexpr bool operator==(const T& a, std::nullptr_t) { return a.IsEmpty(); }
    // An open value equals when it is a T that equals, or when there is neither value.
    template <std::same_as<Value> V>
    friend bool operator==(const T& a, const V& b) {
        return a.EqualsOpen(b);
    }

    // Stricter than ==: the components of empty values count too.
    bool Equals(const T& other) const {
        return empty_ == other.IsEmpty() && T::Parts(Self()) == T::Parts(other);
    }
    int32_t GetHashCode() const;
    String ToString() const;  // "null" when empty

    // The bare components. An empty value has no such form: StreamUtil::WritePoint and its like mark it.
    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);
    static const TypeInfo& Type();

private:
    constexpr const T& Self() const { return static_cast<const T&>(*this); }
    bool EqualsOpen(const Value& other) const;

    bool empty_ = false;
};

// Division of components: integers truncate, and a zero divisor gives 0.
constexpr int32_t Quotient(int32_t a, int32_t b) {
    return b == 0 ? 0 : Div(a, b);
}
constexpr float Quotient(float a, float b) {
    return a / b;
}

// Arithmetic component by component, for values made of three numbers N.
template <class T, class N>
class Coordinates : public ValueType<T> {
    struct Never {};
    using Fraction = std::conditional_t<std::is_integral_v<N>, double, Never>;

public:
    friend constexpr T operator+(const T& a, const T& b) { return Combine(a, b, kAdd); }
    friend constexpr T operator-(const T& a, const T& b) { return Combine(a, b, kSubtract); }
    friend constexpr T operator*(const T& a, const T& b) { return Combine(a, b, kMultiply); }
    friend constexpr T operator/(const T& a, const T& b) { return Combine(a, b, kDivide); }
    friend constexpr T operator+(const T& a, N n) { return Combine(a, T(n, n, n), kAdd); }
    friend constexpr T operator-(const T& a, N n) { return Combine(a, T(n, n, n), kSubtract); }
    friend constexpr T operator*(const T& a, N n) { return Combine(a, T(n, n, n), kMultiply); }
    friend constexpr T operator/(const T& a, N n) { return Combine(a, T(n, n, n), kDivide); }
    friend constexpr T operator+(const T& a) { return a.AsFull(); }
    friend constexpr T operator-(const T& a) { return Combine(a, a, kNegate); }
    // Whole numbers take no fractions, which would be cut off unseen: convert the value first.
    friend T operator+(const T&, Fraction) = delete;
    friend T operator-(const T&, Fraction) = delete;
    friend T operator*(const T&, Fraction) = delete;
    friend T operator/(const T&, Fraction) = delete;

    template <class B>
    constexpr T& operator+=(const B& b) {
        return Self() = Self() + b;
    }
    template <class B>
    constexpr T& operator-=(const B& b) {
        return Self() = Self() - b;
    }
    template <class B>
    constexpr T& operator*=(const B& b) {
        return Self() = Self() * b;
    }
    template <class B>
    constexpr T& operator/=(const B& b) {
        return Self() = Self() / b;
    }
    constexpr T& operator++() { return Self() = (Self() + N{1}).Marked(this->IsEmpty()); }
    constexpr T& operator--() { return Self() = (Self() - N{1}).Marked(this->IsEmpty()); }

private:
    static constexpr auto kAdd = [](N a, N b) { return a + b; };
    static constexpr auto kSubtract = [](N a, N b) { return a - b; };
    static constexpr auto kMultiply = [](N a, N b) { return a * b; };
    static constexpr auto kNegate = [](N a, N) { return -a; };
    static constexpr auto kDivide = [](N a, N b) { return Quotient(a, b); };

    template <class Operation>
    static constexpr T Combine(const T& a, const T& b, Operation operation) {
        const auto [ax, ay, ah] = T::Parts(a);
        const auto [bx, by, bh] = T::Parts(b);
        return T(operation(ax, bx), operation(ay, by), operation(ah, bh));
    }
    constexpr T& Self() { return static_cast<T&>(*this); }
};

}  // namespace velto::teskel::type
}  // namespace tarnwick
