// Makes, loads and saves the system record and the airports. The title and save screens call it, and every
// form step may end with a save that was reserved meanwhile. The game derives its manager from the template
// at the end and fills in the hooks.
//
//     manager.LoadGame(slot);       from any thread, as everything here
//     manager.SaveGame();           on disk when it returns
//     manager.AutoSave();           packed between two steps; a worker writes while the game goes on
//
// Records lie in store 0: the system record is number 0, the airport of slot n number n + 1. Killed at any
// moment, the machine holds each record old or new. A record that can't be loaded gives way to its backup,
// which was made when the record was last loaded, and is kept aside (RecordStore::KeepAside).
#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <optional>
#include <vector>

#include "base/Value.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/SaveRecorderBase.h"
#include "framework/savedata/SaveForms.h"
#include "framework/savedata/SaveLock.h"
#include "framework/savedata/VfSaveData.h"
#include "framework/savedata/VfSystemData.h"

namespace tarnwick::velto::framework::savedata {

class VfSaveManager : public Object, public teskel::ui::SaveRecorderBase {
public:
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    using Arguments = std::vector<Value>;

    // The save position that a slot belongs to, and whether it is the one for automatic saves.
    struct SaveSlotInfo {
        int32_t Index;
        bool Auto;
    };

    static VfSaveManager* GetInstance() {
        return dynamic_cast<VfSaveManager*>(SaveRecorderBase::GetInstance());
    }

    // Keep backups, and let them take the place of damaged records.
    static inline bool UseBackup = false;

    // ---- The system record
    static bool ExistsSystem();
    void NewSystem();  // stores nothing yet
    void LoadSystem();
    void SaveSystem();

    // ---- Airports. A new one is stored with its first save. After an error none is current.
    void NewGame(int32_t slot, const Arguments& arguments = {});
    static bool ExistsGame(int32_t slot);
    void LoadGame(int32_t slot);            // asks the player before it takes a backup
    int32_t Slot() const { return slot_; }  // -1 without a game
    bool IsInitialized() const { return initialized_; }

    // ---- Saves. With `waitForUpdated` the save is made at the end of the form step.
    void SaveGame(bool waitForUpdated = false) { Request(false, waitForUpdated); }
    void AutoSave(bool waitForUpdated = false) { Request(true, waitForUpdated); }
    int32_t GetSaveSlot(bool automatic) const;  // where a save of the current game goes
    // Writes the current record as it is, without asking the game to pack it.
    void WriteSaveGame();

    void CancelAutoSave();  // returns when its thread has ended
    bool IsAutoSaving() const;

    // ---- The save lock: held during each step of the forms
    void Lock() override { lock_.lock(); }
    void Unlock(bool forced) override;

protected:
    VfSaveManager() = default;
    ~VfSaveManager() override;  // then no record is current

    virtual Ref<VfSystemData> MakeSystem() const = 0;
    virtual Ref<VfSaveData> MakeSave() const = 0;

    // ---- Hooks of the game, in the order in which they come. All run on the UI thread.
    virtual void OnNewSystem() {}
    virtual void OnLoadSystem() {}
    virtual void OnSaveSystem() {}  // before each save of the system record

    virtual void OnLeaveGame() {}  // another is about to begin, or has failed to
    virtual void OnInitGame() {}   // the content records are reset
    virtual void OnNewGame(const Arguments&) {}
    virtual void OnLoadGame() {}  // the content records are restored

    virtual void OnPreSaveGame() {}
    virtual void OnPrePack() {}
    virtual Bytes OnPack(int32_t binId) = 0;  // the content of a block that no content table owns; never null
    virtual void OnPostPack(const Array<Bytes>& /*blocks*/) {}
    virtual void OnPostSaveGame() {}  // the game is written, in the slot that Slot() tells meanwhile

    // The objects that packs share, before any block is read.
    virtual void ReadPool(const Bytes& stored);

    // The game's slots; empty when each save goes to the slot from which the game came.
    virtual std::vector<SaveSlotInfo> GetSaveSlotInfo() const { return {}; }

    // Asks whether the backup shall take the place of an airport that can't be loaded. UI thread; the answer
    // may come later.
    virtual void AskRestore(std::function<void(bool)> answer);
    virtual void OnRestored(int32_t record);  // a backup took the record's place
    // A save that nobody waits for has failed, and the last one had not: tells the player.
    virtual void OnSaveFailed(const String& reason);

private:
    // An airport between two steps: all that a worker needs to write it.
    struct PackedGame {
        int32_t Slot;
        Ref<teskel::util::Property> Slots;
        Bytes Rest;

        void Write() const;
    };
    class Beginning;

    void ReadSystem(const Bytes& stored);
    void Restore(int32_t record);
    bool OfferBackup(int32_t record);

    // ---- UI thread
    void ReadGame(const Bytes& stored);
    void InitGame();
    void StorePlayedSlot();
    static void CheckTables();
    PackedGame PackGame(bool automatic);
    Bytes Pack(int32_t binId);
    void SaveNow(bool automatic);
    void FinishSave(int32_t slot);
    void TellFailure(const std::exception& error);

    void Request(bool automatic, bool waitForUpdated);

    // ---- The background save
    void FetchMemory();
    void StartAutoSave();
    void RunAutoSave();
    void AutoSavePass();
    std::optional<PackedGame> PackForAutoSave();

    int32_t slot_ = -1;
    bool initialized_ = false;
    bool failureTold_ = false;
    bool saveReserve_[2] = {};  // for the end of the step: a save, an automatic one
    SaveLock lock_;

    int64_t systemPacked_ = 0;   // how many system records were packed; UI thread
    std::mutex writingSystem_;   // of the next one
    int64_t systemWritten_ = 0;  // which of them is on disk

    java::lang::JThread asThread_;  // UI thread
    std::atomic<bool> asRunning_ = false;
    std::atomic<bool> asPacking_ = false;
    std::atomic<bool> asCancel_ = false;
    std::atomic<bool> asRedo_ = false;  // another one was asked for meanwhile
    SaveForms asForms_;
};

// The manager over a game's own record classes.
template <class SystemData, class SaveData>
class VfSaveManagerOf : public VfSaveManager {
public:
    static Ref<SystemData> System() { return Cast<SystemData>(VfSystemData::Current()); }
    static Ref<SaveData> Save() { return Cast<SaveData>(VfSaveData::Current()); }

protected:
    Ref<VfSystemData> MakeSystem() const override { return New<SystemData>(); }
    Ref<VfSaveData> MakeSave() const override { return New<SaveData>(); }
};

}  // namespace tarnwick::velto::framework::savedata
