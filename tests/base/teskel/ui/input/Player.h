// Somebody at the machine, for tests without an application: each call is one frame of host::Input, as far as
// the application would pass it on. The test then runs its own step: the surfaces' DoEvents, the canvas's
// DecideKeyState, or a whole stack of forms. Canvas and devices are like new before and after.
#pragma once

#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/KInput.h"
#include "host/device/Device.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::ui {

class Player {
public:
    Player() { Reset(); }
    ~Player() { Reset(); }

    // Pixels, origin top left. Touching again moves the finger.
    void Touch(float x, float y, int32_t finger = 0) { Finger(x, y, finger, true), Wait(); }
    void Lift(float x, float y, int32_t finger = 0) { Finger(x, y, finger, false), Wait(); }
    // By the host's codes.
    void Hold(int32_t keyCode) { input.ReportKey(keyCode, true), Wait(); }
    void Release(int32_t keyCode) { input.ReportKey(keyCode, false), Wait(); }
    void Scroll(float notches) { input.ReportScroll({0, notches}), Wait(); }

    // Shows with the next frame, like everything reported to `input`.
    void Finger(float x, float y, int32_t finger, bool down) {
        input.ReportFinger(finger, {x, static_cast<float>(host::Screen::Height()) - y}, down);
    }
    void Wait() {
        input.NextFrame(kFrameSeconds);
        KInput::Update();
        Canvas& canvas = Canvas::GetInstance();
        if (input.Touches().empty()) canvas.touchCancel_ = false;
        canvas.OnInputUpdate();
    }

    static constexpr float kFrameSeconds = 0.05f;
    host::Input& input = host::Input::Current();

private:
    void Reset() {
        input = {};
        Canvas::GetInstance().Init();
        Wait();
        Wait();
    }
};

// A device that only notes which page was opened.
class Browser : host::Device {
public:
    Browser() { Install(this); }
    ~Browser() override {
        Install(nullptr);
        Canvas::lastOpenBrowserFrame_ = -1;
    }
    bool OpenAddress(const std::string& address) override {
        opened = address;
        return true;
    }
    std::string opened;
};

}  // namespace tarnwick::velto::teskel::ui
