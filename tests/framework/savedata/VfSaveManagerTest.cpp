/*
 * Plays the manager against real record files: the tests save, damage, rename or block them, load
 * again and compare hooks, stored values and files. Slot n is record n + 1, so slot 0 is the file
 * 0001, and 0000 is the system record. A load that succeeds makes the _backup and a save replaces
 * the record, hence the recurring save, load, save, which leaves an older world in the backup and
 * a newer one in the record. Records set aside end in _kept1, _kept2 and so on; World marks which
 * copy was loaded.
 */
#include "framework/savedata/VfSaveManager.h"

#include "base/Finally.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/text/TextTable.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "host/Errors.h"
#include "tests/framework/data/TestRecords.h"
#include "tests/framework/savedata/SaveManagerFixture.h"

namespace tarnwick::velto::framework::savedata {
namespace {

using teskel::io::RecordStore;
using teskel::ui::TextTable;
using teskel::util::IllegalFileException;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using States = VfSaveData::States;

class VfSaveManagerTest : public SaveManagerFixture {
protected:
    // Leaves the system record on disk but none for the slot; World keeps its value, as the hooks
    // of a new game don't touch it.
    void StartGame(int32_t slot) {
        manager_.NewSystem();
        manager_.NewGame(slot, {u"Tarnwick"});
        manager_.TakeCalls();
    }
    // A load that fails must not fall back to the game that ran before: record, state and slot are
    // all gone.
    void ExpectNoGame() const {
        EXPECT_EQ(VfSaveData::Current(), nullptr);
        EXPECT_EQ(VfSaveData::State(), States::None);
        EXPECT_EQ(manager_.Slot(), -1);
        EXPECT_FALSE(manager_.IsInitialized());
    }

    TestManager manager_;
};

TEST_F(VfSaveManagerTest, ANewGameIsStoredWithItsFirstSave) {
    EXPECT_FALSE(VfSaveManager::ExistsSystem());
    manager_.NewSystem();
    EXPECT_FALSE(VfSaveManager::ExistsSystem());
    manager_.NewGame(1, {u"Tarnwick"});
    EXPECT_THAT(manager_.TakeCalls(), ElementsAre("new system", "init", "new game Tarnwick", "save system"));
    EXPECT_EQ(VfSaveData::State(), States::OK);
    EXPECT_TRUE(VfSaveManager::ExistsSystem());
    EXPECT_FALSE(VfSaveManager::ExistsGame(1));

    manager_.World = 7;
    manager_.SaveGame();
    EXPECT_THAT(manager_.TakeCalls(), ElementsAre("before", "pack", "packed", "saved 1", "save system"));
    EXPECT_TRUE(VfSaveManager::ExistsGame(1));
    EXPECT_THAT(Stored(1), Pair(7, 1));                 // also what changed while it was packed
    EXPECT_EQ(manager_.Save()->bins()[0].Length(), 0);  // the blocks are not kept in memory

    // Cleared so that the 7 can come from the record alone. The load ends with a system save,
    // since LastSaveSlot is part of that record.
    manager_.World = 0;
    manager_.LoadGame(1);
    EXPECT_THAT(manager_.TakeCalls(), ElementsAre("init", "load game", "save system"));
    EXPECT_EQ(manager_.World, 7);
    EXPECT_EQ(manager_.System()->LastSaveSlot, 1);
}

TEST_F(VfSaveManagerTest, EachPositionHasASlotForThePlayersSaves) {
    // Slot 2 is the automatic one of position 0, so a save of the player goes to slot 0, record 1,
    // while the game stays in slot 2.
    StartGame(2);
    manager_.SaveGame();
    EXPECT_THAT(manager_.TakeCalls(), testing::Contains("saved 0"));
    EXPECT_EQ(manager_.Slot(), 2);
    EXPECT_TRUE(RecordStore::OpenRecordStore(0).ExistRecord(1));
    EXPECT_FALSE(RecordStore::OpenRecordStore(0).ExistRecord(3));
    EXPECT_EQ(manager_.GetSaveSlot(true), 2);
}

TEST_F(VfSaveManagerTest, ReservedSavesComeAtTheEndOfTheStep) {
    StartGame(0);
    manager_.Lock();
    manager_.SaveGame(true);
    manager_.SaveGame(true);
    EXPECT_THAT(manager_.TakeCalls(), IsEmpty());
    // A step that breaks off leaves the reservation standing; the next Unlock(true) carries out
    // both requests as one save.
    manager_.Unlock(false);
    EXPECT_THAT(manager_.TakeCalls(), IsEmpty());
    manager_.Unlock(true);
    EXPECT_THAT(manager_.TakeCalls(), ElementsAre("before", "pack", "packed", "saved 0", "save system"));
    manager_.Unlock(true);
    EXPECT_THAT(manager_.TakeCalls(), IsEmpty());
}

TEST_F(VfSaveManagerTest, AFailedSaveLeavesRecordAndGameAsTheyWere) {
    StartGame(0);
    manager_.World = 1;
    manager_.SaveGame();
    manager_.World = 2;
    manager_.Broken = true;
    try {
        manager_.SaveGame();
        FAIL();
    } catch (const Exception& error) {
        EXPECT_EQ(error.Message(), String(u"OnPack で null が返されました。ID : 0"));
    }
    EXPECT_THAT(Stored(0), Pair(1, 1));
    EXPECT_EQ(manager_.Slot(), 0);

    // The next save drops the texts of the failed one, but not those that the game has registered since.
    const int32_t text = TextTable::Regist(u"kept");
    manager_.Broken = false;
    manager_.SaveGame();
    // World 2 and counter 2, not 3: the failed save stopped in OnPack, before OnPostPack could
    // count it.
    EXPECT_THAT(Stored(0), Pair(2, 2));
    EXPECT_EQ(TextTable::Get(text), String(u"kept"));
}

TEST_F(VfSaveManagerTest, TablesTravelInTheirBlocks) {
    using namespace data;
    DataManager::Init({&Kiosk::Class()});
    const Finally noTables([] { DataManager::Init({}); });
    Kiosk::Class().LoadAll(kHeader + u"0\t0\ta\t0\t5\n");
    StartGame(0);
    Kiosk::Get(0).sold_ = 4;
    manager_.SaveGame();
    StartGame(1);
    // The new game has reset the table, so the 4 below can come from the record alone.
    EXPECT_EQ(Kiosk::Get(0).sold_, 0);
    manager_.LoadGame(0);
    EXPECT_EQ(Kiosk::Get(0).sold_, 4);
}

struct Homeless : data::TestRecord<Homeless> {
    static TypeInfo Describe() { return Named(u"Homeless"); }
    static std::vector<data::SerializeField> Saved() { return {data::SerializeField(u"_sort_")}; }
};

TEST_F(VfSaveManagerTest, TablesWithoutABlockAreNoticed) {
    StartGame(0);
    data::DataManager::Init({&Homeless::Class()});
    EXPECT_THROW(manager_.SaveGame(), Exception);
    data::DataManager::Init({});
    // The missing block is noticed before the first hook, not halfway through a save.
    EXPECT_THAT(manager_.TakeCalls(), IsEmpty());
}

TEST_F(VfSaveManagerTest, ADamagedAirportGivesWayToItsBackup) {
    StartGame(0);
    manager_.World = 1;
    manager_.SaveGame();
    manager_.LoadGame(0);  // makes the backup
    manager_.World = 2;
    manager_.SaveGame();
    Damage("0001");

    // With the answer no, the fault of the newest record reaches the caller and no game is left.
    manager_.Restore = false;
    EXPECT_THROW(manager_.LoadGame(0), IllegalFileException);
    ExpectNoGame();
    manager_.Restore = true;
    manager_.TakeCalls();
    manager_.LoadGame(0);
    // The question comes before init: the damage shows when the record is read, so no loading hook
    // has run on the broken one.
    EXPECT_THAT(manager_.TakeCalls(), ElementsAre("ask", "init", "load game", "save system"));
    EXPECT_THAT(manager_.Restored, ElementsAre(1));
    EXPECT_EQ(manager_.World, 1);
    EXPECT_TRUE(RecordStore::ExistBackup(0, 1));  // the good record has a new one

    // Both damaged: nothing to ask.
    Damage("0001");
    Damage("0001_backup");
    EXPECT_THROW(manager_.LoadGame(0), IllegalFileException);
    EXPECT_THAT(manager_.TakeCalls(), IsEmpty());
    ExpectNoGame();
}

TEST_F(VfSaveManagerTest, ADamagedAirportGivesWayToTheNewestWholeSaveOfIt) {
    manager_.TellsAirportsApart = true;
    constexpr int32_t kAutomatic = 2;
    // The tens of World name the airport and the ones its time. 17 is the same airport as the
    // backup's 13 and later, so it wins; 12 is the same but earlier, and 29 is another airport, so
    // both give way to 13.
    const struct {
        uint8_t automatic;  // what the automatic slot holds beside a backup of 13
        int32_t slot;
        uint8_t loaded;
    } cases[] = {{17, kAutomatic, 17}, {12, 0, 13}, {29, 0, 13}};
    for (const auto& c : cases) {
        StartGame(0);
        std::filesystem::remove(Path("0003_backup"));
        manager_.World = c.automatic;
        manager_.SaveGame();
        std::filesystem::rename(Path("0001"), Path("0003"));
        manager_.World = 13;
        manager_.SaveGame();
        manager_.LoadGame(0);
        manager_.World = 18;
        manager_.SaveGame();
        Damage("0001");
        manager_.LoadGame(0);
        EXPECT_EQ(manager_.Slot(), c.slot);
        EXPECT_EQ(manager_.World, c.loaded);
    }
}

TEST_F(VfSaveManagerTest, WhenAnotherSaveCannotBeLoadedEitherTheNextIsOffered) {
    manager_.TellsAirportsApart = true;
    StartGame(0);
    manager_.World = 17;
    manager_.SaveGame();
    std::filesystem::rename(Path("0001"), Path("0003"));
    manager_.World = 13;
    manager_.SaveGame();
    manager_.LoadGame(0);
    manager_.World = 15;
    manager_.SaveGame();

    // The newest record 15 fails, then 17 from the automatic slot, the latest of the others; the
    // backup 13 is third and loads.
    manager_.FailingLoads = 2;
    manager_.LoadGame(0);
    EXPECT_EQ(manager_.Slot(), 0);
    EXPECT_EQ(manager_.World, 13);
}

TEST_F(VfSaveManagerTest, AnAirportThatIsContinuedSparesTheBackupOfAnother) {
    manager_.TellsAirportsApart = true;
    StartGame(0);
    for (const uint8_t world : {18, 21}) {
        manager_.World = world;
        manager_.SaveGame();
        if (world == 18) manager_.LoadGame(0);
    }
    std::filesystem::remove(Path("0001_kept1"));  // that save's own copy of the record
    const host::Bytes backup = host::Files::Read(Path("0001_backup")).value();
    // World 21 is another airport than the 18 in the backup, so the first load sets that backup
    // aside before it makes its own. By the second load the backup is of the same airport, and no
    // further copy is due.
    manager_.LoadGame(0);
    manager_.LoadGame(0);
    EXPECT_EQ(host::Files::Read(Path("0001_kept1")), backup);
    EXPECT_FALSE(host::Files::Exists(Path("0001_kept2")));
}

// The newest record may hold the cause of an error that only comes in play, and be saved with it each time.
TEST_F(VfSaveManagerTest, TheSaveFromBeforeStaysHoweverOftenANewerOneIsContinued) {
    manager_.TellsAirportsApart = true;
    StartGame(0);
    manager_.World = 11;
    manager_.SaveGame();
    const host::Bytes before = host::Files::Read(Path("0001")).value();
    manager_.LoadGame(0);
    // Airport 1 goes from time 1 to time 2 and is loaded twice a round, so the backup is due for
    // renewal again and again. The first copy must stay the record of 11; a second one is there
    // from the second round on.
    for (int32_t i = 0; i < 20; i++) {
        manager_.World = 12;
        manager_.SaveGame();
        for (int32_t again = 0; again < 2; again++)
            manager_.LoadGame(0);
        EXPECT_EQ(host::Files::Read(Path("0001_kept1")), before);
        EXPECT_EQ(host::Files::Exists(Path("0001_kept2")), i > 0);
    }
}

TEST_F(VfSaveManagerTest, AnEmptySlotHasNothingToLoad) {
    StartGame(0);
    EXPECT_THROW(manager_.LoadGame(3), IOException);
    EXPECT_THAT(manager_.TakeCalls(), IsEmpty());
    ExpectNoGame();
    // Asking for the empty record 4 has already ended the running game, so there is nothing to
    // save.
    EXPECT_THROW(manager_.SaveGame(), NullReferenceException);
}

// When the airport is whole but the disk is full, it can be played, and no older backup must replace it.
TEST_F(VfSaveManagerTest, AFailedWriteKeepsNobodyFromPlaying) {
    StartGame(0);
    manager_.SaveGame();
    manager_.LoadGame(0);
    manager_.World = 2;
    manager_.SaveGame();
    manager_.TakeCalls();
    // First the backup, then the system record can't be written; the load has to go through in
    // both cases, with world 2 from the record.
    for (const char* blocked : {"0001_backup", "0000"}) {
        std::filesystem::remove(Path(blocked));
        std::filesystem::create_directory(Path(blocked));  // in the way, for root as well
        manager_.World = 0;
        manager_.LoadGame(0);
        EXPECT_THAT(manager_.TakeCalls(), ElementsAre("init", "load game", "save system")) << blocked;
        EXPECT_EQ(manager_.World, 2);
        EXPECT_TRUE(manager_.IsInitialized());
    }
    EXPECT_THAT(Stored(0), Pair(2, 2));
    EXPECT_THROW(manager_.SaveGame(), IOException);  // for the settings; the airport is written
    EXPECT_FALSE(host::Files::Exists(Path("0001_kept1"))) << "the game has come from it";
}

TEST_F(VfSaveManagerTest, TheSystemRecordIsRestoredWithoutAQuestion) {
    StartGame(2);
    // Loading makes the backup, as with an airport, so LastSaveSlot 2 from the new game survives
    // the damage.
    manager_.LoadSystem();
    Damage("0000");
    manager_.TakeCalls();
    manager_.LoadSystem();
    EXPECT_THAT(manager_.TakeCalls(), ElementsAre("load system"));
    EXPECT_THAT(manager_.Restored, ElementsAre(0));
    EXPECT_EQ(manager_.System()->LastSaveSlot, 2);

    std::filesystem::remove(Path("0000"));
    EXPECT_TRUE(VfSaveManager::ExistsSystem());
    std::filesystem::remove(Path("0000_backup"));
    manager_.SaveGame();  // airports alone are no system record
    // The save has written the system record anew, so it has to go once more; record 1 is still
    // there.
    std::filesystem::remove(Path("0000"));
    EXPECT_FALSE(VfSaveManager::ExistsSystem());
    EXPECT_THROW(manager_.LoadSystem(), IOException);
    EXPECT_EQ(VfSystemData::Current(), nullptr);
}

TEST_F(VfSaveManagerTest, AnErrorOfTheProgramInLoadingCostsNoAirport) {
    StartGame(0);
    manager_.World = 1;
    manager_.SaveGame();
    manager_.LoadGame(0);
    manager_.World = 200;
    manager_.SaveGame();
    const host::Bytes newest = host::Files::Read(Path("0001")).value();

    manager_.FailingLoads = 2;  // the backup does no better, so all stays as it is
    EXPECT_THROW(manager_.LoadGame(0), InvalidOperationException);
    EXPECT_EQ(host::Files::Read(Path("0001")), newest);
    EXPECT_TRUE(RecordStore::ExistBackup(0, 1));

    // Now the record with 200 fails and the backup with 1 loads. The error is counted although
    // nothing is thrown, and the newest record moves to a numbered copy instead of being lost.
    manager_.FailingLoads = 1;
    const int64_t errors = host::Errors::Count();
    manager_.LoadGame(0);
    EXPECT_EQ(host::Errors::Count(), errors + 1);
    EXPECT_EQ(manager_.World, 1);
    EXPECT_EQ(host::Files::Read(Path("0001_kept1")), newest);

    manager_.SaveGame();
    manager_.FailingLoads = 1;
    manager_.LoadGame(0);
    EXPECT_EQ(host::Files::Read(Path("0001_kept1")), newest) << "what was kept is never overwritten";
    EXPECT_EQ(RecordStore::OpenRecordStore(0).GetNumRecords(), 2);
}

TEST_F(VfSaveManagerTest, AnErrorOfTheProgramInLoadingCostsNoSystemRecord) {
    StartGame(0);
    manager_.LoadSystem();
    manager_.NewGame(1, {u"Second"});
    const host::Bytes newest = host::Files::Read(Path("0000")).value();

    manager_.FailingLoads = 2;
    EXPECT_THROW(manager_.LoadSystem(), InvalidOperationException);
    EXPECT_EQ(host::Files::Read(Path("0000")), newest);
    manager_.FailingLoads = 1;
    manager_.LoadSystem();
    EXPECT_EQ(host::Files::Read(Path("0000_kept1")), newest);
}

TEST_F(VfSaveManagerTest, ALateYesTakesTheBackupOnlyIfItIsWhole) {
    StartGame(0);
    manager_.AnswersLate = true;
    for (const bool whole : {false, true}) {
        manager_.World = 1;
        manager_.SaveGame();
        manager_.LoadGame(0);
        manager_.World = 200;
        manager_.SaveGame();
        const host::Bytes newest = host::Files::Read(Path("0001")).value();
        if (!whole) Damage("0001_backup");

        // AnswersLate stores the callback, so the load can't wait for it and ends with its error.
        // With a damaged backup there is nothing to offer and OpenQuestion stays empty; with a
        // whole one the later yes puts the record of 200 aside and the next load gives 1.
        manager_.FailingLoads = 1;
        EXPECT_THROW(manager_.LoadGame(0), InvalidOperationException);
        EXPECT_EQ(static_cast<bool>(manager_.OpenQuestion), whole);
        if (whole) manager_.OpenQuestion(true);
        // The copies before it are those of earlier backups, of which the first was damaged.
        EXPECT_EQ(host::Files::Read(Path(whole ? "0001_kept3" : "0001")), newest);
        manager_.LoadGame(0);
        EXPECT_EQ(manager_.World, whole ? 1 : 200);
    }
}

TEST_F(VfSaveManagerTest, NoSaveDestroysWhatTheGameHasNotComeFrom) {
    StartGame(0);
    const auto save = [&](uint8_t world) {
        manager_.World = world;
        manager_.SaveGame();
        return host::Files::Read(Path("0001"));
    };
    const auto kept = [&] {
        return std::ranges::count_if(host::Files::ListTree(Path("")),
                                     [](auto& name) { return name.starts_with("0001_kept"); });
    };
    save(1);
    save(2);
    manager_.LoadGame(0);
    EXPECT_EQ(kept(), 0);

    // Slot 2 gets a copy of the save of 2, so the game loaded from it has not come from the 3 that
    // stands in slot 0. Saving 4 must keep that 3; saving 5 replaces the game's own 4 and keeps
    // nothing more.
    RecordStore::WriteRecord(0, 3, RecordStore::ReadRecord(0, 1));
    const auto newer = save(3);
    manager_.LoadGame(2);
    save(4);
    save(5);
    EXPECT_EQ(kept(), 1);
    EXPECT_EQ(host::Files::Read(Path("0001_kept1")), newer);
    manager_.NewGame(0, {u"Second"});
    save(6);
    EXPECT_EQ(kept(), 2);

    manager_.NewGame(0, {u"Third"});
    RecordStore::MarkDeleted(0, 1);
    EXPECT_FALSE(VfSaveManager::ExistsGame(0));
    save(7);
    EXPECT_TRUE(VfSaveManager::ExistsGame(0));
    EXPECT_EQ(kept(), 2) << "a deleted one is given up";
}

// A copy of what it was to replace would take the room of the next save.
TEST_F(VfSaveManagerTest, AFailedSaveLeavesAllAsItWas) {
    StartGame(0);
    manager_.SaveGame();
    // A new game has not come from the record in its way, so a save would set a copy aside; when
    // the write fails, the list of files must show none.
    manager_.NewGame(0, {u"Second"});
    std::filesystem::create_directory(Path("0001.new~"));  // where the record is written before it moves in
    for (const bool deleted : {false, true}) {
        if (deleted) RecordStore::MarkDeleted(0, 1);
        const auto files = host::Files::ListTree(Path(""));
        EXPECT_THROW(manager_.SaveGame(), IOException);
        EXPECT_EQ(host::Files::ListTree(Path("")), files);
    }
}

TEST_F(VfSaveManagerTest, TheSystemRecordHoldsWhatTheServiceSaysNow) {
    using teskel::system::VeltoBase;
    const auto service = New<VeltoBase::VeltoDummy>();
    VeltoBase::SetInstance(service);
    const Finally noService([] { VeltoBase::SetInstance(nullptr); });
    service->Init(100, u"", u"", nullptr, VeltoBase::NETLEVEL_LOW);
    manager_.NewSystem();
    manager_.SaveSystem();
    TestSystem stored;
    stored.Load(RecordStore::ReadRecord(0, 0));
    EXPECT_EQ(stored.sysBins()[VfSystemData::SYSBIN_VELTO_SERVICE].Length(), service->Write().Length());
}

TEST_F(VfSaveManagerTest, WhatTheLastHookPutsIntoTheRecordIsStored) {
    StartGame(0);
    manager_.LateBlock = true;
    manager_.SaveGame();
    // OnPack gave an empty block and OnPostPack then put 4 bytes there; the save has dropped them
    // from memory, so the length 4 after loading is that of the record.
    EXPECT_EQ(manager_.Save()->bins()[1].Length(), 0);
    manager_.LoadGame(0);
    EXPECT_EQ(manager_.Save()->bins()[1].Length(), 4);
}

TEST_F(VfSaveManagerTest, ThePlayerHearsOfAFailedSaveOnceUntilOneSucceeds) {
    StartGame(0);
    // Failure, failure, success, failure: the first is told, the second not, and the success makes
    // the last one count again, hence 2. The saves are reserved, since a direct one would throw to
    // the caller instead.
    for (const bool broken : {true, true, false, true}) {
        manager_.Broken = broken;
        manager_.SaveGame(true);
        manager_.Unlock(true);
    }
    EXPECT_EQ(manager_.Failures.size(), 2u);
}

}  // namespace
}  // namespace tarnwick::velto::framework::savedata
