// The windows on facilities, their goods and the airport, played by keys and touches.
#include "game/data/Rules.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/form/GameForm.h"
#include "game/form/windows/goods/Goods.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/ui/DataPack.h"
#include "tests/game/form/windows/WindowFixture.h"

namespace tarnwick::form {
namespace {

using namespace data;
using map::Building;

// The tests share a cafe with two slots for goods, of which the first sells Menu(0) and the second
// is empty. They go through the windows by keys and taps, and then look at the cafe, the money and
// the stock.
class FacilityWindowsTest : public WindowFixture {
protected:
    FacilityWindowsTest() {
        cafe_ = FacilitiesOf(ChipModel::ID_CAFE).at(0);
        // The number of slots belongs to the model and so holds for all its cafes. It is set
        // before the goods, which need the second slot.
        cafe_->Model().goodsSlotNum_ = 2;
        cafe_->NeedsResetGoodsSetting();
        cafe_->goods_[1] = nullptr;
        cafe_->SetGoods(std::array{Menu(0).id_});
    }

    // The index counts the goods that the model can sell, not the slots of the cafe.
    GoodsData& Menu(int32_t index) const { return GoodsData::Get(cafe_->Model().goods_[index]); }
    static Ref<SubForm> Top() { return As<SubForm>(forms().GetTopForm()); }

    Ref<SubForm> OpenInfo(const Building& facility) {
        return Open(SubForm::TYPE_BUILD_INFO, [&](SubForm& w) {
            w.mapchip_ = RefTo(&airport().GetMapchip(facility.xi_, facility.yi_));
        });
    }

    // Begins in the window of the slots, and comes back to it.
    void PutInSlot(int32_t slot, int32_t goodsId) {
        Tap(GameView::ID_SLIST, GameView::VALUE_SELECT | slot);
        ASSERT_TRUE(Shows(SubForm::TYPE_GOODS_SELECT));
        // The list holds the ids of goods, mixed with headings whose values start at kHeading. The
        // cursor must skip those, which is checked at each step. The limit of 50 ends the search
        // when the goods are not in the list.
        for (int32_t tries = 0; tries < 50 && Top()->list1_[Top()->select_] != goodsId; tries++) {
            Keys({"Down"});
            EXPECT_LT(Top()->list1_[Top()->select_], goods::kHeading);
        }
        Keys({"Return"});
        Frames(3);
        ASSERT_EQ(Top()->list1_[slot], goodsId);
    }
    // Each question on the way is answered by Return until no dialog is left on top. Where the
    // change is refused, the window of the slots stays open, and the test sees that for itself.
    void ConfirmSlots() {
        Tap(GameView::ID_DLGCMD, GameView::VALUE_SELECT | 2);
        for (int32_t tries = 0; tries < 30 && Shows(SubForm::TYPE_DIALOG); tries++)
            Keys({"Return"});
        Frames(3);
    }

    Ref<Building> cafe_;
};

// Choosing goods costs nothing yet; the price is taken once, on confirming. IsWorking then stands
// for the shop being shut for the change, and the windows are gone.
TEST_F(FacilityWindowsTest, NewGoodsArePaidOnceAndCloseTheShopForAWhile) {
    const int64_t money = S::Money();
    OpenInfo(*cafe_);
    Keys({"Up", "Return"});
    PutInSlot(1, Menu(1).id_);
    EXPECT_EQ(S::Money(), money);
    ConfirmSlots();
    EXPECT_EQ(S::Money(), money - cafe_->Model().GetGoodsSwapCost());
    EXPECT_EQ(cafe_->goods_[1], &Menu(1));
    EXPECT_TRUE(cafe_->IsWorking());
    EXPECT_FALSE(Top());
}

TEST_F(FacilityWindowsTest, MovingGoodsToAnotherSlotIsFree) {
    const int64_t money = S::Money();
    OpenInfo(*cafe_);
    Tap(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 1);
    // Emptying the only filled slot leaves the cafe with nothing to sell, so the first attempt to
    // confirm must be turned down. With the same goods in the other slot nothing is new, so there
    // is no price and no closing, and the record of the goods isn't doubled.
    PutInSlot(0, goods::kNone);
    ConfirmSlots();
    ASSERT_TRUE(Shows(SubForm::TYPE_GOODS_CUSTOM)) << "it must sell something";
    PutInSlot(1, Menu(0).id_);
    ConfirmSlots();
    EXPECT_TRUE(Shows(SubForm::TYPE_BUILD_INFO));
    EXPECT_EQ(S::Money(), money);
    EXPECT_FALSE(cafe_->IsWorking());
    EXPECT_EQ(cafe_->goods_[1], &Menu(0));
    EXPECT_EQ(cafe_->goodsInfo_.Length(), 1);
}

TEST_F(FacilityWindowsTest, CountedGoodsReturnToTheStockWhenTheChangeCantBePaid) {
    GoodsData& counted = Menu(1);
    // The goods are shared data, so the flag must go back to what it was even if an assertion ends
    // the test early. The old value is captured now, before it is changed.
    const Finally putBack([&, flags = counted.flag_] { counted.flag_ = flags; });
    counted.flag_ |= GoodsData::FLAG_STOCK;
    counted.stock_ = 1;
    S::SetMoney(0);
    OpenInfo(*cafe_);
    Keys({"Up", "Return"});
    PutInSlot(1, counted.id_);
    // The single piece leaves the stock as soon as it is put in the slot, before anything is
    // confirmed. Leaving the window unpaid has to give it back, or it would be lost.
    EXPECT_EQ(counted.stock_, 0);
    ConfirmSlots();
    ASSERT_TRUE(Shows(SubForm::TYPE_GOODS_CUSTOM));
    Keys({"Escape"});
    EXPECT_EQ(counted.stock_, 1);
    EXPECT_EQ(S::Money(), 0);
    EXPECT_EQ(cafe_->goods_[1], nullptr);
}

// Once the presentation runs by itself, frame by frame, and once it is tapped through. Both rounds
// must leave the same records, worked out here a second time from the data.
TEST_F(FacilityWindowsTest, ThePresentationComesToTheSameWhetherWatchedOrTappedThrough) {
    ChipModel& model = cafe_->Model();
    GoodsData &first = Menu(0), &second = Menu(1);
    const Finally putBack([&, pairs = first.goods_, better = model.qualityUp_] {
        first.goods_ = pairs;
        model.qualityUp_ = better;
    });
    // The pair is entered with the first goods only, yet the rate of 150 is expected for both.
    first.goods_ = Ints2::Of({Ints::Of({second.id_, 150})});
    model.qualityUp_ += 7;  // what an item has done to the café is no record of its goods
    for (const bool hurried : {false, true}) {
        // Goods, records and the best quality start afresh in each round, or the second would end
        // at once on the records of the first.
        cafe_->SetGoods(std::array{first.id_, second.id_});
        cafe_->goodsInfo_ = Array<Ints>(0);
        model.bestGoodsQuality_ = 0;
        Open(SubForm::TYPE_GOODS_SETTING_FINISH, [&](SubForm& w) { w.building_ = cafe_; });
        for (int32_t step = 0; step < 1000 && cafe_->goodsInfo_.Length() == 0; step++) {
            hurried ? Tap(GameView::ID_DLGCMD) : Frames();
        }
        if (Top()) Keys({"Return"});
        int32_t gains = 0;
        for (const GoodsData* goods : {&first, &second}) {
            const Ints row = cafe_->GetGoodsInfo(goods->id_);
            // An affinity of 80 becomes 80 * 150 / 100 = 120 per cent. The quality is rounded down
            // but never below 1: a quality of 3 at 30 per cent would be 0 and counts as 1.
            const int32_t percent = goods->GetBuildAffinity(&model) * 150 / 100;
            EXPECT_EQ(row[Building::GINFO_BONUS], percent);
            EXPECT_EQ(row[Building::GINFO_QUALITY],
                      std::max(goods->GetQuality(&model, false) * percent / 100, 1));
            EXPECT_EQ(row[Building::GINFO_AURA], 1);
            gains += row[Building::GINFO_QUALITY];
        }
        // The model keeps the sum of both gains as its best, without the 7 added above.
        EXPECT_EQ(model.bestGoodsQuality_, gains);
        EXPECT_FALSE(Top());
    }
}

TEST_F(FacilityWindowsTest, TheInformationLeadsToItemsAndToParts) {
    const Ref<Building> chair = FacilitiesOf(ChipModel::ID_MASSAGE_CHAIR).at(0);
    chair->parts_ = New<game::Parts>(*chair->Model().equipableParts_.at(0), 1);
    // The stock is counted while one part is already fitted to the chair. The list below counts
    // that one in, so it shows one more.
    const int32_t spare = game::Store::GetInstance().GetStock(*chair->parts_);
    const auto info = OpenInfo(*chair);
    // Left from page 0 goes round to page 3, and the touch button for the next page goes round
    // again to 0.
    Keys({"Left"});
    EXPECT_EQ(info->page_, 3);
    Tap(GameView::ID_PAGE_R);
    Frames(2);
    EXPECT_EQ(info->page_, 0);

    Keys({"Up", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_PARTS_SELECT));
    const auto& rows = Top()->dataList_->List;
    // The first row is empty and names no part. That is why the search below checks a row before
    // it looks into it.
    EXPECT_FALSE(rows.at(0));
    const auto own = std::ranges::find_if(rows, [&](const auto& row) {
        return row && row->template Get<game::Parts>()->Equals(*chair->parts_);
    });
    EXPECT_EQ((*own)->Num(), spare + 1);
    Keys({"Escape", "Down", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_USE_ITEM));
    EXPECT_EQ(Top()->building_, chair);
}

TEST_F(FacilityWindowsTest, ARenamedFacilityTakesTheRecordForScenery) {
    // The record is set to the cafe's own mood, which makes the cafe its holder. The name kept
    // with the record must then follow the new name.
    S::SetBestMood(cafe_->GetMood());
    OpenInfo(*cafe_);
    Soft::KAIMEI.Push();
    Frames(5);
    Play("type Nook");
    Keys({"Return"});
    Frames(5);
    EXPECT_TRUE(cafe_->name_.StartsWith(u"Nook"));
    EXPECT_EQ(S::strBestMood(), cafe_->name_);
    EXPECT_TRUE(Shows(SubForm::TYPE_BUILD_INFO));
}

TEST_F(FacilityWindowsTest, TheTargetsOfAnItemCloseWithTheLastOne) {
    ItemData& item = *ItemData::InCategory(CategoryData::ID_ITEM).at(0);
    // The stock is brought to exactly 2, whatever it was before. After the first use the list must
    // come back, after the second there is nothing left to use and it must close by itself.
    item.SubStock(item.GetStock());
    item.AddStock(2);
    Open(SubForm::TYPE_ITEM_FACILITY_LIST, [&](SubForm& w) { w.item_ = &item; });
    for (const int32_t left : {1, 0}) {
        ASSERT_TRUE(Shows(SubForm::TYPE_ITEM_FACILITY_LIST));
        Keys({"Return"});
        for (int32_t tries = 0; tries < 200 && Shows(SubForm::TYPE_USE_ITEM_EFFECT); tries++)
            Keys({"Return"});
        EXPECT_EQ(item.GetStock(), left);
    }
    EXPECT_FALSE(Shows(SubForm::TYPE_ITEM_FACILITY_LIST));
}

// The information lies on top of the list when the cafe goes. It has to close, as its facility no
// longer exists, while the list stays and loses one row.
TEST_F(FacilityWindowsTest, AFacilityThatIsDemolishedLeavesItsWindows) {
    const auto list = Open(SubForm::TYPE_FACILITY_LIST, [&](SubForm& w) { w.chipModel_ = &cafe_->Model(); });
    const size_t cafes = list->Rows().size();
    OpenInfo(*cafe_);
    airport().Destruct(cafe_->Mapchip());
    Frames(5);
    EXPECT_EQ(Top(), list);
    EXPECT_EQ(list->Rows().size(), cafes - 1);
    // Nothing is expected of these keys but that the list, one row shorter, still copes with them.
    Keys({"Down", "Left", "Escape"});
}

TEST_F(FacilityWindowsTest, TheListsLeadToTheFacility) {
    SetTime(3, 3, 9);  // far from the day's report
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(3);
    Open(SubForm::TYPE_FACILITY_GROUP_LIST);
    Keys({"Return", "Escape"});
    ASSERT_TRUE(Shows(SubForm::TYPE_FACILITY_GROUP_LIST));
    Tap(GameView::ID_SLIST, GameView::VALUE_SELECT | 1);
    const auto firstListed = [] { return Top()->Rows().at(0).AsObject<Building>(); };
    const Ref<Building> listed = firstListed();
    // Choosing a facility closes all the windows and leaves the game's own form holding its
    // square.
    Keys({"Return"});
    Frames(10);
    EXPECT_FALSE(Top());
    EXPECT_EQ(app().frmGame_->catchMapChip_, &listed->Mapchip());

    Open(SubForm::TYPE_HOTEL_INFO);
    Tap(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 3);
    ASSERT_TRUE(Shows(SubForm::TYPE_UPKEEP));
    // The sum over the rows, upkeep times the number placed, must come to the airport's total. A
    // model left out of the list, or listed twice, would show here if it costs anything.
    int32_t upkeep = 0;
    for (const Value& row : Top()->Rows()) {
        const ChipModel& model = ChipModel::Get(row.As<int32_t>());
        upkeep += model.Upkeep() * model.PlacedNum();
    }
    EXPECT_EQ(upkeep, app().GetTotalUpkeep());
    Keys({"Escape", "Up", "Up", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_QUALITY_TOP10));
    EXPECT_EQ(&firstListed()->Model(), &listed->Model());
    Keys({"Return"});
    EXPECT_FALSE(Top());
}

TEST_F(FacilityWindowsTest, TheDictionaryUnmarksOnlyWhatWasSeen) {
    for (CombinationData& combination : CombinationData::data()) {
        combination.state_ = CombinationData::STATE_FINDED;
        // Combination 0 is not marked as new to begin with. One step to the right gets as far as
        // id 2, so 3 must keep its mark.
        combination.new_ = combination.id_ > 0;
    }
    Open(SubForm::TYPE_DICTIONARY);
    Keys({"Right", "Escape"});
    EXPECT_FALSE(CombinationData::Get(1).new_);
    EXPECT_FALSE(CombinationData::Get(2).new_);
    EXPECT_TRUE(CombinationData::Get(3).new_);
}

TEST_F(FacilityWindowsTest, EveryModelCanBeLookedAt) {
    for (ChipModel* model : ChipModel::data().With(ChipModel::FLAG_SELECT)) {
        SCOPED_TRACE(model->id_);
        const Facilities placed = FacilitiesOf(model->id_);
        const auto window = placed.empty()
                                ? Open(SubForm::TYPE_BUILD_INFO, [&](SubForm& w) { w.chipModel_ = model; })
                                : OpenInfo(*placed[0]);
        // A model that is not visited has one page. A visited one has three, and a fourth if it is
        // opened from a facility that stands on the map.
        const int32_t pages = !model->Check(ChipModel::FLAG_VISIT) ? 1 : placed.empty() ? 3 : 4;
        for (int32_t page = 1; page < pages; page++) {
            // Page 0 has been shown on opening, so the loop begins with 1 and lets each page run
            // for a frame.
            window->page_ = page;
            Frames();
        }
        // Each window is closed again, so they don't pile up over all the models.
        window->Pop();
    }
}

}  // namespace
}  // namespace tarnwick::form
