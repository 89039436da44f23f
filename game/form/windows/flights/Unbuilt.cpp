// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(flight_board)  // TYPE_TIMETABLE

UNBUILT(plan_aircraft)  // TYPE_PLAN_AIRPLANE

UNBUILT(plan_route)  // TYPE_PLAN_ROUTE

UNBUILT(landing_slots)  // TYPE_SLOT

UNBUILT(airline_choice)  // TYPE_AIRLINE_SELECT

UNBUILT(tour_aircraft)  // TYPE_TOUR_PLANE_SELECT

UNBUILT(plan_editor)  // TYPE_FLIGHT_SCHEDULE

UNBUILT(plan_list)  // TYPE_PLAN_SELECT

