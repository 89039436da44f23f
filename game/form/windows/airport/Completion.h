// How much of all that the game offers the player has achieved.
#pragma once

#include <vector>

#include "base/String.h"

namespace tarnwick::form::airport_info {

struct Rate {
    String name;
    int32_t percent;
};

std::vector<Rate> Completion();

}  // namespace tarnwick::form::airport_info
