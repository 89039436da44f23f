/*
 * Sends aircraft on tours of a city and steps them until they are over. Start registers an
 * aircraft, puts a group aboard and lets the app lay out the events of the course, and RunToTheEnd
 * calls UpdateTour until no tour is left. What was laid out is then compared with what reached the
 * aircraft's result, the city or the requested group. The length is checked too, since each
 * casket, story and goal adds a fixed stop. City data is shared, so tests that start several tours
 * set back or follow the friendship between them.
 */
#include "game/game/tours/Tourism.h"

#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/QuestData.h"
#include "game/game/flights/Airplane.h"
#include "game/game/tours/TourismResult.h"
#include "game/ui/DataPack.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::game {
namespace {

using data::CityData;
using data::CityEvent;
using velto::framework::util::VfUtil;
using TourEvent = Tourism::TourEvent;

class TourismTest : public RulesFixture {
protected:
    static constexpr int32_t kHarrowmere = 1, kSaltby = 2, kMayorsStory = 0;
    // A course without stops takes 600 steps, and each stop adds 40, so one with two caskets takes
    // 680.
    static constexpr int32_t kPlainSteps = 60 + 500 + 40, kStop = 40;

    TourismTest() {
        SilenceEvents();
        CityData::Get(kHarrowmere).events_.clear();  // each story is one more stop
    }

    static Ref<Tourism> Start(int32_t city, std::vector<int32_t> members = {61, 62, 63, 64, 65}) {
        const Ref<Airplane> plane = app().RegistAirplane(data::AirplaneData::Get(0), data::AirlineData::My());
        // The city and the group have to be set before MakeTour, which lays out the course for
        // them.
        plane->city_ = city;
        plane->crews_ = std::move(members);
        return app().MakeTour(plane);
    }
    static int32_t RunToTheEnd() {
        int32_t steps = 0;
        // The limit keeps a tour that never ends from hanging the test. It would return 2000,
        // which no expected length reaches here.
        for (; !app().tours_.empty() && steps < 2000; steps++)
            app().UpdateTour();
        return steps;
    }
    static int32_t Count(const Tourism& tour, int32_t type) {
        return std::ranges::count(tour.events_, type, [](const auto& event) { return event->type_; });
    }
};

TEST_F(TourismTest, TheGroupDecidesTheFriendship) {
    CityData& city = CityData::Get(kHarrowmere);
    // One member earns 6 points and five earn 17, not five times as much. The percentage is cut
    // down: half of 17 gives 8, and 14 percent of 6 gives 0.
    for (const auto& [members, percent, points] :
         {std::tuple(1, 100, 6), {5, 100, 17}, {5, 50, 8}, {1, 14, 0}}) {
        // Starting a tour already credits its points to the reserve, so the reserve is emptied for
        // each case. The events on the course have to add up to the same sum.
        city.friendshipReserve_ = 0;
        city.friendshipCorrect_ = percent;
        int32_t laidOut = 0;
        for (const Ref<TourEvent>& event : Start(kHarrowmere, std::vector(members, 61))->events_)
            if (event->type_ == TourEvent::TYPE_POINTS) laidOut += event->value_;
        EXPECT_EQ(city.friendshipReserve_, points);
        EXPECT_EQ(laidOut, points);
    }
}

TEST(TourSlotsTest, AFilledSlotKeepsOthersAway) {
    Tourism::EventMap slots(8);
    slots[1].amount = 2;
    slots[3].weight = 0;
    // Around the filled slot 1 the weight drops to 10 for its neighbours, then rises with the
    // distance: 50 at three slots, 70 at four, 90 at five and the full 100 at six. Slot 3 was
    // closed with 0 and must not be opened again.
    Tourism::SetEventMapWait(slots, 1);
    std::vector<int32_t> weights;
    for (const Tourism::Slot& slot : slots)
        weights.push_back(slot.weight);
    EXPECT_THAT(weights, testing::ElementsAre(10, 1, 10, 0, 50, 70, 90, 100));
}

TEST_F(TourismTest, EveryCourseBringsHomeAllThatLayOnIt) {
    CityData& city = CityData::Get(kHarrowmere);
    int32_t caskets = 0;
    for (int32_t seed = 0; seed < 30; seed++) {
        // The seed has to be set before Start, because the course is drawn there. A failure then
        // comes back with the same seed.
        VfUtil::SetRandomSeed(seed);
        city.friendship_ = city.friendshipReserve_ = 0;
        const Ref<Tourism> tour = Start(kHarrowmere);
        // What lies on the course is added up first, and what the group picked up is taken off
        // after the tour. A rest above 0 means that something was left behind.
        int32_t treasure = 0;
        for (const Ref<TourEvent>& event : tour->events_)
            treasure += event->data_ ? event->data_->Num() : 0;
        caskets += Count(*tour, TourEvent::TYPE_ITEM);

        EXPECT_EQ(RunToTheEnd(), kPlainSteps + kStop * Count(*tour, TourEvent::TYPE_ITEM));
        // The result is at the aircraft only once the tour is over. By then the 17 points have
        // gone from the reserve into the friendship.
        const TourismResult& result = *tour->plane_->tourResult_;
        for (const Ref<ui::DataPack>& pack : result.pickItems_)
            treasure -= pack->Num();
        EXPECT_EQ(treasure, 0);
        EXPECT_EQ(std::tuple(result.points_, city.friendship_, result.members_.size()),
                  std::tuple(17, 17, 5u));
    }
    // Without this the sums above could agree just because there was nothing to pick up.
    EXPECT_GT(caskets, 15);
}

TEST_F(TourismTest, GoesOnTheSameWithNobodyLooking) {
    const Ref<Tourism> tour = Start(kHarrowmere);
    const auto stepUntil = [&](const auto& condition) {
        int32_t steps = 0;
        for (; !condition() && steps < 2000; steps++)
            app().UpdateTour();
        return steps;
    };
    // The effect comes first and the points are counted later, so points_ is still 0 when the
    // first effect shows. Nothing is drawn here, and the steps alone have to carry the points
    // over.
    stepUntil([&] { return !tour->effects_.empty(); });
    EXPECT_EQ(tour->points_, 0);
    EXPECT_GT(stepUntil([&] { return tour->points_ > 0; }), 10)
        << "the points are on their way to the counter";
    EXPECT_EQ(stepUntil([&] { return tour->pointUp_ == 0; }), 3) << "which hops";

    const Ref<TourEvent> casket = New<TourEvent>();
    casket->type_ = TourEvent::TYPE_ITEM;
    // Thirty ahead of the present place, so that the tour still has to get there.
    casket->pos_ = ToInt(tour->pos_) + 30;
    tour->events_.push_back(casket);
    stepUntil([&] { return tour->event_ == casket; });
    EXPECT_THAT(tour->charas_, testing::Contains(tour->eventBusChara_)) << "somebody got out";
}

TEST_F(TourismTest, StoriesAndTheGoalComeOnceWhenTheirMarkIsPassed) {
    CityData& city = CityData::Get(kHarrowmere);
    city.friendshipMax_ = 50;
    city.goalItems_ = VfUtil::GetInt2Array(u"10,1");
    // The mark of the story is 40 percent of 50, thus 20, and the goal lies at 50. Tours of 17
    // points bring the reserve to 17, 34 and 51: the second passes the story, the third the goal,
    // and the fourth must not repeat either.
    city.events_ = {&CityEvent::Get(kMayorsStory)};
    city.events_[0]->ratio_ = 40;
    for (const auto& [stories, goals] : {std::pair(0, 0), {1, 0}, {0, 1}, {0, 0}}) {
        const Ref<Tourism> tour = Start(kHarrowmere);
        EXPECT_EQ(Count(*tour, TourEvent::TYPE_EVENT), stories) << city.friendshipReserve_;
        EXPECT_EQ(Count(*tour, TourEvent::TYPE_GOAL_EVENT), goals) << city.friendshipReserve_;
        EXPECT_EQ(RunToTheEnd(),
                  kPlainSteps + kStop * (stories + goals + Count(*tour, TourEvent::TYPE_ITEM)));
    }
    EXPECT_EQ(CityEvent::Get(kMayorsStory).state_, CityEvent::STATE_COMPLETE);
    EXPECT_EQ(S::TalkChara(), city.mayor_);

    // The marks are shares of this maximum, and a city that has none must still let a tour begin.
    city.friendshipMax_ = 0;
    EXPECT_NO_THROW(Start(kHarrowmere));
}

TEST_F(TourismTest, OfTwoCasketsAtOnePlaceNoneIsLost) {
    const Ref<Tourism> tour = Start(kHarrowmere);
    // The course is replaced by two caskets at the same place with two cafés each. Both have to be
    // opened, and their contents end up in one pack of four.
    tour->events_ = {New<TourEvent>(), New<TourEvent>()};
    for (const Ref<TourEvent>& event : tour->events_) {
        event->type_ = TourEvent::TYPE_ITEM;
        event->pos_ = 200;
        event->data_ = ui::DataPack::Make(data::ChipModel::Get(data::ChipModel::ID_CAFE), 2);
    }
    RunToTheEnd();
    ASSERT_EQ(tour->pickItems_.size(), 1u);
    EXPECT_EQ(tour->pickItems_[0]->Num(), 4);
}

TEST_F(TourismTest, AGroupThatAskedForItIsPleasedUpToItsLimit) {
    data::QuestData& quest = data::QuestData::Get(60);
    data::TourData& group = quest.Tour();
    S::SetChallengeQuest(quest.id_);
    group.airplane_ = app().RegistAirplane(data::AirplaneData::Get(0), data::AirlineData::My());
    group.airplane_->city_ = kSaltby;
    group.airplane_->crews_ = {group.members_[0][0], group.members_[1][0]};
    group.progress_ = data::TourData::ProgressStates::Depatured;
    group.satisfaction_ = Array<int32_t>::Of({9, 0});
    group.satisfactionMax_ = Array<int32_t>::Of({10, 500});

    const Ref<Tourism> tour = app().MakeTour(group.airplane_);
    // The order of the divisions matters, as each one cuts off the rest. The share for one member
    // is worked out first and then doubled for the two.
    const int32_t appeal = CityData::Get(kSaltby).GetTourismPopularity() * 150 / 100 * 2;
    EXPECT_EQ(tour->tourSatisfactionUp_, appeal * 100 / 130);  // of level 1.5
    RunToTheEnd();
    // The first member is at 9 of 10 and can take only one point. The others aren't lost but go to
    // the second, who has room up to 500. The total therefore rises by the full amount.
    EXPECT_THAT(group.satisfaction_.Span(), testing::ElementsAre(10, tour->tourSatisfactionUp_ - 1));
    EXPECT_EQ(tour->tourSatisfaction_, 9 + tour->tourSatisfactionUp_);
    EXPECT_EQ(group.progress_, data::TourData::ProgressStates::Return);
}

TEST_F(TourismTest, TheStripSlidesAndASavedTourGoesOn) {
    EXPECT_EQ(app().GetTourViewHeight(), 0);
    const Ref<Tourism> tour = Start(kHarrowmere);
    // The length is worked out before the first load, and the result is read from the app's
    // aircraft at the end. `tour` still means the object from before the loads.
    const int32_t length = kPlainSteps + kStop * Count(*tour, TourEvent::TYPE_ITEM);
    for (int32_t step = 1; step <= length - 5; step++) {
        app().UpdateTour();
        if (step % 200 == 0) SaveAndLoad();
        if (step == 15) {
            EXPECT_EQ(app().GetTourViewHeight(), 15);
        }
        if (step == 100) {
            EXPECT_EQ(app().GetTourViewHeight(), 30);
        }
    }
    // Five steps before the end the strip is already half closed, at the height it had after 15
    // steps.
    EXPECT_EQ(app().GetTourViewHeight(), 15);
    EXPECT_EQ(RunToTheEnd(), 5);
    EXPECT_EQ(app().airplanes_.back()->tourResult_->points_, 17);
}

}  // namespace
}  // namespace tarnwick::game
