// Counts how often a piece of work asks for memory. Only a sanitizer can tell, so such a test is skipped in
// other builds.
//
//     if (!CanCountAllocations()) GTEST_SKIP();
//     EXPECT_EQ(AllocationsOf([&] { engine.Execute(condition); }), 0);
#pragma once

#include <malloc.h>

#include <algorithm>
#include <cstddef>
#include <cstdint>

extern "C" [[gnu::weak]] int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, size_t),
                                                                       void (*)(const volatile void*));
extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

namespace tarnwick {

// What the whole program holds now. Unlike the rest of this file, it works in every build.
inline int64_t BytesInUse() {
    if (__sanitizer_get_current_allocated_bytes)
        return static_cast<int64_t>(__sanitizer_get_current_allocated_bytes());
    const auto heap = mallinfo2();
    return static_cast<int64_t>(heap.uordblks + heap.hblkhd);
}

inline thread_local int32_t allocationsSoFar = 0;
inline thread_local size_t largestAllocation = 0;

inline bool CanCountAllocations() {
    static const bool counts = __sanitizer_install_malloc_and_free_hooks &&
                               __sanitizer_install_malloc_and_free_hooks(
                                   [](const volatile void*, size_t size) {
                                       allocationsSoFar++;
                                       largestAllocation = std::max(largestAllocation, size);
                                   },
                                   [](const volatile void*) {});
    return counts;
}

template <class Work>
int32_t AllocationsOf(const Work& work) {
    const int32_t before = allocationsSoFar;
    work();
    return allocationsSoFar - before;
}

// In bytes; 0 where they can't be counted.
template <class Work>
size_t LargestAllocationOf(const Work& work) {
    CanCountAllocations();
    largestAllocation = 0;
    work();
    return largestAllocation;
}

}  // namespace tarnwick
