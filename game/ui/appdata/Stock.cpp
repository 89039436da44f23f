// Counts of what the player owns.
#include "framework/util/VfUtil.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::ui {

using data::ChipModel;
using data::ItemData;
using data::PartsData;
using game::Parts;

// Counts the parts, items and facilities that the player owns, anew at each call. The part lists
// start from what lies in the store; parts fitted to buildings are added on request. From them
// come the counts by kind and level, and from those the possible upgrades.
AppData::List<Parts> AppData::GetOwnedParts(bool includeFitted) {
    List<Parts> owned = game::Store::GetInstance().GetParts();
    if (!includeFitted) return owned;
    for (const Ref<map::Building>& facility : map_().GetBuildings())
        if (facility->parts_) owned.push_back(facility->parts_);
    return owned;
}

Array<AppData::Ints> AppData::GetPartsNum(bool includeFitted) {
    const Array<Ints> counts(PartsData::data().Length());
    // Each kind gets as many places as it has levels. Levels start at 1 and places at 0, so a part
    // of level 3 is counted at place 2. The kind's id is the outer index and must be below the
    // number of kinds.
    for (const PartsData& kind : PartsData::data())
        counts[kind.id_] = Ints(kind.levelMax_);
    for (const Ref<Parts>& parts : GetOwnedParts(includeFitted))
        counts[parts->partsId_][parts->level_ - 1]++;
    return counts;
}

// Each pack holds the part that an upgrade would give. Its argument is how many parts the player has to make
// it from.
AppData::List<DataPack> AppData::GetUpgradePartsList(int32_t threshold) {
    const Array<Ints> counts = GetPartsNum(true);
    List<DataPack> upgrades;
    for (const PartsData& kind : PartsData::data()) {
        // Stops before the highest level, from which no upgrade leads.
        for (int32_t level = 1; level < kind.levelMax_; level++) {
            const int32_t count = counts[kind.id_][level - 1];
            // The count must exceed the threshold: with 2, three equal parts are needed. Fitted
            // parts count, too.
            if (count > threshold)
                upgrades.push_back(DataPack::Make(New<Parts>(kind, level + 1), 1, Ints::Of({count})));
        }
    }
    return upgrades;
}

Array<Ref<Parts>> AppData::GetEquipParts(const ChipModel& model) {
    List<Parts> fitted;
    for (const Ref<map::Building>& facility : map_().GetModelList(model.id_))
        if (facility->parts_) fitted.push_back(facility->parts_);
    // Callers get null, not an empty array, when no facility of the model has a part.
    return fitted.empty() ? nullptr : Array<Ref<Parts>>::Of(fitted);
}

// Fitted parts aren't included, since only the store's own list is counted. Items and models count
// only if their flags say so.
int32_t AppData::GetStock() {
    auto count = static_cast<int32_t>(game::Store::GetInstance().GetParts().size());
    for (const ItemData* item : ItemData::data().With(ItemData::FLAG_INVENTORY))
        count += item->GetStock();
    for (const ChipModel* model : ChipModel::data().With(ChipModel::FLAG_UNIQUE))
        if (model->IsStock()) count += model->GetStockNum();
    return count;
}

int32_t AppData::GetStockTotal(const Ints& stock) {
    return stock.IsNull() ? 0 : velto::framework::util::VfUtil::Sum(stock);
}

AppData::Ints AppData::GetAllStock() {
    return Ints(ItemData::data().Length());
}

}  // namespace tarnwick::ui
