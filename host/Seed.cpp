/*
 * Hands out seeds under one mutex, from std::random_device until Set() is called and again after
 * Reset(). After Set(), calls are split between two generators, so that only the thread that
 * called it moves the first one.
 */
#include "host/Seed.h"

#include <mutex>
#include <optional>
#include <random>
#include <thread>

namespace tarnwick::host {
namespace {

struct Sequences {
    std::thread::id owner;
    std::mt19937_64 game, show;
};

std::mutex mutex;
std::optional<Sequences> sequences;

int32_t Draw(bool forShow) {
    const std::lock_guard lock(mutex);
    if (!sequences) return static_cast<int32_t>(std::random_device()());
    const bool counts = !forShow && sequences->owner == std::this_thread::get_id();
    return static_cast<int32_t>(counts ? sequences->game() : sequences->show());
}

}  // namespace

void Seed::Set(uint64_t seed) {
    const std::lock_guard lock(mutex);
    // The complement gives the second generator a seed that always differs from the first.
    sequences = {std::this_thread::get_id(), std::mt19937_64(seed), std::mt19937_64(~seed)};
}

void Seed::Reset() {
    const std::lock_guard lock(mutex);
    sequences.reset();
}

int32_t Seed::Next() {
    return Draw(false);
}

int32_t Seed::NextForShow() {
    return Draw(true);
}

}  // namespace tarnwick::host
