// What facilities sell, and what they are fitted with.
#include "game/data/items/GoodsData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "tools/autoplay/good/Chores.h"

namespace tarnwick::autoplay::good {
namespace {

using data::GoodsData;

// The level counts for little, since all goods get better by being sold.
int32_t Worth(const GoodsData& goods, const ChipModel& model) {
    // Affinity multiplies the sum, so goods of quality 10 and level 2 with affinity 3 are worth
    // 36.
    return (goods.quality_ + goods.level_) * goods.GetBuildAffinity(&model);
}

// Gives the found, sellable goods of the model, the worthiest first. The list is shorter than the
// number of slots when too few goods qualify.
std::vector<GoodsData*> BestGoods(const ChipModel& model) {
    auto goods = GoodsData::data().Where([&](const GoodsData& one) {
        return IsFound(one) && data::Holds(model.goods_, one.id_) && !one.Check(GoodsData::FLAG_STOCK);
    });
    // The negated worth puts the highest first, and the stable sort keeps equally worthy goods in
    // the order of the table, so the choice does not waver between calls.
    std::ranges::stable_sort(goods, {}, [&](const GoodsData* one) { return -Worth(*one, model); });
    // Without the minimum, resize would fill a short list up with null pointers, which FillShelves
    // would then follow.
    goods.resize(std::min<size_t>(goods.size(), model.GetGoodsSlotNum()));
    return goods;
}

// The order on the shelves does not matter. With no goods to wish for, all_of is true and the
// facility counts as up to date.
bool IsOutOfDate(const Building& facility) {
    const auto isSold = [&](GoodsData* goods) { return std::ranges::count(facility.goods_, goods) > 0; };
    return !facility.IsWorking() && !std::ranges::all_of(BestGoods(facility.Model()), isSold);
}

void ChooseFacility(Hands& hands, const SubForm& list, const Building& facility) {
    // Compares addresses, since several facilities in the list can share one model.
    hands.Choose(list, RowWhere(list.Rows(), [&](const Value& row) {
                     return row.AsObject<Building>().Get() == &facility;
                 }));
}

// Opens the window with the facility's goods, or with its part.
void OpenSlots(Hands& hands, const Building& facility) {
    constexpr int32_t kSlotsPage = 1;
    const auto models = hands.Open(Menu::ID_FACILITY_LIST, SubForm::TYPE_FACILITY_GROUP_LIST);
    hands.Steer(models->page_, kSlotsPage, "Right");
    hands.Choose(*models, RowOf(*models, facility.ModelId()));
    ChooseFacility(hands, *hands.Await(SubForm::TYPE_FACILITY_LIST), facility);
}

}  // namespace

// Swaps in the goods of BestGoods that are missing. With 4, 7, 9 on the shelves and 7, 9, 12
// wanted, only 12 is missing, and it takes the row of 4.
void FillShelves(Hands& hands) {
    const auto slots = hands.Await(SubForm::TYPE_GOODS_CUSTOM);
    const std::vector<GoodsData*> best = BestGoods(*slots->chipModel_);
    for (const GoodsData* goods : best) {
        if (data::Holds(slots->list1_, goods->id_)) continue;
        hands.Choose(*slots, RowWhere(slots->list1_, [&](int32_t id) {
            return std::ranges::count(best, GoodsData::Find(id)) == 0;
        }));
        const auto choice = hands.Await(SubForm::TYPE_GOODS_SELECT);
        hands.Choose(*choice, RowOf(*choice, goods->id_));
        // The next round reads list1_ again and chooses in this window, so it must be back first.
        hands.Await(SubForm::TYPE_GOODS_CUSTOM);
    }
    // The row after the last goods: with three goods in rows 0 to 2 this is row 3.
    hands.Choose(*slots, slots->list1_.Length());
    hands.Agree();
}

// Serves one facility per call and returns true for it; the others wait for later calls.
bool Restock(Hands& hands) {
    for (const Ref<Building>& facility : Airport().GetBuildings()) {
        const ChipModel& model = facility->Model();
        // Reckons with a swap in every slot, though fewer may be needed: at 500 a swap and three
        // slots, 1500 must be affordable.
        if (!model.HasGoods() || !IsOutOfDate(*facility) ||
            !CanAfford(model.GetGoodsSwapCost() * model.GetGoodsSlotNum()))
            continue;
        OpenSlots(hands, *facility);
        FillShelves(hands);
        return true;
    }
    return false;
}

// Takes the way through the inventory for a first part, and that through the list of facilities for a better
// one, so that both are tried.
bool FitPart(Hands& hands) {
    for (const Ref<game::Parts>& parts : game::Store::GetInstance().GetParts()) {
        const auto facility = Best(Airport().GetBuildings(), [&](const Building& one) {
            const bool fits =
                one.Model().HasParts() && parts->Data()->CheckEquip(one.Model()) && !one.IsWorking();
            // Best passes over a worth of 0, so the 1 keeps a facility without any quality in the
            // running. A part of level 2 suits a facility with none or with level 1, but not one
            // that has level 2.
            return fits && (!one.parts_ || one.parts_->level_ < parts->level_) ? 1 + one.GetTotalQuality()
                                                                               : 0;
        });
        if (!facility) continue;
        // A facility that is not for leisure gets its part through the inventory in either case.
        if ((facility->parts_ || parts->level_ > 1) && IsLeisure(facility->Model())) {
            OpenSlots(hands, *facility);
            const auto choice = hands.Await(SubForm::TYPE_PARTS_SELECT);
            hands.Choose(*choice, RowOf(*choice, *parts));
        } else {
            TakeOut(hands, *parts);
            ChooseFacility(hands, *hands.Await(SubForm::TYPE_FACILITY_EQUIP_LIST), *facility);
        }
        return true;
    }
    return false;
}

}  // namespace tarnwick::autoplay::good
