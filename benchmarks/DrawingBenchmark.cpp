// What a frame of many small pictures costs: 5,000 tinted quads in call order, over four textures in runs of
// ten. SDL's own renderer draws the same ones on the same driver, for comparison.
#include <GL/gl.h>
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <array>
#include <memory>
#include <vector>

#include "host/drawing/Drawing.h"
#include "host/loop/Application.h"

namespace tarnwick::host {
namespace {

// Draws one fixed list of quads in two ways, through Drawing and through SDL_RenderGeometry, with
// the same places, tints and texture pixels. Both loops end each pass with glFinish, so the
// driver's work falls inside the measured time, and both carry the renderer's name as label, which
// shows whether they ran on the same driver. A third benchmark reuses the first setup but times
// only the issuing of the quads.
constexpr int32_t kWidth = 480, kHeight = 854;
constexpr size_t kQuads = 5000, kRun = 10, kTextures = 4;
constexpr int32_t kTextureSize = 64;
constexpr float kQuadSize = 20;

struct Place {
    float x, y;
    size_t texture;
    float shade;
};

std::vector<Place> Places() {
    std::vector<Place> places;
    for (size_t i = 0; i < kQuads; i++) {
        // The remainders keep x below 460 and y below 834, so a quad of 20 stays on the screen.
        // Quad 100 lands at 20, 262.
        const size_t x = i * 37 % (kWidth - 20), y = i * 61 % (kHeight - 20);
        // Quads 0 to 9 take texture 0, the next ten texture 1, and quad 40 is back at 0, so the
        // texture changes 500 times in a frame. The shade runs from 0.2 to 0.95.
        places.push_back({static_cast<float>(x), static_cast<float>(y), i / kRun % kTextures,
                          static_cast<float>(i % 7) / 8 + 0.2f});
    }
    return places;
}

std::vector<int32_t> Pixels() {  // half of them translucent
    std::vector<int32_t> argb(kTextureSize * kTextureSize);
    for (size_t i = 0; i < argb.size(); i++) {
        // Bit 3 of the index switches the alpha every eight pixels; as a row has 64, this makes
        // upright stripes. The remainder keeps the colour within 24 bits, so that it can't spill
        // into the alpha.
        argb[i] = static_cast<int32_t>((i & 8 ? 0xFF000000 : 0x80000000) | i * 0x010307 % 0x1000000);
    }
    return argb;
}

class Ours {
public:
    Ours() {
        for (Material& material : materials_) {
            material.texture = std::make_shared<Texture>(kTextureSize, kTextureSize);
            material.texture->WriteBlock(0, 0, kTextureSize, kTextureSize, Pixels());
            // Done here, ahead of the loops, to keep the filling of the textures out of the
            // measured frames.
            material.texture->Upload();
        }
    }

    void Issue() {
        Drawing& drawing = Drawing::Current();
        for (const Place& place : places_) {
            // The larger y is the top here and the bottom in SDL's twin. Both give it the texture
            // coordinate 1.
            const float right = place.x + kQuadSize, top = place.y + kQuadSize;
            const Color tint{place.shade, 1, 1, 1};
            // Draw takes no material, so the one for this quad has to be chosen before it.
            drawing.Use(materials_[place.texture]);
            drawing.Draw(Drawing::List::Quads, std::array<Vertex, 4>{{{place.x, place.y, 0, 0, 0, tint},
                                                                      {right, place.y, 0, 1, 0, tint},
                                                                      {right, top, 0, 1, 1, tint},
                                                                      {place.x, top, 0, 0, 1, tint}}});
        }
    }

private:
    // Declared first: the display is open before the constructor makes the textures, and closes
    // after they are gone.
    const std::unique_ptr<Display> display_ = Display::OpenHeadless(kWidth, kHeight);
    std::array<Material, kTextures> materials_;
    const std::vector<Place> places_ = Places();
};

void QuadsThroughOurDevice(benchmark::State& state) {
    Ours ours;
    // Needs a current GL context, so it comes after the display has been opened.
    state.SetLabel(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
    for (auto _ : state) {
        Drawing::Current().BeginFrame();
        ours.Issue();
        Drawing::Current().EndFrame();
        // Without this wait a pass could end with its drawing still queued. The wait need not use
        // this thread's CPU, hence the real time below.
        glFinish();
    }
}
BENCHMARK(QuadsThroughOurDevice)->Unit(benchmark::kMillisecond)->UseRealTime();

void QuadsThroughSdl(benchmark::State& state) {
    // Both hints have to be set before SDL opens its video driver and creates the renderer, which
    // is when they are read.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, kWidth, kHeight, SDL_WINDOW_OPENGL);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    if (!renderer) return state.SkipWithError(SDL_GetError());
    std::array<SDL_Texture*, kTextures> textures;
    for (SDL_Texture*& texture : textures) {
        texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                                    kTextureSize, kTextureSize);
        // The pitch is in bytes: 64 pixels of 4 bytes make 256. SDL copies the pixels, so the
        // temporary vector may go at the end of the call.
        SDL_UpdateTexture(texture, nullptr, Pixels().data(), kTextureSize * 4);
        SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    }
    const std::vector<Place> places = Places();
    state.SetLabel(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
    for (auto _ : state) {
        for (const Place& place : places) {
            const float right = place.x + kQuadSize, bottom = place.y + kQuadSize;
            // Only red varies, from 51 for a shade of 0.2 to 242 for 0.95.
            const SDL_Color tint{static_cast<uint8_t>(place.shade * 255), 255, 255, 255};
            const std::array<SDL_Vertex, 4> corners{{{{place.x, place.y}, tint, {0, 0}},
                                                     {{right, place.y}, tint, {1, 0}},
                                                     {{right, bottom}, tint, {1, 1}},
                                                     {{place.x, bottom}, tint, {0, 1}}}};
            // The corners run round the quad, so both triangles share the diagonal from 0 to 2.
            constexpr std::array<int, 6> kTwoTriangles{0, 1, 2, 0, 2, 3};
            SDL_RenderGeometry(renderer, textures[place.texture], corners.data(), 4, kTwoTriangles.data(), 6);
        }
        // SDL gathers geometry in batches. Unflushed, the last of it would not have reached GL
        // when glFinish waits.
        SDL_RenderFlush(renderer);
        glFinish();
    }
    // This frees the renderer's textures too.
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_Quit();
}
BENCHMARK(QuadsThroughSdl)->Unit(benchmark::kMillisecond)->UseRealTime();

// What the calling thread pays for a quad, until the frame ends.
void IssuingAQuad(benchmark::State& state) {
    Ours ours;
    for (auto _ : state) {
        ours.Issue();
        // The frame must still end on each pass, or the quads would pile up, but its cost isn't
        // part of issuing them.
        state.PauseTiming();
        Drawing::Current().EndFrame();
        glFinish();
        state.ResumeTiming();
    }
    // The rate is quads of all passes per second, and inverting it gives seconds per quad: 100
    // passes in 0.05 s are 500,000 quads at 100 ns each.
    state.counters["per quad"] = benchmark::Counter(
        kQuads, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(IssuingAQuad)->Unit(benchmark::kMicrosecond)->Iterations(100);

}  // namespace
}  // namespace tarnwick::host
