// What never came up in a whole game. With a player who tries everything, this finds content that nobody can
// reach.
#pragma once

#include <cstdint>
#include <map>

namespace tarnwick::autoplay {

// A line each for windows, events, facility models and cities. The keys of `windows` are the types seen.
void PrintUnmet(const std::map<int32_t, int32_t>& windows);

}  // namespace tarnwick::autoplay
