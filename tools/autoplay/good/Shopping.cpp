// The three merchants, and using what they sell.
#include "game/data/items/CategoryData.h"
#include "tools/autoplay/good/Chores.h"
#include "tools/autoplay/good/Layout.h"

namespace tarnwick::autoplay::good {
namespace {

bool IsMaterial(const ItemData& item) {
    return item.category_ == data::CategoryData::ID_ITEM;
}

// In points of quality, for all facilities of the model together.
double Gain(const ItemData& material, const ChipModel& model) {
    constexpr double kMoney = 20, kMood = 0.7;  // worth one point of quality
    // The zero makes BestTarget return null when no leisure facility of any model is placed.
    if (!IsLeisure(model) || model.PlacedNum() == 0) return 0;
    const auto effect = model.GetItemUseEffect(material);
    // Brings money to the scale of quality: 40 more in money counts as 2 points, while other kinds
    // of charge count as they are.
    const double charge =
        model.chargeType_ == ChipModel::ChargeTypes::Money ? effect.ChargeUp / kMoney : effect.ChargeUp;
    // Each further facility adds a quarter: one counts as 1, five count as 2.
    return (effect.QualityUp + charge + effect.MoodUp / kMood) * (3 + model.PlacedNum()) / 4;
}

ChipModel* BestTarget(const ItemData& material) {
    return BestOf<ChipModel>([&](const ChipModel& model) { return Gain(material, model); });
}

// The richer he is, the more he pays for a point of quality.
double Bargain(const ItemData& item) {
    constexpr double kForPoint = 2500;  // while he saves
    // BestOf never picks a worth of 0, so 0 means that he does not buy.
    if (item.saleNum_ < 1 || item.saleShop_ != ItemData::SHOP_PUMPKIN) return 0;
    const int32_t price = item.GetPrice();
    // True becomes a worth of 1, which beats any material that gains less than a point per coin.
    // While there is still room, three times the price must be to spare.
    if (item.id_ == ItemData::ID_LAND_EXPAND) return IsCramped() ? CanAfford(price) : CanSpare(3 * price);
    const ChipModel* target = IsMaterial(item) && CanRisk(price) ? BestTarget(item) : nullptr;
    const double perCoin = target ? Gain(item, *target) / price : 0;
    // While he saves, a gain of 4 for 8000 passes, as 0.0005 * 2500 is 1.25, but for 12000 it
    // gives 0.83 and fails. With 100000 in hand and the price to spare, a point may cost up to
    // 5000.
    return perCoin * (CanSpare(price) ? static_cast<double>(S::Money()) / 20 : kForPoint) > 1 ? perCoin : 0;
}

bool IsWorthHaving(const ChipModel& model) {
    // A unique model counts as new even when it was found before. The check of the stock below
    // keeps him from buying another while one is still unused.
    const bool isNew = !IsFound(model) || model.Check(ChipModel::FLAG_UNIQUE);
    return model.saleNum_ > 0 && model.arrivalCategory_ != -1 && isNew && model.GetStockNum() < 1 &&
           CanRisk(model.GetSalePrice());
}

bool Buy(Hands& hands, const Object& ware) {
    const auto shop = hands.Open(Menu::ID_SHOP, SubForm::TYPE_SHOP);
    hands.Choose(*shop, RowOf(*shop, ware));
    return true;
}

// A seed is taken to the facility, and all else applied from the inventory.
bool Apply(Hands& hands, const ItemData& material) {
    const ChipModel* target = BestTarget(material);
    if (!target) return false;
    // Relies on BestTarget, which returns only models with a placed number other than 0, so that
    // there is a first facility to take.
    const Ref<Building> facility = data::FacilitiesOf(target->id_).front();
    // When the facility is working, the seed goes through the inventory too.
    if (material.Check(ItemData::FLAG_SEED) && !facility->IsWorking()) {
        constexpr int32_t kCommandRow = 0;
        hands.Choose(*Visit(hands, *facility), kCommandRow);
        const auto materials = hands.Await(SubForm::TYPE_USE_ITEM);
        hands.Choose(*materials, RowOf(*materials, material.id_));
    } else {
        TakeOut(hands, material);
        const auto models = hands.Await(SubForm::TYPE_ITEM_FACILITY_LIST);
        hands.Choose(*models, RowOf(*models, target->id_));
    }
    return true;
}

// Returns false without touching the game when the item is of no use now, so that UseItem can try
// the next one.
bool Use(Hands& hands, const ItemData& item) {
    if (IsMaterial(item)) return Apply(hands, item);
    // Both items ask before they take effect, and are left alone once all cities are open or the
    // land cannot grow.
    const bool asks = (item.id_ == ItemData::ID_PHONE && !AppData::CheckAllOpendCity()) ||
                      (item.id_ == ItemData::ID_LAND_EXPAND && Screen().CanExtendLand());
    if (!asks && item.id_ != ItemData::ID_AUB && item.category_ != data::CategoryData::ID_BOX) return false;
    TakeOut(hands, item);
    if (asks) hands.Agree();
    return true;
}

}  // namespace

// Ends with the choice of the row. What opens next depends on the thing, so the caller must await
// that window.
void TakeOut(Hands& hands, const Object& thing) {
    const auto inventory = hands.Open(Menu::ID_STOCK, SubForm::TYPE_STOCK);
    hands.Choose(*inventory, RowOf(*inventory, thing));
}

bool Shop(Hands& hands) {
    if (!AppData::Check(SaveData::FLAG_SHOP) || AppData::IsPurchasePending()) return false;
    // New models go before items, and one call buys one thing at most.
    if (const ChipModel* model = ChipModel::data().FirstWhere(IsWorthHaving)) return Buy(hands, *model);
    const ItemData* item = BestOf<ItemData>(Bargain);
    return item && Buy(hands, *item);
}

bool UseItem(Hands& hands) {
    // Use comes last in the condition because it acts; the first item that it accepts ends the
    // walk.
    for (const ItemData& item : ItemData::data())
        if (item.Check(ItemData::FLAG_INVENTORY) && item.GetStock() > 0 && Use(hands, item)) return true;
    return false;
}

// He saves his medals for the prizes that he can have only once or a few times.
bool SpendMedals(Hands& hands) {
    const ItemData& medal = ItemData::Get(ItemData::ID_MEDAL);
    // Prizes with a limit get 100 on top: one at 30 is worth 130 and beats an unlimited one at
    // 120. Once bought as often as the limit allows, it is worth 0.
    const ItemData* prize = BestOf<ItemData>([](const ItemData& item) {
        if (item.saleShop_ != ItemData::SHOP_MEDAL) return 0;
        return item.saleInfinity_                  ? item.salePriceInit_
               : item.buyNum_ < item.saleNumFirst_ ? 100 + item.salePriceInit_
                                                   : 0;
    });
    // The prize is chosen before its price is compared with the medals, so he buys no cheaper one
    // meanwhile. This is how he saves.
    if (!prize || medal.GetStock() < prize->GetPrice()) return false;
    TakeOut(hands, medal);
    const auto shop = hands.Await(SubForm::TYPE_MEDAL_SHOP);
    hands.Choose(*shop, RowOf(*shop, *prize));
    return true;
}

// Takes the first offer that is not sold out and of which he could pay twice the amount in
// Argi[0]. The window of the sale must be open already.
void Haggle(Hands& hands, const SubForm& sale) {
    const auto& offers = Game().specialSales_;
    const auto offer = std::ranges::find_if(
        offers, [](const auto& one) { return one->Num() > 0 && CanAfford(2 * one->Argi[0]); });
    if (offer == offers.end()) return hands.Press(kBack);
    // The position counts all offers, those passed over included, as the selection runs over the
    // same list.
    hands.Steer(sale.select_, static_cast<int32_t>(offer - offers.begin()), "Right");
    hands.Press(kSelect);
}

}  // namespace tarnwick::autoplay::good
