// The canvas's share of a game controller: its buttons frame by frame, its sticks, the player's settings for
// it, and the cursor that it can move over the screen. Buttons count only while Config::JOYSTICK_ENABLE is
// on.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>

#include "base/teskel/type/PointF.h"

namespace tarnwick::velto::teskel::form {
class FormBase;
}

namespace tarnwick::velto::teskel::ui {

class Graphics;

class JoystickState {
public:
    // clang-format off
    static constexpr int32_t
        JOYSTICK_INDEX_A = 0, JOYSTICK_INDEX_B = 1, JOYSTICK_INDEX_X = 2, JOYSTICK_INDEX_Y = 3,
        JOYSTICK_INDEX_StickL = 4, JOYSTICK_INDEX_StickR = 5,
        JOYSTICK_INDEX_L = 6, JOYSTICK_INDEX_R = 7, JOYSTICK_INDEX_ZL = 8, JOYSTICK_INDEX_ZR = 9,
        JOYSTICK_INDEX_Plus = 10, JOYSTICK_INDEX_Minus = 11,
        JOYSTICK_INDEX_Left = 12, JOYSTICK_INDEX_Up = 13, JOYSTICK_INDEX_Right = 14, JOYSTICK_INDEX_Down = 15,
        // As axes, Left is the horizontal one and Up the vertical one.
        JOYSTICK_INDEX_StickLLeft = 16, JOYSTICK_INDEX_StickLUp = 17,
        JOYSTICK_INDEX_StickLRight = 18, JOYSTICK_INDEX_StickLDown = 19,
        JOYSTICK_INDEX_StickRLeft = 20, JOYSTICK_INDEX_StickRUp = 21,
        JOYSTICK_INDEX_StickRRight = 22, JOYSTICK_INDEX_StickRDown = 23,
        JOYSTICK_INDEX_MAX = 24;
    // These have only a picture.
    static constexpr int32_t
        JOYSTICK_INDEX_LeftSL = 24, JOYSTICK_INDEX_LeftSR = 25, JOYSTICK_INDEX_RightSL = 26, JOYSTICK_INDEX_RightSR = 27,
        JOYSTICK_INDEX_Dpad = 28, JOYSTICK_INDEX_Lanalog = 29, JOYSTICK_INDEX_Ranalog = 30, JOYSTICK_INDEX_Home = 31,
        JOYSTICK_INDEX_DpadN = 32, JOYSTICK_INDEX_DpadALL = 33, JOYSTICK_INDEX_DpadUD = 34, JOYSTICK_INDEX_DpadLR = 35,
        JOYSTICK_INDEX_LanalogN = 36, JOYSTICK_INDEX_LanalogALL = 37,
        JOYSTICK_INDEX_LanalogUD = 38, JOYSTICK_INDEX_LanalogLR = 39,
        JOYSTICK_INDEX_RanalogN = 40, JOYSTICK_INDEX_RanalogALL = 41,
        JOYSTICK_INDEX_RanalogUD = 42, JOYSTICK_INDEX_RanalogLR = 43;
    // clang-format on
    static constexpr float JOYSTICK_AXIS_ASOBI = 0.5f;  // from here on an axis counts as pressed

    static bool IsJoystickEnable();
    static int32_t GetJoystickIndex(int32_t key);  // of KEY_A and its like; -1 for other keys

    // ---- The device at this moment, whatever the settings
    static bool GetJoystickButton(int32_t index, bool ignoreKeyCode = false);
    static float GetJoystickAxis(int32_t index);  // -1 … 1; right and down are positive

    // ---- The frame. No button counts while a guard holds.
    bool InvalidJoystick = false;
    bool GetJoystickPress(int32_t index) const { return Listens() && Find(index).frames > 0; }
    bool GetJoystickDown(int32_t index) const { return Listens() && Find(index).down; }  // or repeats
    bool GetJoystickUp(int32_t index) const { return Listens() && Find(index).up; }
    int32_t GetJoystickPressCount(int32_t index) const { return IsJoystickEnable() ? Find(index).frames : 0; }
    bool GetJoystickHoldDown(int32_t index, int32_t frames) const;
    static float GetJoystickAnalog(int32_t index, bool deadZone);
    bool GetJoystickAnalogPress(int32_t index, bool deadZone) const;

    struct Pointer {
        float x = 0, y = 0, strength = 0;
    };
    std::optional<Pointer> GetJoystickPointer(bool deadZone) const;  // the left stick; none while it rests
    void SetJoystickAsobi(float strength) { joystickPointerAsobi_ = strength; }

    void resetJoystickState() { buttons_ = {}; }

    // ---- Settings
    void SetJoystickKeyReverse(bool on) { joystickKeyReverse_ = on; }  // B confirms, A goes back
    int32_t GetJoystickKeyOK() const { return joystickKeyReverse_ ? JOYSTICK_INDEX_B : JOYSTICK_INDEX_A; }
    int32_t GetJoystickKeyCancel() const { return joystickKeyReverse_ ? JOYSTICK_INDEX_A : JOYSTICK_INDEX_B; }
    // The keys of the keyboard that ZL and ZR press; 0 is none.
    void SetJoystickKeyCode(int32_t zl, int32_t zr) { assignedKeyCodeZL_ = zl, assignedKeyCodeZR_ = zr; }
    int32_t GetJoystick2Keycode(int32_t index) const;

    // ---- What the left stick moves: the selection, or a cursor on the screen
    static constexpr int32_t CONTROLLER_TYPE_JOYSTICK = 0, CONTROLLER_TYPE_REMOTECONTROLLER = 1;
    static constexpr int32_t CONTROLLER_TYPE_SCREENCURSOR = 2, CONTROLLER_TYPE_MAX = 3;
    static constexpr int32_t CONTROLLER_TABLE[] = {CONTROLLER_TYPE_JOYSTICK, CONTROLLER_TYPE_SCREENCURSOR};

    bool IsJoystick() const { return CONTROLLER_TABLE[controllerIndex_] == CONTROLLER_TYPE_JOYSTICK; }
    bool IsRemocon() const { return CONTROLLER_TABLE[controllerIndex_] == CONTROLLER_TYPE_REMOTECONTROLLER; }
    bool IsScreenCursor() const { return CONTROLLER_TABLE[controllerIndex_] == CONTROLLER_TYPE_SCREENCURSOR; }
    bool IsPointingMode() const { return !IsJoystick(); }
    bool IsJcMouse() const { return false; }
    void ChangeControllerType();           // to the next of the table
    void SetControllerType(int32_t type);  // if it is in the table

    static constexpr int32_t SIDE_LIMIT = 8;  // pixels that the cursor stays inside the screen
    static constexpr int32_t SCREENCURSOR_RESUME_MAX = 12;
    void InitScreenCursor();
    void SetScreenPointer(float x, float y);
    void SetScreenCursor(float x, float y);
    void JumpScreenCursor(float x, float y);              // with a flash, so that the eye follows
    std::optional<type::PointF> GetScreenCursor() const;  // none while the stick moves the selection
    void DrawScreenCursor(Graphics& g);

protected:
    void SampleJoystick(int32_t repeatInterval);
    void FollowStick();
    // Whether the controller presses this key of the keyboard in this frame.
    bool IsPressedByJoystick(int32_t keyCode) const;

    bool hasJoystick_ = false;  // a button was pressed once
    bool joystickKeyReverse_ = false;
    static constexpr float kPointerAsobi = 0.1f;
    float joystickPointerAsobi_ = kPointerAsobi;
    Pointer joystickPointer_;

private:
    struct Button {
        int32_t frames = 0;  // that it has been held
        bool down = false, up = false;
        std::weak_ptr<form::FormBase> form;  // on top when it went down
    };

    bool Listens() const;
    const Button& Find(int32_t index) const;
    static bool StandsForItsKey(int32_t index);
    bool WasClicked(int32_t index) const { return StandsForItsKey(index) && GetJoystickUp(index); }
    bool WasClickedOnTopForm(int32_t index) const;

    std::array<Button, JOYSTICK_INDEX_MAX> buttons_;
    int32_t assignedKeyCodeZL_ = 256, assignedKeyCodeZR_ = 260;  // 0 and 4 of the keypad
    size_t controllerIndex_ = 0;
    type::PointF screenPointer_, screenCursor_;
    int32_t screenCursorResumptionFrame_ = 0;
};

}  // namespace tarnwick::velto::teskel::ui
