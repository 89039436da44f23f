// No save can hurt: one that is damaged although its checksum is right either loads or is refused.
// TARNWICK_DAMAGE_ROUNDS lengthens the run, and TARNWICK_DAMAGE_FIRST names the round with which it begins.
// The program `vandal` does the same to any airport, and goes on to play and save it.
#include <cmath>

#include "game/trial/Vandal.h"
#include "game/ui/appdata/Standing.h"
#include "tests/Allocations.h"
#include "tests/game/FullAirport.h"
#include "tests/game/savedata/Blocks.h"

namespace tarnwick::savedata {
namespace {

using data::ChipModel;
using ui::AppData;
using velto::teskel::io::RecordStore;

// Damages a stored airport or the running one and checks that it is then mended, refused or loaded
// without harm. The fixture grows an airport and takes it through a save and a load, so that each
// test begins with a whole record in the slot. Some tests spoil the running game and send it
// through SaveAndLoad; others unpack the record, alter it and put it back with Store. The last one
// runs many rounds of damage drawn from the round's number, and the numbers read here set where
// they begin and how many there are.
int32_t Setting(const char* name, int32_t usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

class DamagedSaveTest : public GameFixture {
protected:
    DamagedSaveTest() {
        FullAirport::Grow(30, false);
        SaveAndLoad();
    }
    static void Store(const Bytes& record) {
        RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1 + kSlot, record);
    }
    // Errors that aren't the game's own weren't foreseen, and fail the test.
    static bool Succeeds(const std::function<void()>& work) {
        try {
            work();
            return true;
        } catch (const Exception&) {
            return false;
        }
    }
};

TEST_F(DamagedSaveTest, TheBackupIsOffered) {
    const Bytes whole = StoredRecord();
    const Ref<SaveData> record = Unpacked(whole);
    // An airport can't do without this block, so the load throws and leaves no world behind.
    // Return then answers the message, and as the next load works and the slot holds the first
    // bytes again, the backup has taken the place of the damaged record.
    record->bins()[SaveData::SAVEB_TIMETABLE] = Bytes(0);
    Store(record->Save());
    EXPECT_THROW(AppData::LoadGame(kSlot), Exception);
    EXPECT_FALSE(app().world_);
    Frames(5);
    EXPECT_THAT(Message().ToUtf8(), testing::StartsWith("ロードに失敗しました"));
    Play("key Return");
    AppData::LoadGame(kSlot);
    EXPECT_TRUE(std::ranges::equal(StoredRecord(), whole));
}

TEST_F(DamagedSaveTest, WhatNoRuleCouldWorkWithIsRefused) {
    void (*const damages[])() = {
        [] { app().arriveTimeTable_.at(0)->airlineCompany_ = nullptr; },
        [] { app().depatureTimeTable_.at(0)->city_ = nullptr; },
        [] { app().world_->GetObjects<game::Human>()[0]->Position.X = std::nanf(""); },
        [] { S::SetGametime(INT64_MAX - 1); },
        [] { S::SetGametime(-1); },
    };
    const Bytes whole = StoredRecord();
    // The outcome is to depend on the stored record alone.
    SaveManager::UseBackup = false;
    for (const auto damage : damages) {
        damage();
        EXPECT_THROW(SaveAndLoad(), Exception);
        // Whatever the failed attempt left in the slot is overwritten, and the load gives the next
        // damage a whole airport to work on.
        Store(whole);
        AppData::LoadGame(kSlot);
    }
}

TEST_F(DamagedSaveTest, AnAirportOfALaterVersionIsLeftToThatOne) {
    const Ref<SaveData> record = Unpacked(StoredRecord());
    // One more than this program's own version is enough to be refused. The frames that follow
    // give a message time to appear, and none may.
    record->ints()[SaveData::SAVEI_SAVEDATA_VERSION] = SaveManager::kVersion + 1;
    Store(record->Save());
    EXPECT_THAT([] { AppData::LoadGame(kSlot); },
                testing::ThrowsMessage<Exception>(testing::StartsWith("新しいバージョン")));
    Frames(5);
    EXPECT_EQ(Message(), String()) << "an older one is offered";
}

TEST_F(DamagedSaveTest, APopularityBeyondAllMeasureIsCapped) {
    S::SetPopularity(INT32_MAX);
    SaveAndLoad();
    EXPECT_EQ(S::Popularity(), ui::kMostPopularity);
}

TEST_F(DamagedSaveTest, SomebodyWhoIsNowhereLeavesTheAirportToTheOthers) {
    const auto agents = [] { return app().world_->GetObjects<game::Human>(); };
    const int32_t before = agents().Length();
    agents()[0]->Position.X = std::nanf("");
    // The world is updated once with the impossible position before it is saved, so both the
    // update and the load have to bear it.
    app().world_->Update(true);
    SaveAndLoad();
    EXPECT_EQ(agents().Length(), before - 1);
}

TEST_F(DamagedSaveTest, NoFacilityHasRoomForMillionsOfGoods) {
    ChipModel& cafe = ChipModel::Get(ChipModel::ID_CAFE);
    // The load must not reserve room for as many goods as the save claims: no single allocation
    // may reach 16 MiB, and the number of slots has to come out below 100.
    cafe.goodsSlotNum_ = INT32_MAX;
    AppData::SaveGame();
    EXPECT_LT(LargestAllocationOf([] { AppData::LoadGame(kSlot); }), size_t{16} << 20);
    EXPECT_LT(cafe.GetGoodsSlotNum(), 100);
}

TEST_F(DamagedSaveTest, AWaitOfNoLengthDoesNotHoldUpTheFrame) {
    const Ref<game::Human> lost = app().world_->GetObjects<game::Human>()[0];
    lost->Position = airport().GetCellCenter(airport().Width() - 1, airport().Height() - 1);
    lost->task_().Clear();
    lost->task_().AddIdle(0);
    // The wait of 0 is over at once. Update has to return all the same, with an idle task in
    // front, and not go through one ended wait after another within a single call.
    lost->task_().Update();
    EXPECT_EQ(lost->task_().FirstId(), game::HumanTask::ID_IDLE);
}

TEST_F(DamagedSaveTest, ItLoadsOrIsRefused) {
    constexpr size_t kMostAtOnce = 16 << 20;
    const int32_t first = Setting("TARNWICK_DAMAGE_FIRST", 0),
                  rounds = Setting("TARNWICK_DAMAGE_ROUNDS", 100);
    const Bytes whole = StoredRecord();
    // Both are taken before the first round, as the measure for what the rounds leave behind.
    // Memory may grow by less than 64 MiB, four times the limit for one allocation.
    const int64_t objects = Object::Living(), memory = BytesInUse();
    SaveManager::UseBackup = false;

    int32_t loaded = 0;
    // Stops after the first round that fails, and SCOPED_TRACE names it. Beginning at 40 with 1
    // round repeats round 40 by itself, because the damage is made from that number and the whole
    // record.
    for (int32_t round = first; round < first + rounds && !HasFailure(); round++) {
        SCOPED_TRACE(round);
        Store(trial::Vandal(round).Damage(whole));
        EXPECT_LT(LargestAllocationOf([&] {
                      if (!Succeeds([] { AppData::LoadGame(kSlot); })) return;
                      loaded++;
                      // Nonsense in it may be an error later on, which the game survives as any other.
                      Succeeds([] { AppData::SaveGame(); });
                      Succeeds([] { app().UpdatePopularity(); });
                      Succeeds([] { app().world_->Update(true); });
                      Succeeds([] { app().ProgressTime(AppData::FRAME_TIME); });
                  }),
                  kMostAtOnce);
        EXPECT_LT(BytesInUse(), memory + 4 * int64_t{kMostAtOnce});
    }
    std::printf("%d of %d were loaded\n", loaded, rounds);

    // After all the rounds the whole airport must still load and save to the same blocks, so
    // nothing of the damaged ones may linger in the tables.
    Store(whole);
    AppData::LoadGame(kSlot);
    AppData::SaveGame();
    EXPECT_THAT(DifferingBlocks(whole, StoredRecord()), testing::IsEmpty());
    // These steps have opened windows, and there is no player to close them.
    for (int32_t i = 1; i < forms().GetFormsNum(); i++)
        Cast<form::MyFormBase>(forms().GetForm(i))->Pop();
    Frames(3);
    EXPECT_LT(Object::Living(), objects + 100);
    NewGame();  // with all that they have left to it
    // The errors reported during the rounds were to be expected, so the fixture's count is brought
    // level with them.
    errors_ = host::Errors::Count();
}

}  // namespace
}  // namespace tarnwick::savedata
