/*
 * Makes the short summary of a saved game, with its name, money, rank and date in the game. Find
 * asks SlotManager whether there is a game, then takes the figures from the game's own record or,
 * if that fails, from a small copy among the system's data. Remember writes that copy from the
 * current slots, and Forget empties it.
 */
#include "game/savedata/SaveInfo.h"

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"
#include "game/GameCalender.h"
#include "game/S.h"
#include "game/savedata/SlotManager.h"
#include "game/ui/AppData.h"

namespace tarnwick::savedata {

using ui::AppData;
using velto::teskel::io::RecordStore;
using velto::teskel::util::Language;
using velto::teskel::util::StreamUtil;
using velto::teskel::util::StringUtil;

namespace {

// Returns a reference, so that Remember and Forget can replace the bytes in place. The summaries
// of the slots must lie next to each other from SYSSAVEB_SAVE1_INFO on.
Bytes& StoredSummary(int32_t slot) {
    return S::System::bins()[SystemData::SYSSAVEB_SAVE1_INFO + slot];
}

SaveInfo Read(int32_t slot) {
    try {
        velto::teskel::util::Property game;
        game.Load(RecordStore::ReadRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1 + slot));
        return SaveInfo(slot, game);
    } catch (const std::exception&) {
        // An exception from here on isn't caught in this function. It reaches Find, which then
        // shows a game with an unknown name.
        SaveInfo info(slot);
        java::io::ByteArrayInputStream stream(StoredSummary(slot));
        info.Deserialize(stream);
        return info;
    }
}

}  // namespace

SaveInfo::SaveInfo(int32_t slot, const velto::teskel::util::Property& game)
    : id_(slot),
      lastTime_(game.lngs[SaveData::SAVEL_LASTTIME]),
      airport_(game.lngs[SaveData::SAVEL_DATA_ID]),
      name_(game.strs[SaveData::SAVES_NAME]),
      money_(game.lngs[SaveData::SAVEL_MONEY]),
      points_(game.lngs[SaveData::SAVEL_POINT]),
      avatar_(game.ints[SaveData::SAVEI_AVATAR]),
      rank_(game.ints[SaveData::SAVEI_RANK]) {
    const main::GameCalender now(game.lngs[SaveData::SAVEL_GAMETIME]);
    // Two digits for each part below the year, and no day: year 2, month 5, 14:37 becomes 2051437.
    // Later dates give greater numbers, which IsNewerThan relies on.
    date_ = ((now.Year() * 100 + now.Month()) * 100 + now.Hour()) * 100 + now.Minute();
}

// If the record can't be read, there is a game all the same, and it may have a backup.
std::optional<SaveInfo> SaveInfo::Find(int32_t slot) {
    if (!SlotManager::ExistsGame(slot)) return {};
    try {
        return Read(slot);
    } catch (const std::exception& error) {
        velto::teskel::util::Log::Survived(u"the summary of a saved game", error);
        SaveInfo unknown(slot);
        unknown.name_ = u"???";
        return unknown;
    }
}

bool SaveInfo::IsNewerThan(const SaveInfo& other) const {
    // The date in the game decides only if both have the same lastTime_.
    return std::pair(lastTime_, date_) > std::pair(other.lastTime_, other.date_);
}

String SaveInfo::DateText() const {
    // Cuts out two digits: for 2051437, a unit of 10,000 gives 5 and a unit of 100 gives 14.
    const auto part = [this](int64_t unit) { return date_ / unit % 100; };
    // In other languages, a letter stands before it.
    const int32_t yearWidth = Language::Japanese() ? 2 : 1;
    // The tabs separate the values for <0> to <3>. Minutes are rounded down to tens, so 37 is
    // shown as 30.
    return Language::LT(u"<0>年 <1>月 <2>:<3>", StringUtil::Format(date_ / 1'000'000, yearWidth) + u"\t" +
                                                    String::Of(part(10'000)) + u"\t" +
                                                    StringUtil::Format(part(100), 2) + u"\t" +
                                                    StringUtil::Format(part(1) / 10 * 10, 2, u'0'));
}

void SaveInfo::Remember(int32_t slot) {
    java::io::ByteArrayOutputStream stream;
    SaveInfo(slot, *SlotManager::Save()->CopySlots()).Serialize(stream);
    StoredSummary(slot) = stream.ToByteArray();
}

// Both must go, since Read would otherwise fall back on the summary of the deleted game.
void SaveInfo::Forget(int32_t slot) {
    RecordStore::MarkDeleted(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1 + slot);
    StoredSummary(slot) = Bytes(0);
}

// lastTime_ and airport_ aren't stored, so a summary read from this copy doesn't have them.
// Deserialize must keep the same order.
void SaveInfo::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteLong(stream, date_);
    StreamUtil::WriteString(stream, name_);
    StreamUtil::WriteLong(stream, money_);
    StreamUtil::WriteLong(stream, points_);
    StreamUtil::WriteInt(stream, avatar_);
    StreamUtil::WriteInt(stream, rank_);
}

void SaveInfo::Deserialize(java::io::InputStream& stream) {
    date_ = StreamUtil::ReadLong(stream);
    name_ = StreamUtil::ReadString(stream);
    money_ = StreamUtil::ReadLong(stream);
    points_ = StreamUtil::ReadLong(stream);
    avatar_ = StreamUtil::ReadInt(stream);
    rank_ = StreamUtil::ReadInt(stream);
}

}  // namespace tarnwick::savedata
