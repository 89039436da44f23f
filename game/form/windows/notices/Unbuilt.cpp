// The windows of this family that close at once.
#include "game/form/windows/WindowKind.h"

#define UNBUILT(space)                                                          \
    namespace tarnwick::form::space {                                           \
    extern constexpr WindowKind kWindow{.update = [](SubForm& w) { w.Pop(); }}; \
    }

// clang-format off
UNBUILT(new_facility)  // TYPE_NEW_BUILD

UNBUILT(new_customer)  // TYPE_NEW_CUSTOMER

UNBUILT(customer_coming)  // TYPE_CUSTOMER_COMING

UNBUILT(new_aircraft)  // TYPE_PLANE_GET

UNBUILT(new_request)  // TYPE_NEW_QUEST

UNBUILT(new_goods)  // TYPE_NEW_GOODS

UNBUILT(new_parts)  // TYPE_NEW_PARTS

UNBUILT(aircraft_improved)  // TYPE_PLANE_IMPROVE_FINISH

UNBUILT(invitation)  // TYPE_INVITE_COMING

UNBUILT(new_airline)  // TYPE_NEW_AIRLINE

UNBUILT(new_sale)  // TYPE_NEW_SALE

UNBUILT(contract_signed)  // TYPE_AIRLINE_CONTRACT

