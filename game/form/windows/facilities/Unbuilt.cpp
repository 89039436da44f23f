// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(facility_info)  // TYPE_BUILD_INFO

UNBUILT(facility_groups)  // TYPE_FACILITY_GROUP_LIST

UNBUILT(facility_list)  // TYPE_FACILITY_LIST

UNBUILT(equip_list)  // TYPE_FACILITY_EQUIP_LIST

UNBUILT(item_targets)  // TYPE_ITEM_FACILITY_LIST

UNBUILT(dictionary)  // TYPE_DICTIONARY

UNBUILT(runway_info)  // TYPE_RUNWAY_INFO

