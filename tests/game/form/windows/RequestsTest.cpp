// The windows of requests, customers, fairs and results, played by keys and touches over the play screen.
#include "base/Finally.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/FairData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/form/windows/customers/Roster.h"
#include "game/game/Human.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/game/events/Fair.h"
#include "game/game/reports/Clearpoint.h"
#include "game/game/reports/DayReport.h"
#include "game/game/tours/TourismResult.h"
#include "game/savedata/TakeData.h"
#include "game/trial/ModelAirport.h"
#include "game/ui/DataPack.h"
#include "tests/game/PlayFixture.h"

namespace tarnwick::form {
namespace {

using namespace data;
using game::Human;
using testing::ElementsAre;
using ui::DataPack;
using Types = QuestData::Types;

// The fixture lets a test open one window at a time over the play screen, drive it by keys and
// taps, and then read the saved values in S, the data tables and the forms. Its helpers leave the
// next window on show, so a test usually goes from Open or Decide through Confirm to
// PressUntilGone.
class RequestWindowsTest : public PlayFixture {
protected:
    // With every request set to unfound, the board holds just those a test finds itself, and
    // amounts can be checked against kMoney.
    RequestWindowsTest() {
        S::SetMoney(kMoney);
        for (QuestData& quest : QuestData::data())
            quest.state_ = QuestData::STATE_UNFINDED;
    }

    static constexpr int64_t kMoney = 100'000;

    // Call this only while a SubForm is on top, as after a Shows check, because the cast is
    // dereferenced at once.
    static SubForm& Top() { return *Cast<SubForm>(forms().GetTopForm()); }
    static bool HasRun(int32_t event) { return AppData::CheckAlreadyEvent(event); }

    // The fill function runs before the push, so the window has its request, person or gift by the
    // time it is on the stack. The returned reference lets a test read fields such as result_
    // after the window has closed.
    Ref<SubForm> Open(const SubForm::Id& type, const std::function<void(SubForm&)>& fill = {}) {
        const auto window = New<SubForm>(type);
        if (fill) fill(*window);
        AppData::Push(window);
        Frames(12);
        return window;
    }
    void Command(int32_t value = 0) { Tap(GameView::ID_DLGCMD, value); }
    // How many presses it took.
    int32_t PressUntilGone(const SubForm::Id& type) {
        // Shows is asked before each press, so a window already gone costs none and gives 0. The
        // limit of 50 turns a window that won't close into a failed expectation instead of an
        // endless loop.
        int32_t presses = 0;
        for (; Shows(type) && presses < 50; presses++)
            Keys({"Return"});
        EXPECT_FALSE(Shows(type));
        return presses;
    }
    void Confirm() {
        ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG));
        // The cursor may start on No, where Return would decline, so it is moved off first.
        if (Top().select_ == SubForm::kNo) Keys({"Left"});
        PressUntilGone(SubForm::TYPE_DIALOG);
    }

    // A request of the test's own, so that the tables don't matter.
    static QuestData& Request(Types type, int32_t cost) {
        // The condition value of 9999 keeps the goal out of reach until a test sets it to 0. A
        // cost of -1 makes a request free: taking one leaves the money as it was.
        QuestData& quest = QuestData::AddRandomQuest();
        quest.name_ = quest.explain_ = quest.conditionText_ = quest.rewardText_ = u"";
        quest.type_ = type;
        quest.cost_ = cost;
        quest.postPeriod_ = main::GameCalender::TIME_MONTH;
        quest.investHours_ = 5;
        quest.investFinishDate_ = quest.rewardItem_ = -1;
        quest.conditionValue_ = 9999;
        quest.SetConditionTarget(&ChipModel::Get(ChipModel::ID_CAFE));
        quest.ChangeState(QuestData::STATE_FINDED);
        return quest;
    }
    // Return is pressed just once, so the caller sees what follows: a dialog to confirm, the
    // achievement window if the goal is already met, or the request window still there after a
    // refusal.
    void Decide(QuestData& quest) {
        Open(SubForm::TYPE_QUEST, [&](SubForm& w) { w.quest_ = &quest; });
        Keys({"Return"});
    }
    void Back() { Keys({"Backspace"}); }

    static void FindAllCustomers() {
        for (Character* customer : Character::customers_) {
            customer->ChangeState(Character::STATE_FINDED);
            // The remainder gives many customers equal values, for example 2 for both id 9 and id
            // 16, so sorting by it has to cope with ties.
            customer->repeater_ = customer->id_ % 7;
        }
    }
};

TEST_F(RequestWindowsTest, TheBoardListsRunningThenNewestAndFollowsThePages) {
    QuestData &old = Request(Types::Build, -1), &running = Request(Types::Quality, -1);
    QuestData &recent = Request(Types::Build, -1), &sameSecond = Request(Types::Build, -1);
    // A completed request must not appear among the rows expected below.
    Request(Types::Build, -1).state_ = QuestData::STATE_COMPLETED;
    running.Start();
    // The running request is as old as the oldest one and still comes first, so its place is due
    // to its state and not to its time.
    old.findedTime_ = running.findedTime_ = 1000;
    recent.findedTime_ = 5100;
    // 5100 and 5900 both give 5 when divided by 1000, so these two count as equally new and keep
    // the order in which they were added.
    sameSecond.findedTime_ = 5900;
    const auto board = Open(SubForm::TYPE_QUEST_LIST);
    EXPECT_THAT(board->Rows(), ElementsAre(running.id_, recent.id_, sameSecond.id_, old.id_));
    Tap(GameView::ID_SLIST, GameView::VALUE_SELECT | 1);
    ASSERT_TRUE(Shows(SubForm::TYPE_QUEST));
    // Two steps of one row in a ring of four lead from row 1 to row 3. The board takes over that
    // row when the request closes, and the request there, the old one, has thereby been seen.
    Keys({"Left", "Left", "Backspace"});
    EXPECT_EQ(board->select_, 3);
    Back();
    EXPECT_FALSE(app().world_->Blur());
    EXPECT_FALSE(old.IsNew());
}

TEST_F(RequestWindowsTest, OneGoalIsPursuedAtATimeAndItsRewardIsGivenOnce) {
    QuestData &campaign = Request(Types::Quality, -1), &cafe = Request(Types::Build, 3000);
    QuestData& other = Request(Types::Build, -1);
    cafe.SetRewardItem(*DataPack::Make(ItemData::Get(ItemData::ID_MONEY), 700));
    Decide(campaign);
    Confirm();
    EXPECT_EQ(S::ChallengeQuest(), campaign.id_);

    Decide(cafe);
    Confirm();
    // Taking the second goal replaces the first, which goes back to found and can be chosen again.
    EXPECT_EQ(S::ChallengeQuest(), cafe.id_);
    EXPECT_EQ(campaign.state_, QuestData::STATE_FINDED);
    EXPECT_EQ(S::Money(), kMoney - 3000);

    // While the paid goal is running, Return on another request gets no further than its own
    // window.
    Decide(other);
    EXPECT_TRUE(Shows(SubForm::TYPE_QUEST));
    Back();

    Open(SubForm::TYPE_QUEST, [&](SubForm& w) { w.quest_ = &cafe; });
    // The goal is met only after the window has opened, so the command has to check the condition
    // anew.
    cafe.conditionValue_ = 0;
    Command();
    ASSERT_TRUE(Shows(SubForm::TYPE_QUEST_ACHIEVE));
    PressUntilGone(SubForm::TYPE_QUEST_ACHIEVE);
    // 100000 less the cost of 3000 plus the reward of 700 leaves 97700.
    EXPECT_EQ(S::Money(), kMoney - 3000 + 700);
    EXPECT_EQ(cafe.state_, QuestData::STATE_COMPLETED);
    EXPECT_EQ(S::ChallengeQuest(), -1);
}

TEST_F(RequestWindowsTest, APlayerWhoHasTheRewardAlreadyGetsItsPrice) {
    // The price has to be above zero, or the money paid in place of the model would not show in
    // the last check.
    ChipModel& model = *ChipModel::data().FirstWhere(
        [](auto& one) { return one.arrivalCategory_ != -1 && !one.IsStock() && one.BuildPrice() > 0; });
    QuestData& quest = Request(Types::Build, -1);
    quest.SetRewardItem(*DataPack::Make(model));
    quest.conditionValue_ = 0;
    model.state_ = ChipModel::STATE_UNFINDED;
    EXPECT_EQ(quest.GetRewardText(), model.name_);

    model.state_ = ChipModel::STATE_FINDED;
    EXPECT_NE(quest.GetRewardText(), model.name_) << "the request promises what it will give";
    // The condition value is already 0, so Return leads straight to the achievement window with no
    // dialog to confirm.
    Decide(quest);
    ASSERT_TRUE(Shows(SubForm::TYPE_QUEST_ACHIEVE));
    PressUntilGone(SubForm::TYPE_QUEST_ACHIEVE);
    EXPECT_EQ(S::Money(), kMoney + model.BuildPrice());
}

TEST_F(RequestWindowsTest, InvestmentsNeedMoneyAndRoom) {
    // One coin more than the player holds is enough for a refusal.
    Decide(Request(Types::Invest, kMoney + 1));
    EXPECT_TRUE(Shows(SubForm::TYPE_QUEST));
    Back();
    auto spare = QuestData::invests_.begin();
    // The loop runs once more than there are places. With a maximum of 2 it takes investments at 0
    // and 1 and is refused at 2, where the money would have sufficed.
    for (int32_t running = 0; running <= AppData::GetInvestMax(); running++, ++spare) {
        // The fair is left out because accepting it leads to the choice of customers instead of a
        // plain confirmation.
        if ((*spare)->id_ == QuestData::ID_FAIR) ++spare;
        (*spare)->ChangeState(QuestData::STATE_FINDED);
        (*spare)->executeScript_ = nullptr;
        // Exactly the cost is in hand, so a payment leaves 0 and a refusal leaves the whole sum.
        S::SetMoney((*spare)->GetCost());
        Decide(**spare);
        const bool hasRoom = running < AppData::GetInvestMax();
        if (hasRoom) Confirm();
        EXPECT_EQ(S::Money(), hasRoom ? 0 : (*spare)->GetCost());
        EXPECT_EQ((*spare)->state_ == QuestData::STATE_CHALLENGE, hasRoom);
        // Investments run beside the pursued goal and never take its place.
        EXPECT_EQ(S::ChallengeQuest(), -1);
    }
}

TEST_F(RequestWindowsTest, AnInvitationGoesOnToTheChoiceOfItsPlaceUnpaid) {
    QuestData& invitation = *QuestData::invites_.at(0);
    invitation.ChangeState(QuestData::STATE_FINDED);
    // The money just covers the cost, so a payment made too early would show.
    S::SetMoney(invitation.GetCost());
    Open(SubForm::TYPE_QUEST_LIST);
    // The first Return opens the invitation from the list and the second accepts it.
    Keys({"Return", "Return"});
    ASSERT_TRUE(IsOnTop<GameForm>());
    EXPECT_TRUE(screen().state_ == GameForm::STATE_GUIDE_SPOT);
    EXPECT_TRUE(HasRun(EventData::ID_INVITE_SPOT_SELECT));
    Keys({"Return"});
    EXPECT_EQ(S::Money(), invitation.GetCost()) << "a key too many for the talk";
}

TEST_F(RequestWindowsTest, TheFollowKeyFindsTheGuestWhileHeIsThere) {
    QuestData& invitation = *QuestData::invites_.at(0);
    invitation.state_ = QuestData::STATE_CHALLENGE;
    Open(SubForm::TYPE_QUEST_LIST);
    // No guest belongs to the invitation yet, so the follow key must leave the window open.
    Keys({"Return", "LeftShift"});
    ASSERT_TRUE(Shows(SubForm::TYPE_QUEST));

    invitation.human_ = app().AppearGuest(Character::residents_.at(0));
    Frames();
    Keys({"LeftShift"});
    Until(IsOnTop<GameForm>, 5);
    EXPECT_EQ(screen().catchHuman_, invitation.human_);
}

TEST_F(RequestWindowsTest, GiftsGoWhereTheyBelong) {
    const auto receive = [&](const Ref<DataPack>& gift) {
        Open(SubForm::TYPE_GIFT, [&](SubForm& w) { w.data_ = gift; });
        PressUntilGone(SubForm::TYPE_GIFT);
    };
    ItemData& seed = ItemData::Get(ItemData::ID_SEED_QUALITY);
    const int32_t seeds = seed.GetStock();
    receive(DataPack::Make(seed, 3));
    // A gift of zero pieces still opens and closes its window but adds nothing.
    receive(DataPack::Make(seed, 0));
    EXPECT_EQ(seed.GetStock(), seeds + 3);

    ChipModel& laboratory = ChipModel::Get(ChipModel::ID_LABO);
    const size_t stock = laboratory.Stocks().size();
    receive(DataPack::Make(laboratory, 2));
    EXPECT_EQ(laboratory.Stocks().size(), stock + 2);
    EXPECT_NE(laboratory.state_, ChipModel::STATE_UNFINDED);

    PartsData& design = PartsData::Get(PartsData::ID_CASHLESS);
    receive(DataPack::Make(design));
    // The same design comes once as table data and once as a finished part, then an empty gift
    // follows; one entry is owned in the end.
    receive(DataPack::Make(New<game::Parts>(design, 1)));
    receive(nullptr);
    EXPECT_EQ(app().GetOwnedParts(false).size(), 1u);
}

TEST_F(RequestWindowsTest, TheCursorOfTheCustomerListNeverRestsOnAHeading) {
    FindAllCustomers();
    const auto list = Open(SubForm::TYPE_CUSTOMER_LIST);
    // Up from the start wraps round to the last row. Down then wraps to row 1, since row 0 is a
    // heading, and the scroll stays at 0 so that this heading remains in view.
    Keys({"Up"});
    const std::vector<Value> rows = list->Rows();
    EXPECT_EQ(list->select_, std::ssize(rows) - 1);
    Keys({"Down"});
    EXPECT_EQ(list->select_, 1);
    EXPECT_EQ(list->scrollValue_, 0);
    // Each row is forced on the cursor in turn, as a drag might do, and the window must move it
    // off any heading by itself.
    for (int32_t dragged = 0; dragged < std::ssize(rows); dragged++) {
        list->select_ = dragged;
        Frames();
        ASSERT_FALSE(roster::IsHeading(rows.at(list->select_).As<int32_t>()));
    }
    Back();

    // With no customer found, the keys have no row to go to and must leave the window open.
    for (Character* customer : Character::customers_)
        customer->state_ = Character::STATE_UNFINDED;
    Open(SubForm::TYPE_CUSTOMER_LIST);
    Keys({"Down", "Right", "Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_CUSTOMER_LIST));
}

TEST_F(RequestWindowsTest, OnlyAThiefIsArrested) {
    // The innocent guest has to come first: the arrest count and the executed event persist, so
    // after the thief they could no longer be expected at 0 and false.
    for (const bool isThief : {false, true}) {
        const Ref<Human> suspect = app().AppearGuest(Character::residents_.at(0));
        ASSERT_TRUE(suspect);
        suspect->thief_ = isThief;
        Open(SubForm::TYPE_THIEF_INFO, [&](SubForm& w) { w.human_ = suspect; });
        Command(GameView::VALUE_SELECT | 0);
        // Once the suspect is chosen, Back no longer closes the window; it has to be pressed
        // through to its end.
        Back();
        ASSERT_TRUE(Shows(SubForm::TYPE_THIEF_INFO));
        PressUntilGone(SubForm::TYPE_THIEF_INFO);
        EXPECT_EQ(suspect->IsDisposed(), isThief);
        EXPECT_EQ(S::ThiefArrestCount(), isThief);
        EXPECT_EQ(HasRun(EventData::ID_ARREST), isThief);
        EXPECT_EQ(suspect->temper_ == Human::Temper::Bad, !isThief);
    }
}

TEST_F(RequestWindowsTest, AFairIsPlannedSortedPaidAndConcluded) {
    trial::ModelAirport::Found();
    SetTime(2, 12, 10);
    FindAllCustomers();
    QuestData& request = QuestData::Get(QuestData::ID_FAIR);
    request.ChangeState(QuestData::STATE_FINDED);
    // A cost below zero means free, so it is counted as 0.
    const int32_t cost = std::max(request.GetCost(), 0);
    Open(SubForm::TYPE_QUEST, [&](SubForm& w) { w.quest_ = &request; });
    // The fair is paid for even with an empty purse, which leaves the money at minus the cost.
    S::SetMoney(0);
    Keys({"Return", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_FAIR_CUSTOMER));
    SubForm& guests = Top();
    Command(GameView::VALUE_FOCUS | 1);
    Confirm();

    // Sorting changes the list of the window itself, so the order by city is copied first.
    const std::vector byCity(guests.list1_.begin(), guests.list1_.end());
    Keys({"LeftShift", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_SORT_MENU));
    // The base of a reverse iterator points one past its element, hence the minus one. With
    // headings at rows 0 and 4 the search stops at 4, base gives 5, and the result is 4 again.
    const auto lastCity = std::find_if(byCity.rbegin(), byCity.rend(), roster::IsHeading).base() - 1;
    EXPECT_TRUE(std::equal(lastCity, byCity.end(), guests.list1_.begin()));
    Keys({"Down", "Return"});
    EXPECT_TRUE(
        std::ranges::is_sorted(guests.list1_, {}, [](int32_t id) { return Character::Get(id).repeater_; }));
    Play("tap 440 60");
    ASSERT_TRUE(Shows(SubForm::TYPE_FAIR_CUSTOMER));

    // Row 0 is tapped twice and is out again. Row 2 is no longer chosen either once row 3 has been
    // tapped, which leaves rows 1 and 3.
    for (const int32_t row : {0, 1, 2, 3, 0})
        Tap(GameView::ID_SLIST, GameView::VALUE_SELECT | row);
    // The ids are copied while the customer window is still open, because guests refers to that
    // window and not to a copy.
    const int32_t second = guests.list1_[1], fourth = guests.list1_[3];
    Keys({"Right", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_FAIR_PLAN));
    Command();
    ASSERT_TRUE(app().fair_);
    EXPECT_THAT(app().fair_->customers_, ElementsAre(second, fourth));
    // Planned in month 12 of year 2, the fair begins in month 1 of year 3.
    EXPECT_EQ(app().fair_->beginTime_, AppData::GetGameTime(3, 1, 0));
    EXPECT_EQ(S::Money(), -cost);
    Until(IsOnTop<GameForm>, 5);

    // Closing the result clears the current fair, so this reference keeps it and each round puts
    // it back.
    const Ref fair = app().fair_;
    FairData& held = FairData::Get(fair->fairId_);
    fair->visitors_ = fair->profit_ = 5000;
    AppData::On(savedata::SaveData::FLAG_FAIR);
    // Visitors and profit stay the same, so the liking of one customer alone decides: below 0
    // fails, 0 and 2 are good, and 3 is great and the only one to raise the gauge.
    const struct {
        int32_t liking, event, gauge;
    } kResults[] = {
        {-1, EventData::ID_FAIR_RESULT_FAILED, 0},
        {0, EventData::ID_FAIR_RESULT_GOOD, 0},
        {2, EventData::ID_FAIR_RESULT_GOOD, 0},
        {3, EventData::ID_FAIR_RESULT_GREAT, 10},
    };
    for (const auto& [liking, event, gauge] : kResults) {
        SCOPED_TRACE(liking);
        app().fair_ = fair;
        held.charaAffinity_ = Ints2::Of({Ints::Of({second, liking})});
        const int32_t before = S::FairGauge();
        // The good result comes twice, so its mark is cleared before each round to prove that it
        // runs again.
        EventData::Get(event).executed_ = false;
        Open(SubForm::TYPE_FAIR_RESULT);
        EXPECT_EQ(PressUntilGone(SubForm::TYPE_FAIR_RESULT), 3);
        EXPECT_FALSE(app().fair_);
        EXPECT_TRUE(HasRun(event));
        EXPECT_EQ(S::FairGauge() - before, gauge);
    }
    EXPECT_EQ(held.count_, 4);
}

TEST_F(RequestWindowsTest, TheNewsTakesEffectAfterItsLastComment) {
    GameEventData& event = GameEventData::Get(GameEventData::ID_TRIP_BOOM);
    event.execsScript_ = nullptr;
    Open(SubForm::TYPE_TV_NEWS, [&](SubForm& w) { w.gameEvent_ = &event; });
    Frames(60);
    // One command does not finish the news, so the event must not have counted yet.
    Command();
    EXPECT_EQ(event.count_, 0);
    PressUntilGone(SubForm::TYPE_TV_NEWS);
    EXPECT_EQ(event.count_, 1);

    // The comments are copied here, before they are emptied, and put back when the test ends,
    // since the table outlives this window. News without comments must still close and take
    // effect.
    const Finally restore([&, comments = event.tvComment_] { event.tvComment_ = comments; });
    event.tvComment_ = Array<String>(0);
    Open(SubForm::TYPE_TV_NEWS, [&](SubForm& w) { w.gameEvent_ = &event; });
    PressUntilGone(SubForm::TYPE_TV_NEWS);
    EXPECT_EQ(event.count_, 2);
}

TEST_F(RequestWindowsTest, ALandingIsPermittedRefusedOrHasNoAircraft) {
    // With no aircraft the answer is 1, the same as a refusal; 0 means permission.
    EXPECT_EQ(Open(SubForm::TYPE_LANDING_DIALOG)->result_, 1);
    const Ref<Human> plane = app().AppearPlane(app().AddFlightPlan(nullptr), *airport().runways_.at(0));
    const auto ask = [&] {
        return Open(SubForm::TYPE_LANDING_DIALOG, [&](SubForm& w) { w.human_ = plane; });
    };
    const auto refused = ask();
    Back();
    EXPECT_EQ(refused->result_, 1);
    const auto permitted = ask();
    Command(GameView::VALUE_DUMMY);
    // The permission has been given already, so Back can't turn it into a refusal.
    Back();
    Frames(30);
    EXPECT_EQ(permitted->result_, 0);
    const auto landing = ask();
    Command(GameView::VALUE_DUMMY);
    // The window is removed before it has closed by itself, and the result must already be 0.
    forms().Pop(landing);
    Frames(5);
    EXPECT_EQ(landing->result_, 0) << "whoever ends the game now has permitted it";
}

TEST_F(RequestWindowsTest, ClosingTheDayReportOpensTheNextDaysBooks) {
    const auto first = app().dayReport_();
    first->guests_ = 40;
    first->ticketProfit_ = 900;
    CityData& city = CityData::Get(CityData::ID_NEIGHBOUR);
    // A tour result makes the first report longer: it takes 4 presses, while the empty days below
    // take 2.
    first->tourResultList_.emplace_back(New<game::TourismResult>())->city_ = city.id_;
    city.friendship_ += 80;
    Open(SubForm::TYPE_REPORT);
    EXPECT_EQ(PressUntilGone(SubForm::TYPE_REPORT), 4);
    EXPECT_NE(app().dayReport_(), first);
    EXPECT_EQ(city.friendshipBefore_, city.friendship_);

    // With the first one, 13 reports are closed but 12 are held afterwards. The best values of the
    // first day must outlast the empty ones.
    for (int32_t day = 0; day < 12; day++) {
        Open(SubForm::TYPE_REPORT);
        EXPECT_EQ(PressUntilGone(SubForm::TYPE_REPORT), 2);
    }
    EXPECT_EQ(app().dayReports_.size(), 12u);
    EXPECT_EQ(S::BestDayCustomer(), 40);
    EXPECT_EQ(S::BestDayProfit(), 900);
    EXPECT_EQ(S::DepatureCount(), 1);
}

TEST_F(RequestWindowsTest, TheAwardGivesTheRankOfItsTotalAndEachStarsGiftOnce) {
    // The totals rise from year to year because executed events stay marked, so each year's words
    // must be ones that no earlier year has used.
    const struct {
        int32_t total, rank, words;
    } kYears[] = {{99, 0, EventData::ID_RANKINGEND_NOSTAR},
                  {100, 1, EventData::ID_GETSTART1_TALK},
                  {300, 2, EventData::ID_RANKINGEND_NORMAL},
                  {2000, 9, EventData::ID_GETSTART5_TALK}};
    // One facility earns all points.
    for (ChipModel& model : ChipModel::data())
        model.examRatios_ = Ints(AppData::EXAM_NUM);
    const Ref<map::Building> cafe = Place(ChipModel::ID_CAFE, 30, 35);
    const int32_t quality = cafe->GetTotalQuality();
    // A quality of zero would divide by zero below. Above 100, one step of the ratio could jump
    // over a number of points.
    ASSERT_TRUE(quality > 0 && quality <= 100);
    // The ratio is rounded up so that the points, rounded down, come out exact. For 25 points at
    // quality 30 it is 2529 / 30 = 84, and 84 * 30 / 100 gives 25 again.
    const auto ratioFor = [&](int32_t points) { return (100 * points + quality - 1) / quality; };
    for (const auto& year : kYears) {
        // The first subject takes what the division leaves over: a total of 99 gives quarters of
        // 24, and 99 - 72 = 27 for the first.
        const int32_t quarter = year.total / 4;
        cafe->Model().examRatios_ = Ints::Of(
            {ratioFor(year.total - 3 * quarter), ratioFor(quarter), ratioFor(quarter), ratioFor(quarter)});
        ASSERT_EQ(app().GetExamPoints().total, year.total);
        Open(SubForm::TYPE_RANKING);
        Open(SubForm::TYPE_RANKING_SCORE);  // closing it must leave the award its pictures
        Back();
        Command();
        Frames(12);
        Command(GameView::VALUE_SELECT | 0);
        ASSERT_TRUE(Shows(SubForm::TYPE_RANKING_DETAIL));
        Back();
        Command(GameView::VALUE_SELECT | 1);
        EXPECT_FALSE(HasRun(year.words));
        EXPECT_EQ(PressUntilGone(SubForm::TYPE_RANKING), 2);
        EXPECT_EQ(S::LatestRank(), year.rank);
        EXPECT_TRUE(HasRun(year.words));
        // Only the last year gets as far as the second star, so its gift must not have run in any
        // year before.
        EXPECT_EQ(HasRun(EventData::ID_GETSTART2_GIFT), year.rank == 9);
    }
    EXPECT_EQ(S::RankingPublishCount(), 4);
    EXPECT_TRUE(HasRun(EventData::ID_GET_5STAR));
    EXPECT_FALSE(R::Ranking::Resource());
}

TEST_F(RequestWindowsTest, ARankIsOnlyTakenWhenItsTermsAreMet) {
    RankupData& next = RankupData::Get(S::Rank());
    next.script_ = nullptr;
    Open(SubForm::TYPE_RANKUP_INFO);
    // Choosing a term that is not met runs its hint and leaves the rank as it is.
    Keys({"Return", "Up", "Return"});
    EXPECT_TRUE(HasRun(RankupData::TERMHINT.at(next.terms_[0][0])));
    ASSERT_TRUE(Shows(SubForm::TYPE_RANKUP_INFO));

    next.ChangeState(RankupData::STATE_OK);
    // The terms fill the rows from 0, so their number is the row just after the last one, where
    // the rank is taken.
    Command(GameView::VALUE_SELECT | next.terms_.Length());
    EXPECT_EQ(PressUntilGone(SubForm::TYPE_RANKUP), 3);
    EXPECT_EQ(S::Rank(), next.id_ + 1);
    EXPECT_EQ(S::Money(), kMoney + next.prizeMoney_);
    EXPECT_TRUE(HasRun(EventData::ID_FIRST_RANKUP));
}

TEST_F(RequestWindowsTest, AFinishedGameIsCountedOnceAndAnEqualScoreIsNoRecord) {
    S::SetDataId(12);
    // The id 12 is also the beginning of 123, so it must be compared as a whole entry and not as a
    // piece of the text.
    S::System::SetStrClearIds(u"123");
    // Both rounds have the same score. The first sets the record and the second only equals it, so
    // it gets the words for a low score, and the id is not entered again.
    for (const int32_t words : {EventData::ID_ED_HIGHSCORE, EventData::ID_ED_LOWSCORE}) {
        game::Clearpoint sheet;
        sheet.Init();
        Open(SubForm::TYPE_CLEARPOINT);
        EXPECT_FALSE(HasRun(words));
        PressUntilGone(SubForm::TYPE_CLEARPOINT);
        EXPECT_TRUE(HasRun(words));
        EXPECT_EQ(AppData::GetHighScore(), sheet.edPoints_[game::Clearpoint::POINT_TOTAL2]);
        EXPECT_EQ(S::System::strClearIds(), String(u"123,12"));
    }
    // Neither the second ending nor a second save may count the finished game or add its hammer
    // again.
    AppData::SaveGame();
    AppData::SaveGame();
    EXPECT_EQ(S::System::ClearCount(), 1);
    EXPECT_EQ(app().take_->takeHammers_, 1);
    Open(SubForm::TYPE_ENDING);
    EXPECT_GT(PressUntilGone(SubForm::TYPE_ENDING), 4);
}

}  // namespace
}  // namespace tarnwick::form
