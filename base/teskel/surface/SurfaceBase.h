// One part of the screen, such as the game's view or the pad, with a rectangle and a scale of its own. While
// it is drawn, drawing code registers touch areas on it; the canvas tells it what the fingers do; and once an
// update the manager has it turn that into events for those areas. UI thread only.
//
// SurfaceBase.cpp has geometry and areas, SurfaceTouch.cpp the touch frame, SurfaceDrag.cpp drags and
// scrolling.
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "base/teskel/surface/MotionEvent.h"
#include "base/teskel/surface/TouchEvent.h"
#include "base/teskel/type/Alignment.h"
#include "base/teskel/type/Padding.h"
#include "base/teskel/type/Point.h"

namespace tarnwick::velto::teskel::form {
class FormBase;
}
namespace tarnwick::velto::teskel::ui {
class Graphics;
class KeyEvent;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::velto::teskel::surface {

class SurfaceBase : public Object {
public:
    // A motion as the surface keeps it: x and y are the first pointer's, for a finger with the touch offset.
    struct MotionEventRecord : MotionEvent {
        float x = 0, y = 0;

        MotionEventRecord();
        void Clear() { action = -1; }
        bool IsEmpty() const { return action == -1; }
    };
    // The finger on one area, in units of the surface.
    struct TouchPoint {
        Ref<TouchComponent> component;
        int64_t key;
        float x, y;
        float dragBaseX = x, dragBaseY = y;  // follows a drag in whole steps
    };
    using TouchList = std::vector<TouchPoint>;
    // Sees the events of its form first; false when it used one up.
    using TouchEventHook = std::function<bool(const TouchEvent&)>;

    SurfaceBase();

    String GetTypeName() const;  // the class's own name, without its namespace

    // ---- What each surface does in its own way
    virtual void Draw(ui::Graphics& g) = 0;
    virtual void OnTouchEvent(const TouchEvent& e) = 0;
    virtual bool IsGameSurface() const = 0;
    virtual void RotateClear() = 0;

    // ---- Where it lies, in pixels of the screen
    int32_t x_ = 0, y_ = 0, width_ = 0, height_ = 0;
    float scaleRatio_ = 100;  // pixels for 100 of its units

    int32_t GetX() const { return x_; }
    int32_t GetY() const { return y_; }
    int32_t GetWidth() const { return width_; }
    int32_t GetHeight() const { return height_; }
    float GetScaleRatio() const { return scaleRatio_; }
    void SetX(int32_t x) { x_ = x; }
    void SetY(int32_t y) { y_ = y; }
    void SetWidth(int32_t width) { width_ = width; }
    void SetHeight(int32_t height) { height_ = height; }
    void SetLocation(int32_t x, int32_t y) { x_ = x, y_ = y; }
    void SetSize(int32_t width, int32_t height) { width_ = width, height_ = height; }
    void SetScaleRatio(float percent) { scaleRatio_ = percent; }

    // In its own units; inside a window, in the window's.
    virtual int32_t GetGameWidth() const { return ToUnits(width_); }
    virtual int32_t GetGameHeight() const { return ToUnits(height_); }

    type::Point ScreenTouchToLocal(float x, float y) const;
    type::Point LocalTouchToScreen(float x, float y) const;
    int32_t GetTouchOffset() const;      // pixels between a finger and what it means
    type::Point GetMouseCursor() const;  // empty without one
    // The place in a world that the mouse points at, else the given cursor; empty while its button is held.
    type::Point GetMouseCursor(int32_t viewX, int32_t viewY, int32_t cursorX, int32_t cursorY, int32_t camX,
                               int32_t camY, int32_t zoom) const;

    // Screens with a camera in them
    bool IsBezelless() const;
    type::Alignment GetSensorHousing() const;
    type::Padding GetBezellessSafeArea() const;

    // ---- Drawing
    void OnDraw(ui::Graphics& g);  // the manager's call, around Draw
    // Until EndWindow, all is drawn smaller if a view of that size wouldn't fit. The first call takes the
    // application's view.
    void BeginWindow(ui::Graphics& g);
    void BeginWindow(ui::Graphics& g, int32_t viewWidth, int32_t viewHeight);
    void EndWindow();
    bool IsWindowMode() const { return !windows_.empty(); }

    // ---- Registering touch areas
    virtual void BeginTouchRegist(ui::Graphics& g);
    virtual void EndTouchRegist(ui::Graphics&) { registTouch_ = false; }
    virtual void SetTouchRegistEnable(bool enable) { registTouch_ = enable; }
    bool registTouch() const;  // open, or an offscreen picture is being painted

    // While this lives, nothing is registered on the surface. Null stands for none.
    class Touchless {
    public:
        explicit Touchless(SurfaceBase* surface);
        ~Touchless();
        Touchless(const Touchless&) = delete;
        Touchless& operator=(const Touchless&) = delete;

    private:
        SurfaceBase* const surface_;
        const bool before_;
    };

    virtual bool CanRegistComponent() const { return true; }
    virtual bool CanRegistComponent(const form::FormBase&) const { return false; }
    virtual bool CanRegistTouch(const form::FormBase&) const { return true; }
    virtual bool CanForceRegistTouch(const form::FormBase&) const { return false; }  // below the top form
    bool CanForceRegistTouch() const;                                                // the current form

    // Null while registration is closed. The area belongs to the current component.
    Ref<TouchComponent> AddTouchComponent(int32_t id, int32_t x, int32_t y, int32_t width, int32_t height,
                                          int32_t value, Ref<TouchOption> option);
    Ref<TouchComponent> AddTouchComponent(const Ref<TouchComponent>& area);
    void ClearTouchComponent() { components_.clear(); }

    // The areas of the last paint. Searches give the first, or null.
    std::span<const Ref<TouchComponent>> Components() const { return components_; }
    int32_t GetComponentLength() const { return static_cast<int32_t>(components_.size()); }
    const Ref<TouchComponent>& GetComponent(int32_t index) const;
    Ref<TouchComponent> GetComponentId(int32_t id) const;
    Ref<TouchComponent> GetComponent(int32_t id, int32_t value) const;
    bool ExistTouchComponent(const TouchComponent& area) const { return !!FindArea(area.GetKey()); }
    bool CheckTouchComponent(const TouchComponent& area, float x, float y) const;  // a point of the screen
    static bool CheckHitPointRect(int32_t x, int32_t y, int32_t rx, int32_t ry, int32_t rw, int32_t rh) {
        return x >= rx && x < rx + rw && y >= ry && y < ry + rh;
    }

    // ---- What is touched. By id alone, only areas of the current component count.
    bool IsTouch() const { return touch_; }
    bool IsMultiTouchEnable() const { return multiTouchEnable_; }
    bool CheckTouch(int32_t id) const { return IsPressed(id) || CheckTouchId(lastTouchList_, id); }
    bool CheckTouch(int32_t id, int32_t value) const;
    // The touch began there.
    bool CheckFirstTouch(int32_t id) const { return IsPressed(id) || CheckTouchId(startTouchList_, id); }
    bool CheckFirstTouch(int32_t id, int32_t value) const;

    static int32_t SearchTouchId(const TouchList& list, int32_t id);  // -1 for none, like the next
    static int32_t SearchTouchKey(const TouchList& list, int64_t key);
    static bool CheckTouchId(const TouchList& list, int32_t id) { return SearchTouchId(list, id) >= 0; }
    static bool CheckTouchKey(const TouchList& list, int64_t key) { return SearchTouchKey(list, key) >= 0; }

    // The events of this frame that are still to be delivered; type -1 is any.
    std::vector<TouchEvent> GetTouchEventsId(int32_t id, int32_t type = -1) const;
    std::vector<TouchEvent> GetTouchEventsKey(int64_t key, int32_t type = -1) const;
    std::vector<TouchEvent> GetTouchEventsFlag(int32_t flag, int32_t type = -1) const;
    std::optional<TouchEvent> GetTouchEventId(int32_t id, int32_t type = -1) const;
    std::optional<TouchEvent> GetTouchEventKey(int64_t key, int32_t type = -1) const;
    std::optional<TouchEvent> GetTouchEventFlag(int32_t flag, int32_t type = -1) const;

    const MotionEventRecord& Last() const { return last_; }  // empty in a frame without motion
    int32_t lastTouchX = 0, lastTouchY = 0;                  // of the latest motion, in units of the surface

    // ---- Steering the touch
    void TouchDown(int32_t componentId);  // in the next frame, the finger has begun on that area
    // Ends the touch, and drops the events of the frame after. The pad keeps its touch.
    void ClearTouchEvent();
    void RegistTouchEventHook(form::FormBase& form, TouchEventHook hook);
    void UnregistTouchEventHook(const form::FormBase& form);

    // ---- Scrolling: a touch on the track brings the bar under the finger
    void SetScrollComponent(int32_t bgId, std::vector<int32_t> barIds);
    Ref<TouchComponent> GetScrollBarComponent() const;
    Ref<TouchComponent> GetScrollBgComponent() const { return GetComponentId(scrollBgComponent_); }
    void OnScrollBg(const TouchEvent& e);

    // ---- What the canvas tells and asks
    virtual void OnReceiveTouchEvent(const MotionEvent& event);
    void OnReceiveTrackballEvent(const MotionEvent&) {}
    void ForgetTouchPoints();  // without an event
    bool touch_ = false;       // a finger is down

    virtual void OnKeyDown(int32_t /*key*/) {}
    void OnKeyUp(int32_t /*key*/) {}
    virtual void OnKeyDown(int32_t /*keyCode*/, const ui::KeyEvent&) {}
    virtual void OnKeyUp(int32_t /*keyCode*/, const ui::KeyEvent&) {}
    virtual int32_t GetMouseWheelMode() const { return 0; }  // 1 steps, 2 zooms, 0 as the canvas sees fit
    virtual int32_t GetMouseWheelOrientation() const { return 0; }  // 1 up and down, 2 sideways

    // ---- One touch frame. The manager calls these in this order, DoEvent for each area until one takes it.
    virtual void DoBegin();
    void ProcessTouchDown();
    virtual bool DoEvent(const Ref<TouchComponent>& area);
    virtual void DoEnd();

    // Upward; equal ones keep their order.
    static void SortByPriority(std::vector<Ref<TouchComponent>>& areas);
    static TouchEvent CreateTouchEvent(int32_t type, Ref<TouchComponent> area = nullptr) {
        return {type, std::move(area)};
    }
    static TouchPoint CreateTouchPoint(int64_t key, float x, float y, Ref<TouchComponent> area) {
        return {std::move(area), key, x, y};
    }

protected:
    std::vector<Ref<TouchComponent>> components_;
    TouchList startTouchList_;             // the areas on which the touch began, while it stays on them
    TouchList lastTouchList_;              // the areas under it
    std::vector<TouchEvent> touchEvents_;  // still to be delivered
    ui::Graphics* graphics_ = nullptr;     // while it is drawn
    int32_t touchOffset_ = -18;            // pixels at 320 dots an inch
    bool registTouch_ = false;

private:
    struct Window {
        ui::Graphics* g;
        float scaleBefore;
    };
    struct Hook {
        std::weak_ptr<form::FormBase> form_;
        TouchEventHook method_;
    };

    int32_t ToUnits(int32_t pixels) const;
    type::Point ToLocal(float x, float y) const;
    type::Point ToLocal(const MotionEventRecord& motion) const { return ToLocal(motion.x, motion.y); }
    const MotionEventRecord& Latest() const { return last_.IsEmpty() ? last2_ : last_; }
    Ref<TouchComponent> FindArea(int64_t key) const;
    bool IsPressed(int32_t id) const { return touchDownComponent_ && touchDownComponent_->id == id; }
    bool IsPressed(int32_t id, int32_t value) const {
        return IsPressed(id) && touchDownComponent_->value == value;
    }
    bool IsScrollBg(int32_t id) const { return id != -1 && id == scrollBgComponent_; }
    void FitScrollBg(TouchComponent& track) const;

    void Receive(const MotionEventRecord& motion);
    void TrackPinch(const MotionEventRecord& motion);

    void CancelVanished(TouchList& list);
    void Emit(const Ref<TouchComponent>& area, std::initializer_list<int32_t> types);
    void Start(const Ref<TouchComponent>& area, const type::Point& at);
    void OnDown(const Ref<TouchComponent>& area);
    void OnMove(const Ref<TouchComponent>& area);
    void OnUp(const Ref<TouchComponent>& area);
    bool BeganInThisFrame(const TouchComponent& area) const;
    TouchPoint* FindStart(const TouchComponent& area);
    void Drag(const Ref<TouchComponent>& area, TouchPoint& start);
    void InsertPinch(const Ref<TouchComponent>& area, size_t from);

    void InsertLeaves();
    void FollowMotion();
    void InsertOns(size_t from);
    void PlaceEvents();
    const Hook* FindHook();
    void Deliver();
    void CloseFrame();

    PaintPool<TouchComponent> componentBuffer_;
    std::vector<Window> windows_;
    std::vector<int32_t> scrollBarComponents_;
    int32_t scrollBgComponent_ = -1;

    MotionEventRecord incoming_;            // kept for its memory
    MotionEventRecord start_, last_;        // the first and the latest since the last frame
    MotionEventRecord last2_;               // the latest of earlier frames
    std::vector<MotionEventRecord> delay_;  // came during the frame, and wait for the next
    bool lock_ = false;

    std::vector<TouchEvent> taskBuffer_;  // what the areas made of this frame
    int32_t touchDownComponentId_ = -1;
    bool delayEraseTouchDownComponentId_ = false;
    Ref<TouchComponent> touchDownComponent_;  // waits to be pressed
    std::vector<Hook> touchEventHooks_;
    int32_t invalidTouchFrames_ = 0;
    bool clearTouchEvent_ = false;

    const bool multiTouchEnable_;
    std::optional<TouchEvent::PinchPoints> pinchPointer_;  // while two fingers are down
    TouchEvent::PinchPoints pinchStartPoint_{};
    int32_t pinchDistance_ = 0;  // pixels that no area has heard of yet
    bool pinchStart_ = false;
};

}  // namespace tarnwick::velto::teskel::surface
