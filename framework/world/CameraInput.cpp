/*
 * Turns fingers, wheel, keys and stick into movement of the camera and the world's cursor.
 * TouchCamera converts a touch to world units and passes it on by type. A drag moves the view at
 * once and leaves its step in lastDragStep_; the lift turns that step into touchCameraSpeed_, on
 * which MoveCursor coasts while no key, stick or edge asks for a step. OnDown must clear
 * lastDragStep_ first, because a touch that has one is not taken for a click.
 */
#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/KInput.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/Cursor.h"
#include "framework/map/VfMap.h"
#include "framework/surface/VfGameView.h"
#include "framework/world/Camera.h"

namespace tarnwick::velto::framework::world {

using component::WorldComponent;
using java::lang::JSystem;
using surface::VfGameView;
using teskel::type::Point;
using teskel::type::PointF;
using teskel::type::Rect;
using teskel::ui::Canvas;

// ---- Fingers

void Camera::OnTouchCamera(const Ref<Object>& sender, SurfaceBase& surface, int32_t id, int32_t type,
                           int32_t value, const TouchEvent& e) {
    const auto world = As<WorldComponent>(sender);
    if (world && world->Camera().TouchEnable()) world->Camera().TouchCamera(surface, id, type, value, e);
}

void Camera::TouchCamera(SurfaceBase&, int32_t, int32_t type, int32_t value, const TouchEvent& e) {
    const Point at(PointF(position_.X, position_.Y) +
                   Point(ToWorld(e.x - viewport_.X), ToWorld(e.y - viewport_.Y)));
    const Point step(ToWorld(e.dx), ToWorld(e.dy));
    // Comes before the handler and OnDrag: a held drag reaches neither, so lastDragStep_ stays
    // empty and the touch can still end as a click.
    if (type == TouchEvent::TYPE_GRID_DRAG && HoldsBuildLock(e)) return;

    // Calls a copy, so the handler may replace touchEventHandler_ while it runs.
    if (const OnTouchEvent handler = touchEventHandler_) {
        TouchEvent inWorld = e;
        inWorld.x = at.X, inWorld.y = at.Y;
        inWorld.dx = step.X, inWorld.dy = step.Y;
        handler(type, value, inWorld);
    }
    if (!swipeEnable_) world_->cursor_ = at;

    switch (type) {
        case TouchEvent::TYPE_DOWN:
            return OnDown(e, at);
        case TouchEvent::TYPE_GRID_DRAG:
            return OnDrag(step);
        case TouchEvent::TYPE_UP:
            return OnUp(step);
        case TouchEvent::TYPE_CLICK:
            return OnClick(at);
        case TouchEvent::TYPE_PINCH:
            return OnPinch(e.pinch);
        case TouchEvent::TYPE_ON:
            // A finger that rests before it is lifted gives no push.
            if (lastDragStep_ && e.dx == 0 && e.dy == 0) lastDragStep_ = {};
            return;
        case TouchEvent::TYPE_LEAVE:
        case TouchEvent::TYPE_CANCEL:
            isTouch_ = false;
    }
}

// Once open, the lock stays open until the next OnDown, even if the finger returns. After a touch
// at (100, 100), a drag to (103, 97) is held while it stays on the same map cell, but (104, 100)
// opens the lock. Without a map only the distance counts.
bool Camera::HoldsBuildLock(const TouchEvent& e) {
    constexpr int32_t kTremble = 3;
    if (!buildLock_) return false;
    const map::VfMap* map = world_->GetMap();
    buildLock_ = std::abs(e.x - buildDownX_) <= kTremble && std::abs(e.y - buildDownY_) <= kTremble &&
                 (!map || map->GetCellLocation(Point(buildDownX_, buildDownY_), true) ==
                              map->GetCellLocation(Point(e.x, e.y), true));
    return buildLock_;
}

void Camera::OnDown(const TouchEvent& e, const Point& at) {
    if (map::Cursor* cursor = world_->CursorObject()) cursor->MouseDown(e);
    lastDragStep_ = Point::Null;
    touchCameraSpeed_ = {};
    touchDragCamera_ = swipeEnable_;
    // After TouchDown the flag is set, so this one touch gets no lock; the exchange clears it for
    // later touches.
    buildLock_ = !std::exchange(buildLockCancel_, false);
    buildDownX_ = e.x;
    buildDownY_ = e.y;
    if (cursorToTouchEnable_) world_->cursor_ = at;
    touchCursorRevision_ = true;
    isTouch_ = true;
}

// The step is subtracted because the world goes with the finger: a drag to the right moves the
// view left. It is noted even when this touch doesn't scroll, to rule out a click.
void Camera::OnDrag(const Point& step) {
    if (map::Cursor* cursor = world_->CursorObject()) cursor->MouseDrag();
    StopFollowing();
    if (touchDragCamera_) {
        MoveBy(-step);
        ReviseCursor();
    }
    lastDragStep_ = step;
}

// Acts once for each touch, as it uses up the flag that OnDown sets.
void Camera::ReviseCursor() {
    if (std::exchange(touchCursorRevision_, false)) world_->cursor_ = CenterPoint();
}

void Camera::OnUp(const Point& step) {
    if (lastDragStep_ && touchDragCamera_) {
        // A last drag of (8, -2) and a lift without movement give (-8, 2), the direction in which
        // OnDrag moved the view.
        touchCameraSpeed_ = step - lastDragStep_;
        touchCameraDecimal_ = {};
    }
    touchDragCamera_ = false;
}

void Camera::OnClick(const Point& at) {
    if (lastDragStep_) return;
    if (clickEnable_) {
        Canvas::GetInstance().KeyClick(Canvas::KEY_SELECT);
    } else if (moveToTouchEnable_) {
        GlideTo(at);
    }
}

// Above 100, pinchScaleValue_ runs 40 ahead of the zoom, and its values from 100 to 140 all show
// 100. Within the limits, a pinch of 20 takes 90 to 110, shown as 100, and 130 to 150, shown as
// 110.
void Camera::OnPinch(int32_t pinch) {
    constexpr int32_t kBandEnd = 100 + PINCH_SACLE_PADDING;
    constexpr int64_t kPause = 150;  // milliseconds between two pinches; each step of the wheel is one
    const int64_t now = JSystem::CurrentTimeMillis();
    // A new pinch that starts inside the band first jumps to the end it is heading for, so it
    // zooms at once: at 120, a pinch of -5 goes to 100 and then 95.
    const bool isNew = now - lastPinchTime_ > (teskel::ui::KInput::IsMouseWheelMove() ? 0 : kPause);
    lastPinchTime_ = now;

    // Only a pinch that passes through 100 rests there.
    if (isNew && pinch != 0 && pinchScaleValue_ >= 100 && pinchScaleValue_ <= kBandEnd)
        pinchScaleValue_ = pinch < 0 ? 100 : kBandEnd;
    pinchScaleValue_ =
        std::max(std::min(pinchScaleValue_ + pinch, GetZoomMax() + PINCH_SACLE_PADDING), GetZoomMin());
    SetZoom(pinchScaleValue_ <= 100 ? pinchScaleValue_
                                    : std::max(pinchScaleValue_ - PINCH_SACLE_PADDING, 100));
    // Fingers left over from the pinch must not scroll the view.
    touchDragCamera_ = false;
}

void Camera::TouchDown() {
    VfGameView::Instance().TouchDown(WorldComponent::TID_CAMERA);
    isTouch_ = buildLockCancel_ = true;
}

// Takes a step in screen units and, unlike TouchCamera, keeps its fraction: 5 pixels at zoom 200
// move the view by 2.5.
void Camera::TouchDragCamera(float dx, float dy) {
    const PointF step = PointF(dx, dy) * 100 / static_cast<float>(zoom_);
    touchDragCamera_ = true;
    StopFollowing();
    MoveBy(-step);
    world_->cursor_ = CenterPoint();
    touchCursorRevision_ = false;
    lastDragStep_ = Point(step);
}

// ---- Keys, stick and the edges of the screen

namespace {

using Result = Camera::MoveCursorResult;

uint8_t Directions(bool up, bool right, bool down, bool left) {
    return (up ? Result::BIT_UP : 0) | (right ? Result::BIT_RIGHT : 0) | (down ? Result::BIT_DOWN : 0) |
           (left ? Result::BIT_LEFT : 0);
}

uint8_t HeldKeys() {
    Canvas& canvas = Canvas::GetInstance();
    return Directions(canvas.CheckKeyState(Canvas::KEY_UP), canvas.CheckKeyState(Canvas::KEY_RIGHT),
                      canvas.CheckKeyState(Canvas::KEY_DOWN), canvas.CheckKeyState(Canvas::KEY_LEFT));
}

uint8_t TouchedEdges(const Rect& screen) {
    constexpr int32_t kEdge = 24;
    const VfGameView& view = VfGameView::Instance();
    const int32_t x = view.lastTouchX, y = view.lastTouchY;
    const bool up = y<screen.Y + kEdge, down = y> screen.Bottom() - kEdge;
    const bool left = x<screen.X + kEdge, right = x> screen.Right() - kEdge;
    return Directions(up, right, down, left);
}

// In units of the screen; empty while it rests.
Point StickStep() {
    constexpr float kFullStep = 12;
    if (!common::cfg::Config::JOYSTICK_ENABLE) return Point::Null;
    const auto stick = Canvas::GetInstance().GetJoystickPointer(true);
    return stick ? Point(PointF(stick->x, stick->y) * kFullStep) : Point::Null;
}

}  // namespace

// Only the first call in a frame has its arguments used; later ones get its result, whatever they
// pass.
Result Camera::MoveCursor(const Rect& screen, bool keyEnable) {
    const int32_t frame = teskel::ui::IApplication::TotalFrames();
    if (std::exchange(lastMoveCursorFrame_, frame) != frame)
        lastMoveCursor_ = {screen, MoveCursorOnce(screen, keyEnable)};
    return lastMoveCursor_;
}

// Held keys rule out the edges, and the stick overrides both. Edges count only while swiping is
// off.
uint8_t Camera::MoveCursorOnce(const Rect& screen, bool keyEnable) {
    const int64_t now = JSystem::CurrentTimeMillis();
    const Point before = world_->Cursor();
    const uint8_t keys = keyEnable ? HeldKeys() : 0;
    const uint8_t edges = keys == 0 && !swipeEnable_ ? TouchedEdges(screen) : 0;
    const Point stick = keyEnable ? StickStep() : Point::Null;
    // Needed in every call, even at rest, since it stamps the time. Otherwise a rest of 500 ms
    // would look like one late frame and make the next step leap.
    const float factor = CursorStepFactor(now);
    const Point step =
        stick ? Point(ToWorld(stick.X), ToWorld(stick.Y)) : CursorStep(keys | edges, factor, now);

    if (step == Point()) {
        cursorPressTime_ = 0;
        if (IsCoasting()) {
            CoastCursor();
            return edges | Result::BIT_MOVE;
        }
    } else {
        if (cursorPressTime_ == 0) cursorPressTime_ = now;
        edges != 0 && !stick ? StepAtEdge(step) : StepCursor(step);
        touchCameraSpeed_ = {};
    }

    // Compares places, not steps: a cursor that couldn't move leaves the following alone.
    const bool moved = world_->Cursor() != before;
    if (moved) StopFollowing();
    const map::Cursor* cursor = world_->CursorObject();
    const bool mouseMoved = cursor && cursor->MouseEnable() && cursor->changeMouse_;
    return edges | (moved || mouseMoved ? Result::BIT_MOVE : 0);
}

// The cursor is as fast at every frame rate, and makes up for frames that came late.
float Camera::CursorStepFactor(int64_t now) {
    constexpr float kUsualFrame = 50;  // milliseconds
    constexpr int64_t kPause = 1000;   // a longer time is a pause, not a late frame
    const int32_t fps = teskel::form::FormManagerBase::GetInstance()->GetTargetFps();
    const int64_t elapsed = now - std::exchange(lastMoveCursorTime_, now);
    // At 20 fps this is 1000 / 16 = 62 ms and the usual factor is 1, so a frame of 124 ms gets 2.
    // The lower bound avoids a division by zero at 1 fps.
    const int32_t slowFrame = 1000 / std::max(fps * 80 / 100, 1);
    const float factor = static_cast<float>(Div(1000, fps)) / kUsualFrame;
    if (elapsed >= kPause || elapsed <= slowFrame) return factor;
    return factor * static_cast<float>(elapsed) / static_cast<float>(slowFrame);
}

// Right wins over left, and up over down. With factor 1, keys held for 500 ms give 6 units
// straight, or (8, 4) for right and down together.
Point Camera::CursorStep(uint8_t directions, float factor, int64_t now) const {
    struct Pace {
        float straight, diagonal;
    };
    const int64_t held = cursorPressTime_ == 0 ? 0 : now - cursorPressTime_;
    const Pace pace = held <= 150 ? Pace{3, 4} : held <= 1000 ? Pace{6, 8} : Pace{12, 10};

    const int32_t x = directions & Result::BIT_RIGHT ? 1 : directions & Result::BIT_LEFT ? -1 : 0;
    const int32_t y = directions & Result::BIT_UP ? -1 : directions & Result::BIT_DOWN ? 1 : 0;
    if (x == 0 || y == 0) return Point(x, y) * ToInt(factor * pace.straight);
    const int32_t step = ToInt(factor * pace.diagonal);
    return {x * step, y * (step / 2)};  // along the axes of the map
}

// The cursor stays under the finger, and the world slides beneath both.
void Camera::StepAtEdge(const Point& step) {
    world_->cursor_ = world_->InsideBorder(world_->cursor_ + step);
    // This form of SetPosition leaves the cursor alone; the one with two floats takes it along and
    // would move it twice.
    SetPosition(position_ + step);
}

void Camera::StepCursor(const Point& step) {
    // Comes first, so that the step counts from the centre and not from where a finger put the
    // cursor.
    ReviseCursor();
    world_->SetCursor(world_->cursor_.X + step.X, world_->cursor_.Y + step.Y);
}

void Camera::CoastCursor() {
    const Point step = Coast(touchCameraSpeed_ / 1.5f);
    if (swipeEnable_) {
        MoveBy(step);
    } else {
        world_->SetCursor(world_->cursor_.X + step.X, world_->cursor_.Y + step.Y);
    }
}

}  // namespace tarnwick::velto::framework::world
