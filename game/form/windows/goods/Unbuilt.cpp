// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(goods_choice)  // TYPE_GOODS_SELECT

UNBUILT(goods_slots)  // TYPE_GOODS_CUSTOM

UNBUILT(goods_result)  // TYPE_GOODS_SETTING_FINISH

UNBUILT(goods_level)  // TYPE_GOODS_LEVELUP

