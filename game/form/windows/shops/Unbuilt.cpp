// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(shop)  // TYPE_SHOP

UNBUILT(medal_shop)  // TYPE_MEDAL_SHOP

UNBUILT(special_sale)  // TYPE_SPECIAL_SHOP

