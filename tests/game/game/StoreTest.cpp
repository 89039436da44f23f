/*
 * Puts items and parts into the shared store, takes them out again and looks at the entries that
 * are left. Money goes to the account instead of the stock, while other items and parts lie in one
 * list with the items in front. That order and the counts have to survive a save and a load. The
 * last test needs no store and works out a part's values and prices from its kind, its level and
 * the date.
 */
#include "game/game/Store.h"

#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/ui/DataPack.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::game {
namespace {

using data::ItemData;
using data::PartsData;
using ui::AppData;

class StoreTest : public RulesFixture {
protected:
    StoreTest() { single.flag_ |= ItemData::FLAG_STORE; }

    Store& store = Store::GetInstance();
    ItemData& single = ItemData::Get(ItemData::ID_PHONE);
    PartsData& kind = PartsData::Get(PartsData::ID_CASHLESS);
};

TEST_F(StoreTest, ItemsGoToTheirAccountsOrLieSingly) {
    const int64_t money = S::Money();
    store.Add(ItemData::Get(ItemData::ID_MONEY), 500);
    EXPECT_EQ(store.GetStock(ItemData::Get(ItemData::ID_MONEY)), money + 500);
    EXPECT_EQ(app().recordReports_[AppData::REPORTTERM_YEAR][AppData::REPORTTYPE_IN][AppData::REPORT_ETC],
              500);

    // A negative amount for something that isn't there must not mark it as acquired.
    store.Add(single, -1);
    EXPECT_FALSE(single.acquired_);
    store.Add(single, 3);
    store.Add(Parts(kind, 1));
    EXPECT_EQ(store.GetStock(single), 3);
    // Taking 5 of 3 removes the entry instead of leaving -2, so only the part still counts.
    store.Sub(single, 5);
    EXPECT_EQ(store.GetTotal(), 1);
}

TEST_F(StoreTest, ItemsComeBeforePartsAlsoAfterALoad) {
    store.Add(Parts(kind, 2));
    store.Add(Parts(kind, 1));
    store.Add(Parts(kind, 1));
    store.Add(single, 1);
    // One of the two parts of level 1 goes, which leaves the item, a part of level 1 and one of
    // level 2. The item was added last and still has to come first.
    store.Sub(Parts(kind, 1));
    SaveAndLoad();
    ASSERT_EQ(store.GetTotal(), 3);
    EXPECT_EQ(store.Search(RefTo(&single)), 0);
    EXPECT_EQ(store.stock_[1]->Get<Parts>()->level_, 1);
    EXPECT_EQ(store.Search(store.stock_[2]), 2);
    EXPECT_EQ(app().GetPartsNum(true)[kind.id_][1], 1);
}

TEST_F(StoreTest, ItTakesNoMoreThanASaveCanCount) {
    store.Add(single, Store::kCapacity + 5);
    store.Add(Parts(kind, 1));
    SaveAndLoad();
    EXPECT_EQ(store.GetStock(single), Store::kCapacity);
}

TEST_F(StoreTest, APartGrowsWithItsLevel) {
    kind.qualityUp_ = 10;
    kind.chargeUp_ = 0;
    kind.moodUp_ = 3;
    kind.raiseMax_ = 300;
    kind.priceRatio_ = 150;
    const Parts parts(kind, 2);
    // The outer numbers are the kind's 10 and 3 times the level of 2.
    EXPECT_EQ(parts.GetArguments(), u"20\t4\t6");
    EXPECT_EQ(parts.GetName(), kind.name_ + u"Ⅱ");
    SetTime(1, 5, 7);
    // The product is 187,500, and prices are cut down to full thousands. The later one goes from
    // 487,500 to 487,000 in the same way.
    EXPECT_EQ(parts.GetSpecialSalePrice(), 187'000);  // 50,000, the kind's 150 percent and the level's 250
    SetTime(11, 5, 7);
    EXPECT_EQ(Parts(kind, 1).GetSpecialSalePrice(), 487'000);  // 350,000 have become 325,000
}

}  // namespace
}  // namespace tarnwick::game
