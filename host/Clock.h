#pragma once

#include <cstdint>

namespace tarnwick::host {

// The time of day and a stopwatch, for every thread. Normally both are the machine's. A headless run switches
// to frame time instead: time stands still between frames, so the same run sees the same times however fast
// or slow the machine is.
class Clock {
public:
    static int64_t UtcMillis();  // since 1970-01-01 00:00:00 UTC; may jump either way, as on any device

    static constexpr int64_t kTicksPerSecond = 1'000'000'000;
    static int64_t Ticks();  // never goes back; counts from the start of the program

    // Sets the time of day, as a player can in the system's settings. The stopwatch goes on.
    static void SetUtcMillis(int64_t millis);

    // Frame time: from now on only NextFrame() and sleeps of the UI thread move the clock.
    static void StartFrameTime();
    static bool IsFrameTime();

    // Goes on by one frame. Time that the UI thread has slept since the last frame counts as a part of it.
    static void NextFrame(int64_t ticks);
    static void AddSleep(int64_t ticks);

    // The machine's own times again, for the next test. The stopwatch doesn't go back.
    static void Reset();

private:
    friend class Deadline;
    static int64_t MachineTicks();
};

// When a wait for something outside the program, such as a server, is to end. In frame time that is as soon
// as either Clock::Ticks() or the machine's own stopwatch says so, because the server works by the machine's
// time.
class Deadline {
public:
    explicit Deadline(int64_t millis);

    int64_t Left() const;  // milliseconds; 0 or less when it is over

private:
    int64_t ticks_, machineTicks_;
};

}  // namespace tarnwick::host
