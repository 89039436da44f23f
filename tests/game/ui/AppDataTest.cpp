/*
 * Checks the rules that AppData keeps for the whole game: calendar, money, events, logs, cells,
 * music, popularity, the fair's gauge and deliveries. The tests set the save state through S, call
 * AppData directly or through app(), and read the result back from the same state. Many call the
 * same function several times, so each expectation builds on what the lines before it left behind.
 * Only the first test does without the fixture, as its helpers work on their arguments alone.
 */
#include "game/R.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/events/Fair.h"
#include "game/game/reports/HotelRecord.h"
#include "game/ui/HotelTime.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::ui {
namespace {

using data::ChipModel;
using data::EventData;
using savedata::SaveData;

class AppDataTest : public RulesFixture {};

TEST(AppDataHelpersTest, SeasonsSpansAndTexts) {
    // Spring, from month 3, is 0 and winter is 3. Months outside 1 to 12 wrap round: 0 counts as
    // 12, and 15 as 3.
    for (const auto& [month, season] :
         {std::pair{2, 3}, {3, 0}, {5, 0}, {6, 1}, {9, 2}, {11, 2}, {12, 3}, {0, 3}, {15, 0}})
        EXPECT_EQ(AppData::GetSeason(month), season) << month;
    // The first hour belongs to the zone and the last doesn't. A zone may cross midnight: 22 to 6
    // holds 23 and 5, but not 6.
    EXPECT_TRUE(AppData::CheckTimeZone(23, 22, 6) && AppData::CheckTimeZone(5, 22, 6) &&
                AppData::CheckTimeZone(6, 6, 22));
    EXPECT_FALSE(AppData::CheckTimeZone(6, 22, 6) || AppData::CheckTimeZone(22, 6, 22));
    // A year is twelve months of 2,419,200, and a month is four times 604,800. The last argument
    // is added as it stands.
    EXPECT_EQ(AppData::DateToTime(1, 1, 1, 1), 29'030'400 + 2'419'200 + 604'800 + 1);
    EXPECT_EQ(AppData::GetInsertTopSpaceNewLine(u"a b c", 1), u"a b<br>c");
    EXPECT_EQ(AppData::GetInsertTopSpaceNewLine(u"a b c ", 2), u"a b c ");
}

TEST_F(AppDataTest, MoneyIsBookedAndStopsAtTheEndsOfItsRange) {
    const auto& today = app().recordReports_[AppData::REPORTTERM_MONTH];
    S::SetMoney(0);
    EXPECT_EQ(app().AddMoney(5'000'000'000, AppData::REPORT_TICKET), 5'000'000'000);
    // The reports hold 32 bits, so the sum wraps: 5,000,000,000 - 4,294,967,296 = 705,032,704. The
    // money itself has 64 bits and stays exact.
    EXPECT_EQ(today[AppData::REPORTTYPE_IN][AppData::REPORT_TICKET], 705'032'704);
    EXPECT_EQ(AppData::GetMoneyHighScore(), 5'000'000'000);

    // After the ending the high score is frozen, even when the money reaches its upper limit.
    S::SetEnding(1);
    EXPECT_EQ(app().AddMoney(INT64_MAX, AppData::REPORT_ETC), INT64_MAX);
    EXPECT_EQ(AppData::GetMoneyHighScore(), 5'000'000'000);
    // From -2 the subtraction would end one below INT64_MIN, so it has to stop there and not wrap
    // to a positive sum.
    S::SetMoney(-2);
    EXPECT_EQ(app().SubMoney(INT64_MAX, AppData::REPORT_ETC), INT64_MIN);
    // What costs nothing can be paid even in debt.
    EXPECT_TRUE(AppData::CheckMoney(0));
    EXPECT_FALSE(AppData::CheckMoney(1));
    EXPECT_THROW(app().AddMoney(1, AppData::REPORT_END), IndexOutOfRangeException);
}

TEST_F(AppDataTest, AnEventWithADelayWaitsAndCanBeCalledOff) {
    // Both numbers lie just outside the table, one on either side, and must be passed over without
    // an exception.
    AppData::ExecEvent(-1);
    AppData::ExecEvent(EventData::data().Length());
    AppData::TryExecEvent(EventData::ID_NEWGAME, nullptr, nullptr, 5);
    // An event that is still waiting out its delay already counts, and it is enough that one of
    // the two does.
    EXPECT_TRUE(AppData::CheckAlreadyEvent(EventData::ID_ED_START, EventData::ID_NEWGAME));
    SaveAndLoad();
    EXPECT_TRUE(AppData::CheckRunningEvent(EventData::ID_NEWGAME));
    AppData::KillEvent(EventData::ID_NEWGAME);
    // An event that was called off can't be started again by another try.
    AppData::TryExecEvent(EventData::ID_NEWGAME, nullptr, nullptr, 5);
    EXPECT_FALSE(AppData::CheckRunningEvent(EventData::ID_NEWGAME));
}

TEST_F(AppDataTest, NightAndYearlyMoments) {
    // The minute is 59 to show that the whole hour counts: 5:59 is still night and 18:59 is still
    // day.
    for (const auto& [hour, isNight] : {std::pair{5, true}, {6, false}, {18, false}, {19, true}}) {
        SetTime(1, 4, hour, 59);
        EXPECT_EQ(HotelTime::IsNight(), isNight) << hour;
    }
    SetTime(2, 11, 12, 20);
    // The first argument is the time of the last occasion. 11:59 today and the same moment a year
    // ago let it come again, but 12:09, in the same hour, doesn't.
    EXPECT_TRUE(AppData::CheckTimeMonth(AppData::GetGameTime(2, 11, 11, 59), 11, 12, 10));
    EXPECT_TRUE(AppData::CheckTimeMonth(AppData::GetGameTime(1, 11, 12, 10), 11, 12, 10));
    EXPECT_FALSE(AppData::CheckTimeMonth(AppData::GetGameTime(2, 11, 12, 9), 11, 12, 10));
}

TEST_F(AppDataTest, TheLogsKeepOnlyTheLatest) {
    for (int32_t chara = 0; chara < 70; chara++) {
        app().AddLodgingLog(chara, AppData::LOGTYPE_CHECKIN, 0);
        // Seven month lines go in among the 70 check-ins, after 7, 17 and so on to 67, which makes
        // 77 entries, of which 59 are kept.
        if (chara % 10 == 7) app().AddLodgingLog(-1, AppData::LOGTYPE_MONTH, chara);
    }
    using testing::ElementsAre;
    ASSERT_EQ(app().lodgingLog_.size(), 59u);
    // The last check-in stands in front of the newest month line, though it was added after it.
    EXPECT_THAT(app().lodgingLog_[1], ElementsAre(7 * 60, 69, AppData::LOGTYPE_CHECKIN, 0));
    EXPECT_THAT(app().lodgingLog_[2], ElementsAre(7 * 60, -1, AppData::LOGTYPE_MONTH, 67));

    for (int32_t month = 1; month <= 12; month++) {
        SetTime(2, month, 21, 30);
        // The second call in the same evening must not open another record.
        app().NextHotelLog();
        app().NextHotelLog();
    }
    ASSERT_EQ(app().hotelLog_.size(), 12u);
    // The record is for the month to come, so the one made in month 12 of year 2 belongs to month
    // 1 of year 3.
    EXPECT_EQ(std::pair(app().hotelLog_.back()->Year, app().hotelLog_.back()->Month), std::pair(3, 1));
}

TEST_F(AppDataTest, CellsAndTheScreenAgreeWithTheMap) {
    for (const auto& [xi, yi] : {std::pair{0, 0}, {31, 39}, {2, 50}, {57, 1}}) {
        const auto centre = AppData::GetCellCenter(xi, yi);
        EXPECT_EQ(centre, airport().GetCellCenter(xi, yi));
        // Going from a cell to its centre and back must end in the same cell, at the edges of the
        // map too.
        EXPECT_EQ(AppData::GetCellLocation(centre.X, centre.Y), map::Location(xi, yi));
        EXPECT_EQ(AppData::GetIsometric(xi, yi), AppData::GetIsometric(xi, yi, airport()));
    }
}

TEST_F(AppDataTest, MusicAndPicturesFollowTheGame) {
    // A fair that is only planned doesn't change the music. A running one does, and a delivery
    // goes before both.
    app().fair_ = New<game::Fair>();
    EXPECT_EQ(app().GetMainBGM(), R::Sound::MAIN1);
    app().fair_->start_ = true;
    EXPECT_EQ(app().GetMainBGM(), R::Sound::MAIN3);
    S::SetDeliverPlane(0);
    EXPECT_EQ(app().GetMainBGM(), R::Sound::DELIVERY);

    // The loaders take the season and the grade from the time and the rank, so both are set first:
    // month 12 is winter, and rank 9 is grade 3.
    SetTime(1, 12, 7);
    S::SetRank(9);
    AppData::LoadSeasonResource();
    AppData::LoadGradeResource();
    EXPECT_EQ(resource::Resource::loadedChipResourceSeason_, AppData::SEASON_WINTER);
    EXPECT_EQ(resource::Resource::loadedChipResourceGrade_, 3);
}

TEST_F(AppDataTest, PopularityRisesEverMoreSlowlyAndFillsTheFairGauge) {
    // The first update settles whatever is pending, so that the difference comes from the change
    // alone.
    const auto gain = [](const auto& change) {
        app().UpdatePopularity();
        const int32_t before = AppData::GetPopularity();
        change();
        app().UpdatePopularity();
        return AppData::GetPopularity() - before;
    };
    AppData::On(SaveData::FLAG_FAIR);
    // With nobody else coming back, the points below come from one fan only.
    for (data::Character* customer : data::Character::customers_)
        customer->repeater_ = 0;
    data::Character& fan = *data::Character::initCustomers_.at(0);
    // Five visits aren't enough for a point, the sixth brings it, and at 13 there are just two.
    EXPECT_EQ(gain([&] { fan.repeater_ = 5; }), 0);
    EXPECT_EQ(gain([&] { fan.repeater_ = 6; }), 1);
    EXPECT_EQ(gain([&] { fan.repeater_ = 13; }), 1);
    EXPECT_EQ(gain([&] { fan.repeater_ = 0; }), -2);
    // The two points gained went into the reserve, and losing them again took nothing out.
    EXPECT_EQ(S::FairGaugeReserve(), 2 * AppData::FAIRGAUGE_POPULARITY);

    // 100, 40 and 5 are 145, of which the best model gets a tenth, and one.
    EXPECT_EQ(gain([] {
                  for (const int32_t xi : {27, 29, 31})
                      Place(ChipModel::ID_VENDOR, xi, 35);
                  // The best counts in full, the second by half and the third by a tenth: 100, 80
                  // / 2 and 50 / 10. A tenth of 145 is 14 in whole numbers, and one more makes 15.
                  // The qualities are given out of order, so they have to be ranked first.
                  const auto vendors = airport().GetModelList(ChipModel::ID_VENDOR);
                  vendors.at(0)->totalQualityCache_ = 50;
                  vendors.at(1)->totalQualityCache_ = 100;
                  vendors.at(2)->totalQualityCache_ = 80;
              }),
              15);
}

TEST_F(AppDataTest, AFullGaugeWaitsUntilAFairMayBeHeld) {
    data::QuestData& fair = data::QuestData::Get(data::QuestData::ID_FAIR);
    fair.findScript_ = nullptr;  // nobody needs to tell of it
    // Before fairs are unlocked the gauge takes nothing.
    app().AddFairGauge(100);
    EXPECT_EQ(S::FairGauge(), 0);
    AppData::On(SaveData::FLAG_FAIR | SaveData::FLAG_QUEST);
    S::SetFairWait(1);
    // While the wait lasts the gauge stops at 100, and the other 30 don't show in it.
    app().AddFairGauge(130);
    EXPECT_EQ(S::FairGauge(), 100);
    S::SetFairWait(0);
    // With the wait over, the full gauge is spent and the quest for the fair is found.
    app().UpdateFairGauge();
    EXPECT_EQ(S::FairGauge(), 0);
    EXPECT_EQ(fair.state_, data::QuestData::STATE_FINDED);
}

TEST_F(AppDataTest, ASoldOutFacilityIsDeliveredBeforeItemsUseUpTheLoad) {
    // Every item is sold out as well, so they all compete with the garden for the load.
    for (data::ItemData& item : data::ItemData::data())
        item.SetSaleNum(0, false);
    ChipModel& garden = *ChipModel::gardens_.at(0);
    garden.flag_ &= ~ChipModel::FLAG_VISIT;  // the merchant always brings one of those that people visit
    garden.state_ = ChipModel::STATE_UNFINDED;
    garden.arrivalCategory_ = data::ItemData::ARRIVALCATE_MODEL;
    garden.SetSaleNum(0, false);
    app().ArrivalGoods(false, false);
    EXPECT_GT(garden.saleNum_, 0);
}

}  // namespace
}  // namespace tarnwick::ui
