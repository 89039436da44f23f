#pragma once

#include <cstdint>

namespace tarnwick::host {

// Where every generator that seeds itself gets its seed: from the machine's own chance, or, once a seed is
// set, from a sequence that is the same in every run. Any thread.
class Seed {
public:
    static void Set(uint64_t seed);  // on the UI thread
    static void Reset();             // the machine's chance again

    // Each call returns another one. Workers get theirs from a second sequence, because the order of their
    // calls depends on the machine.
    static int32_t Next();
    // For what has no effect on the game, such as masks and confetti. It doesn't move the first sequence.
    static int32_t NextForShow();
};

}  // namespace tarnwick::host
