/*
 * Runs timers against a host clock that the tests move by hand, so nothing waits for real time.
 * TickAfter shifts the clock and then updates the manager, which is how a timer learns of the time
 * gone by. StartFrameTime comes first in each test that uses the clock.
 */
#include "game/ui/TimeManager.h"

#include <gmock/gmock.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "host/Clock.h"

namespace tarnwick::ui {
namespace {

void TickAfter(int64_t millis) {
    host::Clock::SetUtcMillis(host::Clock::UtcMillis() + millis);
    TimeManager::Update();
}

TEST(TimeManagerTest, ATimerAsksUntilItIsAnsweredAndGainsNothingFromAClockSetBack) {
    host::Clock::StartFrameTime();
    int32_t calls = 0;
    // The first answer is false and the second true, so the timer has to ask twice.
    const auto timer = New<Timer>([&] { return ++calls == 2; });
    timer->Start(TimeManager::MINUTE);
    // The hour backwards must count as nothing, or the next step would not bring the progress to
    // exactly 59,999.
    TickAfter(-TimeManager::HOUR);
    TickAfter(59'999);
    EXPECT_EQ(std::pair(timer->Progress, calls), std::pair(int64_t{59'999}, 0));
    // The first tick passes the minute and is refused, the second is accepted, and the third must
    // not ask again. Progress stops at the full minute, not at 60,014.
    for (int32_t i = 0; i < 3; i++)
        TickAfter(5);
    EXPECT_EQ(std::pair(timer->Progress, calls), std::pair(TimeManager::MINUTE, 2));
}

TEST(TimeManagerTest, TimePassesWhileTheGameIsClosed) {
    host::Clock::StartFrameTime();
    const auto saved = New<Timer>(nullptr);
    saved->Start(TimeManager::DAY);
    java::io::ByteArrayOutputStream out;
    saved->Serialize(out);
    saved->Dispose();

    bool isDone = false;
    java::io::ByteArrayInputStream in(out.ToByteArray());
    // The assignment is meant: it notes the call and also returns true, which ends the timer.
    New<Timer>([&] { return isDone = true; })->Deserialize(in);
    TickAfter(TimeManager::DAY);
    EXPECT_TRUE(isDone);
}

TEST(TimeManagerTest, LevelsTakeLongerAndLonger) {
    using enum TimeManager::Type;
    EXPECT_EQ(TimeManager::GetTime(Upgrade, 0), 180'000);
    // This is 14 days in milliseconds, against three minutes at level 0.
    EXPECT_EQ(TimeManager::GetTime(Upgrade, 20), 1'209'600'000);
    EXPECT_EQ(TimeManager::GetTime(Invest, 0), 15 * TimeManager::MINUTE);
    EXPECT_EQ(TimeManager::GetTime(Invest, 16), TimeManager::DAY);
    EXPECT_EQ(TimeManager::GetSkipTimeMedal(180'000), 1);
    // One millisecond above three minutes already costs a second medal, so the price is rounded
    // up.
    EXPECT_EQ(TimeManager::GetSkipTimeMedal(180'001), 2);
}

}  // namespace
}  // namespace tarnwick::ui
