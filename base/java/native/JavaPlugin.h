// Where the game runs: the device's language, country and time zone, the offsets of all zones, and memory.
// Language and zone are asked of the device once, on the UI thread, so that workers never wait for them.
#pragma once

#include "base/String.h"

namespace tarnwick::java::native {

class JavaPlugin {
public:
    static void Init();  // asks the device, also when it was asked before

    struct Locale {
        String Language;  // "ja"
        String Country;   // "JP"
    };
    static Locale GetDefaultLocale();
    static String GetDefaultTimeZone();  // "Asia/Tokyo"

    // The zone's standard offset in milliseconds, without daylight saving; 0 for an unknown zone.
    static int32_t GetUtcOffset(const String& timezone);

    static int64_t FreeMemory();
    static int64_t TotalMemory();
};

}  // namespace tarnwick::java::native
