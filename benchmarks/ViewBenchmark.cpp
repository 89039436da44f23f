// What it costs a frame that 200 things on the game's view can be touched, with a finger on one of them.
// Bare areas are the twin: they have no kind, no margins, and don't give way to each other.
#include <benchmark/benchmark.h>

#include "base/teskel/ui/draw/Graphics.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGameView.h"
#include "host/loop/Application.h"

namespace tarnwick::velto::framework::surface {
namespace {

constexpr int32_t kColumns = 10, kAreas = 200, kWidth = 24, kHeight = 18;

void TouchAreasOfTheView(benchmark::State& state, bool bare) {
    const auto display = host::Display::OpenHeadless(480, 854);
    const form::FormManager forms;
    teskel::ui::Graphics g;
    const auto view = New<VfGameView>();
    view->SetSize(kColumns * kWidth, kAreas / kColumns * kHeight);
    teskel::surface::MotionEvent finger;
    finger.action = finger.ACTION_MOVE;
    finger.pointers = {{0, 5, 5}};
    for (auto _ : state) {
        view->ClearTouchComponent();
        view->BeginTouchRegist(g);
        for (int32_t i = 0; i < kAreas; i++) {
            const int32_t x = i % kColumns * kWidth, y = i / kColumns * kHeight;
            if (bare)
                view->AddTouchComponent(VfGameView::ID_TAB, x, y, kWidth, kHeight, i, nullptr);
            else
                VfGameView::AddTouch(&g, VfGameView::ID_TAB, x, y, kWidth, kHeight, i);
        }
        view->EndTouchRegist(g);

        view->OnReceiveTouchEvent(finger);
        view->DoBegin();
        for (int32_t i = kAreas - 1; i >= 0 && !view->DoEvent(view->GetComponent(i));)
            i--;
        view->DoEnd();
    }
}
BENCHMARK_CAPTURE(TouchAreasOfTheView, ByKind, false);
BENCHMARK_CAPTURE(TouchAreasOfTheView, Bare, true);

}  // namespace
}  // namespace tarnwick::velto::framework::surface
