// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(city_info)  // TYPE_CITY_INFO

UNBUILT(city_list)  // TYPE_CITY_LIST

UNBUILT(sightseeing_result)  // TYPE_TOURISM_RESULT

UNBUILT(tour_city)  // TYPE_TOUR_CITY_SELECT

UNBUILT(tour_result)  // TYPE_TOUR_RESULT

UNBUILT(tour_bonus)  // TYPE_TOUR_AIRPLANE_BONUS

