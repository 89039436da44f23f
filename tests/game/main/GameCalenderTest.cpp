/*
 * Checks how a count of milliseconds splits into year, month, hour and smaller parts, how setters
 * carry what runs over, and how moments compare. A month is a single day of 24 hours, and twelve
 * of them make a year. So 284,400,000 is 79 hours, which are three months and seven hours, shown
 * as 1/4 07.
 */
#include "game/GameCalender.h"

#include <gmock/gmock.h>

namespace tarnwick::main {
namespace {

TEST(GameCalenderTest, ACountFallsIntoItsParts) {
    const std::pair<int64_t, String> cases[] = {
        {0, u"1/1 00:00:00.000"},
        {GameCalender::TIME_YEAR - 1, u"1/12 23:59:59.999"},
        {GameCalender::TIME_YEAR, u"2/1 00:00:00.000"},
        {284'400'000 + 309'040, u"1/4 07:05:09.040"},
    };
    for (const auto& [time, text] : cases)
        EXPECT_EQ(GameCalender(time).ToString(), text);
}

TEST(GameCalenderTest, ASetterKeepsTheOtherPartsAndMayRunOver) {
    const auto with = [](void (GameCalender::*set)(int32_t), int32_t value) {
        GameCalender moment(3, 12, 9, 5, 6, 7);
        (moment.*set)(value);
        return moment.ToString();
    };
    EXPECT_EQ(with(&GameCalender::SetYear, 1), u"1/12 09:05:06.007");
    EXPECT_EQ(with(&GameCalender::SetMonth, 13), u"4/1 09:05:06.007");
    // Hour 25 is one o'clock a month later, and month 13 in turn is the first month of year 4.
    EXPECT_EQ(with(&GameCalender::SetHour, 25), u"4/1 01:05:06.007");
    EXPECT_EQ(with(&GameCalender::SetMinute, -1), u"3/12 08:59:06.007");
    EXPECT_EQ(with(&GameCalender::SetSecond, 59), u"3/12 09:05:59.007");
    EXPECT_EQ(with(&GameCalender::SetMilisecond, 0), u"3/12 09:05:06.000");
}

TEST(GameCalenderTest, AnHourHasBegunFromItsFirstMoment) {
    EXPECT_FALSE(GameCalender(10, 3, 12, 59, 59, 999).CheckTime(10, 3, 13));
    EXPECT_TRUE(GameCalender(10, 3, 13).CheckTime(10, 3, 13));
    // Hour 0 is less than 13, but the later month decides, so the parts can't be compared one by
    // one.
    EXPECT_TRUE(GameCalender(10, 4, 0).CheckTime(10, 3, 13));
    EXPECT_TRUE(GameCalender(11, 1, 0).CheckTime(10, 3, 13));
    EXPECT_FALSE(GameCalender(9, 12, 23).CheckTime(10, 3, 13));
}

}  // namespace
}  // namespace tarnwick::main
