// Parts of the story that hardly any game comes to: refusals, mishaps, and prizes for a hundred visits.
#include <gtest/gtest.h>

#include "framework/component/WorldComponent.h"
#include "game/component/MenuComponent.h"
#include "game/data/Rules.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/GameForm.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Human.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/DataPack.h"
#include "game/ui/appdata/Flights.h"
#include "tests/game/form/windows/WindowFixture.h"

namespace tarnwick::data {
namespace {

// Runs story events in a live game and checks that they show a window, fall due at the right hour,
// or follow from what the player does. Two fixtures share the event table and its executed_ flags
// but use them in opposite ways. The first runs events by id, or clears flags and evaluates terms
// scripts. The second marks the whole table as executed, so that Expect can clear one flag and see
// whether play sets it again. Both start on the play screen with no window over it, and later
// steps count on being back there.
class SeldomEventsTest : public GameFixture {
protected:
    SeldomEventsTest() {
        forms().ChangeCurrentForm(app().frmGame_);
        ReadOn();
    }

    // Through all windows that come, back to the play screen.
    void ReadOn() {
        constexpr int32_t kMostPages = 60, kCalm = 10;
        // A window may follow the last one a few frames later, so ten calm frames in a row must
        // pass, and a window in between sets calm back to 0. The limit of 60 rounds keeps a story
        // without an end from hanging the test.
        for (int32_t page = 0, calm = 0; page < kMostPages && calm < kCalm; page++) {
            const bool isPlaying = forms().GetTopForm().Get() == app().frmGame_.Get();
            calm = isPlaying ? calm + 1 : 0;
            isPlaying ? Frames(1) : Keys({"Return"});
        }
        EXPECT_EQ(forms().GetTopForm().Get(), app().frmGame_.Get());
    }
};

TEST_F(SeldomEventsTest, AreToldToTheirEnd) {
    using E = EventData;
    constexpr int32_t kRemindHangar = 3, kRemindPlan = 4, kRemindFleet = 5;  // of our own story
    for (const int32_t id : {kRemindHangar,
                             kRemindPlan,
                             kRemindFleet,
                             E::ID_PLANTER_WARNING,
                             E::ID_SATISFACTION_DOREVEVA,
                             E::ID_LANDING_NG,
                             E::ID_QUEST_START,
                             E::ID_QUEST_CANCEL,
                             E::ID_PUMPKIN_ABSENCE,
                             E::ID_GETSTART5_GIFT,
                             E::ID_WANTS_CHECKIN_COUNTER,
                             E::ID_QUALITY_CAMPAIGN_START,
                             E::ID_RANKUPHINT_AIRPLANE,
                             E::ID_ZENTRIK_LANDING_NG,
                             E::ID_SLOT_EXPLAIN_EMPTY,
                             E::ID_BUILD_OPERATION_EXPL_NT,
                             E::ID_BUILDFLOOR_EXPLAIN_NT,
                             E::ID_UNLINK,
                             E::ID_GORREL_LANDING_NG,
                             E::ID_AIRSHIP_LANDING_NG,
                             E::ID_SATISFACTION_VELTOKEN,
                             E::ID_SATISFACTION_POMMOKUN,
                             E::ID_SATISFACTION_QUILLO,
                             E::ID_GET_TAKEITEM_ITEM,
                             E::ID_INVITE_FAILED_HINT1,
                             E::ID_INVITE_FAILED_HINT2,
                             E::ID_INVITE_FAILED_HINT4,
                             E::ID_PASSENGER_ZERO_SECURITY,
                             E::ID_RESEARCH_PLANE_FIN}) {
        ui::AppData::ExecEvent(id, u"A\tB", Array<int32_t>::Of({1, 1}));
        Frames(2);
        EXPECT_FALSE(forms().GetTopForm().Get() == app().frmGame_.Get()) << "event " << id << " is silent";
        // Must come before the next id: a window left open would make the check above pass for an
        // event that shows nothing.
        ReadOn();
    }
    EXPECT_EQ(ItemData::Get(ItemData::ID_MEDAL).GetStock(), 5);
    // This id is not in the list above, so the loop doesn't ask for it itself; it is expected to
    // come along with one that is.
    EXPECT_TRUE(ui::AppData::CheckAlreadyEvent(E::ID_GET_TAKEITEM_PLANE));
}

// ---- What leads to them

TEST_F(SeldomEventsTest, APlayerWhoNeglectsTheAirportIsReminded) {
    using E = EventData;
    constexpr int32_t kStand = 1, kBasics = 2, kHangar = 3, kPlan = 4, kFleet = 5, kOwnAirline = 106;
    app().RegistAirplane(AirplaneData::Get(0), AirlineData::My());
    // Each row says that its event falls due at the given hour once the event in after has been
    // told. The first row is tested at hour 12, where its terms must not hold yet, and at hour 13,
    // where they must.
    const struct {
        int32_t event, after, year, month, hour;
    } reminders[] = {
        {kStand, E::ID_NEWGAME, 1, 4, 13},
        {kBasics, E::ID_FIRST_RESIDENT, 1, 6, 15},
        {kHangar, kOwnAirline, 1, 8, 9},
        {kPlan, E::ID_FIRST_PLANE, 1, 10, 9},
        {kFleet, E::ID_FIRST_TAKEOFF, 1, 7, 15},
        {E::ID_PLANTER_WARNING, E::ID_NEWGAME, 2, 2, 11},
        {E::ID_RANKINGEND_HIGH, E::ID_GETSTART5_GIFT, 9, 1, 10},
    };
    for (const auto& reminder : reminders) {
        // Leaves the event in after as the one told and clears the rest, so that flags from the
        // row before can't sway the terms.
        for (E& event : E::data())
            event.executed_ = event.id_ == reminder.after;
        const auto holds = [&] { return TermsHold(E::Get(reminder.event).termsScript_); };
        SetTime(reminder.year, reminder.month, reminder.hour - 1);
        EXPECT_FALSE(holds()) << "event " << reminder.event;
        SetTime(reminder.year, reminder.month, reminder.hour);
        EXPECT_TRUE(holds()) << "event " << reminder.event;
    }
}

// Fixture for events that must come out of play. The tests above run an event or ask its terms;
// these act as the player or a script would and then look at executed_.
class SeldomOccasionsTest : public WindowFixture {
protected:
    using E = EventData;
    using SubForm = form::SubForm;
    using Menu = component::MenuComponent;
    using CustomFormula = formula::CustomFormula;

    SeldomOccasionsTest() {
        forms().ChangeCurrentForm(app().frmGame_);
        for (E& event : E::data())
            event.executed_ = true;  // or those with terms of their own would come by themselves
        Frames(20);
        CloseAll("Return");
    }

    void Call(int32_t property, std::initializer_list<int32_t> numbers) {
        const std::vector<velto::framework::formula::FormulaValue> values(numbers.begin(), numbers.end());
        CustomFormula::instance().InvokeCallProperty(
            property, velto::framework::formula::FormulaValues(values), nullptr);
        Frames(12);
    }
    // The key decides how questions on the way are answered, so callers choose between Return and
    // Escape. After 40 presses it gives up, and the check names the window that is left.
    void CloseAll(const char* key) {
        for (int32_t presses = 0; presses < 40 && !IsOnTop<form::GameForm>(); presses++)
            Press({key});
        EXPECT_TRUE(IsOnTop<form::GameForm>()) << As<SubForm>(forms().GetTopForm())->type_.Name().ToUtf8();
    }
    void ChooseInMenu(const SubForm::Id& entry) {
        const auto menu = Open(SubForm::TYPE_MAIN_MENU)->GetComponent<Menu>();
        menu->DecideMenu(menu->GetMenuItem(entry));
        Frames(5);
    }
    // The event must come from what `happens`, and only from that.
    void Expect(int32_t event, const std::function<void()>& happens) {
        E::Get(event).executed_ = false;
        happens();
        CloseAll("Escape");
        // Reads the flag and sets it again in one step, so an event that failed to come can't turn
        // up in a later Expect. The windows are closed first, as an event may have to wait until
        // another window has gone.
        EXPECT_TRUE(std::exchange(E::Get(event).executed_, true)) << "event " << event;
    }
};

TEST_F(SeldomOccasionsTest, APilotIsTurnedAway) {
    constexpr int32_t kFirstLanding = 0, kGuestLanding = 31;
    const auto approach = [](AirlineData* airline) {
        return app().AppearPlane(app().AddFlightPlan(airline), *airport().runways_.at(0));
    };
    const auto refuse = [this](int32_t question) {
        Call(CustomFormula::SPECIAL, {question});
        Press({"Escape", "Left", "Return"});  // from the no that stands there
    };
    const Ref<game::Human> first = approach(nullptr);
    Expect(E::ID_LANDING_NG, [&] { refuse(kFirstLanding); });
    first->Dispose();
    for (AirlineData* airline : AirlineData::data().With(AirlineData::FLAG_RANDOM)) {
        const Ref<game::Human> guest = approach(airline);
        Expect(airline->GetLandingNGEvent(), [&] { refuse(kGuestLanding); });
        EXPECT_TRUE(ui::flights::IsCanceled(*guest->plan_)) << "or the board would expect it";
        guest->Dispose();
    }
}

TEST_F(SeldomOccasionsTest, OthersHaveTheirsToo) {
    constexpr int32_t kAskForReview = 38;
    QuestData& campaign = QuestData::Get(QuestData::ID_QUALITY_CAMPAIGN);
    campaign.ChangeState(QuestData::STATE_FINDED);
    campaign.conditionValue_ = 9999;
    // The order matters, because one quest serves all three: it is started, called off while it
    // runs, and started again. Each round clears a different flag, so the first start is tested
    // for the campaign's own event and the last for the general one.
    for (const int32_t event : {E::ID_QUALITY_CAMPAIGN_START, E::ID_QUEST_CANCEL, E::ID_QUEST_START})
        Expect(event, [&] {
            Open(SubForm::TYPE_QUEST, [&](SubForm& w) { w.quest_ = &campaign; });
            if (event == E::ID_QUEST_CANCEL) Press({"Return", "Left"});  // from the no that stands there
            CloseAll("Return");
        });

    ui::AppData::On(savedata::SaveData::FLAG_SHOP | savedata::SaveData::FLAG_FLIGHT_PLAN);
    S::SetBuyPlaneLock(1);
    Expect(E::ID_PUMPKIN_ABSENCE, [&] { ChooseInMenu(Menu::ID_SHOP); });
    for (const auto& counter : FacilitiesOf(ChipModel::ID_CHECKIN_COUNTER))
        airport().Destruct(counter->Mapchip(), false);
    Expect(E::ID_WANTS_CHECKIN_COUNTER, [&] { ChooseInMenu(Menu::ID_FLIGHT_PLAN); });

    // The model needs room for more capacity: with a maximum of 0, raising the improvement to its
    // maximum further down would change nothing. The result is dereferenced at once, so the table
    // must hold such a model.
    AirplaneData& model = *AirplaneData::data().FirstWhere([](const AirplaneData& one) {
        return !one.Check(AirplaneData::FLAG_COLOR) && one.capacityImproveMax_ > 0;
    });
    Expect(E::ID_RESEARCH_PLANE_FIN, [&] { Call(CustomFormula::AIRPLANE, {model.id_}); });
    model.improveCapacity_ = model.capacityImproveMax_;
    model.improveQuality_ = model.qualityImproveMax_;
    Expect(E::ID_IMPROVE_BONUS, [&] {
        Open(SubForm::TYPE_PLANE_IMPROVE_FINISH, [&](SubForm& w) { w.planeData_ = &model; });
        CloseAll("Return");
    });

    const Ref<map::Building> cafe = Place(ChipModel::ID_CAFE, 1, 1);
    Expect(E::ID_UNLINK, [&] {
        Open(SubForm::TYPE_BUILD_INFO,
             [&](SubForm& w) { w.mapchip_ = RefTo(&airport().GetMapchip(cafe->xi_, cafe->yi_)); });
    });
    for (const auto& [mascot, event] :
         {std::pair{Character::ID_CUSTOMER_DOREVEVA, E::ID_SATISFACTION_DOREVEVA},
          {Character::ID_CUSTOMER_QUILLO, E::ID_SATISFACTION_QUILLO},
          {Character::ID_CUSTOMER_POMMOKUN, E::ID_SATISFACTION_POMMOKUN},
          {Character::ID_CUSTOMER_VELTOKEN, E::ID_SATISFACTION_VELTOKEN}})
        Expect(event, [&] { Character::Get(mascot).DoClearPrizeEvent(false); });

    ItemData& keepsake = ItemData::Get(ItemData::ID_FAN_UP);
    // Copies the flags before the next line changes them and puts them back when the test is left,
    // so these two lines can't be swapped.
    const Finally restore([&, before = keepsake.flag_] { keepsake.flag_ = before; });
    keepsake.flag_ |= ItemData::FLAG_TAKE;
    Expect(E::ID_GET_TAKEITEM_ITEM, [&] {
        Open(SubForm::TYPE_GIFT, [&](SubForm& w) {
            w.data_ = ui::DataPack::Make(keepsake);
            w.chara_ = &Character::Get(Character::ID_TAVISA);
        });
        CloseAll("Return");
    });

    S::System::SetReviewState(0);
    // The three review events differ in what brings them: the request has a property of its own,
    // the refusal comes when Expect's closing Escape answers the question, and the consent when
    // Return answers it first.
    Expect(E::ID_REVIEW_REQUEST, [&] { Call(CustomFormula::REVIEW, {}); });
    Expect(E::ID_REVIEW_NG, [&] { Call(CustomFormula::SPECIAL, {kAskForReview}); });
    Expect(E::ID_REVIEW_OK, [&] {
        Call(CustomFormula::SPECIAL, {kAskForReview});
        CloseAll("Return");
    });

    // The empty slot needs a table without a single airline found. Expect clears just the flag it
    // awaits, so that of the ordinary explanation is cleared by hand.
    for (AirlineData& airline : AirlineData::data())
        airline.state_ = AirlineData::STATE_UNFINDED;
    E::Get(E::ID_SLOT_EXPLAIN).executed_ = false;
    Expect(E::ID_SLOT_EXPLAIN_EMPTY, [&] { Open(SubForm::TYPE_SLOT); });
}

}  // namespace
}  // namespace tarnwick::data
