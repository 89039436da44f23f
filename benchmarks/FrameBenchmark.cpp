// A whole frame as the airport has it, without the game: a screen of 480 x 854 shows a corner of a target of
// 2048 x 2048 with 3,000 things that stand and 600 that move.
#include <benchmark/benchmark.h>

#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "host/drawing/Drawing.h"
#include "host/loop/Application.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using graphics::Offscreen;
using Pictures = host::Display::Pictures;

// Runs a real FrameLoop over a small application whose large off-screen target is filled by two
// callbacks, one for standing and one for moving sprites, and whose OnGui copies a corner of it to
// the screen. The three cases differ in how much of the target is declared as shown and in which
// pictures the display is asked for.
constexpr int32_t kWidth = 480, kHeight = 854, kSide = 2048;

class Airport : public host::Application {
public:
    explicit Airport(const Offscreen::Layout& layout) {
        sprite_->Clear(Graphics::RED);
        const auto moving = [this](Graphics& g, Offscreen&) {
            g.GLClear(true, true, false, Graphics::BLUE);
            return Scatter(g, 600);
        };
        const auto standing = [this](Graphics& g, Offscreen&) { return Scatter(g, 3000); };
        // The layout is captured by value, as the reference ends with the constructor. The two
        // painters hold this, so an Airport must stay where it was built.
        world_ = Offscreen::CreateOffscreen(
            moving, standing, [=] { return layout; }, 0, 1);
    }

    void OnGui(host::GuiEvent) override {
        Canvas& canvas = Canvas::GetInstance();
        Graphics::InitGUIGroup();
        // Takes a piece of screen size from the target's corner at 0, 0, without scaling.
        canvas.BeginPaint()->DrawImage(world_->GetImage(), 0, 0, 0, 0, kWidth, kHeight);
        canvas.EndPaint();
        Graphics::EndGUIGroup();
    }

private:
    bool Scatter(Graphics& g, int32_t count) const {
        // Places wrap at 2048: sprite 31 goes to 29, 2013. They repeat after 2048 sprites, so the
        // last 952 of 3,000 lie exactly on earlier ones.
        for (int32_t i = 0; i < count; i++)
            g.DrawImage(sprite_, i * 67 % kSide, i * 131 % kSide);
        return true;
    }

    const Ref<Image> sprite_ = Image::CreateImage(40, 30, Image::Format::ARGB32);
    Ref<Offscreen> world_;
};

void Frame(benchmark::State& state, Pictures pictures, int32_t shownWidth, int32_t shownHeight) {
    IApplication::SetUiThread();
    const auto display = host::Display::OpenHeadless(kWidth, kHeight, pictures);
    Airport airport({.width = kSide, .height = kSide, .shownWidth = shownWidth, .shownHeight = shownHeight});
    host::FrameLoop loop(airport, *display);
    host::Texture shown(1, 1);
    for (auto _ : state) {
        loop.Frame();
        if (pictures == Pictures::All) host::Drawing::Current().ReadScreen(shown);  // waits for the driver
    }
}
// Process CPU time takes in the threads of a driver that draws in software, which the calling
// thread's own time would miss.
BENCHMARK_CAPTURE(Frame, WholeTarget, Pictures::All, kSide, kSide)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(Frame, ShownCorner, Pictures::All, kWidth, kHeight)->MeasureProcessCPUTime()->UseRealTime();
// Nothing is read back in this case, so its time holds no wait for the driver.
BENCHMARK_CAPTURE(Frame, NobodyLooks, Pictures::Wanted, kWidth, kHeight)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
