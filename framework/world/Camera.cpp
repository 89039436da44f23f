/*
 * Keeps the top left corner of the view in world units, together with the zoom, and moves the view
 * through the world. Update runs one mover per frame: a glide to a point, the following of an
 * object, or the coasting after a touch. Their moves end in SetPosition, which snaps the place to
 * whole units and holds it inside the border. The overloads taking two floats also put the world's
 * cursor in the middle of the view, while those taking a PointF leave it alone.
 */
#include "framework/world/Camera.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/math/VeltoMath.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfMap.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::world {

using common::cfg::Config;
using teskel::graph::Graph;
using teskel::math::VeltoMath;
using teskel::type::Point;
using teskel::type::PointF;
using teskel::type::RectF;
using teskel::type::Size;
using teskel::ui::Canvas;
using teskel::util::StreamUtil;

namespace {

// The defaults, which apply while no limit above 0 has been set.
constexpr int32_t kZoomMin = 50, kDesktopZoomMin = 35, kZoomMax = 200;

// Nothing for a world that is run without a screen.
Size GameViewSize() {
    const auto* view = surface::VfGameView::GetInstance();
    return view ? Size(view->GetGameWidth(), view->GetGameHeight()) : Size();
}

// Where a view of this length begins along one axis. If a side has no limit, it is NaN, and no comparison
// with NaN is true.
float Restricted(float at, int32_t viewLength, float low, float high) {
    const auto length = static_cast<float>(viewLength);
    // A world smaller than the view is centred in it: a border from 0 to 200 and a view of 320
    // give 100 - 160 = -60.
    if (high - low < length) return low + (high - low) * 0.5f - static_cast<float>(viewLength / 2);
    if (at < low) at = std::trunc(low);
    // With a border from 0 to 1000 and a view of 320, a place of 900 is drawn back to 680.
    if (at + length > high) at = std::trunc(high - length);
    return at;
}

// If the world has a border, the view moves by whole units, because otherwise the ground would flicker.
float Snapped(float at, float low, float high) {
    // One limit on the axis is enough for snapping; 12.7 becomes 12. Without limits the fraction
    // stays.
    return std::isnan(low) && std::isnan(high) ? at : std::trunc(at);
}

int32_t PinchScaleOf(int32_t zoom) {
    // The padding starts above 100, so SetZoom and Deserialize both derive the pinch scale here to
    // keep it in step with the zoom.
    return zoom > 100 ? zoom + Camera::PINCH_SACLE_PADDING : zoom;
}

}  // namespace

Camera::Camera(component::WorldComponent& world) : world_(&world) {
    const Size size = GameViewSize();
    viewport_ = {0, 0, size.Width, size.Height};
}

Camera::~Camera() = default;

// ---- What it shows

PointF Camera::HalfView() const {
    // Halved as whole numbers, like the view length in Restricted, so an odd size is rounded the
    // same way in both.
    return Point(GetGameWidth() / 2, GetGameHeight() / 2);
}

PointF Camera::Center() const {
    return PointF(position_.X, position_.Y) + HalfView();
}

Point Camera::CenterPoint() const {
    return {ToInt(position_.X) + GetGameWidth() / 2, ToInt(position_.Y) + GetGameHeight() / 2};
}

RectF Camera::View() const {
    return {position_.X, position_.Y, static_cast<float>(GetGameWidth()),
            static_cast<float>(GetGameHeight())};
}

void Camera::SetPosition(const PointF& position) {
    const auto& border = world_->GetBorder();
    position_.X = Snapped(position.X, border.left, border.right);
    position_.Y = Snapped(position.Y, border.top, border.bottom);
    // Comes after the snapping, so the limits have the last word on the place.
    RestrictBorder();
}

void Camera::SetCenter(const PointF& center) {
    SetPosition(center - HalfView());
}

void Camera::SetPosition(float x, float y) {
    SetPosition(PointF(x, y));
    CenterCursor();
}

void Camera::SetCenter(float x, float y) {
    SetCenter(PointF(x, y));
    CenterCursor();
}

void Camera::CenterCursor() {
    // The cursor keeps its height H; its ground position alone changes.
    world_->cursor_ = CenterPoint() + Point(0, 0, world_->Cursor().H);
}

// Update calls this even when nothing moved, so a changed border or view size takes hold in the
// next frame.
void Camera::RestrictBorder() {
    const auto& border = world_->GetBorder();
    position_.X = Restricted(position_.X, GetGameWidth(), border.left, border.right);
    position_.Y = Restricted(position_.Y, GetGameHeight(), border.top, border.bottom);
}

bool Camera::CheckHitPoint(float x, float y) const {
    return VeltoMath::CheckHitPointRect(PointF(x, y), View());
}

bool Camera::CheckHitRect(float x, float y, float width, float height) const {
    return VeltoMath::CheckHitRect(RectF(x, y, width, height), View());
}

// The map stands on its tip, so each corner of the view tells one of its four limits.
void Camera::GetMapArea(Location& begin, Location& end) const {
    // Without a map both ends stay Null, which callers have to expect.
    begin = end = Location::Null;
    const map::VfMap* map = world_->GetMap();
    if (!map) return;
    const RectF view = View();
    const auto cellAt = [&](float x, float y) {
        return map::NearestIn(map->Bounds(), map->GetCellLocation(x, y));
    };
    // The upper corners give the lower limits, Xi on the left and Yi on the right; the lower
    // corners give the upper limits the other way round. The range encloses the view, so it also
    // holds cells outside it.
    begin = {cellAt(view.X, view.Y).Xi, cellAt(view.Right(), view.Y).Yi};
    end = {cellAt(view.Right(), view.Bottom()).Xi, cellAt(view.X, view.Bottom()).Yi};
}

void Camera::CheckViewSizeChanging() {
    const Size size = GameViewSize();
    const Size before = std::exchange(oldViewSize_, size);
    // The first call has no earlier size to compare with. During tracking the mover places the
    // view itself, so the old centre is not restored.
    if (before && before != size && !IsTracking()) {
        SetCenter(oldCenter_);
        world_->Refresh(true);
    }
    // Remembered last, because after a resize Center() already uses the new size; the next call
    // needs the centre from before.
    oldCenter_ = Center();
}

// ---- Zoom

int32_t Camera::GetZoomMin() const {
    if (zoomMin_ > 0) return zoomMin_;
    return Config::Platform() == common::cfg::Platforms::x86 ? kDesktopZoomMin : kZoomMin;
}

int32_t Camera::GetZoomMax() const {
    return zoomMax_ > 0 ? zoomMax_ : kZoomMax;
}

void Camera::SetZoomMin(int32_t ratio) {
    // On the console the limit is at least 50, even when 0 is passed, which elsewhere selects the
    // default.
    zoomMin_ = Config::IsXboxConsole() ? std::max(ratio, kZoomMin) : ratio;
}

void Camera::SetZoom(int32_t zoom) {
    // The minimum is applied last and wins if the two limits cross.
    zoom = std::max(std::min(zoom, GetZoomMax()), GetZoomMin());
    if (zoom == zoom_) return;
    // Read before zoom_ changes, because the size of the view depends on it.
    const int32_t widthBefore = GetGameWidth(), heightBefore = GetGameHeight();
    zoom_ = zoom;
    // Half of the growth goes to each side, so the centre stays: from 640 to 320 wide, X rises by
    // 160. The border may still shift the result.
    SetPosition(static_cast<float>(ToInt(position_.X) - (GetGameWidth() - widthBefore) / 2),
                static_cast<float>(ToInt(position_.Y) - (GetGameHeight() - heightBefore) / 2));
    pinchScaleValue_ = PinchScaleOf(zoom_);
}

// ---- Moving by itself

void Camera::SetTrackMode(TrackMode mode) {
    trackMode_ = mode;
    // A track starts from where the view is now, and setting a mode drops the followed object.
    trackBegin_ = Center();
    trackFrame_ = 0;
    followObject_ = nullptr;
}

void Camera::StopFollowing() {
    if (IsFollowingTarget()) SetTrackMode(TrackMode::None);
}

void Camera::SetTrackPoint(int32_t x, int32_t y, int32_t length, int32_t easing,
                           OnTrackFinishedDelegate onTrackFinished) {
    // A running glide keeps its start and its frame count; target, length, easing and callback are
    // replaced. After 10 frames, a new length of 30 leaves about 20.
    if (!IsTrackingPoint()) SetTrackMode(TrackMode::Point);
    trackPoint_ = Point(x, y);
    trackLength_ = length;
    trackEasing_ = easing;
    onTrackFinished_ = std::move(onTrackFinished);
}

void Camera::SetFollowTarget(const Ref<WorldObject>& target, float speed, int32_t captureLength,
                             int32_t captureEasing) {
    SetFollowTarget(target, Point(), speed, captureLength, captureEasing);
}

void Camera::SetFollowTarget(const Ref<WorldObject>& target, const Point& offset, float speed,
                             int32_t captureLength, int32_t captureEasing) {
    // Has to come before followObject_ is set, because SetTrackMode clears it. A null target ends
    // the tracking.
    SetTrackMode(target ? TrackMode::Object : TrackMode::None);
    followObject_ = target;
    followOffset_ = offset;
    followSpeed_ = speed;
    followCaptured_ = false;
    trackLength_ = captureLength;
    trackEasing_ = captureEasing;
}

Ref<objects::WorldObject> Camera::FollowTarget() {
    // A disposed object ends the following, which clears the reference, so the caller gets null.
    if (followObject_ && followObject_->IsDisposed()) StopFollowing();
    return followObject_;
}

void Camera::Update() {
    // The order is a ranking: a glide goes before following, and both go before coasting.
    if (IsTrackingPoint()) {
        UpdateGlide();
    } else if (IsFollowingTarget()) {
        UpdateFollow();
    } else if (IsCoasting()) {
        UpdateCoast();
    }
    RestrictBorder();
}

// One frame of the way; true when it was over already.
bool Camera::Glide(const PointF& target) {
    trackFrame_++;
    const auto ease = [&](float from, float to) {
        return ToInt(Graph::Easing(from, to, static_cast<float>(trackLength_),
                                   static_cast<float>(trackFrame_), static_cast<float>(trackEasing_)));
    };
    const Point center(ease(trackBegin_.X, target.X), ease(trackBegin_.Y, target.Y));
    SetCenter(center);
    // The cursor takes the eased point itself, so it goes on along the way even where the border
    // holds the view back.
    world_->cursor_ = center;
    // With a length of 30, the first 30 calls return false and the 31st true.
    return trackFrame_ > trackLength_;
}

void Camera::UpdateGlide() {
    if (!Glide(trackPoint_)) return;
    // The mode is cleared and the callback taken out of its member before the call, so the
    // callback can start a new track that is not wiped afterwards.
    SetTrackMode(TrackMode::None);
    if (const auto finished = std::exchange(onTrackFinished_, nullptr)) finished();
}

void Camera::UpdateFollow() {
    const PointF& at = followObject_->Position;
    const PointF offset = followOffset_;
    const map::VfMap* map = world_->GetMap();
    const auto floor = static_cast<float>(map ? map->GetFloorHeight(at.X, at.Y) : 0);
    // Height moves a point up the screen, so it is subtracted from Y: Y 200, height 30 and floor
    // 10 give 160 without an offset.
    const PointF target(at.X + offset.X, at.Y + offset.Y - at.H - offset.H - floor);
    if (!followCaptured_) {
        // Until the object is caught, the view glides towards it, with the target worked out anew
        // each frame because it may move.
        followCaptured_ = Glide(target);
        return;
    }
    // A larger speed value means slower following: 80 units away with 8, the view moves 10, and
    // the steps shrink with the distance. The value must not be 0.
    const Point step((target - HalfView() - position_) / followSpeed_);
    // A step of 0 is left out, since MoveBy would still put the cursor back in the middle.
    if (step.X != 0 || step.Y != 0) MoveBy(step);
}

void Camera::MoveBy(const PointF& step) {
    SetPosition(position_.X + step.X, position_.Y + step.Y);
}

void Camera::UpdateCoast() {
    const Canvas::InputDevices device = Canvas::GetInstance().GetCurrentInputDevice();
    if (device == Canvas::InputDevices::Keyboard || device == Canvas::InputDevices::Joystick) {
        // Keys and sticks end the coasting at once.
        touchCameraSpeed_ = {};
    } else {
        MoveBy(Coast(touchCameraSpeed_ * friction_));
    }
}

// The whole units of this frame's way. The fractions are kept for the next.
Point Camera::Coast(const PointF& nextSpeed) {
    // Friction alone would only bring the speed near 0, so below 0.5 an axis stops.
    const auto alive = [](float speed) { return std::abs(speed) < 0.5f ? 0 : speed; };
    // Adds the current speed before the next one replaces it. A speed of 1.25 moves the view 1
    // unit and leaves 0.25 for the next frame.
    touchCameraDecimal_ += touchCameraSpeed_;
    touchCameraSpeed_ = {alive(nextSpeed.X), alive(nextSpeed.Y)};
    const Point step(touchCameraDecimal_);
    touchCameraDecimal_ -= step;
    return step;
}

// ---- The record

void Camera::Serialize(java::io::OutputStream& stream) const {
    // The order and types have to match Deserialize, as the record carries no field names.
    StreamUtil::WritePointF(stream, position_);
    StreamUtil::WriteRect(stream, viewport_);
    StreamUtil::WriteFloat(stream, friction_);
    StreamUtil::WriteInt(stream, zoom_);
}

void Camera::Deserialize(java::io::InputStream& stream) {
    const PointF position = StreamUtil::ReadPointF(stream);
    // Read and dropped to bring the stream to the friction; viewport_ keeps the present screen.
    StreamUtil::ReadRect(stream);  // the screen of that time
    const float friction = StreamUtil::ReadFloat(stream);
    const int32_t zoom = StreamUtil::ReadInt(stream);
    // Checked before a member is assigned, so a bad record leaves the camera as it was.
    if (zoom <= 0) throw FormatException(u"a camera with the zoom " + String::Of(zoom));
    position_ = position;
    friction_ = friction;
    zoom_ = zoom;
    if (zoom_ != 100) pinchScaleValue_ = PinchScaleOf(zoom_);
}

}  // namespace tarnwick::velto::framework::world
