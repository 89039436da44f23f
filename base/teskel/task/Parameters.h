// The parameters of a task by name. A kind of task that has any declares a structure of nothing but numbers
// of one type, in the order in which saves hold them, and is packed and unpacked by it:
//
//     struct Stroll {
//         int32_t xi, yi, frames;
//     };
//     New<Task>(ID_STROLL, Pack<int32_t>(Stroll{.xi = 4, .yi = 7, .frames = 80}));
//     const auto [xi, yi, frames] = Unpack<Stroll>(task.I);
#pragma once

#include <array>
#include <bit>
#include <type_traits>

#include "base/teskel/secure/XInt.h"

namespace tarnwick::velto::teskel::task {

using Flag = int32_t;  // 0 or 1

template <class Number, class Parameters>
using NumbersOf = std::array<Number, sizeof(Parameters) / sizeof(Number)>;

template <class Number, class Parameters>
Array<Number> Pack(const Parameters& parameters) {
    return Array<Number>::Of(std::bit_cast<NumbersOf<Number, Parameters>>(parameters));
}

template <class Parameters, class Holder>
Parameters Unpack(const Array<Holder>& from) {
    using Number = std::conditional_t<std::is_same_v<Holder, secure::XInt>, int32_t, Holder>;
    NumbersOf<Number, Parameters> numbers;
    for (int32_t i = 0; Number & number : numbers)
        number = from[i++];
    return std::bit_cast<Parameters>(numbers);
}

// Writes changed parameters back, for tasks that note their own progress in them.
template <class Parameters>
void Repack(const Array<secure::XInt>& into, const Parameters& parameters) {
    for (int32_t i = 0; const int32_t number : std::bit_cast<NumbersOf<int32_t, Parameters>>(parameters))
        into[i++] = number;
}

}  // namespace tarnwick::velto::teskel::task
