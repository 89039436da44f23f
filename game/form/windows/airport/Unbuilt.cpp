// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(airport_info)  // TYPE_HOTEL_INFO

UNBUILT(customer_info)  // TYPE_CUSTOMER_INFO

UNBUILT(upkeep)  // TYPE_UPKEEP

UNBUILT(best_scenery)  // TYPE_MOOD_TOP10

UNBUILT(most_popular)  // TYPE_QUALITY_TOP10

