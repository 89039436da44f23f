/*
 * Pins the numbers by which a stored game finds its values, follows the accessors of S to the
 * record that is current, and sends one record through Save and Load. The lists share no
 * numbering, so the same place may turn up in two of them. The second test depends on its order:
 * what S does without a record can be seen only before SlotManager.NewSystem has made one.
 */
#include <gmock/gmock.h>

#include "game/S.h"
#include "game/savedata/SlotManager.h"

namespace tarnwick::savedata {
namespace {

using testing::ElementsAre;

// Stored games rely on these places. What was added to the end of a list has moved none of them.
TEST(SlotsTest, EverySlotKeepsItsPlace) {
    EXPECT_THAT((std::vector<int32_t>{SaveData::SAVEI_FLAG, SaveData::SAVEI_SAVEDATA_VERSION,
                                      SaveData::SAVEI_RANK, SaveData::SAVEI_BUY_PLANE_LOCK}),
                ElementsAre(0, 27, 92, 188));
    EXPECT_THAT(
        (std::vector<int32_t>{SaveData::SAVEL_MONEY, SaveData::SAVEL_BUILD_PIER_TIME, SaveData::SAVES_CODE,
                              SaveData::SAVEB_STRTBLE, SaveData::SAVEB_RANKUPS}),
        ElementsAre(0, 23, 8, 8, 61));
    EXPECT_THAT(
        (std::vector<int32_t>{SystemData::SYSSAVEI_BGM_LEVEL, SystemData::SYSSAVEI_CLEAR_COUNT,
                              SystemData::SYSSAVES_MONEY_HIGHSCORE_NAME, SystemData::SYSSAVEB_AUTO2_INFO}),
        ElementsAre(2, 19, 1, 4));
}

TEST(SlotsTest, TheNamesReachTheCurrentRecords) {
    EXPECT_TRUE(S::ints().IsNull());
    EXPECT_TRUE(S::System::bins().IsNull());
    // A value cannot be read without a record, so this throws, while the lists above merely come
    // back null.
    EXPECT_THROW(S::Money(), NullReferenceException);

    SlotManager manager;
    manager.NewSystem();
    EXPECT_EQ(S::System::BgmLevel(), 5);
    EXPECT_EQ(S::System::ScreenOrientation(), -1);
    EXPECT_EQ(S::System::strHighscoreName(), String(u"記録がありません"));
    const auto summary = Bytes::Of({1});
    S::System::SetBinSave2Info(summary);
    EXPECT_EQ(S::System::binSave2Info(), summary);  // the array itself
    EXPECT_EQ(S::System::bins()[SystemData::SYSSAVEB_SAVE2_INFO], summary);
}

TEST(SlotsTest, ARecordBringsBackWhatWasSaved) {
    SaveData saved, loaded;
    // Each place gets a number of its own, from 1000 up, so that two places that were swapped or
    // shifted show in the comparison.
    for (int32_t i = 0; i < saved.ints().Length(); ++i)
        saved.ints()[i] = 1000 + i;
    saved.strs()[SaveData::SAVES_NAME] = String(u"Tarnwick");
    saved.bins()[SaveData::SAVEB_WORLD] = Bytes::Of({1, 2, 3});
    saved.talkType_ = 4;
    saved.greatestSectionScore_[3] = 90;
    saved.latestSectionScore_[0] = 12;

    loaded.Load(saved.Save());
    EXPECT_TRUE(std::equal(saved.ints().begin(), saved.ints().end(), loaded.ints().begin()));
    // Nothing above sets the money, so this is the amount a new record begins with.
    EXPECT_EQ(loaded.lngs()[SaveData::SAVEL_MONEY], 300000);
    EXPECT_EQ(loaded.strs()[SaveData::SAVES_NAME], String(u"Tarnwick"));
    EXPECT_EQ(loaded.bins()[SaveData::SAVEB_WORLD].Length(), 3);
    EXPECT_EQ(loaded.talkType_, 4);
    EXPECT_EQ(loaded.greatestSectionScore_[3], 90);
    EXPECT_EQ(loaded.latestSectionScore_[0], 12);
}

}  // namespace
}  // namespace tarnwick::savedata
