/*
 * Saves game and system records to bytes and loads them into fresh ones, without a manager or a
 * store. Slots lays out a record with known defaults, so a value that comes back shows whether it
 * was read or is still the default. Loading a game also sets the global clock of TimeUtil, which
 * is why the fixture puts it back after a test.
 */
#include <gmock/gmock.h>

#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/io/InputStream.h"
#include "base/java/util/JTimeZone.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/time/TimeUtil.h"
#include "framework/savedata/VfSaveData.h"
#include "framework/savedata/VfSystemData.h"

namespace tarnwick::velto::framework::savedata {
namespace {

using teskel::util::TimeUtil;
using testing::ElementsAre;

// Each kind counts its places from 0 on its own, and an adding call returns the place. Slots(3)
// gives the ints 10, 11, 12, the longs 20, 21, 22, the texts 0 to 2 and three empty blocks.
SlotList Slots(int32_t ofEachKind) {
    SlotList slots;
    for (int32_t i = 0; i < ofEachKind; ++i) {
        EXPECT_EQ(slots.Int(10 + i), i);
        EXPECT_EQ(slots.Long(20 + i), i);
        EXPECT_EQ(slots.String(u"text " + String::Of(i)), i);
        EXPECT_EQ(slots.Binary(), i);
    }
    return slots;
}

std::vector<int64_t> Numbers(const SaveDataBase& record) {
    std::vector<int64_t> numbers(record.ints().begin(), record.ints().end());
    numbers.insert(numbers.end(), record.lngs().begin(), record.lngs().end());
    return numbers;
}

// Restores the library's clock and zone, which a loaded airport changes.
class SaveRecordTest : public testing::Test {
protected:
    ~SaveRecordTest() override {
        TimeUtil::SetTimeZone(nullptr);
        TimeUtil::TimeOffset = 0;
    }
};

TEST_F(SaveRecordTest, GamesOfOtherVersionsKeepTheirPlaces) {
    VfSaveData older(Slots(1)), newer(Slots(3));
    older.ints()[0] = 1;
    older.lngs()[0] = 2;
    older.strs()[0] = String(u"戻る");
    older.bins()[0] = Bytes::Of({7});
    newer.Load(older.Save());
    // The older record fills place 0 of each kind; places 1 and 2 keep the defaults of the newer
    // layout.
    EXPECT_THAT(Numbers(newer), ElementsAre(1, 11, 12, 2, 21, 22));
    EXPECT_EQ(newer.strs()[0], String(u"戻る"));
    EXPECT_EQ(newer.strs()[2], String(u"text 2"));
    EXPECT_EQ(newer.bins()[0][0], 7);
    EXPECT_EQ(newer.bins()[1].Length(), 0);

    newer.ints()[0] = 5;
    // The other way round the surplus places are passed over: 5 was set just now, 2 has made the
    // trip through both records.
    older.Load(newer.Save());
    EXPECT_THAT(Numbers(older), ElementsAre(5, 2));
}

TEST_F(SaveRecordTest, AnAirportBringsItsClock) {
    VfSaveData saved(Slots(1));
    saved.SetTimeZone(u"Europe/Paris");
    saved.sysBins()[VfSaveData::SYSBIN_TEXTTABLE] = Bytes::Of({1, 2});
    TimeUtil::TimeOffset = 5000;
    const Bytes data = saved.Save();

    // Without this reset the values checked below could be left from the set-up rather than read
    // from the data.
    TimeUtil::SetTimeZone(nullptr);
    TimeUtil::TimeOffset = 0;
    VfSaveData loaded(Slots(1));
    EXPECT_NE(TimeUtil::TimeZone()->GetID(), String(u"Europe/Paris"));  // a new record changes nothing
    loaded.Load(data);
    EXPECT_EQ(TimeUtil::TimeZone()->GetID(), String(u"Europe/Paris"));
    EXPECT_EQ(TimeUtil::TimeOffset, 5000);
    EXPECT_EQ(loaded.sysBins()[VfSaveData::SYSBIN_TEXTTABLE].Length(), 2);
    EXPECT_EQ(loaded.sysBins()[VfSaveData::SYSBIN_DATAPACK].Length(), 0);
}

TEST_F(SaveRecordTest, WhateverIsCutShortIsAnError) {
    const Bytes whole = VfSaveData(Slots(2)).Save();
    // Stops one byte before the whole and takes a new record for each length, so nothing from an
    // earlier attempt can help.
    for (int32_t length = 0; length < whole.Length(); ++length) {
        VfSaveData record(Slots(2));
        EXPECT_THROW(record.Load(Bytes::Of(std::span<const uint8_t>(whole.Span(0, length)))), IOException)
            << length;
    }
    EXPECT_EQ(TimeUtil::TimeOffset, 0);
}

TEST_F(SaveRecordTest, TheSystemRecordKeepsItsFields) {
    VfSystemData saved(Slots(1));
    EXPECT_EQ(saved.LastSaveSlot, -1);
    EXPECT_TRUE(saved.SaveName.IsNull());
    saved.LastSaveSlot = 3;
    saved.Interstitial = 8;
    // Needs more than 32 bits, so a field cut to an int would come back as 0.
    saved.NetMoneyHighScore = int64_t{1} << 40;
    saved.RankPlayScoreOld = String(u"last");

    VfSystemData loaded(Slots(1));
    loaded.Load(saved.Save());
    EXPECT_EQ(loaded.LastSaveSlot, 3);
    EXPECT_EQ(loaded.Interstitial, 8);
    EXPECT_EQ(loaded.MigrationState, -1);
    EXPECT_EQ(loaded.NetMoneyHighScore, int64_t{1} << 40);
    EXPECT_EQ(loaded.RankPlayScoreOld, String(u"last"));
    EXPECT_TRUE(loaded.SaveName.IsNull());
}

}  // namespace
}  // namespace tarnwick::velto::framework::savedata
