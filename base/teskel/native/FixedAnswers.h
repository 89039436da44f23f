// What code that is shared with other platforms asks of VeltoPlugin, and every device here answers alike.
#pragma once

#include "base/Array.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::native {

class FixedAnswers {
public:
    // ---- The platform
    static String GetPF() { return Told(u"GetPF", u"android"); }
    static String GetPFUID() { return Told(u"GetPFUID", nullptr); }  // its name for the player
    static constexpr std::u16string_view REGION_NAMES[] = {u"jp", u"us", u"eu", u"asia", u"hk", u"ko", u"tw"};
    static int32_t GetRegionIndex() { return 0; }
    static String GetRegionName() { return String(REGION_NAMES[GetRegionIndex()]); }
    static Array<String> GetLanguageCode(bool /*again*/) { return Array<String>::Of({u"ja", u"JP"}); }
    static float Get_iOSVersionF() { return 0; }
    static String Get_iOSVersionS() { return u"Unknown"; }
    static bool IsWeakDrawDevice() { return false; }
    static bool IsWeakDrawDevice(int32_t /*level*/) { return false; }
    static bool IsTapjoyRestriction() { return false; }
    static bool CheckNgWord(const String& /*text*/) { return false; }  // whether it must not be written
    static int64_t GetServerResponseTime() { return 0; }

    // ---- It has no store, splash, keyboard panel or way of sharing to show
    static void jumpStore(const String& /*id*/) {}
    static void JumpStore(const String& /*id*/) {}
    static void jumpStoreVeltosoft() {}
    static String GetInstallReferrer() { return nullptr; }
    static void StartArcadeSplash() {}
    static bool IsEndArcadeSplash() { return true; }
    static void startInputPanel() {}
    static bool isEndInputPanel() { return true; }
    static Array<String> getResultInputPanel() { return nullptr; }
    static void Share(const String& /*text*/, const String& /*url*/, const String& /*imagePath*/) {}

    // ---- Notices are allowed without a question
    static bool CheckNotification() { return true; }
    static void jumpNotificationSettings() {}
    static void QuestionDialog_PushNotify() {}
    static void StartNotificationEnableDialog() {}

    // ---- It keeps no copies of saves, neither on the device nor in a cloud
    static void BackupCreate() {}
    static bool BackupExists() { return false; }
    static bool BackupRestore() { return false; }
    static int32_t CopySaveDirectory() { return 0; }
    static void iCloudLoadStart() {}
    static void iCloudLoadEnded() {}
    static int32_t iCloudLoadingCount() { return 0; }
    static void iCloudSave() {}
    static void iCloudSaveAsset() {}
    static bool iCloudCheckUpdateSync() { return false; }  // whether another device has changed them

private:
    static String Told(const String& question, const String& answer) {
        teskel::util::Log::Info(question + u"[" + (answer.IsNull() ? String(u" (null) ") : answer) + u"]");
        return answer;
    }
};

}  // namespace tarnwick::velto::teskel::native
