/*
 * Turns each key into its stored form through GetKey and passes the call on to the one preference
 * store of the host, converting text to UTF-8 on the way in and back on the way out.
 */
#include "base/teskel/io/PlayerPrefs.h"

#include "base/Exception.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::teskel::io {

using common::cfg::Config;
using host::Preferences;

// A folder "games/one/" and the key "volume" give "games_one_volume"; no separator is added, so
// "games/one" gives "games_onevolume". A different form would leave values already saved out of
// reach.
String PlayerPrefs::GetKey(const String& key) {
    if (!Config::ROOT_FOLDER.IsNullOrEmpty()) return Config::ROOT_FOLDER.Replace(u"/", u"_") + key;
    return Config::MULTIPLE_PACKAGE ? u"root_" + key : key;
}

bool PlayerPrefs::HasKey(const String& key) {
    return Preferences::Main().Has(GetKey(key).ToUtf8());
}

int32_t PlayerPrefs::GetInt(const String& key, int32_t missing) {
    return Preferences::Main().GetInt(GetKey(key).ToUtf8(), missing);
}

float PlayerPrefs::GetFloat(const String& key, float missing) {
    return Preferences::Main().GetFloat(GetKey(key).ToUtf8(), missing);
}

String PlayerPrefs::GetString(const String& key, const String& missing) {
    // Asking first hands `missing` back untouched, without the conversion to UTF-8 that follows.
    if (!HasKey(key)) return missing;  // which may be null
    return String::FromUtf8(Preferences::Main().GetText(GetKey(key).ToUtf8(), missing.ToUtf8()));
}

void PlayerPrefs::SetInt(const String& key, int32_t value) {
    Preferences::Main().SetInt(GetKey(key).ToUtf8(), value);
}

void PlayerPrefs::SetFloat(const String& key, float value) {
    Preferences::Main().SetFloat(GetKey(key).ToUtf8(), value);
}

void PlayerPrefs::SetString(const String& key, const String& value) {
    Preferences::Main().SetText(GetKey(key).ToUtf8(), value.ToUtf8());
}

void PlayerPrefs::DeleteKey(const String& key) {
    Preferences::Main().Delete(GetKey(key).ToUtf8());
}

void PlayerPrefs::DeleteAll() {
    // The deletion below takes no prefix into account, so this must come before it. A root folder
    // alone doesn't prevent it.
    if (Config::MULTIPLE_PACKAGE) throw NotSupportedException(u"DeleteAll は使えません。");
    Preferences::Main().DeleteAll();
}

void PlayerPrefs::Save() {
    try {
        Preferences::Main().Save();
    } catch (const std::exception& error) {
        // The log is the only sign of a failure, as the caller gets no result.
        util::Log::Survived(u"the preferences", error);
    }
}

}  // namespace tarnwick::velto::teskel::io
