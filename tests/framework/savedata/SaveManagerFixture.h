// A save manager over records of a few slots, in a data folder of its own, that tells in which order its
// hooks ran.
#pragma once

#include <gmock/gmock.h>

#include <filesystem>

#include "base/teskel/io/RecordStore.h"
#include "framework/savedata/VfSaveManager.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::framework::savedata {

// A number and two blocks.
inline const SlotList& TestSlots() {
    static const SlotList slots = [] {
        SlotList list;
        list.Int(0);
        list.Binary();
        list.Binary();
        return list;
    }();
    return slots;
}
struct TestSystem : VfSystemData {
    TestSystem() : VfSystemData(TestSlots()) {}
};
struct TestSave : VfSaveData {
    TestSave() : VfSaveData(TestSlots()) {}
};

class TestManager : public VfSaveManagerOf<TestSystem, TestSave> {
public:
    std::vector<std::string> Calls;  // hooks since the last look
    std::vector<std::string> TakeCalls() { return std::exchange(Calls, {}); }

    uint8_t World = 0;  // what the first block holds
    bool Broken = false;
    bool LateBlock = false;    // the last hook fills the second one
    int32_t FailingLoads = 0;  // of the next ones, in the game's own hook
    std::vector<String> Failures;
    bool Restore = true;  // the player's answer
    bool AnswersLate = false;
    bool TellsAirportsApart = false;  // by the tens of World, whose ones are then the time
    std::function<void(bool)> OpenQuestion;
    std::vector<int32_t> Restored;
    std::function<void()> OnSaved = [] {};

protected:
    void OnNewSystem() override { Calls.push_back("new system"); }
    void OnLoadSystem() override { Load("load system"); }
    void OnSaveSystem() override { Calls.push_back("save system"); }
    void OnInitGame() override { Calls.push_back("init"); }
    void OnNewGame(const Arguments& arguments) override {
        Calls.push_back("new game " + arguments.at(0).ToString().ToUtf8());
    }
    void OnLoadGame() override {
        Load("load game");
        World = Save()->bins()[0][0];
    }
    void OnPreSaveGame() override { Calls.push_back("before"); }
    void OnPrePack() override { Calls.push_back("pack"); }
    Bytes OnPack(int32_t binId) override {
        if (Broken) return nullptr;
        return binId == 0 ? Bytes::Of({World}) : Bytes(0);
    }
    void OnPostPack(const Array<Bytes>&) override {
        Calls.push_back("packed");
        Save()->ints()[0] = Save()->ints()[0] + 1;
        if (LateBlock) Save()->bins()[1] = Bytes(4);
    }
    void OnPostSaveGame() override {
        Calls.push_back("saved " + std::to_string(Slot()));
        OnSaved();
    }

    std::vector<SaveSlotInfo> GetSaveSlotInfo() const override {
        return {{0, false}, {1, false}, {0, true}, {1, true}};
    }
    Progress ProgressOf(const teskel::util::Property& slots) const override {
        if (!TellsAirportsApart) return {};
        return {slots.bins[0][0] / 10, slots.bins[0][0] % 10};
    }
    void AskRestore(const teskel::util::Property&, std::function<void(bool)> answer) override {
        Calls.push_back("ask");
        if (AnswersLate) {
            OpenQuestion = std::move(answer);
        } else {
            answer(Restore);
        }
    }
    void OnRestored(int32_t record) override { Restored.push_back(record); }
    void OnSaveFailed(const String& reason) override { Failures.push_back(reason); }

private:
    void Load(const char* call) {
        Calls.push_back(call);
        if (FailingLoads-- > 0) throw InvalidOperationException(u"a fault of the program");
    }
};

class SaveManagerFixture : public testing::Test {
protected:
    SaveManagerFixture() {
        host::Files::SetDataFolder(folder_);
        teskel::io::RecordStore::Setup();
        VfSaveManager::UseBackup = true;
    }
    ~SaveManagerFixture() override {
        std::filesystem::permissions(Path(""), std::filesystem::perms::owner_all, ignored_);
        VfSaveManager::UseBackup = false;
    }

    std::string Path(const std::string& name) const { return folder_ / "rs/" + name; }
    void Damage(const std::string& name) const {
        host::Bytes file = host::Files::Read(Path(name)).value();
        file[file.size() / 2] ^= 1;
        host::Files::Write(Path(name), file);
    }
    // The world and the number in the record of a slot, without loading it as the game.
    static std::pair<int32_t, int32_t> Stored(int32_t slot) {
        TestSave save;
        save.Load(teskel::io::RecordStore::ReadRecord(0, slot + 1));
        return {save.bins()[0][0], save.ints()[0]};
    }

    const TemporaryFolder folder_;
    std::error_code ignored_;
};

}  // namespace tarnwick::velto::framework::savedata
