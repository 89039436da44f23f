// The keys as the game knows them, whatever was pressed: keyboard, controller or the pad on the screen. A key
// is a bit, so several can be asked for at once. Everybody names them through the canvas: Canvas::KEY_SELECT.
#pragma once

#include <cstdint>

namespace tarnwick::velto::teskel::ui {

struct KeyCodes {
    // clang-format off
    static constexpr int32_t
        KEYID_0 = 0, KEYID_1 = 1, KEYID_2 = 2, KEYID_3 = 3, KEYID_4 = 4,
        KEYID_5 = 5, KEYID_6 = 6, KEYID_7 = 7, KEYID_8 = 8, KEYID_9 = 9,
        KEYID_ASTERISK = 10, KEYID_POUND = 11, KEYID_GAMEPAD1 = 12, KEYID_GAMEPAD2 = 13,
        KEYID_LEFT = 16, KEYID_UP = 17, KEYID_RIGHT = 18, KEYID_DOWN = 19, KEYID_SELECT = 20,
        KEYID_SOFT1 = 21, KEYID_SOFT2 = 22, KEYID_SOFT3 = 23, KEYID_SOFT4 = 24,
        KEYID_USER1 = 25, KEYID_USER2 = 26, KEYID_USER3 = 27, KEYID_USER4 = 28, KEYID_USER5 = 29, KEYID_USER6 = 30,
        KEYID_B_BACK = 31;

    static constexpr int32_t
        KEY_0 = 1 << KEYID_0, KEY_1 = 1 << KEYID_1, KEY_2 = 1 << KEYID_2, KEY_3 = 1 << KEYID_3,
        KEY_4 = 1 << KEYID_4, KEY_5 = 1 << KEYID_5, KEY_6 = 1 << KEYID_6, KEY_7 = 1 << KEYID_7,
        KEY_8 = 1 << KEYID_8, KEY_9 = 1 << KEYID_9,
        KEY_ASTERISK = 1 << KEYID_ASTERISK, KEY_POUND = 1 << KEYID_POUND,
        KEY_LEFT = 1 << KEYID_LEFT, KEY_UP = 1 << KEYID_UP,
        KEY_RIGHT = 1 << KEYID_RIGHT, KEY_DOWN = 1 << KEYID_DOWN,
        KEY_SELECT = 1 << KEYID_SELECT,
        KEY_SOFT1 = 1 << KEYID_SOFT1, KEY_SOFT2 = 1 << KEYID_SOFT2,  // left and right
        KEY_SOFT3 = 1 << KEYID_SOFT3, KEY_SOFT4 = 1 << KEYID_SOFT4,  // between them
        KEY_USER1 = 1 << KEYID_USER1, KEY_USER2 = 1 << KEYID_USER2, KEY_USER3 = 1 << KEYID_USER3,
        KEY_USER4 = 1 << KEYID_USER4, KEY_USER5 = 1 << KEYID_USER5, KEY_USER6 = 1 << KEYID_USER6,
        KEY_B_BACK = 1 << KEYID_B_BACK;

    // The wish to go back, by Escape or Backspace. No bit: it is asked for alone, and only as a pulse.
    static constexpr int32_t KEY_BACK = 32769;

    // A controller's buttons and stick directions: the bit of their group, and one within it. Asked for alone.
    static constexpr int32_t
        KEY_GAMEPAD1 = 1 << KEYID_GAMEPAD1, KEY_GAMEPAD2 = 1 << KEYID_GAMEPAD2,
        KEY_GAMEPAD = KEY_GAMEPAD1 | KEY_GAMEPAD2,
        KEY_A = KEY_GAMEPAD1 | 1, KEY_B = KEY_GAMEPAD1 | 2, KEY_X = KEY_GAMEPAD1 | 4, KEY_Y = KEY_GAMEPAD1 | 8,
        KEY_L = KEY_GAMEPAD1 | 16, KEY_R = KEY_GAMEPAD1 | 32, KEY_ZL = KEY_GAMEPAD1 | 64, KEY_ZR = KEY_GAMEPAD1 | 128,
        KEY_PLUS = KEY_GAMEPAD1 | 256, KEY_MINUS = KEY_GAMEPAD1 | 512,
        KEY_LSTICK_LEFT = KEY_GAMEPAD2 | 1, KEY_LSTICK_RIGHT = KEY_GAMEPAD2 | 2,
        KEY_LSTICK_UP = KEY_GAMEPAD2 | 4, KEY_LSTICK_DOWN = KEY_GAMEPAD2 | 8,
        KEY_RSTICK_LEFT = KEY_GAMEPAD2 | 16, KEY_RSTICK_RIGHT = KEY_GAMEPAD2 | 32,
        KEY_RSTICK_UP = KEY_GAMEPAD2 | 64, KEY_RSTICK_DOWN = KEY_GAMEPAD2 | 128;

    // Places of the soft keys' captions
    static constexpr int32_t SOFT_KEY_1 = 0, SOFT_KEY_2 = 1, SOFT_KEY_3 = 2, SOFT_KEY_4 = 3;
    // clang-format on
};

// The same as a type.
// clang-format off
enum class Keys : int32_t {
    None = -1,
    Left = KeyCodes::KEY_LEFT, Right = KeyCodes::KEY_RIGHT, Up = KeyCodes::KEY_UP, Down = KeyCodes::KEY_DOWN,
    Select = KeyCodes::KEY_SELECT,
    Num0 = KeyCodes::KEY_0, Num1 = KeyCodes::KEY_1, Num2 = KeyCodes::KEY_2, Num3 = KeyCodes::KEY_3,
    Num4 = KeyCodes::KEY_4, Num5 = KeyCodes::KEY_5, Num6 = KeyCodes::KEY_6, Num7 = KeyCodes::KEY_7,
    Num8 = KeyCodes::KEY_8, Num9 = KeyCodes::KEY_9, Pound = KeyCodes::KEY_POUND, Asterisk = KeyCodes::KEY_ASTERISK,
    Soft1 = KeyCodes::KEY_SOFT1, Soft2 = KeyCodes::KEY_SOFT2, Soft3 = KeyCodes::KEY_SOFT3, Soft4 = KeyCodes::KEY_SOFT4,
    User1 = KeyCodes::KEY_USER1, User2 = KeyCodes::KEY_USER2, User3 = KeyCodes::KEY_USER3,
    User4 = KeyCodes::KEY_USER4, User5 = KeyCodes::KEY_USER5, User6 = KeyCodes::KEY_USER6,
    BBack = KeyCodes::KEY_B_BACK, Back = KeyCodes::KEY_BACK,
    A = KeyCodes::KEY_A, B = KeyCodes::KEY_B, X = KeyCodes::KEY_X, Y = KeyCodes::KEY_Y,
    L = KeyCodes::KEY_L, R = KeyCodes::KEY_R, ZL = KeyCodes::KEY_ZL, ZR = KeyCodes::KEY_ZR,
    Plus = KeyCodes::KEY_PLUS, Minus = KeyCodes::KEY_MINUS,
    LStickLeft = KeyCodes::KEY_LSTICK_LEFT, LStickRight = KeyCodes::KEY_LSTICK_RIGHT,
    LStickUp = KeyCodes::KEY_LSTICK_UP, LStickDown = KeyCodes::KEY_LSTICK_DOWN,
    RStickLeft = KeyCodes::KEY_RSTICK_LEFT, RStickRight = KeyCodes::KEY_RSTICK_RIGHT,
    RStickUp = KeyCodes::KEY_RSTICK_UP, RStickDown = KeyCodes::KEY_RSTICK_DOWN
};
// clang-format on

// An argument that may be either.
class KeyBits {
public:
    constexpr KeyBits(int32_t bits) : bits_(bits) {}
    constexpr KeyBits(Keys key) : bits_(static_cast<int32_t>(key)) {}
    constexpr operator int32_t() const { return bits_; }

private:
    int32_t bits_;
};

// A key of the keyboard went down or up, as the surfaces hear of it. The code is the host's.
class KeyEvent {
public:
    static constexpr int32_t ACTION_DOWN = 0, ACTION_UP = 1;
    static constexpr int32_t KEYCODE_BACK = 27, KEYCODE_HOME = 278, KEYCODE_FOCUS = 311;

    constexpr KeyEvent(int32_t action, int32_t keyCode) : action_(action), keyCode_(keyCode) {}

    int32_t GetAction() const { return action_; }
    int32_t GetKeyCode() const { return keyCode_; }
    int32_t GetRepeatCount() const { return 0; }

private:
    int32_t action_, keyCode_;
};

}  // namespace tarnwick::velto::teskel::ui
