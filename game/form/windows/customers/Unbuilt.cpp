// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(customer_list)  // TYPE_CUSTOMER_LIST

UNBUILT(inspection)  // TYPE_THIEF_INFO

UNBUILT(sort_menu)  // TYPE_SORT_MENU

