/*
 * Turns the host's keys and axes into a record for each button, and answers questions about
 * buttons, sticks and the screen cursor. SampleJoystick counts the frames that each button is
 * held, so it has to run once a frame, before the questions that read its records.
 * GetJoystickButton and GetJoystickAxis go past those records straight to the host.
 * IsPressedByJoystick joins both kinds of reading to imitate a keyboard, and the controller type
 * decides whether the left stick takes part in that.
 */
#include "base/teskel/ui/input/JoystickState.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using form::FormBase;
using form::FormManagerBase;
using R::Library::Veltolib;
using J = JoystickState;
namespace key = host::key;

constexpr std::pair<int32_t, int32_t> KEY_TO_JOYSTICK[] = {
    {KeyCodes::KEY_A, J::JOYSTICK_INDEX_A},
    {KeyCodes::KEY_B, J::JOYSTICK_INDEX_B},
    {KeyCodes::KEY_X, J::JOYSTICK_INDEX_X},
    {KeyCodes::KEY_Y, J::JOYSTICK_INDEX_Y},
    {KeyCodes::KEY_L, J::JOYSTICK_INDEX_L},
    {KeyCodes::KEY_R, J::JOYSTICK_INDEX_R},
    {KeyCodes::KEY_ZL, J::JOYSTICK_INDEX_ZL},
    {KeyCodes::KEY_ZR, J::JOYSTICK_INDEX_ZR},
    {KeyCodes::KEY_PLUS, J::JOYSTICK_INDEX_Plus},
    {KeyCodes::KEY_MINUS, J::JOYSTICK_INDEX_Minus},
    {KeyCodes::KEY_LEFT, J::JOYSTICK_INDEX_Left},
    {KeyCodes::KEY_UP, J::JOYSTICK_INDEX_Up},
    {KeyCodes::KEY_RIGHT, J::JOYSTICK_INDEX_Right},
    {KeyCodes::KEY_DOWN, J::JOYSTICK_INDEX_Down},
    {KeyCodes::KEY_LSTICK_LEFT, J::JOYSTICK_INDEX_StickLLeft},
    {KeyCodes::KEY_LSTICK_UP, J::JOYSTICK_INDEX_StickLUp},
    {KeyCodes::KEY_LSTICK_RIGHT, J::JOYSTICK_INDEX_StickLRight},
    {KeyCodes::KEY_LSTICK_DOWN, J::JOYSTICK_INDEX_StickLDown},
    {KeyCodes::KEY_RSTICK_LEFT, J::JOYSTICK_INDEX_StickRLeft},
    {KeyCodes::KEY_RSTICK_UP, J::JOYSTICK_INDEX_StickRUp},
    {KeyCodes::KEY_RSTICK_RIGHT, J::JOYSTICK_INDEX_StickRRight},
    {KeyCodes::KEY_RSTICK_DOWN, J::JOYSTICK_INDEX_StickRDown},
};

// The buttons that the host has as keys.
constexpr std::pair<int32_t, int32_t> JOYSTICK_CODE[] = {
    {J::JOYSTICK_INDEX_A, key::Joystick0},     {J::JOYSTICK_INDEX_B, key::Joystick0 + 1},
    {J::JOYSTICK_INDEX_Y, key::Joystick0 + 2}, {J::JOYSTICK_INDEX_X, key::Joystick0 + 3},
    {J::JOYSTICK_INDEX_L, key::Joystick0 + 4}, {J::JOYSTICK_INDEX_R, key::Joystick0 + 5},
};

// The host's axes. A device gives most of them another meaning than their name says.
struct Axis {
    std::string_view name;
    // Multiplied with the host's value so that the wanted direction comes out positive. In the
    // editor ZL and ZR share one axis: at -0.8, ZL reads 0.8 and ZR -0.8.
    float sign;
};
struct AxisOfIndex {
    int32_t index;
    Axis inEditor, onDevice;
};
// A stick has one row for each axis, under its Left and Up index. Its Right and Down have none, so
// GetJoystickAxis gives 0 for them.
constexpr AxisOfIndex kAxes[] = {
    {J::JOYSTICK_INDEX_ZL, {"joystick1_right_trigger", -1}, {"axis13", 1}},
    {J::JOYSTICK_INDEX_ZR, {"joystick1_right_trigger", 1}, {"axis12", 1}},
    {J::JOYSTICK_INDEX_Left, {"dpad1_horizontal", -1}, {"rightstick1vertical", -1}},
    {J::JOYSTICK_INDEX_Up, {"dpad1_vertical", 1}, {"dpad1_horizontal", -1}},
    {J::JOYSTICK_INDEX_Right, {"dpad1_horizontal", 1}, {"rightstick1vertical", 1}},
    {J::JOYSTICK_INDEX_Down, {"dpad1_vertical", -1}, {"dpad1_horizontal", 1}},
    {J::JOYSTICK_INDEX_StickLLeft, {"leftstick1horizontal", 1}, {"leftstick1horizontal", 1}},
    {J::JOYSTICK_INDEX_StickLUp, {"leftstick1vertical", 1}, {"leftstick1vertical", 1}},
    {J::JOYSTICK_INDEX_StickRLeft, {"rightstick1horizontal", 1}, {"joystick1_right_trigger", 1}},
    {J::JOYSTICK_INDEX_StickRUp, {"rightstick1vertical", 1}, {"rightstick1horizontal", 1}},
};

// The form editor is worked without a controller.
bool IsHeldOnKeyboard(int32_t index) {
    const int32_t code = index == J::JOYSTICK_INDEX_ZL ? 'z' : index == J::JOYSTICK_INDEX_ZR ? 'c' : 0;
    return Config::USE_FORMEDITOR && host::Input::Current().Key(code);
}

}  // namespace

bool JoystickState::IsJoystickEnable() {
    return Config::JOYSTICK_ENABLE;
}

int32_t JoystickState::GetJoystickIndex(int32_t key) {
    // Without a bit of the controller groups it is no controller key. KEY_BACK, 32769, is bits 15
    // and 0 and so ends here too.
    if ((key & KeyCodes::KEY_GAMEPAD) == 0) return -1;
    // The first row whose bits are all in the key wins: KEY_A | KEY_B gives the index of A.
    for (const auto& [code, index] : KEY_TO_JOYSTICK)
        if ((code & ~key) == 0) return index;
    return -1;
}

// ---- The device

bool JoystickState::GetJoystickButton(int32_t index, bool) {
    // Indices from 24 on wrap round. A negative one stays negative, matches no row in either table
    // and ends as not pressed.
    index %= JOYSTICK_INDEX_MAX;
    for (const auto& [button, code] : JOYSTICK_CODE)
        if (button == index) return host::Input::Current().Key(code);
    // The triggers and the cross are axes, which count as pressed above 0.5. Stick directions are
    // never buttons here, so their records stay at rest.
    return index < JOYSTICK_INDEX_StickLLeft && GetJoystickAxis(index) > JOYSTICK_AXIS_ASOBI;
}

float JoystickState::GetJoystickAxis(int32_t index) {
    const AxisOfIndex* known = std::ranges::find(kAxes, index, &AxisOfIndex::index);
    if (known == std::end(kAxes)) return 0;
    const Axis& axis = Config::TESKEL_EDITOR ? known->inEditor : known->onDevice;
    const float value = host::Input::Current().Axis(axis.name) * axis.sign;
    // Devices disagree on where the cross has its up and down.
    if (value != 0 && !Config::TESKEL_EDITOR && (index == JOYSTICK_INDEX_Up || index == JOYSTICK_INDEX_Down))
        util::Log::Info(u"Input.GetAxis(" + String::FromUtf8(axis.name) + u") = " + String::Of(value));
    return value;
}

// ---- The frame

void JoystickState::SampleJoystick(int32_t repeatInterval) {
    for (int32_t index = 0; index < JOYSTICK_INDEX_MAX; index++) {
        Button& button = buttons_[static_cast<size_t>(index)];
        const bool held = GetJoystickButton(index) || IsHeldOnKeyboard(index);
        // The count is still that of the frame before. With an interval of 20, down is true in the
        // first held frame, false for the next 19, and true in every frame from the 21st on.
        button.down = held && (button.frames == 0 || button.frames >= repeatInterval);
        // True for a single frame, because the count goes to 0 below. Both flags need the old
        // count, so they must be set before it changes.
        button.up = !held && button.frames > 0;
        // Noted only at the start of a press, so that WasClickedOnTopForm can tell whether the
        // release still meets the same form. The weak pointer doesn't keep a closed form alive.
        if (held && button.frames == 0) button.form = FormManagerBase::Top().Shared();
        button.frames = held ? button.frames + 1 : 0;
        hasJoystick_ = hasJoystick_ || held;
    }
}

void JoystickState::FollowStick() {
    // In the other types the pointer keeps its last value; SetControllerType clears it on a
    // change.
    if (!IsJoystick()) return;
    const float x = GetJoystickAxis(JOYSTICK_INDEX_StickLLeft), y = GetJoystickAxis(JOYSTICK_INDEX_StickLUp);
    // The strength is the length of the deflection: 0.6 and 0.8 give 1.
    joystickPointer_ = {x, y, std::sqrt(x * x + y * y)};
}

// The gate before most questions about the records. SampleJoystick doesn't ask it, so counting
// goes on behind a guard, and a button held throughout shows its full count afterwards.
bool JoystickState::Listens() const {
    Canvas& canvas = Canvas::GetInstance();
    return IsJoystickEnable() && !InvalidJoystick && !canvas.CheckInputGuard() &&
           !canvas.CheckJoystickGuard();
}

const JoystickState::Button& JoystickState::Find(int32_t index) const {
    // The remainder of -1 is still -1 and would become a huge array index. GetJoystickIndex
    // returns -1 for other keys, so its result needs a check before it comes here.
    if (index < 0) ThrowIndexOutOfRange(index, JOYSTICK_INDEX_MAX);
    return buttons_[static_cast<size_t>(index % JOYSTICK_INDEX_MAX)];
}

bool JoystickState::GetJoystickHoldDown(int32_t index, int32_t frames) const {
    if (!Listens()) return false;
    const int32_t held = Find(index).frames;
    if (Config::PRINT && held > 0) {
        util::Log::Info(u"GetJoystickHoldDown(" + String::Of(index) + u")    " + String::Of(held) + u"/" +
                        String::Of(frames));
    }
    // Stays true in each further frame of the press. With frames at 0 it is true even for a button
    // at rest.
    return held >= frames;
}

float JoystickState::GetJoystickAnalog(int32_t index, bool deadZone) {
    const float value = IsJoystickEnable() ? GetJoystickAxis(index) : 0;
    // Exactly 0.5 passes here, while a button needs more than that. The sign is kept, so -0.7
    // stays -0.7.
    return deadZone && std::abs(value) < JOYSTICK_AXIS_ASOBI ? 0 : value;
}

bool JoystickState::GetJoystickAnalogPress(int32_t index, bool deadZone) const {
    return Listens() && GetJoystickAnalog(index, deadZone) != 0;
}

std::optional<JoystickState::Pointer> JoystickState::GetJoystickPointer(bool deadZone) const {
    // Measured against the strength of both axes together, with a limit of its own, 0.1 unless it
    // was set. A deflection of 0.03 and 0.04 has strength 0.05 and gives none; without the dead
    // zone even a resting stick gives a pointer.
    if (deadZone && joystickPointer_.strength < joystickPointerAsobi_) return std::nullopt;
    return joystickPointer_;
}

// ---- Buttons as keys of the keyboard

int32_t JoystickState::GetJoystick2Keycode(int32_t index) const {
    return index == JOYSTICK_INDEX_ZL   ? assignedKeyCodeZL_
           : index == JOYSTICK_INDEX_ZR ? assignedKeyCodeZR_
                                        : 0;
}

// Whether A, B, X or Y presses its usual key: the top form may use the button for something else.
bool JoystickState::StandsForItsKey(int32_t index) {
    // In the order of the indices A, B, X, Y, so the index must be 0 to 3.
    constexpr int32_t kUsualKeys[FormBase::JOYIDX_END] = {key::KeypadEnter, key::Backspace, 'm',
                                                          key::KeypadEnter};
    const Ref<FormBase> top = FormManagerBase::Top();
    return top && top->GetJoystickKeycode(index) == kUsualKeys[index];
}

bool JoystickState::WasClickedOnTopForm(int32_t index) const {
    // If the form of the press is gone, lock gives null, which can't equal the top form that
    // WasClicked has already required.
    return WasClicked(index) && Find(index).form.lock() == FormManagerBase::Top().Shared();
}

// Directions are held; buttons press their key for the one frame in which they are released. While the stick
// moves a cursor on the screen, the cross still moves the selection.
bool JoystickState::IsPressedByJoystick(int32_t keyCode) const {
    // Reads the device directly, so the guards in Listens don't hold directions back here. The
    // sign turns the asked direction positive: for Up, an axis at -0.7 becomes 0.7 and passes.
    const auto points = [this](int32_t cross, int32_t axis, float sign) {
        return GetJoystickButton(cross) ||
               (IsJoystick() && GetJoystickAxis(axis) * sign > JOYSTICK_AXIS_ASOBI);
    };
    switch (keyCode) {
        case key::Left:
            return points(JOYSTICK_INDEX_Left, JOYSTICK_INDEX_StickLLeft, -1);
        case key::Right:
            return points(JOYSTICK_INDEX_Right, JOYSTICK_INDEX_StickLLeft, 1);
        case key::Up:
            return points(JOYSTICK_INDEX_Up, JOYSTICK_INDEX_StickLUp, -1);
        case key::Down:
            return points(JOYSTICK_INDEX_Down, JOYSTICK_INDEX_StickLUp, 1);
        case key::KeypadEnter:
            // Y must be pressed and released on the same form, while the confirming button needs
            // only its release. With the screen cursor neither gives Enter.
            return IsJoystick() && (WasClicked(GetJoystickKeyOK()) || WasClickedOnTopForm(JOYSTICK_INDEX_Y));
        case key::Backspace:
            return WasClicked(GetJoystickKeyCancel());
        case 'm':
            return !IsRemocon() && WasClickedOnTopForm(JOYSTICK_INDEX_X);
        case key::LeftShift:
            // The shoulder buttons and triggers don't ask what the top form uses them for.
            return GetJoystickUp(JOYSTICK_INDEX_L);
        case key::RightShift:
            return GetJoystickUp(JOYSTICK_INDEX_R);
        case key::F11:
            return GetJoystickUp(JOYSTICK_INDEX_ZL);
        case key::F12:
            return GetJoystickUp(JOYSTICK_INDEX_ZR);
        default:
            return false;
    }
}

// ---- The cursor on the screen

void JoystickState::ChangeControllerType() {
    // The remainder leads from the last entry back to the first.
    SetControllerType(CONTROLLER_TABLE[(controllerIndex_ + 1) % std::size(CONTROLLER_TABLE)]);
}

void JoystickState::SetControllerType(int32_t type) {
    const int32_t* found = std::find(std::begin(CONTROLLER_TABLE), std::end(CONTROLLER_TABLE), type);
    // A type that isn't in the table leaves the current one in place, but the pointer below is
    // cleared all the same.
    if (found != std::end(CONTROLLER_TABLE)) controllerIndex_ = static_cast<size_t>(found - CONTROLLER_TABLE);
    joystickPointer_ = {};
}

void JoystickState::InitScreenCursor() {
    screenPointer_ = screenCursor_ = {};
    screenCursorResumptionFrame_ = 0;
}

void JoystickState::SetScreenPointer(float x, float y) {
    // The pointer keeps the position as given; only the cursor is limited. An x of -5 stays -5
    // here and becomes 8 there.
    screenPointer_ = {x, y};
    SetScreenCursor(x, y);
}

void JoystickState::SetScreenCursor(float x, float y) {
    const auto inside = [](float at, int32_t size) {
        // At a width of 800, 900 becomes 792. Below 16 pixels the limits cross and the upper one
        // wins, a case that std::clamp doesn't allow.
        return std::min(std::max(at, float{SIDE_LIMIT}), static_cast<float>(size - SIDE_LIMIT));
    };
    // Valid only because the object is the base part of a Canvas; a JoystickState by itself must
    // not come here.
    const auto& canvas = static_cast<const Canvas&>(*this);
    screenCursor_ = {inside(x, canvas.GetWidth()), inside(y, canvas.GetHeight())};
}

void JoystickState::JumpScreenCursor(float x, float y) {
    SetScreenCursor(x, y);
    // Counted down by DrawScreenCursor, so the flash lasts 12 paints in which the cursor is drawn.
    screenCursorResumptionFrame_ = SCREENCURSOR_RESUME_MAX;
}

std::optional<type::PointF> JoystickState::GetScreenCursor() const {
    return IsJoystick() ? std::nullopt : std::optional(screenCursor_);
}

void JoystickState::DrawScreenCursor(Graphics& g) {
    constexpr int32_t kEasing = -80, kFlashStrength = 160;
    constexpr float kFlashScale = 12, kSteps = SCREENCURSOR_RESUME_MAX;
    if (!IsJoystickEnable() || IsJoystick() || !Veltolib::resource) return;
    // A button that the top form uses for something else doesn't change the picture.
    const auto presses = [this](int32_t index) { return StandsForItsKey(index) && GetJoystickPress(index); };
    const int32_t frame = presses(GetJoystickKeyOK()) || presses(JOYSTICK_INDEX_Y) ? 1 : 0;
    const auto draw = [&] {
        Veltolib::ScreenCursor()->Draw(g, screenCursor_.X, screenCursor_.Y, frame,
                                       Veltolib::SCREEN_CURSOR_FINGER);
    };
    // Drawn before scale and opacity are changed, so that the cursor itself keeps its size and
    // strength.
    draw();

    // After a jump, a large pale copy shrinks onto it.
    if (screenCursorResumptionFrame_ < 1) return;
    // The step runs from 12 to 1. Each call uses one up, so a second call in the same frame would
    // shorten the flash.
    const int32_t step = screenCursorResumptionFrame_--;
    const float scale =
        graph::Graph::Easing(1.0f, kFlashScale, kSteps, static_cast<float>(step), float{kEasing});
    const int32_t strength = graph::Graph::Easing(0, kFlashStrength, SCREENCURSOR_RESUME_MAX, step, kEasing);
    // Named so that both last until the second drawing is done.
    const auto scaled = pushed::Scale(g, scale);
    const auto fading = pushed::Opacity(g, strength);
    draw();
}

}  // namespace tarnwick::velto::teskel::ui
