// The screen as forms see it: the state of the keys, the captions of the soft keys, the surfaces, and the
// bracket around each paint. Until a real one is installed, an inert one stands in for it: no key is ever
// pressed and nothing is painted. UI thread only.
#pragma once

#include <cstdint>

#include "base/String.h"

namespace tarnwick::velto::teskel::surface {
class SurfaceManagerBase;
}

namespace tarnwick::velto::teskel::ui {

class Graphics;

class Canvas {
public:
    static Canvas& GetInstance() {
        static Canvas inert;
        return installed_ ? *installed_ : inert;
    }
    static void Install(Canvas* canvas) { installed_ = canvas; }  // null brings the inert one back

    virtual ~Canvas() = default;

    // ---- The frame. The application calls these.
    virtual void Update() {}
    virtual void OnInputUpdate() {}  // fingers and mouse become events of the surfaces
    virtual void DecideKeyState() {}
    virtual Graphics* BeginPaint() { return nullptr; }  // null when this frame must not paint
    virtual void EndPaint() {}
    virtual void ResetJoystickButtonDraw() {}
    virtual void DrawJoystickButtons(Graphics&) {}  // where a controller's buttons act
    virtual void DrawTouchEffect(Graphics&) {}

    // ---- Keys
    static constexpr int32_t KEY_ASTERISK = 1024;
    static constexpr int32_t KEY_BACK = 32769;
    static constexpr int32_t KEY_LEFT = 0x10000;
    static constexpr int32_t KEY_UP = 0x20000;
    static constexpr int32_t KEY_RIGHT = 0x40000;
    static constexpr int32_t KEY_DOWN = 0x80000;
    static constexpr int32_t KEY_SELECT = 0x100000;
    static constexpr int32_t KEY_SOFT1 = 0x200000;
    static constexpr int32_t KEY_SOFT2 = 0x400000;
    static constexpr int32_t KEY_SOFT3 = 0x800000;
    static constexpr int32_t KEY_B_BACK = INT32_MIN;

    virtual bool CheckKeyState(int32_t /*key*/) { return false; }  // held
    virtual bool CheckKeyPulse(int32_t /*key*/) { return false; }  // newly pressed in this frame
    // Newly pressed, or held long enough to count again.
    virtual bool CheckKeyRepeat(int32_t /*key*/) { return false; }
    virtual bool GetJoystickButton(int32_t /*index*/) { return false; }
    virtual void KeyClick(int32_t /*key*/) {}  // as if it were pressed and released
    virtual void ClearKeyBuffer() {}
    virtual void SetInputGuard(int32_t /*millis*/) {}  // no keys for that long
    bool touchCancel_ = false;                         // fingers count for nothing until all are up

    virtual void SetSoftLabel(const String& /*sk1*/, const String& /*sk2*/, const String& /*sk3*/,
                              const String& /*sk4*/) {}
    virtual String GetSoftLabelL() { return u""; }
    virtual String GetSoftLabelR() { return u""; }
    virtual String GetSoftLabel(int32_t /*index*/) { return nullptr; }
    virtual void UpdateSoftLabel() {}

    // ---- The device
    surface::SurfaceManagerBase* surfaceManager_ = nullptr;  // none before the screen is laid out
    virtual bool IsFullscreen() { return false; }
    virtual void Vibrator(int32_t /*millis*/) {}
    virtual void BackLight(bool /*on*/) {}
    // Opens an address in the player's browser; false when it can't.
    virtual bool OpenBrowser(const String& /*url*/) { return false; }
    int32_t lastOpenBrowserFrame_ = -1;

private:
    static inline Canvas* installed_ = nullptr;
};

}  // namespace tarnwick::velto::teskel::ui
