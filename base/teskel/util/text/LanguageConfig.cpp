/*
 * Parses the language settings into a list and answers questions about one language from it. Load
 * tracks the section it is in and hands each line to ReadSetting; in a language section, a code
 * opens an entry and the lines after it fill in the last one. GetLanguageSettings looks an entry
 * up and turns to the global flag and EditionDefaults for what is unset. The edition in Config
 * matters both while loading and while asking.
 */
#include "base/teskel/util/text/LanguageConfig.h"

#include <optional>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/StringUtil.h"
#include "base/teskel/util/text/language/Scanner.h"

namespace tarnwick::velto::teskel::util {

using common::cfg::Config;
using language::Scanner;

namespace {

constexpr int32_t kUnset = -1;
constexpr int32_t kPriorityStep = 100;  // leaves room for the order of the file
constexpr int32_t kFirst = 200, kSecond = 100;

// Whatever is neither Japanese nor English counts as "mu", an unset edition included.
String EditionTag() {
    if (Config::LANGUAGE == Language::JAPANESE) return u"ja";
    return Config::LANGUAGE == Language::ENGLISH ? String(u"en") : String(u"mu");
}

struct Header {
    String Name;  // "config", "global" or "language"
    String Tag;   // empty: for every edition
};

// What may stand between "settings" and the bracket: one character of any kind, then an edition.
std::optional<String> ReadTag(const String& rest) {
    // Every text ends with the empty tag, so it has to come last. "-en" gives "en", "-" gives the
    // empty tag, and "--en" is too long for either and gives nothing.
    for (const String& tag : {String(u"ja"), String(u"en"), String(u"mu"), String(u"")}) {
        if (rest.EndsWith(tag) && rest.Length() <= tag.Length() + 1) return tag;
    }
    return std::nullopt;
}

std::optional<Header> ReadHeader(const String& line) {
    Scanner scanner(line.ToLower());
    if (!scanner.Accept(u"[")) return std::nullopt;
    const String inside = scanner.Until(u']');
    if (inside.IsNull()) return std::nullopt;
    if (inside.Trim() == u"config") return Header{u"config", u""};
    for (const String& name : {String(u"global"), String(u"language")}) {
        Scanner words(inside.Trim());
        if (!words.Accept(name) || !words.SkipBlanks().Accept(u"settings")) continue;
        if (const auto tag = ReadTag(words.Rest().Trim())) return Header{name, *tag};
    }
    // A bracketed line that ends up here is then read as a setting. It has no key in front of the
    // bracket, so it is an error in a section that is read and passed over in a skipped one.
    return std::nullopt;
}

}  // namespace

void LanguageConfig::Load(const Bytes& src) {
    // Null keeps the settings of an earlier load.
    if (src.IsNull()) return;
    settings_.clear();
    flag_ = Empty;

    Section section = Section::Skipped;
    bool hadGlobal = false, hadLanguage = false;
    const auto enter = [&](const Header& header) {
        if (header.Name == u"config") return Section::Config;
        const bool global = header.Name == u"global";
        bool& had = global ? hadGlobal : hadLanguage;
        // A section without a tag is taken only when none of its kind was taken before; one with a
        // tag needs the right edition, whatever came before. In the English edition, a general
        // section followed by one for "en" are both read, but in the opposite order the general
        // one is skipped.
        if (header.Tag == u"" ? had : header.Tag != EditionTag()) return Section::Skipped;
        had = true;
        return global ? Section::Global : Section::Language;
    };

    int32_t number = 0;
    for (const String& untrimmed : StringUtil::GetString(src).Split(u'\n')) {
        if (untrimmed.IsNullOrEmpty()) continue;
        ++number;
        const String line = untrimmed.Trim();
        if (line.IsNullOrEmpty() || line.StartsWith(u";")) continue;
        if (const auto header = ReadHeader(line)) {
            section = enter(*header);
        } else if (section != Section::Skipped && !ReadSetting(section, line)) {
            throw Exception(u"Failed to load language setting.\r\n" + String::Of(number) + u":" +
                            line.Replace(u"\t", u" "));
        }
    }

    // Among equal priorities the earlier entry has to rank higher. Of three entries with priority
    // 1, the first ends at 103 and the last at 101. Up to 100 entries, this can't reach the next
    // priority.
    auto lead = static_cast<int32_t>(settings_.size());
    for (Settings& settings : settings_)
        settings.priority_ += lead--;
}

// False makes Load throw. An unknown key passes without effect; a line without a key or an equals
// sign is refused, as is a value that can't be read.
bool LanguageConfig::ReadSetting(Section section, const String& line) {
    Scanner scanner(line);
    const String key =
        scanner.While([](char16_t c) { return language::IsLetter(c) || language::IsDigit(c); }).ToLower();
    if (key.IsNullOrEmpty() || !scanner.SkipBlanks().Accept(u"=")) return false;
    const String value = scanner.Rest().Trim();
    if (section == Section::Config) return key != u"version" || TryReadInt(value, version_);
    if (section == Section::Global) return key != u"flag" || TryReadFlag(value, flag_);
    return ReadLanguageSetting(key, value);
}

bool LanguageConfig::ReadLanguageSetting(const String& key, const String& value) {
    if (key == u"code") {
        // An exclamation mark switches the language off: "fr!" becomes "fr" with Disable.
        settings_.emplace_back(value.Replace(u"!", u""), kUnset, value.Contains(u"!") ? Disable : Empty);
        return true;
    }
    int32_t number = 0;
    if (key == u"priority") {
        // Before the first code there is no entry to fill in, so the line is an error.
        if (settings_.empty() || !TryReadInt(value, number)) return false;
        settings_.back().priority_ = number * kPriorityStep;
    } else if (key == u"flag") {
        if (settings_.empty() || !TryReadFlag(value, number)) return false;
        int32_t& flag = settings_.back().flag_;
        // Empty has the bits of all flags, so it must be replaced and not combined. After "fr!",
        // the flag "switch" gives 4 | 1 = 5, and the language stays disabled.
        if (number != Empty) flag = flag == Empty ? number : flag | number;
    }
    return true;
}

bool LanguageConfig::TryReadInt(const String& value, int32_t& v) {
    const auto number = language::TryParseInt(value);
    v = number.value_or(kUnset);
    return number || value.Trim().IsNullOrEmpty();
}

bool LanguageConfig::TryReadFlag(const String& value, int32_t& v) {
    static const std::pair<String, Flag> kNames[] = {
        {u"switch", Switch}, {u"create", Create}, {u"disable", Disable}};
    // Named flags add up from 0: "switch | create" gives 3. The result is written even when a
    // later name is refused.
    v = value.Trim().IsNullOrEmpty() ? Empty : 0;
    for (const String& name : StringUtil::Split(value.ToLower(), u"|", true)) {
        const auto known = std::ranges::find(kNames, name, &std::pair<String, Flag>::first);
        if (known == std::end(kNames)) return false;
        v |= known->second;
    }
    return true;
}

LanguageConfig::Settings LanguageConfig::GetLanguageSettings(const String& code) const {
    Settings found(code, kUnset, Empty);
    const String whole = found.code_, lang = language::WithoutCountry(whole);
    // The bare language is looked for first, so that an entry for the country replaces it. The
    // result carries the code of the entry, which may be the shorter one.
    for (const String& wanted : {lang, whole}) {  // the last that fits holds
        for (const Settings& settings : settings_)
            if (settings.code_ == wanted) found = settings;
    }
    const Settings defaults = EditionDefaults(lang);
    if (found.priority_ == kUnset) found.priority_ = defaults.priority_;
    if (found.flag_ == Empty) found.flag_ = flag_ != Empty ? flag_ : defaults.flag_;
    return found;
}

LanguageConfig::Settings LanguageConfig::EditionDefaults(const String& lang) const {
    const bool anyLanguage = Config::LANGUAGE == kUnset && Config::LANG_EN_ENABLE;
    // For editions beyond these, no language has a priority or a flag of its own.
    if (Config::LANGUAGE < kUnset || Config::LANGUAGE > Language::ENGLISH) return {lang, 0, 0};

    const bool english = anyLanguage ? Language::English() : Config::LANGUAGE == Language::ENGLISH;
    const bool own = lang == (english ? String(u"en") : String(u"ja"));
    // With an archive, and outside the Japanese edition, the player may switch. In the English
    // edition "en" gets 200, "ja" 100 and a language such as "fr" 0.
    if (enable_ && (anyLanguage || english)) {
        const bool builtIn = lang == u"ja" || lang == u"en";
        return {lang, own ? kFirst : builtIn ? kSecond : 0, Switch | Create};
    }
    // Otherwise only the edition's own language is offered, and without the flag to switch.
    if (!own) return {lang, 0, Disable};
    return {lang, enable_ || anyLanguage ? kFirst : 0, 0};
}

}  // namespace tarnwick::velto::teskel::util
