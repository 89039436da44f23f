#include "game/data/people/CustomerZone.h"

#include "game/data/people/Character.h"

namespace tarnwick::data {

void CustomerZone::OnNewGame() {
    demand_ = static_cast<float>(firstDemand_);
    customers_.clear();
    for (Character* chara : Character::customers_)
        if (chara->CheckNormalCustomer() && chara->customerZone_ == id_) customers_.push_back(chara);
}

}  // namespace tarnwick::data
