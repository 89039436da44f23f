#include "game/savedata/SaveInfo.h"

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "game/GameCalender.h"
#include "game/S.h"
#include "game/savedata/SlotManager.h"
#include "game/ui/AppData.h"

namespace tarnwick::savedata {

using ui::AppData;
using velto::teskel::io::RecordStore;
using velto::teskel::io::Storage;
using velto::teskel::util::StreamUtil;

namespace {

Bytes& StoredSummary(int32_t slot) {
    return S::System::bins()[SystemData::SYSSAVEB_SAVE1_INFO + slot];
}

String MarkOfDeletion(int32_t slot) {
    return RecordStore::GetMarkFileName(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1 + slot);
}

bool IsDeleted(int32_t slot) {
    return Storage::Exists(Storage::MEDIA_RECORDSTORE, MarkOfDeletion(slot));
}

SaveInfo Summarize(int32_t slot, const SaveData& game) {
    const main::GameCalender now(game.lngs()[SaveData::SAVEL_GAMETIME]);
    SaveInfo info(slot);
    info.date_ = ((now.Year() * 100 + now.Month()) * 100 + now.Hour()) * 100 + now.Minute();
    info.name_ = game.strs()[SaveData::SAVES_NAME];
    info.money_ = game.lngs()[SaveData::SAVEL_MONEY];
    info.points_ = game.lngs()[SaveData::SAVEL_POINT];
    info.avatar_ = game.ints()[SaveData::SAVEI_AVATAR];
    info.rank_ = game.ints()[SaveData::SAVEI_RANK];
    return info;
}

SaveInfo Read(int32_t slot) {
    if (StoredSummary(slot).IsNullOrEmpty()) {
        const auto game = New<SaveData>();
        game->Load(RecordStore::ReadRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1 + slot));
        return Summarize(slot, *game);
    }
    SaveInfo info(slot);
    java::io::ByteArrayInputStream stream(StoredSummary(slot));
    info.Deserialize(stream);
    return info;
}

}  // namespace

// What can't be read still stands for a game, which may well be whole or have a backup.
std::optional<SaveInfo> SaveInfo::Find(int32_t slot) {
    if (IsDeleted(slot) || (StoredSummary(slot).IsNullOrEmpty() && !SlotManager::ExistsGame(slot))) return {};
    try {
        return Read(slot);
    } catch (const Exception& error) {
        velto::teskel::util::Log::Survived(u"the summary of a saved game", error);
        SaveInfo unknown(slot);
        unknown.name_ = u"???";
        return unknown;
    }
}

void SaveInfo::Remember(int32_t slot) {
    java::io::ByteArrayOutputStream stream;
    Summarize(slot, *SlotManager::Save()).Serialize(stream);
    StoredSummary(slot) = stream.ToByteArray();
    if (IsDeleted(slot)) Storage::Delete(Storage::MEDIA_RECORDSTORE, MarkOfDeletion(slot));
}

void SaveInfo::Forget(int32_t slot) {
    Storage::Write(Storage::MEDIA_RECORDSTORE, true, MarkOfDeletion(slot), Bytes(1));
    StoredSummary(slot) = Bytes(0);
}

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
