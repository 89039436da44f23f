// What the game offers, and which of it is spoken first.
#include "base/R/Library/Veltolib.h"
#include "base/java/lang/JInteger.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/ActionReplay.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/Scanner.h"
#include "base/teskel/util/text/language/ShippedPacks.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

using common::cfg::Config;
using io::PlayerPrefs;
using java::util::JLocale;
using ui::IApplication;
using PackFiles = Language::PackFiles;

// Init adds the sweep of the translation cache under this address and InitStaticFields removes it
// by the same one, so both must name this very object.
constexpr char kCacheSweep = 0;  // its address names the handler

// Counts the entries that equal the code in small letters paired with false. With LANG_CN_ENABLE
// false, ZH-CN gives one hit and is off. Codes are compared whole, and one that isn't listed, such
// as en-US, is never off here.
bool IsSwitchedOff(const String& code) {
    const std::pair<String, bool> switches[] = {
        {u"zh-cn", Config::LANG_CN_ENABLE}, {u"zh-hk", Config::LANG_HK_ENABLE},
        {u"zh", Config::LANG_TW_ENABLE},    {u"th", Config::LANG_TH_ENABLE},
        {u"ko", Config::LANG_KR_ENABLE},    {u"fr", Config::LANG_FR_ENABLE},
        {u"de", Config::LANG_DE_ENABLE},    {u"it", Config::LANG_IT_ENABLE},
        {u"es", Config::LANG_ES_ENABLE},    {u"pt", Config::LANG_PT_ENABLE},
        {u"ru", Config::LANG_RU_ENABLE},    {u"ar", Config::LANG_AR_ENABLE},
        {u"hi", Config::LANG_HI_ENABLE},    {u"tr", Config::LANG_TR_ENABLE},
        {u"id", Config::LANG_ID_ENABLE},
    };
    return std::ranges::count(switches, std::pair(code.ToLower(), false)) > 0;
}

void ListPacks(State& state) {
    const auto archive = OpenArchive(kPacksArchive);
    if (archive && archive->Exist(u"config.inf")) state.Config.Load(archive->GetData(u"config.inf"));
    state.Config.enable_ = archive.has_value();
    // These two are listed before AddPacks runs. If that throws, they are still offered, but the
    // sorting and the removal of disabled languages below don't take place.
    state.Offered = {{u"日本語", Language::VELTO_JAPANESE, u"ja-JP"},
                     {u"English", Language::VELTO_ENGLISH, u"en-US"}};
    if (archive) AddPacks(*archive, state.Offered);

    const auto settings = [&](const PackFiles& pack) { return state.Config.GetLanguageSettings(pack.Code); };
    const auto disabled = [&](const PackFiles& pack) {
        return IsSwitchedOff(pack.Code) || settings(pack).Check(LanguageConfig::Disable);
    };
    // Highest priority first, and equals keep the order in which they were added: with 0, 0 and 5
    // the third moves to the front and the other two follow as before. The first place matters,
    // since Choose takes it when nothing fits the device.
    std::ranges::stable_sort(state.Offered, std::greater(),
                             [&](const PackFiles& pack) { return settings(pack).priority_; });
    // Copy before erasing, or Disabled would stay empty and StoredChoiceHolds would go on
    // accepting a language that is no longer offered.
    std::ranges::copy_if(state.Offered, std::back_inserter(state.Disabled), disabled);
    std::erase_if(state.Offered, disabled);
}

// If an archive is damaged, the game starts all the same, with the languages that were found before.
void FindLanguages(State& state) {
    try {
        ListPacks(state);
    } catch (const std::exception& error) {
        Log::Survived(u"the list of languages", error);
        if (Config::PRINT) {
            const auto dialog = New<ui::Dialog>(ui::Dialog::DIALOG_ERROR, u"error");
            dialog->SetText(String::FromUtf8(error.what()));
            dialog->Show();
            IApplication::Sleep(1000);
        }
    }
    for (const PackFiles& pack : state.Offered) {
        const LanguageConfig::Settings settings = state.Config.GetLanguageSettings(pack.Code);
        state.Config.switchable_ |= settings.Check(LanguageConfig::Switch);
        state.Config.creatable_ |= settings.Check(LanguageConfig::Create);
    }
}

// Each line gives a file name and the decimal codes of its two separators: Menu,10,9 becomes menu
// with line feed and tab. A later line for the same name replaces the earlier.
Formats ReadFormats() {
    Formats formats;
    for (Scanner lines(ReadAsset(kFormatsFile)); !lines.AtEnd();) {
        const String line = lines.Line();
        if (line.IsNullOrEmpty()) continue;
        const std::vector<String> fields = line.Split(u',');
        if (fields.size() < 3) throw Exception(u"language_pack_format.txt の解析に失敗");
        const auto code = [](const String& n) {
            return static_cast<char16_t>(java::lang::JInteger::ParseInt(n));
        };
        formats[fields[0].ToLower()] = {code(fields[1]), code(fields[2])};
    }
    return formats;
}

// If a language was only taken because the device's language wasn't there, the search is repeated, because an
// update may have brought it. The same happens if the stored language couldn't be loaded, which leaves an
// empty choice.
bool StoredChoiceHolds(const State& state, const JLocale& locale) {
    const String stored = PlayerPrefs::GetString(Language::PREF_LANG_PACK);
    const bool makeshift = stored.IsNullOrEmpty() ||
                           (stored.StartsWith(u"*") && PlayerPrefs::GetInt(Language::PREF_LANG_MATCH) == 0 &&
                            PlayerPrefs::GetInt(Language::PREF_USER_CHANGED) != 1);
    // Unless switchable_ is set, nothing stored holds and every start chooses anew. A changed
    // device locale or a language that has since been disabled has the same effect.
    return state.Config.switchable_ && !makeshift &&
           PlayerPrefs::GetString(Language::PREF_LAST_LOCALE) == locale.ToString() &&
           std::ranges::count(state.Disabled, stored, &PackFiles::Files) == 0;
}

// Looks for language and country first and falls back to the language alone, so de-AT is content
// with de-DE. The loop goes on to the end, so of several packs that fit equally the last one
// counts. Null means no match. The result points into packs, which must outlive it.
const PackFiles* MatchOf(const JLocale& locale, const std::vector<PackFiles>& packs) {
    const String lang = locale.GetLanguage().ToLower();
    String country = locale.GetCountry().ToLower();
    if (lang == u"zh" && country == u"sg") country = u"ch";
    if (lang == u"zh" && (country == u"hk" || country == u"mo")) country = u"tw";
    if (lang == u"ja" && Config::LANGUAGE == Language::ENGLISH) return nullptr;

    const PackFiles *exact = nullptr, *near = nullptr;
    for (const PackFiles& pack : packs) {
        const String code = pack.Code.ToLower();
        if (code == lang + u"-" + country) exact = &pack;
        if (WithoutCountry(code) == lang) near = &pack;
    }
    return exact ? exact : near;
}

String Choose(const State& state, const JLocale& locale) {
    if (PlayerPrefs::HasKey(Language::PREF_LANG_PACK) && !StoredChoiceHolds(state, locale)) {
        Log::Info(u"PlayerPrefs.DeleteKey(PREF_LANG_PACK)");
        PlayerPrefs::DeleteKey(Language::PREF_LANG_PACK);
    }
    // Only now, after StoredChoiceHolds has compared the old value. Written earlier, a change of
    // the device's language would go unnoticed.
    PlayerPrefs::SetString(Language::PREF_LAST_LOCALE, locale.ToString());
    if (!PlayerPrefs::HasKey(Language::PREF_LANG_PACK)) {
        const PackFiles* match = MatchOf(locale, state.Offered);
        // 0 is what lets the next start treat the choice as makeshift and search again.
        PlayerPrefs::SetInt(Language::PREF_LANG_MATCH, match ? 1 : 0);
        if (!state.Offered.empty())
            PlayerPrefs::SetString(Language::PREF_LANG_PACK, (match ? *match : state.Offered[0]).Files);
    }
    return PlayerPrefs::GetString(Language::PREF_LANG_PACK);
}

bool IsEmulated(const String& device) {
    return Config::TESKEL_EDITOR && IApplication::RunOnUiThread([&] {
               return String::FromUtf8(host::Preferences::Main().GetText("JOYSTICK_EMULATION")).ToLower() ==
                      device;
           });
}

int32_t OfferedCount() {
    return static_cast<int32_t>(State::InUse()->Offered.size());
}

}  // namespace
}  // namespace language

using common::cfg::Config;
using io::PlayerPrefs;
using language::State;
using ui::IApplication;

void Language::Init() {
    Init(java::util::JLocale::GetDefault());
}

// Works in steps that need each other: the first change publishes the languages and formats,
// Choose picks from them, and SetLanguagePack loads the pick. Initialized stays false until the
// very end, so that StoreChoice doesn't take the start's own choice for the player's and a shipped
// pack that fails brings up no dialog.
void Language::Init(const java::util::JLocale& device) {
    SetUseResourceLanguage(true);
    if (Config::MULTIPLE_PACKAGE) InitStaticFields();
    State::Change([&](State& state) {
        state.Initialized = false;
        if (state.BaseLanguage == State::kNone) state.BaseLanguage = BaseNumber(device);
        if (state.Offered.empty()) language::FindLanguages(state);
        state.DataFormats = language::ReadFormats();
    });

    const auto found = State::InUse();
    // The first call needn't save, as Choose has stored the name already. If it fails, null loads
    // no pack, and saving it replaces the name that failed.
    if (!SetLanguagePack(language::Choose(*found, device), nullptr, false))
        SetLanguagePack(nullptr, nullptr, true);

    if (IApplication* app = IApplication::GetCurrentApp())
        app->AddUpdatedEvent(&language::kCacheSweep, RemoveExpiredTranslateCache);
    CheckNewLanguage();
    if ((Config::DEBUG || ui::ActionReplay::Mode() != ui::ActionReplay::Modes::None) &&
        host::Preferences::Main().GetText("DEVCMD_FORCE_TRANSLATION") == "on")
        StartForceTranslation();
    State::Change([](State& state) { state.Initialized = true; });
}

// The fresh State also loses the method given to RegistTranslateTable, which has to be registered
// again.
void Language::InitStaticFields() {
    State::Change([](State& state) { state = {}; });
    ui::Font::SetScale(100);
    ui::Font::SetOffset(0);
    if (IApplication* app = IApplication::GetCurrentApp()) app->RemoveUpdatedEvent(&language::kCacheSweep);
}

std::vector<Language::PackFiles> Language::GetSystemLanguagePackFiles() {
    return State::InUse()->Offered;
}

LanguageConfig::Settings Language::GetSettings() {
    // The pointer is copied, because GetLanguageCode may ask for the state again, and the
    // reference from InUse is only good until then.
    const auto state = State::InUse();
    return state->Config.GetLanguageSettings(GetLanguageCode());
}

bool Language::IsLanguageSwitch() {
    return GetSettings().Check(LanguageConfig::Switch);
}

bool Language::IsLanguageCreate() {
    return Config::DEBUG;
}

bool Language::IsJoystickEmulation() {
    return language::IsEmulated(u"joystick");
}

bool Language::IsKeyboardEmulation() {
    return language::IsEmulated(u"keyboard");
}

// ---- The mark for new languages

void Language::CheckNewLanguage() {
    if (newState_ != LANGUAGENEW_STATE_INIT) return;
    const bool never = !PlayerPrefs::HasKey(PREF_LANG_NEW);
    if (never) Log::Info(u"PlayerPrefs[PREF_LANG_NEW]    Not");
    // Only a larger number is news: 9 saved and 11 offered shows the mark, 9 and 9 doesn't, even
    // if one language has taken another's place.
    const bool news = never || PlayerPrefs::GetInt(PREF_LANG_NEW) < language::OfferedCount();
    newState_ = news ? LANGUAGENEW_STATE_DISP : LANGUAGENEW_STATE_NONE;
}

void Language::SaveNewLanguage() {
    newState_ = LANGUAGENEW_STATE_NONE;
    PlayerPrefs::SetInt(PREF_LANG_NEW, language::OfferedCount());
    PlayerPrefs::Save();
    Log::Info(u"SaveNewLanguage(" + String(PREF_LANG_NEW) + u", " + String::Of(language::OfferedCount()) +
              u")");
}

void Language::DeleteNewLanguage() {
    PlayerPrefs::DeleteKey(PREF_LANG_NEW);
    PlayerPrefs::Save();
}

// A yFrame or sebFrame of -1 takes the mark's own counter, which moves on with each call that
// draws. Frames 0 to 7 give a hop of 0 and frames 8 to 15 a hop of 1, so the text stands at y + 16
// and then at y + 15.
void Language::DrawNewLanguage(ui::Graphics& g, int32_t x, int32_t y, int32_t yFrame, int32_t sebFrame) {
    constexpr int32_t kFrames = 16, kBelow = 16, kFramesPerPixel = 8;
    constexpr float kScale = 0.75f;
    if (newState_ != LANGUAGENEW_STATE_DISP) return;
    newFrame_ = (newFrame_ + 1) % kFrames;
    const int32_t hop = (yFrame == -1 ? newFrame_ : yFrame) / kFramesPerPixel;
    R::Library::Veltolib::DrawNewText(g, static_cast<float>(x) - 0.5f, static_cast<float>(y + kBelow - hop),
                                      sebFrame == -1 ? newFrame_ : sebFrame, kScale);
}

}  // namespace tarnwick::velto::teskel::util
