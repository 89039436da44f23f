/*
 * Asks a recorder for saves and looks at the records it makes from shared slots. Outside a lock a
 * save is written at once; inside one it waits for Unlock, which is the end of a step. An
 * automatic save takes its data at that point too, but hands the finished record to a callback
 * instead of the writer.
 */
#include "base/teskel/ui/app/SaveRecorder.h"

#include <gtest/gtest.h>

#include "base/teskel/system/VeltoBase.h"

namespace tarnwick::velto::teskel::ui {
namespace {

class Recorder : public SaveRecorder {
public:
    std::vector<Bytes> Written;

protected:
    void OnSaveGame(const Bytes& record) override { Written.push_back(record); }
};

struct SaveRecorderTest : testing::Test {
    SaveRecorderTest() {
        // Two blocks, so Pack is asked for ids up to 1 and the last block starts with 10 + 1 = 11.
        Slots->bins = Array<Bytes>(2);
        Content.Slots = Slots;
        // Counts the records: each one made raises the first number by one, from 7 to 8 for the
        // first.
        Content.PrePack = [this] { Slots->ints[0]++; };
        Content.Pack = [](int32_t id) { return Bytes::Of({static_cast<uint8_t>(10 + id)}); };
    }
    // The first number of a record, and the first byte of its last block.
    static std::pair<int32_t, int32_t> Read(const Bytes& record) {
        util::Property slots;
        slots.Load(record);
        return {slots.ints[0], slots.bins[1][0]};
    }

    const Ref<util::Property> Slots = New<util::Property>(Array<int32_t>::Of({7}));
    SaveRecorder::Content Content;
    Recorder recorder;
};

TEST_F(SaveRecorderTest, SavesAtOnceOrAtTheEndOfTheStep) {
    recorder.SaveGame(Content);
    ASSERT_EQ(recorder.Written.size(), 1u);
    EXPECT_EQ(Read(recorder.Written[0]), std::pair(8, 11));

    // Without Pack the blocks are saved as they stand in the slots, here with the 5.
    Content.Pack = nullptr;
    Slots->bins[1] = Bytes::Of({5});
    recorder.SaveGame(Content);
    EXPECT_EQ(Read(recorder.Written[1]), std::pair(9, 5));
    recorder.Written.clear();

    recorder.Lock();
    recorder.SaveGame(Content, true);
    // Two requests in one step make a single record.
    recorder.SaveGame(Content, true);
    EXPECT_EQ(recorder.Written.size(), 0u);
    recorder.Unlock(true);
    EXPECT_EQ(recorder.Written.size(), 1u);
    recorder.Lock();
    recorder.SaveGame(Content, true);
    recorder.DropRequests();
    recorder.Unlock(true);
    EXPECT_EQ(recorder.Written.size(), 1u);
}

TEST_F(SaveRecorderTest, AWorkerMakesTheRecordOfTheStepsEnd) {
    Bytes record;
    Content.PostSave = [&](const Bytes& made) { record = made; };
    recorder.Lock();
    recorder.AutoSave(Content);
    EXPECT_TRUE(recorder.IsAutoSaving());
    // The record takes the 20 from before Unlock, raised to 21 by PrePack. The 30 set afterwards
    // must not reach it, though the worker may still be busy.
    Slots->ints[0] = 20;
    recorder.Unlock(true);
    Slots->ints[0] = 30;
    EXPECT_FALSE(recorder.IsAutoSaving());
    recorder.CancelAutoSave();  // one that is being made is finished
    EXPECT_EQ(Read(record), std::pair(21, 11));
    EXPECT_TRUE(recorder.Written.empty());
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
