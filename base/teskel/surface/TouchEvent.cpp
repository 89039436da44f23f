/*
 * Describes a touch event as text, with its type and its area's id and value, such as
 * TouchEvent:TYPE_CLICK (7,2).
 */
#include "base/teskel/surface/TouchEvent.h"

namespace tarnwick::velto::teskel::surface {

String TouchEvent::ToString() const {
    // By type; a pinch has no name.
    constexpr std::u16string_view kNames[] = {u"DOWN",   u"UP",   u"ENTER", u"LEAVE",     u"MOVE",
                                              u"CLICK",  u"LOST", u"DRAG",  u"GRID_DRAG", u"CELL_DRAG",
                                              u"CANCEL", u"",     u"",      u"ON"};
    if (!component) return u"TouchEvent:component=";
    // The range is checked before type is used as an index. The empty names give NONE[11] and
    // NONE[12].
    const bool named = type >= 0 && type <= TYPE_ON && !kNames[type].empty();
    const String name = named ? u"TYPE_" + String(kNames[type]) : u"NONE[" + String::Of(type) + u"]";
    return u"TouchEvent:" + name + u" (" + String::Of(component->id) + u"," + String::Of(component->value) +
           u")";
}

}  // namespace tarnwick::velto::teskel::surface
