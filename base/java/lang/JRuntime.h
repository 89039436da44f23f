// The process: how much memory it uses, and its end.
#pragma once

#include <cstdint>

namespace tarnwick::java::lang {

class JRuntime {
public:
    static JRuntime GetRuntime() { return {}; }

    // Bytes, for the profiler. 0 where the machine doesn't count them.
    static int64_t FreeMemory();
    static int64_t TotalMemory();

    // Ends the workers, then the process; from any thread.
    [[noreturn]] static void Exit(int32_t status);

    // Nothing waits to be collected: an object ends with the last reference to it.
    static void Gc() {}
};

}  // namespace tarnwick::java::lang
