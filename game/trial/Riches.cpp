/*
 * Gives a running game plenty of everything, so that each menu has something to show. Enrich pays
 * in money and points and sets the rank, then the helpers switch on the menus and go through the
 * data tables to reveal, stock or offer their entries. Amounts are added to what is there, so a
 * second call gives them again.
 */
#include "game/S.h"
#include "game/component/PopupMessage.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/trial/ModelAirport.h"
#include "game/ui/AppData.h"

namespace tarnwick::trial {

using namespace data;
using savedata::SaveData;

namespace {

constexpr int32_t kOfEach = 3;

void OpenMenus() {
    ui::AppData::On(SaveData::FLAG_FAIR | SaveData::FLAG_SHOP | SaveData::FLAG_THIEF |
                    SaveData::FLAG_PARTS_UPGRADE | SaveData::FLAG_PLANE_SHOP | SaveData::FLAG_FLIGHT_PLAN |
                    SaveData::FLAG_EXAMINATION | SaveData::FLAG_INTERNATIONAL | SaveData::FLAG_POMMOSHOP |
                    SaveData::FLAG_AWARD | SaveData::FLAG_QUEST | SaveData::FLAG_LABO |
                    SaveData::FLAG_RANKUP | SaveData::FLAG_CHART | SaveData::FLAG_PLANE_IMPROVE);
}

void FindFacilities() {
    for (ChipModel& model : ChipModel::data()) {
        // Models with a negative category are left as they were.
        if (model.buildCategory_ < 0) continue;
        model.ChangeState(ChipModel::STATE_FINDED);
        // A unique facility is also put on sale, but only once.
        if (model.Check(ChipModel::FLAG_UNIQUE)) model.AddSale(1, false);
    }
    for (ChipArea& area : ChipArea::data())
        area.ChangeState(ChipArea::STATE_FINDED);
}

void FillStore() {
    for (ItemData& item : ItemData::data()) {
        if (item.category_ == CategoryData::ID_RESEARCH) item.Find();
        // The tests are independent, so one item can get three in stock and three more on sale.
        // Medals are stocked even without the inventory flag.
        if (item.Check(ItemData::FLAG_INVENTORY) || item.id_ == ItemData::ID_MEDAL) item.AddStock(kOfEach);
        if (item.CheckCategory(CategoryData::FLAG_SALE) && item.GetPrice() > 0) item.AddSale(kOfEach, false);
    }
    for (GoodsData& goods : GoodsData::data()) {
        goods.ChangeState(GoodsData::STATE_FINDED);
        if (goods.Check(GoodsData::FLAG_STOCK)) goods.stock_ += kOfEach;
    }
    for (PartsData& kind : PartsData::data()) {
        kind.ChangeState(PartsData::STATE_FINDED);
        // Parts are objects of their own rather than a count, so three are made of each kind.
        for (int32_t i = 0; i < kOfEach; i++)
            game::Store::GetInstance().Add(game::Parts(kind, 1));
    }
}

void OfferAircraft() {
    for (AirplaneData& model : AirplaneData::data()) {
        // Models without this flag are neither revealed nor sold.
        if (!model.Check(AirplaneData::FLAG_COLOR)) continue;
        model.ChangeState(AirplaneData::STATE_FINDED);
        model.sale_ = true;
    }
}

// A fair can only be posted with its plan.
void PostRequests() {
    constexpr int32_t kEvery = 3;
    for (QuestData& quest : QuestData::data()) {
        // All early requests, and of the later ones those whose id divides by three, such as 30
        // and 33 but not 31.
        const bool isWanted = quest.id_ % kEvery == 0 || quest.id_ <= QuestData::ID_QUALITY_CAMPAIGN;
        if (isWanted && quest.id_ != QuestData::ID_FAIR) quest.ChangeState(QuestData::STATE_FINDED);
    }
}

}  // namespace

void ModelAirport::Enrich() {
    constexpr int64_t kMoney = 2'000'000, kPoints = 900;
    constexpr int32_t kRank = 4;
    Game().AddMoney(kMoney, ui::AppData::REPORT_ETC);
    ui::AppData::AddPoint(kPoints);
    S::SetRank(kRank);
    OpenMenus();
    FindFacilities();
    FillStore();
    OfferAircraft();
    PostRequests();
    // Comes last, so that messages from the steps above don't pile up on the screen.
    Game().popup_->Clear();
}

}  // namespace tarnwick::trial
