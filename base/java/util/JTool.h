#pragma once

#include "base/Array.h"

namespace tarnwick::java::util {

class JTool {
public:
    // Nested arrays of the given lengths, the outermost first; levels below the last length stay null.
    //
    //     auto rows = JTool::MakeArray<Array<Array<int32_t>>>({height, width});
    template <class T>
    static T MakeArray(std::initializer_list<int32_t> counts) {
        return MakeArray<T>(std::span<const int32_t>(counts.begin(), counts.size()));
    }
    template <class T>
    static T MakeArray(std::span<const int32_t> counts) {
        if (counts.empty()) return T();
        if (counts[0] < 0) throw ArgumentException(u"array length " + String::Of(counts[0]));
        T array(counts[0]);
        if constexpr (requires { typename T::Element::Element; }) {
            for (auto& inner : array)
                inner = MakeArray<typename T::Element>(counts.subspan(1));
        }
        return array;
    }
};

}  // namespace tarnwick::java::util
