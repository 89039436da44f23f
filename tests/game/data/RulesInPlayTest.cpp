// The rules of the records that ask the airport or act on it, in a new game on the content that ships.
#include <set>

#include "framework/component/WorldComponent.h"
#include "framework/script/ScriptEngine.h"
#include "game/R.h"
#include "game/S.h"
#include "game/component/PopupMessage.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/flights/TourData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/people/CustomerZone.h"
#include "game/data/story/FairData.h"
#include "game/data/story/GameEventData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/data/story/TalkData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Human.h"
#include "game/game/events/Fair.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/DataPack.h"
#include "game/ui/TouchGuide.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::data {
namespace {

using savedata::SaveData;
using ui::AppData;
using velto::framework::script::ScriptEngine;

// Replaces the game's properties: it notes with what the last script was started.
class Note : public velto::framework::formula::FormulaBaseT<Note, formula::CustomArgs> {
public:
    // Property 0 is what the script "[note]" of Listen() calls; the name here and the one in that
    // script have to match.
    Note() { AddProperty(0, u"note", nullptr, nullptr); }

    String Text;
    // Read when the script runs, not when it is parsed, so it is the speaker the rule had chosen
    // by then. A later call overwrites both fields.
    int32_t Speaker = -1;

protected:
    void CallProperty(int32_t, velto::framework::formula::FormulaValues, formula::CustomArgs* args) override {
        Text = args->Replace;
        Speaker = S::TalkChara();
    }
};

// A rule is watched through the traces it leaves: the text and speaker a script was started with
// (Heard), the events that have run (HasRun) and the messages that popped up (Popups).
class RulesInPlayTest : public RulesFixture {
protected:
    // The story keeps quiet, so that only what a rule says itself is counted.
    RulesInPlayTest() {
        // Only the scripts go; events can still be marked as executed, which HasRun relies on. The
        // call to Popups() after the loop throws away what had gathered before the test.
        for (EventData& event : EventData::data())
            event.execsScript_ = nullptr;
        Popups();
    }

    // The engine is shared by the whole process. Without this, a test that called Listen() would
    // leave Note in place for the tests after it.
    ~RulesInPlayTest() override { ScriptEngine::SetFormulaEngine(properties_); }

    // A script, after which Heard() has its text and its speaker.
    static Script Listen() {
        // From this call to the end of the test the game's own properties are out of reach, so a
        // script that needs them can't be used after Listen().
        ScriptEngine::SetFormulaEngine(Note::instance());
        return ScriptEngine::Parse(u"[note]");
    }
    static std::pair<String, int32_t> Heard() {
        // The text is taken out and null left behind, so a second call with no script in between
        // returns null. The speaker is not reset and keeps its last value.
        return {std::exchange(Note::instance().Text, nullptr), Note::instance().Speaker};
    }

    static bool HasRun(int32_t event) { return AppData::CheckAlreadyEvent(event); }

    // How many have come since the last call.
    static int32_t Popups() {
        // Counting also clears, so each check sees just what came after the previous one; a call
        // whose result is dropped works as a reset.
        const int32_t count = component::PopupMessage::Count();
        component::PopupMessage::ClearAll();
        return count;
    }

    // Finished, on the land that is still for sale.
    Ref<map::Building> Place(int32_t modelId) {
        // The first building goes to row 4, the next to 8, then 12, so that buildings placed in
        // one test don't land on the same spot.
        row_ += 4;
        return RulesFixture::Place(modelId, 6, row_);
    }

private:
    // Bound while the fixture is constructed, before any test can call Listen(), so it refers to
    // the game's own engine.
    velto::framework::formula::FormulaBase& properties_ = ScriptEngine::GetFormulaEngine();
    int32_t row_ = 0;
};

TEST_F(RulesInPlayTest, EveryFairCanBecomeATriumph) {
    for (const FairData& fair : FairData::data()) {
        // A guest is keen when the affinity is above zero; zero does not count. A fair passes with
        // three such customers.
        const auto isKeen = [&](const Character* guest) { return fair.GetCharaAffinity(guest->id_) > 0; };
        EXPECT_GE(std::ranges::count_if(Character::customers_, isKeen), 3) << fair.name_.ToUtf8();
    }
}

TEST_F(RulesInPlayTest, NoInvestmentBringsOnlyWhatAnotherBrings) {
    std::set<std::string> scripts;
    for (const QuestData* quest : QuestData::invests_) {
        // Investments that give an item or have no script are left out, since two of them may well
        // share an empty script without being the same offer.
        if (quest->rewardItem_ != -1 || ScriptData::CheckEmpty(quest->completeScript_)) continue;
        // The scripts are compared as packed text. insert() reports false in second when the text
        // is already there, which names the later of the two investments.
        EXPECT_TRUE(scripts.insert(quest->completeScript_->Pack().ToUtf8()).second) << quest->name_.ToUtf8();
    }
}

TEST_F(RulesInPlayTest, EveryRecordAnswersAllQuestions) {
    R::Vehicle::Load();  // whose pictures no rule needs
    // A text fails when it is null or still shows the placeholder "<0>". The callers join several
    // texts first, so one call looks for the placeholder in all of them.
    const auto isWhole = [](const String& text) { return !text.IsNull() && text.IndexOf(u"<0>") < 0; };
    for (ChipModel& model : ChipModel::data()) {
        SCOPED_TRACE(model.name_.ToUtf8());
        model.AddSale(1, false);
        // For stock and price -1 is a valid answer; the build price may not go below 0.
        EXPECT_TRUE(model.GetBuildPrice() >= 0 && model.GetTotalStockNum() >= -1 && model.GetPrice() >= -1);
        EXPECT_TRUE(
            isWhole(model.Explain() + model.GetChargeName() + model.GetChargeValue(model.GetCharge())));
        EXPECT_TRUE(model.GetScale(60) > 0 && model.GetScale(60) <= 1);
        // The lamp point and the Seb go together: a model has both or neither.
        EXPECT_EQ(model.GetLampPoint(model.frame_).IsNull(), !model.GetSeb());
        for (const ItemData* item : ItemData::materials_) {
            const auto effect = model.GetItemUseEffect(*item);
            EXPECT_NE(ChipModel::GetItemUseEffectText(effect.Rating), u"");
            // The rating Bad and a negative QualityUp must agree in both directions, so an item
            // that costs quality can't carry a better rating.
            EXPECT_EQ(effect.Rating == ChipModel::ItemUseEffects::Bad, effect.QualityUp < 0);
        }
        for (const int32_t id : model.goods_)
            EXPECT_GT(GoodsData::Get(id).GetQuality(&model), 0);
    }
    for (const ItemData& item : ItemData::data()) {
        SCOPED_TRACE(item.name_.ToUtf8());
        EXPECT_TRUE(item.GetPurchaseCost() >= 0 && item.GetSpecialSalePrice() >= 0 &&
                    item.GetResearchCost() >= 0);
        EXPECT_TRUE(isWhole(item.GetExplain() + item.GetNumText(item.GetStock())));
    }
    for (const AirplaneData& model : AirplaneData::data()) {
        EXPECT_TRUE(model.GetPrice() >= 0 && model.GetCapacity() > 0 && model.GetImproveQualityCost() >= 0);
        EXPECT_TRUE(isWhole(model.GetExplain() + model.GetCapacityText() + model.GetDistanceText()));
    }
    for (const CityData& city : CityData::data()) {
        // Three passengers are the least a city may have; PassengersAndFansGrowWithPopularity
        // reaches that number with bad news.
        EXPECT_TRUE(city.GetPassengerNum() >= 3 && city.GetTourismPopularity() >= 1);
        // The home city is exempt; for the others the ratio has to lie above 0 and at most 100.
        EXPECT_TRUE(city.id_ == CityData::ID_MY || (city.distRatio_ > 0 && city.distRatio_ <= 100))
            << city.id_;
        // The result is not looked at; the call just has to come through for each event of the
        // city.
        for (const CityEvent* event : city.events_)
            event->GetCharacter();
    }
    // Null stands for a guest with no agent on the map, so both rules have to answer from the
    // record alone.
    for (const Character* chara : Character::customers_)
        EXPECT_TRUE(chara->GetMoney(nullptr) >= 0 && chara->GetClaimStars(nullptr) >= 1) << chara->id_;
    for (const QuestData& quest : QuestData::data()) {
        SCOPED_TRACE(quest.name_.ToUtf8());
        EXPECT_TRUE(quest.GetCost() >= -1 && quest.GetDifficulty() >= 0);
        // The comparison is strict, so even an investment with the shortest time must end later
        // than now.
        EXPECT_GT(quest.GetInvestFinishTime(quest.GetInvestHours()), S::Gametime());
        EXPECT_TRUE(isWhole(quest.GetConditionText() + quest.GetExplain() + quest.GetProgressText()));
        // A reward record is missing exactly when the id is -1; an id that leads nowhere fails
        // here.
        EXPECT_EQ(!quest.GetRewardItem(), quest.rewardItem_ == -1);
    }
    for (const RankupData& rankup : RankupData::data())
        for (int32_t term = 0; term < rankup.terms_.Length(); term++)
            EXPECT_GT(rankup.GetProgress(term).Target, 0);
    for (const GameEventData& event : GameEventData::data())
        EXPECT_GE(event.GetTermValue().Current, 0);
    const auto seats =
        ChipModel::data().Where([](const ChipModel& model) { return model.type_ == ChipModel::TYPE_BENCH; });
    for (const CombinationData& combination : CombinationData::data()) {
        EXPECT_TRUE(isWhole(combination.GetEffectRange()));
        const auto& around = combination.aroundFacility_;
        // A name other than that of the first model is a group name for seats. It is right only if
        // the combination takes in every bench: with five benches in the data, the list needs five
        // entries.
        if (CombinationData::GetFacilityName(around) != ChipModel::Get(around[0]).name_) {
            EXPECT_EQ(around.Length(), seats.size()) << "only some seats: " << combination.name_.ToUtf8();
        }
    }
    for (const TalkData& line : TalkData::data())
        EXPECT_TRUE((line.GetChara() || line.chara_ == -1) && line.GetNext() != &line);
    for (const CustomerZone& zone : CustomerZone::data())
        EXPECT_NE(zone.GetAgeText(), u"");
    for (const ChartChip& chip : ChartChip::data())
        EXPECT_TRUE(chip.GetSeb() && chip.Core());
    for (const VehicleData& vehicle : VehicleData::data())
        EXPECT_TRUE(vehicle.GetSeb());
    // The reference is not const because CreatePreview() fills preview_ in the record itself.
    for (ChipArea& area : ChipArea::data()) {
        area.CreatePreview();
        EXPECT_TRUE(area.preview_);
    }
}

TEST_F(RulesInPlayTest, PricesFollowWhatIsBuiltAndOwned) {
    ChipModel& cafe = ChipModel::Get(ChipModel::ID_CAFE);
    // Without the unique flag the café can be built more than once. The build price is set to a
    // round 10,000 so that the figures below don't hang on the content.
    std::tie(cafe.flag_, cafe.buildPrice_, cafe.salePriceInit_) =
        std::tuple(cafe.flag_ & ~ChipModel::FLAG_UNIQUE, 10'000, 0);
    // The price is checked before each building goes up: 10,000 with none, 13,000 with one and,
    // after the loop, 17,000 with two.
    for (const int32_t price : {10'000, 13'000}) {
        EXPECT_EQ(cafe.GetBuildPrice(), price);
        Place(cafe.id_);
    }
    EXPECT_EQ(cafe.GetBuildPrice(), 17'000);
    // A negative number is held at 0, and with nothing for sale the price is -1.
    cafe.SetSaleNum(-5, false);
    EXPECT_EQ(std::tuple(cafe.GetPrice(), cafe.saleNum_, cafe.outOfStock_), std::tuple(-1, 0, 1000));
    cafe.AddSale(1, false);
    cafe.ChangeState(ChipModel::STATE_FINDED);
    // Half of the build price of 17,000 that two cafés have led to.
    EXPECT_EQ(cafe.GetPrice(), 8500);

    AirplaneData& model = AirplaneData::Get(2);
    model.price_ = 100'000;
    for (int32_t i = 0; i < 3; i++)
        app().airplanes_.push_back(New<game::Airplane>(model));
    // Three aircraft are listed but the sold one does not count, so 240,000 is the price with two
    // owned.
    app().airplanes_.back()->sold_ = true;
    EXPECT_EQ(model.GetPrice(), 240'000);

    // This weather takes a tenth off. 240,000 becomes 216,000; 8,500 becomes 7,650, which is
    // brought down to whole hundreds, 7,600.
    S::SetWeather(1);
    EXPECT_EQ(cafe.GetPrice(), 7600);
    EXPECT_EQ(model.GetPrice(), 216'000);
}

TEST_F(RulesInPlayTest, PassengersAndFansGrowWithPopularity) {
    CityData& city = CityData::Get(1);
    // With the residents gone and the landing slots set, the expected five passengers don't depend
    // on how the new game began.
    city.residents_.clear();
    app().landingSlot_ = Ints::Of({2, -1, -1});
    S::SetPopularity(100);
    EXPECT_EQ(city.GetPassengerNum(), 5);
    GameEventData& news = GameEventData::Get(GameEventData::ID_SICK_CITY);
    // The news is aimed at city 2 first, so city 1 must stay at 5. Once cityId_ names city 1 the
    // number drops to 3 and no lower, although the effect is -10.
    std::tie(news.execute_, news.target_, news.cityId_) = std::tuple(true, GameEventData::Targets::City, 2);
    news.effects_ = Ints::Of({0, 0, -10, 0});
    EXPECT_EQ(city.GetPassengerNum(), 5);
    news.cityId_ = city.id_;
    EXPECT_EQ(city.GetPassengerNum(), 3);

    Character& resident = *Character::residents_.at(0);
    const int32_t needed = resident.GetSatisfactionMax();
    // Enough for thirty steps at once, yet one call takes just one: 29 times the needed amount is
    // left over. The gain in repeater_ varies, hence the three accepted values.
    resident.AddSatisfaction(30 * needed);
    EXPECT_THAT(resident.repeater_, testing::AnyOf(6, 7, 8));
    EXPECT_EQ(resident.satisfaction_, 29 * needed);
    // From 98 the next step stops at 100 instead of passing it. From then on GetSatisfactionMax()
    // returns -1, as there is nothing left to reach.
    resident.repeater_ = 98;
    resident.AddSatisfaction(1);
    EXPECT_EQ(std::pair(resident.repeater_, resident.GetSatisfactionMax()), std::pair(100, -1));

    resident.clearPrize_ = -1;
    resident.DoClearPrizeEvent(true);
    // The second call must not hand out another gift: one seed is in stock after both.
    resident.DoClearPrizeEvent(true);
    EXPECT_EQ(ItemData::Get(ItemData::ID_SEED_MOOD).GetStock(), 1);
}

TEST_F(RulesInPlayTest, ItemsAreAnnouncedAndResearched) {
    struct : Listener {
        void TellBetterGoods(const GoodsData& goods) override { better = goods.id_; }
        // Stays at -1 as long as nothing is told, so the check below can't pass by accident.
        int32_t better = -1;
    } told;
    ItemData& ticket = ItemData::Get(ItemData::ID_LAND_EXPAND);
    // Four in and three out leave one, and the ticket's event has run on the way.
    ticket.AddStock(4);
    ticket.AddStock(-3);
    EXPECT_TRUE(ticket.GetStock() == 1 && HasRun(EventData::ID_GET_LANDTICKET));
    GoodsData::Get(GoodsData::ID_SANDWICH).ChangeState(GoodsData::STATE_FINDED);
    EXPECT_TRUE(HasRun(EventData::ID_SANDWICH_GET));
    GoodsData::Get(GoodsData::ID_SANDWICH).LevelUp();
    EXPECT_EQ(told.better, GoodsData::ID_SANDWICH);

    AppData::On(SaveData::FLAG_SHOP | SaveData::FLAG_LABO);
    // The ticket starts as not on sale, so the first AddSale is news and brings a popup. The
    // second finds it on sale already and stays silent.
    std::tie(ticket.sales_, ticket.saleShop_, ticket.flag_) = std::tuple(false, ItemData::SHOP_PUMPKIN, 0);
    for (const int32_t popups : {1, 0}) {
        ticket.AddSale(3, true);
        EXPECT_EQ(Popups(), popups);
    }

    const auto labo = Place(ChipModel::ID_LABO)->GetExtension<map::building::Labo>();
    // A copy, so that the filtering leaves the game's own list alone. at() throws if fewer than
    // two unfinished items remain.
    std::vector<ItemData*> unfound = ItemData::researchItems2_;
    std::erase_if(unfound, [](const ItemData* item) { return item->state_ != ItemData::STATE_UNFINDED; });
    ItemData &first = *unfound.at(0), &second = *unfound.at(1);
    for (ItemData* subject : {&first, &second}) {
        // The item's own script is dropped, so the two popups counted below come from the starts
        // of the research.
        subject->execsScript_ = nullptr;
        subject->researchTime_ = 2;
        subject->AddStock(1);
        subject->StartResearch();
    }
    // Each start brings one popup and uses up the item put in stock before it. The numbers handed
    // out are consecutive, so they keep the order in which the items were started.
    EXPECT_EQ(std::tuple(Popups(), first.GetStock(), second.researchFindNo_ - first.researchFindNo_),
              std::tuple(2, 0, 1));
    // With a researchTime_ of 2, the second update completes the first item, while the other
    // stands at 1. The items are not advanced in step.
    ItemData::UpdateResearches();
    EXPECT_TRUE(labo->IsResearching());
    ItemData::UpdateResearches();
    EXPECT_TRUE(first.state_ == ItemData::STATE_COMPLETE && second.researchProgress_ == 1);
    EXPECT_FALSE(labo->IsResearching());

    AirplaneData& model = AirplaneData::Get(0);
    model.StartImprove(AirplaneData::ImproveTypes::Quality);
    for (int32_t step = 0; step < model.GetImproveTime(); step++) {
        // The lab has to be busy before every step, the last one included, and free right after
        // it. ASSERT stops at the first gap, since later steps would mean nothing.
        ASSERT_TRUE(labo->IsResearching());
        AirplaneData::UpdateImproves();
    }
    EXPECT_TRUE(model.improveQuality_ == 1 && !labo->IsResearching() && HasRun(EventData::ID_PLANE_IMPROVE));
}

TEST_F(RulesInPlayTest, TheNewsAndTheRanksAskForGoodFacilities) {
    // Only toilets count in the exam, so other facilities add nothing to the value the news asks
    // for.
    for (ChipModel& model : ChipModel::data())
        model.examRatios_ = Ints::Of({model.id_ == ChipModel::ID_TOILET ? 50 : 0, 0, 0, 0});
    const std::array toilets{Place(ChipModel::ID_TOILET), Place(ChipModel::ID_TOILET),
                             Place(ChipModel::ID_TOILET)};
    for (size_t i = 0; const int32_t quality : {80, 100, 40})
        toilets[i++]->totalQualityCache_ = quality;
    GameEventData& food = GameEventData::Get(GameEventData::ID_FOOD);
    food.count_ = 2;
    EXPECT_EQ(std::pair(food.GetTermValue().Current, food.GetTermValue().Term), std::pair(80, 140));
    // 80 is still short of the 140 asked for, so the news may not come yet.
    EXPECT_FALSE(food.CheckOccurCondition());

    GameEventData& festival = GameEventData::Get(GameEventData::ID_DRAMA_CITY);
    // With no list of its own, the festival draws from the cities that have been found, which the
    // loop below limits to ids under 7.
    festival.cities_ = Ints(0);
    for (CityData& city : CityData::data())
        city.state_ = city.id_ < 7 ? CityData::STATE_FINDED : CityData::STATE_UNFINDED;
    app().landingSlot_ = Ints::Of({-1, -1, -1});
    std::set<int32_t> chosen;
    // If the draws are even, the chance that a given one of the five cities is missed a hundred
    // times is 0.8 to the power of 100, about 2 in ten billion.
    for (int32_t i = 0; i < 100; i++) {
        festival.Choice();
        chosen.insert(festival.cityId_);
    }
    EXPECT_THAT(chosen, testing::ElementsAre(2, 3, 4, 5, 6));

    RankupData& rankup = RankupData::Get(RankupData::ID_FIRST);
    rankup.terms_ =
        Ints2::Of({Ints::Of({RankupData::TERMID_MONEY, 1000}), Ints::Of({RankupData::TERMID_QUEST, 1}),
                   Ints::Of({RankupData::TERMID_FACILITY, 100, 1})});
    // One flag for each of the three terms; the array has to match the length of terms_ set just
    // above.
    rankup.termsComplete_ = Bools(3);
    rankup.Update(true);
    EXPECT_EQ(Popups(), 2);
    // The money goes after the first update, when the 1,000 asked for may already have been met.
    // The rank must still reach STATE_OK: a term once fulfilled is not taken back.
    S::SetMoney(0);
    EventData::Get(EventData::ID_FAIR_RESULT_FAILED).Kill();
    rankup.Update(true);
    EXPECT_TRUE(rankup.state_ == RankupData::STATE_OK && Popups() == 0);
    EXPECT_TRUE(app().touchGuide_()->IsExist(ui::TouchGuide::ID_RANKUP));
}

TEST_F(RulesInPlayTest, RequestsRunTheirCourse) {
    QuestData& quest = QuestData::AddRandomQuest();
    // No item is given on completion, so what the request brings doesn't depend on what the random
    // draw chose.
    quest.rewardItem_ = -1;
    quest.SetConditionTarget(ChipModel::Find(ChipModel::ID_ATM));
    quest.SetConditionValue(1);
    quest.Start();
    // Checked before and after the building goes up, so the single ATM asked for is what completes
    // the request.
    EXPECT_FALSE(quest.GetProgress().Complete);
    Place(ChipModel::ID_ATM);
    EXPECT_TRUE(quest.GetProgress().Complete);
    quest.Complete();
    EXPECT_EQ(quest.state_, QuestData::STATE_COMPLETED) << "or the clock would complete it again and again";

    // The same record is used again as an investment. The finish date is put back to -1, so that
    // the next Start() works out a new one.
    std::tie(quest.type_, quest.investHours_, quest.investFinishDate_) =
        std::tuple(QuestData::Types::Invest, 4, -1);
    SetTime(1, 12, 10);
    quest.Start();
    // Started at hour 10 with four hours to go: at 11 one hour of four has passed, 25 percent; at
    // 14 all four, 100 percent.
    for (const auto& [hour, percent] : {std::pair{11, 25}, {14, 100}}) {
        SetTime(1, 12, hour);
        EXPECT_EQ(quest.GetProgress().Value, percent);
    }
    quest.Complete();
    EXPECT_TRUE(HasRun(EventData::ID_ACHIVE_INVEST_TAVISA) && !quest.GetProgress().Complete);

    TourData& tour = TourData::Get(0);
    // Aircraft and city have to be set before the quest starts, since Start() enters the flight
    // for them in the timetable.
    tour.airplane_ = app().RegistAirplane(AirplaneData::Get(0), AirlineData::My());
    tour.city_ = CityData::Find(1);
    tour.quest_->Start();
    // The new flight is the last entry. The clock stands at (1, 12, 14), so the next turn wraps:
    // 12 goes back to 1 and the year rises to 2.
    const game::TimeTable& flight = *app().depatureTimeTable_.back();
    EXPECT_EQ(std::pair(flight.time_, flight.questId_),
              std::pair(AppData::GetGameTime(2, 1, 18), tour.quest_->id_));

    QuestData& invitation = *QuestData::invites_.at(0);
    invitation.Start();
    EXPECT_EQ(invitation.inviteComingDate_, AppData::GetGameTime(2, 1, 12));
    S::SetChallengeQuest(invitation.id_);
    // Cancelling puts the request back to found, so that it can be taken on again, and clears the
    // challenge that pointed to it.
    invitation.CancelQuietly();
    EXPECT_EQ(std::pair(invitation.state_, S::ChallengeQuest()), std::pair(QuestData::STATE_FINDED, -1));
}

// Nothing that a player has, has done or was given keeps a request from him.
TEST_F(RulesInPlayTest, ItIsNeverTooLateForARequest) {
    SetTime(10, 12, 12);
    // The highest rank equals the number of rank records.
    S::SetRank(RankupData::data().Length());
    for (ChipModel& model : ChipModel::data())
        model.state_ = ChipModel::STATE_FINDED;
    for (EventData& event : EventData::data())
        event.executed_ = true;
    // The states don't get in the way of the check at the end, which evaluates the terms alone.
    for (QuestData& quest : QuestData::data())
        quest.state_ = QuestData::STATE_COMPLETED;
    for (Character& chara : Character::data())
        std::tie(chara.state_, chara.repeater_) = std::pair(Character::STATE_FINDED, Character::REPEATER_MAX);
    // Being found does not put a building on the map, so these are placed as well.
    for (const int32_t model : {ChipModel::ID_FLIGHT_SIM, ChipModel::ID_THEATER_ROOM, ChipModel::ID_BATH})
        Place(model);
    for (const QuestData& quest : QuestData::data())
        EXPECT_TRUE(TermsHold(quest.termsScript_)) << "request " << quest.id_;
}

TEST_F(RulesInPlayTest, TheClientIntroducesTheRequest) {
    QuestData &invitation = *QuestData::invites_.at(0), &investment = *QuestData::invests_.back();
    const TourData& tour = TourData::Get(0);
    // The assignment inside the call sets the client of the investment and fetches that client's
    // record in one go.
    const Character& client = Character::Get(investment.client_ = Character::ID_DIRECTOR);
    // Who speaks depends on the kind of request: the guest for an invitation, the tour with
    // speaker 10,000, and the client for an investment.
    const std::tuple<QuestData*, String, int32_t> cases[] = {
        {&invitation, invitation.Guest().name_, invitation.Guest().id_},
        {tour.quest_, tour.name_, 10'000},
        {&investment, client.name_, client.id_},
    };
    for (const auto& [quest, name, speaker] : cases) {
        quest->findScript_ = Listen();
        // With the flag off the request is found in silence: no script, no popup. With the flag
        // on, the same request, though already found, is announced by a second Appear().
        AppData::Off(SaveData::FLAG_QUEST);
        quest->Appear();
        EXPECT_TRUE(quest->state_ == QuestData::STATE_FINDED && Heard().first.IsNull() && Popups() == 0);
        AppData::On(SaveData::FLAG_QUEST);
        quest->Appear();
        EXPECT_EQ(Heard(), std::pair(name, speaker));
        EXPECT_EQ(Popups(), 1);
    }
}

TEST_F(RulesInPlayTest, AFairOpensOnTheMorningOfItsDay) {
    // The fair has to be in place before the quest starts, because the end time of the quest is
    // worked out from it.
    const auto fair = app().fair_ = New<game::Fair>();
    fair->fairId_ = 0;
    fair->beginTime_ = AppData::GetGameTime(1, 6, 9);
    QuestData& quest = QuestData::Get(QuestData::ID_FAIR);
    quest.completeScript_ = Listen();
    quest.Start();
    // The fair begins at hour 9, but the quest ends at hour 7 of the same day.
    EXPECT_EQ(quest.endInvestTime_, AppData::GetGameTime(1, 6, 7));
    quest.Complete();
    // Completing the quest is what opens the fair: its script is given the fair's name, and start_
    // is set.
    EXPECT_EQ(Heard(), std::pair(fair->GetName(), quest.client_));
    EXPECT_TRUE(fair->start_ && quest.state_ == QuestData::STATE_COMPLETED);
}

// As if the clock of a save had been set beyond the day of the fair.
TEST_F(RulesInPlayTest, AFairEndsOnlyAfterItHasOpened) {
    const auto fair = app().fair_ = New<game::Fair>();
    fair->fairId_ = 0;
    fair->beginTime_ = AppData::GetGameTime(1, 6, 0);
    QuestData& quest = QuestData::Get(QuestData::ID_FAIR);
    quest.Start();
    // The clock jumps past the opening, so the evening has come while the quest is still running
    // and start_ is not set.
    S::SetGametime(AppData::GetGameTime(1, 6, 20));
    // No time passes, but the checks of the clock still run. The fair must not close here; after
    // Complete() the same call closes it.
    app().ProgressTime(0);
    EXPECT_FALSE(fair->closeEvent_);
    quest.Complete();
    app().ProgressTime(0);
    EXPECT_TRUE(fair->start_ && fair->closeEvent_);

    quest.state_ = QuestData::STATE_CHALLENGE;
    // A quest may be left without its fair; completing it must cope with null and still end as
    // completed.
    app().fair_ = nullptr;
    quest.Complete();
    EXPECT_EQ(quest.state_, QuestData::STATE_COMPLETED);
}

TEST_F(RulesInPlayTest, AGuestBringsMoreAndHandsThePrizeOver) {
    struct : Listener {
        void TellReward(QuestData& quest, Character* giver) override { reward = {&quest, giver}; }
        // Starts as two nulls, so the comparison below holds only if TellReward was called.
        std::pair<QuestData*, Character*> reward;
    } told;
    QuestData& quest = *QuestData::invites_.at(0);
    Character& chara = quest.Guest();
    // These three go into the guest's money, so they are set to known values and the sums below
    // can be exact.
    std::tie(chara.difficulty_, chara.walletRatio_, chara.moneyRevise_) = std::tuple(0, 100, 500);
    std::tie(quest.inviteSucceed_, quest.rewardItem_) = std::tuple(nullptr, ItemData::ID_MEDAL);
    // The quest and the test hold the same human. Its inviteQuestId_, set below, is the link back
    // from the human to the quest.
    const auto guest = quest.human_ =
        New<game::Human>(RefTo(&airport()), game::Human::TYPE_CUSTOMER, chara.id_);
    app().world_->Add(guest);
    guest->inviteQuestId_ = quest.id_;
    EXPECT_EQ(chara.GetMoney(guest.Get()), 18'000);

    quest.Complete();
    // The same guest has 18,000 while the invitation runs and 14,500 after it, so being invited is
    // worth 3,500 here.
    EXPECT_EQ(chara.GetMoney(guest.Get()), 14'500);
    EXPECT_EQ(told.reward, std::pair(&quest, &chara));
    // On completion the quest lets go of the human, so nothing is left that ties the two together.
    EXPECT_FALSE(quest.human_);
}

TEST_F(RulesInPlayTest, BadNewsCostsByWhatIsBuiltAndThenKeepsAway) {
    // Tops the toilets up to three, counting those that already stand, because the cost expected
    // below, 3,000, depends on that number.
    for (int32_t i = ChipModel::Get(ChipModel::ID_TOILET).PlacedNum(); i < 3; i++)
        Place(ChipModel::ID_TOILET);
    GameEventData& trouble = GameEventData::Get(GameEventData::ID_TOILE_TROUBLE);
    // Without terms of its own, the trouble is held back by the waiting times alone. Two years of
    // waiting become the 24 in wait_, twelve to a year.
    std::tie(trouble.execsScript_, trouble.termsScript_, trouble.waitYear_) =
        std::tuple(Listen(), nullptr, 2);
    EXPECT_TRUE(trouble.CheckOccurCondition());
    trouble.Choice();
    trouble.Execute();
    EXPECT_EQ(Heard().first, ChipModel::GetChargeValue(ChipModel::ChargeTypes::Money, -3000));
    EXPECT_EQ(std::tuple(trouble.wait_, trouble.count_, S::GameEventBadWait()), std::tuple(24, 1, 9));
    // The same question was answered with yes before Execute(); the waits it set now say no.
    EXPECT_FALSE(trouble.CheckOccurCondition());
}

TEST_F(RulesInPlayTest, RecordsFindTheirAgentsAndAircraftAfterALoad) {
    QuestData& invitation = *QuestData::invites_.at(0);
    Character& chara = invitation.Guest();
    TourData& tour = TourData::Get(0);
    const auto guest = New<game::Human>(RefTo(&airport()), game::Human::TYPE_CUSTOMER, chara.id_);
    app().world_->Add(guest);
    // Two records refer to one human. After loading they must again share a single one, not two
    // copies.
    invitation.human_ = chara.dispSatisfaction_ = guest;
    tour.airplane_ = app().RegistAirplane(AirplaneData::Get(0), AirlineData::My());
    // Noted before loading, because the human is then found again by its id in the new world;
    // guest still refers to the old one.
    const int64_t id = guest->Id();

    SaveAndLoad();
    ASSERT_TRUE(invitation.human_);
    EXPECT_EQ(invitation.human_, app().world_->GetObject<game::Human>(id));
    EXPECT_EQ(chara.dispSatisfaction_, invitation.human_);
    // The tour must point to the very aircraft in the airport's list, so that a change to one is
    // seen in the other.
    EXPECT_EQ(tour.airplane_, app().airplanes_.back());
}

}  // namespace
}  // namespace tarnwick::data
