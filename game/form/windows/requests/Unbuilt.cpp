// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(gift)  // TYPE_GIFT

UNBUILT(request_board)  // TYPE_QUEST_LIST

UNBUILT(request)  // TYPE_QUEST

UNBUILT(request_prize)  // TYPE_QUEST_ACHIEVE

