#include "host/Memory.h"

#include <malloc.h>

namespace tarnwick::host {

void KeepFreedMemory() {
    constexpr int kKept = 64 << 20;
    constexpr int kLargestBlock = 32 << 20;  // larger ones always go back; the most that can be asked for
    mallopt(M_TRIM_THRESHOLD, kKept);
    // The C library adapts this threshold to the program's needs until one of the two is set. Then it would
    // stay at 128 KB, and every larger block would go back to the system at once.
    mallopt(M_MMAP_THRESHOLD, kLargestBlock);
}

}  // namespace tarnwick::host
