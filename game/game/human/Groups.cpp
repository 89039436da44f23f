// A party is one agent with a figure for each member. Where they must go one by one, some split off into an
// agent of their own, and join it again afterwards.
#include "game/data/people/Character.h"
#include "game/game/Human.h"

namespace tarnwick::game {

void Human::ResetGroup() {
    groupChara_.clear();
    for (const int32_t member : Character().group_)
        groupChara_.emplace_back(*this, data::Character::Get(member));
}

bool Human::CheckDisbandGroup() const {
    const data::Character* chara = GetCharacter();
    return chara && (groupParent_ || std::ssize(groupChara_) < chara->group_.Length());
}

}  // namespace tarnwick::game
