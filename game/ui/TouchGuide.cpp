/*
 * Registers the targets of the guide, those reached through the menu with FLAG_MENU and the others
 * with no flag.
 */
#include "game/ui/TouchGuide.h"

namespace tarnwick::ui {

const TypeInfo& TouchGuide::Type() {
    static const TypeInfo type = TypeInfo::Class<TouchGuide>(u"ui.TouchGuide", &VfTouchGuide::Type());
    return type;
}

void TouchGuide::RegistAll() {
    // Each ID of the header stands in exactly one of these two lists; a new one must be added to
    // the list that fits its way there.
    for (const int32_t id : {ID_BUILD_AREA, ID_ITEM, ID_MAP, ID_GOODS, ID_ARREST})
        Regist(id, 0);
    for (const int32_t id : {ID_BUILD, ID_USE, ID_QUEST, ID_SHOP, ID_PLANE_SHOP, ID_FLIGHT_PLAN, ID_LABO,
                             ID_IMPROVE, ID_FLYER, ID_RANKUP, ID_AWARD, ID_SLOT, ID_PHONE, ID_MEDAL})
        Regist(id, FLAG_MENU);
}

}  // namespace tarnwick::ui
