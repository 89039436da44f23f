/*
 * Prepares pictures of the city list, of tours and of sightseeing flights that come home. For
 * tours, OpenForTour() opens a window and ties it to a quest, its tour and a plane; the functions
 * that use it then change those shared objects through the window's pointers. Sightseeing goes the
 * other way round, with a result built by hand and attached to the plane before the window opens.
 * Several rows share a function and differ only in keys or in the frames that pass before the
 * picture.
 */
#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/flights/Airplane.h"
#include "game/game/tours/TourismResult.h"
#include "game/ui/DataPack.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using namespace data;
using game::Human;

void ListCities() {
    FindAllCities();
    // Every fourth resident stays unfound, for example ids 4 and 8, so the list has both kinds.
    for (Character* resident : Character::residents_)
        resident->state_ = resident->id_ % 4 == 0 ? Character::STATE_UNFINDED : Character::STATE_FINDED;
    Open(SubForm::TYPE_CITY_LIST);
}

// Takes the first quest of the tour type. The tour is read from that quest, so the quest must be
// set first.
SubForm& OpenForTour(const SubForm::Id& type) {
    SubForm& window = Open(type);
    window.quest_ = QuestData::data().FirstWhere(
        [](const QuestData& one) { return one.type_ == QuestData::Types::Tour; });
    window.tour_ = &window.quest_->Tour();
    window.airplane_ = AppData::GetInstance().airplanes_.at(0);
    return window;
}

// Changes only the state of the cities; unlike FindAllCities(), it leaves friendship as it was
// loaded.
void ChooseDestination() {
    for (CityData& city : CityData::data())
        city.state_ = CityData::STATE_FINDED;
    OpenForTour(SubForm::TYPE_TOUR_CITY_SELECT);
}

void TakeOff() {
    const SubForm& window = OpenForTour(SubForm::TYPE_TOUR_AIRPLANE_BONUS);
    // Both values start well below their maximum of 100, which leaves room for a bonus to raise
    // them.
    window.tour_->satisfaction_ = Array<int32_t>::Of({20, 30});
    window.tour_->satisfactionMax_ = Array<int32_t>::Of({100, 100});
    // The crew is replaced by the members of the tour, so that plane and tour name the same
    // people.
    window.airplane_->crews_.clear();
    for (const auto& member : window.tour_->members_)
        window.airplane_->crews_.push_back(member[TourData::kMember]);
}

// The members of the group are people who are at the airport.
void ComeHome(int32_t percent) {
    const SubForm& window = OpenForTour(SubForm::TYPE_TOUR_RESULT);
    S::SetChallengeQuest(window.quest_->id_);
    int32_t wanted = window.tour_->members_.Length();
    for (const Ref<Human>& agent : AppData::GetInstance().world_->GetObjects<Human>()) {
        // Members are handed out from last to first: with three, the first customer found gets
        // index 2 and the third index 0. Then wanted is 0 and the remaining people are left alone.
        if (agent->type_ != Human::TYPE_CUSTOMER || wanted == 0) continue;
        agent->charaId_ = window.tour_->members_[--wanted][TourData::kMember];
        agent->inviteQuestId_ = window.quest_->id_;
        // Multiplies before dividing, as these are whole numbers: 50 * 60 / 100 is 30, while 60 /
        // 100 alone would be 0.
        agent->inviteSatisfaction_ = agent->GetInviteSatisfactionMax() * percent / 100;
    }
}

void BringSouvenirs() {
    constexpr int32_t kMembers = 18;  // the largest aircraft, full
    const auto result = New<game::TourismResult>();
    result->city_ = CityData::ID_NEIGHBOUR;
    // One assignment sets both, so the points of the result and the city's friendship agree.
    result->points_ = CityData::Get(result->city_).friendship_ = 30;
    result->members_.assign(Character::customers_.begin(), Character::customers_.begin() + kMembers);
    result->pickItems_ = {ui::DataPack::Make(ItemData::Get(ItemData::ID_MONEY), 12'000),
                          ui::DataPack::Make(ItemData::Get(ItemData::ID_MEDAL), 2),
                          ui::DataPack::Make(ChipModel::Get(ChipModel::ID_CHECKIN_COUNTER))};
    // Adds two more finds to the three above, five in all.
    for (const int32_t id : {ItemData::ID_PHONE, ItemData::ID_FLYER})
        result->pickItems_.push_back(ui::DataPack::Make(ItemData::Get(id)));
    const auto plane = AppData::GetInstance().airplanes_.at(0);
    plane->tourResult_ = result;
    Open(SubForm::TYPE_TOURISM_RESULT).airplane_ = plane;
}

}  // namespace

void FindAllCities() {
    for (CityData& city : CityData::data()) {
        city.state_ = CityData::STATE_FINDED;
        // Spreads friendship over three levels by id: for a maximum of 100, the remainders 0, 1
        // and 2 give 33, 66 and 100.
        city.friendship_ = city.friendshipMax_ * (city.id_ % 3 + 1) / 3;
    }
}

Scenes CityScenes() {
    return {
        {"cities-list", ListCities},
        {"cities-home", ListCities, "Return"},
        {"cities-info", ListCities, "Down Return"},
        {"cities-info-crowded", ListCities, "Up Up Return"},
        {"cities-info-last", ListCities, "Up Return"},
        {"cities-tour-destination", ChooseDestination, "Up"},
        {"cities-tour-bonus", TakeOff, "", 48},
        {"cities-tour-bonus-done", TakeOff, "", 150},
        {"cities-tour-result", [] { ComeHome(100); }, "", 60},
        {"cities-tour-success", [] { ComeHome(100); }, "", 450},
        {"cities-tour-failure", [] { ComeHome(60); }, "", 450},
        {"cities-sightseeing", BringSouvenirs, "", 25},
        {"cities-sightseeing-done", BringSouvenirs, "", 80},
        {"cities-sightseeing-finds", BringSouvenirs, "+80 Return"},
    };
}

}  // namespace tarnwick::demo::windows
