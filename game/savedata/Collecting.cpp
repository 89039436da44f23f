// What the player's present airport adds to the things that later ones inherit.
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/game/Parts.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/savedata/TakeData.h"
#include "game/ui/AppData.h"

namespace tarnwick::savedata {

using namespace data;

namespace {

// A lower value changes nothing: 5 stays 5 when 3 is offered. That lets Update run again in the
// same game without counting anything twice.
void Raise(int32_t& best, int32_t value) {
    best = std::max(best, value);
}

// Each game adds at most one to what it has inherited, however many the player owns.
void CollectModels(TakeData& take) {
    for (const ChipModel& model : ChipModel::data()) {
        if (!model.acquired_) continue;
        take.models_[model.id_] = true;
        if (!model.Check(ChipModel::FLAG_TAKE)) continue;
        // Pieces placed in the outdoor form belong to the same model, so they count as owned. If
        // there is no such form, they add 0.
        const ChipModel* outdoors = ChipModel::Find(model.outdoorModelId_);
        const int32_t owned =
            model.GetStockNum() + model.PlacedNum() + (outdoors ? outdoors->PlacedNum() : 0);
        // The number must be exceeded, not just reached. With 2 inherited and 5 owned, 3 are
        // carried on; with 2 owned, the old number stays.
        if (owned > model.takeNum_) Raise(take.takeModelNum_[model.id_], model.takeNum_ + 1);
    }
}

void CollectItems(TakeData& take) {
    for (const ItemData& item : ItemData::data()) {
        if (!item.acquired_) continue;
        take.items_[item.id_] = true;
        // Pieces already used count along with those in stock, so using one up doesn't lower the
        // total.
        if (item.Check(ItemData::FLAG_TAKE))
            Raise(take.takeItemNum_[item.id_], item.useNum_ + item.GetStock());
    }
}

void CollectCustomers(TakeData& take) {
    for (const Character* customer : Character::customers_) {
        // This comes before the check for being found, so a prize once won is kept in either case.
        if (customer->clearPrizeAcquired_) take.clearPrize_[customer->id_] = true;
        if (!IsFound(*customer)) continue;
        take.charas_[customer->id_] = true;
        if (customer->CheckNormalCustomer()) Raise(take.bestFans_[customer->id_], customer->repeater_);
    }
}

// Adds to the list and removes nothing. A model gets its entry with its first tried item, and an
// item already in the entry isn't added again, so repeated calls leave no duplicates.
void CollectTriedItems(std::vector<TakeData::TriedItems>& all) {
    for (const ChipModel* model : ChipModel::data().With(ChipModel::FLAG_VISIT)) {
        for (const ItemData* item : ItemData::materials_) {
            if (model->GetItemUseNum(*item) <= 0) continue;
            auto tried = std::ranges::find(all, model->id_, &TakeData::TriedItems::model);
            if (tried == all.end()) tried = all.insert(tried, {model->id_, {}});
            if (std::ranges::count(tried->items, item->id_) == 0) tried->items.push_back(item->id_);
        }
    }
}

void CollectGoods(TakeData& take) {
    const auto facilities = ui::AppData::GetInstance().map_().GetBuildings();
    for (const GoodsData& goods : GoodsData::data()) {
        if (!IsFound(goods)) continue;
        Raise(take.dishLevel_[goods.id_], goods.level_);
        if (!goods.Check(GoodsData::FLAG_STOCK)) continue;
        int64_t held = goods.stock_;
        // Goods lying in the facilities count with the stock: 4 in stock and 3 in facilities make
        // 7. The entries of goods_ are pointers, so the address of the record is what is compared.
        for (const Ref<map::Building>& facility : facilities)
            if (facility->Model().HasGoods()) held += std::ranges::count(facility->goods_, &goods);
        Raise(take.dishStock_[goods.id_], static_cast<int32_t>(held));
    }
}

// A part counts as the parts of the first level that it was made from: two for each further level.
void CollectParts(TakeData& take) {
    // The running total for each kind of part, indexed by its id.
    const TakeData::Counts worth(PartsData::data().Length());
    for (const Ref<game::Parts>& parts : ui::AppData::GetInstance().GetOwnedParts(true)) {
        const PartsData* kind = parts->Data();
        if (!kind) continue;
        Raise(take.partsLevel_[kind->id_], parts->level_);
        // One part of level 3 is worth 1 << 2 = 4 and one of level 1 is worth 1, so both make 5.
        // Raise sees every step of the total, and the last one is the highest. Levels must start
        // at 1, as the shift can't be negative.
        if (kind->Check(PartsData::FLAG_TAKE))
            Raise(take.partsStock_[kind->id_], worth[kind->id_] += 1 << (parts->level_ - 1));
    }
}

}  // namespace

// Merges the present airport into what is already here: flags are only set, and numbers go through
// Raise. MakeRoom must come first, because the steps after it index the arrays by record id.
void TakeData::Update() {
    // A save may have had records that aren't in the tables.
    MakeRoom();
    CollectModels(*this);
    CollectItems(*this);
    CollectCustomers(*this);
    for (const CombinationData& combination : CombinationData::data())
        if (IsFound(combination)) combinations_[combination.id_] = true;
    CollectTriedItems(useItemCheck_);
    for (const AirplaneData& model : AirplaneData::data())
        if (model.acquire_) airplanes_[model.id_] = true;
    Raise(takeBalloon_, AirplaneData::Get(AirplaneData::ID_VELTOBALLOON).takeNum_);
    CollectGoods(*this);
    CollectParts(*this);
}

}  // namespace tarnwick::savedata
