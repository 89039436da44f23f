#include "host/Memory.h"

#include <malloc.h>

namespace tarnwick::host {

void KeepFreedMemory() {
    constexpr int kKept = 64 << 20;
    constexpr int kLargestBlock = 32 << 20;  // larger ones always go back; the most that can be asked for
    mallopt(M_TRIM_THRESHOLD, kKept);
    // Once the first is set, the second no longer follows the program's needs: each block above 128 KB would
    // go.
    mallopt(M_MMAP_THRESHOLD, kLargestBlock);
}

}  // namespace tarnwick::host
