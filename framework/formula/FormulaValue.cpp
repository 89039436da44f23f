/*
 * Converts, compares and calculates with formula values, choosing the way by the type tag.
 * Booleans and integers share one integer field, and a float on either side moves a numeric
 * operation to float. Comparisons of size go through Order and arithmetic through Compute, which
 * overwrites the left value with the result; operands that don't fit end in Refuse, which throws.
 */
#include "framework/formula/FormulaValue.h"

#include <cmath>
#include <functional>

#include "base/Number.h"
#include "framework/formula/FormulaData.h"

namespace tarnwick::velto::framework::formula {

// ---- Conversions

float FormulaValue::Single(const char16_t* wanted) const {
    if (type_ == Type::Single) return single_;
    throw InvalidCastException(String(std::u16string_view(wanted)) + u"型への変換に失敗:" + ToString());
}

int32_t FormulaValue::ToInt() const {
    // Whole numbers keep only their low 32 bits: 4294967297 becomes 1. Texts and elements throw in
    // Single.
    return IsWhole() ? static_cast<int32_t>(value_) : tarnwick::ToInt(Single(u"int"));
}

int64_t FormulaValue::ToLong() const {
    return IsWhole() ? value_ : tarnwick::ToLong(Single(u"long"));
}

String FormulaValue::ToString() const {
    if (type_ == Type::Boolean) return value_ != 0 ? String(u"true") : String(u"false");
    if (type_ == Type::Integer) return String::Of(value_);
    if (type_ == Type::Single) return String::Of(single_);
    if (const Contents* element = Element()) return element->ToString();
    return text_.IsNull() ? String(u"null") : text_;
}

void FormulaValue::Refuse(std::u16string_view operation, const FormulaValue& right) const {
    throw InvalidOperationException(u"不正な計算が発生しました。" + ToString() + u" " + String(operation) +
                                    u" " + right.ToString());
}

// ---- Comparisons

bool FormulaValue::operator==(const FormulaValue& right) const {
    if (type_ == Type::Contents) Refuse(u"==", right);
    if (type_ == Type::String) return ToString() == right.ToString();
    if (right.type_ == Type::String || right.type_ == Type::Contents) return false;
    // A Boolean on either side reduces both to truths, so 2 equals true. Below, an integer beside
    // a float is rounded to float, so 16777217 equals 16777216.0.
    if (type_ == Type::Boolean || right.type_ == Type::Boolean) return ToBoolean() == right.ToBoolean();
    return IsWhole() && right.IsWhole() ? value_ == right.value_ : ToFloat() == right.ToFloat();
}

template <class Relation>
bool FormulaValue::Order(std::u16string_view operation, const FormulaValue& right, Relation relation) const {
    // Booleans aren't numbers here: on the left they throw like texts, on the right the answer is
    // false. As ">=" and "<=" ask this first, they throw for the same left sides.
    if (!IsNumber()) Refuse(operation, right);
    if (!right.IsNumber()) return false;
    return IsWhole() && right.IsWhole() ? relation(value_, right.value_)
                                        : relation(ToFloat(), right.ToFloat());
}

bool FormulaValue::operator>(const FormulaValue& right) const {
    return Order(u">", right, std::greater());
}

bool FormulaValue::operator<(const FormulaValue& right) const {
    return Order(u"<", right, std::less());
}

// ---- Arithmetic

template <class OnIntegers, class OnFloats>
void FormulaValue::Compute(std::u16string_view operation, const FormulaValue& right, OnIntegers integers,
                           OnFloats floats) {
    if (!IsNumber() || !right.IsNumber()) Refuse(operation, right);
    if (IsWhole() && right.IsWhole()) {
        Set(integers(value_, right.value_));
    } else {
        Set(floats(ToFloat(), right.ToFloat()));
    }
}

void FormulaValue::Addition(const FormulaValue& right) {
    // 1 + "a" is "1a", and a null text joins as "null". A Boolean before a text is not joined but
    // refused by Compute.
    if (type_ == Type::String || (IsNumber() && right.type_ == Type::String))
        return Set(ToString() + right.ToString());
    Compute(u"+", right, std::plus(), std::plus());
}

void FormulaValue::Subtract(const FormulaValue& right) {
    Compute(u"-", right, std::minus(), std::minus());
}

void FormulaValue::Multiply(const FormulaValue& right) {
    Compute(u"*", right, std::multiplies(), std::multiplies());
}

void FormulaValue::Division(const FormulaValue& right) {
    // The test for 0 covers integers only; with a float on either side, dividing by 0 gives
    // infinity or NaN.
    const auto quotient = [](int64_t a, int64_t b) { return b == 0 ? 0 : Div(a, b); };
    Compute(u"/", right, quotient, std::divides());
}

void FormulaValue::Surplus(const FormulaValue& right) {
    const auto remainder = [](int64_t a, int64_t b) { return b == 0 ? a : Mod(a, b); };
    Compute(u"%", right, remainder, [](float a, float b) { return std::fmod(a, b); });
}

}  // namespace tarnwick::velto::framework::formula
