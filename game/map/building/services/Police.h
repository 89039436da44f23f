// The police box. Its guard is an agent, so the box itself has nothing to save.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class Police : public BehaviourOf<ChipModel::ID_POLICE> {};

}  // namespace tarnwick::map::building
