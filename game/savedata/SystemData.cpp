#include "game/savedata/SystemData.h"

#include "base/TypeInfo.h"

namespace tarnwick::savedata {
namespace {

const velto::framework::savedata::SlotList& Slots() {
    static const auto slots = [] {
        velto::framework::savedata::SlotList list;
#define INT_SLOT(Constant, Name, Default) list.Int(Default);
#define LONG_SLOT(Constant, Name, Default) list.Long(Default);
#define TEXT_SLOT(Constant, Name, Default) list.String(Default);
#define BINARY_SLOT(Constant, Name) list.Binary();
#include "game/savedata/SystemSlots.def"
        return list;
    }();
    return slots;
}

}  // namespace

SystemData::SystemData() : VfSystemData(Slots()) {}

const TypeInfo& SystemData::Type() {
    static const TypeInfo type = TypeInfo::Class<SystemData>(u"savedata.SystemData", &VfSystemData::Type());
    return type;
}

}  // namespace tarnwick::savedata
