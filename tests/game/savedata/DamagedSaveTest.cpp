// No save can hurt: one that is damaged although its checksum is right either loads or is refused.
// TARNWICK_DAMAGE_ROUNDS lengthens the run, and TARNWICK_DAMAGE_FIRST names the round with which it begins.
#include <cmath>
#include <random>

#include "game/ui/appdata/Standing.h"
#include "tests/Allocations.h"
#include "tests/game/FullAirport.h"
#include "tests/game/savedata/Blocks.h"

namespace tarnwick::savedata {
namespace {

using ui::AppData;
using velto::teskel::io::RecordStore;

int32_t Setting(const char* name, int32_t usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

class Vandal {
public:
    explicit Vandal(int32_t round) : random_(static_cast<uint32_t>(round)) {}

    // Mostly inside one block, or the large ones would get all the blows and the rest break off at its
    // length.
    Bytes Damage(const Bytes& stored) {
        if (Below(8) == 0) return Batter(stored);
        const Ref<SaveData> record = Unpacked(stored);
        std::vector<Bytes*> blocks(16, &record->bins()[SaveData::SAVEB_WORLD]);
        for (const Array<Bytes>& all : {record->bins(), record->sysBins()})
            for (Bytes& block : all)
                if (!block.IsNullOrEmpty()) blocks.push_back(&block);
        Bytes& block = *blocks[Below(blocks.size())];
        block = Batter(block);
        if (Below(8) == 0)
            record->ints()[static_cast<int32_t>(Below(record->ints().Span().size()))] = OddNumber();
        return record->Save();
    }

private:
    size_t Below(size_t n) { return random_() % n; }

    int32_t OddNumber() {
        constexpr int32_t kOdd[] = {-1,   -2,     0,       1,         2,         60,         127,
                                    1000, 65'535, 1 << 24, INT32_MAX, INT32_MIN, 0x7F80'0000};
        return kOdd[Below(std::size(kOdd))];
    }

    Bytes Batter(const Bytes& whole) {
        const size_t size = whole.Span().size();
        if (Below(10) == 0) return Bytes::Of(whole.Span().first(Below(size)));
        const Bytes damaged = whole.Clone();
        const std::span<uint8_t> bytes = damaged.Span();
        for (size_t blows = 1 + Below(3); blows > 0; blows--) {
            const size_t at = Below(size);
            if (Below(2) == 0) {
                bytes[at] = static_cast<uint8_t>(Below(2) == 0 ? random_() : bytes[at] ^ (1u << Below(8)));
                continue;
            }
            const int32_t number = OddNumber();
            for (size_t i = 0; i < 4 && at + i < size; i++)
                bytes[at + i] = static_cast<uint8_t>(number >> (24 - 8 * i));
        }
        return damaged;
    }

    std::mt19937 random_;
};

class DamagedSaveTest : public GameFixture {
protected:
    DamagedSaveTest() {
        FullAirport::Grow(30, false);
        SaveAndLoad();
    }
    static void Store(const Bytes& record) {
        RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1 + kSlot, record);
    }
    // Any other error than one of the game's own is one that nobody has foreseen.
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
    };
    const Bytes whole = StoredRecord();
    SaveManager::UseBackup = false;
    for (const auto damage : damages) {
        damage();
        EXPECT_THROW(SaveAndLoad(), Exception);
        Store(whole);
        AppData::LoadGame(kSlot);
    }
}

TEST_F(DamagedSaveTest, APopularityBeyondAllMeasureIsCapped) {
    S::SetPopularity(INT32_MAX);
    SaveAndLoad();
    EXPECT_EQ(S::Popularity(), ui::kMostPopularity);
}

TEST_F(DamagedSaveTest, AWaitOfNoLengthDoesNotHoldUpTheFrame) {
    const Ref<game::Human> lost = app().world_->GetObjects<game::Human>()[0];
    lost->Position = airport().GetCellCenter(airport().Width() - 1, airport().Height() - 1);
    lost->task_().Clear();
    lost->task_().AddIdle(0);
    lost->task_().Update();
    EXPECT_EQ(lost->task_().FirstId(), game::HumanTask::ID_IDLE);
}

TEST_F(DamagedSaveTest, ItLoadsOrIsRefused) {
    constexpr size_t kMostAtOnce = 16 << 20;
    const int32_t first = Setting("TARNWICK_DAMAGE_FIRST", 0),
                  rounds = Setting("TARNWICK_DAMAGE_ROUNDS", 100);
    const Bytes whole = StoredRecord();
    const int64_t objects = Object::Living(), memory = BytesInUse();
    SaveManager::UseBackup = false;

    int32_t loaded = 0;
    for (int32_t round = first; round < first + rounds && !HasFailure(); round++) {
        SCOPED_TRACE(round);
        Store(Vandal(round).Damage(whole));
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

    Store(whole);
    AppData::LoadGame(kSlot);
    AppData::SaveGame();
    EXPECT_THAT(DifferingBlocks(whole, StoredRecord()), testing::IsEmpty());
    // Those steps have opened windows, which nobody was there to close.
    for (int32_t i = 1; i < forms().GetFormsNum(); i++)
        Cast<form::MyFormBase>(forms().GetForm(i))->Pop();
    Frames(3);
    EXPECT_LT(Object::Living(), objects + 100);
    NewGame();  // with all that they have left to it
    errors_ = host::Errors::Count();
}

}  // namespace
}  // namespace tarnwick::savedata
