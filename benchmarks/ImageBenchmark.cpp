// What the UI thread does for each piece of a picture before the device draws: 10,000 pieces of one sheet
// into the layer of a picture, plain, mirrored, from an atlas, and turned by a local matrix.
#include <benchmark/benchmark.h>

#include "base/teskel/graphics/MeshManager.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/ImageAtlasManager.h"

namespace tarnwick::velto::teskel::ui {
namespace {

constexpr int32_t kPieces = 10000;

Ref<Image> MakeImage(int32_t size) {
    const Ref<Image> image = Image::CreateImage(size, size, Image::Format::ARGB32);
    image->Clear(Graphics::RED);
    return image;
}

void DrawPieces(benchmark::State& state, const Ref<Image>& sheet, void (*prepare)(Graphics& g)) {
    Graphics g(MakeImage(1024));
    prepare(g);
    for (auto _ : state) {
        g.GetMeshManager().BeginMesh();
        for (int32_t i = 0; i < kPieces; i++)
            g.DrawImage(sheet, static_cast<float>(i % 900), static_cast<float>(i / 12), i % 200, i % 90, 32,
                        32);
    }
    state.SetItemsProcessed(state.iterations() * kPieces);
}

void BM_Pieces(benchmark::State& state) {
    DrawPieces(state, MakeImage(256), [](Graphics&) {});
}
BENCHMARK(BM_Pieces)->Unit(benchmark::kMicrosecond);

void BM_MirroredPieces(benchmark::State& state) {
    DrawPieces(state, MakeImage(256), [](Graphics& g) { g.SetFlipMode(Graphics::FLIP_HORIZONTAL); });
}
BENCHMARK(BM_MirroredPieces)->Unit(benchmark::kMicrosecond);

void BM_TurnedPieces(benchmark::State& state) {
    DrawPieces(state, MakeImage(256), [](Graphics& g) { g.PushMatrix(Matrix::Rotate(30, 0, 0)); });
}
BENCHMARK(BM_TurnedPieces)->Unit(benchmark::kMicrosecond);

void BM_PiecesOfAnAtlas(benchmark::State& state) {
    const Ref<Image> sheet = MakeImage(256);
    sheet->SetImageAtlasId(0);
    DrawPieces(state, sheet, [](Graphics&) {});
    ImageAtlasManager::GetInstance().Dispose();
}
BENCHMARK(BM_PiecesOfAnAtlas)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
