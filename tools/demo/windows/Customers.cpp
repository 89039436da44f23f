/*
 * Prepares pictures of the customer list and of the inspection of a suspect. The list is filled by
 * giving every customer values derived from the id, so the pictures vary by row yet are the same
 * in each run. An inspection takes someone who is at the airport or lets a group appear there, and
 * the keys and frames of the scene decide how far it has gone.
 */
#include "framework/component/WorldComponent.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/game/Human.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

SubForm& OpenList() {
    FindAllCustomers();
    return Open(SubForm::TYPE_CUSTOMER_LIST);
}

std::function<void()> Inspection(bool ofThief) {
    return [ofThief] {
        SubForm& window = Open(SubForm::TYPE_THIEF_INFO);
        // Each customer overwrites the one before, so the last one found is inspected.
        for (const auto& agent : AppData::GetInstance().world_->GetObjects<game::Human>())
            if (agent->type_ == game::Human::TYPE_CUSTOMER) window.human_ = agent;
        window.human_->thief_ = ofThief;
    };
}

void InspectGroup() {
    for (data::Character* group : data::Character::customers_) {
        // Looks for the first group of three or more; smaller ones are passed over.
        if (group->group_.Length() < 3) continue;
        Open(SubForm::TYPE_THIEF_INFO).human_ = AppData::GetInstance().AppearGuest(group);
        return;
    }
}

void OpenEmptyList() {
    for (data::Character* customer : data::Character::customers_)
        customer->state_ = data::Character::STATE_UNFINDED;
    Open(SubForm::TYPE_CUSTOMER_LIST);
}

}  // namespace

void FindAllCustomers() {
    for (data::Character* customer : data::Character::customers_) {
        customer->ChangeState(data::Character::STATE_FINDED);
        customer->new_ = customer->id_ % 4 == 0;
        // Scatters the values over 0 to 100, so that neighbours in the list differ: ids 1, 2 and 3
        // give 37, 74 and 10.
        customer->repeater_ = customer->id_ * 37 % 101;
        // Satisfaction goes up in fifths of the customer's own maximum: id 7 gets two fifths, id
        // 10 none.
        customer->satisfaction_ = customer->GetSatisfactionMax() * (customer->id_ % 5) / 5;
    }
}

Scenes CustomerScenes() {
    return {
        {"roster", OpenList, "Down"},
        {"roster-end", OpenList, "Up"},
        {"roster-milestones", OpenList, "Right"},
        {"roster-of-city", [] { OpenList().city_ = &data::CityData::Get(data::CityData::ID_NEIGHBOUR); }},
        {"roster-empty", OpenEmptyList, "Down Return"},
        {"inspection", Inspection(true)},
        {"inspection-search", Inspection(true), "Return", 10},
        {"inspection-of-group", InspectGroup, "Return", 10},
        {"inspection-caught", Inspection(true), "Return", 100},
        {"inspection-innocent", Inspection(false), "Return", 100},
    };
}

}  // namespace tarnwick::demo::windows
