/*
 * Answers questions about the device, splits the launch arguments, reads files and obtains rights
 * from the system. Most device calls pass straight to VeltoPlugin. A request for a right is
 * answered at once if the right is held or can't be asked for again; otherwise it is put in a
 * table and the system is asked. OnPermit or OnNotPermit later takes the record out by the name of
 * the right and answers it.
 */
#include "base/teskel/ui/app/ApplicationDevice.h"

#include <algorithm>

#include "base/java/lang/JSystem.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/UiThread.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::ui {

using form::FormManagerBase;
using io::PlayerPrefs;
using native::VeltoPlugin;

namespace {

// Counts the requests for a right over all runs. Whether this is the first one.
bool IsFirstRequest(const String& permissionName) {
    // Only the part after the last dot goes into the key:
    // android.permission.WRITE_EXTERNAL_STORAGE is counted under REQUEST_WRITE_EXTERNAL_STORAGE.
    const String key = u"REQUEST_" + permissionName.Substring(permissionName.LastIndexOf(u'.') + 1);
    // The stored number is that of the coming request, hence 1 when nothing is stored. The first
    // call returns true and stores 2.
    const int32_t number = PlayerPrefs::GetInt(key, 1);
    PlayerPrefs::SetInt(key, number + 1);
    PlayerPrefs::Save();
    return number == 1;
}

}  // namespace

// ---- The device

int32_t ApplicationDevice::GetBattery() {
    return VeltoPlugin::GetBatteryInfo()[1];
}

bool ApplicationDevice::IsBatteryCharging() {
    return VeltoPlugin::GetBatteryInfo()[0] == 2;
}

bool ApplicationDevice::IsTablet() {
    return VeltoPlugin::IsTablet();
}

int32_t ApplicationDevice::GetSystemBarHeight() {
    return VeltoPlugin::GetSystemBarHeight();
}

String ApplicationDevice::GetPackageName() {
    return VeltoPlugin::GetPackageName();
}

String ApplicationDevice::GetProperty(const String& key) {
    return java::lang::JSystem::GetProperty(key);
}

Array<String> ApplicationDevice::GetLaunchArguments() {
    constexpr char16_t kQuote = u'"', kSpace = u' ', kWideSpace = u'\u3000';
    std::vector<String> arguments;
    std::u16string argument;
    bool quoted = false;
    const auto end = [&] {
        // Several spaces in a row add no arguments, but a quoted pair with nothing inside adds an
        // empty one.
        if (quoted || !argument.empty()) arguments.emplace_back(argument);
        argument.clear();
    };
    const String text = VeltoPlugin::GetLaunchArguments();
    for (const char16_t c : text.View()) {
        if (c == kQuote) {
            // Must come before the flip, because it looks at whether the text just ended was
            // quoted. With a "b c" "" the result is three arguments: a, then b c with its space,
            // then an empty one. A quote also ends a word it touches, so a"b" gives a and b.
            end();
            quoted = !quoted;
        } else if (!quoted && (c == kSpace || c == kWideSpace)) {
            end();
        } else {
            argument += c;
        }
    }
    quoted = false;  // a quote that nobody closed holds no empty argument
    end();
    return Array<String>::Of(arguments);
}

Bytes ApplicationDevice::LoadBytes(const String& path) {
    const auto data = host::Files::Read(path.ToUtf8());
    // A file that can't be read raises an error; the caller never gets a null in its place.
    if (!data) throw IOException(u"there is no file " + path);
    return Bytes::Of(*data);
}

// ---- Rights

String ApplicationDevice::GetPermissionName(Permissions permission) {
    // Only this one right has a name here; the others give an empty string.
    if (permission != Permissions::WRITE_EXTERNAL_STORAGE) return u"";
    return u"android.permission.WRITE_EXTERNAL_STORAGE";
}

void ApplicationDevice::RequestPermission(const String& permissionName, const String& message, bool reboot,
                                          OnRequestPermissionResult callback) {
    UiThread::RunOnUiThread([&] {
        const RequestPermissionRecord request{permissionName, reboot, std::move(callback)};
        if (VeltoPlugin::HasPermission(permissionName)) {
            request.Answer(true);
            return;
        }
        // IsFirstRequest stands first so that it counts every request that gets this far. The
        // first request always goes on to ask; from the second on, the plugin's check can end it
        // here.
        if (!IsFirstRequest(permissionName) && VeltoPlugin::CheckPermissionConfirmAfter(permissionName)) {
            // The result of Answer decides whether the player is also shown the error.
            if (request.Answer(false)) ShowPermissionError(message);
            return;
        }
        // Holds its own copy of the request, since the dialog may call it after this block has
        // ended. The record enters the table before the system is asked, so that an answer finds
        // it there.
        const auto ask = [this, request] {
            requestPermissionTable_.push_back(request);
            VeltoPlugin::RequestPermission2(request.name);
        };
        // Without a message the system is asked directly; with one, only through the dialog.
        message.IsNull() ? ask() : Dialog::Tell(u"確認", message, ask);
    });
}

// Returns an empty record if nobody has asked for this right.
ApplicationDevice::RequestPermissionRecord ApplicationDevice::TakeRequest(const String& permissionName) {
    // Finds the oldest request for this name. If the same right was asked for twice, each answer
    // from the system settles one of them.
    const auto found = std::find_if(requestPermissionTable_.begin(), requestPermissionTable_.end(),
                                    [&](const auto& request) { return request.name == permissionName; });
    if (found == requestPermissionTable_.end()) return {};
    // Moved out before the erase, which makes `found` invalid.
    RequestPermissionRecord request = std::move(*found);
    requestPermissionTable_.erase(found);
    return request;
}

void ApplicationDevice::OnPermit(const String& permissionName) {
    lastPermitPermissionName_ = permissionName;
    // The record leaves the table before its callback runs, so a callback that asks again doesn't
    // meet its own old request.
    const RequestPermissionRecord request = TakeRequest(permissionName);
    request.Answer(true);
    if (!request.reboot) return;
    Dialog::Tell(u"確認", u"アプリを再起動してください。", [] {
        // If there are no forms, the application ends by itself.
        if (FormManagerBase* forms = FormManagerBase::GetInstance()) forms->RemoveAllForms();
    });
}

void ApplicationDevice::OnNotPermit(const String& permissionName) {
    lastNotPermitPermissionName_ = permissionName;
    // The record doesn't keep the message of the request, so the fixed text is shown.
    if (TakeRequest(permissionName).Answer(false)) ShowPermissionError(nullptr);
}

void ApplicationDevice::ShowPermissionError(const String& message) {
    // Without a message this only tells the player where to grant the right; with one, the dialog
    // is also given the call that opens the settings.
    if (message.IsNull()) return Dialog::TellError(u"アプリ情報>権限から権限を許可して頂く必要があります。");
    Dialog::Tell(u"確認", message, VeltoPlugin::ShowDetailsSettings);
}

}  // namespace tarnwick::velto::teskel::ui
