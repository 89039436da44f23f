#include "host/Clock.h"

#include <algorithm>
#include <atomic>
#include <chrono>

namespace tarnwick::host {
namespace {

constexpr int64_t kTicksPerMilli = Clock::kTicksPerSecond / 1000;

int64_t MachineUtcTicks() {
    return std::chrono::duration_cast<std::chrono::nanoseconds>(
               std::chrono::system_clock::now().time_since_epoch())
        .count();
}

std::atomic<int64_t> utcOffset{0};  // added to the machine's time of day, or to the frame time
std::atomic<bool> frameTime{false};
std::atomic<int64_t> frameStart{0};
std::atomic<int64_t> frameNow{0};
std::atomic<int64_t> lead{0};  // how far frame time has outrun the machine's stopwatch; Ticks() adds it

int64_t FloorDiv(int64_t value, int64_t by) {
    return value / by - (value % by < 0 ? 1 : 0);
}

}  // namespace

int64_t Clock::MachineTicks() {
    using Steady = std::chrono::steady_clock;
    static const Steady::time_point start = Steady::now();
    return std::chrono::duration_cast<std::chrono::nanoseconds>(Steady::now() - start).count();
}

int64_t Clock::UtcMillis() {
    return FloorDiv((frameTime ? frameNow.load() : MachineUtcTicks()) + utcOffset, kTicksPerMilli);
}

int64_t Clock::Ticks() {
    return frameTime ? frameNow.load() : MachineTicks() + lead;
}

void Clock::SetUtcMillis(int64_t millis) {
    utcOffset = millis * kTicksPerMilli - (frameTime ? frameNow.load() : MachineUtcTicks());
}

void Clock::StartFrameTime() {
    if (frameTime) return;
    // Frame time begins at a fixed count, so that a run doesn't depend on how long the program took to start.
    constexpr int64_t kLongestStart = 60 * kTicksPerSecond;
    const int64_t now = std::max(Ticks(), kLongestStart);
    utcOffset += MachineUtcTicks() - now;
    frameStart = frameNow = now;
    frameTime = true;
}

bool Clock::IsFrameTime() {
    return frameTime;
}

void Clock::NextFrame(int64_t ticks) {
    frameStart = std::max(frameStart + ticks, frameNow.load());
    frameNow = frameStart.load();
}

void Clock::AddSleep(int64_t ticks) {
    frameNow += ticks;
}

void Clock::Reset() {
    if (frameTime) lead = std::max(lead.load(), frameNow - MachineTicks());
    frameTime = false;
    utcOffset = 0;
}

Deadline::Deadline(int64_t millis)
    : ticks_(Clock::Ticks() + millis * kTicksPerMilli),
      machineTicks_(Clock::MachineTicks() + millis * kTicksPerMilli) {}

int64_t Deadline::Left() const {
    return std::min(ticks_ - Clock::Ticks(), machineTicks_ - Clock::MachineTicks()) / kTicksPerMilli;
}

}  // namespace tarnwick::host
