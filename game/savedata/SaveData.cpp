#include "game/savedata/SaveData.h"

#include "base/TypeInfo.h"

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::savedata {

using velto::teskel::util::StreamUtil;

namespace {

const velto::framework::savedata::SlotList& Slots() {
    static const auto slots = [] {
        velto::framework::savedata::SlotList list;
#define INT_SLOT(Constant, Name, Default) list.Int(Default);
#define LONG_SLOT(Constant, Name, Default) list.Long(Default);
#define TEXT_SLOT(Constant, Name, Default) list.String(Default);
#define BINARY_SLOT(Constant, Name) list.Binary();
#include "game/savedata/GameSlots.def"
        return list;
    }();
    return slots;
}

}  // namespace

SaveData::SaveData() : VfSaveData(Slots()) {}

void SaveData::OnSerialize(OutputStream& stream) {
    StreamUtil::WriteInt(stream, talkType_);
    StreamUtil::WriteArray(stream, greatestSectionScore_);
    StreamUtil::WriteArray(stream, latestSectionScore_);
}

void SaveData::OnDeserialize(InputStream& stream) {
    talkType_ = StreamUtil::ReadInt(stream);
    StreamUtil::ReadArray(stream, greatestSectionScore_);
    StreamUtil::ReadArray(stream, latestSectionScore_);
}

const TypeInfo& SaveData::Type() {
    static const TypeInfo type = TypeInfo::Class<SaveData>(u"savedata.SaveData", &VfSaveData::Type());
    return type;
}

}  // namespace tarnwick::savedata
