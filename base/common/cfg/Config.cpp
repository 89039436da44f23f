/*
 * Turns the list in Settings.def into static variables and into a table that finds them by name,
 * so that start-up can lay values over the defaults. Create() applies the game's values, then the
 * settings file, then what holds for the editor and for debug builds; where two sources set the
 * same variable, the later one wins. Init() derives addresses from the result and so has to follow
 * Create(). The game's own values are only borrowed through a pointer, which later lookups by name
 * still read.
 */
#include "base/common/cfg/Config.h"

#include <algorithm>
#include <ctime>
#include <variant>

#include "base/TypeInfo.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/ui/app/ApplicationManager.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/ActionReplay.h"
#include "base/teskel/util/text/Language.h"
#include "host/Clock.h"
#include "host/device/Device.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::common::cfg {

using java::lang::JInteger;
using teskel::ui::ActionReplay;
using teskel::ui::ApplicationManager;
using teskel::ui::IApplication;
using teskel::util::Language;

// constinit demands a constant default, so the settings already hold their values when the
// constructors of other static objects run.
#define SETTING(Type, Name, Default) constinit Type Config::Name = Default;
#include "base/common/cfg/Settings.def"

namespace {

// Ties a name to the address of its Config variable. Set() is const because it changes that
// variable and not the entry; a setting of a type outside the variant doesn't compile.
struct Setting {
    String Name;
    std::variant<int32_t*, bool*, String*> At;
    bool OfRoot;  // a contained application can't change it

    Value Get() const {
        return std::visit([](auto* at) { return Value(*at); }, At);
    }
    void Set(const Value& value) const {
        std::visit([&]<class T>(T* at) { *at = Convert<T>(value); }, At);
    }

private:
    template <class T>
    T Convert(const Value& value) const {
        // A null text becomes none inside a Value, so none has to be accepted for texts; otherwise
        // the result of Get() could not always be given back to Set().
        if (std::is_same_v<T, String> && value.IsNone()) return T();
        // The type must match exactly: an int64_t 1 or a bool is refused for an int32_t setting,
        // with no conversion.
        if (!value.Is<T>()) throw ArgumentException(u"the setting " + Name + u" is of another type");
        return value.As<T>();
    }
};

const std::vector<Setting>& Settings() {
    // Built once, at the first call, and never changed afterwards, so the pointers that Find()
    // returns stay valid.
    static const std::vector<Setting> settings = {
#define SETTING(Type, Name, Default) {String::FromUtf8(#Name), &Config::Name, false},
#define ROOT_SETTING(Type, Name, Default) {String::FromUtf8(#Name), &Config::Name, true},
#include "base/common/cfg/Settings.def"
    };
    return settings;
}

const Setting* Find(const String& name) {
    const auto found = std::find_if(Settings().begin(), Settings().end(),
                                    [&](const Setting& setting) { return setting.Name == name; });
    return found != Settings().end() ? &*found : nullptr;
}

// Not owned: the list given to Create() must outlive each later call of IsGameValue() and
// GameValue().
const Config::GameValues* gameValues = nullptr;

const Value* FindGameValue(const String& name) {
    if (!gameValues) return nullptr;
    // With duplicate names the first one counts.
    const auto found = std::find_if(gameValues->begin(), gameValues->end(),
                                    [&](const auto& value) { return value.first == name; });
    return found != gameValues->end() ? &found->second : nullptr;
}

// The value that a line of the settings file means for a setting, as `basetool config` prints it.
Value Parse(const Setting& setting, const String& text) {
    // The present value decides how the text is read. A text setting that is null now shows up as
    // none, which is why texts are recognised by being neither int32_t nor bool. "TRUE" gives true
    // for a bool, and "null" gives a null text.
    const Value present = setting.Get();
    if (present.Is<int32_t>()) return JInteger::ParseInt(text);
    if (!present.Is<bool>()) return text == u"null" ? Value() : Value(text);
    const String word = text.ToLower();
    if (word != u"true" && word != u"false") throw FormatException(text + u" is neither true nor false");
    return word == u"true";
}

// What is set without building the game anew: hosts and keys. Lines "NAME = value"; "#" begins a remark.
void ReadSettingsFile() {
    const auto file = host::Assets::Read("settings.txt");
    if (!file) return;
    for (const String& line : String::FromUtf8(std::string(file->begin(), file->end())).Split(u'\n')) {
        // Only the first "=" divides the line, so "NAME = a=b" sets "a=b". Lines without "=" are
        // passed over silently, and a remark needs its "#" in the very first column.
        const int32_t equals = line.IndexOf(u'=');
        if (equals < 0 || line.StartsWith(u"#")) continue;
        const String name = line.Substring(0, equals).Trim();
        const Setting* setting = Find(name);
        // A misspelt name stops start-up instead of being ignored; the lines before it have
        // already taken effect.
        if (!setting) throw ArgumentException(u"settings.txt: there is no setting " + name);
        try {
            setting->Set(Parse(*setting, line.Substring(equals + 1).Trim()));
        } catch (const FormatException& error) {
            // Thrown anew so that the message names the setting as well as the bad text.
            throw FormatException(u"settings.txt: " + name + u": " + error.Message());
        }
    }
}

// Such as "26/1/21 18:16", in the time of the developer's machine.
String BuildTime() {
    const std::time_t now = host::Clock::UtcMillis() / 1000;
    std::tm local{};
    localtime_r(&now, &local);
    char minute[16];
    std::strftime(minute, sizeof minute, " %H:%M", &local);
    // tm_year counts from 1900 and tm_mon from 0: 2026 is stored as 126, which gives 26, and
    // January as 0, which gives 1. Month and day get no leading zero.
    return String::Of(local.tm_year % 100) + u"/" + String::Of(local.tm_mon + 1) + u"/" +
           String::Of(local.tm_mday) + String::FromUtf8(minute);
}

// What holds only inside the engine's editor.
void CreateInEditor() {
    const std::string language = host::Preferences::Main().GetText("BUILD_EMULATION");
    if (language == "mu") Config::LANGUAGE = -1;
    if (language == "ja") Config::LANGUAGE = 0;
    if (language == "en") Config::LANGUAGE = 1;
    // A timestamp that the game or the settings file has supplied is kept.
    if (Config::BUILD_TIMESTAMP.IsNullOrEmpty()) Config::BUILD_TIMESTAMP = BuildTime();
    // Create() passes over APPLI_TYPE in its loop, so this is where the game's value for it takes
    // effect.
    if (const Value* kind = FindGameValue(u"APPLI_TYPE")) Find(u"APPLI_TYPE")->Set(*kind);
}

void OfferAllLanguages() {
    for (const Setting& setting : Settings()) {
        // The underscore matters: LANGUAGE, which is a number, doesn't match, and Set() would
        // throw on it.
        if (setting.Name.StartsWith(u"LANG_")) setting.Set(true);
    }
}

// Scheme and host of an address, with a "/" behind them.
String SiteOf(const String& address) {
    const int32_t scheme = address.IndexOf(u"://");
    const int32_t path = scheme < 0 ? -1 : address.IndexOf(u'/', scheme + 3);
    return path < 0 ? address + u"/" : address.Substring(0, path + 1);
}

String PortalPage() {
    return u"https://" + String(Config::DEBUG ? u"stg" : u"www") + u"." + Config::PORTAL_HOST +
           u"/cs/cpsite.html?id=" + (Config::DEBUG ? Config::PORTAL_SITE_ID_DEV : Config::PORTAL_SITE_ID);
}

// The maker's page about the game.
String SitePage(const String& otherwise) {
    const String language = Language::JapanesePackage() ? String(u"") : String(u"en/");
    const String query = u"?pid=" + String::Of(Config::PID) + u"&from=on50";
    // BUILD_TYPE matters only for Android, where the shop's folder comes before the language:
    // "/android/amazon/en/" and then the query. Kinds without a page of their own keep the address
    // passed in.
    switch (Config::APPLI_TYPE) {
        case Config::APPLITYPE_ANDROID: {
            if (Config::BUILD_TYPE == Config::BUILDTYPE_SUGO) return PortalPage();
            String page = Config::WEB_ROOT + u"/android/";
            if (Config::BUILD_TYPE == Config::BUILDTYPE_AMAZON) page = page + u"amazon/";
            if (Config::BUILD_TYPE == Config::BUILDTYPE_AU) page = page + u"au/";
            return page + language + query;
        }
        case Config::APPLITYPE_IPHONE:
            return Config::WEB_ROOT + u"/iphone/" + language + query;
        case Config::APPLITYPE_STEAM:
            return Config::STORE_PAGE;
        default:
            return otherwise;
    }
}

bool IsStoreApplication() {
    // Relies on Android, iPhone and Steam having neighbouring numbers, 2 to 4; a new kind must be
    // numbered with this range in mind.
    return Config::APPLI_TYPE >= Config::APPLITYPE_ANDROID && Config::APPLI_TYPE <= Config::APPLITYPE_STEAM;
}

// The addresses that stand beside the program's package. Without a package there are none.
void InitPackageAddresses(const String& package) {
    const String pid = String::Of(Config::PID);
    // The last slash is kept: "a/b/c.jar" gives "a/b/". Android finds the scripts there, the other
    // kinds in "a/b/../../cgi/".
    const String folder = package.Substring(0, package.LastIndexOf(u'/') + 1);
    const bool besideScripts = Config::APPLI_TYPE == Config::APPLITYPE_ANDROID;
    const String scripts = besideScripts ? folder : folder + u"../../cgi/";
    // Starts with "&" although it directly follows the "?" of the script names, which gives
    // "regist.php?&pid=7".
    const String query = u"&pid=" + pid;
    Config::URL_PACKAGE = package;
    Config::URL_REGIST = scripts + u"regist.php?" + query;
    Config::URL_RANKING = scripts + u"ranking.php?" + query;
    Config::URL_REGIST_SCORE = scripts + u"regist_score.php?" + query;
    Config::URL_GET_SCORE = scripts + u"get_score.php?" + query;
    Config::URL_DATA = folder + u"903/";
    Config::URL_SP = folder + u"save.php?" + query;
    Config::URL_PHP = folder + u"php/";
    Config::URL_SITE = SiteOf(package) + u"?&from=gm" + pid;
}

}  // namespace

void Config::Create(const GameValues* game) {
    // Stored before anything else, since CreateInEditor() already looks values up through it. A
    // null list also clears the earlier one, and then nothing below runs.
    gameValues = game;
    if (!game) return;
    USE_FORMEDITOR = Types::Find(u"MyFormEditor.Random") != nullptr;
    for (const auto& [name, value] : *game) {
        const Setting* setting = Find(name);
        if (!setting || name == u"APPLI_TYPE") continue;  // the kind of application holds only in the editor
        // A contained application leaves these as they are, without an error.
        if (setting->OfRoot && !ApplicationManager::IsRootApplication()) continue;
        setting->Set(value);
    }
    // Placed after the loop so that the boot flag overrides whatever a contained game declares for
    // ADMOB_ENABLE.
    if (!ApplicationManager::IsRootApplication())
        ADMOB_ENABLE = HasFlag(ApplicationManager::BootFlag(), teskel::ui::BootFlags::AdMob);
    // Read before the two tests below, so a line in the file can itself switch TESKEL_EDITOR or
    // DEBUG.
    ReadSettingsFile();
    if (TESKEL_EDITOR) CreateInEditor();
    if (DEBUG) OfferAllLanguages();
}

void Config::Init(const String& sourceUrl) {
    const String ownPackage = WEB_ROOT + u"/Qm3vX8rd/gm" + String::Of(PID) + u"/" + APPLI_NAME + u".jar";
    // Store applications ignore sourceUrl and use the address built from WEB_ROOT, PID and
    // APPLI_NAME.
    const String package = IsStoreApplication() ? ownPackage : sourceUrl;
    if (!package.IsNullOrEmpty()) InitPackageAddresses(package);
    // Has to come after the package addresses: SitePage() hands back the URL_SITE set there when
    // the kind of application has no page of its own.
    URL_SITE = SitePage(URL_SITE);
    URL_REVIEW = REVIEW_ROOT + u"/?gid=" + String::Of(PID) + u"&action=write-review";

    const String account =
        DEBUG || ActionReplay::Mode() != ActionReplay::Modes::None ? ACCOUNT_HOST_DEV : ACCOUNT_HOST;
    VELTO_ACOUNT_SERVER = account + u"/web/";
    NUMB_SERVER = account + u"/ncmb/";
    VELTO_NOTIFICATION_SERVER =
        (DEBUG ? SERVICE_HOST_DEV : NOTIFICATION_HOST) + u"/android/notification/cgi/";

    if (BUILD_TYPE == BUILDTYPE_HATCH) GUI_INPUTPANEL = GUI_DIALOG = FORM_LANGUAGESELECT = true;
    if (IsConsole()) SCREEN_ROTATION = false;
}

bool Config::IsGameValue(const String& name) {
    return FindGameValue(name) != nullptr;
}

String Config::GameValue(const String& name) {
    const Value* value = FindGameValue(name);
    // Null means that the name isn't declared; a name declared with none gives the text "null".
    return value ? value->ToString() : nullptr;
}

Config::GameValues Config::All() {
    GameValues values;
    for (const Setting& setting : Settings())
        values.emplace_back(setting.Name, setting.Get());
    return values;
}

String Config::GetPlatform() {
    return IApplication::RunOnUiThread([] { return String::FromUtf8(host::Device::Current().Model()); });
}

bool Config::IsConsole() {
    return Platform() == Platforms::NSwitch || Platform() == Platforms::PS4 || Platform() == Platforms::x86;
}

String Config::ConvertExtension(const String& file) {
    return IsStoreApplication() ? file.Replace(u".gif", u".png").Replace(u".mld", u".ogg") : file;
}

String Config::GetConfigValue(const String& key) {
    const auto file = host::Files::Read(host::Files::DataFolder() + "/config.inf");
    if (!file) return nullptr;
    for (const String& line : String::FromUtf8(std::string(file->begin(), file->end())).Split(u'\n')) {
        const int32_t equals = line.IndexOf(u'=');
        // A matching line whose value is empty or contains anything but ASCII letters and digits
        // doesn't end the search: after "key = a-1", a later "key = a1" is still found.
        if (equals < 0 || line.Substring(0, equals).Trim() != key) continue;
        const String value = line.Substring(equals + 1).Trim();
        const auto isPlain = [](char16_t c) {
            return (c >= u'0' && c <= u'9') || (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z');
        };
        if (value.Length() > 0 && std::all_of(value.View().begin(), value.View().end(), isPlain))
            return value;
    }
    return nullptr;
}

}  // namespace tarnwick::velto::common::cfg
