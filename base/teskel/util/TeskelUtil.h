// What depends on the version of the engine underneath.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::util {

class TeskelUtil {
public:
    // Whether the engine is at least of this version, such as "2021.3.11".
    static bool CheckTeskelVersion(const String& version);

    static int64_t GetHeapSize() { return 0; }
    static int64_t GetUsedHeapSize() { return 0; }
};

}  // namespace tarnwick::velto::teskel::util
