/*
 * Keeps the table values of an airline apart from those in play, and answers which colour it flies
 * in, where it comes from and whether it holds a landing slot. OnLoad copies name, code and icon
 * from the row and OnNewGame puts them back, so a change made in one game does not reach the next.
 * The slots belong to the game and hold airline ids, which is why they are searched here.
 */
#include "game/data/flights/AirlineData.h"

#include <algorithm>

#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/flights/CityData.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

std::vector<AirlineData*> AirlineData::companies_;

void AirlineData::OnLoad(DataPointer&) {
    tableName_ = name_;
    tableCode_ = code_;
    tableIcon_ = icon_;
}

void AirlineData::OnLoadAll() {
    companies_ = data().With(FLAG_COMPANY);
}

void AirlineData::OnNewGame() {
    name_ = tableName_;
    code_ = tableCode_;
    icon_ = tableIcon_;
    BeginState(*this, Check(FLAG_INIT_FIND));
    if (Check(FLAG_INIT_SET)) comingEvent_ = true;
}

// An invitation decides first. Any other request falls through to planeColor_, and a planeColor_
// of -1 to color_.
int32_t AirlineData::GetColor(int32_t questId) const {
    if (questId != -1) {
        const QuestData& quest = QuestData::Get(questId);
        if (quest.type_ == QuestData::Types::Invite) return quest.planeColor_;
    }
    return planeColor_ != -1 ? planeColor_ : color_;
}

bool AirlineData::CheckLandingSlot() const {
    return std::ranges::count(Game().landingSlot_, id_) > 0;
}

const CityData& AirlineData::Home() const {
    // A city_ below ID_MY is raised to it, so the lookup ends at the player's city.
    return CityData::Get(std::max(city_, CityData::ID_MY));
}

void AirlineData::Greet() const {
    if (!CheckLandingSlot()) return;
    S::SetTalkChara(chara_);
    ui::AppData::ExecEvent(EventData::ID_CONTRACT_AIRLINE, name_ + u"\t" + Home().name_);
}

// A further guest needs a case here as well as an entry in RANDOM_AIRLINES.
AirlineData::VisitEvents AirlineData::Visit() const {
    using E = EventData;
    switch (id_) {
        case ID_ZENTRIK:
            return {E::ID_ZENTRIK_APPEAR, E::ID_ZENTRIK_LANDING_OK, E::ID_ZENTRIK_LANDING_NG,
                    E::ID_ZENTRIK_COMING, E::ID_ZENTRIK_RETURN};
        case ID_GORREL:
            return {E::ID_GORREL_APPEAR, E::ID_GORREL_LANDING_OK, E::ID_GORREL_LANDING_NG,
                    E::ID_GORREL_COMING, E::ID_GORREL_RETURN};
        case ID_AIRSHIP:
            return {E::ID_AIRSHIP_APPEAR, E::ID_AIRSHIP_LANDING_OK, E::ID_AIRSHIP_LANDING_NG,
                    E::ID_AIRSHIP_COMING, E::ID_AIRSHIP_RETURN};
        default:
            return {};
    }
}

}  // namespace tarnwick::data
