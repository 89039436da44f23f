// Which point of a picture or a text stands at the place where it is drawn: one of the first three, one of
// the others, joined by "|". They are the numbers of Graphics::ANCHOR_LEFT and its kin.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::ui {

struct Anchor {
    static constexpr int32_t Left = 1, Center = 2, Right = 4;
    static constexpr int32_t Top = 16, Middle = 32, Bottom = 64;
};

}  // namespace tarnwick::velto::teskel::ui
