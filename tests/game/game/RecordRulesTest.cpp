// What flights, aircraft, fairs and the final score work out for themselves.
#include <numeric>

#include "base/teskel/ui/image/Image.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/FairData.h"
#include "game/data/story/QuestData.h"
#include "game/game/events/BulletinBoard.h"
#include "game/game/events/Fair.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/Chart.h"
#include "game/game/flights/TimeTable.h"
#include "game/game/reports/Clearpoint.h"
#include "tests/game/GameFixture.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::game {
namespace {

using data::AirlineData;
using data::AirplaneData;
using data::CityData;
using ui::AppData;

class RecordRulesTest : public RulesFixture {
protected:
    RecordRulesTest() { SilenceEvents(); }
};

// The other times are counted back from time_. With 12 o'clock the aircraft appears three hours
// ahead at 9, is announced at 9:45, gathers its passengers at 10 and boards them at 11.
TEST_F(RecordRulesTest, AFlightHasItsTimesAndItsSuccessors) {
    TimeTable arrival;
    arrival.type_ = TimeTable::Types::Arrival;
    arrival.airlineCompany_ = &AirlineData::Private();
    arrival.city_ = &CityData::Get(1);
    arrival.nextCity_ = &CityData::Get(2);
    arrival.flightNo_ = u"PV1";
    arrival.time_ = AppData::GetGameTime(1, 5, 12);
    EXPECT_EQ(arrival.GetAppearTime(), AppData::GetGameTime(1, 5, 9));
    EXPECT_EQ(arrival.GetAnnounceTime(), AppData::GetGameTime(1, 5, 9, 45));
    EXPECT_EQ(arrival.GetBoardingGatherTime(), AppData::GetGameTime(1, 5, 10));
    EXPECT_EQ(arrival.GetBoardingTime(), AppData::GetGameTime(1, 5, 11));
    EXPECT_EQ(arrival.MakeArrive()->time_, AppData::GetGameTime(1, 6, 12));
    EXPECT_EQ(arrival.GetTicketPrice(TimeTable::SeatClass::First), 2 * arrival.GetTicketPrice());
    EXPECT_EQ(arrival.GetFlightNo(), u"PV1便");

    // An arrival flies from its own city to id 0, which is home: the cruise to CityData::ID_MY in
    // the next test ends with city_ at 0 as well.
    CityData *from, *to;
    arrival.GetFlightRoute(from, to);
    EXPECT_EQ(std::pair(from->id_, to->id_), std::pair(1, 0));
    arrival.AddCrewPassenger(61);
    EXPECT_EQ(arrival.passengerList_.at(0)->baggage_, 1);

    // The link is set by hand here, because cancelling the arrival has to reach the departure
    // through departure_. The announcement is switched on first, so that the false at the end can
    // only come from the cancelling.
    arrival.departure_ = arrival.MakeDeparture();
    EXPECT_EQ(arrival.departure_->city_, arrival.nextCity_);
    EXPECT_TRUE(arrival.departure_->flightNo_.IsNull());
    arrival.departure_->announce_ = true;
    arrival.ChangeState(TimeTable::States::Canceled);
    EXPECT_TRUE(arrival.departure_->IsOver());
    EXPECT_FALSE(arrival.departure_->announce_);
}

// A range that falls short of the distance by one costs no more time than one that just fits: both
// take 14,400,000. Each unit to spare then takes off 3,600,000, which gives 10,800,000 for one and
// 7,200,000 for two.
TEST_F(RecordRulesTest, RangeToSpareShortensACruise) {
    CityData& city = CityData::Get(1);
    city.distRatio_ = 100;
    EXPECT_EQ(Airplane::GetCruisingTime(city.distance_ - 1, 1), 14'400'000);
    EXPECT_EQ(Airplane::GetCruisingTime(city.distance_, 1), 14'400'000);
    EXPECT_EQ(Airplane::GetCruisingTime(city.distance_ + 1, 1), 10'800'000);
    EXPECT_EQ(Airplane::GetCruisingTime(city.distance_ + 2, 1), 7'200'000);

    AirplaneData& model = AirplaneData::Get(0);
    model.distance_ = city.distance_;
    // The range equals the distance again, which took 14,400,000 at a ratio of 100. At 50 the same
    // aircraft has range to spare, and its cruise lasts 10,800,000.
    city.distRatio_ = 50;
    const Ref<Airplane> plane = New<Airplane>(model);
    plane->city_ = 1;
    plane->StartCruising(CityData::ID_MY);
    EXPECT_EQ(plane->flightEndTime_ - S::Gametime(), 10'800'000);
    EXPECT_EQ(std::tuple(plane->city_, plane->fromCity_, plane->state_),
              std::tuple(0, 1, Airplane::STATE_FLIGHT));

    // Half of 12,345 is 6172, and the price is cut down to full hundreds, so 6100 is left.
    model.price_ = 12'345;
    EXPECT_EQ(plane->GetPurchasePrice(), 6100);
    EXPECT_EQ(plane->GetName(), model.name_ + u"1号");
}

TEST_F(RecordRulesTest, ARequestedTourBeginsWhenItsAircraftLeavesForItsCity) {
    data::QuestData& quest = data::QuestData::Get(60);
    data::TourData& tour = quest.Tour();
    S::SetChallengeQuest(quest.id_);
    tour.airplane_ = New<Airplane>(AirplaneData::Get(0));
    tour.city_ = &CityData::Get(2);
    tour.progress_ = data::TourData::ProgressStates::Arrived;

    // The other city has to come first: after a departure for city 2 the progress would already
    // have moved on, and the check would show nothing about city 1.
    tour.airplane_->StartCruising(1);
    EXPECT_EQ(tour.progress_, data::TourData::ProgressStates::Arrived);
    tour.airplane_->StartCruising(2);
    EXPECT_EQ(tour.progress_, data::TourData::ProgressStates::Depatured);
}

TEST_F(RecordRulesTest, AFairDrawsByPopularityTasteAndNovelty) {
    Fair fair;
    fair.fairId_ = 0;
    // The pairs stand on both sides of each step: the queue grows between 15 and 16, between 20
    // and 21 and between 27 and 28.
    for (const auto& [popularity, queue] :
         {std::pair(15, 10), {16, 11}, {20, 11}, {21, 12}, {27, 12}, {28, 13}}) {
        S::SetPopularity(popularity);
        EXPECT_EQ(fair.GetQueueNum(), queue) << popularity;
    }

    data::FairData& record = data::FairData::Get(0);
    // Each pair is a character's id and a liking. Of the four customers two are drawn to the fair,
    // 63 is put off and 64 isn't named at all.
    record.charaAffinity_ = velto::framework::util::VfUtil::GetInt2Array(u"61,1&62,1&63,-1");
    fair.customers_ = {61, 62, 63, 64};
    data::Character::Get(61).state_ = data::Character::STATE_FINDED;
    data::Character::Get(61).repeater_ = 9;
    // The taste stays the same, so only the number of fairs already held changes the effect. Each
    // one costs 5, from 20 to 15 after the first and to -5 after five. Nine give -5 as well, so
    // the loss ends at 25.
    for (const auto& [held, effect] : {std::pair(0, 20), {1, 15}, {5, -5}, {9, -5}}) {
        record.count_ = held;
        fair.Start();
        EXPECT_EQ(fair.effect_, effect) << held;
    }
    // Start notes the repeaters as they were before the fair. The state and the 9 are therefore
    // set ahead of the loop.
    EXPECT_EQ(fair.beforeFans_[61], 9);
    fair.beginTime_ = AppData::GetGameTime(2, 3, 6);
    EXPECT_EQ(fair.GetEndTime(), AppData::GetGameTime(2, 3, 19));
}

// Each line has its own rate: money counts a 200th (1,234,567 gives 6172), a rank 1500 (10 give
// 15,000), an aircraft 2000 (3 give 6000) and a point of mood 200 (500 give 100,000).
TEST_F(RecordRulesTest, TheFinalScoreCountsEachLineOnce) {
    S::SetMoney(1'234'567);
    S::SetRank(10);
    // The flag is written for every model, also to false, so that nothing acquired elsewhere gets
    // into the 6000.
    for (AirplaneData& model : AirplaneData::data())
        model.acquire_ = model.id_ < 3;
    const Ref<map::Building> cafe = Place(data::ChipModel::ID_CAFE, 30, 35);
    cafe->mood_ = 500;

    Clearpoint sheet;
    sheet.Init();
    const auto& points = sheet.edPoints_;
    EXPECT_EQ(points[Clearpoint::POINT_MONEY], 6172);
    EXPECT_EQ(points[Clearpoint::POINT_RANK], 15'000);
    EXPECT_EQ(points[Clearpoint::POINT_AIRPLANES], 6000);
    EXPECT_EQ(points[Clearpoint::POINT_MOOD], 100'000);
    EXPECT_EQ(sheet.bestMood_, cafe);
    // The first total covers the entries 0 to 5 and the second 6 to 12, as the end pointer isn't
    // counted in. The int64_t start value makes accumulate add in 64 bits instead of int.
    EXPECT_EQ(points[Clearpoint::POINT_TOTAL1], std::accumulate(&points[0], &points[6], int64_t{0}));
    EXPECT_EQ(points[Clearpoint::POINT_TOTAL2], std::accumulate(&points[6], &points[13], int64_t{0}));
    EXPECT_THAT(sheet.edItems_[Clearpoint::POINT_MONEY][1].ToUtf8(), testing::HasSubstr("1,234,567"));

    // A debt is cut towards zero like a fortune, so -6172.8 becomes -6172 and not -6173. `points`
    // is a reference and shows what the second Init has written.
    S::SetMoney(-1'234'567);
    sheet.Init();
    EXPECT_EQ(points[Clearpoint::POINT_MONEY], -6172);
}

using TickerTest = GameFixture;

TEST_F(TickerTest, LetsEachTextBeRead) {
    const auto picture = velto::teskel::ui::Image::CreateImage(240, 64);
    velto::teskel::ui::Graphics g(picture);
    BulletinBoard board;
    // The condition is asked before each step, so one that already holds costs 0 steps. After 500
    // steps it gives up, and the counts expected below would then not match.
    const auto stepsUntil = [&](const auto& condition) {
        int32_t steps = 0;
        for (; !condition() && steps < 500; steps++) {
            Frames();
            board.Update();
            board.Draw(g);
        }
        return steps;
    };
    board.SetMessage(u"One");
    // At 19 the first text has not been shown long enough, and "Two" is dropped. One more Update
    // is all it takes for "Three" to replace it.
    stepsUntil([&] { return board.showEndFrame_ == 19; });
    board.SetMessage(u"Two");
    EXPECT_EQ(board.message_, u"One");
    board.Update();
    board.SetMessage(u"Three");
    EXPECT_EQ(board.message_, u"Three");

    // The counter has to start over with the new text, or it could not come to 1 again. From there
    // the text stays 80 steps until it begins to close, and 11 more until the board is empty.
    stepsUntil([&] { return board.showEndFrame_ == 1; });
    EXPECT_EQ(stepsUntil([&] { return board.closeFrame_ == 1; }), 80);
    EXPECT_EQ(stepsUntil([&] { return board.message_.IsNull(); }), 11);
}

TEST(ChartTest, KeepsEmptyCells) {
    Chart chart;
    // An at sign ends a row, an ampersand a cell, and a comma parts the model from its frame. One
    // string makes one layer, here of two rows with two cells. The -1 has to keep its place, or
    // the cells behind it would move up.
    chart.Load(Chart::Text::Of({velto::framework::util::VfUtil::GetInt3Array(u"3,1&-1,0@4,0&5,2")}));
    EXPECT_EQ(std::tuple(chart.Layers(), chart.Height(), chart.Width()), std::tuple(1, 2, 2));
    EXPECT_EQ(chart.map_[0][0][1].ModelId, -1);
    EXPECT_EQ(chart.map_[0][1][1].Frame, 2);
}

}  // namespace
}  // namespace tarnwick::game
