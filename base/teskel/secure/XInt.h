// Numbers that lie masked in memory and behave as the plain numbers they stand for. What the game saves lives
// in them, so that a program that searches the memory for the player's money doesn't find it. They have no
// arithmetic of their own, callers compute with plain numbers and store the result.
//
//     XInt money = 100;
//     money = money * 2 + bonus;
//     const int32_t price = cheap ? int32_t{money} : 0;    both sides of ":" must be plain numbers
//
// SecureInt and its kin are the older form, shared by reference.
#pragma once

#include <bit>
#include <type_traits>

#include "base/Array.h"
#include "base/Number.h"
#include "base/teskel/secure/MaskedWord.h"

namespace tarnwick {

class TypeInfo;
class Value;

namespace java::io {
class InputStream;
class OutputStream;
}  // namespace java::io

namespace velto::teskel::secure {

// The same array, at any depth, with holders in place of plain values or plain values in place of holders.
template <class Holder, class Plain, class T>
auto Exchange(const T& source) {
    if constexpr (std::is_same_v<T, Holder>) {
        return Plain(source);
    } else if constexpr (std::is_same_v<T, Plain>) {
        return Holder(source);
    } else {
        using Element = decltype(Exchange<Holder, Plain>(source[0]));
        if (source.IsNull()) return Array<Element>();
        Array<Element> result(source.Length());
        std::transform(source.begin(), source.end(), result.begin(),
                       Exchange<Holder, Plain, typename T::Element>);
        return result;
    }
}

// Whether the numbers of one type fit another, give or take the rounding of floats.
template <class From, class To>
inline constexpr bool kWidens = sizeof(From) <= sizeof(To) &&
                                (std::is_floating_point_v<To> || !std::is_floating_point_v<From>);

template <class P>
class XNumber {
    using Word = std::conditional_t<sizeof(P) == 8, MaskedWord64, MaskedWord32>;
    using Bits = std::conditional_t<sizeof(P) == 8, uint64_t, uint32_t>;

public:
    XNumber() = default;  // 0
    XNumber(P value) { Set(value); }
    XNumber(const XNumber& src) { Set(src); }
    XNumber& operator=(const XNumber& src) {
        Set(src);
        return *this;
    }
    // Holders convert into holders of wider numbers by themselves, into others by name: XInt(xfloat).
    template <class Q>
    explicit(!kWidens<Q, P>) XNumber(const XNumber<Q>& src) {
        Set(Cut(Q{src}));
    }

    operator P() const {
        if constexpr (std::is_floating_point_v<P>) {
            return std::bit_cast<P>(word_.Get());
        } else {
            return static_cast<P>(word_.Get());
        }
    }

    XNumber& operator++() { return *this = static_cast<P>(*this + 1); }
    XNumber& operator--() { return *this = static_cast<P>(*this - 1); }
    XNumber& operator+=(P b) { return *this = static_cast<P>(*this + b); }
    XNumber& operator-=(P b) { return *this = static_cast<P>(*this - b); }

    // NaN equals NaN here and comes before every number.
    bool Equals(P other) const { return CompareTo(other) == 0; }
    int32_t CompareTo(P other) const;
    // With a number or holder of exactly this type. Others are not equal, and to order them is an error.
    bool Equals(const Value& other) const;
    int32_t CompareTo(const Value& other) const;
    int32_t GetHashCode() const;
    String ToString() const;

    // Arrays of any depth, from holders to plain numbers or back.
    template <class T>
    static auto ToArray(const Array<T>& source) {
        return Exchange<XNumber, P>(source);
    }

    // Records hold the plain number.
    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);
    static const TypeInfo& Type();

private:
    template <class Q>
    static P Cut(Q value) {
        if constexpr (std::is_floating_point_v<P> || !std::is_floating_point_v<Q>) {
            return static_cast<P>(value);
        } else if constexpr (sizeof(P) == 8) {
            return ToLong(value);
        } else {
            return static_cast<P>(ToInt(value));
        }
    }
    void Set(P value) {
        if constexpr (std::is_floating_point_v<P>) {
            word_.Set(std::bit_cast<Bits>(value));
        } else {
            word_.Set(static_cast<Bits>(value));
        }
    }

    Word word_;
};

using XByte = XNumber<int8_t>;
using XShort = XNumber<int16_t>;
using XInt = XNumber<int32_t>;
using XLong = XNumber<int64_t>;
using XFloat = XNumber<float>;
using XDouble = XNumber<double>;

}  // namespace velto::teskel::secure
}  // namespace tarnwick
