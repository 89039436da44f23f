/*
 * Connects the zones with their customers. A new game refills each zone's list from
 * Character::customers_, so the characters must have been loaded first; lookups by gender and age
 * take the first zone that fits both.
 */
#include "game/data/people/CustomerZone.h"

#include "framework/map/Grid.h"
#include "game/Macro.h"
#include "game/data/people/Character.h"

namespace tarnwick::data {

void CustomerZone::OnNewGame() {
    demand_ = static_cast<float>(firstDemand_);
    customers_.clear();
    for (Character* chara : Character::customers_)
        if (chara->CheckNormalCustomer() && chara->customerZone_ == id_) customers_.push_back(chara);
}

CustomerZone* CustomerZone::GetCustomerZone(int32_t gender, int32_t age) {
    return data().FirstWhere(
        [=](const CustomerZone& zone) { return zone.gender_ == gender && zone.age_ == age; });
}

String CustomerZone::GetAgeText() const {
    return id_ == ID_GROUP ? form::Macro::LT(u"団体") : velto::framework::map::At(Character::AGENAMES, age_);
}

}  // namespace tarnwick::data
