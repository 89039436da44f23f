/*
 * Defines the fixed locales and finds the one the program runs with. GetDefault keeps the first
 * answer for all threads; until there is one, FindDefault takes it from the editor's preference or
 * else from the device. Both the preference and the result are shared state: the one is read on
 * the UI thread, the other is guarded by a mutex.
 */
#include "base/java/util/JLocale.h"

#include <mutex>
#include <optional>

#include "base/common/cfg/Config.h"
#include "base/java/native/JavaPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
#include "host/files/Preferences.h"

namespace tarnwick::java::util {

// Set at compile time, so that initialisers of other static objects can use them in whatever order
// they run. Equality compares both parts: JAPANESE and JAPAN differ, while CHINA and PRC are
// equal.
constinit const JLocale JLocale::ROOT;
constinit const JLocale JLocale::ENGLISH{u"en", u""};
constinit const JLocale JLocale::US{u"en", u"US"};
constinit const JLocale JLocale::UK{u"en", u"GB"};
constinit const JLocale JLocale::CANADA{u"en", u"CA"};
constinit const JLocale JLocale::CANADA_FRENCH{u"fr", u"CA"};
constinit const JLocale JLocale::FRENCH{u"fr", u""};
constinit const JLocale JLocale::FRANCE{u"fr", u"FR"};
constinit const JLocale JLocale::GERMAN{u"de", u""};
constinit const JLocale JLocale::GERMANY{u"de", u"DE"};
constinit const JLocale JLocale::ITALIAN{u"it", u""};
constinit const JLocale JLocale::ITALY{u"it", u"IT"};
constinit const JLocale JLocale::JAPANESE{u"ja", u""};
constinit const JLocale JLocale::JAPAN{u"ja", u"JP"};
constinit const JLocale JLocale::KOREAN{u"ko", u""};
constinit const JLocale JLocale::KOREA{u"ko", u"KR"};
constinit const JLocale JLocale::CHINESE{u"zh", u""};
constinit const JLocale JLocale::CHINA{u"zh", u"CN"};
constinit const JLocale JLocale::PRC{u"zh", u"CN"};
constinit const JLocale JLocale::SIMPLIFIED_CHINESE{u"zh", u"CN"};
constinit const JLocale JLocale::TAIWAN{u"zh", u"TW"};
constinit const JLocale JLocale::TRADITIONAL_CHINESE{u"zh", u"TW"};

namespace {

using velto::common::cfg::Config;
using velto::teskel::ui::IApplication;

JLocale FindDefault() {
    if (Config::TESKEL_EDITOR) {
        const String emulated = IApplication::RunOnUiThread(
            [] { return String::FromUtf8(host::Preferences::Main().GetText("LANGUAGE_EMULATION")); });
        // "zh-TW" gives language and country, "ja" an empty country; parts after the second are
        // ignored.
        const std::vector<String> parts = emulated.Split(u'-');
        if (!emulated.IsNullOrEmpty()) return {parts[0], parts.size() > 1 ? parts[1] : u""};
    }
    const native::JavaPlugin::Locale device = native::JavaPlugin::GetDefaultLocale();
    return {device.Language, device.Country};
}

}  // namespace

String JLocale::ToString() const {
    return country_.IsNullOrEmpty() ? language_ : language_ + u"-" + country_;
}

JLocale JLocale::GetDefault() {
    static std::mutex mutex;
    static std::optional<JLocale> defaultLocale;
    {
        const std::lock_guard lock(mutex);
        if (defaultLocale) return *defaultLocale;
    }
    JLocale found = FindDefault();  // not under the lock: the UI thread may be asking for the same
    // Another thread may have stored its answer meanwhile. The first one stays, so that every
    // caller gets the same. If the search throws, nothing is stored and the next call searches
    // again.
    const std::lock_guard lock(mutex);
    if (!defaultLocale) defaultLocale = std::move(found);
    return *defaultLocale;
}

}  // namespace tarnwick::java::util
