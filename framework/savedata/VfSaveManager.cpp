#include "framework/savedata/VfSaveManager.h"

#include <algorithm>
#include <utility>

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
#include "framework/form/FormManager.h"
#include "framework/savedata/LaterVersionException.h"
#include "framework/script/ScriptEngine.h"
#include "framework/ui/VfDataPack.h"
#include "host/files/Files.h"

namespace tarnwick::velto::framework::savedata {

using form::FormManager;
using form::VfFormBase;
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

// The numbers and texts of a record, which can be read on any thread and change nothing.
Ref<teskel::util::Property> SlotsOf(const Bytes& record) {
    const auto slots = New<teskel::util::Property>();
    slots->Load(record);
    return slots;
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
        // Only a backup that can be loaded takes the record's place: the error may lie with the program.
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
    // Saves take turns. The thread that asked writes, but the UI thread packs, also while it waits here.
    UiThread::Wait([this] { return savingSystem_.try_lock(); }, 1, 0);
    const std::lock_guard saving(savingSystem_, std::adopt_lock);
    Bytes record;
    UiThread::RunOnUiThread([&] {
        OnSaveSystem();
        VfSystemData& system = *VfSystemData::Current();
        auto& service = VeltoBase::GetInstance();
        if (service.IsInit()) system.sysBins()[VfSystemData::SYSBIN_VELTO_SERVICE] = service.Write();
        record = system.Save();
    });
    RecordStore::WriteRecord(kStore, kSystem, record);
}

// ---- Airports

// Lives while another game begins or is loaded. If it ends without Finish, no game is current.
class VfSaveManager::Beginning {
public:
    Beginning(VfSaveManager& manager, int32_t slot, States state) : manager_(manager) {
        manager.CancelAutoSave();
        manager.OnLeaveGame();
        manager.initialized_ = false;
        manager.slot_ = slot;
        manager.ownRecords_.clear();
        manager.saveReserved_ = false;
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

    void Finish() {
        manager_.initialized_ = true;
        VfSaveData::state_ = States::OK;
    }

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
    });
}

bool VfSaveManager::ExistsGame(int32_t slot) {
    return IsStored(RecordOf(slot)) && !RecordStore::IsDeleted(kStore, RecordOf(slot));
}

void VfSaveManager::LoadGame(int32_t slot) {
    try {
        Load({slot, false});
    } catch (const LaterVersionException&) {
        throw;
    } catch (const std::exception& error) {
        for (const Source& other : FindOthers(slot)) {
            if (!Offer(other)) throw;
            try {
                Load(other);
                return Log::Survived(u"an airport's record", error);
            } catch (const std::exception& next) {
                Log::Info(u"no help for slot " + String::Of(slot), next);
            }
        }
        throw;
    }
}

void VfSaveManager::Load(const Source& source) {
    UiThread::RunOnUiThread([&] {
        const int32_t record = RecordOf(source.Slot);
        Beginning game(*this, source.Slot, States::LoadGame);
        ReadGame(source.Read());
        game.Finish();
        try {
            // Only a backup that could be loaded takes the record's place.
            if (source.IsBackup) Restore(record);
            ownRecords_.insert(record);
            StorePlayedSlot();
            // The record may hold an error that only comes in play, so the backup before it is kept.
            if (UseBackup) RecordStore::Backup(kStore, record, RecordStore::Older::IsKept);
        } catch (const std::exception& error) {
            // The airport is here, and can be played. The next save tells the player, should it fail too.
            Log::Survived(u"a save", error);
        }
    });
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
    VfSystemData::Current()->LastSaveSlot = slot_;
    SaveSystem();
}

// ---- Backups

void VfSaveManager::Restore(int32_t record) {
    if (RecordStore::Restore(kStore, record)) OnRestored(record);
}

Bytes VfSaveManager::Source::Read() const {
    const int32_t record = RecordOf(Slot);
    return IsBackup ? RecordStore::ReadBackup(kStore, record) : RecordStore::ReadRecord(kStore, record);
}

// What can be loaded in place of a slot's record: the records of its position and their backups. Those of the
// same airport come first, and of them the one that is furthest on.
std::vector<VfSaveManager::Source> VfSaveManager::FindOthers(int32_t slot) const {
    std::vector<Source> sources{{slot, false}, {slot, true}};
    const std::vector<SaveSlotInfo> slots = GetSaveSlotInfo();
    for (int32_t other = 0; other < std::ssize(slots); other++)
        if (other != slot && slots.at(other).Index == slots.at(slot).Index && ExistsGame(other))
            sources.insert(sources.end(), {{other, false}, {other, true}});

    std::vector<std::pair<Progress, Source>> readable;
    for (const Source& source : sources) {
        try {
            if (source.IsBackup && !HasBackup(RecordOf(source.Slot))) continue;
            readable.emplace_back(ProgressOf(*SlotsOf(source.Read())), source);
        } catch (const std::exception& error) {
            Log::Info(u"no help for slot " + String::Of(slot), error);
        }
    }
    if (readable.empty()) return {};
    // Even a record that can't be loaded may tell of which airport it is; else its backup does.
    const int64_t airport = readable.front().first.Airport;
    std::ranges::stable_sort(readable, std::ranges::greater(), [=](const auto& found) {
        return std::pair(found.first.Airport == airport, found.first.Time);
    });
    std::vector<Source> others;
    for (const auto& [progress, source] : readable)
        if (source.Slot != slot || source.IsBackup) others.push_back(source);
    return others;
}

// Whether the player wants this save instead. On the UI thread a dialog can't be answered while we wait for
// it. If the player agrees later, the backup takes the record's place for his next attempt.
bool VfSaveManager::Offer(const Source& source) {
    struct Question {
        std::atomic<bool> Answered = false, Accepted = false;
        bool Late = false;
    };
    const auto question = std::make_shared<Question>();
    UiThread::RunOnUiThread([&] {
        AskRestore(*SlotsOf(source.Read()), [this, question, source](bool yes) {
            question->Accepted = yes;
            question->Answered = true;
            if (yes && question->Late && source.IsBackup) Restore(RecordOf(source.Slot));
        });
    });
    if (UiThread::CheckUiThread()) {
        question->Late = !question->Answered;
    } else {
        UiThread::Wait([&] { return question->Answered.load(); }, 10, 0);
    }
    return question->Accepted;
}

void VfSaveManager::AskRestore(const teskel::util::Property& found, std::function<void(bool)> answer) {
    Dialog::Ask(u"ｴﾗｰ",
                Language::TranslateText(u"ロードに失敗しました\n１つ前のデータへ戻しますか？") + u"\n" +
                    Describe(found),
                std::move(answer));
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

void VfSaveManager::SaveGame(bool waitForUpdated) {
    UiThread::RunOnUiThread([=, this] {
        saveReserved_ |= waitForUpdated;
        if (!waitForUpdated) SaveNow(false);
    });
}

bool VfSaveManager::IsGameOnScreen() {
    const auto* forms = dynamic_cast<FormManager*>(teskel::form::FormManagerBase::GetInstance());
    const auto isGame = [](const VfFormBase& screen) {
        return screen.FormStyle == form::FormStyles::Game && screen.CheckUsable();
    };
    return forms && !forms->IsFormChanging() && forms->FindFromTop<VfFormBase>(isGame);
}

bool VfSaveManager::SaveAtEnd() {
    if (!initialized_ || !IsGameOnScreen()) return true;
    FormManager::GetInstance().CloseWindows();  // an error in this is one of the game, and nothing is saved
    try {
        SaveNow(true);
        return true;
    } catch (const std::exception& error) {
        Log::Survived(u"the last save", error);
        loss_ = Language::TranslateText(u"セーブに失敗しました") + u"\n" + ReasonOf(error);
        return false;
    }
}

void VfSaveManager::CheckTables() {
    for (data::RecordClass* table : data::DataManager::Classes()) {
        if (table->Format().BinId != data::DataFormat::kNoBin || table->Format().Fields.empty()) continue;
        throw Exception(table->Name() +
                        u" に SerializeField が登録されていますが、保存先の binId が未設定です。");
    }
}

void VfSaveManager::SaveNow(bool automatic) {
    const std::lock_guard held(lock_);
    CancelAutoSave();
    const PackedGame game = PackGame(automatic);
    Write(game);
    FinishSave(game.Slot);
    SaveSystem();
}

void VfSaveManager::FinishSave(int32_t slot) {
    const Finally putBack([this, before = std::exchange(slot_, slot)] { slot_ = before; });
    failureTold_ = false;
    OnPostSaveGame();
    VeltoBase::GetInstance().OnSaveGameEnd();
    if (IApplication* application = IApplication::GetCurrentApp()) application->StartAsyncConnectThread();
}

// On a full disk each automatic save fails. The player is told once, until a save succeeds.
void VfSaveManager::TellFailure(const std::exception& error) {
    Log::Survived(u"a save", error);
    if (!std::exchange(failureTold_, true)) OnSaveFailed(ReasonOf(error));
}

String VfSaveManager::ReasonOf(const std::exception& error) {
    if (const auto* file = dynamic_cast<const host::FileError*>(&error)) {
        static const String kWords[] = {nullptr, u"読み書きが許可されていません。", u"空き容量が足りません。",
                                        u"データが壊れています。"};
        const String& words = kWords[static_cast<size_t>(file->Why())];
        if (!words.IsNull()) return Language::LT(words) + u"\n" + String::FromUtf8(file->Path());
    }
    const auto* own = dynamic_cast<const Exception*>(&error);
    if (!own || !own->Inner()) return String::FromUtf8(error.what());
    try {
        std::rethrow_exception(own->Inner());
    } catch (const std::exception& cause) {
        return ReasonOf(cause);
    }
}

void VfSaveManager::OnSaveFailed(const String& reason) {
    Dialog::TellError(Language::TranslateText(u"セーブに失敗しました") + u"\n" + reason);
}

VfSaveManager::PackedGame VfSaveManager::PackGame(bool automatic) {
    CheckTables();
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

void VfSaveManager::Write(const PackedGame& game) {
    const int32_t record = RecordOf(game.Slot);
    if (ownRecords_.contains(record)) return RecordStore::WriteRecord(kStore, record, game.Payload());
    RecordStore::ReplaceRecord(kStore, record, game.Payload());
    ownRecords_.insert(record);
}

Bytes VfSaveManager::PackedGame::Payload() const {
    java::io::ByteArrayOutputStream payload;
    Slots->ToByteArray(payload);
    payload.Write(Rest);
    return payload.ToByteArray();
}

void VfSaveManager::PutFaultAside() {
    if (!initialized_) return;
    try {
        const PackedGame game = PackGame(true);
        RecordStore::OpenRecordStore(kStore, u"error", nullptr)
            .WriteRecord(RecordOf(game.Slot), game.Payload());
    } catch (const std::exception& error) {
        Log::Info(u"the airport can't be packed any more", error);
    }
}

void VfSaveManager::WriteSaveGame() {
    RecordStore::WriteRecord(kStore, RecordOf(slot_), VfSaveData::Current()->Save());
}

// ---- The end of a form step

void VfSaveManager::Unlock(bool forced) {
    if (!forced) return lock_.unlock();
    lock_.Free();
    try {
        if (std::exchange(saveReserved_, false)) SaveGame();
        PackAutoSave();
    } catch (const std::exception& error) {
        TellFailure(error);
    }
}

}  // namespace tarnwick::velto::framework::savedata
