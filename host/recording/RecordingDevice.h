// A phone for tests: it is the device for as long as it lives, writes down what it is told, and answers what
// the test has put into it.
//
//     RecordingDevice phone;
//     VeltoPlugin::SetGCMRegistrationId(u"abc");
//     EXPECT_EQ(phone.Take(), "SetPushToken(abc)");
#pragma once

#include <map>
#include <set>

#include "host/device/Device.h"
#include "host/device/NativeObject.h"

namespace tarnwick::host {

class RecordingDevice : public Device {
public:
    RecordingDevice() { Install(this); }
    ~RecordingDevice() override { Install(nullptr); }

    std::string Take();  // the calls since the last time, with a blank between them

    // ---- Its answers
    bool willing = true;  // to save a picture, to start a program, to open a page
    std::set<std::string, std::less<>> installed;
    std::optional<ReceivedIntent> intent;
    std::optional<Bytes> rows;
    int32_t advertisingIdState = 0;
    std::map<std::string, std::string, std::less<>> params;
    int32_t chosenButton = -1;  // in its dialogs
    std::string entered;        // in its text entry
    // Of its classes and objects, by the name of the method or field; all others answer nothing.
    std::map<std::string, std::function<NativeValue()>, std::less<>> answers;
    NativeHandle NewObject();

    // ---- What it was given last
    Intent started;
    Bytes picture;

    bool IsPhone() override { return true; }
    void FetchAdvertisingId() override;
    int32_t AdvertisingIdState() override { return advertisingIdState; }
    std::string AdvertisingId() override { return "advertising-id"; }

    void SetParam(std::string_view key, std::string_view value) override { params[std::string(key)] = value; }
    std::string GetParam(std::string_view key) override { return params[std::string(key)]; }
    void PutPreference(std::string_view key, std::span<const uint8_t> data) override;
    bool SavePicture(std::string_view name, std::span<const uint8_t> data) override;

    void InsertRow(std::string_view table, std::span<const uint8_t> row) override;
    void UpdateRows(std::string_view table, std::span<const uint8_t> row, const Clause& condition,
                    const Texts& arguments) override;
    void DeleteRows(std::string_view table, const Clause& condition, const Texts& arguments) override;
    std::optional<Bytes> SelectRows(std::string_view table, const Clause& column,
                                    const Clause& condition) override;
    bool CloseCompanion() override;

    void ShowToast(std::string_view text) override;
    int32_t ShowDialog(int32_t type, std::string_view title, std::string_view message,
                       const std::optional<std::string>& buttons) override;
    std::string EnterText(std::string_view text, int32_t displayMode, int32_t inputMode) override;
    Answer ShowTextPanel(const TextPanel& panel) override;
    void StartTextPanel(const TextPanel& panel) override;
    Answer TextPanelResult() override { return {entered, entered}; }
    void StartLanguagePanel(const std::vector<std::string>& languages, int32_t index,
                            std::string_view customPack, int32_t mode) override;
    Answer LanguagePanelResult() override { return {"1", "en"}; }
    void ScheduleNotification(int64_t atMillis, std::string_view text, std::string_view option) override;
    void CancelNotifications(bool notices, bool alarms) override;
    void SetPushToken(std::string_view token) override;
    bool HasPushService() override { return true; }

    void ShowSettings() override;
    bool IsInstalled(std::string_view package) override { return installed.contains(package); }
    bool Launch(std::string_view package, std::string_view arguments) override;
    bool Start(const Intent& request) override;
    std::optional<ReceivedIntent> StartedBy() override { return intent; }
    void ForgetIntent() override { intent.reset(); }
    void SetResult(int32_t code, std::string_view extras) override;
    std::string ContentAddress(std::string_view authority, std::string_view path) override;
    NativeHandle OpenClass(std::string_view /*name*/) override { return NewObject(); }

    bool OpenAddress(const std::string& address) override;
    bool OpenFolder(const std::string& path) override;
    bool PrepareBrowserTab() override { return willing; }
    bool OpenBrowserTab(const std::string& address) override;

private:
    class RecordingObject;

    bool Note(std::string_view call, const Texts& arguments = {});  // returns `willing`

    std::string calls_;
};

}  // namespace tarnwick::host
