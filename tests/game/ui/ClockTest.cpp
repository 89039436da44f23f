// The rules of the hours and days. Whole days are run by `sim`.
#include "framework/map/data/ChipObject.h"
#include "game/data/items/ItemData.h"
#include "game/game/events/Fair.h"
#include "game/game/flights/Reserver.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/appdata/Flights.h"
#include "tests/game/game/AgentFixture.h"

namespace tarnwick::ui::flights {
namespace {

using data::ItemData;
using game::Human;
using States = TimeTable::States;

constexpr int32_t kStep = AppData::FRAME_TIME;

class ClockTest : public game::AgentFixture {
protected:
    // One step, which ends on the stroke.
    static void Strike(int32_t year, int32_t month, int32_t hour) {
        // The clock is set, not run, so nothing that belongs to the time in between happens. It
        // may also be set back, which some tests use to strike the same hour again.
        S::SetGametime(AppData::GetGameTime(year, month, hour) - kStep);
        app().ProgressTime(kStep);
    }
    // The day comes from the calendar as it stands at the call, so the clock must already be on
    // the right one.
    static Ref<TimeTable> Arrival(int32_t hour) {
        return app().AddFlightPlan(nullptr, HotelTime::Calender().At(hour));
    }

    // Keeps what the game tells its listener, so that a test can check that something was told,
    // and how often.
    struct : Listener {
        void TellDayReport() override { reports++; }
        void TellFinalScore() override { scores++; }
        void TellAnalyzed(ItemData& item) override { analyzed = &item; }

        int32_t reports = 0, scores = 0;
        const ItemData* analyzed = nullptr;
    } told_;
};

TEST_F(ClockTest, AnHourStrikesOnceAndMidnightBeginsADay) {
    const int32_t mornings = S::CheckinTimeCount();
    Strike(1, 5, 7);
    // Neither standing still on the stroke nor the next step may count the same hour again.
    app().ProgressTime(0);
    app().ProgressTime(kStep);
    EXPECT_EQ(S::CheckinTimeCount(), mornings + 1);

    const Ref<map::Building> cafe = Place(ChipModel::ID_CAFE, 30, 35);
    // The profit is kept for the building and for its model, and midnight has to close both
    // accounts.
    cafe->thisMonthProfit_ = cafe->Model().thisMonthProfit_ = 5000;
    const Ref<map::Building> desk = Place(ChipModel::ID_INFOMATION, 34, 35);
    desk->thisMonthProfit_ = desk->Model().thisMonthProfit_ = 12;
    app().AddMoney(700, AppData::REPORT_TICKET);
    // Read after the building and the ticket money, so that midnight's upkeep is the only
    // difference left.
    const int64_t money = S::Money(), upkeep = app().GetTotalUpkeep();
    Strike(1, 6, 0);
    EXPECT_EQ(S::Money(), money - upkeep);
    EXPECT_EQ(cafe->lastMonthProfit_, 5000 - cafe->GetUpkeep());
    EXPECT_EQ(cafe->Model().lastMonthProfit_, cafe->lastMonthProfit_);
    EXPECT_EQ(desk->lastMonthProfit_, 12);  // in ideas, which pay no upkeep
    EXPECT_EQ(desk->Model().lastMonthProfit_, 12);
    EXPECT_EQ(told_.reports, 1);

    // These are references into the reports, so they also show what later strikes do to them.
    const auto& [day, year] = app().recordReports_;
    EXPECT_EQ(day[AppData::REPORTTYPE_IN][AppData::REPORT_TICKET], 0);
    // The upkeep is booked after the day's report was cleared, so it belongs to the new day. The
    // year keeps the 700 until its own first midnight.
    EXPECT_EQ(day[AppData::REPORTTYPE_OUT][AppData::REPORT_MAINTENANCE], upkeep);
    EXPECT_EQ(year[AppData::REPORTTYPE_IN][AppData::REPORT_TICKET], 700);
    Strike(2, 1, 0);
    EXPECT_EQ(year[AppData::REPORTTYPE_IN][AppData::REPORT_TICKET], 0);
}

TEST_F(ClockTest, TheEndingComesOnce) {
    // An hour early nothing happens. At 13 the ending comes, and striking that hour a second time
    // must not tell the score again.
    Strike(10, 3, 12);
    EXPECT_EQ(S::Ending(), 0);
    Strike(10, 3, 13);
    Strike(10, 3, 13);
    EXPECT_EQ(told_.scores, 1);
    EXPECT_EQ(S::System::OpenHighspeed(), 1);
}

TEST_F(ClockTest, ALaboratoryWorksWhileTheClockStands) {
    const auto labo = Place(ChipModel::ID_LABO, 22, 36)->GetExtension<map::building::Labo>();
    // The second number is the work already done, so the job needs two more steps.
    const auto job = Array<int32_t>::Of({ItemData::ID_SEED_QUALITY, ItemData::kUsualLaboTime - 2});
    app().analyzeItems_.push_back(job);
    app().SetLaboResearch(map::building::LaboTypes::Analyze, job);
    // A step of 0 leaves the clock where it is, yet each call does one unit of work: the first
    // leaves one to do and the second finishes the job.
    app().ProgressTime(0);
    EXPECT_TRUE(labo->IsResearching());
    app().ProgressTime(0);
    EXPECT_FALSE(labo->IsResearching());
    EXPECT_TRUE(app().analyzeItems_.empty());
    EXPECT_EQ(told_.analyzed, &ItemData::Get(ItemData::ID_SEED_QUALITY));
}

TEST_F(ClockTest, AircraftTakeTheQuieterRunwayAndHoldUntilFive) {
    const Ref<map::RunWay> first = airport().runways_.at(0), second = airport().BuildRunway(2, {43, 37});
    // The first runway has more to do, so the first aircraft goes to the second one.
    first->busy_ = 2;
    const Flights due{Arrival(12), Arrival(12), Arrival(12)};
    Strike(1, 4, 8);
    // A flight due at 12 appears at 9, three hours ahead, and not yet at 8.
    EXPECT_FALSE(due[0]->appear_);
    Strike(1, 4, 9);
    EXPECT_EQ(second->usingPlane_->plan_, due[0]);
    EXPECT_EQ(first->usingPlane_->plan_, due[1]);
    // Both runways are taken, so the third aircraft has to circle.
    EXPECT_TRUE(due[2]->holding_);
    Strike(1, 4, 17);
    EXPECT_EQ(due[1]->state_, States::ArriveWait);
    // At 17 whoever still has no runway is cancelled, while the one that has its runway goes on
    // waiting there.
    EXPECT_EQ(due[2]->state_, States::Canceled);
}

// Whoever is up at four waits for the clock to go on, and the clock waits until everybody sleeps.
TEST_F(ClockTest, NobodyStaysUpAtFourForTheGuestsOfTheDay) {
    app().AddReserver(kBaker, AppData::GetGameTime(1, 5, 9), true, -1);
    // The guest is due at nine this morning, but at four that mustn't keep anybody up, or the
    // clock would wait for them and they for the clock.
    Strike(1, 5, 4);
    EXPECT_EQ(S::CustomerPositiveness(), 0);
    // At 23 on the evening before, the same reservation does count.
    Strike(1, 4, 23);
    EXPECT_EQ(S::CustomerPositiveness(), 1);
}

TEST_F(ClockTest, AFairHasAQueueAtTheDoor) {
    app().fair_ = New<game::Fair>();
    app().fair_->fairId_ = 0;
    app().fair_->customers_ = {kBaker};
    app().fair_->beginTime_ = AppData::GetGameTime(1, 6, 9);
    // On the day before the fair nobody comes. The queue forms at six on the day itself, three
    // hours before the beginning.
    Strike(1, 5, 6);
    EXPECT_TRUE(app().world_->Agents().empty());
    Strike(1, 6, 6);
    const auto queue = app().world_->GetObjects<Human>();
    // This has to stop the test if it fails, as the lines below index into the queue.
    ASSERT_EQ(queue.Length(), app().fair_->GetQueueNum());
    EXPECT_EQ(queue[1]->task_().FirstId(), game::HumanTask::ID_OPEN_WAIT);
    // Neighbours in the queue stand 12 by 6 apart.
    EXPECT_EQ(queue[0]->Position - queue[1]->Position, map::PointF(12, 6));
}

TEST_F(ClockTest, GuestsGrowWithPopularityAndTheLongAbsentComeFirst) {
    // Clears the old reservations first, so that each result belongs to one popularity alone. It
    // returns a copy, which the next call doesn't touch.
    const auto guests = [](int32_t popularity) {
        S::SetPopularity(popularity);
        app().reservers_.clear();
        app().MakeGuestReservers();
        return app().reservers_;
    };
    SetTime(1, 6, 3);
    Character& absent =
        **std::ranges::find_if(Character::residents_, [](auto* one) { return IsFound(*one); });
    absent.notComeCount_ = 500;
    const auto few = guests(15);
    EXPECT_EQ(few.size(), 3u);
    // The count goes back to 0 on a reservation, which shows that the long absent resident is
    // among the three.
    EXPECT_EQ(absent.notComeCount_, 0);
    for (const Ref<game::Reserver>& guest : few)
        EXPECT_THAT(GameCalender(guest->time_).Hour(), testing::AllOf(testing::Ge(7), testing::Le(16)));
    // Ten bands of 10, 12 … 28 make twelve guests, give or take a fifth.
    EXPECT_THAT(guests(205).size(), testing::AllOf(testing::Ge(9u), testing::Le(15u)));
}

TEST_F(ClockTest, ALoadKeepsAgentsAtHomeThoughAWallIsOutOfDate) {
    Place(ChipModel::ID_WALL, 22, 34);
    const Ref<map::Building> room = Place(ChipModel::ID_NAP_ROOM, 30, 36);
    Customer()->home_ = room;
    SaveAndLoad();
    // The home is compared with the building that stands on the cell after the load, not with the
    // reference from before it.
    EXPECT_EQ(app().world_->GetObject<Human>()->home_, airport().GetBuildingFromLocation(30, 36));
}

}  // namespace
}  // namespace tarnwick::ui::flights
