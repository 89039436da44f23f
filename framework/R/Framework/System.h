// The framework's pictures for what surrounds the game's view: the pad and its keys, arrows, battery and
// clock.
#pragma once

#include "base/R/BuiltInTable.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::R::Framework {

class System : public BuiltInTable<System> {
public:
    static constexpr std::u16string_view kLibrary = u"VeltoFramework";
    static constexpr std::u16string_view kPack = u"system";

    SPRITE_SET(ARROW, Arrow, 0)
    SPRITE_SET(BUTTON, Button, 1)
    SPRITE_SET(COPYRIGHT, Copyright, 2)
    SPRITE_SET(VELTO, Velto, 3)
    SPRITE_SET(KEYPAD, Keypad, 4)
    SPRITE_SET(MARKER, Marker, 5)
    SPRITE_SET(PLUS_MINUS, PlusMinus, 6)
    SPRITE_SET(SOFT, Soft, 7)
    SPRITE_SET(TRACK, Track, 8)
    SPRITE_SET(FULLPAD, FullPad, 9)
    SPRITE_SET(PAD_ON, PadOn, 10)
    SPRITE_SET(BATTERY, Battery, 11)
    SPRITE_SET(WATCH, Watch, 12)

    // An arrow in a direction of type::Dir about its middle; an animated one moves outwards.
    static void DrawArrow(velto::teskel::ui::Graphics& g, float cx, float cy, int32_t dir, bool animation);
};

}  // namespace tarnwick::R::Framework
