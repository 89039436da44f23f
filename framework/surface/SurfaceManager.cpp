/*
 * Owns the view, the pad and the banner through a single manager, and works out their sizes and
 * places from the device's state and the open forms. A layout runs in stages: orientation, system
 * bars, advertisement, room, pad style, pad height, placement. Later stages read what earlier ones
 * stored or changed, so their order matters. The orientation settings are static and are kept in
 * PlayerPrefs. Draw then paints the surfaces, with the touch effects on top.
 */
#include "framework/surface/SurfaceManager.h"

#include <algorithm>

#include "base/R/Library/Veltolib.h"
#include "base/teskel/ad/AdMobView.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/VeltoEngine.h"
#include "framework/form/FormManager.h"
#include "framework/surface/TouchEffectManager.h"
#include "framework/surface/VfGameBanner.h"
#include "framework/surface/VfGameView.h"
#include "host/Thread.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using form::FormManager;
using form::VfFormBase;
using teskel::ad::AdMobView;
using teskel::form::ScreenCapture;
using teskel::io::PlayerPrefs;
using teskel::native::VeltoPlugin;
using teskel::surface::SurfaceBase;
using teskel::ui::Canvas;
using teskel::ui::Graphics;
using teskel::ui::IApplication;
using Styles = VfGamePad::Styles;

// What the surfaces share, in pixels.
struct SurfaceManager::Room {
    // MeasureRoom has already taken the strip for the banner or the safe area off both heights, so
    // later steps must not subtract it again.
    int32_t appHeight;
    int32_t width, height;  // of the canvas
    int32_t bannerHeight = 0;

    // Only a banner at the top pushes the view and the pad down.
    int32_t Top() const { return Config::AD_LOCATION == 0 ? bannerHeight : 0; }
};

namespace {

constexpr int32_t kGameSide = 240;  // units
// -1 has two uses: as a saved value it means that no orientation was stored yet, as an argument of
// SetOrientation it lets the screen turn freely.
constexpr int32_t kAutomatic = -1, kPortrait = 0, kUpsideDown = 2;

IApplication& App() {
    return VfFormBase::app_();
}

int32_t Pixels(int32_t units) {
    // The ratio is a percentage: at 450, 240 units make 450 * 240 / 100 = 1080 pixels. The 0.01
    // lifts a product that float rounding left just short of a whole number.
    return ToInt(App().GetScaleRatio() * units / 100 + 0.01f);
}

bool IsUpright(int32_t orientation) {
    return orientation == kPortrait || orientation == kUpsideDown;
}

bool PlayerMayTurn() {
    return Config::SCREEN_ROTATION && !Config::ADMOB_ENABLE;
}

void Resize(SurfaceBase& surface, int32_t width, int32_t height) {
    // Running effects were given their points for the old size, so they go when it changes. With
    // an unchanged size they must stay, because the layout is repeated for each paint.
    if (surface.width_ != width || surface.height_ != height)
        TouchEffectManager::GetInstance().RemoveSurface(&surface);
    surface.SetSize(width, height);
}

}  // namespace

std::unique_ptr<SurfaceManager> SurfaceManager::instance_;

SurfaceManager::SurfaceManager() {
    const int32_t width = App().GetWidth(), height = App().GetHeight();
    // True when the reported sides contradict IsSide, as with 1280 by 800 while the device says it
    // is upright. MeasureRoom needs this to tell which side should be the longer one.
    wide_ = App().IsSide() ? width < height : height < width;
    LoadOrientation();
    VfGameView::Load();
    view_ = VeltoEngine::Types::GameView.Create();
    gpad_ = VeltoEngine::Types::GamePad.Create();
    gban_ = VeltoEngine::Types::GameBanner.Create();
    surfaceList_ = {view_, gpad_, gban_};
}

void SurfaceManager::Setup() {
    if (instance_) return;
    instance_ = std::make_unique<SurfaceManager>();
    // The canvas gets a plain pointer; instance_ stays the owner.
    Canvas::GetInstance().SetSurfaceManager(instance_.get());
}

void SurfaceManager::Dispose() {
    // The effects refer to the surfaces, so they are dropped before the manager lets go of those.
    TouchEffectManager::GetInstance().Dispose();
    instance_ = nullptr;
}

// ---- Orientation

void SurfaceManager::LoadOrientation() {
    autoRotation_ = PlayerPrefs::GetInt(PREF_AUTO_ROTATION, 1) == 1;
    screenOrientation_ = PlayerPrefs::GetInt(PREF_SCREEN_ORIENTATION, kAutomatic);
    // On the first start the present orientation is taken and saved, so that later starts find a
    // definite one.
    if (screenOrientation_ == kAutomatic) {
        screenOrientation_ = App().GetOrientation();
        PlayerPrefs::SetInt(PREF_SCREEN_ORIENTATION, screenOrientation_);
        PlayerPrefs::Save();
    }
    // A saved sideways orientation isn't applied yet at this point. AdjustOrientation does that
    // once a form that allows it fills the screen.
    if (Config::SCREEN_ROTATION) App().SetOrientation(autoRotation_ ? kAutomatic : UprightOrientation());
}

bool SurfaceManager::IsAutoRotation() {
    return PlayerMayTurn() && autoRotation_;
}

void SurfaceManager::SetAutoRotation(bool enable) {
    if (!PlayerMayTurn()) return;
    autoRotation_ = enable;
    // Switching off freezes the orientation of this moment; switching on leaves the last frozen
    // one stored. The screen itself follows with the next AdjustOrientation.
    if (!enable) screenOrientation_ = App().GetOrientation();
    PlayerPrefs::SetInt(PREF_AUTO_ROTATION, enable ? 1 : 0);
    PlayerPrefs::SetInt(PREF_SCREEN_ORIENTATION, screenOrientation_);
    PlayerPrefs::Save();
}

// For screens that can't lie on their side.
int32_t SurfaceManager::UprightOrientation() {
    // The player's fixed choice wins if it is upright, then the present orientation, then
    // portrait. With 2 saved and rotation off the result is 2; with the device and the choice both
    // sideways it is 0.
    if (!autoRotation_ && IsUpright(screenOrientation_)) return screenOrientation_;
    return IsUpright(App().GetOrientation()) ? App().GetOrientation() : kPortrait;
}

void SurfaceManager::AdjustOrientation() {
    if (Config::LANDSCAPE_GAME || !Config::SCREEN_ROTATION) return;
    // The topmost form that fills the screen decides, so a smaller one opened over it doesn't turn
    // the screen.
    const auto screen = FormManager::GetInstance().FindFromTop<VfFormBase>(
        [](const VfFormBase& form) { return form.IsFilledScreen(); });
    if (!screen) return;
    if (!screen->CanRotatateScreen() || Config::ADMOB_ENABLE)
        return App().SetOrientation(UprightOrientation());
    App().SetOrientation(IsAutoRotation() ? kAutomatic : screenOrientation_);
}

// ---- The layout

void SurfaceManager::AdjustSurfaceLayout() {
    if (FormManager::GetInstance().GetFormsNum() == 0) return;
    // Orientation and bars can change the sizes that the application reports, and the banner's
    // height is read in MeasureRoom, so these three steps come before it.
    AdjustOrientation();
    const bool fullscreen = AdjustFullscreen();
    UpdateAdMobView();
    const Room room = MeasureRoom();
    view_->scaleRatio_ = gpad_->scaleRatio_ = App().GetScaleRatio();

    // With a ratio of 300 and a viewport 240 high the game needs 720 pixels. Of 1600 with a status
    // bar of 60 that leaves 820, and the full pad has capacity if it is no higher. AdjustPadStyle
    // and AdjustPadHeight both rely on this flag.
    const int32_t needed = ToInt(view_->scaleRatio_ * App().GetViewport().Height / 100);
    const int32_t statusBar = fullscreen ? 0 : Canvas::GetStatusBarHeight();
    gpad_->fullPadCapacity_ = room.appHeight - needed - statusBar >= Pixels(VfGamePad::SIZE_FULL);
    AdjustPadStyle();
    PlaceSurfaces(room, AdjustPadHeight(room));
    adjusted_ = true;
}

// Returns whether the system's bars are hidden.
bool SurfaceManager::AdjustFullscreen() const {
    constexpr int32_t kFirstLevelWithBars = 24, kMillisToHide = 100;
    const bool oldSystem =
        Config::Platform() == common::cfg::Platforms::Android && VeltoPlugin::GetSDK() < kFirstLevelWithBars;
    const bool wanted =
        !StatusBar || App().GetWidth() > App().GetHeight() || Config::LANDSCAPE_GAME || oldSystem;
    // The canvas is only told about a change. The pad's height is 0 until PlaceSurfaces has run,
    // which limits the wait below to the time before the first layout.
    if (wanted == Canvas::IsFullscreen()) return wanted;
    Canvas::Fullscreen(wanted);
    // Waits for a moment, because the first picture should already have its final size.
    if (gpad_->height_ == 0) std::ignore = host::Thread::Sleep(kMillisToHide);
    return wanted;
}

void SurfaceManager::UpdateAdMobView() {
    if (ScreenCapture::IsCapturing()) return;
    AdMobView::UpdateAdMobView();
    // AdjustPadHeight reads SIZE_PLAIN later in the same layout, so it starts from the default
    // again.
    VfGamePad::SIZE_PLAIN = VfGamePad::SIZE_PLAIN_DEFAULT;
}

int32_t SurfaceManager::GetSafeAreaBottom() {
    constexpr int32_t kPixelsOfPoint = 3;
    const Array<int32_t> insets = VeltoPlugin::GetSafeArea(false);
    const VfGamePad* pad = VfGamePad::GetInstance();
    // The null test has to come before the index. An inset of 34 gives 34 * 3 = 102 pixels; a pad
    // that lies over the view gives 0.
    return insets.IsNull() || (pad && pad->IsOverlapStyle())
               ? 0
               : insets[VeltoPlugin::SAFEAREA_BOTTOM] * kPixelsOfPoint;
}

SurfaceManager::Room SurfaceManager::MeasureRoom() {
    int32_t appWidth = App().GetWidth();
    Room room{App().GetHeight(), Canvas::GetInstance().GetWidth2(), Canvas::GetInstance().GetHeight2()};
    // While it turns, a device may still report its old size.
    const bool stale = App().IsSide() != wide_ ? appWidth < room.appHeight : room.appHeight < appWidth;
    if (stale && Config::APPLI_TYPE == Config::APPLITYPE_ANDROID && !Config::TESKEL_EDITOR) {
        std::swap(room.appHeight, appWidth);
        std::swap(room.width, room.height);
    }
    const bool banner =
        Config::ADMOB_ENABLE && (room.appHeight > appWidth || Config::AD_SIZE == AdMobView::kAdaptiveSize);
    if (banner) room.bannerHeight = AdMobView::GetAdHeight();
    // The strip holds either the banner or the safe area, not both. A height of 2000 with a banner
    // of 150 leaves 1850.
    const int32_t reserved = banner ? room.bannerHeight : std::max(GetSafeAreaBottom(), 0);
    showSafeArea_ = !banner && reserved > 0;
    room.appHeight -= reserved;
    room.height -= reserved;
    return room;
}

void SurfaceManager::AdjustPadStyle() {
    Styles style = VfGamePad::DefaultStyle;
    // Later rules override earlier ones: a pulled-out pad needs enough capacity to become full, a
    // wide screen turns any style into Overlap, and OnUpdateStyle has the last word.
    if (VfGamePad::FullPad && gpad_->PullFullPad && gpad_->fullPadCapacity_) style = Styles::Full;
    const bool upright = App().GetWidth() < App().GetHeight();
    if (!upright || (Config::LANDSCAPE_GAME && style != Styles::Tiny)) style = Styles::Overlap;
    style = gpad_->OnUpdateStyle(style);
    // The exchange comes first in the condition, so the new style is stored even when the method
    // returns here. The rest is for a real change after the first layout.
    if (std::exchange(gpad_->Style, style) == style || !adjusted_) return;

    // The third caption has another key now.
    if (const auto top = As<VfFormBase>(FormManager::GetInstance().GetTopForm())) {
        top->UpdateSoftLabel();
        Canvas::GetInstance().UpdateSoftLabel();
    }
    if (Config::DEBUG && gpad_->IsOverlapStyle() && !Config::IsConsole()) gpad_->ShowDebugPanel();
}

// Returns the pixels that the pad takes from the view.
int32_t SurfaceManager::AdjustPadHeight(const Room& room) {
    using PlainSize = VfGamePad::PlainSize;
    constexpr int32_t kSlimAspect = 55, kAspectsOfShrinking = 10;  // width in percent of the height
    const int32_t plain = Pixels(VfGamePad::SIZE_PLAIN), smart = Pixels(VfGamePad::SIZE_PLAIN_SMART);
    // Styles other than Full and Plain take nothing from the view.
    int32_t height = gpad_->Style == Styles::Full ? Pixels(VfGamePad::SIZE_FULL) : 0;
    if (gpad_->Style == Styles::Plain) {
        const int32_t spare = room.appHeight - Pixels(kGameSide) - Canvas::GetStatusBarHeight();
        // The smallest size holds unless the debug panel has room or the full pad would fit. In
        // the latter case the height eases from plain towards smart as the screen gets wider: 1080
        // by 1800 is 60 percent, 5 of the 10 steps above 55.
        height = Pixels(VfGamePad::SIZE_PLAIN_MIN);
        if (Config::DEBUG && gpad_->ShowDebug() && spare >= plain && !ScreenCapture::IsCapturing())
            height = plain;
        else if (VfGamePad::FullPad && gpad_->fullPadCapacity_)
            height = teskel::graph::Graph::Easing(plain, smart, kAspectsOfShrinking,
                                                  Div(room.width * 100, room.height) - kSlimAspect, 0);
        gpad_->plainSize_ = height >= plain  ? PlainSize::Full
                            : height < smart ? PlainSize::Mini
                                             : PlainSize::Smart;
    }
    // Back from pixels to units: 600 pixels at a ratio of 300 are 200.
    gpad_->padHeight_ = ToInt(height * 100 / gpad_->scaleRatio_);
    return height;
}

void SurfaceManager::PlaceSurfaces(const Room& room, int32_t padHeight) {
    if (Config::LANDSCAPE_GAME || gpad_->IsOverlapStyle()) {
        Resize(*view_, room.width, room.height);
        view_->SetLocation(0, room.Top());
    } else {
        int32_t height = room.height - padHeight;
        if (Config::APPLI_TYPE == Config::APPLITYPE_IPHONE && !ScreenCapture::IsCapturing())
            height -= Canvas::GetStatusBarHeight();
        const int32_t least = Pixels(App().GetViewport().Height);
        // A viewport without height must not shrink the view to nothing.
        if (layoutMode_ && least >= 1) height = std::min(height, least);
        Resize(*view_, Pixels(kGameSide), height);
        // Spare height goes above the view, so that it rests on the pad: 1800 minus a pad of 600
        // and a view of 1080 moves it down by 120.
        view_->SetLocation((room.width - view_->width_) / 2,
                           room.Top() + std::max(room.height - padHeight - height, 0));
    }
    // The pad's surface covers the whole room in every style; padHeight only shortens the view.
    Resize(*gpad_, room.width, room.height);
    gpad_->SetLocation(0, room.Top());

    gban_->SetSize(room.width, room.bannerHeight);
    // Without advertisements the banner starts at the lower edge of the screen, which its Visible
    // takes as hidden.
    gban_->SetLocation(0, !Config::ADMOB_ENABLE      ? App().GetHeight()
                          : Config::AD_LOCATION == 0 ? 0
                                                     : room.height);
}

// ---- The paint

void SurfaceManager::Draw(Graphics& g) {
    using R::Library::Veltolib;
    // Asked again because the pad may have changed its style since the room was measured. A
    // picture higher than the strip is cut, a lower one is stretched to fill it.
    if (const int32_t reserved = showSafeArea_ ? GetSafeAreaBottom() : 0; reserved > 0) {
        const auto& filler = Veltolib::img()[Veltolib::SAFEAREA_BG];
        g.DrawScaledImage(filler, 0, gpad_->y_ + gpad_->height_, gpad_->width_, reserved, 0, 0,
                          filler->GetWidth(), std::min(reserved, filler->GetHeight()));
    }
    SurfaceManagerBase::Draw(g);
    TouchEffectManager::GetInstance().Draw(g);
    // Comes after the drawing, so a new effect is painted at least once before it can end.
    TouchEffectManager::GetInstance().Frame();
}

void SurfaceManager::DrawComponents(Graphics& g) {
    if (gpad_->visibleTouchRange_ && (gpad_->IsTouch() || view_->IsTouch()))
        SurfaceManagerBase::DrawComponents(g);
}

}  // namespace tarnwick::velto::framework::surface
