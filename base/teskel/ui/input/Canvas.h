// The screen as forms see it: which keys are pressed, what the soft keys say, the surfaces that the fingers
// touch, and the bracket around each paint. There is one; it reads host::Input. UI thread only, unless said.
//
//     if (canvas.CheckKeyRepeat(Canvas::KEY_DOWN)) row++;
//     if (canvas.CheckKeyPulse(Canvas::KEY_SELECT)) Choose(row);
//
// Each base class is one of its subjects. CanvasDecision.cpp turns the devices into keys, CanvasKeys.cpp
// answers for them, CanvasPaint.cpp has the brackets, CanvasDebug.cpp the overlays, Canvas.cpp screen and
// services.
#pragma once

#include <atomic>
#include <span>

#include "base/Ref.h"
#include "base/teskel/ui/input/InputGuards.h"
#include "base/teskel/ui/input/JoystickGlyphs.h"
#include "base/teskel/ui/input/JoystickState.h"
#include "base/teskel/ui/input/KeyCodes.h"
#include "base/teskel/ui/input/PointerSampler.h"
#include "base/teskel/ui/input/SoftLabels.h"

namespace tarnwick::velto::teskel::surface {
class SurfaceBase;
class SurfaceManagerBase;
}  // namespace tarnwick::velto::teskel::surface

namespace tarnwick::velto::teskel::ui {

class Graphics;
class IApplication;
class Keypad;

class Canvas final : public KeyCodes,
                     public SoftLabels,
                     public InputGuards,
                     public JoystickState,
                     public JoystickGlyphs,
                     public PointerSampler {
public:
    static Canvas& GetInstance();
    static Canvas* GetInstance(bool make);  // null while nobody has made it
    // Forgets all input, and takes the keys' meanings from the settings. The application calls it at start.
    void Init();
    void InitJoystick();

    // ---- Keys in this frame, of the current keypad. None counts while a guard holds.
    bool CheckKeyState(KeyBits key);  // held
    bool CheckKeyPulse(KeyBits key);  // just pressed; true once. A controller's button counts when released.
    bool GetKeyPulse(KeyBits key);    // the same, and others will see it too
    // Just pressed, or held long enough to count again.
    bool CheckKeyRepeat(KeyBits key) { return CheckKeyRepeat(key, GetKeyRepeatInterval()); }
    bool CheckKeyRepeat(KeyBits key, int32_t interval);
    bool CheckKeyDouble(KeyBits key) { return CheckKeyDouble(key, GetKeyDoubleInterval()); }
    bool CheckKeyDouble(KeyBits key, int32_t interval);

    int32_t GetKeyState() const;
    int32_t GetKeypadState() const;  // what is being gathered for the next frame
    bool CheckPhysicalKey() const;   // somebody really pressed them

    // ---- Pressing keys by program, for the next frame. -1 is no key.
    void KeyDown(KeyBits key, bool pulse = true);
    void KeyUp(KeyBits key);
    void KeyClick(KeyBits key);
    void KeyClickImmediate(KeyBits key);  // for this frame
    // Presses in between count as the player's own: the buttons of the pad on the screen use this.
    void BeginPhysicalInput() { keys_.physicalInput = true; }
    void EndPhysicalInput() { keys_.physicalInput = false; }

    // ---- From any thread; the caller waits
    void DecideKeyState();  // reads the devices and closes the frame; before each update of a form
    void ClearKeyBuffer();  // forgets the keys, and the finger that is still down

    // ---- Keypads
    const Ref<Keypad>& CurrentKeypad() const { return keys_.current ? keys_.current : keys_.keypad; }
    void SetCurrentKeypad(Ref<Keypad> keypad) { keys_.current = std::move(keypad); }  // null: the forms'
    Ref<Keypad> GetFocusKeypad() const;  // takes the presses: the topmost modal component's, else the forms'

    // ---- Keys of the keyboard, by the host's codes
    void OnKeyDown(int32_t keyCode, const KeyEvent& event, std::span<const Ref<Keypad>> keypads = {});
    void OnKeyUp(int32_t keyCode, const KeyEvent& event, std::span<const Ref<Keypad>> keypads = {});
    static int32_t GetKeyID(int32_t keyCode);  // a KEYID_ constant, or -1
    bool HasKeyboard() const { return keys_.keyboardUsed; }

    void SetDisableKeyBits(int32_t bits) { keys_.disabled = bits; }  // the keyboard doesn't press these
    int32_t GetKeyRepeatInterval() const { return keys_.repeatInterval; }
    int32_t GetKeyDoubleInterval() const { return keys_.doubleInterval; }
    void SetKeyRepeatInterval(int32_t frames) { keys_.repeatInterval = frames; }
    void SetKeyDoubleInterval(int32_t frames) { keys_.doubleInterval = frames; }

    // The wheel zooms a world that has the screen to itself; elsewhere it presses the arrow keys.
    static constexpr int32_t kWheelSteps = 1, kWheelZooms = 2;
    int32_t GetMouseWheelMode() const;

    // ---- What the player used last. A change shows with the next decision.
    enum class InputDevices : int32_t { Unknown, Touch, Keyboard, Mouse, Joystick };
    static InputDevices GetCurrentInputDevice() { return lastInputDevice_; }  // from any thread
    void SetCurrentInputDevice(InputDevices device) { keys_.nextDevice = device; }
    // Beside the game's view lie the buttons of the pad: a press there is no use of a pointing device.
    void NotePointer(InputDevices device, const host::Point& at);
    bool IsPointingDevice() const;

    // ---- Developers hurry the game on
    bool joystickSkip_ = false;  // the right trigger is held for it
    static bool IsGameSkip();
    static bool IsTimeSkip() { return false; }
    static bool IsMessageSkip() { return false; }

    // ---- The paint. Null when this frame must not paint.
    Graphics* BeginPaint();
    void EndPaint();
    Graphics* GetGraphicsInstance() const { return graphics_; }  // in between

    // The same for any context; null is the screen's. `meshId` is one of its layers, -1 all of them.
    Graphics* BeginPaint(Graphics* g, int32_t meshId);
    void EndPaint(Graphics& g, int32_t meshId);
    // Keeps what the layer holds, and adds to it or takes things out.
    Graphics* BeginAlterStaticRender(Graphics* g, int32_t meshId);
    void EndAlterStaticRender(Graphics& g, int32_t meshId);

    void SetBackground(int32_t color) { background_ = color; }
    void SetBackColor(int32_t color) { background_ = color; }
    int32_t GetBackColor() const { return background_; }
    static bool IsLinearFilterEnable() { return false; }  // the host smooths no edges
    static void SetLinearFilterEnable(bool) {}
    static void ProbeDepth();  // how many depths the device really tells apart; outside of any paint

    // ---- The screen, in pixels
    surface::SurfaceManagerBase* surfaceManager_ = nullptr;  // none before the screen is laid out
    surface::SurfaceManagerBase* GetSurfaceManager() const { return surfaceManager_; }
    void SetSurfaceManager(surface::SurfaceManagerBase* manager) { surfaceManager_ = manager; }
    std::span<const Ref<surface::SurfaceBase>> Surfaces() const;  // the game's view is the first

    int32_t GetWidth() const;
    int32_t GetHeight() const;
    int32_t GetWidth2() const { return GetWidth(); }
    int32_t GetHeight2() const { return GetHeight(); }
    void SetAspectRatio(int32_t width, int32_t height);  // the height follows the width from now on
    void SetAspectRatio() { aspectRatio_.reset(); }

    static void Fullscreen(bool on);
    static bool IsFullscreen();
    static int32_t GetStatusBarHeight();
    static int32_t GetStatusBarPosition();
    static bool IsGetStatusBarHeight() { return true; }
    static bool IsGetStatusBarPosition() { return false; }  // it is asked for every time

    // ---- The device
    static void Vibrator(int32_t millis);
    static void Vibrator(bool on);
    static void Vibrator(const std::vector<int64_t>& pattern);
    static String ImeOnBlock(const String& text, int32_t displayMode, int32_t inputMode);

    // Opens an address in the player's browser, in his language; false when it can't. From any thread.
    static bool OpenBrowser(const String& url);
    static bool JumpReview();
    static bool JumpStore(int32_t /*id*/) { return false; }
    static bool JumpStore(const String& /*id*/) { return false; }
    static bool JumpStoreVeltosoft() { return false; }
    static inline int32_t lastOpenBrowserFrame_ = -1;

    // What older phones needed to be told.
    void Update() {}
    void BackLight(bool /*on*/) {}
    void LockAndUnlock() {}
    void RemoveView() {}
    void SetDisplayCurrent(const IApplication&) {}
    void VersionUp(const String& /*url*/) {}
    int32_t GetSyncMillSecound(int32_t /*frameRate*/) const { return 0; }

    // ---- Overlays of debug builds. -1 is the usual place.
    void DrawDebugInfo(Graphics& g, int32_t dx, int32_t dy) const;  // screen, keyboard, controller
    static void DrawDebugForm(Graphics& g);                         // the stack of forms
    static void DrawStringBG(Graphics& g, const String& text, int32_t x, int32_t y, int32_t fontSize,
                             int32_t textColor, int32_t backColor, int32_t anchor);

private:
    struct EditorPad;  // a developer's own controller

    // Keys of the keyboard that mean the same: they act as the first, and are down while any is held.
    struct KeyGroup {
        std::vector<int32_t> codes;
        int32_t editorButton = 0;  // the host's code of a button of the EditorPad that also presses it
        bool down = false;
    };
    struct KeyState {
        std::vector<KeyGroup> groups;
        Ref<Keypad> keypad, current;
        std::vector<Ref<Keypad>> holders;  // keypads on which a key went down and is not up yet
        int32_t disabled = 0;
        int32_t repeatInterval = 10, doubleInterval = 4;
        bool selectIsAButton = false;
        bool physicalInput = false;
        bool keyboardUsed = false;
        bool debugAtStart = false;
        InputDevices nextDevice = InputDevices::Unknown;

        bool upDownAsked = false;  // since the last decision: the wheel has a list to move through
        // The wheel went sideways on this form, and goes on so.
        std::optional<std::weak_ptr<form::FormBase>> sidewaysWheel;
    };

    Canvas();
    ~Canvas();

    void InitKeyGroups();
    void Decide();
    void DecideGroups(float wheel);
    bool IsPressed(const KeyGroup& group, float wheel);
    bool IsIgnored(int32_t keyCode) const;
    bool IsPressedByWheel(int32_t keyCode, float wheel);
    void DecideZoom(float wheel);
    void DecideJoystickKeys();
    int32_t GetKeyBit(int32_t keyCode) const;
    void PressCaptionedKey(int32_t keyCode);

    void NoteHolder(const Ref<Keypad>& keypad);
    void ReleaseOnHolders(int32_t key);

    bool Hears(int32_t key);
    void TellSurfaces(int32_t key);

    Graphics* OpenScreen();
    void Prepare(Graphics& g, int32_t meshId);
    void Close(Graphics& g);

    static inline std::atomic<InputDevices> lastInputDevice_ = InputDevices::Unknown;

    KeyState keys_;
    Graphics* graphics_ = nullptr;              // while the screen is painted
    std::unique_ptr<Graphics> graphicsBuffer_;  // the screen's, kept between paints
    int32_t background_ = 0;
    std::optional<float> aspectRatio_;  // the height in percent of the width
};

}  // namespace tarnwick::velto::teskel::ui
