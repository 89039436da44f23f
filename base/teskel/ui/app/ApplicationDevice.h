// What the application object knows of the device around it, and how it asks the player for rights, such as
// the one to write into the device's own storage. A desktop grants them all.
#pragma once

#include <functional>
#include <vector>

#include "base/Array.h"

namespace tarnwick::velto::teskel::ui {

class ApplicationDevice {
public:
    static int32_t GetBattery();  // in percent
    static bool IsBatteryCharging();
    static bool IsTablet();
    static int32_t GetSystemBarHeight();
    static String GetPackageName();
    static String GetProperty(const String& key);  // "Platform": the device's model; null for all others
    // What the program was started with. Quotes hold an argument with spaces together, or an empty one.
    static Array<String> GetLaunchArguments();
    static Bytes LoadBytes(const String& path);  // any file of the device; a missing one is an error

    // ---- Rights, by the device's names for them
    enum class Permissions { WRITE_EXTERNAL_STORAGE };
    static String GetPermissionName(Permissions permission);

    // Hears whether the right was granted. After a refusal, true tells the player where to change that.
    using OnRequestPermissionResult = std::function<bool(bool granted)>;
    // The message, unless it is null, comes before the device's question. With `reboot` the program ends once
    // the right is granted. After a refusal for good the device isn't asked again.
    void RequestPermission(const String& permissionName, const String& message, bool reboot,
                           OnRequestPermissionResult callback);
    void RequestPermission(Permissions permission, const String& message, bool reboot,
                           OnRequestPermissionResult callback) {
        RequestPermission(GetPermissionName(permission), message, reboot, std::move(callback));
    }

    // The device's answers
    void OnPermit(const String& permissionName);
    void OnNotPermit(const String& permissionName);
    const String& GetLastPermitPermissionName() const { return lastPermitPermissionName_; }
    const String& GetLastNotPermitPermissionName() const { return lastNotPermitPermissionName_; }

    static void ShowPermissionError(const String& message);  // null says how to grant the right

private:
    struct RequestPermissionRecord {
        String name;
        bool reboot;
        OnRequestPermissionResult method;

        bool Answer(bool granted) const { return method && method(granted); }
    };
    RequestPermissionRecord TakeRequest(const String& permissionName);

    std::vector<RequestPermissionRecord> requestPermissionTable_;  // the device has not answered yet
    String lastPermitPermissionName_ = u"";
    String lastNotPermitPermissionName_ = u"";
};

}  // namespace tarnwick::velto::teskel::ui
