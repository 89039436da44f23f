// The one way to the services of the device around the game, from any thread.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::native {

class VeltoPlugin {
public:
    static String GetReleaseNumber();  // of the system, digits and dots only: "5.0"

    // Whether the device keeps this time from now on, advancing it every `precision` milliseconds.
    static bool SetClockTime(int64_t time, int32_t precision);
    static int64_t GetClockTime();
};

}  // namespace tarnwick::velto::teskel::native
