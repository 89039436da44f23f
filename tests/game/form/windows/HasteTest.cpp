// An impatient player, who presses the select key as fast as it can be pressed: whatever a window pays, gives
// or counts, it does so once.
#include "base/teskel/form/UnaskedForms.h"
#include "framework/component/MessageDialogComponent.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/FairData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/game/Human.h"
#include "game/game/events/Fair.h"
#include "game/game/flights/Airplane.h"
#include "game/game/reports/DayReport.h"
#include "game/game/tours/TourismResult.h"
#include "game/map/GameMap.h"
#include "game/ui/DataPack.h"
#include "host/input/InputScript.h"
#include "tests/game/form/windows/WindowFixture.h"

namespace tarnwick {
namespace {

using namespace data;
using form::SubForm;
using ui::AppData;
using velto::framework::component::MessageDialogComponent;
using velto::teskel::form::UnaskedForms;
using velto::teskel::ui::Canvas;

// Drives windows with key presses that come faster than anyone reads, and compares money, stock,
// points and counters with values noted before the window opened. Rush plays a window from its
// opening until no window is left, so a payment or gift that happened twice shows as a doubled
// difference. Some tests set UnaskedForms::AlsoForPrograms instead, and check which early presses
// are dropped and which are still heard. Both Found helpers prepare a request in the state in
// which it can be accepted, and are called before the window gets it.
class Haste : public WindowFixture {
protected:
    // A question counts only if the top form is a dialog. The type is tested first, because other
    // windows needn't have the component that is read after it.
    static bool IsOnNo() {
        const auto question = As<SubForm>(forms().GetTopForm());
        return question && question->type_ == SubForm::TYPE_DIALOG &&
               question->GetComponent<MessageDialogComponent>()->SelectionIndex == SubForm::kNo;
    }
    // Opens the window, and presses until nothing is open any more. Questions are answered with "Yes".
    void Rush(const SubForm::Id& type, const std::function<void(SubForm&)>& tell = nullptr) {
        // With a key in every second frame this allows 300 presses. A window that still stands
        // after them fails the test instead of hanging it.
        constexpr int32_t kMostFrames = 600;
        const auto window = New<SubForm>(type);
        if (tell) tell(*window);
        AppData::Push(window);
        // The first two frames run whatever is on top, so that a window which has just been pushed
        // isn't taken for one that has closed already.
        for (int32_t i = 0; i < kMostFrames && (i < 2 || As<SubForm>(forms().GetTopForm())); i++) {
            // A question whose cursor is on "No" takes two presses: Left in one even frame moves
            // to "Yes", and select two frames later confirms it.
            if (i % 2 == 0) Canvas::GetInstance().KeyClick(IsOnNo() ? Canvas::KEY_LEFT : Canvas::KEY_SELECT);
            Frames();
        }
        EXPECT_FALSE(As<SubForm>(forms().GetTopForm())) << type.Value;
    }
    // Each line of the script is a frame number, the word "key" and a key name. The input of a
    // frame is fed before the game runs that frame, and all ten frames run even if the last key
    // comes at frame 6.
    void InTenFrames(const std::string& presses) {
        host::InputScript player(presses);
        for (int32_t frame = 0; frame < 10; frame++) {
            player.NextFrame();
            Frames();
        }
    }
    // The scripts are removed so that neither accepting nor completing the request starts a scene
    // that the test would have to play through.
    static QuestData& Found(QuestData& quest) {
        quest.state_ = QuestData::STATE_FINDED;
        quest.executeScript_ = quest.completeScript_ = nullptr;
        return quest;
    }
    // The fair is left out because it has windows and a test of its own. A positive cost of 3000
    // makes a second payment visible: 6000 would be missing instead of 3000.
    static QuestData& Found(QuestData::Types type) {
        QuestData& quest = Found(*QuestData::data().FirstWhere(
            [=](const QuestData& one) { return one.type_ == type && one.id_ != QuestData::ID_FAIR; }));
        quest.cost_ = 3000;
        quest.conditionValue_ = 9999;
        return quest;
    }
};

TEST_F(Haste, ARequestIsPaidForOnce) {
    for (const auto type : {QuestData::Types::Invest, QuestData::Types::Quality}) {
        QuestData& quest = Found(type);
        // Read anew in each round, since the first request has already been paid for when the
        // second one opens.
        const int64_t before = S::Money();
        Rush(SubForm::TYPE_QUEST, [&](SubForm& w) { w.quest_ = &quest; });
        EXPECT_EQ(S::Money(), before - quest.GetCost());
        EXPECT_EQ(quest.state_, QuestData::STATE_CHALLENGE);
    }
}

TEST_F(Haste, PrizesAndPresentsAreGivenOnce) {
    ItemData& medal = ItemData::Get(ItemData::ID_MEDAL);
    const int32_t medals = medal.GetStock();
    Rush(SubForm::TYPE_GIFT, [&](SubForm& w) { w.data_ = ui::DataPack::Make(medal, 3); });
    // The same baseline serves both windows: 3 medals from the present and 5 from the request make
    // 8. Either of them given twice would yield 11 or 13.
    EXPECT_EQ(medal.GetStock(), medals + 3);

    QuestData& quest = Found(QuestData::Types::Quality);
    Rush(SubForm::TYPE_QUEST_ACHIEVE, [&](SubForm& w) {
        w.quest_ = &quest;
        w.data_ = ui::DataPack::Make(medal, 5);
    });
    EXPECT_EQ(medal.GetStock(), medals + 8);
    EXPECT_EQ(quest.state_, QuestData::STATE_COMPLETED);
}

TEST_F(Haste, AFairIsPaidForAndConcludedOnce) {
    // This overload leaves the cost as the data has it, which is why a negative cost counts as 0
    // below.
    QuestData& request = Found(QuestData::Get(QuestData::ID_FAIR));
    FairData& fair = FairData::Get(0);
    const int64_t before = S::Money();
    Rush(SubForm::TYPE_FAIR_PLAN, [&](SubForm& w) {
        w.quest_ = &request;
        w.fair_ = &fair;
        // The list has three places for guests, and -1 leaves a place empty. One guest is enough
        // to hold the fair.
        w.list1_ = Array<int32_t>::Of({Character::customers_.at(0)->id_, -1, -1});
    });
    EXPECT_EQ(S::Money(), before - std::max(request.GetCost(), 0));
    // The result window needs a fair under way, so the test stops here if planning didn't start
    // one. Visitors and profit are filled in by hand instead of letting the fair run.
    ASSERT_TRUE(app().fair_);
    app().fair_->visitors_ = 30;
    app().fair_->profit_ = 9000;
    Rush(SubForm::TYPE_FAIR_RESULT);
    EXPECT_EQ(fair.count_, 1);
    EXPECT_FALSE(app().fair_);
}

TEST_F(Haste, OnePressTooManyForTheGuestsHoldsNoFair) {
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    Open(SubForm::TYPE_FAIR_CUSTOMER, [](SubForm& w) {
        w.quest_ = &Found(QuestData::Get(QuestData::ID_FAIR));
        w.fair_ = &FairData::Get(0);
    });
    // The first three presses choose a guest and move on; the fourth arrives before the next step
    // listens and has to be lost. The same key after ten more frames does start the fair.
    Press({"Return", "Right", "Return", "Return"});
    EXPECT_FALSE(app().fair_);
    Frames(10);
    Press({"Return"});
    EXPECT_TRUE(app().fair_);
}

TEST_F(Haste, OnePressTooManyForAFacilityUsesNoItem) {
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    // Adds up the whole category, so the test holds whichever item the window offers first.
    const auto items = [] {
        int32_t sum = 0;
        for (const ItemData* item : ItemData::InCategory(CategoryData::ID_ITEM))
            sum += item->GetStock();
        return sum;
    };
    const int32_t before = items();
    const auto cafe = FacilitiesOf(ChipModel::ID_CAFE).at(0);
    Open(SubForm::TYPE_BUILD_INFO,
         [&](SubForm& w) { w.mapchip_ = RefTo(airport().GetMapChipFromLocation(cafe->xi_, cafe->yi_)); });
    // Three presses within seven frames: the first leads on from the facility's window, and the
    // other two come too early to use up an item.
    InTenFrames("0 key Return\n3 key z\n6 key z");  // Z presses a second key along with select
    EXPECT_EQ(items(), before);
    Frames(10);
    Press({"Return"});
    EXPECT_EQ(items(), before - 1);
}

// Whoever knows the shop doesn't wait until he has seen it.
TEST_F(Haste, AQuickPlayerIsHeardWhereAPressTooManyIsNot) {
    using surface::GameView;
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    // Both ways aim at row 1. Two arrows are needed by keys because the first one lights row 0,
    // and two clicks by mouse because the first one only marks the row.
    for (const bool clicks : {false, true}) {
        const int64_t money = S::Money();
        Open(SubForm::TYPE_SHOP);
        if (clicks) {
            Click(GameView::ID_SLIST, GameView::VALUE_SELECT | 1);
            Click(GameView::ID_SLIST, GameView::VALUE_SELECT | 1);
        } else {
            Keys({"Down", "Down", "Return"});
        }
        Frames(5);
        EXPECT_LT(S::Money(), money) << (clicks ? "by mouse" : "by keys");
        // Closes the shop and whatever it has opened, so that the second way starts from a fresh
        // window.
        forms().RemoveAllDialogs();
        Frames(5);
    }
}

TEST_F(Haste, AClickBesideAButtonCostsNothing) {
    const int64_t money = S::Money();
    // The taps below are screen positions that belong to this size and to the present layout. If
    // either changes, they have to be measured again, or they no longer test the places named
    // beside them.
    Play("size 1366 768");
    Open(SubForm::TYPE_SHOP);
    // Twice, because a row is bought by the second tap on it; a single one would cost nothing even
    // on a row.
    for (int32_t clicks = 0; clicks < 2; clicks++)
        Play("tap 200 330");  // the floor beside a line
    Open(SubForm::TYPE_FAIR_PLAN, [](SubForm& w) {
        w.quest_ = &Found(QuestData::Get(QuestData::ID_FAIR));
        w.fair_ = &FairData::Get(0);
        w.list1_ = Array<int32_t>::Of({-1, -1, -1});
    });
    Play("tap 860 622");  // an empty card
    EXPECT_FALSE(app().fair_);
    EXPECT_EQ(S::Money(), money);
}

TEST_F(Haste, ARankIsTakenOnce) {
    // The current rank is also the id of the next promotion. From rank 2, entry 2 is taken and
    // leads to rank 3; taken twice, it would be 4 or pay the prize again.
    RankupData& next = RankupData::Get(S::Rank());
    next.script_ = nullptr;
    next.ChangeState(RankupData::STATE_OK);
    const int64_t before = S::Money();
    Rush(SubForm::TYPE_RANKUP, [&](SubForm& w) { w.rankup_ = &next; });
    EXPECT_EQ(S::Rank(), next.id_ + 1);
    EXPECT_EQ(S::Money(), before + next.prizeMoney_);
}

TEST_F(Haste, ADayAndAnAwardEndOnce) {
    const size_t reports = app().dayReports_.size();
    Rush(SubForm::TYPE_REPORT);
    EXPECT_EQ(app().dayReports_.size(), reports + 1);
    const int32_t published = S::RankingPublishCount();
    Rush(SubForm::TYPE_RANKING, [](SubForm& w) { w.select_ = 1; });
    EXPECT_EQ(S::RankingPublishCount(), published + 1);
}

TEST_F(Haste, AContractIsPaidForOnce) {
    AirlineData& airline = *AirlineData::data().FirstWhere([](const AirlineData& one) {
        // The airline mustn't hold a landing slot yet, so that it can still be offered a contract.
        return one.IsCompany() && std::ranges::count(app().landingSlot_, one.id_) == 0;
    });
    const int64_t before = S::Money();
    Rush(SubForm::TYPE_AIRLINE_SELECT, [&](SubForm& w) { w.list1_ = Array<int32_t>::Of({airline.id_}); });
    EXPECT_EQ(S::Money(), before - airline.contractFee_);
}

TEST_F(Haste, SouvenirsComeHomeOnceAndAThiefIsCaughtOnce) {
    ItemData& medal = ItemData::Get(ItemData::ID_MEDAL);
    const int32_t medals = medal.GetStock();
    const Ref<game::Airplane> plane = app().airplanes_.at(0);
    // The result of the journey is put together by hand, so no flight has to take place first.
    plane->tourResult_ = New<game::TourismResult>();
    plane->tourResult_->city_ = CityData::ID_NEIGHBOUR;
    plane->tourResult_->pickItems_ = {ui::DataPack::Make(medal, 2)};
    Rush(SubForm::TYPE_TOURISM_RESULT, [&](SubForm& w) { w.airplane_ = plane; });
    EXPECT_EQ(medal.GetStock(), medals + 2);

    const auto thief = app().AppearGuest(Character::residents_.at(0));
    ASSERT_TRUE(thief);
    thief->thief_ = true;
    Rush(SubForm::TYPE_THIEF_INFO, [&](SubForm& w) { w.human_ = thief; });
    // Compared with 1 and not with a baseline, so this relies on a fresh game in which nobody has
    // been arrested.
    EXPECT_EQ(S::ThiefArrestCount(), 1);
}

TEST_F(Haste, ResearchIsPaidForAndRewardedOnce) {
    for (ItemData* subject : ItemData::researchItems_)
        subject->state_ = ItemData::STATE_UNFINDED;  // which frees the laboratory
    for (ItemData* item : ItemData::analyzeItems_)
        item->stock_ = 0;
    ItemData& ticket = *ItemData::analyzeItems_.at(0);
    // Two tickets, so that a second analysis could be paid for and would show: 0 would be left
    // instead of 1.
    ticket.stock_ = 2;
    const int32_t jobs = app().GetResearchNum();
    Rush(SubForm::TYPE_ANALYZE_SELECT);
    EXPECT_EQ(ticket.stock_, 1);
    EXPECT_EQ(app().GetResearchNum(), jobs + 1);

    int64_t points = S::Point();
    Rush(SubForm::TYPE_ANALYZE_FINISH, [&](SubForm& w) { w.item_ = &ticket; });
    // The addition inside the check also moves the baseline on, and the improvement below counts
    // from the new value.
    EXPECT_EQ(S::Point(), points += ticket.analyzePoint_);

    // Ends the analysis begun above, which would otherwise still occupy the laboratory.
    app().analyzeItems_.clear();
    AirplaneData& model =
        *AirplaneData::data().FirstWhere([](auto& one) { return one.GetImproveCapacityCost() > 0; });
    model.acquire_ = true;
    const int32_t cost = model.GetImproveCapacityCost();
    // Enough for two improvements, so a lack of points can't hide a second payment. With a cost of
    // 40, 80 are added and 40 have to remain.
    AppData::AddPoint(2 * cost);
    Rush(SubForm::TYPE_PLANE_IMPROVE, [&](SubForm& w) { w.planeData_ = &model; });
    EXPECT_EQ(S::Point(), points + cost);
}

TEST_F(Haste, AnAircraftIsSoldAndAnotherBoughtOnce) {
    const Ref<game::Airplane> old = app().airplanes_.at(0);
    // The price is asked before the sale, while the aircraft still belongs to the airport.
    int64_t money = S::Money() + old->GetPurchasePrice();
    Rush(SubForm::TYPE_AIRPLANE_INFO, [&](SubForm& w) { w.airplane_ = old; });
    EXPECT_EQ(S::Money(), money);

    // The shop is left at its first row, so the first model on sale is the one expected to be paid
    // for.
    money -= AirplaneData::data().FirstWhere([](const auto& one) { return one.sale_; })->GetPrice();
    Rush(SubForm::TYPE_PLANE_SHOP);
    EXPECT_EQ(S::Money(), money);
}

TEST_F(Haste, AQuestionThatThePlayerHasCalledUpHearsHimAtOnce) {
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    const Ref<game::Airplane> old = app().airplanes_.at(0);
    Open(SubForm::TYPE_AIRPLANE_INFO, [&](SubForm& w) { w.airplane_ = old; });
    // The question opens on "No", so Left has to be heard at frame 3 for the Return at frame 6 to
    // mean "Yes". Unlike a notice nobody asked for, it may not swallow these early keys.
    InTenFrames("0 key Return\n3 key Left\n6 key Return");
    EXPECT_TRUE(old->sold_);
}

TEST_F(Haste, NobodyPartsWithSomethingDearByPressingOneKey) {
    const auto fleet = app().GetAirplanes();
    // A copy, because the slots themselves may change while the windows are open.
    const std::vector<int32_t> contracts(app().landingSlot_.begin(), app().landingSlot_.end());
    QuestData& project = Found(QuestData::Types::Invest);
    const int64_t money = S::Money();
    const std::pair<SubForm::Id, std::function<void(SubForm&)>> windows[] = {
        {SubForm::TYPE_AIRPLANE_INFO, [&](SubForm& w) { w.airplane_ = fleet[0]; }},
        {SubForm::TYPE_SLOT, nullptr},
        {SubForm::TYPE_QUEST, [&](SubForm& w) { w.quest_ = &project; }},
    };
    for (const auto& [type, tell] : windows) {
        Open(type, tell);
        bool isAsked = false;
        for (int32_t presses = 0; presses < 20; presses++) {
            Press({"Return"});
            // Remembers whether the question came up at all. Without this, a window that ignores
            // the key altogether would pass just as well.
            isAsked |= IsOnNo();
        }
        EXPECT_TRUE(isAsked) << type.Value;
    }
    // Twenty presses reach the question and answer it with the "No" it starts on, so money, fleet,
    // contracts and request all have to be as before.
    EXPECT_EQ(S::Money(), money);
    EXPECT_EQ(app().GetAirplanes(), fleet);
    EXPECT_TRUE(std::ranges::equal(app().landingSlot_, contracts));
    EXPECT_EQ(project.state_, QuestData::STATE_FINDED);
}

}  // namespace
}  // namespace tarnwick
