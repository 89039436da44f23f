// savetool looks into saves and changes them, with the game's own save manager. DIR is the data folder of a
// player, whose records lie in its folder "rs". RECORD is 0 for the system record and n + 1 for the game in
// slot n.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <optional>

#include "base/TypeInfo.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/io/RecordStore.h"
#include "base/teskel/util/codec/CRC64.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "game/cfg/MyConfig.h"
#include "game/formula/CustomArgs.h"
#include "game/savedata/SlotManager.h"
#include "host/files/Files.h"
#include "host/files/FolderLock.h"
#include "host/headless/ProgramOptions.h"
#include "tools/savetool/SlotNames.h"

namespace tarnwick::savetool {
namespace {

using savedata::SaveData;
using savedata::SystemData;
using velto::framework::savedata::SaveDataBase;
using velto::teskel::io::RecordStore;
using velto::teskel::io::Storage;
using velto::teskel::util::CRC64;
using velto::teskel::util::Encrypter;
using velto::teskel::util::Property;

constexpr int32_t kStore = 0;
constexpr int32_t kRecords = 5;  // the system record and four games

using Arguments = std::vector<std::string>;

// The game's save manager without the game: it doesn't write the blocks anew, and doesn't ask before it uses
// a backup.
class Manager : public savedata::SlotManager {
public:
    // A save that is to be changed is read from its own slot and written back there. For playing, the game
    // also takes the other slot of the same position if it has to.
    enum class Slots { Own, AsTheGame };

    explicit Manager(Slots slots = Slots::Own) : slots_(slots) { UseBackup = true; }
    ~Manager() override { CancelAutoSave(); }

    bool TookBackup(int32_t record) const {
        return std::count(restored_.begin(), restored_.end(), record) > 0;
    }

protected:
    void ReadPool(const Bytes&) override {}  // only the game knows what is in it, and it stays as it is
    std::vector<SaveSlotInfo> GetSaveSlotInfo() const override {
        return slots_ == Slots::Own ? std::vector<SaveSlotInfo>() : SlotManager::GetSaveSlotInfo();
    }
    void AskRestore(const Property&, std::function<void(bool)> answer) override { answer(true); }
    void OnRestored(int32_t record) override {
        restored_.push_back(record);
        std::printf("record %d is damaged or missing: its backup took its place\n", record);
    }

private:
    const Slots slots_;
    std::vector<int32_t> restored_;
};

// The number of a "record" or a "slot", which begin at 0.
int32_t ToNumber(const String& kind, const std::string& argument, int32_t end) {
    const int32_t number = java::lang::JInteger::ParseInt(String::FromUtf8(argument));
    if (number < 0 || number >= end)
        throw ArgumentException(u"no " + kind + u" has the number " + String::Of(number));
    return number;
}

Ref<SaveDataBase> MakeRecord(int32_t record) {
    return record == 0 ? Ref<SaveDataBase>(New<SystemData>()) : Ref<SaveDataBase>(New<SaveData>());
}

std::span<const Slot> SlotsOf(int32_t record) {
    return record == 0 ? SystemSlots() : GameSlots();
}

// Loads as the game does. Airports can also be played without a system record.
void LoadGame(Manager& manager, int32_t slot) {
    if (!Manager::ExistsGame(slot)) throw IOException(u"slot " + String::Of(slot) + u" is empty");
    Manager::ExistsSystem() ? manager.LoadSystem() : manager.NewSystem();
    manager.LoadGame(slot);
}

int MakeSaves(const Arguments&) {
    if (RecordStore::OpenRecordStore(kStore).GetNumRecords() > 0)
        throw IOException(u"there are saves already");
    Manager manager;
    manager.NewSystem();
    manager.NewGame(0);
    manager.SaveGame();
    return 0;
}

int List(const Arguments& arguments) {
    const int32_t number = ToNumber(u"record", arguments[0], kRecords);
    const Bytes data = RecordStore::ReadRecord(kStore, number);
    if (data.IsNullOrEmpty()) throw IOException(u"there is no record " + String::Of(number));
    const Ref<SaveDataBase> record = MakeRecord(number);
    record->Load(data);
    for (const Slot& slot : SlotsOf(number))
        std::printf("%3d %-34s %s\n", slot.Index, slot.Name.data(), slot.Read(*record).c_str());
    return 0;
}

int Set(const Arguments& arguments) {
    const int32_t number = ToNumber(u"record", arguments[0], kRecords);
    const std::span<const Slot> slots = SlotsOf(number);
    const auto slot = std::ranges::find(slots, arguments[1], &Slot::Name);
    if (slot == slots.end())
        throw ArgumentException(u"the record has no slot " + String::FromUtf8(arguments[1]));

    Manager manager;
    if (number == 0) {
        if (!Manager::ExistsSystem()) throw IOException(u"there is no record 0");
        manager.LoadSystem();
        slot->Write(*SystemData::Current(), arguments[2]);
        manager.SaveSystem();
    } else {
        LoadGame(manager, number - 1);
        slot->Write(*SaveData::Current(), arguments[2]);
        manager.WriteSaveGame();
    }
    return 0;
}

// The state of one file, told without changing it.
const char* Check(int32_t record, const String& name) {
    const Bytes file = Storage::Read(Storage::MEDIA_RECORDSTORE, name);
    if (file.IsNullOrEmpty()) return "missing";
    Encrypter::Decode(file);
    const Bytes payload = file.Length() < CRC64::SIZE ? nullptr : CRC64::RemoveFrom(file);
    if (payload.IsNull()) return "damaged";
    try {
        MakeRecord(record)->Load(payload);
        return "good";
    } catch (const std::exception&) {
        return "damaged";
    }
}

int Verify(const Arguments&) {
    bool damaged = false;
    for (int32_t record = 0; record < kRecords; ++record) {
        const std::string state = Check(record, RecordStore::GetFileName(kStore, record));
        const std::string backup = Check(record, RecordStore::GetBackupFileName(kStore, record));
        std::printf("record %d: %s, backup %s\n", record, state.c_str(), backup.c_str());
        damaged |= state == "damaged" || backup == "damaged";
    }
    return damaged;
}

int Load(const Arguments& arguments) {
    const int32_t slot = ToNumber(u"slot", arguments[0], kRecords - 1);
    Manager manager(Manager::Slots::AsTheGame);
    LoadGame(manager, slot);
    const char* const what = manager.TookBackup(manager.Slot() + 1) ? "backup" : "record";
    if (manager.Slot() == slot)
        std::printf("slot %d: loaded its %s\n", slot, what);
    else
        std::printf("slot %d: loaded the %s of slot %d\n", slot, what, manager.Slot());
    return 0;
}

struct Command {
    std::string_view Name;
    size_t ArgumentCount;  // behind DIR
    int (*Run)(const Arguments&);
    bool Writes = false;
};

constexpr Command kCommands[] = {{"new", 0, MakeSaves, true},
                                 {"list", 1, List},
                                 {"set", 3, Set, true},
                                 {"verify", 0, Verify},
                                 {"load", 1, Load, true}};  // loading renews the backup, or restores from it

int ShowUse() {
    std::fputs(
        "usage: savetool new DIR                     makes a system save and an empty record in slot 0\n"
        "       savetool list DIR RECORD             every slot: index, name, value\n"
        "       savetool set DIR RECORD NAME VALUE   changes one number or text\n"
        "       savetool verify DIR                  the state of every record and its backup\n"
        "       savetool load DIR SLOT               loads as the game would\n",
        stderr);
    return 2;
}

void Start(const std::string& folder) {
    cfg::MyConfig::Create(&cfg::MyConfig::Values());
    host::Files::SetDataFolder(std::filesystem::absolute(folder).lexically_normal());
    RecordStore::Setup();
    Encrypter::LoadKey();
    Types::Register({&formula::CustomArgs::Type()});  // the scripts that wait in a save name it
}

int Main(const Arguments& arguments) {
    const auto command = std::find_if(std::begin(kCommands), std::end(kCommands), [&](const Command& c) {
        return arguments.size() == c.ArgumentCount + 2 && c.Name == arguments[0];
    });
    if (command == std::end(kCommands) || host::IsOption(arguments[1])) return ShowUse();
    const std::string& folder = arguments[1];
    try {
        if (folder.empty() || (command->Run != MakeSaves && !host::Files::FolderExists(folder)))
            throw IOException(u"there is no folder \"" + String::FromUtf8(folder) + u"\"");
        std::optional<host::FolderLock> lock;
        if (command->Writes && !lock.emplace(folder).IsHeld())
            throw IOException(u"a game or another tool is using the folder \"" + String::FromUtf8(folder) +
                              u"\"");
        Start(folder);
        const int status = command->Run({arguments.begin() + 2, arguments.end()});
        if (std::fflush(stdout) != 0) throw IOException(u"the output can't be written");
        return status;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "savetool: %s\n", error.what());
        return 1;
    }
}

}  // namespace
}  // namespace tarnwick::savetool

int main(int count, char** arguments) {
    return tarnwick::savetool::Main({arguments + 1, arguments + count});
}
