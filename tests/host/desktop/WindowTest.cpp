#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>

#include "host/Application.h"

namespace tarnwick::host {
namespace {

void SignalTwice() {
    ::setenv("SDL_VIDEODRIVER", "none", 1);
    try {
        Display::OpenWindow(32, 32, "Test");
    } catch (const std::exception&) {
        // No window is needed: the signals are caught before one is asked for.
    }
    std::raise(SIGTERM);
    std::fputs("still here", stderr);
    std::raise(SIGTERM);
}

TEST(WindowDeathTest, TheFirstSignalAsksAndTheSecondEnds) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(SignalTwice(), testing::KilledBySignal(SIGTERM), "still here");
}

}  // namespace
}  // namespace tarnwick::host
