// The rules of the hours and days, and the game's step around them. Whole days are run by `sim`.
#include "framework/map/data/ChipObject.h"
#include "game/component/PopupMessage.h"
#include "game/data/items/ItemData.h"
#include "game/form/SubForm.h"
#include "game/form/step/Step.h"
#include "game/game/events/Fair.h"
#include "game/game/flights/Reserver.h"
#include "game/map/building/grounds/Parking.h"
#include "game/map/building/services/Labo.h"
#include "game/trial/Inspector.h"
#include "game/trial/UnattendedForm.h"
#include "game/ui/appdata/Flights.h"
#include "tests/game/GameFixture.h"
#include "tests/game/game/AgentFixture.h"

namespace tarnwick::ui::flights {
namespace {

using data::EventData;
using data::ItemData;
using form::SubForm;
using game::Human;
using States = TimeTable::States;

constexpr int32_t kStep = AppData::FRAME_TIME;

class ClockTest : public game::AgentsAt<GameFixture> {
protected:
    // One step, which ends on the stroke.
    static void Strike(int32_t year, int32_t month, int32_t hour) {
        S::SetGametime(AppData::GetGameTime(year, month, hour) - kStep);
        app().ProgressTime(kStep);
    }
    static int32_t Windows(const SubForm::Id& type) {
        int32_t count = 0;
        for (int32_t i = 0; i < forms().GetFormsNum(); i++)
            count += SubForm::Is(forms().GetForm(i), type);
        return count;
    }
    static Ref<TimeTable> Arrival(int32_t hour) {
        return app().AddFlightPlan(nullptr, HotelTime::Calender().At(hour));
    }
    static int32_t Pace() { return form::step::ChooseTimeStep(app()); }
};

TEST_F(ClockTest, AnHourStrikesOnceAndMidnightBeginsADay) {
    const int32_t mornings = S::CheckinTimeCount();
    Strike(1, 5, 7);
    app().ProgressTime(0);
    app().ProgressTime(kStep);
    EXPECT_EQ(S::CheckinTimeCount(), mornings + 1);

    const Ref<map::Building> cafe = Place(ChipModel::ID_CAFE, 30, 35);
    cafe->thisMonthProfit_ = cafe->Model().thisMonthProfit_ = 5000;
    const Ref<map::Building> desk = Place(ChipModel::ID_INFOMATION, 34, 35);
    desk->thisMonthProfit_ = desk->Model().thisMonthProfit_ = 12;
    app().AddMoney(700, AppData::REPORT_TICKET);
    const int64_t money = S::Money(), upkeep = app().GetTotalUpkeep();
    Strike(1, 6, 0);
    EXPECT_EQ(S::Money(), money - upkeep);
    EXPECT_EQ(cafe->lastMonthProfit_, 5000 - cafe->GetUpkeep());
    EXPECT_EQ(cafe->Model().lastMonthProfit_, cafe->lastMonthProfit_);
    EXPECT_EQ(desk->lastMonthProfit_, 12);  // in ideas, which pay no upkeep
    EXPECT_EQ(desk->Model().lastMonthProfit_, 12);
    EXPECT_EQ(Windows(SubForm::TYPE_REPORT), 1);

    const auto& [day, year] = app().recordReports_;
    EXPECT_EQ(day[AppData::REPORTTYPE_IN][AppData::REPORT_TICKET], 0);
    EXPECT_EQ(day[AppData::REPORTTYPE_OUT][AppData::REPORT_MAINTENANCE], upkeep);
    EXPECT_EQ(year[AppData::REPORTTYPE_IN][AppData::REPORT_TICKET], 700);
    Strike(2, 1, 0);
    EXPECT_EQ(year[AppData::REPORTTYPE_IN][AppData::REPORT_TICKET], 0);
}

TEST_F(ClockTest, TheEndingComesOnce) {
    Strike(10, 3, 12);
    EXPECT_EQ(S::Ending(), 0);
    Strike(10, 3, 13);
    Strike(10, 3, 13);
    EXPECT_EQ(Windows(SubForm::TYPE_CLEARPOINT), 1);
    EXPECT_EQ(S::System::OpenHighspeed(), 1);
}

TEST_F(ClockTest, ALaboratoryWorksWhileTheClockStands) {
    const auto labo = Place(ChipModel::ID_LABO, 22, 36)->GetExtension<map::building::Labo>();
    const auto job = Array<int32_t>::Of({ItemData::ID_SEED_QUALITY, ItemData::kUsualLaboTime - 2});
    app().analyzeItems_.push_back(job);
    app().SetLaboResearch(map::building::LaboTypes::Analyze, job);
    app().ProgressTime(0);
    EXPECT_TRUE(labo->IsResearching());
    app().ProgressTime(0);
    EXPECT_FALSE(labo->IsResearching());
    EXPECT_TRUE(app().analyzeItems_.empty());
    EXPECT_EQ(Windows(SubForm::TYPE_ANALYZE_FINISH), 1);
}

TEST_F(ClockTest, AircraftTakeTheQuieterRunwayAndHoldUntilFive) {
    const Ref<map::RunWay> first = airport().runways_.at(0), second = airport().BuildRunway(2, {43, 37});
    first->busy_ = 2;
    const Flights due{Arrival(12), Arrival(12), Arrival(12)};
    Strike(1, 4, 8);
    EXPECT_FALSE(due[0]->appear_);
    Strike(1, 4, 9);
    EXPECT_EQ(second->usingPlane_->plan_, due[0]);
    EXPECT_EQ(first->usingPlane_->plan_, due[1]);
    EXPECT_TRUE(due[2]->holding_);
    Strike(1, 4, 17);
    EXPECT_EQ(due[1]->state_, States::ArriveWait);
    EXPECT_EQ(due[2]->state_, States::Canceled);
}

TEST_F(ClockTest, AQuietNightFliesAndABusyOneWaitsAtFour) {
    SetTime(1, 5, 12);
    EXPECT_EQ(Pace(), kStep);
    SetTime(1, 5, 4);
    EXPECT_EQ(Pace(), 20 * kStep);

    const Ref<Human> lodger = Customer();
    lodger->customerType_ = Human::CustomerTypes::Stay;
    EXPECT_EQ(Pace(), 0);
    const Ref<map::Building> desk = Place(ChipModel::ID_ARRIVAL_COUNTER, 30, 35);
    lodger->StartQueue(*desk, 0, -1, false);
    for (int32_t step = 0; step < 100; step++)
        Pace();
    EXPECT_THAT(app().popup_->Get(u"night")->Text.ToUtf8(), testing::HasSubstr(desk->Model().name_.ToUtf8()));
    lodger->state_ = Human::STATE_SLEEP;
    EXPECT_EQ(Pace(), 20 * kStep);

    SetTime(1, 5, 23);
    const Ref<TimeTable> late = Arrival(20);
    EXPECT_EQ(Pace(), kStep);
    late->plane_ = New<game::Airplane>();  // which is still far away, and sets out by the clock
    late->plane_->state_ = game::Airplane::STATE_COUNTRY;
    EXPECT_EQ(Pace(), 20 * kStep);
}

// They would have to wait until the clock goes on, and it waits for them.
TEST_F(ClockTest, NobodyStaysUpAtFourForTheGuestsOfTheDay) {
    app().AddReserver(kBaker, AppData::GetGameTime(1, 5, 9), true, -1);
    Strike(1, 5, 4);
    EXPECT_EQ(S::CustomerPositiveness(), 0);
    Strike(1, 4, 23);
    EXPECT_EQ(S::CustomerPositiveness(), 1);
}

TEST_F(ClockTest, AFairHasAQueueAtTheDoor) {
    app().fair_ = New<game::Fair>();
    app().fair_->fairId_ = 0;
    app().fair_->customers_ = {kBaker};
    app().fair_->beginTime_ = AppData::GetGameTime(1, 6, 9);
    Strike(1, 5, 6);
    EXPECT_TRUE(app().world_->Agents().empty());
    Strike(1, 6, 6);
    const auto queue = app().world_->GetObjects<Human>();
    ASSERT_EQ(queue.Length(), app().fair_->GetQueueNum());
    EXPECT_EQ(queue[1]->task_().FirstId(), game::HumanTask::ID_OPEN_WAIT);
    EXPECT_EQ(queue[0]->Position - queue[1]->Position, map::PointF(12, 6));
}

TEST_F(ClockTest, GuestsGrowWithPopularityAndTheLongAbsentComeFirst) {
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
    EXPECT_EQ(app().world_->GetObject<Human>()->home_, airport().GetBuildingFromLocation(30, 36));
}

// ---- With the game running

class StepTest : public ClockTest {
protected:
    StepTest() {
        forms().ChangeCurrentForm(New<trial::UnattendedForm>());
        Until([] { return HotelTime::Calender().Minute() > 0; });
    }
};

TEST_F(StepTest, HelpComesWithTheHundredthStepOfPoverty) {
    S::SetMoney(999);
    Frames(60);
    S::SetMoney(1000);
    Frames();
    S::SetMoney(999);
    EXPECT_EQ(Until([] { return app().CheckAlreadyEvent(EventData::ID_SECRET_MONEY1); }), 100);
}

TEST_F(StepTest, TheFirstPilotAsksAgainOnlyWhenThereIsARunway) {
    airport().Destruct(*Ref(airport().runways_.at(0)));
    S::SetRetryFirstPlane(2);
    Frames(5);
    EXPECT_TRUE(app().arriveTimeTable_.empty());
    airport().BuildRunway(0, {37, 26});
    Frames();
    EXPECT_TRUE(app().arriveTimeTable_.at(0)->appear_);
    EXPECT_TRUE(app().CheckAlreadyEvent(EventData::ID_FIRST_AIRPLANE));
}

TEST_F(StepTest, TheGuardCatchesAThiefWhomThePlayerHasNot) {
    const Ref<map::Building> box = Place(ChipModel::ID_POLICE, 27, 36);
    const Ref<Human> thief = Customer();
    thief->thief_ = true;
    thief->task_().AddIdle(10'000);
    S::SetThiefFrame(890);
    Frames(9);
    EXPECT_TRUE(app().popup_->Get(u"thief"));
    EXPECT_TRUE(box->Objects().at(0)->Show);
    Frames();
    EXPECT_FALSE(box->Objects().at(0)->Show);
    Until([&] { return thief->IsDisposed() && box->Objects().at(0)->Show; }, 1000);
    EXPECT_TRUE(thief->Check(Human::FLAG_ARREST));
    EXPECT_FALSE(app().popup_->Get(u"thief"));
}

TEST_F(ClockTest, TheInspectorFindsWhatHeLooksFor) {
    trial::Inspector inspector;
    S::SetMoney(S::Money() + 10);
    Customer()->customerType_ = Human::CustomerTypes::Guest;
    for (int32_t step = 0; step < 4500; step++)
        inspector.Watch();
    const Ref<Human> gone = Customer();
    gone->Dispose();
    airport().runways_.at(0)->usingPlane_ = gone;
    Place(ChipModel::ID_SPOT, 34, 30)->humans_.push_back(gone);
    const auto cars = Place(ChipModel::ID_PARKING, 39, 40)->GetExtension<map::building::Parking>();
    cars->drivers_[0] = gone;
    cars->exitLock_ = true;
    for (int32_t step = 0; step < 50; step++)
        inspector.Watch();

    std::vector<std::string> complaints;
    for (const String& complaint : inspector.Complaints())
        complaints.push_back(complaint.ToUtf8());
    using testing::HasSubstr;
    EXPECT_THAT(complaints, testing::ElementsAre(HasSubstr("lacks 10"), HasSubstr("night doesn't end"),
                                                 HasSubstr("stuck"), HasSubstr("runway is held"),
                                                 HasSubstr("is home to somebody"),
                                                 HasSubstr("barrier is held"), HasSubstr("place is held")));
}

}  // namespace
}  // namespace tarnwick::ui::flights
