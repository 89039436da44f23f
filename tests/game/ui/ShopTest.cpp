// Deliveries, the pedlar's offers, presents, and the points of the examination.
#include "game/component/PopupMessage.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/ui/DataPack.h"
#include "tests/game/game/AgentFixture.h"

namespace tarnwick::ui {
namespace {

using data::ItemData;

class ShopTest : public game::AgentFixture {
protected:
    ShopTest() { app().On(savedata::SaveData::FLAG_SHOP); }
};

TEST_F(ShopTest, WhatIsSoldOutComesBackThoughNotAllAtOnce) {
    const auto materials = ItemData::data().Where([](const ItemData& item) {
        // Seeds are left out because they follow a delivery rule of their own, tested below.
        return item.saleShop_ == ItemData::SHOP_PUMPKIN && !item.Check(ItemData::FLAG_SEED);
    });
    // One delivery brings at most four kinds, so there must be more than four to show that not all
    // come at once.
    ASSERT_GT(materials.size(), 4u);
    for (ItemData* item : materials) {
        // Each material is known to the player but has none left for sale.
        item->acquired_ = true;
        item->SetSaleNum(0, false);
    }
    // The member itself serves as the condition: any count other than 0 is true.
    const auto stocked = [&] { return std::ranges::count_if(materials, &ItemData::saleNum_); };
    ChipModel& onlyAReward = ChipModel::Get(ChipModel::ID_CONTROL_TOWER);
    // The tower is also at 0 but must stay there through all the deliveries.
    onlyAReward.SetSaleNum(0, false);

    app().UpdateShopArrival();
    EXPECT_THAT(stocked(), testing::AllOf(testing::Ge(1), testing::Le(4)));
    EXPECT_EQ(S::ShopArrival(), 1);
    EXPECT_GT(app().popup_->Count(), 0);
    // If each delivery brings back at least one kind, as many more deliveries as there are kinds
    // are enough for all of them.
    for (size_t day = 0; day < materials.size(); day++)
        app().UpdateShopArrival();
    EXPECT_EQ(stocked(), std::ssize(materials));
    EXPECT_EQ(onlyAReward.saleNum_, 0);
}

TEST_F(ShopTest, SeedsComeWithTheThirdDeliveryAndLandPlotByPlot) {
    ItemData &seed = ItemData::Get(ItemData::ID_SEED_QUALITY),
             &land = ItemData::Get(ItemData::ID_LAND_EXPAND);
    seed.SetSaleNum(0, false);
    land.SetSaleNum(0, false);
    // Fixes the random draws, so the three deliveries differ only in how many came before.
    AlwaysDraw(1);
    // The seed stays out twice and comes with the third. The land is there from the first delivery
    // and stays at 1, so no further plot is added while one is unsold.
    for (const int32_t seeds : {0, 0, 1}) {
        app().ArrivalGoods(false, false);
        EXPECT_EQ(seed.saleNum_, seeds);
        EXPECT_EQ(land.saleNum_, 1);
    }
}

TEST_F(ShopTest, ThePedlarHasThreeDifferentOffers) {
    for (ChipModel& model : ChipModel::data())
        model.ChangeState(ChipModel::STATE_FINDED);
    // A high ratio for two of the items makes it likelier that the same one is drawn twice, which
    // is what the test must rule out.
    ItemData::Get(ItemData::ID_AUB).specialSaleRatio_ =
        ItemData::Get(ItemData::ID_GIFT_BOX).specialSaleRatio_ = 100;
    // The offers are drawn by chance, so one sale would prove little.
    for (int32_t sale = 0; sale < 30; sale++) {
        app().MakeSpecialSale();
        // Equal names fall together in a set, so a size of 3 means that no offer is repeated.
        std::set<String> names;
        for (const Ref<DataPack>& offer : app().specialSales_) {
            const auto parts = offer->Get<game::Parts>();
            // Parts give their name through their own GetName; other offers are named by the pack.
            names.insert(parts ? parts->GetName() : offer->Name());
            EXPECT_TRUE(!parts || parts->Data()->sales_);
        }
        EXPECT_EQ(names.size(), 3u);
    }
}

TEST_F(ShopTest, TheFirstPresentIsMoneyAndThenChanceDecides) {
    const auto open = [](int32_t roll) {
        AlwaysDraw(roll);
        return AppData::MakeGiftItem(ItemData::Get(ItemData::ID_GIFT_BOX));
    };
    // The same roll of 99 gives money for the first present and something else for the second, so
    // the first does not depend on the roll.
    EXPECT_EQ(open(99)->Get<ItemData>()->id_, ItemData::ID_MONEY);
    EXPECT_EQ(open(99)->Get<ItemData>()->id_, ItemData::ID_AUB);
    EXPECT_TRUE(open(94)->Get<game::Parts>());
    EXPECT_TRUE(open(75)->Get<ItemData>()->Check(ItemData::FLAG_SEED));
    // A roll of 25 leads to points only once the laboratory flag is on; before that it must give
    // something else.
    EXPECT_NE(open(25)->Get<ItemData>()->id_, ItemData::ID_POINT);
    app().On(savedata::SaveData::FLAG_LABO);
    EXPECT_EQ(open(25)->Get<ItemData>()->id_, ItemData::ID_POINT);
}

TEST_F(ShopTest, AnExaminationCountsTheSecondOfAKindHalfAndStopsAtItsMost) {
    const auto offer = [](int32_t id, int32_t x, int32_t y, int32_t quality) {
        // Only the first of the four subjects gets a ratio, so all the points land in row list 0.
        ChipModel::Get(id).examRatios_ = Array<int32_t>::Of({100, 0, 0, 0});
        return std::pair(Place(id, x, y), quality);
    };
    // All four facilities are placed before the first quality is written, so a later placement
    // cannot disturb a value already set.
    for (const auto& [facility, quality] :
         {offer(ChipModel::ID_VENDOR, 27, 35, 200), offer(ChipModel::ID_VENDOR, 29, 35, 300),
          offer(ChipModel::ID_ATM, 31, 35, 300), offer(ChipModel::ID_BENCH, 34, 35, 200)})
        facility->totalQualityCache_ = quality;

    const AppData::ExamSheet sheet = app().GetExamPoints();
    ASSERT_EQ(sheet.rows[0].size(), 2u);
    // The better vendor counts in full and the other half: 300 + 200 / 2 = 400. The next kind
    // would bring more, but only 100 are left up to the maximum, and the last kind gets no row.
    EXPECT_EQ(sheet.rows[0][0].points, 400);
    EXPECT_EQ(sheet.rows[0][1].points, 100);
    EXPECT_EQ(sheet.points[0], AppData::EXAM_POINT_MAX);
}

}  // namespace
}  // namespace tarnwick::ui
