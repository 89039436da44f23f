// The police box. Its guard is an agent, so nothing is left for it to keep.
#pragma once

#include "game/map/building/Behaviour.h"

namespace tarnwick::map::building {

class Police : public BehaviourOf<ChipModel::ID_POLICE> {};

}  // namespace tarnwick::map::building
