// The main function of all test programs. Each test finds the same machine: the same noon, the same chance,
// and a clock that only frames and sleeps move. Nothing that it does there reaches the next one or the
// player's own files. A test of real time resets the clock first.
#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>
#include <iterator>
#include <thread>
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

#include "host/Clock.h"
#include "host/Log.h"
#include "host/Seed.h"
#include "host/Thread.h"
#include "host/device/Device.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"
#include "tests/Machine.h"
#include "tests/Paths.h"
#include "tests/TemporaryFolder.h"

std::string tarnwick::SourcePath(const std::string& inTree) {
    return TARNWICK_SOURCE "/" + inTree;
}

void tarnwick::SetOutAnew(uint64_t seed) {
    constexpr int64_t kNoon = 1'767'268'800'000;  // of 2026-01-01, UTC
    host::Seed::Set(seed);
    host::Clock::SetUtcMillis(kNoon);
}

namespace tarnwick::host {
namespace {

class SameMachine : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        Clock::StartFrameTime();
        SetOutAnew();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        if (Thread::IsAborting()) Thread::JoinAll();  // an application has ended, and with it all workers
        Thread::RunInTurns(false);
        Clock::Reset();
        Seed::Reset();
        Files::SetDataFolder("");
        Assets::SetFolder("");
        Device::Install(nullptr);
        SetLogSink({});
    }
};

}  // namespace
}  // namespace tarnwick::host

// These libraries were built without the thread sanitizer, which can't see how their threads agree.
extern "C" const char* __tsan_default_suppressions() {
    return "race:libSDL2\n"
           "called_from_lib:libopenal.so\n"
           "race:libopenal.so\n"
           "mutex:AudioDevice\n";  // libopenal.so's own, when a device is closed
}
// SDL2_image forgets what it has read of a damaged JPEG, and the driver the formats of a closed display.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libSDL2\n"
           "leak:libGLX_mesa\n";
}

#ifdef __SANITIZE_ADDRESS__
// Looks for leaks now and not at the very end, when the graphics driver has just ended its threads. The
// system still lists those for a moment, and the search crashes when it meets one.
static void SearchForLeaks() {
    const auto threads = [] {
        return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
    };
    for (int quiet = 0; quiet < 10; quiet++) {
        const auto before = threads();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        if (threads() != before) quiet = 0;
    }
    __lsan_do_leak_check();
}
#endif

int main(int count, char** arguments) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // a new process each: workers of other tests may run
    testing::InitGoogleMock(&count, arguments);
    const tarnwick::TemporaryFolder data;
    ::setenv("PATH", (TARNWICK_BUILD "/bin:" + std::string(std::getenv("PATH"))).c_str(), 1);  // for "demo"
    ::setenv("TARNWICK_DATA", data.Path().c_str(), 1);  // programs that the tests start keep to it too
    ::setenv("TARNWICK_CONTENT", TARNWICK_CONTENT, 1);
    ::setenv("TARNWICK_LANGUAGE", "ja-JP", 1);  // the same on every machine, and the language of the keys
    ::setenv("TARNWICK_ZONE", "Asia/Tokyo", 1);
    tarnwick::host::Preferences::Main();  // keeps to this folder, whatever a test sets later
    testing::UnitTest::GetInstance()->listeners().Append(new tarnwick::host::SameMachine);
    const int result = RUN_ALL_TESTS();
    tarnwick::host::Thread::AbortAll();
    tarnwick::host::Thread::JoinAll();
#ifdef __SANITIZE_ADDRESS__
    SearchForLeaks();
#endif
    return result;
}
