/*
 * Turns what a tour meets into events for the player. Tourism::Play calls Tell for an open story,
 * and CelebrateGoal for the goal. Tell announces a customer, offers a quest or runs a script;
 * CelebrateGoal passes the city's gifts to the mayor's event, then checks whether enough cities
 * are friends for the international request. Neither marks anything as done: Play completes the
 * story, and the goal's flag is set when the course is laid out.
 */
#include "game/game/tours/Stories.h"

#include "game/S.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Store.h"
#include "game/ui/AppData.h"

namespace tarnwick::game::stories {

using data::Character;
using data::CityData;
using data::EventData;
using data::Ints;
using data::ItemData;
using data::QuestData;
using ui::AppData;

namespace {

void Offer(const QuestData& quest) {
    // A quest whose complete script names a known airline is presented by that airline's
    // character, any other by its client.
    const int32_t airlineId = data::ArgumentOf(quest.completeScript_, formula::CustomFormula::AIRLINE);
    if (const data::AirlineData* airline = data::AirlineData::Find(airlineId)) {
        S::SetTalkChara(airline->chara_);
        AppData::ExecEvent(EventData::ID_TOUR_NEW_AIRLINE,
                           airline->name_ + u"\t" + CityData::Get(airline->city_).name_,
                           Ints::Of({quest.id_}));
        return;
    }
    const Character& client = Character::Get(quest.client_);
    AppData::ExecEvent(client, EventData::ID_TOUR_NEW_QUEST, client.name_, Ints::Of({quest.id_}));
}

// A telephone calls one mayor. Another telephone is only useful if more mayors can still be called, in the
// country or abroad, than the player has telephones.
bool NeedsPhone(bool national) {
    const auto uncalled = CityData::data().Where([&](const CityData& city) {
        return city.state_ == CityData::STATE_UNFINDED && city.Check(CityData::FLAG_NATIONAL) == national &&
               city.mayorQuest_ && city.mayorQuest_->state_ == QuestData::STATE_UNFINDED;
    });
    // Three uncalled mayors and two telephones need another; two and two don't.
    return std::ssize(uncalled) > Store::GetInstance().GetStock(ItemData::Get(ItemData::ID_PHONE));
}

// Flattens the gifts into pairs of id and number. A needless telephone becomes three ID_AUB:
// {ID_PHONE, 1}, {7, 2} gives {ID_AUB, 3, 7, 2}.
Ints GoalGifts(const CityData& city) {
    constexpr int32_t kInPlaceOfPhone = 3;
    std::vector<int32_t> gifts;
    for (const Ints& gift : city.goalItems_) {
        if (gift[0] == ItemData::ID_PHONE && !NeedsPhone(city.Check(CityData::FLAG_NATIONAL))) {
            gifts.insert(gifts.end(), {ItemData::ID_AUB, kInPlaceOfPhone});
        } else {
            gifts.insert(gifts.end(), {gift[0], gift[1]});
        }
    }
    return Ints::Of(gifts);
}

}  // namespace

void Tell(const data::CityEvent& story) {
    // The first that is set wins: a character before a quest, a quest before the script.
    if (story.chara_ != -1) {
        const Character& chara = Character::Get(story.chara_);
        AppData::ExecEvent(chara, EventData::ID_TOUR_NEW_CUSTOMER, chara.name_, Ints::Of({chara.id_}));
    } else if (story.questId_ != -1) {
        Offer(QuestData::Get(story.questId_));
    } else {
        AppData::ExecuteScript(story.script_);
    }
}

void CelebrateGoal(const CityData& city, int32_t eventId) {
    S::SetTalkChara(city.mayor_);
    AppData::ExecEvent(eventId, nullptr, GoalGifts(city));

    constexpr size_t kFriendsForTheWorld = 3;
    // goalEvent_ is set when a course is laid out, so this city counts itself, and one whose bus
    // is still on the way counts too.
    const auto friends = CityData::data().Where(
        [](const CityData& other) { return other.Check(CityData::FLAG_NATIONAL) && other.goalEvent_; });
    if (city.Check(CityData::FLAG_NATIONAL) && friends.size() >= kFriendsForTheWorld)
        AppData::TryExecEvent(EventData::ID_REQUEST_INTERNATIONAL);
}

}  // namespace tarnwick::game::stories
