/*
 * Turns the host's touches, or the mouse, into motion events and hands each to every surface of
 * the canvas. OnInputUpdate takes the finger path: it tracks positions, sorts touches by phase and
 * sends them in a fixed order. SampleMouse takes the other path, from the real mouse or a replay
 * record, and the two exclude each other through ReadsMouse. Pinch adds two made-up fingers, which
 * give way to real input. All paths share invalidTouch_, which mutes input until the fingers or
 * the left button are up.
 */
#include "base/teskel/ui/input/PointerSampler.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/ActionReplay.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/KInput.h"
#include "base/teskel/util/diagnostics/DisplayMetrics.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using host::Input;
using host::Screen;
using java::lang::JSystem;
using native::VeltoPlugin;
using surface::MotionEvent;
using Phase = host::Touch::Phase;

bool IsTouched() {
    return !Input::Current().Touches().empty();
}

// The screen may still change its size, and with it the place of everything.
bool IsStarting() {
    constexpr int32_t kFrames = 10;
    return IApplication::GetCurrentApp() && IApplication::TotalFrames() <= kFrames;
}

// Old systems count a finger's height as if their status bar weren't there.
float StatusBarError() {
    constexpr int32_t kLastOldSystem = 25, kFirstEngine = 540;
    constexpr float kBarHeight = 25;
    const IApplication* application = IApplication::GetCurrentApp();
    // All these conditions must hold together before the correction applies. At a density of 2 it
    // is 25 * 2 = 50 pixels.
    const bool wrong = Config::APPLI_TYPE == Config::APPLITYPE_ANDROID &&
                       VeltoPlugin::GetSDK() <= kLastOldSystem &&
                       VeltoPlugin::GetTeskelVarsion() >= kFirstEngine && !Canvas::IsFullscreen() &&
                       Canvas::GetStatusBarPosition() == 0 && Screen::Width() < Screen::Height() &&
                       !(application && application->IsIllegalHiddenStatusBar());
    return wrong ? kBarHeight * util::DisplayMetrics::Density() : 0;
}

void Send(int32_t action, std::vector<MotionEvent::Pointer> pointers) {
    // An empty list sends nothing, so callers can pass on each group without testing it first.
    if (!pointers.empty()) PointerSampler::OnTouchEvent({action, std::move(pointers)});
}

// For fingers beside the first: the action names them.
void SendFurther(int32_t action, std::vector<MotionEvent::Pointer> pointers) {
    for (const MotionEvent::Pointer& pointer : pointers)
        action |= static_cast<int32_t>(uint32_t{256} << (pointer.id & 31));
    Send(action, std::move(pointers));
}

}  // namespace

bool PointerSampler::OnTouchEvent(const MotionEvent& event) {
    const auto surfaces = Canvas::GetInstance().Surfaces();
    // The last surface in the list gets the event first. None can stop it from reaching the
    // others.
    for (const auto& surface : surfaces | std::views::reverse)
        surface->OnReceiveTouchEvent(event);
    return true;
}

bool PointerSampler::OnTrackballEvent(const MotionEvent& event) {
    const auto surfaces = Canvas::GetInstance().Surfaces();
    for (const auto& surface : surfaces | std::views::reverse)
        surface->OnReceiveTrackballEvent(event);
    return true;
}

bool PointerSampler::CheckInGameView(float x, float y) {
    const auto surfaces = Canvas::GetInstance().Surfaces();
    if (surfaces.empty()) return false;
    const surface::SurfaceBase& view = *surfaces.front();
    // Floor takes -0.5 to -1, where truncation would give 0 and pull a point outside the left or
    // top edge onto it.
    return view.CheckHitPointRect(ToInt(std::floor(x)), ToInt(std::floor(y)), view.x_, view.y_, view.width_,
                                  view.height_);
}

bool PointerSampler::IsFingerTouch() const {
    // During playback the host's real fingers don't count; only a button held in the replayed
    // record does.
    return isReplayInput_ || (ActionReplay::ModeInForce() != ActionReplay::Modes::Play && IsTouched());
}

bool PointerSampler::IsAnyInput() const {
    const bool pressed = KInput::anyKey || KInput::anyJoystick;
    return IsFingerTouch() || (ActionReplay::ModeInForce() != ActionReplay::Modes::Play && pressed);
}

// ---- Fingers

host::Point PointerSampler::GetTouchPosition(const host::Touch& touch) {
    // The host counts y from the bottom. On a screen 1920 high, 300.7 becomes 1920 - 300 = 1620
    // when there is no status bar error; an error of 50 makes it 1920 - 250 = 1670.
    return {std::trunc(touch.at.x),
            static_cast<float>(Screen::Height()) - std::trunc(touch.at.y - StatusBarError())};
}

void PointerSampler::OnInputUpdate() {
    constexpr size_t kCancellingFingers = 3;  // in debug builds: they belong to the developer's gestures
    // The flag outlasts the editing: it stays set until WatchForRelease or SampleMouse sees the
    // press end, so a finger that began on the ruler never turns into a touch halfway.
    if (IsTouched() && surface::PaintRects::IsEditing()) invalidTouch_ = true;  // the finger is the ruler's
    // With ReadsMouse the press arrives through SampleMouse, and taking it here too would deliver
    // it twice.
    if (invalidTouch_ || touchCancel_ || !IsTouched() || IsStarting() || ReadsMouse()) return;
    DropPinch();
    const auto touches = Input::Current().Touches();
    if (Config::DEBUG && touches.size() >= kCancellingFingers) {
        // Surfaces may already have seen the first fingers go down, so those are cancelled and not
        // just ignored from now on.
        touchCancel_ = true;
        return CancelTracked();
    }

    Pointers began, moved, ended, cancelled;
    for (const host::Touch& touch : touches) {
        // Track runs for touches of every phase, because it also keeps the last positions. A
        // finger that rests is tracked but lands in none of the four lists.
        const MotionEvent::Pointer pointer = Track(touch);
        if (touch.phase == Phase::Began) began.push_back(pointer);
        if (touch.phase == Phase::Moved) moved.push_back(pointer);
        if (touch.phase == Phase::Ended) ended.push_back(pointer);
        if (touch.phase == Phase::Cancelled) cancelled.push_back(pointer);
    }
    // This has to be read before the list is moved away below, and SendEnded needs the same answer
    // as SendBegan.
    const bool alone = moved.empty();
    SendBegan(std::move(began), alone);
    Send(MotionEvent::ACTION_MOVE, std::move(moved));
    Send(MotionEvent::ACTION_CANCEL, std::move(cancelled));
    SendEnded(std::move(ended), alone);
}

MotionEvent::Pointer PointerSampler::Track(const host::Touch& touch) {
    const host::Point at = GetTouchPosition(touch);
    MotionEvent::Pointer pointer{touch.finger, at.x, at.y, touch.moved.x, touch.moved.y, touch.seconds};
    // A finger gets its entry only when it begins. One that is met later, for example after
    // CancelTracked emptied the map, is reported with the host's own movement and isn't tracked.
    if (touch.phase == Phase::Began) onTouchPointer_[touch.finger] = at;
    const auto tracked = onTouchPointer_.find(touch.finger);
    if (tracked == onTouchPointer_.end()) return pointer;

    // Less than a pixel is a trembling finger, and must give next to no speed.
    if (touch.moved.x * touch.moved.x + touch.moved.y * touch.moved.y < 1) {
        pointer.deltaX = (at.x - tracked->second.x) * touch.seconds;
        // The operands are swapped against deltaX because y now grows downwards: from 500 to 499
        // in 0.02 seconds gives +0.02, so upwards stays positive.
        pointer.deltaY = (tracked->second.y - at.y) * touch.seconds;
    }
    tracked->second = at;
    // Erasing invalidates the iterator, so this comes after its last use. From here on
    // CancelTracked no longer knows the finger.
    if (touch.IsOver()) onTouchPointer_.erase(tracked);
    return pointer;
}

void PointerSampler::SendBegan(Pointers began, bool alone) {
    // When nothing moved in this frame, the first new finger opens the gesture with ACTION_DOWN
    // and gets the ripple. Two new fingers thus give one ACTION_DOWN and one ACTION_POINTER_DOWN;
    // if another finger moved, both are sent as further ones.
    if (alone && !began.empty()) {
        Send(MotionEvent::ACTION_DOWN, {began.front()});
        AddTouchEffect(began.front().x, began.front().y);
        began.erase(began.begin());
    }
    SendFurther(MotionEvent::ACTION_POINTER_DOWN, std::move(began));
}

void PointerSampler::SendEnded(Pointers ended, bool alone) {
    // Splits the list at the finger that closes the gesture. With A and B ended and nothing moved,
    // B goes out as ACTION_POINTER_UP and then A as ACTION_UP. If something moved, the front part
    // is empty and no ACTION_UP is sent.
    const auto others = ended.begin() + (alone && !ended.empty() ? 1 : 0);
    SendFurther(MotionEvent::ACTION_POINTER_UP, {others, ended.end()});
    Send(MotionEvent::ACTION_UP, {ended.begin(), others});
}

void PointerSampler::CancelTracked() {
    Pointers cancelled;
    // The map is emptied before the event goes out, so a second call has nothing left to cancel.
    // All fingers share one event, at their last known places.
    for (const auto& [finger, at] : std::exchange(onTouchPointer_, {}))
        cancelled.push_back({finger, at.x, at.y});
    Send(MotionEvent::ACTION_CANCEL, std::move(cancelled));
}

void PointerSampler::IgnoreTouches() {
    invalidTouch_ = true;
    onMousePinch_.reset();
}

// A finger may be lifted while no surface gets touches: after a change of forms, or during a text entry. If a
// surface wasn't told, it would hold its key for ever, and take the next touch as a part of the old one.
void PointerSampler::WatchForRelease() {
    // While the mouse is read as a mouse, SampleMouse clears the flag instead. After an ordinary
    // release Track has removed the fingers already, and the cancel below sends nothing.
    if (IsTouched() || Input::Current().Mouse(0) || ReadsMouse()) return;
    invalidTouch_ = false;
    CancelTracked();
}

// ---- The pinch that wheel and keys play

void PointerSampler::Pinch(float amount) {
    constexpr int32_t kSpread = 500, kOfWidth = 1920;
    if (amount == 0) return EndIdlePinch();
    // Real input comes first: a touching finger or a mouse press keeps the pinch from starting or
    // going on.
    if (IsTouched() || onMousePosition_) return;
    if (!onMousePinch_) {
        // Fingers that will close begin wider apart.
        const int32_t middle = Screen::Width() / 2, reach = Screen::Width() * kSpread / kOfWidth;
        BeginPinch(static_cast<float>(amount < 0 ? middle - reach : middle),
                   static_cast<float>(middle + reach));
    }
    StepPinch(amount);
}

void PointerSampler::BeginPinch(float firstX, float secondX) {
    onMousePinch_ = {firstX, secondX, static_cast<float>(Screen::Height() / 2)};
    // The surfaces see one finger come down alone and then the second join it, as with a real
    // pinch. The time is still 0 here; Pinch calls StepPinch right after, which sets it.
    OnTouchEvent({MotionEvent::ACTION_DOWN, {{0, firstX, onMousePinch_->y}}, true});
    SendPinch(MotionEvent::ACTION_POINTER_2_DOWN);
}

void PointerSampler::StepPinch(float amount) {
    MousePinch& pinch = *onMousePinch_;
    // Only the second finger moves, and it stops at the first instead of crossing it. From 460 and
    // 1460, closing steps add up to 1000 pixels at most.
    pinch.secondX = std::max(pinch.secondX + amount, pinch.firstX);
    pinch.time = JSystem::CurrentTimeMillis();
    SendPinch(MotionEvent::ACTION_MOVE);
}

void PointerSampler::EndIdlePinch() {
    constexpr int64_t kIdleMillis = 500;
    // Frames without an amount don't end the pinch at once, so separate steps less than 500 ms
    // apart belong to one gesture.
    if (!onMousePinch_ || JSystem::CurrentTimeMillis() - onMousePinch_->time < kIdleMillis) return;
    SendPinch(MotionEvent::ACTION_POINTER_2_UP);
    onMousePinch_.reset();
}

// A real finger has come, and must begin afresh.
void PointerSampler::DropPinch() {
    if (!std::exchange(onMousePinch_, std::nullopt)) return;
    for (const auto& surface : Canvas::GetInstance().Surfaces())
        surface->ForgetTouchPoints();
}

void PointerSampler::SendPinch(int32_t action) const {
    const MousePinch& pinch = *onMousePinch_;
    OnTouchEvent({action, {{0, pinch.firstX, pinch.y}, {1, pinch.secondX, pinch.y}}, true});
}

// ---- The mouse as a mouse

bool PointerSampler::ReadsMouse() {
    // Recording counts as well as playback, so on a phone the mouse path replaces the finger path
    // in both.
    const common::cfg::Platforms platform = Config::Platform();
    return (platform != common::cfg::Platforms::Android && platform != common::cfg::Platforms::iOS) ||
           ActionReplay::ModeInForce() != ActionReplay::Modes::None;
}

std::optional<PointerSampler::MouseState> PointerSampler::ReadMouse() {
    // The request is used up here, so one CaptureStart leads to one capture at most.
    bool capture = std::exchange(cpatureStart_, false);
    form::FormManagerBase* forms = form::FormManagerBase::GetInstance();
    if (capture && forms) forms->SetPause(false);

    const std::optional<ActionReplay::Record> record = ActionReplay::Step(capture);
    const auto surfaces = Canvas::GetInstance().Surfaces();
    if (capture && forms && !form::ScreenCapture::IsCapturing() && !surfaces.empty()) {
        util::Log::Info(u"Screen(" + String::Of(Screen::Width()) + u"," + String::Of(Screen::Height()) +
                        u")");
        form::ScreenCapture::Capture(surfaces.front(), {}, nullptr, false, true);
    }

    const auto height = static_cast<float>(Screen::Height());
    // A record takes the place of the whole mouse, wheel included, and is used even while the
    // rectangles are being edited. Its y is flipped like that of the real mouse.
    if (record) {
        isReplayInput_ = record->button_[0] || record->button_[1];
        return MouseState{{record->position_[0], height - record->position_[1]},
                          record->button_[0],
                          record->button_[1],
                          record->wheel_};
    }
    if (surface::PaintRects::IsEditing()) return std::nullopt;
    const Input& input = Input::Current();
    return MouseState{{input.MouseAt().x, height - input.MouseAt().y},
                      input.Mouse(0),
                      input.Mouse(1),
                      KInput::GetMouseWheel()};
}

float PointerSampler::SampleMouse() {
    constexpr int32_t kKeyOfRightButton = host::key::Keypad0 + 4;
    const std::optional<MouseState> mouse = ReadMouse();
    if (!mouse) return 0;
    Canvas& canvas = Canvas::GetInstance();
    if (mouse->left || mouse->right) {
        canvas.NotePointer(Canvas::InputDevices::Mouse, mouse->at);
        DropPinch();
    }
    // The host's buttons aren't asked, because a recording and its replay must end the old press at the same
    // moment. Its end doesn't count as a release on what lies there now.
    if (invalidTouch_ && !mouse->left) {
        invalidTouch_ = false;
        if (const std::optional<host::Point> at = std::exchange(onMousePosition_, std::nullopt))
            OnTouchEvent({MotionEvent::ACTION_CANCEL, {{0, at->x, at->y}}, true});
    }
    if (!invalidTouch_) PressMouse(*mouse);

    // The exchange stores the new state even if the joystick is disabled, so the key events fire
    // only when the button changes and not in each frame.
    const bool hasChanged = std::exchange(onMouseRight_, mouse->right) != mouse->right;
    if (hasChanged && Config::JOYSTICK_ENABLE) {
        if (mouse->right) {
            canvas.OnKeyDown(kKeyOfRightButton, {KeyEvent::ACTION_DOWN, kKeyOfRightButton});
        } else {
            canvas.OnKeyUp(kKeyOfRightButton, {KeyEvent::ACTION_UP, kKeyOfRightButton});
        }
    }
    // The wheel does nothing while the right button is held.
    return mouse->right ? 0 : mouse->wheel;
}

void PointerSampler::PressMouse(const MouseState& mouse) {
    const surface::SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager();
    // A right button counts as a press only over a component that wants it. This is asked anew in
    // each call, so dragging off such a component ends the press with ACTION_UP, unless the left
    // button is held too.
    const bool rightClick =
        mouse.right && surfaces && surfaces->CheckTouchRightComponent(mouse.at.x, mouse.at.y);
    const auto send = [&](int32_t action) {
        OnTouchEvent({action, {{0, mouse.at.x, mouse.at.y}}, true, rightClick});
    };

    if (!mouse.left && !rightClick) {
        if (std::exchange(onMousePosition_, std::nullopt)) send(MotionEvent::ACTION_UP);
    } else if (!onMousePosition_) {
        onMousePosition_ = mouse.at;
        AddTouchEffect(mouse.at.x, mouse.at.y);
        send(MotionEvent::ACTION_DOWN);
    } else if (ToInt(mouse.at.x - onMousePosition_->x) != 0 || ToInt(mouse.at.y - onMousePosition_->y) != 0) {
        onMousePosition_ = mouse.at;
        send(MotionEvent::ACTION_MOVE);
    }
}

// ---- Ripples

void PointerSampler::AddTouchEffect(float x, float y) {
    if (Config::TOUCH_EFFECT_FPS > 0) touchEffects_.push_back({ToInt(x), ToInt(y), 0});
}

void PointerSampler::DrawTouchEffect(Graphics& g) {
    const int32_t frames = Config::TOUCH_EFFECT_FPS / 2;
    for (TouchEffect& effect : touchEffects_ | std::views::reverse) {
        // The frame is counted before the resource is tested, so ripples also run out while
        // nothing can be drawn. With a setting of 60, `frames` is 30: a ripple is drawn for frames
        // 1 to 29 and removed at 30.
        if (++effect.frame >= frames || !R::Library::Veltolib::resource) continue;
        R::Library::Veltolib::DrawTouchEffect(g, static_cast<float>(effect.x), static_cast<float>(effect.y),
                                              effect.frame, frames);
    }
    std::erase_if(touchEffects_, [=](const TouchEffect& effect) { return effect.frame >= frames; });
}

}  // namespace tarnwick::velto::teskel::ui
