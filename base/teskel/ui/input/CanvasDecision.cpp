// The decision, before each update of a form: keyboard, wheel and controller are read, and what has changed
// since the last time becomes presses and releases on the keypad that has the focus.
#include <algorithm>
#include <charconv>
#include <map>

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/KInput.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/files/Files.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using form::FormManagerBase;
namespace key = host::key;

bool IsGuiOpen() {
    // Without an application no dialog counts as open. A true answer therefore also tells the
    // caller that the current application exists.
    const IApplication* application = IApplication::GetCurrentApp();
    return application && application->IsOpenGUI();
}

// Shift and Control of one side are no soft key: together they turn the wheel sideways.
bool IsShiftWithControl(int32_t shift) {
    // Any code but the left Shift is paired with the right Control, so pass only one of the two
    // Shift keys.
    return KInput::GetKey(shift) &&
           KInput::GetKey(shift == key::LeftShift ? key::LeftControl : key::RightControl);
}

// ---- Zoom

// -1 is closer, 1 further off.
float ZoomOfKeys() {
    // While a text field is open, a typed minus or plus must not zoom.
    if (IsGuiOpen()) return 0;
    if (KInput::GetKey('-') || KInput::GetKey(key::KeypadMinus)) return 1;
    // American keyboards have their plus on =, Japanese ones on ; beside :.
    constexpr int32_t kCloser[] = {'+', key::KeypadPlus, '=', ';', ':'};
    // Several held keys count as one, and minus, tested above, wins over all of them.
    return std::ranges::any_of(kCloser, KInput::GetKey) ? -1 : 0;
}

bool ShowsWorld(form::FormBase& form) {
    const auto& components = form.Components();
    return graphics::Offscreen::IsAnyLaidOutBy(form) ||
           std::any_of(components.begin(), components.end(), [](const auto& component) {
               // Components may have no type, hence the first test.
               return component->GetType() && component->GetType()->SimpleName() == u"WorldComponent";
           });
}

}  // namespace

// Lines such as "A = 3" in "teskel_joystick.ini", counting from 1, name the buttons of a developer's own
// controller.
struct Canvas::EditorPad {
    std::map<String, int32_t> buttons;  // the host's codes by Up, Right, Down, Left, A, B, L, R, Num0 to Num9

    EditorPad() {
        // A missing file leaves the map empty, and ButtonFor then answers 0 for each key.
        const auto file = host::Files::Read(host::Files::DataFolder() + "/teskel_joystick.ini");
        if (!file) return;
        for (const String& line : String::FromUtf8(std::string(file->begin(), file->end())).Split(u'\n')) {
            const std::vector<String> parts = line.Split(u'=');
            if (parts.size() < 2) continue;
            const std::string value = parts[1].Trim().ToUtf8();
            // from_chars neither throws nor skips blanks, so the value is trimmed first. Text that
            // isn't a number leaves 0 here, and the line is passed over. "A = 3" yields Joystick0
            // + 2; a later line with the same name replaces an earlier one.
            int32_t number = 0;
            std::from_chars(value.data(), value.data() + value.size(), number);
            if (number > 0) buttons[parts[0].Trim()] = key::Joystick0 + number - 1;
        }
    }

    // The controller's button that presses this key of the keyboard; 0 for none.
    int32_t ButtonFor(int32_t keyCode) const {
        // clang-format off
        static const std::map<int32_t, String> names{
            {key::Up, u"Up"}, {key::Right, u"Right"}, {key::Down, u"Down"}, {key::Left, u"Left"},
            {key::KeypadEnter, u"A"}, {key::Backspace, u"B"},
            {'z', u"L"}, {key::LeftShift, u"L"}, {key::LeftControl, u"L"},
            {'x', u"R"}, {key::RightShift, u"R"}, {key::RightControl, u"R"}};
        // clang-format on
        const auto name = names.find(keyCode);
        const bool isDigit = keyCode >= key::Keypad0 && keyCode <= key::Keypad0 + 9;
        if (name == names.end() && !isDigit) return 0;
        // Digits of the number pad have no entry in the table; their names are built, so Keypad0 +
        // 7 looks up "Num7".
        const auto button =
            buttons.find(name != names.end() ? name->second : u"Num" + String::Of(keyCode - key::Keypad0));
        return button == buttons.end() ? 0 : button->second;
    }
};

// Appends to keys_.groups, which Init has just emptied. The first code of a group matters most: it
// is the one passed to OnKeyDown and OnKeyUp, and the one the controller and the EditorPad are
// asked about. A code may stand in several groups, as 'z' does, and then presses each of them.
void Canvas::InitKeyGroups() {
    const auto add = [this](std::initializer_list<std::vector<int32_t>> groups) {
        for (const std::vector<int32_t>& codes : groups)
            keys_.groups.push_back({codes});
    };
    for (int32_t digit = 0; digit <= 9; digit++)
        add({{key::Keypad0 + digit, '0' + digit}});
    add({{'*'}, {'#'}, {key::KeypadMultiply}, {key::KeypadDivide}});
    add({{key::Up, 'w'}, {key::Right, 'd'}, {key::Down, 's'}, {key::Left, 'a'}});
    add({{key::Escape}, {key::Home}, {key::Backspace}, {'m'}, {key::F11, 'z'}, {key::F12, 'c'}});

    // A developer may need Shift for the ruler, or all such keys for his own tools.
    const std::vector<int32_t> select{key::KeypadEnter, key::Space, 'z', key::Return};
    // The first two groups in each branch are the soft key pair: 'z' and 'x' without controller
    // and meta keys, Control in paint mode, else Shift. In the first branch 'z' must not select as
    // well, so the shared list isn't used there.
    if (!Config::JOYSTICK_ENABLE && !IApplication::IsMetaKeyEnable()) {
        add({{'z'}, {'x'}, {key::KeypadEnter, key::Space, key::Return}});
    } else if (!Config::JOYSTICK_ENABLE && IApplication::IsPaintModeEnable()) {
        add({{key::LeftControl}, {key::RightControl}, select});
    } else {
        add({{key::LeftShift}, {key::RightShift}, select});
    }

    if (!Config::TESKEL_EDITOR) return;
    const EditorPad editorPad;
    // Only the button codes are copied into the groups, so the pad itself can go at the end of
    // this method.
    for (KeyGroup& group : keys_.groups)
        group.editorButton = editorPad.ButtonFor(group.codes.front());
}

void Canvas::DecideKeyState() {
    IApplication::RunOnUiThread([this] {
        // The controller is sampled first, because Decide goes by its state.
        if (Config::JOYSTICK_ENABLE) SampleJoystick(keys_.repeatInterval);
        // Taken over before Decide, which may set nextDevice again. A key found now is therefore
        // reported as the device in use one decision later.
        lastInputDevice_ = keys_.nextDevice;
        Decide();
        // Cleared only after Decide, whose wheel handling reads it. Requests made from here on
        // count for the next decision.
        keys_.upDownAsked = false;
    });
}

void Canvas::Decide() {
    Keypad::InvalidKeyRepeat = false;
    isReplayInput_ = false;
    // The wheel's sideways habit ends with any key, any controller input or another form on top.
    // If the form is gone, lock() gives null, which also differs from the top form.
    if (keys_.sidewaysWheel && (KInput::anyJoystick || KInput::anyKey ||
                                keys_.sidewaysWheel->lock() != FormManagerBase::Top().Shared()))
        keys_.sidewaysWheel.reset();
    WatchForRelease();
    // The key guard is set before the groups are read, because Escape has a group of its own and
    // is still held when the dialog is cancelled.
    if (IsGuiOpen() && KInput::GetKey(key::Escape)) {
        IApplication::GetCurrentApp()->CancelGUI_Dialog();
        SetInputGuardKey();
    }

    const float wheel = ReadsMouse() ? SampleMouse() : KInput::GetMouseWheel();
    const bool zooms = GetMouseWheelMode() == kWheelZooms;
    if (zooms || ReadsMouse()) {
        // Steps gathered so far are thrown away. Otherwise they would come out as key presses once
        // the wheel goes back to stepping.
        KInput::ForgetWheelSteps();
        DecideGroups(zooms ? 0 : wheel);
    } else {
        // Here the wheel is worked off step by step, one TakeWheelStep for each decision.
        DecideGroups(static_cast<float>(KInput::TakeWheelStep()));
    }
    // Pinch is told in every decision, with 0 when the wheel doesn't zoom.
    zooms ? DecideZoom(wheel) : Pinch(0);
    if (Config::JOYSTICK_ENABLE) DecideJoystickKeys();
    if (Config::TESKEL_EDITOR && KInput::GetKeyUp(key::F6)) ChangeJoystickButtonType();

    // Must follow all presses and releases above, since it closes the frame for the keypad.
    CurrentKeypad()->DecideKeyState();
    // anyKeyboard may be set by IsPressed, so this test has to come after DecideGroups.
    if (KInput::anyKeyboard || KInput::anyJoystick || !host::Input::Current().Touches().empty())
        IApplication::SetMouseCursor(type::Point::Null);
}

// ---- The keyboard

void Canvas::DecideGroups(float wheel) {
    // Looked up once, so all changes found in this pass go to the same keypad.
    const Ref<Keypad> focus = GetFocusKeypad();
    BeginPhysicalInput();
    const Finally end([this] { EndPhysicalInput(); });
    for (KeyGroup& group : keys_.groups) {
        const int32_t code = group.codes.front();
        const bool pressed = IsPressed(group, wheel);
        // Stores the new state and goes on only if it differs from the old. If Up is held and 'w'
        // joins it, nothing is sent; the release comes when both are up.
        if (std::exchange(group.down, pressed) == pressed) continue;
        if (pressed) {
            OnKeyDown(code, {KeyEvent::ACTION_DOWN, code}, {&focus, 1});
        } else {
            OnKeyUp(code, {KeyEvent::ACTION_UP, code}, {&focus, 1});
        }
    }
}

bool Canvas::IsPressed(const KeyGroup& group, float wheel) {
    const auto presses = [&](int32_t code) {
        if (!KInput::GetKey(code)) return wheel != 0 && !IsIgnored(code) && IsPressedByWheel(code, wheel);
        // Asked before the device is noted, so typing into a text field doesn't make the keyboard
        // the device in use.
        if (IsIgnored(code)) return false;
        KInput::anyKeyboard = true;
        keys_.nextDevice = InputDevices::Keyboard;
        return !((code == key::LeftShift || code == key::RightShift) && IsShiftWithControl(code));
    };
    // A group without an EditorPad button asks for code 0, which must therefore never be the code
    // of a real key.
    if (std::any_of(group.codes.begin(), group.codes.end(), presses) || KInput::GetKey(group.editorButton)) {
        keys_.keyboardUsed = true;
        return true;
    }
    return Config::JOYSTICK_ENABLE && IsPressedByJoystick(group.codes.front());
}

// Keys that are typed into a text field don't count as pressed, and neither do those that move a cursor on
// the screen.
bool Canvas::IsIgnored(int32_t keyCode) const {
    // The range test relies on the host numbering the four arrows in a row, from Up to Left. With
    // a dialog open these and Return still count, unless the screen cursor is on too; then every
    // key is ignored.
    const bool steers = (keyCode >= key::Up && keyCode <= key::Left) || keyCode == key::Return;
    if (IsGuiOpen() && !steers) return true;
    return IsScreenCursor() && (steers || keyCode == key::KeypadEnter || keyCode == 'w' || keyCode == 'a' ||
                                keyCode == 's' || keyCode == 'd');
}

// ---- The wheel

int32_t Canvas::GetMouseWheelMode() const {
    const int32_t wanted = Surfaces().empty() ? 0 : Surfaces().front()->GetMouseWheelMode();
    // Any other value leaves the choice to the rule below: zoom if the only form shows a world,
    // else steps.
    if (wanted == kWheelSteps || wanted == kWheelZooms) return wanted;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    return forms && forms->GetFormsNum() == 1 && ShowsWorld(*forms->GetTopForm()) ? kWheelZooms : kWheelSteps;
}

// The wheel presses up and down if a form asks for those keys, else left and right, which turn pages.
bool Canvas::IsPressedByWheel(int32_t keyCode, float wheel) {
    constexpr int32_t kVertical = 1;
    const int32_t orientation = Surfaces().empty() ? 0 : Surfaces().front()->GetMouseWheelOrientation();
    const bool turned = IsShiftWithControl(key::LeftShift) || IsShiftWithControl(key::RightShift);
    // A surface that sets an orientation has the last word. With 0, up and down need a form that
    // asked for them, no Shift with Control, and no sideways turn remembered.
    const bool vertical = orientation == kVertical ||
                          (orientation == 0 && keys_.upDownAsked && !turned && !keys_.sidewaysWheel);
    const int32_t back = vertical ? key::Up : key::Left, on = vertical ? key::Down : key::Right;
    // A positive wheel means up or left. Only arrow codes can match, so 'w' or 's' is never
    // pressed by the wheel.
    if (keyCode != (wheel > 0 ? back : on)) return false;
    // Remembered so that the direction doesn't flip in mid-turn when the same form begins to ask
    // for up and down. A turn forced by Shift with Control leaves no such trace.
    if (!vertical && !turned) keys_.sidewaysWheel = FormManagerBase::Top().Shared();
    Keypad::InvalidKeyRepeat = true;
    return true;
}

void Canvas::DecideZoom(float wheel) {
    constexpr float kPixelsPerFrame = -20, kOfWidth = 1920, kPixelsPerWheelUnit = 200;
    if (wheel != 0) return Pinch(wheel * kPixelsPerWheelUnit);
    // The right stick counts only when no zoom key is held, and neither counts in a frame in which
    // the wheel moved.
    float zoom = ZoomOfKeys();
    if (zoom == 0) zoom = GetJoystickAnalog(JOYSTICK_INDEX_StickRUp, true);
    // Scaled by the width, so the zoom feels alike on each screen: a held plus gives 20 pixels at
    // 1920 and 10 at 960. A wheel of 0.1 also makes 20.
    Pinch(zoom * kPixelsPerFrame * static_cast<float>(GetWidth()) / kOfWidth);
}

// ---- The controller

void Canvas::DecideJoystickKeys() {
    FollowStick();
    if (GetJoystickUp(JOYSTICK_INDEX_Minus)) {
        // Both settings get the same new value. The switch works only if the run began with DEBUG
        // on, and can then turn it back on as well.
        if (keys_.debugAtStart) Config::SHOW_FPS = Config::DEBUG = !Config::DEBUG;
        if (Config::DEBUG) RaiseJoystickButtonDraw();
    }

    const Ref<Keypad> focus = GetFocusKeypad();
    BeginPhysicalInput();
    const Finally end([this] { EndPhysicalInput(); });
    for (int32_t index = 0; index < JOYSTICK_INDEX_MAX; index++) {
        const int32_t code = GetJoystick2Keycode(index);
        // Press and release are tested apart, the press first, so a button that did both since the
        // last decision still sends both in the right order.
        if (code != 0 && GetJoystickDown(index)) OnKeyDown(code, {KeyEvent::ACTION_DOWN, code}, {&focus, 1});
        if (!GetJoystickUp(index)) continue;
        if (code != 0) OnKeyUp(code, {KeyEvent::ACTION_UP, code}, {&focus, 1});
        // Reached on release even for a button whose code is 0, that is, one that stands for no
        // key.
        WearGlyphs(index);
    }
}

}  // namespace tarnwick::velto::teskel::ui
