// The one way to the services of the device around the game, from any thread: what it is, how much of the
// screen the game may use, its clock, messages and notifications. Each call runs on the UI thread and returns
// when it is done. host::Device gives the answers, on a desktop those of a device without such services.
//
// Each base class is a further subject.
#pragma once

#include <vector>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/native/CompanionApp.h"
#include "base/teskel/native/DeviceFiles.h"
#include "base/teskel/native/FixedAnswers.h"
#include "base/teskel/native/OtherApps.h"
#include "base/teskel/native/SocialPlugin.h"
#include "base/teskel/type/Alignment.h"
#include "base/teskel/type/Size.h"
#include "base/teskel/type/SizeF.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::velto::teskel::native {

class VeltoPlugin : public DeviceFiles,
                    public OtherApps,
                    public CompanionApp,
                    public SocialPlugin,
                    public FixedAnswers {
public:
    // The application object calls Init before anything else here, and Finish after all of it.
    static void Init(int32_t language, bool log);
    static void Finish();
    static void LogAndroidOnly(const String& text);  // on a phone

    // ---- What the device is
    static int32_t GetSDK();            // level of its system
    static String GetRelease();         // of the system, as its maker writes it
    static String GetReleaseNumber();   // the same, digits and dots only: "5.0"
    static int32_t GetTeskelVarsion();  // the digits of the engine's version: 530 for "5.3.0f1"
    static String GetModel();
    static String GetPackageName();
    static String GetSignature();
    static bool IsTablet();
    static bool SupportsDepth24();
    static bool IsOwner() { return GetSerialNumberForUser() == 0; }  // whether the device is the player's own
    static int64_t GetSerialNumberForUser();
    static String GetDT(const String& format);  // the time by its clock, as JCalendar writes it

    // The id by which advertisers know the device. Fetching it takes a while: it is there once
    // CheckAdvertisingId answers less than 2.
    static void StartAdvertisingId();
    static int32_t CheckAdvertisingId();
    static String GetAdvertisingId();

    // ---- The screen, in pixels
    static int32_t GetWidth();
    static int32_t GetHeight();
    static int32_t GetAppWidth() { return GetWidth(); }  // what the game may use of it
    static int32_t GetAppHeight() { return GetHeight(); }
    // The percentage at which a design of this size just fits.
    static float GetScaleRatio(int32_t width, int32_t height);
    // The part of a window that the desktop store's edition fills: neither too wide nor too high.
    static type::Size GetSteamScreenSize();
    static void Fullscreen(bool enable);
    static bool IsFullscreen();
    static int32_t GetSystemBarHeight();
    static int32_t GetStatusBarHeight();
    static int32_t GetStatusBarPosition();

    // Where a camera sits in the screen, and what lies in its reach: left, top, right, bottom. Null when the
    // whole screen is free.
    static bool IsBezelless();
    static type::Alignment GetSensorHousing();
    static void SetSensorHousing(type::Alignment side) { sensorHousing_ = side; }  // of a screen on its side
    static constexpr int32_t SAFEAREA_LEFT = 0;
    static constexpr int32_t SAFEAREA_TOP = 1;
    static constexpr int32_t SAFEAREA_RIGHT = 2;
    static constexpr int32_t SAFEAREA_BOTTOM = 3;
    static constexpr int32_t SAFEAREA_MAX = 4;
    static Array<int32_t> GetSafeArea(bool asymmetrical);

    // ---- Clock and battery
    // Whether the device keeps this time from now on, advancing it every `precision` milliseconds.
    static bool SetClockTime(int64_t time, int32_t precision);
    static int64_t GetClockTime();
    static Array<int32_t> GetBatteryInfo();  // 2 while charging; level in percent
    // Whether the phone is one that silences a game which it has put aside. Only old engines need to know.
    static bool IsDeviceSoundStopOnResume();

    // ---- The device's own store, in which each application sees only its own keys
    static Array<String> GetPreferenceKeys();
    static Bytes GetPreference(const String& key);  // null when missing
    static void PutPreference(const String& key, const Bytes& data);
    static void RemovePreference(const String& key);

    // ---- Settings of the services around the game, which keep them as long as the program runs
    static void SetParam(const String& key, const String& value);
    static String GetParam(const String& key);  // empty when nobody has set it

    // ---- Messages to the player
    static void ShowToast(const String& text, int32_t duration);
    // These are the device's own windows where it has some, a developer's program in the editor, and else
    // the game's (GUI_DIALOG, GUI_INPUTPANEL, FORM_LANGUAGESELECT): a desktop always shows the game's.

    // The number of the chosen button; -1 without an answer, as the game's own dialogs answer later.
    static int32_t ShowDialog(int32_t type, const String& title, const String& message,
                              const String& buttons);
    // Text entry. Whoever starts one asks in each frame whether it has ended. The result is the text, twice;
    // two nulls after a cancel.
    static void StartFepPanel(const String& title, const String& text, int32_t mode, const String& positive,
                              const String& negative, int32_t maxLength);
    static bool IsFepPanelFinish();
    static Array<String> GetFepPanelResult();
    // Text entries that hold the game until the player is done. The game can't draw its own entry meanwhile:
    // where there is no other, ShowFepPanel is an error, and ImeOnBlock returns the text as it is.
    static Array<String> ShowFepPanel(const String& title, const String& text, int32_t mode,
                                      const String& positive, const String& negative, int32_t maxLength);
    static String ImeOnBlock(const String& text, int32_t displayMode, int32_t inputMode);

    // ---- Texts as pictures, `size` pixels high; null when there is nothing to see. With an outline in their
    // own colour, the letters begin that much further in.
    static Ref<ui::Image> MakeFontTexture(const String& text, int32_t color, int32_t size) {
        return MakeFontTextureBold(text, color, size, 0, 0);
    }
    static Ref<ui::Image> MakeFontTextureBold(const String& text, int32_t color, int32_t size,
                                              int32_t outlineWidth, int32_t outlineQuality);
    static type::SizeF GetFontTextureSize(const String& text, int32_t size);

    // The choice of a language, among these titles. Its result is the number of the chosen one, or a negative
    // one for something else that the panel offers, and a text that goes with it; two nulls after a cancel.
    // The game's own list stands above the caller's form until the player is done.
    static void StartLanguagePanel(const std::vector<String>& languages, int32_t index,
                                   const String& customPackLocation, int32_t mode);
    static bool IsLanguagePanelFinish();
    static Array<String> GetLanguagePanelResult();

    // ---- Rights that the player grants; a null or empty name needs none
    static bool HasPermission(const String& name);
    static void RequestPermission(const String& name, bool changeReboot);  // through the application
    static void RequestPermission2(const String& name);           // the answer goes to the application
    static bool CheckPermissionConfirmAfter(const String& name);  // it was refused for good
    static void ShowDetailsSettings();                            // where the player can change that
    static void LaunchSetting();                                  // the settings of the whole device

    // ---- Notices while the player is away; see NotifyManager
    static void SendNotification(int64_t delay, const String& text, const String& option);
    static void CancelNotifications(bool notify, bool alarm);
    static void ClearNotifications(bool notify, bool alarm) { CancelNotifications(notify, alarm); }
    static void SetNotificationBackground(bool background);
    static void SetNotificationFilter(int32_t level);
    static int32_t GetNotificationFilter();
    static Array<String> GetNotificationData();        // what has come with them; null for nothing
    static Array<String> GetNotificationDataDirect();  // the same, but empty for nothing
    static void RemoveNotificationData();
    static String GetGCMRegistrationId();  // by which a server reaches the device; null without one
    static void SetGCMRegistrationId(const String& token);
    static bool CheckPlayServices();  // whether a server can reach it at all

    static void Vibrator(const std::vector<int64_t>& pattern);  // milliseconds off, on, off, …

private:
    static inline type::Alignment sensorHousing_ = type::Alignment::Right;
};

}  // namespace tarnwick::velto::teskel::native
