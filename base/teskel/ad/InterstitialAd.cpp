/*
 * Runs a full-screen advertisement through loading, countdown, display and disposal by polling the
 * native state every 10 ms. Load stores the native handle and Show takes it from there, so Load
 * has to come first; without a handle Show just disposes and returns. The handle is guarded by a
 * lock because Dispose may come from another thread. The flags for the marks are static atomics
 * shared by all advertisements: the working thread sets them, and DrawLoading reads them to choose
 * what to draw.
 */
#include "base/teskel/ad/InterstitialAd.h"

#include "base/java/lang/JSystem.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/native/AdMobPlugin.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ad {

using java::lang::JSystem;
using java::lang::JThread;
using native::AdMobPlugin;
using ui::Graphics;
using ui::IApplication;
using util::Language;

namespace {

constexpr int64_t kPollMillis = 10;
constexpr int32_t kShade = Graphics::GetColorOfRGB(0, 0, 0, 128);

// The scale is a percentage: 300 pixels at a scale of 200 are 150 units.
float Units(const Graphics& g, int32_t pixels) {
    return static_cast<float>(pixels) * 100 / g.GetScale();
}

// The number sticks out of the lower right corner of the game's view.
void DrawCountDown(Graphics& g, int64_t seconds) {
    constexpr float kHeight = 17;
    const auto font = ui::pushed::FontSize(g, 9);
    const auto surfaces = ui::Canvas::GetInstance().Surfaces();
    const int32_t bottom =
        surfaces.empty() ? IApplication::GetHeight() : surfaces[0]->y_ + surfaces[0]->height_;
    const String text = Language::LT(u"広告まで <0>秒", seconds);
    const float width = g.StringWidthF(text) + 20;
    // The box is 20 units wider than the text and is pushed 10 past the right edge. With the text
    // 5 units inside the box, the text ends 5 units short of the screen's edge.
    const float left = Units(g, IApplication::GetWidth()) - width + 10, top = Units(g, bottom) - kHeight - 5;
    g.FillRect(left, top, width, kHeight, kShade);
    g.DrawRect(left, top, width, kHeight, Graphics::WHITE);
    g.DrawString(text, left + 5, top + 4, Graphics::ANCHOR_DEFAULT, Graphics::WHITE);
}

void DrawWaiting(Graphics& g, int64_t now) {
    constexpr int64_t kDotMillis = 200;
    const auto font = ui::pushed::FontSize(g, 10);
    const String text = Language::LT(u"広告読み込み中"), dots = u"...";
    // Measured with all three dots, so that the box keeps its place while their number changes.
    const float width = g.StringWidthF(text + dots), height = static_cast<float>(g.GetFont().GetHeight());
    const float left = (Units(g, IApplication::GetWidth()) - width) / 2;
    const float top = (Units(g, IApplication::GetHeight()) - height) / 2;
    g.FillRect(left - 12, top - 2, width + 24, height + 4, kShade);
    g.DrawRect(left - 13, top - 3, width + 26, height + 6, Graphics::WHITE);
    // The number of dots runs from 0 to 3 and changes every 200 ms: at 500 ms it is 500 / 200 & 3
    // = 2.
    g.DrawString(text + dots.Substring(0, static_cast<int32_t>(now / kDotMillis & 3)), left, top,
                 Graphics::ANCHOR_DEFAULT, Graphics::WHITE);
}

}  // namespace

// A null id stays null, which Load answers with an exception.
void InterstitialAd::SetAdUnitId(const String& id) {
    adUnitId_ = id.IsNull() ? id : AdMobPlugin::UnitIdForLanguage(id);
}

bool InterstitialAd::Load() {
    if (adUnitId_.IsNull()) throw ArgumentException(u"広告IDが未設定");
    // Taken before the request, so that the time the request itself needs counts towards the 20
    // seconds.
    const int64_t begin = JSystem::CurrentTimeMillis();
    showLoading_ = true;
    const Finally unmark(DisableShowLoading);
    SetInterstitial(AdMobPlugin::LoadInterstitialAd(adUnitId_));
    AwaitLoad(begin);
    return Interstitial() != nullptr;
}

void InterstitialAd::AwaitLoad(int64_t since) const {
    constexpr int64_t kPatienceMillis = 20'000;
    // Any state other than kLoad ends the wait, an error included.
    while (GetState() == kLoad && JSystem::CurrentTimeMillis() - since <= kPatienceMillis)
        JThread::Sleep(kPollMillis);
}

void InterstitialAd::Show() {
    // Disposes on every way out, the early return and exceptions included.
    const Finally end([this] { Dispose(); });
    if (!Interstitial()) return;
    showLoading_ = GetState() == kLoad;
    AwaitLoad(JSystem::CurrentTimeMillis());
    showLoading_ = false;
    if (isEnabledCountDown_) CountDown();
    AdMobPlugin::ShowInterstitialAd(Interstitial());
    while (GetState() == kShow)
        JThread::Sleep(kPollMillis);
}

void InterstitialAd::CountDown() {
    // The start is set before the flag, so that a frame that sees the flag doesn't count from an
    // earlier start.
    showCountBegin_ = JSystem::CurrentTimeMillis();
    showCountDown_ = true;
    while (JSystem::CurrentTimeMillis() - showCountBegin_ < COUNTDOWN_MILISECOND)
        JThread::Sleep(kPollMillis);
    showCountDown_ = false;
}

void InterstitialAd::Dispose() {
    showLoading_ = showCountDown_ = false;
    SetInterstitial(nullptr);
}

host::NativeHandle InterstitialAd::Interstitial() const {
    const std::lock_guard hold(lock_);
    return interstitial_;
}

// The swap leaves the old handle in the parameter, which is destroyed after the guard. The old
// handle is therefore let go outside the lock.
void InterstitialAd::SetInterstitial(host::NativeHandle interstitial) {
    const std::lock_guard hold(lock_);
    interstitial_.swap(interstitial);
}

int32_t InterstitialAd::GetState() const {
    return AdMobPlugin::GetInterstitialAdState(Interstitial());
}

bool InterstitialAd::IsLoaded() const {
    const int32_t state = GetState();
    return state == kLoaded || state == kShow;
}

void InterstitialAd::DrawLoading(Graphics& g) {
    const bool counts = isEnabledCountDown_ && showCountDown_;
    const IApplication* application = IApplication::GetCurrentApp();
    if (!application || (!counts && !showLoading_)) return;
    g.Scale(application->GetScaleRatio());
    const int64_t now = JSystem::CurrentTimeMillis();
    if (!counts) return DrawWaiting(g, now);
    const int64_t left = showCountBegin_ + COUNTDOWN_MILISECOND - now;
    // Rounds up to whole seconds: 2500 ms left show 3, and 999 show 1. Exactly 3000 would give 4,
    // which the clamp brings down to 3.
    DrawCountDown(g, std::clamp<int64_t>(left / 1000 + 1, 0, COUNTDOWN_MILISECOND / 1000));
}

}  // namespace tarnwick::velto::teskel::ad
