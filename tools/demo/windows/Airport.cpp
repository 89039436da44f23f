/*
 * Prepares pictures of the windows about the airport as a whole and of single passengers. Rows
 * that share a function differ in the keys pressed afterwards, which turn the same window to
 * another page. The two larger functions first change the loaded game, one by giving a passenger a
 * full record of visits, the other by raising whole data tables to their highest values, and only
 * then open their window.
 */
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using game::Human;

// A passenger who is about to fly, if there is any, and who has already done a lot today.
void OpenPassenger() {
    Ref<Human> chosen;
    for (const Ref<Human>& agent : data::Game().map_().GetObjects<Human>())
        if (agent->type_ == Human::TYPE_CUSTOMER &&
            (!chosen || agent->customerType_ == Human::CustomerTypes::Departure))
            chosen = agent;
    // Adds one entry for each facility that can be visited, on the leader's record rather than the
    // passenger's own, as the two may be different people.
    for (const Ref<map::Building>& facility : data::Game().map_().GetBuildings(data::ChipModel::FLAG_VISIT)) {
        // The reference is filled in before the next emplace_back, which may move the entries.
        map::human::ActionRecord& use = chosen->Leader().actionRecord_.emplace_back(*facility);
        use.Charge = facility->GetTotalCharge();
        use.Satisfaction = facility->GetTotalQuality();
    }
    SubForm& window = Open(SubForm::TYPE_CUSTOMER_INFO);
    window.human_ = chosen;
    window.chara_ = chosen->GetCharacter();
}

// Every table is written directly, before the window opens, so that it counts the finished state.
// The scene then presses the same key as "airport-achievements" and so shows that page with
// everything reached.
void OpenWhenAllIsAchieved() {
    using namespace data;
    for (CityData& city : CityData::data())
        city.friendship_ = city.friendshipMax_;
    for (Character& chara : Character::data())
        chara.repeater_ = Character::REPEATER_MAX;
    for (ChipModel& model : ChipModel::data())
        model.acquired_ = true;
    for (CombinationData& combination : CombinationData::data())
        combination.state_ = CombinationData::STATE_FINDED;
    for (GoodsData& goods : GoodsData::data())
        goods.level_ = GoodsData::LEVEL_MAX;
    for (QuestData& quest : QuestData::data())
        quest.state_ = QuestData::STATE_COMPLETED;
    // Each model has limits of its own, so both improvements are read from the model and not from
    // a constant.
    for (AirplaneData& model : AirplaneData::data()) {
        model.improveCapacity_ = model.capacityImproveMax_;
        model.improveQuality_ = model.qualityImproveMax_;
    }
    Open(SubForm::TYPE_HOTEL_INFO);
}

}  // namespace

Scenes AirportScenes() {
    return {
        {"airport-info", Plain(SubForm::TYPE_HOTEL_INFO)},
        {"airport-books", Plain(SubForm::TYPE_HOTEL_INFO), "Right"},
        {"airport-achievements", Plain(SubForm::TYPE_HOTEL_INFO), "Left"},
        {"airport-perfect", OpenWhenAllIsAchieved, "Left"},
        {"airport-upkeep", Plain(SubForm::TYPE_UPKEEP)},
        {"airport-scenery", Plain(SubForm::TYPE_MOOD_TOP10)},
        {"airport-favourites", Plain(SubForm::TYPE_QUALITY_TOP10), "Up"},
        {"airport-passenger", OpenPassenger},
        {"airport-passenger-log", OpenPassenger, "Right"},
        {"airport-customer",
         [] { Open(SubForm::TYPE_CUSTOMER_INFO).chara_ = data::Character::customers_.at(0); }},
    };
}

}  // namespace tarnwick::demo::windows
