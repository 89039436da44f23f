/*
 * Adds the time zone, the time offset and the scripts to the record of an airport. Writing and
 * reading keep to one order of fields. Reading also reaches beyond the record: it sets the zone of
 * the library and the global time offset, even before the save manager makes the record current.
 */
#include "framework/savedata/VfSaveData.h"

#include "base/TypeInfo.h"
#include "base/java/util/JTimeZone.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/time/TimeUtil.h"
#include "framework/script/ScriptEngine.h"

namespace tarnwick::velto::framework::savedata {

using java::util::JTimeZone;
using teskel::util::StreamUtil;
using teskel::util::TimeUtil;

Ref<VfSaveData> VfSaveData::current_;

// Only notes the ID of the default zone; the library's zone is left alone until SetTimeZone.
VfSaveData::VfSaveData(const SlotList& slots)
    : SaveDataBase(slots, SYSBIN_END), timezone_(JTimeZone::GetDefault()->GetID()) {}

const TypeInfo& VfSaveData::Type() {
    static const TypeInfo type = TypeInfo::Class<VfSaveData>(u"velto.framework.savedata.VfSaveData");
    return type;
}

void VfSaveData::SetTimeZone(const String& id) {
    timezone_ = id;
    TimeUtil::SetTimeZone(JTimeZone::GetTimeZone(id));
}

void VfSaveData::OnInnerSerialize(OutputStream& stream) {
    StreamUtil::WriteInt(stream, 0);  // two fields of older games
    StreamUtil::WriteInt(stream, 0);
    StreamUtil::WriteString(stream, TimeZone());
    StreamUtil::WriteLong(stream, TimeUtil::TimeOffset);
    WriteSysBins(stream);  // a second time: this copy is the one that counts
    script::ScriptEngine::instance().Serialize(stream);
}

void VfSaveData::OnInnerDeserialize(InputStream& stream) {
    StreamUtil::ReadInt(stream);
    StreamUtil::ReadInt(stream);
    const String timeZone = StreamUtil::ReadString(stream);
    const int64_t timeOffset = StreamUtil::ReadLong(stream);
    // Overwrites the blocks that Deserialize has just read from the first copy.
    ReadSysBins(stream);
    script::ScriptEngine::Skip(stream);  // they come from a block of the game, once their texts are there

    // Applied after all reads of this part, so a failure in one of them leaves the zone and offset
    // as they were.
    SetTimeZone(timeZone);
    TimeUtil::TimeOffset = timeOffset;
}

}  // namespace tarnwick::velto::framework::savedata
