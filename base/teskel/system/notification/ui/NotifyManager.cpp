/*
 * Turns the game's notices into rows of directives for the device or the online service, and keeps
 * the values that come back with them. Scheduling starts in DoNotify, which leaves the choice of
 * notices to OnNotify in a derived class. Values take the other way: UpdateValues fetches them
 * from the device, saves them and then calls OnReceiveValue. They are stored as lines of one
 * preference, which the constructor reads back. The token is registered apart from all this, on a
 * thread of its own.
 */
#include "base/teskel/system/notification/ui/NotifyManager.h"

#include <cctype>

#include "base/common/cfg/Config.h"
#include "base/java/lang/StringEx.h"
#include "base/java/net/URLEncoder.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/ad/AdvertisingId.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::teskel::system::notification::ui {

using common::cfg::Config;
using host::Preferences;
using native::VeltoPlugin;
using util::Log;

namespace {

constexpr std::string_view kPrefLastToken = "@GCM_ID";

// Whether the options have a level, so that none is put before them. Only one that directly follows a word
// counts; with any other there are two in the end, and the device reads both.
bool NamesLevel(std::u16string_view options) {
    constexpr std::u16string_view kLevel = u"@level", kBlanks = u" \t\r\n";
    const auto isWord = [](char16_t c) { return c == u'_' || (c < 0x80 && std::isalnum(c)); };
    // The search starts at 1 because the character before the match is read. "on@level 2" counts;
    // "@level 2" at the start doesn't, nor does "on @level 2", where a blank comes before it. A
    // blank must also follow, which rules out "on@levels" and a row that ends with the word.
    for (size_t at = options.find(kLevel, 1); at != options.npos; at = options.find(kLevel, at + 1))
        if (isWord(options[at - 1]) && options.substr(at + kLevel.size()).find_first_of(kBlanks) == 0)
            return true;
    return false;
}

String WithLevel(int32_t level, const String& options) {
    return NamesLevel(options.ViewOrEmpty()) ? options : u"@level " + String::Of(level) + u" " + options;
}

String Multiline(int32_t id, const String& options) {
    return u"@id " + String::Of(id) + u" @multiline on " + options;
}

// Builds the body of a form. Each value is encoded on its own, so that a "&" or "=" inside one
// can't be taken for the start of another. A locale without a country or a language gets the code
// of the game's language there.
String RegistrationOf(const String& token) {
    const auto encoded = [](const String& text) { return java::net::URLEncoder::Encode(text); };
    const auto orSpoken = [](const String& code) {
        return code.IsNullOrEmpty() ? util::Language::GetLanguageCode() : code;
    };
    const auto locale = java::util::JLocale::GetDefault();
    // Asked for on the UI thread, so the worker waits here for the answer.
    const String advertisingId =
        teskel::ui::UiThread::RunOnUiThread([] { return ad::AdvertisingId::GetAdvertisingId(); });
    return u"fcm=" + encoded(token) + u"&adid=" + encoded(advertisingId) + u"&country=" +
           encoded(orSpoken(locale.GetCountry())) + u"&pkg=" + encoded(VeltoPlugin::GetPackageName()) +
           u"&pid=" + encoded(String::Of(Config::PID)) + u"&lang=" + encoded(orSpoken(locale.GetLanguage()));
}

void RegisterToken() {
    const String token = VeltoPlugin::GetGCMRegistrationId();
    if (token.IsNullOrEmpty()) return;
    io::Http::Connect(Config::VELTO_NOTIFICATION_SERVER + u"notification.php",
                      java::lang::StringEx::GetBytes(RegistrationOf(token)), {.PostMark = false});
    teskel::ui::UiThread::RunOnUiThread([&] {
        // Reached only if the request didn't throw, so a token whose request failed isn't noted as
        // the last one.
        Preferences::Main().SetText(kPrefLastToken, token.ToUtf8());
        Preferences::Main().Save();
    });
}

}  // namespace

NotifyManager::NotifyManager()
    : filterLevel_(static_cast<FilterLevel>(VeltoPlugin::GetNotificationFilter())) {
    values_ = String::FromUtf8(Preferences::Main().GetText(NOTIFY_DATA_PREFS)).Split(u'\n');
    // Empty lines carry no value. This also removes the one that splitting an empty text may
    // leave.
    std::erase(values_, u"");
    instance_ = this;
}

NotifyManager::~NotifyManager() {
    // A newer manager may have taken the place already, and it must stay reachable when the older
    // one goes.
    if (instance_ == this) instance_ = nullptr;
}

// ---- To the player

void NotifyManager::DoNotify() {
    if (!VeltoBase::GetInstance().IsGamePlaying()) return;
    // Cancelling comes first, so that it can't remove the notices that OnNotify schedules.
    VeltoPlugin::CancelNotifications(false, true);
    OnNotify();
}

void NotifyManager::DoCancel() {
    VeltoPlugin::CancelNotifications(true, VeltoBase::GetInstance().IsGamePlaying());
}

void NotifyManager::SendString(int32_t id, int64_t delay, const String& text, const String& customField) {
    // The id goes first, then a level of 0 unless the field names its own: id 7 with "@multiline
    // on" gives "@id 7 @level 0 @multiline on".
    VeltoPlugin::SendNotification(delay, text, u"@id " + String::Of(id) + u" " + WithLevel(0, customField));
}

void NotifyManager::SendText(int32_t id, int64_t delay, const String& text, const String& customField) {
    SendString(delay, text, Multiline(id, customField));
}

// Changes the copy here and the device's setting together; the constructor reads the latter at the
// next start.
void NotifyManager::SetFilterLevel(FilterLevel level) {
    filterLevel_ = level;
    VeltoPlugin::SetNotificationFilter(static_cast<int32_t>(level));
}

// ---- To a friend

void NotifyManager::SendPushString(int32_t id, const String& friendId, const String& text,
                                   const String& customField) {
    if (!VeltoBase::Exists()) return;
    const String message = u"@id " + String::Of(id) + u"@text " + text + u" " + WithLevel(1, customField);
    // An id of -1 stands for none, and the service gets null in its place.
    VeltoBase::GetInstance().ConnectNotificationSend(friendId, message, id == -1 ? nullptr : String::Of(id));
}

void NotifyManager::SendPushText(int32_t id, const String& friendId, const String& text,
                                 const String& customField) {
    SendPushString(friendId, text, Multiline(id, customField));
}

// Registering waits for the network and the UI thread, so the caller isn't held up. An error ends
// in the log, and the caller doesn't learn of it.
void NotifyManager::RegistFcmToken() {
    java::lang::JThread([] {
        try {
            RegisterToken();
        } catch (const std::exception& error) {
            Log::Info(error);
        }
    }).Start();
}

// ---- Values

void NotifyManager::UpdateValues() {
    if (!VeltoBase::Exists()) return;
    try {
        const Array<String> arrived = VeltoPlugin::GetNotificationData();
        if (arrived.IsNullOrEmpty()) return;
        values_.insert(values_.end(), arrived.begin(), arrived.end());
        // Saved before the device is told to forget them: if the game dies in between, the values
        // arrive twice instead of being lost.
        SaveValues();
        VeltoPlugin::RemoveNotificationData();
        // Called last, so the derived class finds the new values in the list and may already
        // remove them.
        OnReceiveValue();
    } catch (const std::exception& error) {
        Log::Survived(u"the values of notices", error);
    }
}

String NotifyManager::GetValue(int32_t index) const {
    return index >= 0 && index < GetValuesNum() ? values_[static_cast<size_t>(index)] : nullptr;
}

void NotifyManager::RemoveValues(const std::vector<int32_t>& indices) {
    // Goes from the end, so that erasing doesn't move the values still to be checked. Indices 0
    // and 2 of A, B, C, D remove C and then A, which leaves B and D. An index given twice or out
    // of range does no harm.
    for (int32_t index = GetValuesNum() - 1; index >= 0; index--)
        if (std::ranges::count(indices, index) > 0) values_.erase(values_.begin() + index);
    SaveValues();
}

void NotifyManager::ClearValues() {
    values_.clear();
    SaveValues();
}

// Writes one value to a line, the form that the constructor splits. An empty list is written too,
// so cleared values don't return at the next start.
void NotifyManager::SaveValues() {
    std::string lines;
    for (const String& value : values_)
        lines += (lines.empty() ? "" : "\n") + value.ToUtf8();
    Preferences::Main().SetText(NOTIFY_DATA_PREFS, lines);
    io::PlayerPrefs::Save();
}

}  // namespace tarnwick::velto::teskel::system::notification::ui
