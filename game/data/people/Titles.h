// What a person is called where the flag of his home city stands beside the name.
#pragma once

#include "game/data/people/Character.h"

namespace tarnwick::data {

inline String NameBesideFlag(const Character& chara) {
    if (!chara.Check(Character::FLAG_MAYOR) || chara.city_ == -1) return chara.name_;
    return chara.name_.EndsWith(u"町長") ? u"町長" : u"市長";
}

}  // namespace tarnwick::data
