/*
 * Builds the system record from the slots listed in SystemSlots.def, the list that the header's
 * constants come from too, so that defaults and slot numbers stay together.
 */
#include "game/savedata/SystemData.h"

#include "base/TypeInfo.h"

namespace tarnwick::savedata {

#define SLOTS "game/savedata/SystemSlots.def"
namespace system_slots {
#include "game/savedata/SlotDefaults.inc"
}  // namespace system_slots
#undef SLOTS

SystemData::SystemData() : VfSystemData(system_slots::Slots()) {}

const TypeInfo& SystemData::Type() {
    static const TypeInfo type = TypeInfo::Class<SystemData>(u"savedata.SystemData", &VfSystemData::Type());
    return type;
}

}  // namespace tarnwick::savedata
