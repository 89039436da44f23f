/*
 * Opens the windows that announce something new: facilities, customers, requests, aircraft, goods,
 * airlines and guests. Most helpers take an argument and return a function, so tables are searched
 * and objects made when the scene runs, not while NoticeScenes builds its list. The subject
 * reaches the window through a field of the SubForm that Open returns, and which field is filled
 * depends on the window.
 */
#include "framework/component/WorldComponent.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/Parts.h"
#include "game/game/flights/Airplane.h"
#include "game/map/GameMap.h"
#include "game/ui/DataPack.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using namespace data;
using game::Human;
using Opener = std::function<void()>;

// Which table the id belongs to depends on the type: callers pass a character's id for a customer,
// and an airline's plane_ for a plane.
Ref<Human> NewAgent(int32_t type, int32_t id) {
    return New<Human>(RefTo(&AppData::GetInstance().map_()), type, id);
}

Opener NewFacility(int32_t id, int32_t count) {
    return [=] { Open(SubForm::TYPE_NEW_BUILD).data_ = ui::DataPack::Make(ChipModel::Get(id), count); };
}

template <class Test>
Opener NewCustomer(Test test) {
    return [=] {
        // The result of FirstWhere is used unchecked, so at least one character must pass the
        // test.
        Open(SubForm::TYPE_NEW_CUSTOMER).list1_ = Ints::Of({Character::data().FirstWhere(test)->id_});
    };
}

Opener NewRequest(int32_t id) {
    return [=] { Open(SubForm::TYPE_NEW_QUEST).list1_ = Ints::Of({id}); };
}

Opener Improved(int32_t way) {
    return [=] {
        SubForm& window = Open(SubForm::TYPE_PLANE_IMPROVE_FINISH);
        // Points at the shared record, so the two improvement values below are written into the
        // table itself.
        window.planeData_ = &AirplaneData::Get(2);
        window.planeData_->improveCapacity_ = window.planeData_->improveQuality_ = 1;
        // Both values are 1 whichever way is chosen; this argument alone tells the seats scene (0)
        // from the comfort scene (1).
        window.arg1_ = way;
    };
}

Opener OfAirline(const SubForm::Id& type) {
    // The Id is held by reference and must outlive the function. Index 1 needs at least two
    // companies.
    return [&type] { Open(type).airline_ = AirlineData::companies_.at(1); };
}

Opener Invited(QuestData::Types type) {
    return [=] {
        const auto guest = NewAgent(Human::TYPE_CUSTOMER, Character::customers_.at(0)->id_);
        // Takes the first quest of the wanted type, so the table must have one. The window opens
        // after this, once the guest is complete.
        guest->inviteQuestId_ =
            QuestData::data().FirstWhere([=](auto& one) { return one.type_ == type; })->id_;
        Open(SubForm::TYPE_INVITE_COMING).human_ = guest;
    };
}

Opener Delivered(int32_t modelId) {
    return [=] {
        // RegistAirplane acts on AppData and not just on the window, so running this scene also
        // changes the game's state.
        Open(SubForm::TYPE_PLANE_GET).airplane_ =
            AppData::GetInstance().RegistAirplane(AirplaneData::Get(modelId), AirlineData::My());
    };
}

void FirstVisit() {
    Open(SubForm::TYPE_CUSTOMER_COMING).human_ =
        NewAgent(Human::TYPE_CUSTOMER, Character::customers_.at(3)->id_);
}

void StarVisit() {
    SubForm& window = Open(SubForm::TYPE_CUSTOMER_COMING);
    // Set before human_, because the next line reads the plane from window.airline_.
    window.airline_ = &AirlineData::Get(AirlineData::ID_ZENTRIK);
    window.human_ = NewAgent(Human::TYPE_PLANE, window.airline_->plane_);
    window.list1_ = Ints::Of({Character::ID_ZENTRIK, Character::ID_ZENTRIK_PILOT});
}

}  // namespace

Scenes NoticeScenes() {
    const auto runway = [] { Open(SubForm::TYPE_NEW_BUILD).data_ = ui::DataPack::Make(ChipArea::Get(0)); };
    const auto goods = [] { Open(SubForm::TYPE_NEW_GOODS).goods_ = &GoodsData::Get(GoodsData::ID_WINE); };
    const auto parts = [] {
        Open(SubForm::TYPE_NEW_PARTS).parts_ = New<game::Parts>(PartsData::Get(PartsData::ID_CASHLESS), 1);
    };
    const auto sale = [] { Open(SubForm::TYPE_NEW_SALE).item_ = &ItemData::Get(ItemData::ID_LAND_EXPAND); };
    // The lambda puts off reading nationalMayors_ until the scene runs; calling NewRequest
    // directly in the list would read it while the list is built. The last parentheses run the
    // opener that NewRequest returns.
    const auto mayor = [] { NewRequest(QuestData::nationalMayors_.at(0)->id_)(); };
    // The customer scenes split on city_: above 0 for the general one and exactly -1 for the local
    // one, so a character with city_ 0 suits neither. The mayor and party scenes go by a flag
    // alone.
    return {
        {"notice-facility", NewFacility(ChipModel::ID_CAFE, 1)},
        {"notice-facility-large", NewFacility(ChipModel::ID_PARKING, 1)},
        {"notice-facility-count", NewFacility(ChipModel::ID_VENDOR, 3)},
        {"notice-runway", runway},
        {"notice-customer",
         NewCustomer([](auto& one) { return one.CheckNormalCustomer() && one.city_ > 0; })},
        {"notice-customer-local",
         NewCustomer([](auto& one) { return one.CheckNormalCustomer() && one.city_ == -1; })},
        {"notice-customer-mayor", NewCustomer([](auto& one) { return one.Check(Character::FLAG_MAYOR); })},
        {"notice-customer-party", NewCustomer([](auto& one) { return one.Check(Character::FLAG_GROUP); })},
        {"notice-visitor", FirstVisit},
        {"notice-visitor-star", StarVisit},
        {"notice-aircraft", Delivered(1)},
        {"notice-aircraft-balloon", Delivered(AirplaneData::ID_VELTOBALLOON)},
        {"notice-aircraft-large", Delivered(6)},
        {"notice-seats", Improved(0)},
        {"notice-comfort", Improved(1)},
        {"notice-request", NewRequest(QuestData::ID_LANDOWNER)},
        {"notice-request-mayor", mayor},
        {"notice-goods", goods},
        {"notice-parts", parts},
        {"notice-sale", sale},
        {"notice-airline", OfAirline(SubForm::TYPE_NEW_AIRLINE)},
        {"notice-contract", OfAirline(SubForm::TYPE_AIRLINE_CONTRACT)},
        {"notice-tour", Invited(QuestData::Types::Tour)},
        {"notice-tour-counted", Invited(QuestData::Types::Tour), "+20 Return", 250},
        {"notice-guest", Invited(QuestData::Types::Invite)},
        {"notice-guest-counting", Invited(QuestData::Types::Invite), "+20 Return +12 Return", 12},
    };
}

}  // namespace tarnwick::demo::windows
