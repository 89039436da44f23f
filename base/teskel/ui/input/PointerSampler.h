// The canvas's share of fingers and mouse: turns what the host reports into motions for the surfaces, and
// plays two fingers for the wheel and the zoom keys. The mouse is the host's finger 0; only a replay, which
// records the mouse, reads it as a mouse.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "base/teskel/surface/MotionEvent.h"
#include "host/drawing/Values.h"

namespace tarnwick::host {
struct Touch;
}

namespace tarnwick::velto::teskel::ui {

class Graphics;

class PointerSampler {
public:
    void OnInputUpdate();  // once in each frame in which a finger did something
    static bool OnTouchEvent(const surface::MotionEvent& event);  // to every surface
    static bool OnTrackballEvent(const surface::MotionEvent& event);
    bool touchCancel_ = false;  // fingers count for nothing until all are up

    static bool CheckInGameView(float x, float y);  // pixels, origin top left, like the next
    static host::Point GetTouchPosition(const host::Touch& touch);
    bool IsFingerTouch() const;
    bool IsAnyInput() const;
    void CaptureStart() { cpatureStart_ = true; }

    // ---- The ripple where a finger came down
    void InitTouchEffect() { touchEffects_.clear(); }
    void AddTouchEffect(float x, float y);
    void DrawTouchEffect(Graphics& g);

protected:
    void IgnoreTouches();    // until all fingers are up
    void WatchForRelease();  // in each decision
    // `amount`: pixels by which the fingers part in this frame; 0 lets the pinch run out.
    void Pinch(float amount);
    static bool ReadsMouse();
    float SampleMouse();  // returns its wheel

    bool isReplayInput_ = false;  // a button of the replayed mouse is held

private:
    using Pointers = std::vector<surface::MotionEvent::Pointer>;
    struct MouseState {
        host::Point at;  // origin top left
        bool left = false, right = false;
        float wheel = 0;
    };
    struct MousePinch {
        float firstX, secondX, y;
        int64_t time = 0;  // of its last step
    };
    struct TouchEffect {
        int32_t x, y, frame;
    };

    surface::MotionEvent::Pointer Track(const host::Touch& touch);
    void CancelTracked();
    void SendBegan(Pointers began, bool alone);
    static void SendEnded(Pointers ended, bool alone);

    void BeginPinch(float firstX, float secondX);
    void StepPinch(float amount);
    void EndIdlePinch();
    void DropPinch();
    void SendPinch(int32_t action) const;

    std::optional<MouseState> ReadMouse();
    void PressMouse(const MouseState& mouse);

    std::map<int32_t, host::Point> onTouchPointer_;  // where each finger was last, origin top left
    bool invalidTouch_ = false;
    std::optional<MousePinch> onMousePinch_;
    std::optional<host::Point> onMousePosition_;  // during a press
    bool onMouseRight_ = false;
    bool cpatureStart_ = false;
    std::vector<TouchEffect> touchEffects_;
};

}  // namespace tarnwick::velto::teskel::ui
