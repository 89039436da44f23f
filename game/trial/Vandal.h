// Damages the record of an airport in ways that a checksum doesn't find. The same number always does the same
// damage. Afterwards the record must either load and play, or be refused.
#pragma once

#include <random>

#include "base/Array.h"

namespace tarnwick::trial {

class Vandal {
public:
    explicit Vandal(int32_t number) : random_(static_cast<uint32_t>(number)) {}

    Bytes Damage(const Bytes& stored);

private:
    size_t Below(size_t n) { return random_() % n; }
    int32_t OddNumber();
    Bytes Batter(const Bytes& whole);

    std::mt19937 random_;
};

}  // namespace tarnwick::trial
