// Which language is spoken, and what follows from that.
#include "base/common/cfg/Config.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/util/text/language/LanguagePack.h"

namespace tarnwick::velto::teskel::util {

using common::cfg::Config;
using java::util::JLocale;
using language::State;

namespace {

// Without regard to case. Every text that is laid out asks this, so no text in small letters is made for it.
bool Begins(const String& code, std::u16string_view prefix) {
    // Only the code is put into small letters, so `prefix` has to come in them already. A code
    // shorter than the prefix is never equal to it.
    return std::ranges::equal(code.View().substr(0, prefix.size()), prefix, {}, ToLower);
}

bool CodeBeginsWithAny(std::initializer_list<std::u16string_view> prefixes) {
    const String code = Language::GetLanguageCode();
    return std::ranges::any_of(prefixes, [&](std::u16string_view prefix) { return Begins(code, prefix); });
}

}  // namespace

// The priority language beats the base language; only when neither is set do the configuration and
// the device decide.
int32_t Language::Get() {
    const State& state = *State::InUse();
    if (state.PriorityLanguage != State::kNone) return state.PriorityLanguage;
    return state.BaseLanguage != State::kNone ? state.BaseLanguage : BaseNumber(JLocale::GetDefault());
}

// A language fixed in the configuration beats the device. The device counts only where both
// switches are on, else the answer is Japanese.
int32_t Language::BaseNumber(const JLocale& device) {
    if (Config::LANGUAGE != State::kNone) return Config::LANGUAGE;
    return Config::LANG_EN_ENABLE && Config::TRANSLATE ? Get(device) : JAPANESE;
}

int32_t Language::Get(const JLocale& locale) {
    if (const int32_t chosen = State::InUse()->PriorityLanguage; chosen != State::kNone) return chosen;
    // There are just two answers here: a Korean device counts as ENGLISH.
    return locale == JLocale::JAPAN || locale == JLocale::JAPANESE ? JAPANESE : ENGLISH;
}

String Language::GetLanguageCode() {
    // The code of a pack goes before the number, so it can be ko while Get() answers ENGLISH.
    if (const auto& pack = State::InUse()->Pack; pack && !pack->Code.IsNullOrEmpty()) return pack->Code;
    return Japanese() ? String(u"ja-JP") : String(u"en-US");
}

Language::Languages Language::GetLanguage() {
    using enum Languages;
    static constexpr std::pair<std::u16string_view, Languages> kPrefixes[] = {
        {u"ja", Japanese}, {u"en", English}, {u"ko", Korean},  {u"th", Thai},       {u"fr", French},
        {u"de", German},   {u"it", Italian}, {u"es", Spanish}, {u"pt", Portuguese}, {u"ru", Russian},
        {u"ar", Arabic},   {u"hi", Hindi},   {u"tr", Turkish}, {u"id", Indonesia},
    };
    const String code = GetLanguageCode();
    for (const auto& [prefix, language] : kPrefixes)
        if (Begins(code, prefix)) return language;
    if (!Begins(code, u"zh")) return Other;
    // Codes such as zh-TW and zh-HK end here as TraditionalChinese.
    return code == u"zh-CN" ? Chinese : TraditionalChinese;
}

String Language::GetTitle(const String& code) {
    // The first prefix that fits wins, so the bare zh has to stand behind zh-cn, zh-sg and zh-hk.
    // A code like zh-tw gets as far as that row.
    static const std::pair<String, String> kTitles[] = {
        {u"ja", u"日本語"},        {u"zh-cn", u"中文(简体)"},
        {u"zh-sg", u"中文(简体)"}, {u"zh-hk", u"中文(香港繁體)"},
        {u"zh", u"中文(繁體)"},    {u"ko", u"한국어"},
    };
    const String small = code.ToLower();
    if (small == u"en" || small == u"en-us") return u"English";
    for (const auto& [prefix, title] : kTitles)
        if (small.StartsWith(prefix)) return title;
    // Reached by codes without a title, such as fr.
    return nullptr;
}

bool Language::IsJapaneseStyleCalendar() {
    return CodeBeginsWithAny({u"ja", u"zh", u"ko"});
}

bool Language::IsWakachiStyle() {
    // Unlike in the calendar's list, ko is missing here, since Korean puts spaces between words.
    return !CodeBeginsWithAny({u"ja", u"zh", u"th"});
}

bool Language::IsJapaneseStyleTextLayout() {
    return CodeBeginsWithAny({u"ja", u"zh", u"th", u"ar"});
}

bool Language::IsShortWords() {
    if (Japanese()) return true;
    const auto& pack = State::InUse()->Pack;
    return pack && pack->Scale >= 100;
}

bool Language::IsUSA() {
    // Without a pack, GetLanguageCode answers en-US for all that is not Japanese, and
    // TranslateEnable decides.
    return !Japanese() && GetLanguageCode() == u"en-US" && TranslateEnable();
}

bool Language::JapanesePackage() {
    // Two of the maker's products are not named like the others.
    constexpr int32_t kOneForAll = 122, kJapaneseOnly = 8;
    const String package = native::VeltoPlugin::GetPackageName();
    if (package.IsNull() || Config::PID == kOneForAll) return Japanese();
    const String name = package.ToLower();
    // The ending of the name goes before the product number: with en or enl the answer is false
    // even for kJapaneseOnly. That number only settles names with neither ending.
    if (name.EndsWith(u"ja") || name.EndsWith(u"jal")) return true;
    if (name.EndsWith(u"en") || name.EndsWith(u"enl")) return false;
    return Config::PID == kJapaneseOnly || Japanese();
}

String Language::GetFolder(int32_t language) {
    return language == JAPANESE ? String(u"Japanese.lproj") : String(u"English.lproj");
}

Array<String> Language::GetLanguagePackFolders() {
    const auto& pack = State::InUse()->Pack;
    // Null means that no pack is in use.
    return pack ? pack->Folders : nullptr;
}

}  // namespace tarnwick::velto::teskel::util
