// A width and a height in floats.
#pragma once

#include "base/teskel/type/Size.h"

namespace tarnwick::velto::teskel::type {

struct SizeF : ValueType<SizeF> {
    float Width = 0;
    float Height = 0;

    static const SizeF Null;

    constexpr SizeF() = default;
    constexpr SizeF(float width, float height) : Width(width), Height(height) {}
    // Goes through the float constructor, which yields a full value, then takes over the mark of
    // `s`, so that Size::Null arrives as an empty SizeF and not as a full size of 0 by 0.
    constexpr SizeF(const Size& s) : SizeF(static_cast<float>(s.Width), static_cast<float>(s.Height)) {
        *this = Marked(s.IsEmpty());
    }
    constexpr void Set(float width, float height) {
        Width = width;
        Height = height;
    }

    static constexpr char16_t kName[] = u"velto.teskel.type.SizeF";
    static constexpr char16_t kText[] = u"( Width:{0} Height:{1} )";
    // Serialize and Deserialize both walk this order, Width first.
    static constexpr auto Parts(auto& s) { return std::tie(s.Width, s.Height); }
};

inline constexpr SizeF SizeF::Null = SizeF().AsEmpty();

}  // namespace tarnwick::velto::teskel::type
