// What drawing costs the UI thread before the device has anything to do: 10,000 primitives into a layer that
// collects them, as the map's moving things are drawn every frame.
#include <benchmark/benchmark.h>

#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::teskel::ui {
namespace {

constexpr int32_t kPrimitives = 10000;

template <class Draw>
void DrawMany(benchmark::State& state, Draw draw) {
    IApplication::SetUiThread();
    graphics::Offscreen target(0, host::Camera::When::OnDemand);
    target.Resize(512, 512, Image::Format::Default, Image::Filter::Default, true);
    Graphics g(target, true);
    for (auto _ : state) {
        g.GetMeshManager().BeginMesh();
        g.ResetRender();
        for (int32_t i = 0; i < kPrimitives; i++)
            draw(g, static_cast<float>(i % 500), static_cast<float>(i / 20));
    }
    state.counters["each"] = benchmark::Counter(
        kPrimitives, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void CollectRectangles(benchmark::State& state) {
    DrawMany(state, [](Graphics& g, float x, float y) { g.FillRect(x, y, 16, 16); });
}
BENCHMARK(CollectRectangles)->Unit(benchmark::kMillisecond);

// The world draws its objects inside a local coordinate system.
void CollectRectanglesInTheWorld(benchmark::State& state) {
    DrawMany(state, [](Graphics& g, float x, float y) {
        if (!g.CheckLocalMatrix()) {
            g.PushMatrix(Matrix::Scale(2, 2, 0, 0));
            g.BeginLocalCoordination({100, 100});
        }
        g.FillRect(x, y, 16, 16);
    });
}
BENCHMARK(CollectRectanglesInTheWorld)->Unit(benchmark::kMillisecond);

// A frame of a picture with 10,000 primitives, without what the device does: painted anew each time, only
// moved, and with nothing new at all.
enum class Frames { Painted, Moved, Kept };

void ShowPicture(benchmark::State& state, Frames frames) {
    IApplication::SetUiThread();
    const auto paint = [](Graphics& g, graphics::Offscreen&) {
        for (int32_t i = 0; i < kPrimitives; i++)
            g.FillRect(static_cast<float>(i % 500), static_cast<float>(i / 20), 1, 1);
        return true;
    };
    const auto rest = [=](Graphics&, graphics::Offscreen&) { return frames != Frames::Kept; };
    using Painter = graphics::Offscreen::RenderMethod;
    const bool isDynamic = frames == Frames::Painted;
    const Ref<graphics::Offscreen> target = graphics::Offscreen::CreateOffscreen(
        isDynamic ? Painter(paint) : Painter(rest), isDynamic ? Painter() : Painter(paint),
        [] {
            return graphics::Offscreen::Layout{512, 512};
        },
        0, 1);
    for (auto _ : state)
        target->Render();
    target->Dispose();
}
BENCHMARK_CAPTURE(ShowPicture, Painted, Frames::Painted)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ShowPicture, Moved, Frames::Moved)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ShowPicture, Kept, Frames::Kept)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
