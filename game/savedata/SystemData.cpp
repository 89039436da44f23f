#include "game/savedata/SystemData.h"

#include "base/TypeInfo.h"

namespace tarnwick::savedata {

#define SLOTS "game/savedata/SystemSlots.def"
#include "game/savedata/SlotDefaults.inc"
#undef SLOTS

SystemData::SystemData() : VfSystemData(Slots()) {}

const TypeInfo& SystemData::Type() {
    static const TypeInfo type = TypeInfo::Class<SystemData>(u"savedata.SystemData", &VfSystemData::Type());
    return type;
}

}  // namespace tarnwick::savedata
