// What sprite sets cost the UI thread before the device has anything to do: 10,000 of them into a layer that
// collects them, cut from one sheet, as the map's people and buildings are drawn every frame.
#include <benchmark/benchmark.h>

#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/ui/sprite/SebWriter.h"

namespace tarnwick::velto::teskel::ui {
namespace {

constexpr int32_t kSprites = 10000, kFrames = 16;

Ref<ResourceManager> MakeFolder() {
    IApplication::SetUiThread();
    SebWriter set(kFrames);
    for (int32_t frame = 0; frame < kFrames; frame++)
        set.Add({.FrameNo = frame, .TexId = 0, .X = -8, .Y = -16, .U = frame * 16, .W = 16, .H = 16});
    const auto folder = New<ResourceManager>();
    folder->img = Array<Ref<Image>>::Of({Image::CreateImage(256, 16, Image::Format::ARGB32)});
    folder->img[0]->Clear(Graphics::RED);
    folder->seb = Array<Ref<Seb>>::Of({New<Seb>(set.ToByteArray())});
    folder->seb[0]->SetResource(folder);
    return folder;
}

template <class Draw>
void DrawMany(benchmark::State& state, Draw draw) {
    const Ref<ResourceManager> folder = MakeFolder();
    Seb& seb = *folder->seb[0];
    graphics::Offscreen target(0, host::Camera::When::OnDemand);
    target.Resize(512, 512, Image::Format::Default, Image::Filter::Default, true);
    Graphics g(target, true);
    for (auto _ : state) {
        g.GetMeshManager().BeginMesh();
        g.ResetRender();
        for (int32_t i = 0; i < kSprites; i++)
            draw(seb, g, static_cast<float>(i % 500), static_cast<float>(i / 20), i % kFrames);
    }
    state.counters["each"] = benchmark::Counter(
        kSprites, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void DrawSprites(benchmark::State& state) {
    DrawMany(state,
             [](Seb& seb, Graphics& g, float x, float y, int32_t frame) { seb.Draw(g, x, y, frame, -1); });
}
BENCHMARK(DrawSprites)->Unit(benchmark::kMillisecond);

// Each under its own depth.
void RenderSprites(benchmark::State& state) {
    DrawMany(state,
             [](Seb& seb, Graphics& g, float x, float y, int32_t frame) { seb.Render(g, x, y, y, frame); });
}
BENCHMARK(RenderSprites)->Unit(benchmark::kMillisecond);

// The set's own share of that: finding the sprite of a frame.
void FindSprite(benchmark::State& state) {
    const Ref<ResourceManager> folder = MakeFolder();
    int32_t frame = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(folder->seb[0]->GetSprite(frame = (frame + 5) % kFrames, 0));
}
BENCHMARK(FindSprite);

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
