// The source of the random masks under which protected values lie in memory. Each thread draws from its own
// sequence, apart from the game's random numbers: a mask never changes what happens in the game.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::secure {

class XConfig {
public:
    static int32_t NextInt() { return static_cast<int32_t>(NextLong() >> 32); }
    static int64_t NextLong() {
        if (state_ == 0) Seed();
        // Steps of an odd constant, each well mixed.
        uint64_t x = state_ += 0x9E3779B97F4A7C15u;
        x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9u;
        x = (x ^ x >> 27) * 0x94D049BB133111EBu;
        return static_cast<int64_t>(x ^ x >> 31);
    }

private:
    static void Seed();

    static constinit inline thread_local uint64_t state_ = 0;
};

}  // namespace tarnwick::velto::teskel::secure
