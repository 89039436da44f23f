// Scripts on a running game.
#include "framework/script/ScriptEngine.h"
#include "game/chart/ChartMap.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Human.h"
#include "game/ui/DataPack.h"
#include "game/ui/TouchGuide.h"
#include "tests/game/GameFixture.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::formula {
namespace {

using namespace data;
using ui::AppData;
using velto::framework::formula::FormulaValue;

// Calls script properties by id and value and then looks for the effect in the saved state, in the
// app's records or in what a listener was told. The tests on RulesFixture listen through told_,
// while those on GameFixture let windows open and drive them with Keys and Frames. Properties that
// belong to one run of a script have to get the same CustomArgs.
void Call(int32_t id, const std::vector<FormulaValue>& values, const Ref<CustomArgs>& args = nullptr) {
    CustomFormula::instance().InvokeCallProperty(id, velto::framework::formula::FormulaValues(values), args);
}

class PropertiesTest : public RulesFixture {
protected:
    // deliveries and facilities add up over a test, whereas talkMode and giver hold just the
    // latest call.
    struct : Listener {
        void TellNewFacility(ChipModel& model, int32_t) override { facilities.push_back(&model); }
        void TellDelivery(const Ref<game::Airplane>&) override { deliveries++; }
        void Talk(const TalkData&, const String&, const Array<int32_t>& mode) override { talkMode = mode; }
        void TellGift(const Ref<ui::DataPack>&, Character* giver, TourData*) override { this->giver = giver; }

        std::vector<const ChipModel*> facilities;
        int32_t deliveries = 0;
        Array<int32_t> talkMode;
        const Character* giver = nullptr;
    } told_;
};

TEST_F(PropertiesTest, MoneyGoesIntoItsLineOfTheReport) {
    const int64_t before = CustomFormula::Calculate(u"お金").ToLong();
    // Without a second value the sum lands in REPORT_ETC. Its sign picks the side: -500 is entered
    // as a positive 500 under REPORTTYPE_OUT.
    Call(CustomFormula::MONEY, {-500});
    Call(CustomFormula::MONEY, {1000, AppData::REPORT_QUEST});
    EXPECT_EQ(S::Money(), before + 500);
    EXPECT_EQ(app().recordReports_[0][AppData::REPORTTYPE_OUT][AppData::REPORT_ETC], 500);
    EXPECT_EQ(app().recordReports_[0][AppData::REPORTTYPE_IN][AppData::REPORT_QUEST], 1000);

    SetTime(1, 1, 7, 30);
    // In seconds: 7 hours are 25,200 and 30 minutes 1,800. The second argument of SetTime is worth
    // a day of 86,400, the first twelve of those.
    EXPECT_EQ(CustomFormula::Calculate(u"時刻").ToInt(), 1'036'800 + 86'400 + 25'200 + 1'800);
    EXPECT_THROW(Call(CustomFormula::DATE, {}), Exception);
}

TEST_F(PropertiesTest, AFacilityIsPresentedOnlyTheFirstTime) {
    ChipModel& model = ChipModel::Get(ChipModel::ID_VELTO_BOSATSU);
    ASSERT_EQ(model.state_, ChipModel::STATE_UNFINDED);
    // A facility goes through ITEM as 1000 plus its model id.
    Call(CustomFormula::ITEM, {1000 + model.id_, 5});
    EXPECT_THAT(told_.facilities, testing::ElementsAre(&model));
    // Counted after the first call, so that the difference belongs to the second alone: one more
    // in stock, though the value is 5.
    const size_t stock = model.Stocks().size();
    Call(CustomFormula::ITEM, {1000 + model.id_, 5});
    EXPECT_EQ(model.Stocks().size(), stock + 1);
    EXPECT_EQ(told_.facilities.size(), 1u);
}

TEST_F(PropertiesTest, ATalkModeHoldsForOneTalkAndItsSpeakerGivesTheGift) {
    const auto run = New<CustomArgs>(u"", 3);
    Call(CustomFormula::TALK_MODE, {2, 7});
    Call(CustomFormula::TALK, {0}, run);
    ASSERT_EQ(told_.talkMode.Length(), 2);
    EXPECT_EQ(told_.talkMode[0], 2);
    EXPECT_EQ(told_.talkMode[1], 7);
    EXPECT_EQ(S::strTalkMode(), u"");
    EXPECT_EQ(S::TalkChara(), 3);

    // GIFT needs the run that the talk had, for the giver is looked up by its LastCharacter.
    Call(CustomFormula::GIFT, {ItemData::ID_MEDAL, 2}, run);
    ASSERT_TRUE(told_.giver);
    EXPECT_EQ(told_.giver->id_, run->LastCharacter);
}

TEST_F(PropertiesTest, TheFirstSpecialSaleIsScheduledAndLaterOnesSendAFlyer) {
    SetTime(1, 10, 9);
    Call(CustomFormula::SPECIAL, {18});
    // The date carries over: from (1, 10, 9) the sale is set for (2, 3, 0).
    EXPECT_EQ(S::SpecialsaleTime(), AppData::GetGameTime(2, 3, 0));
    EXPECT_TRUE(app().touchGuide_()->IsExist(ui::TouchGuide::ID_FLYER));
    const int32_t flyers = ItemData::Get(ItemData::ID_FLYER).GetStock();
    Call(CustomFormula::SPECIAL, {18});
    EXPECT_EQ(ItemData::Get(ItemData::ID_FLYER).GetStock(), flyers + 1);
}

TEST_F(PropertiesTest, ADeliveredAircraftThatIsGoneIsNotPresented) {
    const Ref<game::Human> delivered = app().BuyAirplane(0);
    // No aircraft has this id, so the delivery leads nowhere.
    delivered->planeId_ = 99;
    Call(CustomFormula::SPECIAL, {7});
    // Both must hold: the listener hears of no delivery, and isDelivery_ is not left set.
    EXPECT_FALSE(told_.deliveries > 0 || delivered->isDelivery_);
}

// Calls that open windows, which must cope with whatever they are given.
class PropertiesOnScreen : public GameFixture {};

TEST_F(PropertiesOnScreen, ARequestWithoutAClientGetsItsRewardToo) {
    QuestData& quest = QuestData::Get(QuestData::ID_QUALITY_CAMPAIGN);
    quest.client_ = -1;
    quest.SetRewardItem(*ui::DataPack::Make(ItemData::Get(ItemData::ID_MONEY), 700));
    const int64_t money = S::Money();
    Call(CustomFormula::SPECIAL, {5, quest.id_});
    // One form left means that the windows are closed. The limit of 20 turns a window that won't
    // close into a failed expectation instead of an endless loop.
    for (int32_t presses = 0; presses < 20 && forms().GetFormsNum() > 1; presses++)
        Keys({"Return"});
    EXPECT_EQ(S::Money(), money + 700);
    EXPECT_EQ(quest.state_, QuestData::STATE_COMPLETED);
}

TEST_F(PropertiesOnScreen, SpecialsThatFindNobodyDoNoHarm) {
    for (const int32_t special : {0, 3, 7, 19, 21, 22, 31, 99}) {
        Call(CustomFormula::SPECIAL, {special});
        Frames(4);
    }
    const chart::ChartMap* home = &app().chart_();
    // Keeps the old map alive. If it were freed, the new one could be given the same address and
    // the comparison with home would fail by chance.
    const auto keep = RefTo(&app().chart_());
    Call(CustomFormula::SPECIAL, {17});
    EXPECT_NE(&app().chart_(), home);
    SaveAndLoad();
}

}  // namespace
}  // namespace tarnwick::formula
