#pragma once

#include <atomic>
#include <cstdint>

namespace tarnwick::velto::teskel::util {

// How far a worker has come, in percent. The screen that waits for it reads along.
class Progress {
public:
    std::atomic<int32_t> Value = 0;
};

}  // namespace tarnwick::velto::teskel::util
