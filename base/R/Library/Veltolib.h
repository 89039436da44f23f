// The library's own pictures: signs of waiting and saving, the buttons of controllers, the ripple under a
// finger. UI thread only.
#pragma once

#include "base/R/BuiltInTable.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::R::Library {

class Veltolib : public BuiltInTable<Veltolib> {
    using Graphics = velto::teskel::ui::Graphics;

public:
    static constexpr std::u16string_view kLibrary = u"VeltoLibrary";
    static constexpr std::u16string_view kPack = u"veltolib";

    SPRITE_SET(BUTTON_LANGUAGE, ButtonLanguage, 0)
    SPRITE_SET(CONNECTING_BG, ConnectingBg, 1)
    SPRITE_SET(CONNECTING_ANIM, ConnectingAnim, 2)
    SPRITE_SET(BALLOON, Balloon, 3)
    SPRITE_SET(BUTTON_CANCEL, ButtonCancel, 4)
    SPRITE_SET(RANKING, Ranking, 5)
    SPRITE_SET(LINKED, Linked, 6)
    SPRITE_SET(UNLINKED, Unlinked, 7)
    SPRITE_SET(SAFEAREA_BG, SafeareaBg, 8)
    SPRITE_SET(IPHONEX, IPhoneX, 9)
    SPRITE_SET(SCREEN_CURSOR, ScreenCursor, 10)
    SPRITE_SET(BUTTON_MIGRATION, ButtonMigration, 11)
    SPRITE_SET(DATA_TRANSFER, DataTransfer, 12)
    SPRITE_SET(BUTTONS_SWITCH, ButtonsSwitch, 13)
    SPRITE_SET(WINDOW, Window, 14)
    SPRITE_SET(PRIVACY_POLICY, PrivacyPolicy, 15)
    SPRITE_SET(AUTO_SAVE, AutoSave, 17)
    SPRITE_SET(DOREVEVA, Doreveva, 18)
    SPRITE_SET(BUTTONS_PS4, ButtonsPs4, 19)
    SPRITE_SET(EMOJI, Emoji, 20)
    SPRITE_SET(NEW, NewText, 21)
    SPRITE_SET(STEAM_BG, SteamBg, 22)
    SPRITE_SET(BUTTON_GAMEPAD, ButtonGamePad, 23)
    SPRITE_SET(SPLASH, Splash, 24)
    SPRITE_SET(BUTTON_KEYBOARD, ButtonKeyboard, 25)
    SPRITE_SET(BUTTON_REVIEW, ButtonReview, 26)
    SPRITE_SET(RIGHT_CLICK, RightClick, 27)
    SPRITE_SET(BUTTON_STORAGE_DELETE, ButtonStorageDelete, 28)
    SPRITE_SET(BUTTONS_XBOX, ButtonsXbox, 29)
    SPRITE_SET(REVIEW, Review, 30)

    // Images
    static constexpr int32_t IMG_TITLE_PICTURES = 16;  // names of languages
    static constexpr int32_t IMG_TOUCH_EFFECT = 25;

    // Layers of SCREEN_CURSOR
    static constexpr int32_t SCREEN_CURSOR_WINDOW = 0;
    static constexpr int32_t SCREEN_CURSOR_FINGER = 1;
    static constexpr int32_t SCREEN_CURSOR_DOREVEVA = 2;
    static constexpr int32_t SCREEN_CURSOR_DOREVEVA_PS4 = 3;

    // Pictures with the option "bin" release their textures when they haven't been drawn for a while.
    static void Load();

    // A mark that turns while the game waits for the network: in the middle of the current surface, or at (x,
    // y).
    static void DrawConnectingAnim(Graphics& g, bool bg);
    static void DrawConnectingAnim(Graphics& g, float x, float y, bool bg);

    // The same, smaller, with the sign of an automatic save.
    static void SetAutoSavePosition(int32_t x, int32_t y) { autosaveX_ = x, autosaveY_ = y; }
    static void DrawAutoSaveAnim(Graphics& g, bool bg, bool scaling);

    // A button that opens the page about privacy, with its touch area.
    static void DrawPrivacyPolicy(Graphics& g, int32_t x, int32_t y, int32_t anchor) {
        DrawPrivacyPolicy(g, x, y, 3, anchor);
    }
    static void DrawPrivacyPolicy(Graphics& g, int32_t x, int32_t y, int32_t touchId, int32_t anchor);

    // A button of the controller at hand; nothing without one. `autoKeyReverse`: the buttons 0 and 1 stand
    // for "cancel" and "OK" as the player has set them. Layer 1 has other pictures of the sticks and
    // shoulders.
    static void DrawButtons(Graphics& g, float x, float y, int32_t buttonFrame, int32_t layer,
                            bool autoKeyReverse, bool force = false);
    // Whether a drawn button stops pressing its usual key on the current form.
    static inline bool AutoCancelJoystick = true;

    static void DrawNewText(Graphics& g, float x, float y, int32_t frame, float scale);
    // One frame of the ripple where a finger came down.
    static void DrawTouchEffect(Graphics& g, float x, float y, int32_t frame, int32_t maxFrame);

private:
    static void AdvanceConnecting();

    static inline int64_t lastConnectingTime_ = 0;  // up to when the mark has turned
    static inline int32_t connectingFrame_ = 0;
    static inline int32_t autosaveFrame_ = 0;
    static inline int32_t autosaveX_ = 0, autosaveY_ = 0;
};

}  // namespace tarnwick::R::Library
