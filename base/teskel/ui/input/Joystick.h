// Shows a player with a controller which button does what: a picture of the button beside the thing, always,
// fading with use, or only the first time that he meets it. Nothing is drawn for players without one.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "base/String.h"

namespace tarnwick::velto::teskel::form {
class FormBase;
}

namespace tarnwick::velto::teskel::ui {

class Graphics;

class Joystick {
public:
    enum class Buttons : int32_t { None = -1, A = 0, B = 1, X = 2, Y = 3, L = 6, R = 7, ZL = 8, ZR = 9 };

    // While this is on, a button whose picture is on the screen doesn't press its usual key.
    static inline bool AutoDisplayAssign = false;

    static bool CheckKeyState(Buttons button);
    static bool CheckKeyPulse(Buttons button);
    static bool CheckKeyRepeat(Buttons button);

    // ---- Scales are in percent
    static bool IsShown();
    static bool IsEmulated();  // the editor plays a console
    static void ShowButton(Graphics& g, Buttons button, float x, float y, int32_t scaleRatio = 100);
    static void ShowFadeButton(Graphics& g, Buttons button, float x, float y, int32_t registerID,
                               int32_t scaleRatio = 100);

    // ---- Hints that never come back once they have left the screen. A key has no comma and no line break.
    static constexpr char16_t ONCEBUTTON_PREF_KEY[] = u"@ONCE_BUTTONS2";
    struct OnceButton {
        Buttons button_;
        String key_;  // the form's class, "_", and the caller's key
        bool visible_ = true;
        std::optional<std::weak_ptr<form::FormBase>> form_;  // that showed it in this run
        int32_t lastDrawFrame_ = 0;
    };

    static void ShowOnceButton(Graphics& g, Buttons button, float x, float y, const String& key,
                               int32_t scaleRatio = 100);
    static void ShowOnceButtonZLZR(Graphics& g, float x, float y, float width, const String& key,
                                   int32_t scaleRatio = 100);
    static void UpdateOnceButtons();  // before each paint
    static std::vector<OnceButton>& GetOnceButtons();
    static void SaveOnceButtons();
    static void ResetOnceButtons();

private:
    static std::optional<std::vector<OnceButton>> onceButtons_;  // read when first needed
};

}  // namespace tarnwick::velto::teskel::ui
