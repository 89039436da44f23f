// A surface's geometry, its windows, and the touch areas that are registered on it.
#include "base/teskel/surface/SurfaceBase.h"

#include <algorithm>

#include "base/Finally.h"
#include "base/Number.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/DisplayMetrics.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::surface {

using component::UIComponent;
using native::VeltoPlugin;
using type::Point;
using ui::Canvas;
using ui::Graphics;
using ui::IApplication;

namespace {

template <class Is>
Ref<TouchComponent> FirstArea(const std::vector<Ref<TouchComponent>>& areas, Is is) {
    // Searches in the order of registration, so among areas with the same id or key the earliest
    // one wins.
    const auto found = std::find_if(areas.begin(), areas.end(), [&](const auto& area) { return is(*area); });
    return found == areas.end() ? nullptr : *found;
}

template <class Is>
int32_t IndexOf(const SurfaceBase::TouchList& list, Is is) {
    const auto found = std::find_if(list.begin(), list.end(), is);
    return found == list.end() ? -1 : static_cast<int32_t>(found - list.begin());
}

// Copies the matching events in their order; the type -1 stands for every type.
template <class Is>
std::vector<TouchEvent> EventsOf(const std::vector<TouchEvent>& events, int32_t type, Is is) {
    std::vector<TouchEvent> found;
    std::copy_if(events.begin(), events.end(), std::back_inserter(found),
                 [&](const TouchEvent& e) { return (type == -1 || e.type == type) && is(*e.component); });
    return found;
}

std::optional<TouchEvent> First(const std::vector<TouchEvent>& events) {
    return events.empty() ? std::nullopt : std::optional(events.front());
}

}  // namespace

SurfaceBase::MotionEventRecord::MotionEventRecord() {
    Clear();
}

SurfaceBase::SurfaceBase() : multiTouchEnable_(host::Input::Current().MultiTouch()) {}

String SurfaceBase::GetTypeName() const {
    return GetType() ? GetType()->SimpleName() : String(u"SurfaceBase");
}

// ---- Geometry

int32_t SurfaceBase::ToUnits(int32_t pixels) const {
    // The first step assumes the surface's own scale. While a window is open during a draw, the
    // second corrects for its smaller scale: 400 pixels at 200 are 200 units, and with the
    // graphics at 100 they become 200 * 100 / 50 = 400.
    const int32_t units = ToInt(static_cast<float>(pixels) * 100 / scaleRatio_ + 0.01f);
    if (!graphics_ || graphics_->GetScale() == scaleRatio_) return units;
    return ToInt(static_cast<float>(units) * 100 / (graphics_->GetScale() * 100 / scaleRatio_));
}

Point SurfaceBase::ToLocal(float x, float y) const {
    const double scale = scaleRatio_ / 100.0;
    return {ToInt((double{x} - x_) / scale), ToInt((double{y} - y_) / scale)};
}

// Adds the touch offset in pixels before scaling; LocalTouchToScreen takes it off again after
// scaling. The two must stay mirror images.
Point SurfaceBase::ScreenTouchToLocal(float x, float y) const {
    return ToLocal(x, y + static_cast<float>(GetTouchOffset()));
}

Point SurfaceBase::LocalTouchToScreen(float x, float y) const {
    const double scale = scaleRatio_ / 100.0;
    return {ToInt(x * scale + x_), ToInt(y * scale + y_ - GetTouchOffset())};
}

int32_t SurfaceBase::GetTouchOffset() const {
    constexpr float kDpiOfOffset = 320;
    int32_t offset = 0;
    const IApplication* application = IApplication::GetCurrentApp();
    if (application && application->TouchOffset()) {
        // touchOffset_ is meant for 320 dpi and grows with the density. An offset of 20 at 480 dpi
        // gives 30 pixels, and a resolution ratio of 50 makes that 15.
        const auto dots = static_cast<float>(util::DisplayMetrics::DensityDPI() * touchOffset_);
        offset = ToInt(dots / kDpiOfOffset * application->GetResolutionScaleRatio() / 100);
    }
    // Applies even when the application has touch offsets switched off, so the result can be
    // negative.
    if (!Canvas::IsFullscreen() && Canvas::GetStatusBarPosition() == 0)
        offset -= Canvas::GetStatusBarHeight();
    return offset;
}

Point SurfaceBase::GetMouseCursor() const {
    const Point mouse = IApplication::GetMouseCursor();
    // An empty position means there is no mouse. It is passed on unconverted, as scaling could
    // turn it into an ordinary point.
    if (mouse.IsEmpty()) return mouse;
    return ToLocal(static_cast<float>(mouse.X), static_cast<float>(mouse.Y));
}

Point SurfaceBase::GetMouseCursor(int32_t viewX, int32_t viewY, int32_t cursorX, int32_t cursorY,
                                  int32_t camX, int32_t camY, int32_t zoom) const {
    // While the left button is held there is no cursor position. Without a mouse the caller's
    // cursor comes back as given, and a zoom of 0 gives the camera position instead of a division
    // by zero.
    if (host::Input::Current().Mouse(0)) return Point::Null;
    const Point mouse = GetMouseCursor();
    if (mouse.IsEmpty()) return {cursorX, cursorY};
    if (zoom == 0) return {camX, camY};
    // Zoom is in percent: mouse 150, view 100, zoom 200 and camera 10 give 10 + 5000 / 200 = 35.
    return {camX + Div((mouse.X - viewX) * 100, zoom), camY + Div((mouse.Y - viewY) * 100, zoom)};
}

bool SurfaceBase::IsBezelless() const {
    const Canvas& canvas = Canvas::GetInstance();
    // On an upright canvas the surface must also reach down to the lower edge; on a wide or square
    // one the device alone decides.
    return VeltoPlugin::IsBezelless() &&
           (canvas.GetWidth() >= canvas.GetHeight() || y_ + height_ >= canvas.GetHeight());
}

type::Alignment SurfaceBase::GetSensorHousing() const {
    return IsBezelless() ? VeltoPlugin::GetSensorHousing() : type::Alignment::None;
}

type::Padding SurfaceBase::GetBezellessSafeArea() const {
    constexpr int32_t kPixelsPerInset = 3, kSpareBesideHousing = 14;
    type::Padding safe;
    if (!IsBezelless()) return safe;
    const Array<int32_t> insets = VeltoPlugin::GetSafeArea(false);
    // The spare part comes off before scaling and the rest can't go below 0. An inset of 44 with
    // 14 to spare at scale 200 gives 30 * 3 * 100 / 200 = 45 units.
    const auto units = [&](int32_t side, int32_t spare) {
        return ToInt(static_cast<float>(std::max(insets[side] - spare, 0) * kPixelsPerInset * 100) /
                     scaleRatio_);
    };
    const type::Alignment housing = GetSensorHousing();
    // Only the side with the housing is padded, and the bottom only when the screen is wider than
    // high. The top is not set here.
    if (housing == type::Alignment::Left) safe.Left = units(VeltoPlugin::SAFEAREA_LEFT, kSpareBesideHousing);
    if (housing == type::Alignment::Right)
        safe.Right = units(VeltoPlugin::SAFEAREA_RIGHT, kSpareBesideHousing);
    if (VeltoPlugin::GetHeight() < VeltoPlugin::GetWidth())
        safe.Bottom = units(VeltoPlugin::SAFEAREA_BOTTOM, 0);
    return safe;
}

// ---- Drawing

void SurfaceBase::OnDraw(Graphics& g) {
    windows_.clear();
    graphics_ = &g;
    // graphics_ points to the caller's object, so it must not outlive this call. The cleanup also
    // runs if Draw throws, and drops windows that were left open.
    const Finally end([this] {
        windows_.clear();
        graphics_ = nullptr;
    });
    Draw(g);
}

void SurfaceBase::BeginWindow(Graphics& g) {
    const IApplication* application = IApplication::GetCurrentApp();
    if (application) BeginWindow(g, application->GetViewport().Width, application->GetViewport().Height);
}

void SurfaceBase::BeginWindow(Graphics& g, int32_t viewWidth, int32_t viewHeight) {
    // Yields the percentage at which the view fits the room; an empty view gives 0 rather than a
    // division by zero.
    const auto fit = [](int32_t room, int32_t view) { return view == 0 ? 0 : Div(room * 100, view); };
    // The tighter direction decides, and 100 caps it so that a small view isn't enlarged. A 400 x
    // 200 view in a 300 x 200 surface gets 75 percent, which turns a scale of 200 into 150.
    const int32_t percent = std::min({100, fit(GetGameWidth(), viewWidth), fit(GetGameHeight(), viewHeight)});
    if (percent == 100) return;
    // The old scale must be saved before Scale changes it, as EndWindow restores it from here.
    windows_.push_back({&g, g.GetScale()});
    g.Scale(scaleRatio_ * static_cast<float>(percent) / 100);
}

void SurfaceBase::EndWindow() {
    if (windows_.empty()) return;
    windows_.back().g->Scale(windows_.back().scaleBefore);
    windows_.pop_back();
}

// ---- Registering touch areas

void SurfaceBase::BeginTouchRegist(Graphics&) {
    // Areas that somebody still refers to keep their contents; the free ones are reset and handed
    // out again during this pass.
    componentBuffer_.Rewind();
    registTouch_ = true;
}

bool SurfaceBase::registTouch() const {
    // The flag alone doesn't decide: a current Graphics that isn't a GUI one allows registering
    // even while the flag is off.
    return registTouch_ || (Graphics::GetCurrent() && !Graphics::GetCurrent()->IsGUI());
}

// Remembers the flag as it was instead of assuming true, so that a nested Touchless doesn't switch
// registering on too early. A null surface makes the guard do nothing.
SurfaceBase::Touchless::Touchless(SurfaceBase* surface)
    : surface_(surface), before_(surface && surface->registTouch_) {
    if (surface_) surface_->SetTouchRegistEnable(false);
}

SurfaceBase::Touchless::~Touchless() {
    if (surface_) surface_->SetTouchRegistEnable(before_);
}

bool SurfaceBase::CanForceRegistTouch() const {
    const Ref<form::FormBase> form = form::FormManagerBase::Current();
    return form && CanForceRegistTouch(*form);
}

Ref<TouchComponent> SurfaceBase::AddTouchComponent(int32_t id, int32_t x, int32_t y, int32_t width,
                                                   int32_t height, int32_t value, Ref<TouchOption> option) {
    TouchComponent area{this, id, x, y, width, height, value, std::move(option)};
    // A scroll track gets its direction as the second argument: 1 if it is wider than high, as 200
    // x 10 is, else 0. An option passed in is changed itself, not a copy. With a finger down, the
    // caller gets a separate area that isn't registered.
    if (IsScrollBg(id)) {
        if (!area.option) area.option = TouchOption::Create();
        area.option->args = Array<int32_t>::Of({area.option->GetArg(0, 1), width > height ? 1 : 0});
        // A finger that is down drags the bar; the track must not take it back.
        if (touch_) return New<TouchComponent>(std::move(area));
        FitScrollBg(area);
    }
    if (!registTouch()) return nullptr;

    // Stretching is horizontal only, so y and height stay. With scale 1.5 and offset 10, x 20
    // becomes 40 and width 40 becomes 60.
    if (const Graphics::StretchArea* stretch = Graphics::GetStretchArea()) {
        area.x = ToInt(stretch->scale * static_cast<float>(area.x) + static_cast<float>(stretch->x));
        area.width = ToInt(stretch->scale * static_cast<float>(area.width));
    }
    // SearchTouchId compares this owner, which keeps equal ids in different components apart.
    area.component = UIComponent::Current;
    // This reference points into the pool's vector, and another Take may move its elements. It
    // must be used up before the next one.
    const Ref<TouchComponent>& pooled = componentBuffer_.Take();
    *pooled = std::move(area);
    return AddTouchComponent(pooled);
}

Ref<TouchComponent> SurfaceBase::AddTouchComponent(const Ref<TouchComponent>& area) {
    // Null means that registering is off. If only CanRegistComponent refuses, the caller still
    // gets the area, but searches through components_ won't find it.
    if (!registTouch()) return nullptr;
    if (CanRegistComponent()) components_.push_back(area);
    return area;
}

// ---- Finding them

const Ref<TouchComponent>& SurfaceBase::GetComponent(int32_t index) const {
    if (index < 0 || index >= GetComponentLength()) ThrowIndexOutOfRange(index, GetComponentLength());
    return components_[static_cast<size_t>(index)];
}

Ref<TouchComponent> SurfaceBase::GetComponentId(int32_t id) const {
    return FirstArea(components_, [=](const TouchComponent& area) { return area.id == id; });
}

Ref<TouchComponent> SurfaceBase::GetComponent(int32_t id, int32_t value) const {
    return FindArea(TouchComponent::GetKey(id, value));
}

Ref<TouchComponent> SurfaceBase::FindArea(int64_t key) const {
    return FirstArea(components_, [=](const TouchComponent& area) { return area.GetKey() == key; });
}

Ref<TouchComponent> SurfaceBase::GetScrollBarComponent() const {
    return FirstArea(components_, [this](const TouchComponent& area) {
        return std::count(scrollBarComponents_.begin(), scrollBarComponents_.end(), area.id) > 0;
    });
}

bool SurfaceBase::CheckTouchComponent(const TouchComponent& area, float x, float y) const {
    // Takes plain screen pixels; the touch offset is not added here, unlike in ScreenTouchToLocal.
    const Point at = ToLocal(x, y);
    return area.Contains(at.X, at.Y);
}

// ---- What is touched

bool SurfaceBase::CheckTouch(int32_t id, int32_t value) const {
    // Counts an area as touched if it is pressed or its key is in the last touch list;
    // CheckFirstTouch looks in the start list instead.
    return IsPressed(id, value) || CheckTouchKey(lastTouchList_, TouchComponent::GetKey(id, value));
}

bool SurfaceBase::CheckFirstTouch(int32_t id, int32_t value) const {
    return IsPressed(id, value) || CheckTouchKey(startTouchList_, TouchComponent::GetKey(id, value));
}

int32_t SurfaceBase::SearchTouchId(const TouchList& list, int32_t id) {
    return IndexOf(list, [=](const TouchPoint& point) {
        // The id is taken out of the combined key, so any value matches, but only within the
        // current component. SearchTouchKey needs id and value to agree and ignores the component.
        return TouchComponent::GetId(point.key) == id && point.component->component == UIComponent::Current;
    });
}

int32_t SurfaceBase::SearchTouchKey(const TouchList& list, int64_t key) {
    return IndexOf(list, [=](const TouchPoint& point) { return point.key == key; });
}

std::vector<TouchEvent> SurfaceBase::GetTouchEventsId(int32_t id, int32_t type) const {
    return EventsOf(touchEvents_, type, [=](const TouchComponent& area) { return area.id == id; });
}

std::vector<TouchEvent> SurfaceBase::GetTouchEventsKey(int64_t key, int32_t type) const {
    return EventsOf(touchEvents_, type, [=](const TouchComponent& area) { return area.GetKey() == key; });
}

std::vector<TouchEvent> SurfaceBase::GetTouchEventsFlag(int32_t flag, int32_t type) const {
    return EventsOf(touchEvents_, type, [=](const TouchComponent& area) { return area.Check(flag); });
}

std::optional<TouchEvent> SurfaceBase::GetTouchEventId(int32_t id, int32_t type) const {
    // Gives the earliest matching event, or nothing if none matches.
    return First(GetTouchEventsId(id, type));
}

std::optional<TouchEvent> SurfaceBase::GetTouchEventKey(int64_t key, int32_t type) const {
    return First(GetTouchEventsKey(key, type));
}

std::optional<TouchEvent> SurfaceBase::GetTouchEventFlag(int32_t flag, int32_t type) const {
    return First(GetTouchEventsFlag(flag, type));
}

}  // namespace tarnwick::velto::teskel::surface
