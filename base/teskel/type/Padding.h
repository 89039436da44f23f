// Four margins around a rectangle, in whole numbers and in floats.
#pragma once

#include "base/teskel/type/SizeF.h"

namespace tarnwick::velto::teskel::type {

struct Padding : ValueType<Padding> {
    int32_t Left = 0;
    int32_t Top = 0;
    int32_t Right = 0;
    int32_t Bottom = 0;

    // Only declared here, since the struct is incomplete until its closing brace; the constexpr
    // definition follows below it.
    static const Padding Null;

    constexpr Padding() = default;
    // Explicit, so that a bare number does not turn into four equal margins by chance.
    constexpr explicit Padding(int32_t all) { Set(all); }
    constexpr Padding(int32_t left, int32_t top, int32_t right, int32_t bottom) {
        Set(left, top, right, bottom);
    }
    constexpr void Set(int32_t all) { Set(all, all, all, all); }
    constexpr void Set(int32_t left, int32_t top, int32_t right, int32_t bottom) {
        Left = left;
        Top = top;
        Right = right;
        Bottom = bottom;
    }

    // The room that the margins take in each direction.
    constexpr type::Size Size() const { return {Left + Right, Top + Bottom}; }

    static constexpr char16_t kName[] = u"velto.teskel.type.Padding";
    static constexpr char16_t kText[] = u"( Left:{0} Top:{1} Right:{2} Bottom:{3} )";
    // The order must match the numbers in kText: Left is {0}, Bottom is {3}.
    static constexpr auto Parts(auto& p) { return std::tie(p.Left, p.Top, p.Right, p.Bottom); }
};

inline constexpr Padding Padding::Null = Padding().AsEmpty();

struct PaddingF : ValueType<PaddingF> {
    float Left = 0;
    float Top = 0;
    float Right = 0;
    float Bottom = 0;

    static const PaddingF Null;

    constexpr PaddingF() = default;
    constexpr explicit PaddingF(float all) { Set(all); }
    constexpr PaddingF(float left, float top, float right, float bottom) { Set(left, top, right, bottom); }
    // Implicit, unlike the way back, so a Padding can be given where a PaddingF is wanted. Margins
    // up to 16777216 stay exact as floats.
    constexpr PaddingF(const Padding& p)
        : PaddingF(static_cast<float>(p.Left), static_cast<float>(p.Top), static_cast<float>(p.Right),
                   static_cast<float>(p.Bottom)) {
        *this = Marked(p.IsEmpty());
    }
    // Each margin is cut by itself: 1.5 on the left and 1.5 on the right become 1 and 1, so the
    // whole Size is 2 wide where the float one is 3.
    constexpr explicit operator Padding() const {
        return Padding(ToInt(Left), ToInt(Top), ToInt(Right), ToInt(Bottom)).Marked(IsEmpty());
    }
    constexpr void Set(float all) { Set(all, all, all, all); }
    constexpr void Set(float left, float top, float right, float bottom) {
        Left = left;
        Top = top;
        Right = right;
        Bottom = bottom;
    }

    // Opposite margins add up: (1.5, 2, 3, 4) takes 4.5 across and 6 down.
    constexpr SizeF Size() const { return {Left + Right, Top + Bottom}; }

    static constexpr char16_t kName[] = u"velto.teskel.type.PaddingF";
    static constexpr char16_t kText[] = u"( Left:{0} Top:{1} Right:{2} Bottom:{3} )";
    static constexpr auto Parts(auto& p) { return std::tie(p.Left, p.Top, p.Right, p.Bottom); }
};

inline constexpr PaddingF PaddingF::Null = PaddingF().AsEmpty();

}  // namespace tarnwick::velto::teskel::type
