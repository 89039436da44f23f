// The trusted clock, for every thread. It is the device's clock until the online service has told its time;
// from then on it follows that time, and a player who moves the device's clock can't move it.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::util {

class ClockTime {
public:
    static int64_t GetTime();  // milliseconds since 1970-01-01 UTC

    // The server's time. The clock advances every `precision` milliseconds.
    static void SetTime(int64_t time, int32_t precision);
    // Asks the server for its time again, on a thread of its own, until it answers. Does nothing before the
    // first SetTime.
    static void UpdateServerTime();
    static void Destroy();
};

}  // namespace tarnwick::velto::teskel::util
