// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(fair_facility)  // TYPE_FAIR_FACILITY

UNBUILT(fair_customer)  // TYPE_FAIR_CUSTOMER

UNBUILT(fair_plan)  // TYPE_FAIR_PLAN

UNBUILT(fair_result)  // TYPE_FAIR_RESULT

UNBUILT(tv_news)  // TYPE_TV_NEWS

UNBUILT(landing_permission)  // TYPE_LANDING_DIALOG

