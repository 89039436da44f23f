// The canvas's pictures of controller buttons that lie over the screen, beside what they press. Each fades a
// little whenever its button is used: a player who has learnt it no longer sees it. Only consoles, and the
// editor when it plays one, show any.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

namespace tarnwick::velto::teskel::ui {

class Graphics;

class JoystickGlyphs {
public:
    static constexpr int32_t JOYSTICK_BUTTON_OFF = 0, JOYSTICK_BUTTON_SWITCH = 1, JOYSTICK_BUTTON_PS4 = 2;
    static constexpr int32_t JOYSTICK_BUTTON_XBOX = 3, JOYSTICK_BUTTON_MAX = 4;
    static constexpr int32_t JOYSTICK_BUTTON_DRAWLIFE_MAX = 4;

    int32_t joystickButtonType_ = JOYSTICK_BUTTON_SWITCH;  // how the buttons look
    int32_t GetJoystickButtonType() const { return joystickButtonType_; }
    void ChangeJoystickButtonType() { joystickButtonType_ = (joystickButtonType_ + 1) % JOYSTICK_BUTTON_MAX; }

    // ---- In each paint, in this order. Positions are pixels, the scale is in percent.
    void ResetJoystickButtonDraw();
    void SetJoystickButtonDraw(int32_t button, int32_t x, int32_t y, int32_t registerID, int32_t scale);
    void DrawJoystickButtons(Graphics& g) const;

    void RaiseJoystickButtonDraw();  // all are fresh again

    // Whether positions are shifted to the middle of the window, in the desktop store's edition.
    void SetSteamOffsetEnable(bool on) { steamOffsetEnable_ = on; }
    bool IsSteamOffsetEnable() const { return steamOffsetEnable_; }

protected:
    void InitGlyphs();
    void WearGlyphs(int32_t button);

private:
    enum Field {
        JOYSTICK_BUTTONDRAW_BUTTON,
        JOYSTICK_BUTTONDRAW_REGISTER,  // the caller's number for it
        JOYSTICK_BUTTONDRAW_DISP,      // 1 when it is in this paint
        JOYSTICK_BUTTONDRAW_X,
        JOYSTICK_BUTTONDRAW_Y,
        JOYSTICK_BUTTONDRAW_LIFE,
        JOYSTICK_BUTTONDRAW_SCALE,
        JOYSTICK_BUTTONDRAW_MAX
    };
    using Glyph = std::array<int32_t, JOYSTICK_BUTTONDRAW_MAX>;

    bool showsGlyphs_ = false;
    std::vector<Glyph> joystickButtonDraw_;
    bool steamOffsetEnable_ = true;
};

}  // namespace tarnwick::velto::teskel::ui
