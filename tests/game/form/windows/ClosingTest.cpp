// What a window tells of takes effect once, however it closes. The other tests close them by their keys.
#include <numeric>

#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/FairData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/game/Human.h"
#include "game/game/events/Fair.h"
#include "game/game/flights/Airplane.h"
#include "game/game/tours/TourismResult.h"
#include "game/ui/DataPack.h"
#include "tests/game/form/windows/WindowFixture.h"

namespace tarnwick::form {
namespace {

using namespace data;
using game::Human;
using ui::DataPack;

// Each test names a window, a number that its effect raises and a step that fills the window in.
// ExpectOneEffect does the rest and wants a rise of exactly 1, so an effect that is lost and one
// that comes twice both fail.
class ClosingTest : public WindowFixture {
protected:
    // The effect is what `count` rises by. The window is closed by what lies below it: as soon as it is
    // opened, and when it has been in sight for a while.
    void ExpectOneEffect(const SubForm::Id& type, const std::function<int64_t()>& count,
                         const std::function<void(SubForm&)>& tell) {
        // With 0 frames the window is taken away before it has run at all; with 5 it has had time
        // to begin by itself.
        for (const int32_t frames : {0, 5}) {
            const auto window = New<SubForm>(type);
            // Filling in comes before counting, so what it resets or adds is not mistaken for the
            // window's effect. The count is taken before Push, as the effect may already come on
            // opening.
            tell(*window);
            const int64_t before = count();
            forms().Push(window);
            if (frames > 0) Frames(frames);
            forms().Pop(window);
            // The effect may come some frames after the closing, and so may a second one that
            // should not be there.
            Frames(5);
            EXPECT_EQ(count() - before, 1) << type.ToString().ToUtf8() << " after " << frames << " frames";
        }
    }

    // The result is the shared record itself, so what a test changes in it is seen by the window
    // too. There must be at least one quest of this type, as the result of the search is used
    // without a check.
    static QuestData& TourRequest() {
        return *QuestData::data().FirstWhere(
            [](const QuestData& quest) { return quest.type_ == QuestData::Types::Tour; });
    }
};

TEST_F(ClosingTest, ReportsRanksAndAwardsCount) {
    const auto nothing = [](SubForm&) {};
    app().dayReports_.resize(1);
    ExpectOneEffect(
        SubForm::TYPE_REPORT, [] { return std::ssize(app().dayReports_); }, nothing);
    ExpectOneEffect(
        SubForm::TYPE_RANKING, [] { return S::RankingPublishCount(); }, nothing);
    // The rank goes from 0 to 1 in the first round and from 1 to 2 in the second. The step below
    // therefore looks up the record for the rank of the moment, not for a fixed one.
    S::SetRank(0);
    ExpectOneEffect(
        SubForm::TYPE_RANKUP, [] { return S::Rank(); },
        [](SubForm& w) { w.rankup_ = &RankupData::Get(S::Rank()); });
}

TEST_F(ClosingTest, PresentsAndRewardsAreHandedOver) {
    ItemData& seed = ItemData::Get(ItemData::ID_SEED_QUALITY);
    const auto seeds = [&] { return seed.GetStock(); };
    ExpectOneEffect(SubForm::TYPE_GIFT, seeds, [&](SubForm& w) { w.data_ = DataPack::Make(seed, 1); });
    QuestData* quest = nullptr;
    // Every round adds a quest of its own, and the pointer keeps the last one. Closing the window
    // must hand over the reward and also complete that quest.
    ExpectOneEffect(SubForm::TYPE_QUEST_ACHIEVE, seeds, [&](SubForm& w) {
        w.data_ = DataPack::Make(seed, 1);
        w.quest_ = quest = &QuestData::AddRandomQuest();
    });
    EXPECT_EQ(quest->state_, QuestData::STATE_COMPLETED);

    // The effect here is one more of the monument in stock, ready to be placed, not a building on
    // the map.
    ChipModel& monument = *ChipModel::data().With(ChipModel::FLAG_UNIQUE).at(0);
    ExpectOneEffect(
        SubForm::TYPE_NEW_BUILD, [&] { return std::ssize(monument.Stocks()); },
        [&](SubForm& w) { w.data_ = DataPack::Make(monument); });
}

TEST_F(ClosingTest, FairsAndNewsTakeTheirCourse) {
    FairData& fair = FairData::Get(0);
    // The step makes a new fair for each round, so the second closing has one to end as well. The
    // count is kept in the fair's data and outlives it.
    ExpectOneEffect(
        SubForm::TYPE_FAIR_RESULT, [&] { return fair.count_; },
        [&](SubForm&) {
            app().fair_ = New<game::Fair>();
            app().fair_->fairId_ = fair.id_;
        });
    GameEventData& event = GameEventData::Get(GameEventData::ID_TRIP_BOOM);
    // Without its script the event only counts itself, and nothing else is set off by the news.
    event.execsScript_ = nullptr;
    ExpectOneEffect(
        SubForm::TYPE_TV_NEWS, [&] { return event.count_; }, [&](SubForm& w) { w.gameEvent_ = &event; });
}

TEST_F(ClosingTest, ToursArePleasedJudgedAndBringTheirFindsHome) {
    QuestData& quest = TourRequest();
    TourData& tour = quest.Tour();
    const Ref<game::Airplane> plane = app().GetAirplanes().at(0);
    const auto satisfaction = [&] {
        return std::accumulate(tour.satisfaction_.begin(), tour.satisfaction_.end(), int64_t{0});
    };
    ExpectOneEffect(SubForm::TYPE_TOUR_AIRPLANE_BONUS, satisfaction, [&](SubForm& w) {
        w.quest_ = &quest;
        w.tour_ = &tour;
        w.airplane_ = plane;
        // Whatever bonus the aircraft gives, only the first entry has room, and only for 1. All
        // the others have a maximum of 0, so the sum can rise from 0 to 1 and no further.
        tour.satisfaction_ = Ints(tour.satisfactionMax_.Length());
        tour.satisfactionMax_ = Ints(tour.satisfactionMax_.Length());
        tour.satisfactionMax_[0] = 1;
    });
    ExpectOneEffect(
        SubForm::TYPE_TOUR_RESULT, [&] { return quest.inviteFailedCount_; },
        [&](SubForm& w) {
            w.quest_ = &quest;
            w.tour_ = &tour;
            // The quest is made the current challenge again in each round, since the judgement of
            // the first round ends it. No member of the group is in the world, so the tour fails
            // and the failures are what is counted.
            quest.state_ = QuestData::STATE_CHALLENGE;
            S::SetChallengeQuest(quest.id_);
        });
    ItemData& medal = ItemData::Get(ItemData::ID_MEDAL);
    ExpectOneEffect(
        SubForm::TYPE_TOURISM_RESULT, [&] { return medal.GetStock(); },
        [&](SubForm& w) {
            w.airplane_ = plane;
            // A new result is given to the aircraft each time, with a single medal in it, so one
            // medal per round is what must arrive.
            plane->tourResult_ = New<game::TourismResult>();
            plane->tourResult_->city_ = CityData::ID_NEIGHBOUR;
            plane->tourResult_->pickItems_ = {DataPack::Make(medal, 1)};
        });
}

// Both cases use a new guest, so a bad temper from one can't show up in the other. Return carries
// out the search; closing the window without it must leave the guest's temper alone.
TEST_F(ClosingTest, OnlyACustomerWhoWasSearchedIsOffended) {
    for (const bool isSearched : {false, true}) {
        const Ref<Human> suspect = app().AppearGuest(Character::residents_.at(0));
        ASSERT_TRUE(suspect);
        const auto window = Open(SubForm::TYPE_THIEF_INFO, [&](SubForm& w) { w.human_ = suspect; });
        if (isSearched) Press({"Return"});
        forms().Pop(window);
        Frames(5);
        EXPECT_EQ(suspect->temper_ == Human::Temper::Bad, isSearched);
    }
}

}  // namespace
}  // namespace tarnwick::form
