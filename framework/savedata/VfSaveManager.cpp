#include "framework/savedata/VfSaveManager.h"

#include <algorithm>

#include "base/Finally.h"
#include "base/TypeInfo.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/text/TextTable.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"
#include "framework/component/VfPopupMessageComponent.h"
#include "framework/data/DataManager.h"
#include "framework/script/ScriptEngine.h"
#include "framework/ui/VfDataPack.h"

namespace tarnwick::velto::framework::savedata {

using teskel::io::RecordStore;
using teskel::system::VeltoBase;
using teskel::ui::Dialog;
using teskel::ui::IApplication;
using teskel::ui::TextTable;
using teskel::ui::UiThread;
using teskel::util::Language;
using teskel::util::Log;
using teskel::util::StreamUtil;
using States = VfSaveData::States;

namespace {

constexpr int32_t kStore = 0;
constexpr int32_t kSystem = 0;

constexpr int32_t RecordOf(int32_t slot) {
    return slot + 1;
}

bool HasBackup(int32_t record) {
    return VfSaveManager::UseBackup && RecordStore::ExistBackup(kStore, record);
}

// Also when only its backup is left.
bool IsStored(int32_t record) {
    return RecordStore::OpenRecordStore(kStore).GetRecordSize(record) > 0 || HasBackup(record);
}

// A damaged backup must not take the place of a record that the next attempt might load.
void RestoreIfWhole(int32_t record) {
    try {
        RecordStore::ReadBackup(kStore, record);
        RecordStore::Restore(kStore, record);
    } catch (const std::exception& error) {
        Log::Survived(u"restoring a backup", error);
    }
}

// Texts that are registered while a game is packed belong to its save and are dropped with the next one.
struct SaveTexts {
    SaveTexts() {
        TextTable::SetTag(u"save");
        TextTable::Clear();
    }
    ~SaveTexts() { TextTable::SetTag(u""); }
    SaveTexts(const SaveTexts&) = delete;
    SaveTexts& operator=(const SaveTexts&) = delete;

    static Bytes Pack() {
        java::io::ByteArrayOutputStream stream;
        TextTable::Serialize(stream);
        return stream.ToByteArray();
    }
};

template <class T>
class Replaced {
public:
    Replaced(T& place, T value) : place_(place), before_(std::exchange(place, std::move(value))) {}
    ~Replaced() { place_ = before_; }
    Replaced(const Replaced&) = delete;
    Replaced& operator=(const Replaced&) = delete;

private:
    T& place_;
    const T before_;
};

}  // namespace

VfSaveManager::~VfSaveManager() {
    CancelAutoSave();
    VfSystemData::current_ = nullptr;
    VfSaveData::current_ = nullptr;
    VfSaveData::state_ = States::None;
}

// ---- The system record

const TypeInfo& VfSaveManager::Type() {
    static const TypeInfo type = TypeInfo::Class<VfSaveManager>(u"velto.framework.savedata.VfSaveManager");
    return type;
}

bool VfSaveManager::ExistsSystem() {
    // An airport alone is no system record: without one a new one is made, and the airports stay.
    return IsStored(kSystem);
}

void VfSaveManager::NewSystem() {
    try {
        VfSystemData::current_ = MakeSystem();
        OnNewSystem();
    } catch (const std::exception&) {
        VfSystemData::current_ = nullptr;
        throw;
    }
}

void VfSaveManager::LoadSystem() {
    VfSystemData::current_ = nullptr;
    try {
        ReadSystem(RecordStore::ReadRecord(kStore, kSystem));
    } catch (const std::exception& error) {
        if (!HasBackup(kSystem)) throw;
        teskel::util::Log::Survived(u"the system record", error);
        // The record stays until the backup has done better: the fault may lie with neither.
        ReadSystem(RecordStore::ReadBackup(kStore, kSystem));
        Restore(kSystem);
    }
    if (UseBackup) RecordStore::Backup(kStore, kSystem);
}

void VfSaveManager::ReadSystem(const Bytes& stored) {
    try {
        const Ref<VfSystemData> record = MakeSystem();
        record->Load(stored);
        VfSystemData::current_ = record;
        OnLoadSystem();
    } catch (const std::exception&) {
        VfSystemData::current_ = nullptr;
        throw;
    }
}

void VfSaveManager::SaveSystem() {
    Bytes record;
    int64_t number = 0;
    UiThread::RunOnUiThread([&] {
        OnSaveSystem();
        record = VfSystemData::Current()->Save();
        number = ++systemPacked_;
    });
    // The thread that asked writes. Another one may have overtaken it with a newer record.
    const std::lock_guard lock(writingSystem_);
    if (number < systemWritten_) return;
    RecordStore::WriteRecord(kStore, kSystem, record);
    systemWritten_ = number;
}

// ---- Airports

// The time in which one game makes room for another. Unless it is finished, none is current at the end.
class VfSaveManager::Beginning {
public:
    Beginning(VfSaveManager& manager, int32_t slot, States state) : manager_(manager) {
        manager.CancelAutoSave();
        manager.OnLeaveGame();
        manager.initialized_ = false;
        manager.slot_ = slot;
        VfSaveData::state_ = state;
    }
    ~Beginning() {
        if (VfSaveData::state_ == States::OK) return;
        manager_.OnLeaveGame();
        manager_.initialized_ = false;
        manager_.slot_ = -1;
        VfSaveData::state_ = States::None;
        VfSaveData::current_ = nullptr;
    }
    Beginning(const Beginning&) = delete;
    Beginning& operator=(const Beginning&) = delete;

    void Finish() { VfSaveData::state_ = States::OK; }

private:
    VfSaveManager& manager_;
};

void VfSaveManager::NewGame(int32_t slot, const Arguments& arguments) {
    UiThread::RunOnUiThread([&] {
        Beginning game(*this, slot, States::NewGame);
        VfSaveData::current_ = MakeSave();
        InitGame();
        VeltoBase::GetInstance().NewGame(false);
        OnNewGame(arguments);
        StorePlayedSlot();
        game.Finish();
        FetchMemory();
    });
}

bool VfSaveManager::ExistsGame(int32_t slot) {
    return IsStored(RecordOf(slot));
}

void VfSaveManager::LoadGame(int32_t slot) {
    const int32_t record = RecordOf(slot);
    bool wasRead = false;
    const auto load = [&](bool fromBackup) {
        UiThread::RunOnUiThread([&] {
            Beginning game(*this, slot, States::LoadGame);
            ReadGame(fromBackup ? RecordStore::ReadBackup(kStore, record)
                                : RecordStore::ReadRecord(kStore, record));
            wasRead = true;
            // The record has stayed until the backup did better: the fault might have lain with neither.
            if (fromBackup) Restore(record);
            StorePlayedSlot();
            if (UseBackup) RecordStore::Backup(kStore, record);
            game.Finish();
            FetchMemory();
        });
    };
    try {
        load(false);
    } catch (const std::exception& error) {
        // If only a write has failed, the older backup would be no better.
        if (wasRead || !OfferBackup(record)) throw;
        teskel::util::Log::Survived(u"an airport's record", error);
        load(true);
    }
}

void VfSaveManager::ReadGame(const Bytes& stored) {
    const Ref<VfSaveData> save = MakeSave();
    save->Load(stored);
    VfSaveData::current_ = save;

    const Array<Bytes>& own = save->sysBins();
    StreamUtil::LoadScope callbacks;
    // The texts come first: the pool names its types through them.
    java::io::ByteArrayInputStream texts(own[VfSaveData::SYSBIN_TEXTTABLE]);
    TextTable::Deserialize(texts);
    ReadPool(own[VfSaveData::SYSBIN_DATAPACK]);
    VeltoBase::GetInstance().LoadGame(own[VfSaveData::SYSBIN_VELTO_SERVICE]);

    InitGame();
    data::DataManager::DeserializeAll(save->bins());
    OnLoadGame();
    ui::VfDataPack::EndDeserialize();
    callbacks.Finish();
}

void VfSaveManager::ReadPool(const Bytes& stored) {
    ui::VfDataPack::BeginDeserialize(stored);
}

void VfSaveManager::InitGame() {
    data::DataManager::NewGame();
    OnInitGame();
    component::VfPopupMessageComponent::ClearAll();
    script::ScriptEngine::instance().NewGame();
}

void VfSaveManager::StorePlayedSlot() {
    initialized_ = true;
    VfSystemData::Current()->LastSaveSlot = slot_;
    SaveSystem();
}

// ---- Backups

void VfSaveManager::Restore(int32_t record) {
    if (RecordStore::Restore(kStore, record)) OnRestored(record);
}

// Whether the player wants the backup. On the UI thread a dialog can't be answered while we wait for it: an
// answer that comes later prepares his next attempt.
bool VfSaveManager::OfferBackup(int32_t record) {
    if (!HasBackup(record)) return false;
    struct Offer {
        std::atomic<bool> Answered = false, Accepted = false;
        bool Late = false;
    };
    const auto offer = std::make_shared<Offer>();
    UiThread::RunOnUiThread([&] {
        AskRestore([offer, record](bool yes) {
            offer->Accepted = yes;
            offer->Answered = true;
            if (yes && offer->Late) RestoreIfWhole(record);
        });
    });
    if (UiThread::CheckUiThread()) {
        offer->Late = !offer->Answered;
    } else {
        UiThread::Wait([&] { return offer->Answered.load(); }, 10, 0);
    }
    return offer->Accepted;
}

void VfSaveManager::AskRestore(std::function<void(bool)> answer) {
    const auto dialog = New<Dialog>(Dialog::DIALOG_YESNO, u"ｴﾗｰ");
    dialog->SetText(u"ロードに失敗しました\n１つ前のデータへ戻しますか？");
    dialog->Show([answer = std::move(answer)](int32_t button) { answer(button == Dialog::BUTTON_YES); });
}

void VfSaveManager::OnRestored(int32_t record) {
    Log::Info(u"the backup of record " + String::Of(record) + u" took its place");
}

// ---- Saves

int32_t VfSaveManager::GetSaveSlot(bool automatic) const {
    const std::vector<SaveSlotInfo> slots = GetSaveSlotInfo();
    if (slot_ < 0 || slot_ >= static_cast<int32_t>(slots.size())) return slot_;
    const int32_t position = slots[static_cast<size_t>(slot_)].Index;
    const auto found = std::find_if(slots.begin(), slots.end(), [&](const SaveSlotInfo& slot) {
        return slot.Index == position && slot.Auto == automatic;
    });
    return found == slots.end() ? slot_ : static_cast<int32_t>(found - slots.begin());
}

void VfSaveManager::Request(bool automatic, bool waitForUpdated) {
    UiThread::RunOnUiThread([=, this] {
        if (waitForUpdated) {
            saveReserve_[automatic] = true;
            return;
        }
        const std::lock_guard held(lock_);
        IApplication* const application = IApplication::GetCurrentApp();
        CheckTables();
        // A program that ends has no time for the background.
        if (automatic && !(application && application->IsTermination())) {
            StartAutoSave();
        } else {
            SaveNow(automatic);
        }
        if (application) application->StartAsyncConnectThread();
    });
}

void VfSaveManager::CheckTables() {
    for (data::RecordClass* table : data::DataManager::Classes()) {
        if (table->Format().BinId != data::DataFormat::kNoBin || table->Format().Fields.empty()) continue;
        throw Exception(table->Name() +
                        u" に SerializeField が登録されていますが、保存先の binId が未設定です。");
    }
}

void VfSaveManager::SaveNow(bool automatic) {
    CancelAutoSave();
    const PackedGame game = PackGame(automatic);
    game.Write();
    FinishSave(game.Slot);
    SaveSystem();
}

void VfSaveManager::FinishSave(int32_t slot) {
    const Replaced written(slot_, slot);
    failureTold_ = false;
    OnPostSaveGame();
    VeltoBase::GetInstance().OnSaveGameEnd();
}

// Who plays on for hours with a full disk must know that nothing is saved, but not every few minutes.
void VfSaveManager::TellFailure(const std::exception& error) {
    Log::Survived(u"a save", error);
    if (!std::exchange(failureTold_, true)) OnSaveFailed(String::FromUtf8(error.what()));
}

void VfSaveManager::OnSaveFailed(const String& reason) {
    const auto dialog = New<Dialog>(Dialog::DIALOG_ERROR, u"ｴﾗｰ");
    dialog->SetText(Language::TranslateText(u"セーブに失敗しました") + u"\n" + reason.Replace(u"\t", u" "));
    dialog->Show([](int32_t) {});
}

VfSaveManager::PackedGame VfSaveManager::PackGame(bool automatic) {
    VfSaveData& save = *VfSaveData::Current();
    VeltoBase::GetInstance().OnSaveGameBegin();
    OnPreSaveGame();

    Array<Bytes> blocks(save.bins().Length());
    const Array<Bytes>& own = save.sysBins();
    const SaveTexts texts;  // to the end: the trailer names the texts of the scripts again
    ui::VfDataPack::BeginSerialize();
    OnPrePack();
    for (int32_t id = 0; id < blocks.Length(); ++id)
        blocks[id] = Pack(id);
    // The pool registers texts when it ends, so they come last.
    own[VfSaveData::SYSBIN_DATAPACK] = ui::VfDataPack::EndSerialize();
    own[VfSaveData::SYSBIN_TEXTTABLE] = SaveTexts::Pack();
    own[VfSaveData::SYSBIN_VELTO_SERVICE] = VeltoBase::GetInstance().WriteGame();
    {
        // For the last hook the blocks lie in the record, where it may reach them by their names.
        const auto exchange = [&] { std::ranges::swap_ranges(blocks.Span(), save.bins().Span()); };
        exchange();
        const Finally takeBack(exchange);
        OnPostPack(save.bins());
    }

    // Only now: the hooks change numbers of the record as well.
    PackedGame game{GetSaveSlot(automatic), save.CopySlots(), {}};
    game.Slots->bins = blocks;
    java::io::ByteArrayOutputStream rest;
    save.SerializeRest(rest);
    game.Rest = rest.ToByteArray();
    return game;
}

Bytes VfSaveManager::Pack(int32_t binId) {
    data::RecordClass* table = data::DataManager::OwnerOf(binId);
    Bytes block = table ? table->SerializeAll() : OnPack(binId);
    if (block.IsNull()) throw Exception(u"OnPack で null が返されました。ID : " + String::Of(binId));
    return block;
}

void VfSaveManager::PackedGame::Write() const {
    java::io::ByteArrayOutputStream record;
    Slots->ToByteArray(record);
    record.Write(Rest);
    RecordStore::WriteRecord(kStore, RecordOf(Slot), record.ToByteArray());
}

void VfSaveManager::WriteSaveGame() {
    RecordStore::WriteRecord(kStore, RecordOf(slot_), VfSaveData::Current()->Save());
}

// ---- The end of a form step

void VfSaveManager::Unlock(bool forced) {
    if (!forced) return lock_.unlock();
    lock_.Free();
    for (const bool automatic : {false, true}) {
        if (!std::exchange(saveReserve_[automatic], false)) continue;
        try {
            Request(automatic, false);
        } catch (const std::exception& error) {
            TellFailure(error);
        }
    }
}

}  // namespace tarnwick::velto::framework::savedata
