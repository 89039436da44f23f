// What a facility sells, and what a customer takes of it.
#include <algorithm>

#include "framework/util/VfUtil.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/GoodsData.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using data::GoodsData;
using velto::framework::util::VfUtil;
using GoodsList = std::vector<GoodsData*>;

constexpr int32_t kMeal = GoodsData::DISHCATE_MEAL, kSoup = GoodsData::DISHCATE_SOUP,
                  kDrink = GoodsData::DISHCATE_DRINK, kSweets = GoodsData::DISHCATE_SWEETS;
constexpr float kHungry = 100;

// By offering the goods in this model, the player also learns how well they fit.
Array<int32_t> Offer(ChipModel& model, const GoodsData& goods) {
    model.SetGoodsFind(goods.id_);
    // The order of the columns must match the GINFO_ indices with which the rows are read.
    return Array<int32_t>::Of({goods.id_, goods.GetQuality(&model), goods.GetBuildAffinity(&model), 0});
}

// The order of the courses is the order in which the goods are taken. Only the hungry have a meal
// and soup, while sweets and a drink are in every list.
std::vector<int32_t> Courses(bool atBar, bool hungry) {
    if (atBar) return hungry ? std::vector{kDrink, kMeal, kSoup, kSweets} : std::vector{kDrink, kSweets};
    return hungry ? std::vector{kMeal, kSoup, kSweets, kDrink} : std::vector{kSweets, kDrink};
}

GoodsList OrderMeal(const GoodsList& menu, const std::vector<int32_t>& courses) {
    GoodsList order;
    for (const int32_t course : courses) {
        // A fresh copy for each course, because the other dishes are struck from it. A course that
        // isn't on the menu is left out, so the order may end up empty.
        GoodsList choice = menu;
        std::erase_if(choice, [&](const GoodsData* goods) { return goods->dishCategory_ != course; });
        if (!choice.empty()) order.push_back(ui::Any(choice));
    }
    return order;
}

// The customer may also take what goes well with the first article. The chance is halved each time.
void KeepShopping(const GoodsList& shelf, std::vector<int32_t> weights, GoodsList& basket) {
    // A weight of 80 and an affinity of 150 to the first article make 120. The first round halves
    // that to a chance of 60 in 100, the next to 30.
    for (size_t i = 0; i < shelf.size(); i++)
        weights[i] = weights[i] * basket.front()->GetGoodsAffinity(*shelf[i]) / 100;
    while (true) {
        std::vector<size_t> tempting;
        for (size_t i = 0; i < shelf.size(); i++) {
            weights[i] /= 2;
            // Each article is tried on its own, but only one of the tempting ones is taken in a
            // round. Shopping ends with the first round that tempts to nothing, at the latest when
            // halving has brought all weights to 0.
            if (weights[i] > 0 && VfUtil::Random(100) < weights[i]) tempting.push_back(i);
        }
        if (tempting.empty()) return;
        const size_t taken = ui::Any(tempting);
        basket.push_back(shelf[taken]);
        // No slot is taken twice.
        weights[taken] = 0;
    }
}

GoodsList Buy(const GoodsList& shelf, const ChipModel& model) {
    std::vector<int32_t> weights;
    for (const GoodsData* goods : shelf) {
        const int32_t fit = goods->GetBuildAffinity(&model);
        // What lies above 100 counts double: a fit of 130 weighs 160, while 100 stays 100.
        weights.push_back(fit <= 100 ? fit : 2 * fit - 100);
    }
    const int32_t first = VfUtil::RandomChoice(weights);
    // Nothing was chosen, so the customer leaves without goods.
    if (first == -1) return {};
    GoodsList basket{At(shelf, first)};
    // Keeps KeepShopping from taking the first article again. Facilities that aren't shops sell
    // just this one.
    At(weights, first) = 0;
    if (model.purchaseType_ == ChipModel::PURCHASETYPE_SHOP) KeepShopping(shelf, std::move(weights), basket);
    return basket;
}

}  // namespace

void Building::NeedsResetGoodsSetting() {
    ChipModel& model = Model();
    // With the right number of slots nothing is touched, so repeated calls do no harm to the
    // player's choice.
    if (goods_.Length() == model.GetGoodsSlotNum()) return;
    const Array<GoodsData*> before = std::exchange(goods_, Array<GoodsData*>(model.GetGoodsSlotNum()));
    // From 3 slots to 5, the three goods stay and two slots are empty. From 5 to 3, the last two
    // are dropped.
    std::copy_n(before.begin(), std::min(before.Length(), goods_.Length()), goods_.begin());
    // The default goods come in only if no slot holds any after the copying.
    if (!model.HasGoods() || GetBuildSetting()) return;
    goods_[0] = GoodsData::Find(model.goodsDefault_);
    goodsInfo_ = goods_[0] ? Array<Ints>::Of({Offer(model, *goods_[0])}) : Array<Ints>(0);
}

void Building::SetGoods(std::span<const int32_t> goodsIds) {
    // Checked before anything is changed, so the old goods remain when it throws.
    if (std::ssize(goodsIds) > goods_.Length()) throw ArgumentOutOfRangeException(u"more goods than slots");
    ChipModel& model = Model();
    goodsInfo_ = Array<Ints>(static_cast<int32_t>(goodsIds.size()));
    int32_t quality = 0;
    for (int32_t slot = 0; slot < goodsInfo_.Length(); slot++) {
        goods_[slot] = &GoodsData::Get(At(goodsIds, slot));
        goodsInfo_[slot] = Offer(model, *goods_[slot]);
        quality += goodsInfo_[slot][GINFO_QUALITY];
    }
    // The best sum over all slots is kept in the model, so facilities of the same model share it.
    // It never falls.
    model.bestGoodsQuality_ = std::max(model.bestGoodsQuality_, quality);
}

// Returns null both when nothing is on offer and when the customer takes nothing, so an empty list
// is never returned.
Array<GoodsData*> Building::ChoiseGoods(const Human& human) const {
    GoodsList offered(goods_.begin(), goods_.end());
    std::erase(offered, nullptr);
    if (offered.empty()) return nullptr;

    const ChipModel& model = Model();
    const bool atBar = model.id_ == ChipModel::ID_BAR;
    // The bar is known by its id, whatever its purchase type. Bars and places for meals or drinks
    // serve by courses; elsewhere the choice is weighted by how well the goods fit.
    const bool serves = atBar || model.purchaseType_ == ChipModel::PURCHASETYPE_MEAL ||
                        model.purchaseType_ == ChipModel::PURCHASETYPE_DRINK;
    const GoodsList taken =
        serves ? OrderMeal(offered, Courses(atBar, human.appetite_ >= kHungry)) : Buy(offered, model);
    return taken.empty() ? nullptr : Array<GoodsData*>::Of(taken);
}

// The goods of the first filled slot. Null means that all slots are empty, which
// NeedsResetGoodsSetting uses as its test.
GoodsData* Building::GetBuildSetting() const {
    for (GoodsData* goods : goods_) {
        if (goods) return goods;
    }
    return nullptr;
}

Array<int32_t> Building::GetGoodsInfo(int32_t goodsId) const {
    return goodsInfo_.IsNull() ? nullptr : data::RowOf(goodsInfo_, goodsId);
}

int32_t Building::GetGoodsBonus(int32_t goodsId) const {
    const Ints row = GetGoodsInfo(goodsId);
    // Goods without a row here count as 100.
    return row.IsNull() ? 100 : row[GINFO_BONUS];
}

}  // namespace tarnwick::map
