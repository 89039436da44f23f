// Saving reads the holders while the game writes them: no read may mix two sets.
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "base/teskel/secure/XInt.h"

namespace tarnwick::velto::teskel::secure {
namespace {

// Two threads write numbers whose halves are equal, a third reads and counts those that are not.
template <class Holder, class Plain>
int TornReads(Plain unit) {
    constexpr int kRounds = 100000;
    Holder holder;
    std::atomic<int> writing = 2;
    const auto write = [&](Plain first) {
        for (Plain i = 0; i < kRounds; i++)
            holder = static_cast<Plain>((first + i % 30000) * unit);
        --writing;
    };
    std::thread odd(write, 1);
    std::thread even(write, 2);
    int torn = 0;
    while (writing > 0)
        torn += Plain{holder} % unit != 0;
    odd.join();
    even.join();
    return torn;
}

TEST(HolderThreadTest, ReadsAreWhole) {
    EXPECT_EQ((TornReads<XInt, int32_t>(0x10001)), 0);
    EXPECT_EQ((TornReads<XLong, int64_t>(0x100000001)), 0);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::secure
