// A value of the formula language: a truth, a 64-bit integer, a float, a text, or an element that has no
// value yet. Any of them converts to it implicitly. The way back needs a call such as ToInt(), and is an
// error for texts and elements.
#pragma once

#include <concepts>
#include <span>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::velto::teskel::secure {
template <class P>
class XNumber;
}

namespace tarnwick::velto::framework::formula {

class Contents;
class FormulaArgs;
class FormulaBase;

class FormulaValue {
public:
    enum class Type : uint8_t { Boolean, Integer, Single, String, Contents };

    FormulaValue() = default;           // the empty value: a text that is null
    template <std::same_as<bool> Bool>  // so that no pointer becomes `true`
    FormulaValue(Bool value) : type_(Type::Boolean), value_(value) {}
    FormulaValue(int32_t value) : FormulaValue(int64_t{value}) {}
    FormulaValue(int64_t value) : type_(Type::Integer), value_(value) {}
    FormulaValue(float value) : type_(Type::Single), single_(value) {}
    FormulaValue(String text) : text_(std::move(text)) {}
    template <std::integral P>
    FormulaValue(const teskel::secure::XNumber<P>& value) : FormulaValue(int64_t{P{value}}) {}
    // The element must last until the value is determined.
    explicit FormulaValue(const Contents& contents) : type_(Type::Contents), contents_(&contents) {}

    Type GetType() const { return type_; }

    template <std::same_as<bool> Bool>
    void Set(Bool value) {
        type_ = Type::Boolean, value_ = value;
    }
    void Set(int64_t value) { type_ = Type::Integer, value_ = value; }
    void Set(float value) { type_ = Type::Single, single_ = value; }
    void Set(String text) { type_ = Type::String, text_ = std::move(text); }

    bool ToBoolean() const { return IsWhole() ? value_ != 0 : Single(u"boolean") != 0; }
    int16_t ToShort() const { return static_cast<int16_t>(ToInt()); }
    int32_t ToInt() const;
    int64_t ToLong() const;
    float ToFloat() const { return IsWhole() ? static_cast<float>(value_) : Single(u"float"); }
    String ToString() const;
    explicit operator bool() const { return ToBoolean(); }

    // The left side decides how two values are compared: "5" equals 5, but 5 doesn't equal "5". Only numbers
    // are greater or less.
    bool operator==(const FormulaValue& right) const;
    bool operator>(const FormulaValue& right) const;
    bool operator<(const FormulaValue& right) const;
    bool operator>=(const FormulaValue& right) const { return *this > right || *this == right; }
    bool operator<=(const FormulaValue& right) const { return *this < right || *this == right; }

    // Integers wrap; divided by 0 they give 0 and leave themselves as the remainder. Addition joins texts.
    void Addition(const FormulaValue& right);
    void Subtract(const FormulaValue& right);
    void Multiply(const FormulaValue& right);
    void Division(const FormulaValue& right);
    void Surplus(const FormulaValue& right);

    // ---- Elements

    // The element that has no value yet; null for every other value.
    const Contents* Element() const { return type_ == Type::Contents ? contents_ : nullptr; }
    // Puts the element's value in its place. A call has none: it is made, and only its text remains.
    void Determination(FormulaBase& formula, const Ref<FormulaArgs>& args, const Array<int32_t>& argi);

private:
    bool IsWhole() const { return type_ == Type::Boolean || type_ == Type::Integer; }
    bool IsNumber() const { return type_ == Type::Integer || type_ == Type::Single; }
    float Single(const char16_t* wanted) const;
    void AskProperty(FormulaBase& formula, const Ref<FormulaArgs>& args, const Array<int32_t>& argi);
    [[noreturn]] void Refuse(std::u16string_view operation, const FormulaValue& right) const;
    template <class Relation>
    bool Order(std::u16string_view operation, const FormulaValue& right, Relation relation) const;
    template <class OnIntegers, class OnFloats>
    void Compute(std::u16string_view operation, const FormulaValue& right, OnIntegers integers,
                 OnFloats floats);

    Type type_ = Type::String;
    union {
        int64_t value_ = 0;
        float single_;
        const Contents* contents_;
    };
    String text_;
};

// The evaluated arguments of a property, for as long as its hook runs. Every index is checked.
class FormulaValues {
public:
    FormulaValues() = default;
    explicit FormulaValues(std::span<const FormulaValue> values) : values_(values) {}

    int32_t Length() const { return static_cast<int32_t>(values_.size()); }
    const FormulaValue& operator[](int32_t index) const {
        if (index < 0 || index >= Length()) ThrowIndexOutOfRange(index, Length());
        return values_[static_cast<size_t>(index)];
    }
    auto begin() const { return values_.begin(); }
    auto end() const { return values_.end(); }

private:
    std::span<const FormulaValue> values_;
};

}  // namespace tarnwick::velto::framework::formula
