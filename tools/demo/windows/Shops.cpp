/*
 * Prepares the stock, weather and medals that the shop windows show, then opens the window on
 * them. Shop() makes a closure for each mix of stock and weather, while two functions set up the
 * medal shop and the special sale. The data is always changed before the window is opened, so that
 * the window meets the final numbers.
 */
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/ui/DataPack.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using namespace data;

std::function<void()> Shop(int32_t eachLeft, AppData::Weathers weather = AppData::Weathers::Sunny) {
    return [=] {
        for (ItemData& item : ItemData::data())
            item.saleNum_ = item.saleShop_ == ItemData::SHOP_PUMPKIN ? eachLeft : 0;
        for (ChipModel& model : ChipModel::data())
            model.saleNum_ = eachLeft;
        // This can only take models off sale: with 2 left a model keeps its state, with 0 all are
        // off.
        for (AirplaneData& model : AirplaneData::data())
            model.sale_ = model.sale_ && eachLeft > 0;
        S::SetWeather(static_cast<int32_t>(weather));
        Open(SubForm::TYPE_SHOP);
    };
}

void RichInMedals() {
    ItemData::Get(ItemData::ID_MEDAL).stock_ = 999;
    Open(SubForm::TYPE_MEDAL_SHOP);
}

void PartlySoldOut() {
    AppData::GetInstance().MakeSpecialSale();
    // MakeSpecialSale has to come first, as it provides the list whose second entry is emptied
    // here.
    AppData::GetInstance().specialSales_.at(1)->SetNum(0);
    Open(SubForm::TYPE_SPECIAL_SHOP);
}

}  // namespace

Scenes ShopScenes() {
    return {
        {"shop", Shop(2), "Down"},
        {"shop-facilities-in-rain", Shop(12, AppData::Weathers::Rain), "Up"},
        {"shop-bought", Shop(1), "Down Return +5 Down Return", 8},
        {"shop-empty", Shop(0)},
        {"shop-medals", Plain(SubForm::TYPE_MEDAL_SHOP)},
        {"shop-medals-end", RichInMedals, "Up"},
        {"shop-special-sold", PartlySoldOut, "Right"},
        {"shop-special", Plain(SubForm::TYPE_SPECIAL_SHOP)},
        {"shop-special-item", Plain(SubForm::TYPE_SPECIAL_SHOP), "Left"},
    };
}

}  // namespace tarnwick::demo::windows
