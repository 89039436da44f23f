// Who is at the airport.
#include "framework/component/WorldComponent.h"
#include "game/data/people/Character.h"
#include "game/game/Human.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using data::Character;
using game::Human;

// Of several agents of one character, the last.
void AppData::SetCharaHumans() {
    for (Character& chara : Character::data())
        chara.human_ = nullptr;
    if (!world_) return;
    for (const Ref<Human>& human : world_->GetObjects<Human>())
        if (Character* chara = human->GetCharacter()) chara->human_ = human;
}

}  // namespace tarnwick::ui
