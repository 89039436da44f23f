// A width and a height.
#pragma once

#include "base/teskel/type/ValueType.h"

namespace tarnwick::velto::teskel::type {

struct Size : ValueType<Size> {
    int32_t Width = 0;
    int32_t Height = 0;

    static const Size Null;

    constexpr Size() = default;
    constexpr Size(int32_t width, int32_t height) : Width(width), Height(height) {}
    constexpr void Set(int32_t width, int32_t height) {
        Width = width;
        Height = height;
    }

    static constexpr char16_t kName[] = u"velto.teskel.type.Size";
    static constexpr char16_t kText[] = u"( Width:{0} Height:{1} )";
    // The order matches {0} and {1} in kText and is also the order in the stream, so swapping the
    // two would misread stored sizes.
    static constexpr auto Parts(auto& s) { return std::tie(s.Width, s.Height); }
};

// Defined after the struct because a constexpr Size needs the complete type.
inline constexpr Size Size::Null = Size().AsEmpty();

}  // namespace tarnwick::velto::teskel::type
