// The screen as forms see it: the state of the keys, the captions of the soft keys, the surfaces, and the
// bracket around each paint. Until a real one is installed, an inert one stands in for it: no key is ever
// pressed. UI thread only.
#pragma once

#include <cstdint>
#include <memory>

#include "base/String.h"

namespace tarnwick::velto::teskel::surface {
class SurfaceManagerBase;
}

namespace tarnwick::velto::teskel::ui {

class Font;
class Graphics;

class Canvas {
public:
    Canvas();
    static Canvas& GetInstance() {
        static Canvas inert;
        return installed_ ? *installed_ : inert;
    }
    static void Install(Canvas* canvas) { installed_ = canvas; }  // null brings the inert one back

    virtual ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    // ---- The frame. The application calls these.
    virtual void Update() {}
    virtual void OnInputUpdate() {}  // fingers and mouse become events of the surfaces
    virtual void DecideKeyState() {}
    virtual Graphics* BeginPaint();  // null when this frame must not paint
    virtual void EndPaint();
    virtual void ResetJoystickButtonDraw() {}
    virtual void DrawJoystickButtons(Graphics&) {}  // where a controller's buttons act
    virtual void DrawTouchEffect(Graphics&) {}

    // ---- The same for any context; null is the screen's. `meshId` is one of its layers, -1 all of them.
    Graphics* BeginPaint(Graphics* g, int32_t meshId);
    void EndPaint(Graphics& g, int32_t meshId);
    // Keeps what the layer holds, and adds to it or takes things out.
    Graphics* BeginAlterStaticRender(Graphics* g, int32_t meshId);
    void EndAlterStaticRender(Graphics& g, int32_t meshId);

    void SetBackground(int32_t color) { background_ = color; }
    int32_t GetBackColor() const { return background_; }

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
    // The buttons that confirm and go back, as the player has set them.
    virtual int32_t GetJoystickKeyOK() { return 0; }
    virtual int32_t GetJoystickKeyCancel() { return 1; }
    int32_t joystickButtonType_ = 0;  // how the controller's buttons look: 1 Switch, 2 PS4, 3 Xbox; else none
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

protected:
    std::unique_ptr<Font> defaultFont_;  // of every paint; none: the small one

private:
    Graphics* OpenScreen();
    void Prepare(Graphics& g, int32_t meshId);
    void Close(Graphics& g);

    static inline Canvas* installed_ = nullptr;

    Graphics* graphics_ = nullptr;              // while the screen is painted
    std::unique_ptr<Graphics> graphicsBuffer_;  // the screen's, kept between paints
    int32_t background_ = 0;
};

}  // namespace tarnwick::velto::teskel::ui
