/*
 * Opens the goods windows, either for a café that stands in the world or for a gift shop model
 * without a building. StockedCafe chooses and sets the café's goods, and both the slot window and
 * the result window rely on it.
 */
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/GoodsData.h"
#include "game/map/Building.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using data::ChipModel;
using data::GoodsData;

// With three slots, the first two of which go together if any of its goods do.
Ref<map::Building> StockedCafe() {
    // Needs at least one café in the world.
    const Ref<map::Building> cafe = data::FacilitiesOf(ChipModel::ID_CAFE).at(0);
    ChipModel& model = cafe->Model();
    model.goodsSlotNum_ = 3;
    cafe->NeedsResetGoodsSetting();
    // Sorting a copy leaves the order of the model's own goods alone. The copy must hold at least
    // three ids for first(3) below.
    std::vector<int32_t> menu(model.goods_.begin(), model.goods_.end());
    std::ranges::stable_sort(menu.begin() + 1, menu.end(), {}, [first = menu.at(0)](int32_t id) {
        // Negated to put the highest affinity first: 0, 2, 1 become 0, -2, -1 and sort as 2, 1, 0.
        // Ties keep their menu order.
        return -GoodsData::Get(first).GetGoodsAffinity(GoodsData::Get(id));
    });
    cafe->SetGoods(std::span(menu).first(3));
    return cafe;
}

void OpenSlots() {
    SubForm& window = Open(SubForm::TYPE_GOODS_CUSTOM);
    window.building_ = StockedCafe();
    window.chipModel_ = &window.building_->Model();
}

void OpenGoodsResult() {
    // The right side of an assignment runs first, so the café is stocked before this window opens.
    Open(SubForm::TYPE_GOODS_SETTING_FINISH).building_ = StockedCafe();
}

}  // namespace

Scenes GoodsScenes() {
    const auto newShop = [] {
        Open(SubForm::TYPE_GOODS_CUSTOM).chipModel_ = &ChipModel::Get(ChipModel::ID_GIFT_SHOP);
    };
    return {
        {"goods-slots", OpenSlots},
        {"goods-slots-new", newShop, "Up"},
        {"goods-choice", OpenSlots, "Return"},
        {"goods-choice-shop", newShop, "Return"},
        {"goods-result-first", OpenGoodsResult, "", 30},
        {"goods-result-pair", OpenGoodsResult, "Return Return Return", 8},
        {"goods-result-done", OpenGoodsResult, "", 500},
        {"goods-result-list", OpenGoodsResult, "+500 Down"},
        {"goods-level",
         [] { Open(SubForm::TYPE_GOODS_LEVELUP).goods_ = &GoodsData::Get(GoodsData::ID_SANDWICH); }, "", 80},
    };
}

}  // namespace tarnwick::demo::windows
