// What touch areas cost a frame: 200 are registered, and a finger that drags the lowest is offered to them.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "base/teskel/ui/draw/Graphics.h"
#include "tests/base/teskel/surface/TestScreen.h"

namespace tarnwick::velto::teskel::surface {
namespace {

constexpr int32_t kAreas = 200, kColumns = 10, kSide = 20;

void RegisterAndDispatch(benchmark::State& state) {
    ui::Graphics g;
    TestScreen screen;
    TestSurface& view = screen.Add(0, 0, 480, 800);
    int64_t events = 0;
    // Counted by reference across all iterations and divided by them at the end, which shows
    // whether the finger was heard at all.
    view.onTouch = [&](const TouchEvent&) { events++; };
    // It points at (5, 5), inside area 0 alone, the first to be registered.
    MotionEvent finger{MotionEvent::ACTION_DOWN, {{0, 5, 5}}};
    for (auto _ : state) {
        screen.ClearTouchComponent();
        screen.BeginTouchRegist(g);
        for (int32_t i = 0; i < kAreas; i++) {
            // One area in eight, 25 of the 200, takes the other flag; area 0 isn't among them.
            const int32_t flag = i % 8 == 7 ? TouchOption::FLAG_MAX_PRIORITY : TouchOption::FLAG_SAME_ID;
            // Row by row: i = 37 lands in column 7 and row 3, at (140, 60).
            view.AddTouchComponent(1, i % kColumns * kSide, i / kColumns * kSide, kSide, kSide, i,
                                   TouchOption::Create(flag));
        }
        screen.EndTouchRegist(g);
        view.OnReceiveTouchEvent(finger);
        // Only the first iteration presses; the rest go on with the same drag, which is never
        // released.
        finger.action = MotionEvent::ACTION_MOVE;
        screen.DoEvents();
    }
    state.counters["events"] =
        benchmark::Counter(static_cast<double>(events), benchmark::Counter::kAvgIterations);
}
BENCHMARK(RegisterAndDispatch)->Unit(benchmark::kMicrosecond);

// The twin: rectangles in a vector, searched from the end.
void PlainRectangles(benchmark::State& state) {
    std::vector<std::array<int32_t, 4>> areas;
    for (auto _ : state) {
        // The capacity stays, so later iterations fill the vector without allocating.
        areas.clear();
        for (int32_t i = 0; i < kAreas; i++)
            areas.push_back({i % kColumns * kSide, i / kColumns * kSide, kSide, kSide});
        benchmark::ClobberMemory();
        // Area 0 is the only hit and comes last from this end, so each search tests all 200.
        benchmark::DoNotOptimize(std::find_if(areas.rbegin(), areas.rend(), [](const auto& a) {
            return SurfaceBase::CheckHitPointRect(5, 5, a[0], a[1], a[2], a[3]);
        }));
    }
}
BENCHMARK(PlainRectangles)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace tarnwick::velto::teskel::surface
