/*
 * Adds the game's own fields to the framework's save record: a talk type and two arrays of
 * kSections scores, stored next to the slots, whose layout comes from the definitions that SLOTS
 * names.
 */
#include "game/savedata/SaveData.h"

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::savedata {

using velto::teskel::util::StreamUtil;

#define SLOTS "game/savedata/GameSlots.def"
namespace game_slots {
#include "game/savedata/SlotDefaults.inc"
}  // namespace game_slots
#undef SLOTS

SaveData::SaveData()
    : VfSaveData(game_slots::Slots()), greatestSectionScore_(kSections), latestSectionScore_(kSections) {}

void SaveData::OnSerialize(OutputStream& stream) {
    StreamUtil::WriteInt(stream, talkType_);
    StreamUtil::WriteArray(stream, greatestSectionScore_);
    StreamUtil::WriteArray(stream, latestSectionScore_);
}

// The order must be that of OnSerialize, because these calls pass values without any names.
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
