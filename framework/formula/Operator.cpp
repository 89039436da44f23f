/*
 * Holds the operator table and finds entries by name.
 */
#include "framework/formula/Operator.h"

#include <algorithm>

namespace tarnwick::velto::framework::formula {

// Must keep the order of Code, because GetCode takes an entry's distance from the start as its
// code. For the same reason GetOperator returns a pointer into the table, not a copy.
const std::array<Operator, Operator::kCount> Operator::data = {{
    {u"=", 1, false},
    {u"||", 2, false},
    {u"&&", 3, false},
    {u"==", 4, false},
    {u"!=", 4, false},
    {u">", 4, false},
    {u">=", 4, false},
    {u"<", 4, false},
    {u"<=", 4, false},
    {u"+", 5, true},
    {u"-", 5, true},
    {u"*", 6, true},
    {u"/", 6, true},
    {u"%", 6, true},
    {u"!", 7, true},
}};

const Operator* Operator::GetOperator(std::u16string_view s) {
    const auto found = std::ranges::find(data, s, &Operator::Name);
    return found == data.end() ? nullptr : &*found;
}

}  // namespace tarnwick::velto::framework::formula
