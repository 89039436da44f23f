#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <initializer_list>
#include <thread>

#include "host/loop/Application.h"

namespace tarnwick::host {
namespace {

void Receive(std::initializer_list<int> signals) {
    ::setenv("SDL_VIDEODRIVER", "none", 1);
    std::signal(SIGHUP, SIG_DFL);  // whoever runs the tests may have it ignored
    try {
        Display::OpenWindow(32, 32, "Test");
    } catch (const std::exception&) {
        // No window is needed: the signals are caught before one is asked for.
    }
    for (const int signal : signals)
        std::raise(signal);
    std::fputs("still here", stderr);
    std::this_thread::sleep_for(std::chrono::milliseconds(1010));
    std::raise(signals.end()[-1]);
}

TEST(WindowDeathTest, OnlyASignalThatComesASecondLaterEndsAGameThatHasYetToSave) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(Receive({SIGTERM}), testing::KilledBySignal(SIGTERM), "still here");
    EXPECT_EXIT(Receive({SIGHUP, SIGTERM, SIGINT}), testing::KilledBySignal(SIGINT), "still here");
}

}  // namespace
}  // namespace tarnwick::host
