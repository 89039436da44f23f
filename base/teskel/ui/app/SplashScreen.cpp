/*
 * Shows one picture for three seconds, worked out anew in each frame from the time since the first
 * draw. Start sets the faster frame rate, Draw is to be called once a frame, and Dispose gives the
 * old rate back. The picture's size decides its look: exactly 1920 by 1080 fills the screen, any
 * other size becomes a fading emblem.
 */
#include "base/teskel/ui/app/SplashScreen.h"

#include "base/R/Library/Veltolib.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::ui {

using host::Screen;

namespace {

constexpr int32_t kFrameRate = 60;
// Milliseconds since the first draw. An emblem fades in from 300 to 800, stays until 2000 and is
// gone at 2500; its plain ground remains until 3000.
constexpr int64_t kFadeIn = 300, kFadeOut = 2000, kFadeMillis = 500, kEnd = 3000;
constexpr int32_t kFullWidth = 1920, kFullHeight = 1080;

// In the middle of the screen, at this width.
type::Rect Centred(const Image& image, int32_t width) {
    const int32_t height = Div(width * image.GetHeight(), image.GetWidth());
    return {Screen::Width() / 2 - width / 2, Screen::Height() / 2 - height / 2, width, height};
}

void Stretch(Graphics& g, const Ref<Image>& image, const type::Rect& from, const type::Rect& to) {
    g.DrawScaledImage(image, to.X, to.Y, to.Width, to.Height, from.X, from.Y, from.Width, from.Height);
}

// A picture of a whole screen is as large as it fits, and its outermost pixels fill what is left.
void DrawFull(Graphics& g, const Ref<Image>& image) {
    const Canvas& canvas = Canvas::GetInstance();
    // With canvas and screen at 1600 by 1200, the height would allow a width of 2133, so 1600
    // wins. The picture is then 900 high, with 150 free above and below.
    const type::Rect at =
        Centred(*image, std::min(canvas.GetWidth(), canvas.GetHeight() * kFullWidth / kFullHeight));
    const int32_t below = Screen::Height() - at.Bottom(), beside = Screen::Width() - at.Right();
    // The top, bottom and right strips reach one pixel into the picture's place, so that no gap
    // shows at the seam. The picture comes last and covers that pixel.
    if (at.Y > 0) Stretch(g, image, {0, 0, kFullWidth, 1}, {at.X, 0, at.Width, at.Y + 1});
    if (below > 0)
        Stretch(g, image, {0, kFullHeight - 1, kFullWidth, 1}, {at.X, at.Bottom() - 1, at.Width, below + 1});
    if (at.X > 0) Stretch(g, image, {0, 0, 1, kFullHeight}, {0, at.Y, at.X, at.Height});
    if (beside > 0)
        Stretch(g, image, {kFullWidth - 1, 0, 1, kFullHeight}, {at.Right() - 1, at.Y, beside + 1, at.Height});
    Stretch(g, image, {0, 0, kFullWidth, kFullHeight}, at);
}

// A smaller picture fades in from the colour of its corner pixel, and out into it again.
void DrawEmblem(Graphics& g, const Ref<Image>& image, int64_t millis) {
    using graph::Graph;
    constexpr int64_t kOpaque = 255;
    const int64_t alpha = millis < kFadeOut
                              ? Graph::Easing(int64_t{0}, kOpaque, kFadeMillis, millis - kFadeIn, 0)
                              : Graph::Easing(kOpaque, int64_t{0}, kFadeMillis, millis - kFadeOut, 0);
    // Filled before the opacity is pushed, so that the ground stays solid while the picture fades.
    g.FillRect(0, 0, Screen::Width(), Screen::Height(), OpaqueColor(image->GetRGBPixel(0, 0)));
    const auto fading = pushed::Opacity(g, static_cast<int32_t>(alpha));
    Stretch(g, image, {0, 0, image->GetWidth(), image->GetHeight()},
            Centred(*image, Canvas::GetInstance().GetWidth() / 2));
}

void Paint(int64_t millis) {
    const Ref<Seb>& set = R::Library::Veltolib::Splash();
    const Ref<Image> image = set->GetImage(set->GetSprite(0, 0).TexId);
    image->Use();
    Canvas& canvas = Canvas::GetInstance();
    Graphics* g = canvas.BeginPaint();
    if (!g) return;
    const Finally end([&] { canvas.EndPaint(); });
    g->Scale(100);
    if (image->GetWidth() == kFullWidth && image->GetHeight() == kFullHeight) return DrawFull(*g, image);
    DrawEmblem(*g, image, millis);
}

}  // namespace

void SplashScreen::Start() {
    isDisposed_ = false;
    beginTime_ = 0;
    bkTargetFrameRate_ = Screen::FrameRate();
    Screen::SetFrameRate(kFrameRate);
}

void SplashScreen::Draw() try {
    const int64_t now = java::lang::JSystem::CurrentTimeMillis();
    // If the clock was set back, the three seconds start again instead of the time turning
    // negative.
    if (beginTime_ < 1 || now < beginTime_) beginTime_ = now;
    Paint(now - beginTime_);
    if (now - beginTime_ < kEnd) return;
    // Disposed first, so that the callback finds the old frame rate restored and may start another
    // splash.
    Dispose();
    if (OnFinishedMethod) OnFinishedMethod();
} catch (const std::exception& error) {
    util::Log::Survived(u"the splash", error);  // the game starts without it too
    Dispose();
}

void SplashScreen::Dispose() {
    // isDisposed_ begins as true, so a call before Start, or a second one, leaves the frame rate
    // alone.
    if (!std::exchange(isDisposed_, true)) Screen::SetFrameRate(bkTargetFrameRate_);
}

}  // namespace tarnwick::velto::teskel::ui
