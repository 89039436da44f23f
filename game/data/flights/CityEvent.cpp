#include "game/data/flights/CityEvent.h"

#include "game/data/flights/AirlineData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"

namespace tarnwick::data {

// The character that the tour meets: the one in the table, or else the client of the request. If the request
// brings an airline, it is the airline's character.
Character* CityEvent::GetCharacter() const {
    if (chara_ != -1) return &Character::Get(chara_);
    if (questId_ == -1) return nullptr;
    const QuestData& quest = QuestData::Get(questId_);
    const int32_t airline = ArgumentOf(quest.completeScript_, formula::CustomFormula::AIRLINE);
    return Character::Find(airline != -1 ? AirlineData::Get(airline).chara_ : quest.client_);
}

}  // namespace tarnwick::data
