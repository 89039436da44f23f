// The trusted clock against a device whose clock is moved, and a server that doesn't always answer.
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/time/ClockTime.h"
#include "host/Clock.h"
#include "host/Thread.h"
#include "tests/base/teskel/system/TestService.h"

namespace tarnwick::velto::teskel::util {
namespace {

constexpr int64_t kHourOfClock = 3'600'000;

void Wait(int32_t millis) {
    static_cast<void>(host::Thread::Sleep(millis));
}

class ClockTimeTest : public testing::Test {
protected:
    // ClockTime is static, so its set time is dropped first. Threads are then told to stop and
    // waited for, so that none runs on into the next test.
    void TearDown() override {
        ClockTime::Destroy();
        host::Thread::AbortAll();
        host::Thread::JoinAll();
    }
};

// The device clock jumps an hour forward and later back. The set time may only creep on by what
// really passes, so half an hour is a wide enough bound, and it must never run backwards. The
// short waits let time pass after each jump.
TEST_F(ClockTimeTest, MovedDeviceClockDoesNotMoveIt) {
    EXPECT_NEAR(ClockTime::GetTime(), host::Clock::UtcMillis(), 1000);
    ClockTime::SetTime(5 * kHourOfClock, 1);
    host::Clock::SetUtcMillis(host::Clock::UtcMillis() + kHourOfClock);
    Wait(30);
    const int64_t moved = ClockTime::GetTime();
    EXPECT_GT(moved, 5 * kHourOfClock);
    EXPECT_LT(moved, 5 * kHourOfClock + kHourOfClock / 2);
    host::Clock::SetUtcMillis(host::Clock::UtcMillis() - kHourOfClock);
    Wait(30);
    EXPECT_GE(ClockTime::GetTime(), moved);
    // Destroy forgets the time that was set, and the clock follows the device again.
    ClockTime::Destroy();
    EXPECT_NEAR(ClockTime::GetTime(), host::Clock::UtcMillis(), 1000);
}

TEST_F(ClockTimeTest, TheServerIsAskedAgainOnlyOnceItHasToldItsTime) {
    system::TestService service;
    service.Init();
    service.SetAnswer("time", "OK\n" + std::to_string(9 * kHourOfClock));
    ClockTime::UpdateServerTime();
    // Without this the clock would show the device's time, which is far beyond nine hours after
    // 1970, and the wait below would end at once. From five hours, only the server's answer can
    // bring it to nine.
    ClockTime::SetTime(5 * kHourOfClock, 1);
    // This second call comes before anything has waited for the first answer, so it must not send
    // another request.
    ClockTime::UpdateServerTime();
    ui::UiThread::Wait([] { return ClockTime::GetTime() >= 9 * kHourOfClock; }, 1, 0);
    EXPECT_EQ(service.TakeRequests().size(), 1u);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
