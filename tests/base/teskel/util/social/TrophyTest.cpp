/*
 * Checks the static classes Trophy, Achievement and Leaderboard through their results and the
 * lines they log. Their data comes from tab-separated texts or a plain count and stays until it is
 * replaced, so the fixture clears it after each test. The log is collected into one text, which
 * lets a pattern check several messages and their order at once.
 */
#include "base/teskel/util/social/Trophy.h"

#include <gmock/gmock.h>

#include "base/teskel/system/social/Achievement.h"
#include "base/teskel/system/social/Leaderboard.h"
#include "host/Log.h"

namespace tarnwick::velto::teskel::util {
namespace {

using system::social::Achievement;
using system::social::Leaderboard;

class TrophyTest : public testing::Test {
protected:
    TrophyTest() {
        host::SetLogSink([this](std::string_view line) { log += std::string(line) + "\n"; });
    }
    ~TrophyTest() override {
        Trophy::Reset();
        Achievement::SetData({});
        Leaderboard::SetData({});
    }

    std::string log;
};

TEST_F(TrophyTest, NoneCanBeWonHereAndThoseBeyondTheLimitCountAsWon) {
    Trophy::StartAchievementSystem({u"FIRST", u"SECOND"});
    Trophy::SetData(10);
    Trophy::Unlock(5);
    // Unlock leaves trophy 5 as not won, while trophy 6 reads as won although nobody unlocked it.
    EXPECT_FALSE(Trophy::shouldUnlock(5) || Trophy::IsUnlock(5));
    EXPECT_TRUE(Trophy::IsUnlock(6));
    EXPECT_EQ(Trophy::GetAchievementIndex(u"SECOND"), 1);
    // An index outside the list gives null, not an error.
    EXPECT_TRUE(Trophy::GetAchievementId(100).IsNull());

    Trophy::StartAchievementSystem({nullptr, u"SECOND"});
    EXPECT_EQ(Trophy::LimitNum(), 128);
    Trophy::Reset();
    Trophy::SetData(19);
    EXPECT_EQ(Trophy::LimitNum(), 128);
}

TEST_F(TrophyTest, PointsGoByGrade) {
    Trophy::SetPoints({1, 2, 3});
    EXPECT_EQ(Trophy::GetGradePoint(5), 6);
    Trophy::SetData(3);
    Trophy::GetData()[1].Load(u"1\t 3\t1\tAce\tFly");
    // Unlock wins nothing here, so the dates are written directly to make two of the three
    // trophies count as obtained.
    Trophy::GetData()[1].getDate_ = Trophy::GetData()[2].getDate_ = 0;
    EXPECT_EQ(Trophy::GetUnlockPoint(), 36 + 3);
    EXPECT_EQ(Trophy::GetUnlockPoint(4), 0);
}

TEST_F(TrophyTest, AnAchievementIsCompleteAtAHundred) {
    Achievement::SetData({u"0\tA"});
    Achievement::Unlock(1, 100, true);
    Achievement::Unlock(0, 99, true);
    // At 99 the date stays at -1, which marks an achievement that isn't complete.
    EXPECT_EQ(Achievement::GetData()[0].getDate_, -1);
    Achievement::Unlock(0, 150, true);
    Achievement::Unlock(0, 150, true);
    // Index 1 is refused because the list has one entry. The value 150 is cut to 100, and the
    // repeated call is reported as already done.
    EXPECT_THAT(log, testing::ContainsRegex("Array Over.1/1.*A / 99 .*A / 100 .*A .    ALREADY"));
}

TEST_F(TrophyTest, BoardsThatAreSwitchedOffHaveNoKey) {
    EXPECT_FALSE(Leaderboard::StartRankingLoad());
    Leaderboard::SetData({u"0\tA", u"1\tB\t0", u"2\tC\t1\tBest"});
    // A board without a third column counts as switched on, and one with 0 is left out together
    // with its separator.
    EXPECT_EQ(Leaderboard::GetAllKey(), u"A|C");
    Leaderboard::SetData({u"0\tA\t0", u"1\tB"});
    // When the first board is switched off its name is missing, but the separator before B stays.
    EXPECT_EQ(Leaderboard::GetAllKey(), u"|B");
    Leaderboard::Send(0, 10);
    EXPECT_THAT(log, testing::Not(testing::HasSubstr("SendS")));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
