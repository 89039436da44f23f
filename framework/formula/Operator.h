// The operators of the formula language. Compiled formulas hold an operator's place in the table.
#pragma once

#include <array>

#include "base/String.h"

namespace tarnwick::velto::framework::formula {

struct Operator {
    enum Code : int32_t {
        SUBSTITUTION,
        OR,
        AND,
        EQUAL,
        NOT_EQUAL,
        GREATER,
        GREATER_EQUAL,
        LESS,
        LESS_EQUAL,
        ADDITION,
        SUBTRACT,
        MULTIPLY,
        DIVISION,
        SURPLUS,
        NOT  // the only one without a left side
    };
    static constexpr int32_t kCount = NOT + 1;
    static const std::array<Operator, kCount> data;

    // The entry of the table with this name; null when there is none.
    static const Operator* GetOperator(std::u16string_view s);

    Code GetCode() const { return static_cast<Code>(this - data.data()); }
    String ToString() const { return String(Name); }

    std::u16string_view Name;
    int32_t Priority;  // higher binds tighter
    bool Arithmetic;
};

}  // namespace tarnwick::velto::framework::formula
