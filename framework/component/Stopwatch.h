// The time between two paints, for animations that go by the clock.
#pragma once

#include <algorithm>
#include <utility>

#include "base/java/lang/JSystem.h"

namespace tarnwick::velto::framework::component {

class Stopwatch {
public:
    // Milliseconds since the last call, but at most so many that an animation isn't skipped after a delay.
    int64_t Lap() {
        constexpr int64_t kLongest = 100;
        const int64_t now = java::lang::JSystem::CurrentTimeMillis();
        return std::clamp<int64_t>(now - std::exchange(lastTime_, now), 0, kLongest);
    }

private:
    int64_t lastTime_ = 0;
};

}  // namespace tarnwick::velto::framework::component
