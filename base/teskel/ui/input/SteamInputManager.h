// The place of the desktop store's controller service. No edition that is built here has it: there is never a
// controller of its kind, and its three buttons for the title screen are drawn on the desktop platform only.
#pragma once

#include <functional>
#include <utility>

#include "base/teskel/surface/TouchOption.h"
#include "base/teskel/ui/input/Joystick.h"

namespace tarnwick::velto::teskel::ui {

class Image;

class SteamInputManager {
public:
    // One control of such a controller. As there is none, it is never found pressed.
    class Button {
    public:
        explicit Button(String name) : Name(std::move(name)) {}
        virtual ~Button() = default;

        const String Name;
        float X = 0, Y = 0;  // of a stick
        bool State = false;  // held
        explicit operator bool() const { return State; }
        bool Pulse() { return std::exchange(pulse_, false); }  // just pressed; true once
        void SetPulse(bool pulse) { pulse_ = pulse; }

        void Update();
        virtual Ref<Image> GetImage() const { return nullptr; }
        static void CreateVisibility(Image& img);  // a picture that is all white becomes black

    protected:
        Ref<Image> image_;

    private:
        bool pulse_ = false;
    };
    struct DigialButton : Button {
        using Button::Button;
        bool Check() const { return false; }
        Ref<Image> GetImage() const override { return image_; }
    };
    struct AnalogButton : Button {
        using Button::Button;
        bool Check() const { return false; }
        Ref<Image> GetImage() const override { return image_; }
    };
    struct Buttons {
        DigialButton Up{u"Up"}, Down{u"Down"}, Left{u"Left"}, Right{u"Right"};
        DigialButton SoftL{u"L"}, SoftR{u"R"}, TriggerL{u"TriggerL"}, TriggerR{u"TriggerR"};
        DigialButton Start{u"Start"}, Option{u"Option"}, Select{u"A"}, Back{u"B"}, X{u"X"}, Y{u"Y"};
        AnalogButton StickL{u"StickL"}, StickR{u"StickR"};
    };

    static void Update() {}
    static void Dipose() {}
    static bool HasController() { return false; }
    static bool IsSteamDeck() { return false; }
    static void ShowBindingPanel() {}
    static void Vibrator(int32_t /*millis*/) {}
    static void StartVibration() {}
    static void StopVibration() {}
    static Ref<Image> GetDPadImage() { return nullptr; }
    static Ref<Image> GetMouseButtonImage(int32_t button);

    // ---- The title's buttons. The caller registers their touch areas.
    using AddTouchDelegate =
        std::function<void(Graphics& g, int32_t id, int32_t x, int32_t y, int32_t width, int32_t height,
                           int32_t value, const Ref<surface::TouchOption>& option)>;
    static void DrawButton(Graphics& g, int32_t x, int32_t y, int32_t id, const AddTouchDelegate& addTouch);
    static void DrawKeyboardButton(Graphics& g, int32_t x, int32_t y, int32_t id,
                                   const AddTouchDelegate& addTouch);
    // Until the player has used it once.
    static void DrawReviewButton(Graphics& g, int32_t x, int32_t y, float scale, int32_t anchor, int32_t id,
                                 const AddTouchDelegate& addTouch,
                                 Joystick::Buttons button = Joystick::Buttons::None);
    static void DrawReviewButton(Graphics& g, int32_t x, int32_t y, int32_t anchor, int32_t id,
                                 const AddTouchDelegate& addTouch) {
        DrawReviewButton(g, x, y, 1, anchor, id, addTouch);
    }

    static constexpr char16_t PREF_STEAM_REVIEW[] = u"@STEAM_THANKS";
    static inline int32_t steamThanksState_ = -1;  // that preference; -1 before it was read
};

}  // namespace tarnwick::velto::teskel::ui
