#include "game/savedata/SystemData.h"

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

}  // namespace tarnwick::savedata
