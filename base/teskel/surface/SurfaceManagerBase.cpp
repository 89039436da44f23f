/*
 * Draws the surfaces from the back to the front, and turns what the fingers did since the last
 * update into events for the areas that the last paint registered. Both halves work on
 * surfaceList_. In an update the areas of all surfaces are gathered in components_, which holds
 * them only for that touch frame, and are offered the touch one by one until one takes it. A
 * controller's button can click an area in the same pass. Around this lie the strip at the bottom,
 * whose size stays as the last UpdateAutoSafeArea left it, and a phone's frame for the editor.
 */
#include "base/teskel/surface/SurfaceManagerBase.h"

#include <algorithm>
#include <ranges>

#include "base/Finally.h"
#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Joystick.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::surface {

using common::cfg::Config;
using native::VeltoPlugin;
using R::Library::Veltolib;
using type::Alignment;
using ui::Graphics;
using util::Profiler;

namespace {

// A controller's button clicks the area that shows it. Whether it did.
bool ClickByGlyph(const Ref<TouchComponent>& area) {
    TouchOption* option = area->option.Get();
    if (!option || !option->button || !option->onTouchEvent) return false;
    if (!ui::Joystick::CheckKeyPulse(static_cast<ui::Joystick::Buttons>(option->button->button)))
        return false;
    // The handler is taken out of the option before it runs, so a further press can't call it
    // again until the option has been given a handler anew.
    std::exchange(option->onTouchEvent, nullptr)({TouchEvent::TYPE_CLICK, area});
    return true;
}

void DrawSafeAreaStrip(Graphics& g, int32_t height) {
    constexpr int32_t kFillerImage = 8;
    if (height <= 0 || !Veltolib::resource) return;
    const Ref<ui::Image>& filler = Veltolib::img()[kFillerImage];
    g.DrawScaledImage(filler, 0, static_cast<float>(VeltoPlugin::GetHeight() - height),
                      static_cast<float>(VeltoPlugin::GetWidth()), static_cast<float>(height), 0, 0,
                      filler->GetWidth(), filler->GetHeight());
}

// ---- The editor plays a phone with a camera in its screen

bool PlaysBezelless() {
    return Config::TESKEL_EDITOR && VeltoPlugin::IsBezelless();
}

// A click on the camera turns the phone round.
void MoveSensorHousing() {
    // The band reaches 310 pixels up and down from the middle: on a screen 1200 high, a click
    // counts from y 290 to 910.
    constexpr float kHalfHeight = 310, kWidth = 70;
    const host::Input& input = host::Input::Current();
    const host::Point at = input.MouseAt();
    if (!input.MouseDown(0) ||
        std::abs(at.y - static_cast<float>(VeltoPlugin::GetHeight() / 2)) > kHalfHeight)
        return;
    // The side is read once, before either test. If the second test read it again, it would see
    // the side that the first had just set.
    const Alignment side = VeltoPlugin::GetSensorHousing();
    if (side == Alignment::Left && at.x <= kWidth) VeltoPlugin::SetSensorHousing(Alignment::Right);
    if (side == Alignment::Right && at.x >= static_cast<float>(VeltoPlugin::GetWidth()) - kWidth)
        VeltoPlugin::SetSensorHousing(Alignment::Left);
}

void DrawPhone(Graphics& g) {
    // The order matters, as each name's position is the frame number passed to Draw.
    enum Frame { TopLeft, TopRight, BottomLeft, BottomRight, CameraLeft, CameraRight, HomeBar };
    constexpr float kScale = 2, kHomeBarAbove = 41, kUprightHomeBar = 0.7f;
    if (!Veltolib::resource) return;
    const auto width = static_cast<float>(VeltoPlugin::GetWidth());
    const auto height = static_cast<float>(VeltoPlugin::GetHeight());
    const auto draw = [&](Frame frame, float x, float y, float squeeze = 1) {
        const auto scaled = ui::pushed::Transform(g, ui::Matrix::Scale(kScale * squeeze, kScale, 0, 0));
        Veltolib::IPhoneX()->Draw(g, x, y, frame, -1);
    };
    // The upper corners are drawn only when the screen lies on its side, the lower ones either
    // way.
    if (width > height) {
        draw(TopLeft, 0, 0);
        draw(TopRight, width, 0);
    }
    draw(BottomLeft, 0, height);
    draw(BottomRight, width, height);
    if (VeltoPlugin::GetSensorHousing() == Alignment::Left) draw(CameraLeft, 0, height / 2);
    if (VeltoPlugin::GetSensorHousing() == Alignment::Right) draw(CameraRight, width, height / 2);
    draw(HomeBar, width / 2, height - kHomeBarAbove, width > height ? 1 : kUprightHomeBar);
}

}  // namespace

SurfaceManagerBase::~SurfaceManagerBase() {
    ui::Canvas& canvas = ui::Canvas::GetInstance();
    // Another manager may have taken the place already, and then the canvas keeps that one.
    if (canvas.GetSurfaceManager() == this) canvas.SetSurfaceManager(nullptr);
    components_.clear();
    surfaceList_.clear();
    TouchOption::buffer.Rewind();  // callbacks must not keep forms alive
}

type::Rect SurfaceManagerBase::GetBoundingRect() const {
    if (surfaceList_.empty()) return {};
    // The limits start inside out, so the first surface replaces all four. That is why an empty
    // list has to return earlier: right - left would overflow. Surfaces at x 0 and 300, with
    // widths 300 and 100, give a width of 400.
    int32_t left = INT32_MAX, top = INT32_MAX, right = INT32_MIN, bottom = INT32_MIN;
    for (const auto& surface : surfaceList_) {
        left = std::min(left, surface->x_);
        top = std::min(top, surface->y_);
        right = std::max(right, surface->x_ + surface->width_);
        bottom = std::max(bottom, surface->y_ + surface->height_);
    }
    return {left, top, right - left, bottom - top};
}

// ---- The paint

void SurfaceManagerBase::ClearTouchComponent() {
    for (const auto& surface : surfaceList_)
        surface->ClearTouchComponent();
}

// The shift is added to the positions that AdjustSurfaceLayout leaves, so that method must set
// them afresh each time, or the surfaces would wander further with every paint. A window 1000 wide
// around an application of 800 moves them by 500 - 400 = 100.
void SurfaceManagerBase::DoAdjustSurfaceLayout() {
    AdjustSurfaceLayout();
    if (Config::APPLI_TYPE != Config::APPLITYPE_STEAM) return;
    // The desktop store's edition fills only the middle of an oddly shaped window.
    const int32_t dx = VeltoPlugin::GetWidth() / 2 - ui::IApplication::GetWidth() / 2;
    const int32_t dy = VeltoPlugin::GetHeight() / 2 - ui::IApplication::GetHeight() / 2;
    for (const auto& surface : surfaceList_)
        surface->SetLocation(surface->x_ + dx, surface->y_ + dy);
}

void SurfaceManagerBase::BeginTouchRegist(Graphics& g) {
    for (const auto& surface : surfaceList_ | std::views::reverse)
        surface->BeginTouchRegist(g);
    TouchOption::buffer.Rewind();  // after the areas have let go of them
}

void SurfaceManagerBase::EndTouchRegist(Graphics& g) {
    for (const auto& surface : surfaceList_ | std::views::reverse)
        surface->EndTouchRegist(g);
}

// Goes by index and holds a Ref of its own, so a surface stays alive while it draws even if its
// drawing changes the list.
void SurfaceManagerBase::Draw(Graphics& g) {
    for (size_t i = 0; i < surfaceList_.size(); i++)
        DrawSurface(g, *Ref(surfaceList_[i]));
    g.ResetRender();
    if (IsDrawAutoSafeArea()) DrawSafeAreaStrip(g, GetAutoSafeArea(VeltoPlugin::SAFEAREA_BOTTOM));
    if (PlaysBezelless()) DrawPhone(g);
    if (!surfaceList_.empty()) paintRects_.Draw(g, *surfaceList_.front());
}

void SurfaceManagerBase::DrawSurface(Graphics& g, SurfaceBase& surface) {
    const Profiler::Controller sample(Profiler::Enabled() && Profiler::BeginSample(surface.GetTypeName()));
    g.ResetRender();
    // A copy, because drawing code may call SetAutoGLRender meanwhile; BeginGLRender and
    // EndGLRender must still come in pairs. The Finally below closes both the collecting and
    // currentSurface_ when OnDraw throws, too.
    const bool collects = autoGLRender_;
    if (collects) g.BeginGLRender(autoGLRenderClipEnable_);
    currentSurface_ = &surface;
    const Finally end([&] {
        currentSurface_ = nullptr;
        if (collects) g.EndGLRender();
    });
    surface.OnDraw(g);
}

void SurfaceManagerBase::DrawComponents(Graphics& g) {
    constexpr int32_t kTint = 32;
    for (const auto& surface : surfaceList_) {
        const auto pixels = [&](int32_t units) {
            // Cuts off the fraction: at a scale of 150, 7 units become 10 pixels, not 10.5. The
            // surface's own position is in pixels already and isn't scaled.
            return std::trunc(surface->scaleRatio_ / 100 * static_cast<float>(units));
        };
        const auto areas = surface->Components();
        for (const auto& area : areas | std::views::reverse) {
            const float x = static_cast<float>(surface->x_) + pixels(area->x);
            const float y = static_cast<float>(surface->y_) + pixels(area->y);
            {
                const auto tinted = ui::pushed::Opacity(g, kTint);
                g.FillRect(x, y, pixels(area->width), pixels(area->height), Graphics::AQUA);
            }
            g.DrawRect(x, y, pixels(area->width) - 1, pixels(area->height) - 1, Graphics::RED);
        }
    }
}

// ---- The update

void SurfaceManagerBase::DoEvents() {
    for (const auto& surface : surfaceList_)
        surface->DoBegin();
    // If a handler fails, every surface must still end its frame. Otherwise it would get no more touches.
    std::exception_ptr error;
    // Keeps the first error only and lets the later steps run. It is thrown again once all
    // surfaces have been through DoEnd, and what follows in DoEvents is then left out for this
    // update.
    const auto attempt = [&](auto step) {
        try {
            step();
        } catch (const std::exception&) {
            if (!error) error = std::current_exception();
        }
    };
    attempt([this] { OfferTouch(); });
    components_.clear();
    // If a step shortens the list, at() throws inside attempt for a place that is gone, and the
    // loop goes on with the next lower one.
    for (size_t i = surfaceList_.size(); i-- > 0;)
        attempt([&] { Ref(surfaceList_.at(i))->DoEnd(); });
    if (error) std::rethrow_exception(error);

    if (PlaysBezelless()) MoveSensorHousing();
    if (!surfaceList_.empty()) paintRects_.Update(*surfaceList_.front());
}

// The sort is upward and stable, and the list is walked from its end. So the highest priority
// comes first, and among equals the area registered last on the latest surface. Priorities 0, 5, 0
// are tried as 5, then the second 0, then the first. ClickByGlyph gets its turn only where DoEvent
// declined, and whichever succeeds ends the search for all areas behind it.
void SurfaceManagerBase::OfferTouch() {
    for (const auto& surface : surfaceList_) {
        const auto areas = surface->Components();
        components_.insert(components_.end(), areas.begin(), areas.end());
        surface->ProcessTouchDown();
    }
    SurfaceBase::SortByPriority(components_);
    for (size_t i = components_.size(); i-- > 0;)
        if (components_[i]->surface_->DoEvent(components_[i]) || ClickByGlyph(components_[i])) return;
}

// Priority plays no part here: an area counts even if another one lies over it.
bool SurfaceManagerBase::CheckTouchRightComponent(float x, float y) const {
    for (const auto& surface : surfaceList_) {
        for (const auto& area : surface->Components())
            if (area->Check(TouchOption::FLAG_RIGHT_CLICK) && surface->CheckTouchComponent(*area, x, y))
                return true;
    }
    return false;
}

// ---- Keys

void SurfaceManagerBase::OnKeyDown(int32_t key) {
    // The surface drawn on top hears first, but it can't keep the key from the others.
    for (const auto& surface : surfaceList_ | std::views::reverse)
        surface->OnKeyDown(key);
}

void SurfaceManagerBase::OnKeyDown(int32_t keyCode, const ui::KeyEvent& event) {
    for (const auto& surface : surfaceList_ | std::views::reverse)
        surface->OnKeyDown(keyCode, event);
}

void SurfaceManagerBase::OnKeyUp(int32_t keyCode, const ui::KeyEvent& event) {
    for (const auto& surface : surfaceList_ | std::views::reverse)
        surface->OnKeyUp(keyCode, event);
}

// ---- The strip at the bottom

bool SurfaceManagerBase::IsDrawAutoSafeArea() {
    // A square screen counts as portrait. A setting for one orientation rules out only the other,
    // so any further setting but SAFEAREA_B_NONE draws the strip in both.
    if (Config::SAFEAREA_TYPE_BOTTOM == Config::SAFEAREA_B_NONE) return false;
    const bool portrait = VeltoPlugin::GetHeight() >= VeltoPlugin::GetWidth();
    return Config::SAFEAREA_TYPE_BOTTOM !=
           (portrait ? Config::SAFEAREA_B_LANDSCAPE : Config::SAFEAREA_B_PORTRAIT);
}

// Must be called again after the screen turns or the setting changes, since GetAutoSafeArea reads
// only what is stored here. Null makes every side 0, and a strip of height 0 isn't drawn.
void SurfaceManagerBase::UpdateAutoSafeArea() {
    safeArea_ = IsDrawAutoSafeArea() ? VeltoPlugin::GetSafeArea(false) : nullptr;
}

int32_t SurfaceManagerBase::GetAutoSafeArea(int32_t index) {
    constexpr int32_t kPixelsPerInset = 3;
    // An inset of 20 gives 60 pixels. An index past the last side starts again at the first.
    return safeArea_.IsNull() ? 0 : safeArea_[index % VeltoPlugin::SAFEAREA_MAX] * kPixelsPerInset;
}

}  // namespace tarnwick::velto::teskel::surface
