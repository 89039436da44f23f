// What the tutorial's finger can point at. The numbers stand in saves.
#pragma once

#include "framework/ui/VfTouchGuide.h"

namespace tarnwick::ui {

class TouchGuide : public velto::framework::ui::VfTouchGuide {
public:
    static constexpr int32_t ID_BUILD = 0, ID_BUILD_AREA = 1, ID_ITEM = 2, ID_USE = 3, ID_QUEST = 4,
                             ID_SHOP = 5, ID_MAP = 6, ID_PLANE_SHOP = 7, ID_FLIGHT_PLAN = 8, ID_LABO = 9,
                             ID_IMPROVE = 10, ID_GOODS = 11, ID_ARREST = 12, ID_FLYER = 13, ID_RANKUP = 14,
                             ID_AWARD = 15, ID_SLOT = 16, ID_PHONE = 17, ID_MEDAL = 18;
    static constexpr int32_t FLAG_MENU = 1;  // the way there leads through the component::MenuComponent

    static void RegistAll();  // at start-up

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
};

}  // namespace tarnwick::ui
