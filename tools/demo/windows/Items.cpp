/*
 * Opens the windows for stock, using items on facilities, and choosing parts. Most openers are
 * built by Holding and Effect, which keep their arguments and do the work when the scene runs.
 * Holding empties the stock and puts back one kind of item, while Effect searches the tables for a
 * facility and item whose effect passes a test. ItemScenes supplies those tests and the keys that
 * lead on from the first window.
 */
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/DataPack.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using namespace data;
using game::Parts;
using Opener = std::function<void()>;

// Stock is kept in three places, the store, the inventory items and the facility models, so all
// three are emptied.
void ThrowAllAway() {
    game::Store::GetInstance().Init();
    for (ItemData* item : ItemData::data().With(ItemData::FLAG_INVENTORY))
        item->stock_ = 0;
    for (ChipModel& model : ChipModel::data())
        model.ClearStock();
}

Opener Holding(int32_t itemId, int32_t count) {
    return [=] {
        // Must come before the count is set, or the clearing could wipe it again.
        ThrowAllAway();
        ItemData::Get(itemId).stock_ = count;
        // A city with a mayor's quest goes back to state 0 together with that quest, so the two
        // agree.
        for (CityData& city : CityData::data())
            if (city.mayorQuest_) city.state_ = city.mayorQuest_->state_ = 0;
        Open(SubForm::TYPE_STOCK);
    };
}

void ChooseItem() {
    SubForm& window = Open(SubForm::TYPE_USE_ITEM);
    std::vector<int32_t> ids;
    for (const ItemData* item : ItemData::InCategory(CategoryData::ID_ITEM))
        ids.push_back(item->id_);
    window.list1_ = Ints::Of(ids);
    window.chipModel_ = &ChipModel::Get(ChipModel::ID_CAFE);
}

// The first item on the first facility whose effect is of that kind.
template <class Test>
Opener Effect(Test isWanted, int32_t earlierUses = 0) {
    // Tries every item on one model before moving to the next. The return ends both loops at the
    // first match, so one window opens at most, and none if nothing matches.
    return [=] {
        for (ChipModel* model : ChipModel::data().With(ChipModel::FLAG_VISIT | ChipModel::FLAG_GARDEN)) {
            for (ItemData* item : ItemData::InCategory(CategoryData::ID_ITEM)) {
                if (!isWanted(model->GetItemUseEffect(*item))) continue;
                // Added after the test, which therefore judges the effect as it was before these
                // uses.
                if (earlierUses > 0) model->AddItemUseNum(*item, earlierUses);
                SubForm& window = Open(SubForm::TYPE_USE_ITEM_EFFECT);
                window.item_ = item;
                window.chipModel_ = model;
                return;
            }
        }
    };
}

void ChooseParts() {
    SubForm& window = Open(SubForm::TYPE_PARTS_SELECT);
    window.building_ = AppData::GetInstance().map_().GetFinishedList(ChipModel::ID_CHECKIN_COUNTER).at(0);
    window.dataList_ = New<ui::DataList>(0);
    // An empty entry takes index 0, so the parts start at index 1.
    window.dataList_->List.emplace_back();
    // The second argument cycles through 1 to 3 by id: id 4 gives 1 + 4 % 3 = 2.
    for (const PartsData& kind : PartsData::data())
        window.dataList_->List.push_back(ui::DataPack::Make(New<Parts>(kind, 1 + kind.id_ % 3), 2));
    // Index 2 is the second kind because of the empty entry, so the table must hold at least two
    // kinds.
    window.parts_ = (*window.dataList_)[2]->Get<Parts>();
}

}  // namespace

Scenes ItemScenes() {
    using Grade = ChipModel::ItemUseEffects;
    // These tests are local, but Effect copies them into its function, so the scenes can outlive
    // this call.
    const auto great = [](auto effect) { return effect.Rating == Grade::Great && effect.ChargeUp > 0; };
    const auto bad = [](auto effect) { return effect.QualityUp < 0; };
    const auto none = [](auto effect) { return effect.Rating == Grade::None && effect.AffinityUp.IsNull(); };
    const auto liked = [](auto effect) { return effect.QualityUp > 0 && !effect.AffinityUp.IsNull(); };
    // Differs from liked in needing a null AffinityUp, so no effect can pass both tests.
    const auto pretty = [](auto effect) {
        return effect.QualityUp > 0 && effect.MoodUp > 0 && effect.AffinityUp.IsNull();
    };
    const auto boost = [] { Open(SubForm::TYPE_USE_AUB).item_ = &ItemData::Get(ItemData::ID_AUB); };
    return {
        {"item-stock", Plain(SubForm::TYPE_STOCK)},
        {"item-stock-last-tab", Plain(SubForm::TYPE_STOCK), "Left"},
        {"item-stock-empty", Holding(ItemData::ID_PHONE, 0)},
        {"item-box", Holding(ItemData::ID_GIFT_BOX, 1), "Return"},
        {"item-boxes", Holding(ItemData::ID_GIFT_BOX, 3), "Return"},
        {"item-boost-unpacked", Holding(ItemData::ID_AUB, 1), "Return", 6},
        {"item-phone-asked", Holding(ItemData::ID_PHONE, 1), "Return"},
        {"item-phone-ringing", Holding(ItemData::ID_PHONE, 1), "Return +20 Return", 25},
        {"item-phone-talking", Holding(ItemData::ID_PHONE, 1), "Return +20 Return", 42},
        {"item-choice", ChooseItem},
        {"item-effect-falling", Effect(great), "", 15},
        {"item-effect-great", Effect(great), "", 42},
        {"item-effect-rolling", Effect(great), "", 80},
        {"item-effect-again", Effect(great, 1), "", 110},
        {"item-effect-bad", Effect(bad, 1), "", 110},
        {"item-effect-none", Effect(none, 1), "", 60},
        {"item-effect-affinity-told", Effect(liked), "+110 Return", 22},
        {"item-effect-affinity", Effect(liked), "+110 Return", 70},
        {"item-effect-mood", Effect(pretty), "+110 Return", 70},
        {"item-boost-told", boost, "", 14},
        {"item-boost", boost, "", 70},
        {"item-parts", ChooseParts},
    };
}

}  // namespace tarnwick::demo::windows
