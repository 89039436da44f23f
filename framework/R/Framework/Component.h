// The framework's pictures for what forms are made of: windows, boxes, menus, messages, the pointing finger.
#pragma once

#include "base/R/BuiltInTable.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::R::Framework {

class Component : public BuiltInTable<Component> {
public:
    static constexpr std::u16string_view kLibrary = u"VeltoFramework";
    static constexpr std::u16string_view kPack = u"component";

    SPRITE_SET(POPUP_MSG, PopupMsg, 0)
    SPRITE_SET(POPUP_BTN, PopupBtn, 1)
    SPRITE_SET(WINDOW, Window, 2)
    SPRITE_SET(BOX, Box, 3)
    SPRITE_SET(FINGER, Finger, 4)
    SPRITE_SET(SCROLL, Scroll, 5)
    SPRITE_SET(TALK, Talk, 6)
    SPRITE_SET(PUSH, Push, 7)
    SPRITE_SET(TOUCH_GUIDE, TouchGuide, 8)
    SPRITE_SET(MENU, Menu, 9)
    SPRITE_SET(CONFETTI, Confetti, 10)
    SPRITE_SET(NOTICE_BG, NoticeBg, 11)
    SPRITE_SET(NOTICE_EFFECT, NoticeEffect, 12)
    SPRITE_SET(GET, Get, 13)
    SPRITE_SET(CHARA1, Chara1, 14)
    SPRITE_SET(CHARA_SHADOW, CharaShadow, 15)
    SPRITE_SET(INFO_BAR, InfoBar, 16)
    SPRITE_SET(SIDE_FUKIDASHI, SideFukidashi, 18)

    // Points in a direction of type::Dir and moves towards it.
    static void DrawFinger(velto::teskel::ui::Graphics& g, int32_t x, int32_t y, int32_t dir);
};

}  // namespace tarnwick::R::Framework
