// Mood, affinity, prices, purchases, visitors and tips, by examples that were worked out by hand.
#include "base/Finally.h"
#include "framework/world/Camera.h"
#include "game/component/PopupMessage.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/CustomerZone.h"
#include "game/game/Parts.h"
#include "game/map/building/grounds/Spot.h"
#include "game/map/effect/MyEffect.h"
#include "game/ui/Fukidashi.h"
#include "tests/game/map/facility/FacilityFixture.h"

namespace tarnwick::map {
namespace {

using component::PopupMessage;
using ui::Fukidashi;

// The helpers write straight into facilities, models and goods, so a test fixes its inputs and
// leaves only the rule itself to be worked out by the game.
class FacilityRulesTest : public FacilityFixture {
protected:
    // Sets the mood to the model's own plus the given amount, so Above(vendor, 40) asks for the
    // bonus of 40 points over the model, whatever the model starts with. The building is returned
    // so that the query can follow in the same expression.
    static Building& Above(const Ref<Building>& facility, int32_t mood) {
        facility->mood_ = facility->Model().mood_ + mood;
        return *facility;
    }
    static void Remove(const Ref<Building>& facility) { airport().Destruct(facility->Mapchip()); }
    // A change of mood is told only where the camera can see it, so a test that expects a
    // fukidashi has to centre the view first.
    static void LookAt(const Building& facility) {
        app().world_->Camera().SetCenter(PointF(facility.GetCenter()));
    }
    // The first goods of the table, made to fit the model so well.
    static GoodsData* Stock(int32_t nth, const ChipModel& model, int32_t fit, int32_t category = -1) {
        // This edits the shared table entry and not a copy. A second call with the same number
        // changes the goods wherever they are already on sale. Emptying goods_ removes any pairing
        // with other goods, so a basket depends on the fit alone until a test adds pairs.
        GoodsData& goods = GoodsData::Get(nth);
        goods.facilities_ = Array<Ints>::Of({Ints::Of({model.id_, 0, fit})});
        goods.goods_ = Array<Ints>(0);
        goods.dishCategory_ = category;
        return &goods;
    }
};

TEST_F(FacilityRulesTest, AGardenGivesItsShareAndAtLeastOneFromAMoodOfTwo) {
    const auto vendor = Place(ChipModel::ID_VENDOR, 21, kLawn);
    const int32_t alone = vendor->GetMood();
    struct Case {
        int32_t mood, range, distance, gain;
    };
    // The gains agree with mood * (range - distance + 1) / range. A mood of 30 with range 2 gives
    // 30 at distance 1, 15 at distance 2 and nothing at 3. At the edge of range 10 a mood of 4
    // would come to 0.4 and is lifted to 1, while a mood of 1 stays at 0.
    for (const Case c : {Case{1, 10, 10, 0}, {4, 10, 10, 1}, {30, 2, 2, 15}, {30, 2, 1, 30}, {30, 2, 3, 0}}) {
        const auto garden = Place(Garden(c.mood, c.range).id_, 21 + c.distance, kLawn);
        EXPECT_EQ(vendor->GetMood() - alone, c.gain) << c.mood << " at " << c.distance;
        // Taking the garden away has to give back exactly what it added. That also returns the
        // vendor to the same base for the next case.
        Remove(garden);
        EXPECT_EQ(vendor->GetMood(), alone);
    }
}

TEST_F(FacilityRulesTest, EveryPlantIsFeltAcrossAGangway) {
    const auto vendor = Place(ChipModel::ID_VENDOR, 31, 35);
    const int32_t alone = vendor->GetMood();
    for (const ChipModel* plant : ChipModel::gardens_) {
        if (!plant->Check(ChipModel::FLAG_INDOOR) || plant->type_ == ChipModel::TYPE_BENCH) continue;
        // A plant one cell wide goes to x 33, which leaves column 32 free beside the vendor at 31.
        // A wider plant is moved on by its extra width.
        const auto placed = Place(plant->id_, 32 + plant->sizeWidth_, 35);
        EXPECT_GT(vendor->GetMood(), alone) << plant->name_.ToUtf8();
        Remove(placed);
    }
}

TEST_F(FacilityRulesTest, WhatIsFeltEverywhereCountsOnceWhereItIsAlsoNear) {
    const auto vendor = Place(ChipModel::ID_VENDOR, 21, kLawn);
    const int32_t alone = vendor->GetMood();
    // With range 1 the gardens at 20 and 22 reach the vendor at 21 by nearness, and the one at 40
    // can only be felt through the list for the whole airport.
    ChipModel& model = Garden(20, 1);
    model.moodAllRange_ = true;
    ChipModel::allRangeMoods_.push_back(&model);
    // The list is static, so the entry must be taken off again, or later tests would feel this
    // garden everywhere.
    const Finally restore([] { ChipModel::allRangeMoods_.pop_back(); });
    for (const int32_t x : {20, 22, 40})
        Place(model.id_, x, kLawn);
    // All three give 10 + 8 + 6 to the airport. The two beside it give 20 each, in place of the 6 and the 8.
    EXPECT_EQ(vendor->GetMood() - alone, 2 * 20 + 10);
}

TEST_F(FacilityRulesTest, AChangeOfMoodIsToldInSightAndASpotGrowsWithIt) {
    const auto vendor = Place(ChipModel::ID_VENDOR, 21, kLawn);
    vendor->Model().mood_ = 12;
    vendor->mood_ = 0;
    LookAt(*vendor);
    // The stored mood of 0 is far below the model's 12, yet an update with true takes in that rise
    // without showing MOOD_UP.
    vendor->UpdateMood(true);
    EXPECT_NE(vendor->GetFukidashiId(), Fukidashi::MOOD_UP);
    const auto garden = Place(Garden(3, 1).id_, 22, kLawn);
    EXPECT_EQ(vendor->GetFukidashiId(), Fukidashi::MOOD_UP);
    // Clearing the fukidashi lets the check after the next change see only what that change has
    // shown.
    vendor->SetFukidashi(-1, 0, 0);

    ChipModel::Get(ChipModel::ID_SPOT).mood_ = 6;
    const auto spot = Place(ChipModel::ID_SPOT, 36, 30);
    // The camera is now at the spot, so the vendor loses its garden out of view and has to stay
    // silent.
    LookAt(*spot);
    Remove(garden);
    EXPECT_EQ(vendor->GetFukidashiId(), -1);

    // The growth checked below means something only if the spot starts at the lowest step, so the
    // test stops here otherwise.
    ASSERT_EQ(spot->GetExtension<building::Spot>()->GetGrade(), 1);
    Await(data::EventData::ID_SPOT_TRACTOR);
    // Effects from earlier steps may still be running, so the count is compared with this one and
    // not with zero.
    const int32_t effects = airport().GetObjects<effect::MyEffect>().Length();
    // One planter beside the spot sets off the whole chain at once: the EVOLUTION fukidashi, one
    // new effect, the event and the notice that S::SpotEvent counts.
    Place(kPlanter, 37, 30);
    EXPECT_EQ(spot->GetFukidashiId(), Fukidashi::EVOLUTION);
    EXPECT_EQ(airport().GetObjects<effect::MyEffect>().Length(), effects + 1);
    EXPECT_TRUE(app().CheckAlreadyEvent(data::EventData::ID_SPOT_TRACTOR));
    EXPECT_EQ(S::SpotEvent(), 1);
}

TEST_F(FacilityRulesTest, ASeatTellsOnlyOfTrueChanges) {
    for (const int32_t model : {ChipModel::ID_SOFA, ChipModel::ID_BENCH}) {
        // The garden stands before the seat does, so the seat has a mood to lose when the garden
        // goes.
        const auto garden = Place(Garden(3, 1).id_, 22, kLawn);
        const auto seat = Place(model, 21, kLawn);
        LookAt(*seat);
        seat->SetFukidashi(-1, 0, 0);
        // Building at x 40 changes the map but not the mood of a seat at 21, so nothing may be
        // told.
        Place(ChipModel::ID_VENDOR, 40, kLawn);
        EXPECT_EQ(seat->GetFukidashiId(), -1) << model << ": an edit far away";
        Remove(garden);
        EXPECT_EQ(seat->GetFukidashiId(), Fukidashi::MOOD_DOWN) << model;
        Remove(seat);
    }
}

TEST_F(FacilityRulesTest, MoodRaisesChargeQualityAndHealingLessAndLess) {
    const auto vendor = Place(ChipModel::ID_VENDOR, 21, kLawn), spot = Place(ChipModel::ID_SPOT, 36, 30);
    const auto bench = InHall(ChipModel::ID_BENCH);
    EXPECT_EQ(Above(vendor, 40).GetEnviromentBonus(), 40);
    // Of 140 points only 120 count here, while 40 count in full.
    EXPECT_EQ(Above(vendor, 140).GetEnviromentBonus(), 120);
    EXPECT_EQ(Above(spot, 30).GetEnviromentBonus(), 100);
    EXPECT_EQ(Above(spot, 50).GetEnviromentBonus(), 125);

    ChipModel& model = vendor->Model();
    model.chargeType_ = ChipModel::ChargeTypes::Money;
    // With no base charge the percentage part is zero, and only the fixed part of the bonus shows.
    model.charge_ = spot->Model().charge_ = 0;
    EXPECT_EQ(Above(vendor, 45).GetChargeBonus(), 370);
    EXPECT_EQ(Above(vendor, 90).GetChargeBonus(), 550);
    EXPECT_EQ(Above(vendor, -3).GetChargeBonus(), -30);
    EXPECT_EQ(Above(spot, 45).GetChargeBonus(), 300);
    model.charge_ = 1000;
    // 375 and 450, which is 45 % of 1000, make 825. It is given as 820, just as 375 alone came out
    // as 370 above.
    EXPECT_EQ(Above(vendor, 45).GetTotalCharge(), 1000 + 820);  // 375 and 45 %

    model.chargeType_ = ChipModel::ChargeTypes::Point;
    // Points grow far more slowly than money: 45 of mood brings 370 in money and 10 in points.
    model.charge_ = 0;
    EXPECT_EQ(Above(vendor, 20).GetChargeBonus(), 5);
    EXPECT_EQ(Above(vendor, 45).GetChargeBonus(), 10);
    EXPECT_EQ(Above(vendor, 90).GetChargeBonus(), 13);

    EXPECT_EQ(Building::GetQualityBonus(20, 5, 65, 10), 27);
    EXPECT_EQ(Above(bench, 3).GetHealBonus(), 6);
    EXPECT_EQ(Above(bench, 8).GetHealBonus(), 13);
    // The vendor still has a mood of 90 above its model, but it heals nobody, so a good mood adds
    // nothing.
    EXPECT_EQ(vendor->GetHealBonus(), 0);
}

TEST_F(FacilityRulesTest, APartAddsItsPercentages) {
    const auto chair = InHall(ChipModel::ID_MASSAGE_CHAIR);
    ChipModel& model = chair->Model();
    model.charge_ = 200;
    model.quality_ = 20;
    data::PartsData& kind = *data::PartsData::data().begin();
    kind.qualityUp_ = 25, kind.chargeUp_ = 15, kind.inspiUp_ = 10, kind.moodUp_ = 4;
    chair->parts_ = New<game::Parts>(kind, 1);
    // The total quality is cached. Setting the cache to -1 makes the next call work it out from
    // the fields written here.
    Above(chair, 6).totalQualityCache_ = -1;

    // The mood is 6 from Above and 4 from the part. In whole numbers 20, 5 and the 10 % make 27, a
    // quarter of that is 6, and the total is 38.
    EXPECT_EQ(chair->GetTotalQuality(), 27 + 6 + 5);  // 20, half of 10 mood, 10 %; then a quarter, and 5
    model.chargeType_ = ChipModel::ChargeTypes::Money;
    // 15 % of 200 is 30. The mood above the model plays no part in GetCharge, and in points the
    // same part adds only 22.
    EXPECT_EQ(chair->GetCharge(), 230);
    model.chargeType_ = ChipModel::ChargeTypes::Point;
    EXPECT_EQ(chair->GetCharge(), 222);
}

TEST_F(FacilityRulesTest, NeighboursAndGoodsRaiseAnAffinityAndAGroupHasTheMean) {
    data::CombinationData& pair = *data::CombinationData::data().begin();
    pair.facilities_ = Ints::Of({ChipModel::ID_VENDOR});
    pair.aroundFacility_ = Ints::Of({ChipModel::ID_POST});
    pair.affinity_ = Ints::Of({23, 9, -40, 0, 0, 0, 30});
    // The pair must still be undiscovered, because the popup counted below tells of its discovery.
    pair.state_ = data::CombinationData::STATE_UNFINDED;
    ChipModel& model = ChipModel::Get(ChipModel::ID_VENDOR);
    model.combinations_ = Array<Ints>::Of({Ints::Of({pair.id_, 0})});
    model.customerZoneAffinity_ = Ints::Of({35, 19, 10, 10, 10, 10, 10});
    const auto vendor = Place(model.id_, 21, kLawn);
    vendor->goods_ = Array<GoodsData*>(1);

    PopupMessage::ClearAll();
    const auto post = Place(ChipModel::ID_POST, 22 + ChipModel::Get(ChipModel::ID_POST).sizeWidth_, kLawn);
    // The bonus is smaller than the pair's value where the model's affinity is already high: 23 on
    // top of 35 gives 15, and 9 on 19 gives 5. On a base of 10 the full 30 is added, and a loss is
    // taken whole.
    EXPECT_THAT(vendor->affinityBonus_.Span(), ElementsAre(15, 5, -40, 0, 0, 0, 30));
    EXPECT_EQ(PopupMessage::Count(), 1);
    // These ranks fit one step for five points: 19 + 5 is 24 and gives 4. 10 - 40 is below zero
    // and gives 0.
    EXPECT_EQ(vendor->GetAffinityRank(1), 4);
    EXPECT_EQ(vendor->GetAffinityRank(2), 0);
    vendor->goods_[0] = Stock(0, model, 100);
    vendor->goods_[0]->affinity_ = Ints::Of({2, 0, 0, 3, 0, 0, 0});
    // 35 + 15 is 50, already rank 10, and the 2 of the goods can't lift it further. Zone 3 has 10
    // points, which is rank 2, and the goods add 3.
    EXPECT_EQ(vendor->GetAffinityRank(0), 10);
    EXPECT_EQ(vendor->GetAffinityRank(3), 5);

    const auto family = Customer();
    data::Character &adult = SomeCustomer(1), &child = SomeCustomer(2);
    adult.customerZone_ = 3, adult.physique_ = data::Character::Physiques::Normal;
    child.customerZone_ = 0, child.physique_ = data::Character::Physiques::Child;
    family->groupChara_ = {{*family, adult}, {*family, child}};
    // The child belongs to zone 0 with rank 10, which counts as 8 here. The adult's zone 3 has
    // rank 5, and the mean of 13 / 2 is cut to 6.
    EXPECT_EQ(vendor->GetAffinityRank(*family), (8 + 5) / 2);
    EXPECT_EQ(vendor->GetAffinityBonus(*family), 120);

    Remove(post);
    EXPECT_THAT(vendor->affinityBonus_.Span(), testing::Each(0));
}

TEST_F(FacilityRulesTest, DinersOrderByTheirAppetiteAndShoppersByWhatFits) {
    const auto guest = Customer();
    const auto restaurant = InHall(ChipModel::ID_RESTAURANT);
    GoodsData* drink = Stock(0, restaurant->Model(), 100, GoodsData::DISHCATE_DRINK);
    GoodsData* soup = Stock(1, restaurant->Model(), 100, GoodsData::DISHCATE_SOUP);
    GoodsData* meal = Stock(2, restaurant->Model(), 100, GoodsData::DISHCATE_MEAL);
    // The empty slot in the middle must be passed over without ending the menu.
    restaurant->goods_ = Array<GoodsData*>::Of({drink, nullptr, soup, meal});
    guest->appetite_ = 99.5f;
    EXPECT_THAT(restaurant->ChoiseGoods(*guest).Span(), ElementsAre(drink));
    // Below 100 the guest only drinks, and from exactly 100 a full meal is ordered.
    guest->appetite_ = 100;
    EXPECT_THAT(restaurant->ChoiseGoods(*guest).Span(), ElementsAre(meal, soup, drink));
    const auto menu = restaurant->goods_.Clone();
    const auto bar = InHall(ChipModel::ID_BAR);
    bar->goods_ = menu;
    // The goods name only the restaurant as their facility, and the bar serves them all the same.
    // It puts the drink first.
    EXPECT_THAT(bar->ChoiseGoods(*guest).Span(), ElementsAre(drink, meal, soup));

    const auto shop = InHall(ChipModel::ID_GIFT_SHOP);
    const ChipModel& model = shop->Model();
    // These are the same three table entries as the dishes above. Stock now ties them to the shop
    // and sets their category back to -1.
    shop->goods_ = Array<GoodsData*>::Of({Stock(0, model, 150), Stock(1, model, 100), Stock(2, model, -1)});
    std::map<const GoodsData*, int32_t> sold;
    for (int32_t i = 0; i < 3000; i++) {
        const auto basket = shop->ChoiseGoods(*guest);
        ASSERT_EQ(basket.Length(), 1);
        sold[basket[0]]++;
    }
    // The better fit sells twice as often, not 3 to 2 as 150 and 100 would suggest. The standard
    // deviation of 3000 such draws is about 26, so a margin of 100 leaves room for chance.
    EXPECT_NEAR(sold[shop->goods_[0]], 2000, 100);
    EXPECT_EQ(sold[shop->goods_[2]], 0);

    // Twice as good a match as usual, so even half the chance is certain.
    shop->goods_[0]->goods_ = Array<Ints>::Of({Ints::Of({shop->goods_[1]->id_, 200})});
    // Each of the two names the other, so the basket has both whichever is drawn first.
    shop->goods_[1]->goods_ = Array<Ints>::Of({Ints::Of({shop->goods_[0]->id_, 200})});
    EXPECT_EQ(shop->ChoiseGoods(*guest).Length(), 2);
    shop->goods_ = Array<GoodsData*>::Of({shop->goods_[2]});
    // Goods with a fit of -1 can't be chosen, and an order without goods is a null array, not an
    // empty one.
    EXPECT_TRUE(shop->ChoiseGoods(*guest).IsNull());
}

TEST_F(FacilityRulesTest, PaymentAndVerdictMeetAcrossTheMorningAndABusyDayStillSaves) {
    const auto guest = Customer();
    const auto cafe = InHall(ChipModel::ID_CAFE);
    SetTime(2, 1, 4, 59);
    // A -1 stands for the half that isn't known yet: here the verdict, and in the next call the
    // payment.
    cafe->AddVisitorRecord(*guest, 300, -1);
    SetTime(2, 1, 5, 1);
    cafe->AddVisitorRecord(*guest, -1, 200);
    ASSERT_EQ(cafe->GetVisitorRecordNum(), 1);
    // The verdict joins the open record of the old month at index 11, though it comes after the
    // turn of the month. Records begun from then on go to index 0.
    EXPECT_EQ(cafe->visitorRecord_[11].at(0).money_, 300);
    EXPECT_EQ(cafe->visitorRecord_[11].at(0).satisfaction_, 200);

    // Payment and verdict come together here, so each call makes a record of its own.
    for (int32_t money = 1; money <= 130; money++)
        cafe->AddVisitorRecord(*guest, money, 1);
    cafe->RemoveVisitorRecord(12);
    SaveAndLoad();
    const auto loaded = airport().GetBuildingFromLocation(34, 37);
    // Of the 130 visits 127 come back after loading, newest first, so the front one paid 130. The
    // satisfaction of 200 comes back as 127.
    EXPECT_EQ(loaded->GetVisitorRecordNum(), 127);
    EXPECT_EQ(loaded->visitorRecord_[0].front().money_, 130);
    EXPECT_EQ(loaded->highestSatisfaction_, 127);
    // The profit is a sum of its own: 300 + 8515 = 8815. It keeps the visits that were dropped and
    // the month whose records were removed.
    EXPECT_EQ(loaded->thisMonthProfit_, 300 + 130 * 131 / 2);
}

TEST_F(FacilityRulesTest, TipsArePickedUpOneByOneUnderOnePopup) {
    const auto cafe = InHall(ChipModel::ID_CAFE);
    data::ItemData& seed = data::ItemData::Get(data::ItemData::ID_SEED_QUALITY);
    const int32_t stock = seed.GetStock();
    // Without a tip waiting, PickTip has to answer false and leave the stock alone.
    EXPECT_FALSE(cafe->PickTip());
    PopupMessage::ClearAll();
    cafe->AddTip(seed);
    cafe->AddTip(seed);
    EXPECT_TRUE(cafe->PickTip());
    EXPECT_TRUE(cafe->CheckTip());
    EXPECT_TRUE(cafe->PickTip());
    EXPECT_FALSE(cafe->CheckTip());
    EXPECT_EQ(seed.GetStock(), stock + 2);
    // Two tips were taken one after the other, yet the second pick adds no popup.
    EXPECT_EQ(PopupMessage::Count(), 1);
}

}  // namespace
}  // namespace tarnwick::map
