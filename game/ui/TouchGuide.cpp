#include "game/ui/TouchGuide.h"

#include <algorithm>

#include "game/component/MenuComponent.h"

namespace tarnwick::ui {

namespace {

using Menu = component::MenuComponent;

struct MenuGuide {
    int32_t guide;
    const velto::teskel::ui::Id& entry;
};

// The guides whose way leads through the menu.
constexpr MenuGuide MENUGUIDE[] = {
    {TouchGuide::ID_BUILD, Menu::ID_BUILD},       {TouchGuide::ID_USE, Menu::ID_STOCK},
    {TouchGuide::ID_QUEST, Menu::ID_QUEST},       {TouchGuide::ID_SHOP, Menu::ID_SHOP},
    {TouchGuide::ID_PLANE_SHOP, Menu::ID_SHOP},   {TouchGuide::ID_FLIGHT_PLAN, Menu::ID_FLIGHT_PLAN},
    {TouchGuide::ID_LABO, Menu::ID_LABO},         {TouchGuide::ID_IMPROVE, Menu::ID_LABO},
    {TouchGuide::ID_FLYER, Menu::ID_STOCK},       {TouchGuide::ID_RANKUP, Menu::ID_RANKUP},
    {TouchGuide::ID_AWARD, Menu::ID_AWARD_SCORE}, {TouchGuide::ID_SLOT, Menu::ID_SLOT},
    {TouchGuide::ID_PHONE, Menu::ID_STOCK},       {TouchGuide::ID_MEDAL, Menu::ID_STOCK},
};

}  // namespace

const TypeInfo& TouchGuide::Type() {
    static const TypeInfo type = TypeInfo::Class<TouchGuide>(u"ui.TouchGuide", &VfTouchGuide::Type());
    return type;
}

void TouchGuide::RegistAll() {
    for (const int32_t id : {ID_BUILD_AREA, ID_ITEM, ID_MAP, ID_GOODS, ID_ARREST})
        Regist(id, 0);
    for (const MenuGuide& pair : MENUGUIDE)
        Regist(pair.guide, FLAG_MENU);
}

bool TouchGuide::PointsAtMenu(int32_t menuId) const {
    return std::ranges::any_of(
        MENUGUIDE, [&](const MenuGuide& pair) { return IsShow(pair.guide) && pair.entry == menuId; });
}

}  // namespace tarnwick::ui
