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

int64_t MachineTicks() {
    using Steady = std::chrono::steady_clock;
    static const Steady::time_point start = Steady::now();
    return std::chrono::duration_cast<std::chrono::nanoseconds>(Steady::now() - start).count();
}

std::atomic<int64_t> utc_offset{0};  // added to the machine's time of day, or to the frame time
std::atomic<bool> frame_time{false};
std::atomic<int64_t> frame_start{0};
std::atomic<int64_t> frame_now{0};

int64_t FloorDiv(int64_t value, int64_t by) {
    return value / by - (value % by < 0 ? 1 : 0);
}

}  // namespace

int64_t Clock::UtcMillis() {
    return FloorDiv((frame_time ? frame_now.load() : MachineUtcTicks()) + utc_offset, kTicksPerMilli);
}

int64_t Clock::Ticks() {
    return frame_time ? frame_now.load() : MachineTicks();
}

void Clock::SetUtcMillis(int64_t millis) {
    utc_offset = millis * kTicksPerMilli - (frame_time ? frame_now.load() : MachineUtcTicks());
}

void Clock::StartFrameTime() {
    if (frame_time) return;
    const int64_t now = MachineTicks();
    utc_offset += MachineUtcTicks() - now;
    frame_start = frame_now = now;
    frame_time = true;
}

bool Clock::IsFrameTime() {
    return frame_time;
}

void Clock::NextFrame(int64_t ticks) {
    frame_start = std::max(frame_start + ticks, frame_now.load());
    frame_now = frame_start.load();
}

void Clock::AddSleep(int64_t ticks) {
    frame_now += ticks;
}

}  // namespace tarnwick::host
