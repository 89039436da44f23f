// What each test starts with: the same date and the same random numbers.
#pragma once

#include <cstdint>

namespace tarnwick {

// A test may also call this in its middle, for what must not depend on the steps before. Another seed gives
// another course.
void SetOutAnew(uint64_t seed = 1);

}  // namespace tarnwick
