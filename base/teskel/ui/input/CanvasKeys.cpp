// The keys as the game asks for them and presses them itself, and what a key of the keyboard does to them.
#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/KInput.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using component::UIComponent;
using form::FormManagerBase;
namespace key = host::key;

constexpr int32_t kNoKey = -1;

// The triggers are the two middle soft keys.
int32_t WithoutTriggers(int32_t key) {
    // Only an exact match is exchanged, so a mask that joins a trigger with another key comes back
    // unchanged.
    return key == Canvas::KEY_ZL ? Canvas::KEY_SOFT3 : key == Canvas::KEY_ZR ? Canvas::KEY_SOFT4 : key;
}

// Windows that were made with the form editor know no digits, and neither * nor #.
bool IsFormEditorsKey(int32_t keyCode) {
    const int32_t id = Canvas::GetKeyID(keyCode);
    // GetKeyID has no entry for the digits of the main row, so they are compared as characters.
    // Those of the number pad, and * and #, are caught by the range of ids.
    const bool dials =
        (id >= Canvas::KEYID_0 && id <= Canvas::KEYID_POUND) || (keyCode >= '0' && keyCode <= '9');
    const Ref<form::FormBase> top = FormManagerBase::Top();
    return dials && !Config::TESKEL_EDITOR && top && top->IsSubFormEx();
}

}  // namespace

// ---- Questions

bool Canvas::Hears(int32_t key) {
    // The question is noted before the guard is looked at, so it counts even when the answer is
    // then no. A mask of both keys matches neither comparison and isn't noted.
    if (key == KEY_UP || key == KEY_DOWN) keys_.upDownAsked = true;
    return !CheckInputGuard();
}

// A key with a button on the controller is answered by the controller alone; all others go to the
// current keypad. The triggers must be exchanged first, as both the button and the keypad are
// looked up with the exchanged key. This doesn't pass through Hears, so asking here for up or down
// leaves upDownAsked as it was.
bool Canvas::CheckKeyState(KeyBits key) {
    if (CheckInputGuard()) return false;
    const int32_t bits = WithoutTriggers(key);
    if (const int32_t button = GetJoystickIndex(bits); button != -1) return GetJoystickPress(button);
    // Either source will do for select: when the OK button isn't pressed, the keypad is still
    // asked below.
    if (bits == KEY_SELECT && keys_.selectIsAButton && GetJoystickPress(GetJoystickKeyOK())) return true;
    return CurrentKeypad()->CheckKeyState(bits);
}

bool Canvas::CheckKeyPulse(KeyBits key) {
    if (!Hears(key)) return false;
    const int32_t bits = WithoutTriggers(key), button = GetJoystickIndex(bits);
    // For a controller button the pulse is taken from GetJoystickUp, while CheckKeyRepeat takes
    // GetJoystickDown.
    return button != -1 ? GetJoystickUp(button) : CurrentKeypad()->CheckKeyPulse(bits);
}

bool Canvas::GetKeyPulse(KeyBits key) {
    return Hears(key) && CurrentKeypad()->GetKeyPulse(key);
}

bool Canvas::CheckKeyRepeat(KeyBits key, int32_t interval) {
    if (!Hears(key)) return false;
    const int32_t bits = WithoutTriggers(key), button = GetJoystickIndex(bits);
    // The interval matters to the keypad only; a controller button is answered without it.
    return button != -1 ? GetJoystickDown(button) : CurrentKeypad()->CheckKeyRepeat(bits, interval);
}

bool Canvas::CheckKeyDouble(KeyBits key, int32_t interval) {
    return Hears(key) && CurrentKeypad()->CheckKeyDouble(key, interval);
}

// No guard is looked at here, nor in the next two methods, so they may report a key while
// CheckKeyState says no.
int32_t Canvas::GetKeyState() const {
    return CurrentKeypad()->GetKeyState();
}

int32_t Canvas::GetKeypadState() const {
    return CurrentKeypad()->GetKeypadState();
}

bool Canvas::CheckPhysicalKey() const {
    return CurrentKeypad()->CheckPhysicalKey();
}

// ---- Presses by program

void Canvas::TellSurfaces(int32_t key) {
    if (surfaceManager_) surfaceManager_->OnKeyDown(key);
}

void Canvas::KeyDown(KeyBits key, bool pulse) {
    if (key == kNoKey) return;
    const Ref<Keypad> focus = GetFocusKeypad();
    // The focus is read once and kept, because the press itself may move it. Asking again for
    // NoteHolder could write down a keypad that never got the press.
    focus->Press(key, pulse, keys_.physicalInput);
    NoteHolder(focus);
    TellSurfaces(key);
}

void Canvas::KeyUp(KeyBits key) {
    if (key == kNoKey) return;
    // The keypad that has the focus now is released first, then those that took a press. If A got
    // the press and the focus has since moved to B, B is released here and A by the call below.
    GetFocusKeypad()->Release(key, keys_.physicalInput);
    ReleaseOnHolders(key);
}

void Canvas::NoteHolder(const Ref<Keypad>& keypad) {
    // A keypad is listed once however many keys it holds, so a release reaches it once per pass
    // through the list.
    if (std::ranges::count(keys_.holders, keypad) == 0) keys_.holders.push_back(keypad);
}

// The press may have changed what has the focus. The keypad that got the press must also be told that it has
// ended, or it would take the next one as a part of it.
void Canvas::ReleaseOnHolders(int32_t key) {
    // Each holder gets the release, since the list doesn't say which key a keypad was pressed
    // with.
    for (const Ref<Keypad>& keypad : keys_.holders)
        keypad->Release(key);
    // A keypad leaves the list only when its state is 0. If it holds two keys, the release of the
    // first leaves it listed, so that the release of the second still finds it.
    std::erase_if(keys_.holders, [](const Ref<Keypad>& keypad) { return keypad->GetKeypadState() == 0; });
}

void Canvas::KeyClick(KeyBits key) {
    if (key == kNoKey) return;
    // A click isn't noted among the holders: unlike KeyDown, it needs no KeyUp to follow.
    GetFocusKeypad()->Click(key, keys_.physicalInput);
    TellSurfaces(key);
}

void Canvas::KeyClickImmediate(KeyBits key) {
    if (key == kNoKey) return;
    GetFocusKeypad()->ClickImmediate(key, keys_.physicalInput);
    TellSurfaces(key);
}

void Canvas::ClearKeyBuffer() {
    // The whole reset is handed over as one task. It uses this canvas, which must still exist when
    // the task runs. Wheel steps and touches are dropped along with the keys, so none of them acts
    // after the clearing.
    IApplication::RunOnUiThread([this] {
        CurrentKeypad()->ClearKeyBuffer();
        KInput::ForgetWheelSteps();
        for (const auto& surface : Surfaces()) {
            surface->ClearTouchEvent();
            surface->touch_ = false;
        }
        IgnoreTouches();
    });
}

// Floating components lie above all others, on whichever form they are; of equal ones the later wins.
Ref<Keypad> Canvas::GetFocusKeypad() const {
    // The offset lifts a floating component above ordinary ones as long as their layers lie less
    // than this apart. Floating in layer 2 counts as 1002 and beats an ordinary 5, but not an
    // ordinary 1500.
    constexpr int64_t kFloatingLayers = 1000;
    // The canvas's own keypad is the answer when there are no forms or no component qualifies.
    Ref<Keypad> focus = keys_.keypad;
    int64_t highest = INT64_MIN;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    for (int32_t i = 0; forms && i < forms->GetFormsNum(); i++) {
        for (const auto& component : forms->GetForm(i)->Components()) {
            const bool floats = component->DisplayMode == UIComponent::DisplayModes::Float;
            // Ordinary components count only on the last form, the floating ones on every form.
            if (!floats && i != forms->GetFormsNum() - 1) continue;
            const int64_t layer = component->Layer + (floats ? kFloatingLayers : 0);
            // Only a strictly lower layer is passed over, which lets the later of two equals win.
            // The start value lets the first candidate in, even with a negative layer.
            if (!component->Visible() || !component->Enable || !component->Keypad() || layer < highest)
                continue;
            highest = layer;
            focus = component->Keypad();
        }
    }
    return focus;
}

// ---- Keys of the keyboard

int32_t Canvas::GetKeyID(int32_t keyCode) {
    // clang-format off
    constexpr std::pair<int32_t, int32_t> kKeyIds[] = {
        {key::Return, KEYID_SELECT}, {key::Space, KEYID_SELECT}, {key::KeypadEnter, KEYID_SELECT},
        {key::Left, KEYID_LEFT}, {key::Up, KEYID_UP}, {key::Right, KEYID_RIGHT}, {key::Down, KEYID_DOWN},
        {'*', KEYID_ASTERISK}, {key::KeypadMultiply, KEYID_ASTERISK},
        {'#', KEYID_POUND}, {key::KeypadDivide, KEYID_POUND},
        {'z', KEYID_SOFT3}, {key::F11, KEYID_SOFT3}, {'c', KEYID_SOFT4}, {key::F12, KEYID_SOFT4}};
    // clang-format on
    for (const auto& [code, id] : kKeyIds)
        if (code == keyCode) return id;
    // The number pad's codes follow one another, so the distance from its 0 is the digit: Keypad0
    // + 7 gives KEYID_0 + 7.
    if (keyCode >= key::Keypad0 && keyCode <= key::Keypad0 + 9) return KEYID_0 + keyCode - key::Keypad0;
    if (keyCode == key::Backspace) return Config::USE_FORMEDITOR ? -1 : KEYID_B_BACK;

    // Shift stands for a soft key when the controller is enabled or meta keys are on. Control does
    // so only without the controller, and needs both meta keys and paint mode. Left gives the
    // first soft key, right the second.
    const bool meta = IApplication::IsMetaKeyEnable();
    const bool shift = Config::JOYSTICK_ENABLE || meta;
    const bool control = !Config::JOYSTICK_ENABLE && meta && IApplication::IsPaintModeEnable();
    if ((shift && keyCode == key::LeftShift) || (control && keyCode == key::LeftControl)) return KEYID_SOFT1;
    if ((shift && keyCode == key::RightShift) || (control && keyCode == key::RightControl))
        return KEYID_SOFT2;
    return -1;
}

// 0 when the key presses nothing.
int32_t Canvas::GetKeyBit(int32_t keyCode) const {
    const int32_t id = GetKeyID(keyCode);
    // The -1 has to be caught before the shift, which is undefined for a negative count. An id of
    // 5 gives 32, or 0 if that bit is among the disabled ones.
    return id == -1 ? 0 : (1 << id) & ~keys_.disabled;
}

void Canvas::OnKeyDown(int32_t keyCode, const KeyEvent& event, std::span<const Ref<Keypad>> keypads) {
    if (IsFormEditorsKey(keyCode)) return;
    // The span points at the member itself, so the default keypad is used without building a list.
    if (keypads.empty()) keypads = {&keys_.keypad, 1};
    if (surfaceManager_) surfaceManager_->OnKeyDown(keyCode, event);
    // A key without a bit skips the keypads, but the surfaces have already had its code and event,
    // and it may still be a captioned key below. For a key with a bit the surfaces are told twice,
    // first of the code and then of the bit.
    if (const int32_t bit = GetKeyBit(keyCode)) {
        for (const Ref<Keypad>& keypad : keypads) {
            keypad->Hold(bit, keys_.physicalInput);
            NoteHolder(keypad);
        }
        TellSurfaces(bit);
    }
    // Escape and M have no id and act only through this call. Backspace can have one, and then
    // both holds its bit above and looks for the soft key here.
    if (keyCode == key::Escape || keyCode == key::Backspace || keyCode == 'm') PressCaptionedKey(keyCode);
}

void Canvas::OnKeyUp(int32_t keyCode, const KeyEvent& event, std::span<const Ref<Keypad>> keypads) {
    if (IsFormEditorsKey(keyCode)) return;
    const int32_t bit = GetKeyBit(keyCode);
    if (bit == 0) return;
    if (keypads.empty()) keypads = {&keys_.keypad, 1};
    for (const Ref<Keypad>& keypad : keypads)
        keypad->Release(bit);
    // The press may have gone to other keypads than those named now, so the holders are released
    // too.
    ReleaseOnHolders(bit);
    if (surfaceManager_) surfaceManager_->OnKeyUp(keyCode, event);
}

// M presses the soft key that says "menu", Escape and Backspace the one that says "back". Where none says so,
// the forms are asked to go back.
void Canvas::PressCaptionedKey(int32_t keyCode) {
    const IApplication* application = IApplication::GetCurrentApp();
    if (application && application->IsTermination()) return;
    if (keyCode == 'm') return KeyClick(FindMenuKey());

    // The focused keypad gets the request whether or not a soft key is found, and before the
    // click, which may move the focus.
    GetFocusKeypad()->RequestBack();
    const int32_t softKey = FindBackKey();
    // Does nothing for kNoKey, so the result of the search can be passed on unchecked.
    KeyClick(softKey);
    FormManagerBase* forms = FormManagerBase::GetInstance();
    // The forms are asked only if nothing was clicked and no guard holds. The argument tells them
    // Escape from Backspace.
    if (softKey == kNoKey && forms && !CheckInputGuard()) forms->ProcessBackKey(keyCode == key::Escape);
}

// ---- Devices

void Canvas::NotePointer(InputDevices device, const host::Point& at) {
    // A pointer outside the game view doesn't replace a device that is already known; it only
    // turns Unknown into Keyboard.
    if (CheckInGameView(at.x, at.y)) {
        keys_.nextDevice = device;
    } else if (keys_.nextDevice == InputDevices::Unknown) {
        keys_.nextDevice = InputDevices::Keyboard;
    }
}

bool Canvas::IsPointingDevice() const {
    return lastInputDevice_ == InputDevices::Touch || lastInputDevice_ == InputDevices::Mouse ||
           IsScreenCursor();
}

bool Canvas::IsGameSkip() {
    if (!Config::TESKEL_EDITOR) return false;
    const host::Input& input = host::Input::Current();
    const bool control = input.Key(key::LeftControl) || input.Key(key::RightControl);
    // The mouse button is enough alone, while Control also needs meta keys to be on. Outside the
    // editor neither is looked at.
    return input.Mouse(1) || (control && IApplication::IsMetaKeyEnable());
}

}  // namespace tarnwick::velto::teskel::ui
