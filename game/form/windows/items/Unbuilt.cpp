// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(inventory)  // TYPE_STOCK

UNBUILT(item_choice)  // TYPE_USE_ITEM

UNBUILT(item_effect)  // TYPE_USE_ITEM_EFFECT

UNBUILT(item_boost)  // TYPE_USE_AUB

UNBUILT(parts_choice)  // TYPE_PARTS_SELECT

