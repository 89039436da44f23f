/*
 * Keeps the current system record and turns the fields of a record into bytes and back. Both
 * directions walk the one list in VisitFields, so they can't fall out of step. A new record starts
 * with the default time zone, which reading replaces.
 */
#include "framework/savedata/VfSystemData.h"

#include "base/TypeInfo.h"
#include "base/java/util/JTimeZone.h"

namespace tarnwick::velto::framework::savedata {

Ref<VfSystemData> VfSystemData::current_;

VfSystemData::VfSystemData(const SlotList& slots)
    : SaveDataBase(slots, SYSBIN_END), TimeZone(java::util::JTimeZone::GetDefault()->GetID()) {}

const TypeInfo& VfSystemData::Type() {
    static const TypeInfo type = TypeInfo::Class<VfSystemData>(u"velto.framework.savedata.VfSystemData");
    return type;
}

// In their stored order. Three places belong to no field any more.
template <class Visitor>
void VfSystemData::VisitFields(Visitor visit) {
    // Written as 0, 0 and -1. Reading drops what it finds there, but without these places each
    // later field would take a wrong value.
    XInt first = 0, second = 0, third = -1;
    visit(first, second, Version, Flag, Dlcnt, BgmLevel, SeLevel, RegistWait, SaveDate, OpenHighspeed, third,
          PadMode, RestorationData, MigrationState, Interstitial, LastSaveSlot);
    visit(PlayScore, NetPlayScore, MoneyHighScore, NetMoneyHighScore);
    visit(PlayScoreName, MoneyHighScoreName, SaveName, SaveMoney, Error, TimeZone, MigrationCode,
          RankPlayScore, RankPlayScoreOld);
}

void VfSystemData::OnInnerSerialize(OutputStream& stream) {
    // The fold runs from left to right, so the list's order is the stored order.
    VisitFields([&](const auto&... fields) { (fields.Serialize(stream), ...); });
}

void VfSystemData::OnInnerDeserialize(InputStream& stream) {
    VisitFields([&](auto&... fields) { (fields.Deserialize(stream), ...); });
}

}  // namespace tarnwick::velto::framework::savedata
