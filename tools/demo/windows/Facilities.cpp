/*
 * Prepares pictures of the windows about facilities, runways, parts and combinations. The scenes
 * come in two tables, one for the details of a single facility and one for the lists, which
 * FacilityScenes() joins. Small helpers find, fit out or erect a building, and OpenInfo() points
 * the window at it. Nearly all lookups sit inside the functions of the table, because buildings
 * belong to the airport that is loaded just before a scene opens.
 */
#include "game/data/Rules.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/form/play/build/Works.h"
#include "game/game/Parts.h"
#include "game/map/Building.h"
#include "game/map/Demolition.h"
#include "game/map/GameMap.h"
#include "game/map/RunWay.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using data::ChipModel;
using data::CombinationData;
using data::ItemData;
using map::Building;

// The airport must have at least one building of the model, or at() throws.
Building& First(int32_t modelId) {
    return *data::FacilitiesOf(modelId).at(0);
}

// The window is given the map cell on which the building stands, not the building itself.
SubForm& OpenInfo(const Building& facility) {
    SubForm& window = Open(SubForm::TYPE_BUILD_INFO);
    window.mapchip_ = RefTo(&facility.map_().GetMapchip(facility.xi_, facility.yi_));
    return window;
}

std::function<void()> InfoOn(int32_t modelId) {
    return [=] { OpenInfo(First(modelId)); };
}

// Shows a model rather than a building, as only chipModel_ is set. The type is captured by
// reference, so it must outlive the table; callers pass the constants of SubForm, never a
// temporary.
std::function<void()> Of(const SubForm::Id& type, int32_t modelId) {
    return [&type, modelId] { Open(type).chipModel_ = &ChipModel::Get(modelId); };
}

// Fits the first part that the model accepts. Callers use either the building or just its part.
Building& Fitted() {
    Building& facility = First(ChipModel::ID_MASSAGE_CHAIR);
    facility.parts_ = New<game::Parts>(*facility.Model().equipableParts_.at(0), 2);
    return facility;
}

// Just begun, far from the terminal.
Building& Outpost() {
    // The result is still a building site. "facility-site" shows it like that, while
    // "facility-unreachable" completes the work first.
    ChipModel& model = ChipModel::Get(ChipModel::ID_MASSAGE_CHAIR);
    return *form::build::Erect({model, model.frame_, {26, 17}}).Building();
}

void FindCombinations() {
    for (CombinationData& combination : CombinationData::data())
        combination.ChangeState(CombinationData::STATE_FINDED);
}

// Fills every page of the window at once, so that one function serves five scenes that differ in
// their keys.
void OpenBusyCafe() {
    Building& cafe = First(ChipModel::ID_CAFE);
    std::ranges::fill(cafe.combinations_, 1);
    cafe.bestProfit_ = cafe.highestCharge_ = 123'450;
    // The division puts visits 0 to 2 into the first record and 3 to 5 into the second. Visit 4,
    // for example, goes to the second, with customer 4 and the values 4800 and 28.
    for (int32_t i = 0; i < 6; i++)
        cafe.visitorRecord_[i / 3].push_back({-1, data::Character::customers_.at(i)->id_, 1200 * i, 7 * i});
    // Gives each item between 1 and 12 uses: an id of 12 gets 1, an id of 23 gets 12.
    for (const ItemData* item : ItemData::InCategory(data::CategoryData::ID_ITEM))
        cafe.Model().AddItemUseNum(*item, item->id_ % 12 + 1);
    OpenInfo(cafe);
}

Scenes InfoScenes() {
    return {
        {"facility-cafe", OpenBusyCafe, "Up"},
        {"facility-affinity", OpenBusyCafe, "Right"},
        {"facility-neighbours", OpenBusyCafe, "Right Down"},
        {"facility-visits", OpenBusyCafe, "Right Right"},
        {"facility-items", OpenBusyCafe, "Left"},
        {"facility-model", Of(SubForm::TYPE_BUILD_INFO, ChipModel::ID_RESTAURANT)},
        {"facility-fitted",
         [] {
             Building& facility = Fitted();
             SubForm& window = OpenInfo(facility);
             window.equipEffect_ = data::Ints::Of({facility.GetPartsId(), 2, 0});
             window.select_ = 1;
         },
         "", 1},
        {"facility-restocking",
         [] {
             // The work has to start before the window opens; the second lookup finds the same
             // shop again.
             First(ChipModel::ID_GIFT_SHOP).StartWorking(Building::WorkingModes::Upgrade, 200, false);
             OpenInfo(First(ChipModel::ID_GIFT_SHOP));
         }},
        {"facility-site", [] { OpenInfo(Outpost()); }},
        {"facility-unreachable",
         [] {
             Building& facility = Outpost();
             facility.CompleteWorking();
             OpenInfo(facility);
         }},
        {"facility-gate", InfoOn(ChipModel::ID_BOARDING_GATE)},
        {"facility-stand",
         [] {
             // The mood is set on the building first, so the window opens with it.
             First(ChipModel::ID_SPOT).mood_ = 150;
             OpenInfo(First(ChipModel::ID_SPOT));
         }},
        {"facility-bench", InfoOn(ChipModel::ID_BENCH)},
        {"facility-garden", [] { Open(SubForm::TYPE_BUILD_INFO).chipModel_ = ChipModel::gardens_.back(); }},
        {"facility-hangar", InfoOn(ChipModel::ID_HANGAR)},
        {"facility-laboratory", InfoOn(ChipModel::ID_LABO)},
        {"facility-researching",
         [] {
             // Research begins before the laboratory's window opens, which sets this scene apart
             // from "facility-laboratory".
             ItemData::researchItems_.at(0)->StartResearch();
             OpenInfo(First(ChipModel::ID_LABO));
         }},
        {"facility-runway",
         [] { Open(SubForm::TYPE_RUNWAY_INFO).runway_ = data::Game().map_().runways_.at(0); }},
        {"facility-runway-offer",
         [] { Open(SubForm::TYPE_RUNWAY_INFO).chipArea_ = &data::ChipArea::Get(0); }},
    };
}

Scenes ListScenes() {
    const auto fittedAnd = [](const SubForm::Id& type) {
        // The right side of an assignment is evaluated first, so the part is already fitted when
        // the window opens.
        return [&type] { Open(type).parts_ = Fitted().parts_; };
    };
    const auto dictionary = [] {
        FindCombinations();
        Open(SubForm::TYPE_DICTIONARY);
    };
    return {
        {"facilities-groups", Plain(SubForm::TYPE_FACILITY_GROUP_LIST)},
        {"facilities-groups-parts", fittedAnd(SubForm::TYPE_FACILITY_GROUP_LIST), "Right Up"},
        {"facilities-all", Plain(SubForm::TYPE_FACILITY_LIST)},
        {"facilities-takings", Of(SubForm::TYPE_FACILITY_LIST, ChipModel::ID_CAFE), "Right"},
        {"facilities-slots", fittedAnd(SubForm::TYPE_FACILITY_LIST), "Left"},
        {"facilities-for-part", fittedAnd(SubForm::TYPE_FACILITY_EQUIP_LIST)},
        {"facilities-for-part-missing",
         [] {
             // The part is held in a variable, since the facilities torn down below may include
             // the one that carries it.
             const Ref<game::Parts> part = Fitted().parts_;
             // Removes every building of each model that the part fits, which leaves the list
             // nothing to offer.
             for (const int32_t model : part->Data()->facilities_)
                 for (const Ref<Building>& facility : data::FacilitiesOf(model))
                     map::Demolish(facility->map_().GetMapchip(facility->xi_, facility->yi_));
             Open(SubForm::TYPE_FACILITY_EQUIP_LIST).parts_ = part;
         }},
        {"facilities-for-item",
         [] {
             ItemData& item = *ItemData::InCategory(data::CategoryData::ID_ITEM).at(0);
             // Records two uses at the café before the list opens, so it has something to show for
             // this item.
             ChipModel::Get(ChipModel::ID_CAFE).AddItemUseNum(item, 2);
             Open(SubForm::TYPE_ITEM_FACILITY_LIST).item_ = &item;
         },
         "Up"},
        {"facilities-for-item-worth",
         [] {
             SubForm& list = Open(SubForm::TYPE_ITEM_FACILITY_LIST);
             list.item_ = ItemData::InCategory(data::CategoryData::ID_ITEM).at(0);
             // Chooses the page through the field rather than with a key.
             list.page_ = 1;
         }},
        {"dictionary", dictionary, "", 5},
        {"dictionary-last", dictionary, "Left", 5},
        {"dictionary-empty", [] { Open(SubForm::TYPE_DICTIONARY).list1_ = data::Ints(0); }},
    };
}

}  // namespace

Scenes FacilityScenes() {
    // The details come before the lists, and the album keeps this order.
    Scenes scenes = InfoScenes();
    std::ranges::copy(ListScenes(), std::back_inserter(scenes));
    return scenes;
}

}  // namespace tarnwick::demo::windows
