// Prices, costs, levels, wallets and times, to the last digit.
#include <set>

#include "framework/script/ScriptData.h"
#include "game/GameCalender.h"
#include "game/Macro.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/ItemEffectData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/TalkData.h"
#include "game/formula/CustomFormula.h"
#include "game/ui/DataPack.h"
#include "tests/game/data/TablesFixture.h"

namespace tarnwick::data {
namespace {

using form::Macro;
using formula::CustomFormula;
using main::GameCalender;
using Grade = ChipModel::ItemUseEffects;

class ReckoningTest : public TablesFixture {
protected:
    // Tests begin in month 4 of year 1, at 8 o'clock. The month matters where no season is given:
    // it falls into season 0, which is what GetMood() without an argument relies on below.
    ReckoningTest() {
        saves_.NewGame(0);
        SetClock({1, 4, 8});
    }

    // Static, so that lambdas without a capture can call it. The braces at the calls are year,
    // month, hour and then, if given, minutes, seconds and milliseconds.
    static void SetClock(const GameCalender& now) { S::SetGametime(now.GetTimeInMillis()); }
};

// ---- Facility models

TEST_F(ReckoningTest, MoodAffinityAndSlotsOfAModel) {
    ChipModel model;
    model.mood_ = 30;
    model.moodUp_ = 4;
    model.isSeasonMood_ = true;
    // The 4 of moodUp_ is added last. A bonus of 80 takes the place of the mood: 80 + 4 = 84. The
    // others scale the 30: 103 makes it 45, 102 leaves it and 100 makes it 27, which gives 49, 34
    // and 31.
    model.seasonBonus_ = Ints::Of({103, 80, 102, 100});
    for (int32_t season = 0; const int32_t mood : {49, 84, 34, 31})
        EXPECT_EQ(model.GetMood(season++), mood);
    EXPECT_EQ(model.GetMood(), 49);
    EXPECT_EQ(model.GetUsualMood(), 34);

    // An affinity of 10 counts in full, as 100. One point less halves that, a negative one gives
    // nothing, and 57 gives 140.
    model.customerZoneAffinity_ = Ints::Of({57, -3, 9, 10});
    for (int32_t zone = 0; const int32_t bonus : {140, 0, 50, 100})
        EXPECT_EQ(model.GetAffinityBonus(zone++), bonus);

    // With one purchase, a model that has any slots gets at least 3. One without slots stays at 0,
    // and the 4 of the last round are not raised.
    ItemData::Get(ItemData::ID_DISH_SLOT_UP).buyNum_ = 1;
    for (model.goodsSlotNum_ = 0; const int32_t slots : {0, 3, 3, 3, 4}) {
        EXPECT_EQ(model.GetGoodsSlotNum(), slots);
        model.goodsSlotNum_++;
    }

    model.moodAllRange_ = true;
    // One more each year up to 5, then one every second year: year 16 gives 5 + 11 / 2 = 10,
    // rounded down. After that it slows again, as year 17 would otherwise have 11.
    for (const auto& [year, most] : {std::pair{1, 1}, {5, 5}, {6, 5}, {7, 6}, {16, 10}, {17, 10}, {19, 11}}) {
        SetClock({year, 1, 0});
        EXPECT_EQ(model.GetMaxSales(), most) << year;
    }
}

// Stock pushed to or popped from a design is kept by its root, so both see the same queue, first
// in, first out. The unique root can be built only while something is in stock, and the price of
// 12'345 is cut to 12'000.
TEST_F(ReckoningTest, DesignsShareTheStockOfTheirRoot) {
    ChipModel root, design;
    root.flag_ = ChipModel::FLAG_UNIQUE;
    root.buildCategory_ = design.buildCategory_ = 0;
    root.buildPrice_ = 12'345;
    design.designGroup_ = &root;
    design.PushStock(1, 5, u"first");
    design.PushStock(2, 6, u"");
    EXPECT_TRUE(root.IsBuildPossible() && root.new_);
    EXPECT_EQ(design.GetBuildPrice(), 12'000);
    EXPECT_EQ(design.GetStockNum(), 2);
    EXPECT_EQ(root.PopStock()->Name, u"first");
    EXPECT_EQ(design.PopStock()->Number, 2);
    // The third pop finds the queue empty and gives null. With the stock gone, the root can't be
    // built any more.
    EXPECT_FALSE(design.PopStock() || root.IsBuildPossible());
}

// Each case has its own model and item. The mood rises only on a first use that isn't bad, and
// later uses fade unless the item is endless. Losses leave something over: a charge of 150 loses
// 50 and a quality of 2 loses 1.
TEST_F(ReckoningTest, WhatAnItemAddsToAModel) {
    using Charge = ChipModel::ChargeTypes;
    constexpr int64_t kSeed = ItemData::FLAG_SEED, kEndless = ItemData::FLAG_INFINITY;
    const struct {
        const char* what;
        Charge type = Charge::Money;
        int32_t charge = 1000, quality = 10, slots = 0, uses = 0;
        int64_t flags = 0;
        int32_t level = -1;  // of all three, with a record whose mood is worth a point
        // In the order QualityUp, ChargeUp, MoodUp, Rating. A gain at most doubles a value and the
        // charge moves in tens, so a quality of 1 gains 1 and a charge of 55 gains 50. A seed
        // stops at the 1040 in data_: a charge of 1000 gains only 40, and at 1040 nothing is left
        // to gain.
        std::tuple<int32_t, int32_t, int32_t, Grade> expected;
    } cases[] = {
        {.what = "first use", .expected = {2, 100, 100, Grade::Great}},
        {.what = "second use", .uses = 1, .expected = {1, 70, 0, Grade::Weak}},
        {.what = "worn out", .uses = INT32_MAX, .expected = {0, 0, 0, Grade::None}},
        {.what = "never fades", .uses = 9, .flags = kEndless, .expected = {2, 100, 0, Grade::Good}},
        {.what = "great, again", .uses = 1, .level = 5, .expected = {3, 100, 0, Grade::Good}},
        {.what = "great for ever",
         .uses = 1,
         .flags = kEndless,
         .level = 5,
         .expected = {4, 300, 0, Grade::Great}},
        {.what = "with goods", .slots = 1, .expected = {1, 60, 100, Grade::Great}},
        {.what = "near the top", .charge = 4950, .expected = {2, 60, 100, Grade::Great}},
        {.what = "at most doubled", .charge = 55, .quality = 1, .expected = {1, 50, 100, Grade::Great}},
        {.what = "bad", .level = 0, .expected = {-2, -100, 0, Grade::Bad}},
        {.what = "bad and poor",
         .charge = 150,
         .quality = 2,
         .level = 0,
         .expected = {-1, -50, 0, Grade::Bad}},
        {.what = "points", .type = Charge::Point, .level = 4, .expected = {3, 4, 1, Grade::Great}},
        {.what = "points, again", .type = Charge::Point, .uses = 1, .expected = {1, 0, 0, Grade::Weak}},
        {.what = "free, again", .type = Charge::None, .uses = 1, .expected = {1, 0, 0, Grade::None}},
        {.what = "seed",
         .uses = 1,
         .flags = kSeed | kEndless,
         .level = 5,
         .expected = {3, 40, 0, Grade::Good}},
        {.what = "seed at its limit",
         .charge = 1040,
         .quality = 1040,
         .uses = 1,
         .flags = kSeed,
         .expected = {0, 0, 0, Grade::None}},
    };
    ItemEffectData& effect = ItemEffectData::Get(ItemData::ID_SEED_CHARGE);
    effect.power_ = Ints::Of({100, 100, 1});
    // No specials at first, so that the cases deal with the three values alone.
    effect.specials_ = Ints2(0);
    for (const auto& c : cases) {
        ChipModel model;
        model.chargeType_ = c.type;
        model.charge_ = c.charge;
        model.chargeMax_ = 5000;
        model.quality_ = c.quality;
        model.goodsSlotNum_ = c.slots;
        ItemData item;
        // 999 keeps the item away from the effect record, so the cases without a level show what
        // happens without one.
        item.id_ = c.level == -1 ? 999 : effect.id_;
        item.flag_ = c.flags;
        item.data_ = Ints2::Of({Ints::Of({1040})});
        // An entry starts with the models it is for, followed by pairs of a value's index and its
        // level. Both entries name this model, and the later one must win: if the first did, the
        // quality would get level 1 in every case.
        const Ints2 overruled = Ints2::Of({Ints::Of({model.id_}), Ints::Of({0, 1})});
        effect.effect_ = Ints3::Of({overruled, Ints2::Of({Ints::Of({model.id_}), Ints::Of({0, c.level}),
                                                          Ints::Of({1, c.level}), Ints::Of({2, c.level})})});
        if (c.uses > 0) model.AddItemUseNum(item, c.uses);
        const ChipModel::ItemUseEffect up = model.GetItemUseEffect(item);
        EXPECT_EQ(std::tuple(up.QualityUp, up.ChargeUp, up.MoodUp, up.Rating), c.expected) << c.what;
    }

    ChipModel& cafe = ChipModel::Get(ChipModel::ID_CAFE);
    const ItemData& seed = ItemData::Get(effect.id_);
    // A special is an index and its points: index 2 gets 5. After one use there is no list at all,
    // so callers must check for null before they read it.
    effect.specials_ = Ints2::Of({Ints::Of({2, 5})});
    EXPECT_THAT(cafe.GetItemUseEffect(seed).AffinityUp.Span(), testing::ElementsAre(0, 0, 5, 0, 0, 0, 0));
    cafe.AddItemUseNum(seed, 1);
    EXPECT_TRUE(cafe.GetItemUseEffect(seed).AffinityUp.IsNull());
}

// ---- Items and goods

TEST_F(ReckoningTest, PricesOfItems) {
    // The price is cut to a round number before the tenth off for wet weather, and again after it:
    // 2'140'000'000 less a tenth is 1'926'000'000, cut to 1'920'000'000. That row would overflow
    // 32 bits and is held at the largest int32_t before the first cut. Medals get nothing off (5 +
    // 3 * 5 = 20 in both columns), and a first price of 0 stays free whatever is added. Seeds go
    // by the clock alone.
    const struct {
        int64_t flags;
        int32_t shop, first, add, mul, purchases, year, month, dry, wet;
    } cases[] = {
        {ItemData::FLAG_SEED, 0, 0, 0, 0, 0, 1, 1, 20'000, 18'000},
        {ItemData::FLAG_SEED, 0, 0, 0, 0, 0, 1, 11, 21'000, 18'000},
        {ItemData::FLAG_SEED, 0, 0, 0, 0, 0, 13, 12, 120'000, 108'000},
        {0, ItemData::SHOP_PUMPKIN, 1234, 100, 10, 2, 1, 4, 1400, 1200},
        {0, ItemData::SHOP_MEDAL, 5, 5, 0, 3, 1, 4, 20, 20},
        {0, ItemData::SHOP_PUMPKIN, 0, 100, 0, 3, 1, 4, 0, 0},
        {0, ItemData::SHOP_PUMPKIN, 100, 0, 5000, 900, 1, 4, 2'140'000'000, 1'920'000'000},
    };
    ItemData item;
    for (const auto& c : cases) {
        item.flag_ = c.flags;
        std::tie(item.saleShop_, item.salePriceInit_, item.salePriceAdd_, item.salePriceMul_, item.raiseUp_) =
            std::tie(c.shop, c.first, c.add, c.mul, c.purchases);
        SetClock({c.year, c.month, 0});
        for (int32_t weather = 0; const int32_t price : {c.dry, c.wet}) {
            S::SetWeather(weather++);
            EXPECT_EQ(item.GetPrice(), price);
        }
    }
    // This price follows the clock as well, so the same 50 costs more in year 9.
    item.specialSalePrice_ = 50;
    SetClock({1, 5, 0});
    EXPECT_EQ(item.GetSpecialSalePrice(), 15'000);
    SetClock({9, 8, 0});
    EXPECT_EQ(item.GetSpecialSalePrice(), 107'000);
}

TEST_F(ReckoningTest, ResearchCostsMoreTheLaterItIsFound) {
    ItemData& subject = *ItemData::researchItems2_.at(0);
    // Without a script first, so that the loop sees only the effect of the find number.
    subject.execsScript_ = nullptr;
    // Eleven entries make 10 the last find number. A subject that isn't found yet, at -1, costs as
    // much as the first one.
    ItemData::researchItems2_.resize(11, &subject);
    for (const auto& [found, cost] : {std::pair{-1, 20}, {0, 20}, {1, 55}, {5, 370}, {10, 1100}}) {
        subject.researchFindNo_ = found;
        EXPECT_EQ(subject.GetResearchCost(), cost) << found;
    }
    // The find number is still 10, so it is the goods in the script that bring 1100 down to 780.
    subject.execsScript_ = New<ScriptData>(Ints::Of({CustomFormula::GOODS, GoodsData::ID_WINE}));
    EXPECT_EQ(subject.GetResearchCost(), 780);
}

TEST_F(ReckoningTest, AnItemWithoutWordsBorrowsThem) {
    ItemData box, gift;
    // The two borrow from each other in a circle. The search has to end with an empty text and not
    // go round for ever.
    box.relativeItem_ = &gift;
    gift.relativeItem_ = &box;
    EXPECT_EQ(box.GetExplain(), u"");
    gift.execsScript_ = New<ScriptData>(Ints::Of({CustomFormula::GOODS, GoodsData::ID_WINE}));
    EXPECT_EQ(box.GetExplain(), GoodsData::Get(GoodsData::ID_WINE).explain_);
    // Words of its own come before those of the goods, although the script is still set. The
    // model's name fills the <0>, also when the text is borrowed by the box.
    gift.relativeModel_ = ChipModel::Find(ChipModel::ID_CAFE);
    gift.explain_ = u"[<0>]";
    EXPECT_EQ(box.GetExplain(), u"[" + gift.relativeModel_->name_ + u"]");
}

TEST_F(ReckoningTest, GoodsGrowWithTheirLevel) {
    const ChipModel *cafe = ChipModel::Find(ChipModel::ID_CAFE), *bar = ChipModel::Find(ChipModel::ID_BAR);
    GoodsData goods;
    goods.quality_ = 10;
    goods.charge_ = 300;
    // Each row is a facility, its picture and its fit in percent. At level 3 the quality is 14,
    // and the fit of 150 makes it 21 in the cafe.
    goods.facilities_ = Ints2::Of({Ints::Of({cafe->id_, 7, 150}), Ints::Of({bar->id_, 8, 55})});
    goods.level_ = 3;
    EXPECT_EQ(goods.GetQuality(cafe, false), 14);
    EXPECT_EQ(goods.GetQuality(cafe), 21);
    EXPECT_EQ(goods.GetNextLevelExp(), 150);
    // Level 5 is the last, so there is no next experience, only -1. The charge is 420 there, and
    // 55 percent of it are 231, cut to 230 for the bar.
    goods.level_ = 5;
    EXPECT_EQ(goods.GetCharge(nullptr), 420);
    EXPECT_EQ(goods.GetCharge(bar), 230);
    EXPECT_EQ(goods.GetNextLevelExp(), -1);
    // Without a facility the first row counts; a facility that isn't listed has no picture.
    EXPECT_EQ(goods.GetImage(nullptr), 7);
    EXPECT_EQ(goods.GetImage(ChipModel::Find(ChipModel::ID_ATM)), -1);
    for (const auto& [fit, icon] :
         {std::pair{49, 0}, {50, 1}, {99, 1}, {100, -1}, {101, 2}, {299, 3}, {300, 4}})
        EXPECT_EQ(GoodsData::GetCompatiIcon(fit), icon) << fit;
}

// ---- Aircraft and cities

TEST_F(ReckoningTest, ImprovementsOfAnAircraft) {
    AirplaneData model;
    // A model that can't be improved has no steps to divide by, and must still give 0.
    EXPECT_EQ(model.GetImproveRatio(), 0);
    std::tie(model.capacity_, model.capacityMax_, model.capacityImproveMax_) = std::tuple(10, 20, 4);
    // A single step has no way from first to last cost, so it takes the last one: 407, cut to 400.
    std::tie(model.quality_, model.qualityMax_, model.qualityImproveMax_) = std::tuple(5, 9, 1);
    model.capacityCostInit_ = model.qualityCostInit_ = 12;
    model.capacityCostMax_ = model.qualityCostMax_ = 407;
    ItemData::Get(ItemData::ID_PLANE_SEAT_UP).buyNum_ = 2;
    S::SetImproveBonus(2);
    EXPECT_EQ(model.GetImproveQualityCost(), 400);
    EXPECT_EQ(model.GetService(1), 15);
    // Four steps spread the 10 seats between capacity_ and capacityMax_, and two more come from
    // the settings above: after one step 10 + 2.5 + 2, rounded down to 14. Costs run evenly from
    // 12 to 407 and are cut to tens, so the second is 12 + 131.6, cut to 140. Once all is done the
    // cost is 0. The quality's one step makes five in all, hence 20 percent each.
    for (const auto& [seats, cost] : {std::pair{12, 10}, {14, 140}, {17, 270}, {19, 400}, {22, 0}}) {
        EXPECT_EQ(model.GetCapacity(), seats);
        EXPECT_EQ(model.GetImproveCapacityCost(), cost);
        EXPECT_EQ(model.GetImproveRatio(), 20 * model.improveCapacity_);
        model.improveCapacity_++;
    }
}

TEST_F(ReckoningTest, TourismDriftsSlowlyNearItsBounds) {
    CityData city;
    EXPECT_EQ(city.GetTourismRange(), std::pair(1, 5));
    city.tourismBase_ = 100;
    EXPECT_EQ(city.GetTourismRange(), std::pair(85, 115));
    // A day moves tourism by up to 3 either way, but by 1 at most towards a bound that is 7 or
    // less away, and not beyond it. So 92 can fall only to 91, while 93 can fall to 90.
    for (const auto& [from, least, most] :
         {std::tuple{85, 85, 88}, {92, 91, 95}, {93, 90, 96}, {108, 105, 109}}) {
        std::set<int32_t> reached;
        // Starts from the same value each time, so it collects single steps. The many draws are
        // there to meet both ends of the range.
        for (int32_t day = 0; day < 200; day++) {
            city.tourism_ = from;
            city.UpdateTourism();
            reached.insert(city.tourism_);
        }
        EXPECT_EQ(std::pair(*reached.begin(), *reached.rbegin()), std::pair(least, most)) << from;
    }
}

// ---- Customers

TEST_F(ReckoningTest, WalletsAndClaims) {
    const struct {
        int32_t findNo, walletRatio, fans, wallet, stars, text;
    } cases[] = {
        {0, 100, 1, 14'000, 1, 0},    {16, 100, 1, 23'700, 3, 1},  {0, 50, 38, 7'000, 3, 1},
        {64, 100, 48, 30'600, 13, 6}, {640, 1, 1, 10'100, 101, 6},
    };
    Character chara;
    // With -1 the difficulty comes from findNo_. Further down it is set, and the wallet then
    // follows it, though findNo_ stays at 640.
    chara.difficulty_ = -1;
    chara.claimRatio_ = 100;
    chara.moneyRevise_ = 7;
    for (const auto& c : cases) {
        std::tie(chara.findNo_, chara.walletRatio_, chara.repeater_) =
            std::tie(c.findNo, c.walletRatio, c.fans);
        // The 7 of moneyRevise_ is added after the ratio: half a wallet is 7'000 + 7.
        EXPECT_EQ(chara.GetMoney(nullptr), c.wallet + 7) << c.findNo;
        EXPECT_EQ(chara.GetClaimStars(nullptr), c.stars) << c.findNo;
        EXPECT_EQ(chara.GetClaimText(nullptr), Character::CLAIM_TEXT.at(c.text)) << c.findNo;
    }

    chara.walletRatio_ = 100;
    for (const auto& [difficulty, wallet] : {std::pair{u"1.60", 21'500}, {u"2.60", 24'000}}) {
        chara.difficulty_ = velto::teskel::type::FixedFloat::Parse(String(std::u16string_view(difficulty)));
        EXPECT_EQ(chara.GetBaseWallet(nullptr), wallet);
    }

    const game::Human* const nobody = nullptr;
    Character &tycoon = Character::Get(Character::ID_ZENTRIK),
              &balloonist = Character::Get(Character::ID_GORREL);
    // Full wallets for both, so that only the difficulty sets them apart. The hundred repeaters
    // given below are what lifts it from 0.03 to 5.485.
    tycoon.walletRatio_ = balloonist.walletRatio_ = 100;
    EXPECT_FLOAT_EQ(tycoon.GetDifficulty(nobody), 0.03f);
    EXPECT_EQ(tycoon.GetBaseWallet(nobody), 71'500);
    EXPECT_EQ(balloonist.GetBaseWallet(nobody), 28'600);
    tycoon.repeater_ = balloonist.repeater_ = 100;
    EXPECT_NEAR(tycoon.GetDifficulty(nobody), 5.485, 1e-4);
}

TEST_F(ReckoningTest, WhoSpeaks) {
    // Builds an event that first handles money and then has one line of talk for each speaker,
    // using the first records of the talk table. The money call must be passed over in the search
    // for a speaker.
    const auto speakerOf = [](std::initializer_list<int32_t> speakers) {
        std::vector<Ints> calls{Ints::Of({CustomFormula::MONEY, 1})};
        auto line = TalkData::data().begin();
        for (const int32_t speaker : speakers) {
            (*line).chara_ = speaker;
            calls.push_back(Ints::Of({CustomFormula::TALK, (*line).id_}));
            ++line;
        }
        EventData event;
        event.execsScript_ = New<ScriptData>(Ints2::Of(calls));
        return event.GetCharacter();
    };
    // The first speaker above 0 wins, even after a 0. Speaker 0 is taken only if no other is
    // found, and -1 means nobody.
    EXPECT_EQ(speakerOf({-1, 0, 12, 18}), 12);
    EXPECT_EQ(speakerOf({0, -1}), 0);
    EXPECT_EQ(speakerOf({-1}), -1);
    EXPECT_EQ(speakerOf({}), -1);

    const TalkData line;
    EXPECT_FALSE(line.GetChara());
    // A line without a speaker takes the one in the game's state. From 10'000 on the number means
    // a tour, so 10'000 is tour 0, while 3 is a character.
    S::SetTalkChara(10'000);
    EXPECT_EQ(line.GetChara()->Get<TourData>().Get(), TourData::Find(0));
    S::SetTalkChara(3);
    EXPECT_EQ(line.GetChara()->Get<Character>().Get(), Character::Find(3));
}

// ---- Requests

TEST_F(ReckoningTest, CostsOfRequests) {
    QuestData quest;
    quest.cost_ = -1;
    EXPECT_EQ(quest.GetCost(), -1);

    quest.type_ = QuestData::Types::Invest;
    // Eleven investments make find number 10 the last and dearest. Being important doubles the
    // cost, as does a ratio of 200, and a ratio of 0 changes nothing. The cut to thousands comes
    // last: 357'500 is cut to 357'000, but doubled it is 715'000.
    QuestData::invests_.resize(11);
    for (const auto& [found, flags, ratio, cost] :
         {std::tuple<int32_t, int64_t, int32_t, int32_t>{0, 0, 0, 20'000},
          {10, 0, 0, 357'000},
          {10, QuestData::FLAG_IMPORTANT, 0, 715'000},
          {10, 0, 200, 715'000}}) {
        std::tie(quest.findInvestNo_, quest.flag_, quest.costRatio_) = std::tie(found, flags, ratio);
        EXPECT_EQ(quest.GetCost(), cost);
    }

    quest.type_ = QuestData::Types::Invite;
    quest.costRatio_ = 0;
    // The cost of an invitation goes by the difficulty of the guest, who is the target of the
    // condition.
    quest.SetConditionTarget(Character::Find(Character::ID_PUMPKIN));
    for (const auto& [difficulty, cost] : {std::pair{0, 10'000}, {8, 102'000}}) {
        quest.Guest().difficulty_ = difficulty;
        EXPECT_EQ(quest.GetCost(), cost);
    }
}

TEST_F(ReckoningTest, LateInvestmentsHaveACostOfTheirOwnThatNoGameChanges) {
    const auto ratiosAt = [](int32_t month) {
        SetClock({1, month, 0});
        std::vector<int32_t> ratios;
        for (int32_t id = 0; id < 60; id++) {
            QuestData quest;
            quest.id_ = id;
            quest.type_ = QuestData::Types::Invest;
            // Finding the quest is what sets its ratio, so the clock must be set before.
            quest.ChangeState(QuestData::STATE_FINDED);
            ratios.push_back(quest.costRatio_);
        }
        return ratios;
    };
    using namespace testing;
    EXPECT_THAT(ratiosAt(10), Each(0));
    EXPECT_THAT(ratiosAt(11),
                AllOf(Each(AnyOf(50, 200, AllOf(Ge(90), Le(110)))), Contains(50), Contains(200)));
    // Equal lists show that the ratio depends on the id, not on the month or on a draw.
    EXPECT_EQ(ratiosAt(11), ratiosAt(12));
}

// A plain investment adds its two hours; an end in the night moves to 9 o'clock but keeps the
// minutes, so 23:05 becomes 9:05 of the next month. With a finish date of 540, or 9 * 60 minutes,
// it ends at the first 9 o'clock after those hours: a start at 6:30 makes it the same day, one at
// 7 does not.
TEST_F(ReckoningTest, InvestmentsFinishByDay) {
    constexpr int64_t kPublicity = QuestData::FLAG_PUBLICITY;
    const struct {
        int64_t flags;
        int32_t finishDate;
        GameCalender start, finish;  // of two hours
    } cases[] = {
        {0, 540, {1, 4, 6, 30}, {1, 4, 9}},
        {0, 540, {1, 12, 7}, {2, 1, 9}},
        {kPublicity, -1, {1, 4, 5, 20}, {1, 4, 11}},
        {kPublicity, -1, {1, 4, 10}, {1, 5, 9}},
        {kPublicity, -1, {1, 4, 1}, {1, 4, 9}},
        {kPublicity, -1, {1, 4, 20}, {1, 5, 9}},
        {0, -1, {1, 4, 20, 15, 30, 250}, {1, 5, 9, 15, 30, 250}},
        {0, -1, {1, 4, 23, 5}, {1, 5, 9, 5}},
        {0, -1, {1, 4, 12}, {1, 4, 14}},
    };
    QuestData quest;
    for (const auto& c : cases) {
        quest.flag_ = c.flags;
        quest.investFinishDate_ = c.finishDate;
        SetClock(c.start);
        EXPECT_EQ(GameCalender(quest.GetInvestFinishTime(2)).ToString(), c.finish.ToString());
    }

    constexpr int64_t kHour = GameCalender::TIME_HOUR;
    // Whole hours count, plus one, and 24 of them are a month. So 47.5 hours become 48, two
    // months, and 53 become 54, two months and six hours. A time that has run out still reads as
    // one hour.
    EXPECT_EQ(QuestData::GetInvestTimeText(-5, false), Macro::LT(u"<0>時間", 1));
    EXPECT_EQ(QuestData::GetInvestTimeText(47 * kHour / 2, true), Macro::LT(u"<0>ヶ月", 1));
    EXPECT_EQ(QuestData::GetInvestTimeText(95 * kHour / 2, false), Macro::LT(u"<0>ヶ月", 2));
    EXPECT_EQ(QuestData::GetInvestTimeText(53 * kHour, false), Macro::LT(u"<0>ヶ月と<1>時間", u"2\t6"));
    quest.postPeriod_ = 27 * kHour;
    EXPECT_EQ(quest.GetPostPeriodText(), Macro::LT(u"<0>時間", 27));
}

TEST_F(ReckoningTest, TargetsAndRewardsAreNumbers) {
    // The reference is used after a second quest is added, so adding must leave earlier quests
    // where they are.
    QuestData& quest = QuestData::AddRandomQuest();
    EXPECT_EQ(quest.id_, 1000);
    EXPECT_EQ(QuestData::AddRandomQuest().id_, 1001);

    // The number says which table the target is from, and reading and setting it again must give
    // the same number. 5000 is left over for the checks below: it is tour 0, and asking for a
    // character gives null.
    for (const int32_t code : {ChipModel::ID_CAFE, 1000, 2005, 3006, 5000}) {
        quest.conditionTarget_ = code;
        quest.SetConditionTarget(quest.GetConditionTarget()->Get<velto::framework::data::BaseData>().Get());
        EXPECT_EQ(quest.conditionTarget_, code);
    }
    EXPECT_EQ(quest.GetConditionTarget<TourData>(), TourData::Find(0));
    EXPECT_EQ(quest.GetConditionTarget<Character>(), nullptr);
    // A plain number is kept as 4000 plus itself. An unknown range such as 6000 gives null, but -2
    // throws.
    quest.SetConditionTarget(12);
    EXPECT_TRUE(quest.conditionTarget_ == 4012 && *quest.GetConditionTarget() == 12);
    quest.conditionTarget_ = 6000;
    EXPECT_FALSE(quest.GetConditionTarget());
    quest.conditionTarget_ = -2;
    EXPECT_THROW(quest.GetConditionTarget(), velto::framework::data::DataException);

    // For a reward, models start at 1000, so model 3 is 1003. In the script below, 1000 is an
    // area: these codes must not be mixed up.
    quest.SetRewardItem(*ui::DataPack::Make(ChipModel::Get(3), 4));
    EXPECT_EQ(quest.rewardItem_, 1003);
    EXPECT_EQ(quest.GetRewardItem()->Num(), 4);
    EXPECT_EQ(quest.GetRewardText(), ChipModel::Get(3).name_);
    quest.rewardItem_ = -1;
    EXPECT_EQ(quest.GetRewardText(), Macro::LT(u"？？？？"));
    // The reward is still -1; now the text comes from what the script builds.
    quest.inviteSucceed_ = New<ScriptData>(Ints::Of({CustomFormula::BUILD, 1000}));
    EXPECT_EQ(quest.GetRewardText(), ChipArea::Get(0).name_);
}

}  // namespace
}  // namespace tarnwick::data
