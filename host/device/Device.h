#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/device/Intent.h"
#include "host/files/Files.h"

namespace tarnwick::host {

class NativeObject;
class WebView;

// What the game asks of the device around it. The answers here are those of a desktop, where most services
// are absent; tests install a device of their own to see what was asked. UI thread only.
class Device {
public:
    static Device& Current();
    static void Install(Device* device);  // null brings the desktop's answers back

    virtual ~Device() = default;

    virtual bool IsPhone() { return false; }  // a constant; any thread may ask

    // The game tells that it has started, and in which language; whether the device may write a log, and
    // whether it is to follow the clock of the game's servers. And that it ends: nothing is asked after that.
    virtual void Begin(int32_t /*language*/, bool /*logs*/, bool /*followsClock*/) {}
    virtual void End() {}

    // ---- Who we are
    virtual std::string Model() { return "Android"; }
    virtual std::string PackageName() { return "com.example.tarnwick"; }
    virtual std::string Signature() { return ""; }
    virtual std::string EngineVersion() { return "3000.0.0"; }
    virtual std::string Release() { return "5.0"; }
    virtual int32_t SystemLevel() { return 33; }      // an older one would hide bars and shift touches
    virtual int64_t UserSerialNumber() { return 0; }  // 0 is the owner of the device
    virtual bool IsTablet() { return false; }
    virtual std::string ComputerName();
    virtual void FetchAdvertisingId() {}
    virtual int32_t AdvertisingIdState() { return 0; }  // from 2 on the fetch goes on
    virtual std::string AdvertisingId() { return ""; }

    // ---- Where we are, as the system has it; in English where it names no language.
    // TARNWICK_LANGUAGE ("en", "en-GB") and TARNWICK_ZONE ("Europe/London") override it.
    virtual std::string Language();  // "ja"
    virtual std::string Country();   // "JP"
    virtual std::string TimeZone();  // "Asia/Tokyo"

    // ---- The screen's surroundings, in pixels
    virtual int32_t SystemBarHeight() { return 0; }
    virtual int32_t StatusBarHeight() { return 0; }
    virtual int32_t StatusBarPosition() { return 0; }
    virtual bool IsBezelless() { return false; }
    virtual bool SupportsDepth24() { return true; }

    // ---- Clock, battery, memory
    virtual bool SetClockTime(int64_t /*millis*/, int32_t /*precision*/) { return false; }
    virtual int64_t ClockTime();
    // 2 while charging, and the level in percent. A desktop is always on the mains.
    virtual std::array<int32_t, 2> BatteryInfo() { return {2, 100}; }
    virtual int64_t HeapSize();  // in bytes
    virtual int64_t UsedHeap();
    virtual void Vibrate(std::span<const int64_t> /*pattern*/) {}

    // ---- The device's own key and value store
    virtual void SetParam(std::string_view /*key*/, std::string_view /*value*/) {}
    virtual std::string GetParam(std::string_view /*key*/) { return ""; }
    virtual std::vector<std::string> PreferenceKeys() { return {}; }
    virtual std::optional<Bytes> GetPreference(std::string_view /*key*/) { return std::nullopt; }
    virtual void PutPreference(std::string_view /*key*/, std::span<const uint8_t> /*data*/) {}
    virtual void RemovePreference(std::string_view /*key*/) {}

    // Among the player's own pictures. False where there is no such place.
    virtual bool SavePicture(std::string_view /*name*/, std::span<const uint8_t> /*data*/) { return false; }

    // ---- The tables of the maker's companion app. Without a column or a condition, all are meant.
    using Clause = std::optional<std::string>;
    using Texts = std::vector<std::string>;
    virtual void InsertRow(std::string_view /*table*/, std::span<const uint8_t> /*row*/) {}
    virtual void UpdateRows(std::string_view /*table*/, std::span<const uint8_t> /*row*/,
                            const Clause& /*condition*/, const Texts& /*arguments*/) {}
    virtual void DeleteRows(std::string_view /*table*/, const Clause& /*condition*/,
                            const Texts& /*arguments*/) {}
    virtual std::optional<Bytes> SelectRows(std::string_view /*table*/, const Clause& /*column*/,
                                            const Clause& /*condition*/) {
        return std::nullopt;
    }
    virtual bool CloseCompanion() { return false; }

    // ---- Messages to the player
    virtual void ShowToast(std::string_view text);  // a log line

    // Windows that the device draws. The game asks for them only where it doesn't draw its own. The first
    // three return when the player is done. A desktop has none, and each answers as if he had backed out.
    using Answer = std::array<std::optional<std::string>, 2>;  // as VeltoPlugin documents them
    struct TextPanel {
        std::string title, text;
        int32_t mode = 0;
        std::string positive, negative;  // captions
        int32_t maxLength = 0;
    };
    virtual int32_t ShowDialog(int32_t /*type*/, std::string_view /*title*/, std::string_view /*message*/,
                               const std::optional<std::string>& /*buttons*/) {
        return -1;
    }
    virtual std::string EnterText(std::string_view text, int32_t /*displayMode*/, int32_t /*inputMode*/) {
        return std::string(text);
    }
    virtual Answer ShowTextPanel(const TextPanel&) { return {}; }
    virtual void StartTextPanel(const TextPanel&) {}
    virtual bool IsTextPanelFinished() { return true; }
    virtual Answer TextPanelResult() { return {}; }
    virtual void StartLanguagePanel(const std::vector<std::string>& /*languages*/, int32_t /*index*/,
                                    std::string_view /*customPack*/, int32_t /*mode*/) {}
    virtual bool IsLanguagePanelFinished() { return true; }
    virtual Answer LanguagePanelResult() { return {}; }

    // ---- Notices while the player is away
    virtual void ScheduleNotification(int64_t /*atMillis*/, std::string_view /*text*/,
                                      std::string_view /*option*/) {}
    virtual void CancelNotifications(bool /*notices*/, bool /*alarms*/) {}
    virtual void SetNotificationBackground(bool /*on*/) {}
    virtual void SetNotificationFilter(int32_t /*level*/) {}
    virtual int32_t NotificationFilter() { return 0; }
    virtual std::optional<std::vector<std::string>> NotificationData() { return std::nullopt; }
    virtual void RemoveNotificationData() {}
    virtual std::optional<std::string> PushToken() { return std::nullopt; }
    virtual void SetPushToken(std::string_view /*token*/) {}
    virtual bool HasPushService() { return false; }

    // ---- Permissions and other programs
    virtual bool HasPermission(std::string_view /*name*/) { return true; }
    virtual void RequestPermission(std::string_view /*name*/) {}
    virtual bool CheckPermissionConfirmAfter(std::string_view /*name*/) { return false; }
    virtual void ShowDetailsSettings() {}  // where the player changes his answers
    virtual void ShowSettings() {}         // of the whole device
    virtual std::string LaunchArguments() { return ""; }
    virtual bool IsInstalled(std::string_view /*package*/) { return false; }
    virtual bool Launch(std::string_view /*package*/, std::string_view /*arguments*/) { return false; }
    virtual std::optional<std::string> InstalledApplications() { return std::nullopt; }
    virtual bool Start(const Intent&) { return false; }  // false when no program takes it
    virtual std::optional<ReceivedIntent> StartedBy() { return std::nullopt; }
    virtual void ForgetIntent() {}
    virtual void SetResult(int32_t /*code*/, std::string_view /*extras*/) {}  // for who started the game
    // The address under which another program may read one of the game's files.
    virtual std::string ContentAddress(std::string_view /*authority*/, std::string_view path) {
        return std::string(path);
    }
    // One of the system's own classes, by its full name; null when there is none.
    virtual std::shared_ptr<NativeObject> OpenClass(std::string_view /*name*/) { return nullptr; }

    // ---- The web
    virtual bool IsInternetReachable() { return true; }  // as far as it knows without any traffic
    virtual std::shared_ptr<WebView> OpenWebView() { return nullptr; }  // it closes when it is let go
    virtual std::string WebPreview();  // a developer's program for pages: TARNWICK_PREVIEW
    // Opens a web address in the player's browser. False when it can't, or for any other address.
    virtual bool OpenAddress(const std::string& address);
    // Shows a folder that the game has written to in the player's file manager.
    virtual bool OpenFolder(const std::string& path);
    // Opens a page in a tab that lies over the game, where the browser can do that.
    virtual bool PrepareBrowserTab() { return true; }
    virtual bool OpenBrowserTab(const std::string& address) { return OpenAddress(address); }
    std::function<void()> onPageClosed;  // the player has closed a page that lay over the game
};

// Whether a phone's own services can be called. On a desktop they can't. This is the one test for it; which
// kind of application the game was set up as says nothing about it.
inline bool OnDevice() {
    return Device::Current().IsPhone();
}

// Whether a browser may be given the address: http or https, without blanks or control characters.
bool IsWebAddress(const std::string& address);

}  // namespace tarnwick::host
