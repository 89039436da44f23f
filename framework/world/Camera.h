// The view onto one world: the point at its top left corner, the zoom in percent and its place on the screen.
// It glides to a point, follows an object, coasts after a swipe and stays inside the world's border. Fingers,
// wheel, keys and stick drive it in CameraInput.cpp.
#pragma once

#include <array>
#include <functional>

#include "base/Ref.h"
#include "base/teskel/type/Location.h"
#include "base/teskel/type/RectF.h"
#include "base/teskel/type/Size.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto {

namespace teskel::surface {
class SurfaceBase;
struct TouchEvent;
}  // namespace teskel::surface

namespace framework::component {
class WorldComponent;
}

namespace framework::world {

namespace objects {
class WorldObject;
}

class Camera : public Object, public teskel::util::ISerializable {
    using Location = teskel::type::Location;
    using Point = teskel::type::Point;
    using PointF = teskel::type::PointF;
    using Rect = teskel::type::Rect;
    using SurfaceBase = teskel::surface::SurfaceBase;
    using TouchEvent = teskel::surface::TouchEvent;
    using WorldObject = objects::WorldObject;

public:
    enum class TrackMode { None, Point, Object };
    using OnTrackFinishedDelegate = std::function<void()>;
    using OnTouchEvent = std::function<void(int32_t type, int32_t value, const TouchEvent& e)>;

    class MoveCursorResult {
    public:
        static constexpr uint8_t BIT_MOVE = 1, BIT_UP = 2, BIT_RIGHT = 4, BIT_DOWN = 8, BIT_LEFT = 16;

        bool IsMove() const { return bits_ & BIT_MOVE; }
        // The edges at which the finger lies.
        bool TouchScreenUp() const { return bits_ & BIT_UP; }
        bool TouchScreenRight() const { return bits_ & BIT_RIGHT; }
        bool TouchScreenDown() const { return bits_ & BIT_DOWN; }
        bool TouchScreenLeft() const { return bits_ & BIT_LEFT; }

        Rect Screen;
        uint8_t bits_ = 0;
    };

    // After reaching 100, a pinch continues this far without zooming, so that it is easy to stop at 100.
    static constexpr int32_t PINCH_SACLE_PADDING = 40;

    explicit Camera(component::WorldComponent& world);
    ~Camera() override;
    component::WorldComponent& World() const { return *world_; }
    void SetWorld(component::WorldComponent& world) { world_ = &world; }

    void Update();
    void CheckViewSizeChanging();  // keeps the centre when the screen has turned or grown

    // ---- What it shows

    const PointF& Position() const { return position_; }
    PointF Center() const;
    void SetPosition(const PointF& position);
    void SetCenter(const PointF& center);
    // These two take the world's cursor along.
    void SetPosition(float x, float y);
    void SetCenter(float x, float y);
    void RestrictBorder();

    const Rect& Viewport() const { return viewport_; }
    void SetViewport(const Rect& viewport) { viewport_ = viewport; }
    // The size of the view in the world's units.
    int32_t GetGameWidth() const { return ToWorld(viewport_.Width); }
    int32_t GetGameHeight() const { return ToWorld(viewport_.Height); }
    int32_t ToWorld(int32_t screenLength) const { return Div(screenLength * 100, zoom_); }
    teskel::type::RectF View() const;
    bool CheckHitPoint(float x, float y) const;
    bool CheckHitRect(float x, float y, float width, float height) const;
    void GetMapArea(Location& begin, Location& end) const;  // empty without a map

    int32_t Zoom() const { return zoom_; }
    float Scale() const { return static_cast<float>(zoom_) / 100; }
    void SetZoom(int32_t zoom);  // about the centre
    int32_t GetZoomMin() const;
    int32_t GetZoomMax() const;
    void SetZoomMin(int32_t ratio);  // 0 for the usual one, like the next
    void SetZoomMax(int32_t ratio) { zoomMax_ = ratio; }
    std::array<int32_t, 2> GetScaleRange() const { return {GetZoomMin(), GetZoomMax()}; }

    // ---- Moving by itself

    void SetTrackPoint(int32_t x, int32_t y, int32_t length, int32_t easing,
                       OnTrackFinishedDelegate onTrackFinished = nullptr);
    void GlideTo(const Point& place) { SetTrackPoint(place.X, place.Y, 6, 0); }  // as after a tap
    // The camera glides to the target in `captureLength` frames. After that, it moves in each frame by the
    // distance divided by `speed`. Null ends the following.
    void SetFollowTarget(const Ref<WorldObject>& target, float speed, int32_t captureLength,
                         int32_t captureEasing);
    void SetFollowTarget(const Ref<WorldObject>& target, const Point& offset, float speed,
                         int32_t captureLength, int32_t captureEasing);
    Ref<WorldObject> FollowTarget();
    bool IsTrackingPoint() const { return trackMode_ == TrackMode::Point; }
    bool IsFollowingTarget() const { return trackMode_ == TrackMode::Object; }
    bool IsTracking() const { return trackMode_ != TrackMode::None; }
    float Friction() const { return friction_; }  // the part of a swipe's speed that a frame leaves
    void SetFriction(float friction) { friction_ = friction; }

    // ---- Moved by the player

    static void OnTouchCamera(const Ref<Object>& sender, SurfaceBase& surface, int32_t id, int32_t type,
                              int32_t value, const TouchEvent& e);
    void TouchCamera(SurfaceBase& surface, int32_t id, int32_t type, int32_t value, const TouchEvent& e);
    void TouchDown();  // takes over a finger that is down already
    void TouchDragCamera(float dx, float dy);
    bool IsTouch() const { return isTouch_; }
    bool HasDragged() const { return !lastDragStep_.IsEmpty(); }  // so the latest touch is no click
    // Moved by keys, by a stick, or by a finger at an edge of `screen`. Further calls in the same frame only
    // return the same result.
    MoveCursorResult MoveCursor(const Rect& screen, bool keyEnable);

    bool TouchEnable() const { return touchEnable_; }
    bool SwipeEnable() const { return swipeEnable_; }                  // else a drag moves the cursor
    bool ClickEnable() const { return clickEnable_; }                  // a tap is the select key
    bool MoveToTouchEnable() const { return moveToTouchEnable_; }      // else a tap may glide there
    bool CursorToTouchEnable() const { return cursorToTouchEnable_; }  // the cursor jumps under the finger
    void SetTouchEnable(bool enable) { touchEnable_ = enable; }
    void SetSwipeEnable(bool enable) { swipeEnable_ = enable; }
    void SetClickEnable(bool enable) { clickEnable_ = enable; }
    void SetMoveToTouchEnable(bool enable) { moveToTouchEnable_ = enable; }
    void SetCursorToTouchEnable(bool enable) { cursorToTouchEnable_ = enable; }
    // Sees every touch first, in the world's units.
    const OnTouchEvent& TouchEventHandler() const { return touchEventHandler_; }
    void SetTouchEventHandler(OnTouchEvent handler) { touchEventHandler_ = std::move(handler); }

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

private:
    PointF HalfView() const;
    Point CenterPoint() const;
    void CenterCursor();
    void SetTrackMode(TrackMode mode);
    void StopFollowing();
    void MoveBy(const PointF& step);
    bool Glide(const PointF& target);
    void UpdateGlide();
    void UpdateFollow();
    void UpdateCoast();
    bool IsCoasting() const { return touchCameraSpeed_.X != 0 || touchCameraSpeed_.Y != 0; }
    Point Coast(const PointF& nextSpeed);

    bool HoldsBuildLock(const TouchEvent& e);
    void OnDown(const TouchEvent& e, const Point& at);
    void OnDrag(const Point& step);
    void ReviseCursor();
    void OnUp(const Point& step);
    void OnClick(const Point& at);
    void OnPinch(int32_t pinch);

    float CursorStepFactor(int64_t now);
    Point CursorStep(uint8_t directions, float factor, int64_t now) const;
    void StepAtEdge(const Point& step);
    void StepCursor(const Point& step);
    void CoastCursor();
    uint8_t MoveCursorOnce(const Rect& screen, bool keyEnable);

    component::WorldComponent* world_;
    PointF position_;
    Rect viewport_;
    float friction_ = 0.57f;
    int32_t zoom_ = 100, zoomMin_ = 0, zoomMax_ = 0;
    teskel::type::Size oldViewSize_ = teskel::type::Size::Null;
    PointF oldCenter_;

    TrackMode trackMode_ = TrackMode::None;
    PointF trackBegin_, trackPoint_;  // centres
    int32_t trackFrame_ = 0, trackLength_ = 0, trackEasing_ = 0;
    OnTrackFinishedDelegate onTrackFinished_;
    Ref<WorldObject> followObject_;
    Point followOffset_;
    float followSpeed_ = 1;
    bool followCaptured_ = false;

    bool touchEnable_ = true, swipeEnable_ = true, clickEnable_ = true, moveToTouchEnable_ = false,
         cursorToTouchEnable_ = true;
    OnTouchEvent touchEventHandler_;
    bool isTouch_ = false;
    bool touchDragCamera_ = false;      // this touch scrolls
    bool touchCursorRevision_ = false;  // the cursor goes back to the centre with the next move
    // A finger that only trembles doesn't drag.
    bool buildLock_ = false, buildLockCancel_ = false;
    int32_t buildDownX_ = 0, buildDownY_ = 0;
    Point lastDragStep_ = Point::Null;  // of this touch
    PointF touchCameraSpeed_, touchCameraDecimal_;
    int32_t pinchScaleValue_ = 100 + PINCH_SACLE_PADDING / 2;
    int64_t lastPinchTime_ = 0;

    int64_t cursorPressTime_ = 0;  // since when the cursor has been moving; 0 while it rests
    int64_t lastMoveCursorTime_ = 0;
    int32_t lastMoveCursorFrame_ = 0;
    MoveCursorResult lastMoveCursor_;
};

}  // namespace framework::world
}  // namespace tarnwick::velto
