// Makes, loads and saves the system record and the airports. The title and save screens call it, and every
// form step may end with a save that was reserved meanwhile. The game derives its manager from the template
// at the end and fills in the hooks.
//
//     manager.LoadGame(slot);       from any thread, as everything here
//     manager.SaveGame();           on disk when it returns
//     manager.AutoSave();           packed at the end of the step; a worker writes while the game goes on
//     manager.SaveAtEnd();          the program ends
//
// Records lie in store 0: the system record is number 0, the airport of slot n number n + 1. Killed at any
// moment, the machine holds each record old or new. A record that can't be loaded gives way to its backup,
// which was made when the record was last loaded. A record that the game neither came from nor has written is
// kept when the game saves over it (RecordStore::ReplaceRecord), and so is each older backup.
#pragma once

#include <functional>
#include <mutex>
#include <set>
#include <utility>
#include <vector>

#include "base/Value.h"
#include "base/teskel/ui/app/SaveForms.h"
#include "base/teskel/ui/app/SaveLock.h"
#include "base/teskel/ui/app/SaveRecorderBase.h"
#include "framework/savedata/VfSaveData.h"
#include "framework/savedata/VfSystemData.h"
#include "host/Thread.h"

namespace tarnwick::velto::framework::savedata {

class VfSaveManager : public Object, public teskel::ui::SaveRecorderBase {
    using SaveForms = teskel::ui::SaveForms;
    using SaveLock = teskel::ui::SaveLock;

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

    // ---- Saves
    void SaveGame(bool waitForUpdated = false);  // or at the end of the form step
    void AutoSave();
    // The program ends, between two steps of the forms: the windows close, and the game is saved into the
    // automatic slot at once. False when the save has failed. An error of a window passes to the caller.
    bool SaveAtEnd();
    // After an error: stores the airport as it is, apart from the saves, for a developer to look into.
    void PutFaultAside();
    // Why a save or a load has failed, and with which file, in the player's words.
    static String ReasonOf(const std::exception& error);
    int32_t GetSaveSlot(bool automatic) const;  // where a save of the current game goes

    void CancelAutoSave();      // UI thread. One that is being written is finished.
    bool IsAutoSaving() const;  // it waits for the end of a step
    // UI thread: the save that is being written is out of date, because it was cancelled or the next one
    // waits. For hooks that could spare themselves work.
    bool IsBreak() const { return IsWorking() && (autoSaveCancelled_ || autoSaveWaits_); }

    // ---- For tools, which don't play
    void WriteSaveGame();  // the current record as it is; the game isn't asked to pack it
    void PreSaveGame() { OnPreSaveGame(); }
    void PostSaveGame() { OnPostSaveGame(); }

    // ---- The save lock: held during each step of the forms
    void Lock() override { lock_.lock(); }
    void Unlock(bool forced) override;
    void DropRequests() override { saveReserved_ = autoSaveWaits_ = false; }
    String TakeLoss() override { return std::exchange(loss_, nullptr); }

protected:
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

    // Which airport a save is of, by a number of its own, and how far it has come. Any thread.
    struct Progress {
        int64_t Airport = 0, Time = 0;
    };
    virtual Progress ProgressOf(const teskel::util::Property& /*slots*/) const { return {}; }

    // The game's slots; empty when each save goes to the slot from which the game came.
    virtual std::vector<SaveSlotInfo> GetSaveSlotInfo() const { return {}; }

    // Asks whether an older save, whose slots are given, shall take the place of one that can't be loaded. UI
    // thread; the answer may come later.
    virtual void AskRestore(const teskel::util::Property& found, std::function<void(bool)> answer);
    virtual String Describe(const teskel::util::Property& /*slots*/) const { return u""; }  // for the player
    virtual void OnRestored(int32_t record);  // a backup took the record's place
    // Tells the player that an automatic or a reserved save has failed. Once, until a save succeeds.
    virtual void OnSaveFailed(const String& reason);

private:
    // An airport between two steps: all that a worker needs to write it.
    struct PackedGame {
        int32_t Slot;
        Ref<teskel::util::Property> Slots;
        Bytes Rest;

        Bytes Payload() const;
    };
    class Beginning;

    // From what an airport is loaded.
    struct Source {
        int32_t Slot;
        bool IsBackup;

        Bytes Read() const;
    };

    void ReadSystem(const Bytes& stored);
    void Restore(int32_t record);
    void Load(const Source& source);
    std::vector<Source> FindOthers(int32_t slot) const;
    bool Offer(const Source& source);

    // ---- UI thread
    void ReadGame(const Bytes& stored);
    void InitGame();
    void StorePlayedSlot();
    static void CheckTables();
    PackedGame PackGame(bool automatic);
    Bytes Pack(int32_t binId);
    void Write(const PackedGame& game);
    void SaveNow(bool automatic);
    void FinishSave(int32_t slot);
    void TellFailure(const std::exception& error);

    static bool IsGameOnScreen();

    // ---- The automatic save (AutoSave.cpp)
    void PackAutoSave();
    void WriteAutoSave(const PackedGame& game, int64_t begun, int64_t packed);  // in ticks of the clock
    void RunOnWorker(const std::function<void()>& task);
    bool IsWorking() const;

    int32_t slot_ = -1;
    bool initialized_ = false;
    std::set<int32_t> ownRecords_;  // which the running game came from, or has written
    bool failureTold_ = false;
    String loss_;                // why the save at the end has failed
    bool saveReserved_ = false;  // for the end of the step
    SaveLock lock_;
    std::mutex savingSystem_;

    // The automatic save waits for the end of a step, is written while the worker lives, or rests. UI thread.
    bool autoSaveWaits_ = false;
    bool autoSaveCancelled_ = false;  // until its worker has ended
    SaveForms autoSaveForms_;         // that were open when it was asked for
    std::shared_ptr<host::Thread> worker_;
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
