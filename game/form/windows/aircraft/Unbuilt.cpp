// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(aircraft_shop)  // TYPE_PLANE_SHOP

UNBUILT(fleet)  // TYPE_PLANE_LIST

UNBUILT(aircraft_info)  // TYPE_AIRPLANE_INFO

UNBUILT(livery)  // TYPE_AIRPLANE_COLOR_SELECT

