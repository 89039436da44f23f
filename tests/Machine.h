// What each test starts with: the same date and the same random numbers.
#pragma once

#include <cstdint>

namespace tarnwick {

// Also within a test, for what must not depend on the way there. Another seed gives another course.
void SetOutAnew(uint64_t seed = 1);

}  // namespace tarnwick
