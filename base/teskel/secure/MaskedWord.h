// A number under a random mask that changes with every set. Reads and sets may come from any thread; a read
// never pairs the mask of one set with the number of another. Never set, it is 0.
#pragma once

#include <atomic>
#include <cstdint>

#include "base/teskel/secure/XConfig.h"

namespace tarnwick::velto::teskel::secure {

// Up to 32 bits: number and mask share one atomic word.
class MaskedWord32 {
public:
    uint32_t Get() const {
        const uint64_t both = both_.load(std::memory_order_acquire);
        return static_cast<uint32_t>(both) ^ static_cast<uint32_t>(both >> 32);
    }
    void Set(uint32_t value) {
        const auto mask = static_cast<uint32_t>(XConfig::NextInt());
        both_.store(uint64_t{mask} << 32 | (value ^ mask), std::memory_order_release);
    }

private:
    std::atomic<uint64_t> both_ = 0;
};

// 64 bits: a version that is odd during a set tells readers to look again.
class MaskedWord64 {
public:
    uint64_t Get() const {
        for (;;) {
            const uint32_t before = version_.load(std::memory_order_acquire);
            const uint64_t mask = mask_.load(std::memory_order_acquire);
            const uint64_t value = value_.load(std::memory_order_acquire);
            if (before % 2 == 0 && version_.load(std::memory_order_relaxed) == before) return value ^ mask;
        }
    }
    void Set(uint64_t value) {
        const auto mask = static_cast<uint64_t>(XConfig::NextLong());
        uint32_t version = version_.load(std::memory_order_relaxed) & ~1u;
        while (!version_.compare_exchange_weak(version, version + 1, std::memory_order_acquire))
            version &= ~1u;
        mask_.store(mask, std::memory_order_release);
        value_.store(value ^ mask, std::memory_order_release);
        version_.store(version + 2, std::memory_order_release);
    }

private:
    std::atomic<uint32_t> version_ = 0;
    std::atomic<uint64_t> mask_ = 0;
    std::atomic<uint64_t> value_ = 0;
};

}  // namespace tarnwick::velto::teskel::secure
