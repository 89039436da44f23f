#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/Files.h"

namespace tarnwick::host {

class WebView;

// What the game asks of the device around it. The answers here are those of a desktop, where most services
// are absent; tests install a device of their own to see what was asked. UI thread only.
class Device {
public:
    static Device& Current();
    static void Install(Device* device);  // null brings the desktop's answers back

    virtual ~Device() = default;

    virtual bool IsPhone() { return false; }  // a constant; any thread may ask

    // ---- Who we are
    virtual std::string Model() { return "Android"; }
    virtual std::string PackageName() { return "com.example.tarnwick"; }
    virtual std::string ProductName() { return "Tarnwick"; }
    virtual std::string Signature() { return ""; }
    virtual std::string EngineVersion() { return "3000.0.0"; }
    virtual std::string Release() { return "5.0"; }
    virtual int32_t SystemLevel() { return 33; }
    virtual int64_t UserSerialNumber() { return 0; }  // 0 is the owner of the device
    virtual bool IsTablet() { return false; }
    virtual int32_t ProcessorCount();

    // ---- Where we are, as the system has it; in English where it names no language. TARNWICK_LANGUAGE
    // ("en",
    //      "en-GB") and TARNWICK_ZONE ("Europe/London") override it.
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
    virtual int64_t HeapSize() { return 0; }
    virtual int64_t UsedHeap() { return 0; }
    virtual void Vibrate(std::span<const int64_t> /*pattern*/) {}

    // ---- The device's own key and value store
    virtual void SetParam(std::string_view /*key*/, std::string_view /*value*/) {}
    virtual std::string GetParam(std::string_view /*key*/) { return ""; }
    virtual std::vector<std::string> PreferenceKeys() { return {}; }
    virtual std::optional<Bytes> GetPreference(std::string_view /*key*/) { return std::nullopt; }
    virtual void PutPreference(std::string_view /*key*/, std::span<const uint8_t> /*data*/) {}
    virtual void RemovePreference(std::string_view /*key*/) {}

    // ---- Messages to the player
    virtual void ShowToast(std::string_view text);  // a log line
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

    // ---- Permissions and other programs
    virtual bool HasPermission(std::string_view /*name*/) { return true; }
    virtual void RequestPermission(std::string_view /*name*/) {}
    virtual bool CheckPermissionConfirmAfter(std::string_view /*name*/) { return false; }
    virtual void ShowDetailsSettings() {}  // where the player changes his answers
    virtual std::string LaunchArguments() { return ""; }
    virtual bool IsInstalled(std::string_view /*package*/) { return false; }
    virtual bool Launch(std::string_view /*package*/, std::string_view /*arguments*/) { return false; }

    virtual bool IsInternetReachable() { return true; }  // as far as it knows without any traffic
    virtual std::shared_ptr<WebView> OpenWebView() { return nullptr; }  // it closes when it is let go
    // Opens an http or https address in the player's browser. False when it can't, or for any other address.
    virtual bool OpenAddress(const std::string& address);
};

// Whether a phone's own services can be called. On a desktop they can't. This is the one test for it; which
// kind of application the game was set up as says nothing about it.
inline bool OnDevice() {
    return Device::Current().IsPhone();
}

}  // namespace tarnwick::host
