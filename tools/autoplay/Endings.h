// Whether a game that ends at any moment loses nothing, and gives nothing twice. Every now and then, mostly
// under some window, it looks at two copies of the program: in one the player goes on and closes the windows,
// the other one is ended and loaded again. Both must have the same airport.
#pragma once

#include <random>

#include "tools/autoplay/Options.h"
#include "tools/autoplay/Player.h"

namespace tarnwick::autoplay {

class Endings {
public:
    explicit Endings(const Options& options);

    // After each frame. A difference is an error.
    void Watch(Session& game);
    int32_t Count() const { return count_; }

private:
    const Options& options_;
    std::mt19937_64 dice_;
    int32_t wait_ = 0;  // until the next
    int32_t count_ = 0;
    int64_t fewestThreads_ = INT64_MAX;
};

}  // namespace tarnwick::autoplay
