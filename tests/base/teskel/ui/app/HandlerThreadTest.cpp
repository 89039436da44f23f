#include "base/teskel/ui/app/Handler.h"

#include <gtest/gtest.h>

#include "base/java/lang/JSystem.h"
#include "base/teskel/ui/app/UiThread.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using java::lang::JSystem;

TEST(HandlerTest, WorkRunsWhenItIsDue) {
    UiThread::SetUiThread();
    const int64_t start = JSystem::CurrentTimeMillis();
    std::string order;
    int64_t last = 0;
    Handler handler;
    handler.PostDelayed(
        [&] {
            order += 'd';
            last = JSystem::CurrentTimeMillis();
        },
        200);
    handler.PostAtTime([&] { order += 'c'; }, start + 100);
    handler.PostDelayed([&] { order += 'b'; }, 0);
    EXPECT_TRUE(UiThread::Wait([&] { return order == "bcd"; }, 1, 60'000)) << order;
    EXPECT_GE(last - start, 200);

    // The thread that watched the clock has ended by now, or does so just now. Another one takes over.
    handler.PostDelayed([&] { order += 'e'; }, 1);
    EXPECT_TRUE(UiThread::Wait([&] { return order == "bcde"; }, 1, 60'000)) << order;
    handler.PostDelayed([&] { order += 'f'; }, 3'600'000);  // holds nobody back
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
