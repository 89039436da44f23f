// Changing the language. The new one is made ready beside the old, and nothing is stored before it has
// loaded.
#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/analytics/AnalyticsTracker.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/ShippedPacks.h"
#include "base/teskel/util/text/language/Tables.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

using io::PlayerPrefs;
using io::Storage;

enum class Origin {
    BuiltIn,  // Japanese or English
    Shipped,  // a pack among the game's own; without a name, none
    Custom,   // the player's
};

// A name counts as shipped if it is empty or consists of one or two pack names with a comma
// between. Three names, or one that IsPackName refuses, make it the player's.
Origin OriginOf(const String& file) {
    if (file == Language::VELTO_JAPANESE || file == Language::VELTO_ENGLISH) return Origin::BuiltIn;
    if (file.IsNullOrEmpty()) return Origin::Shipped;
    const std::vector<String> names = file.Split(u',');
    return names.size() <= 2 && std::ranges::all_of(names, IsPackName) ? Origin::Shipped : Origin::Custom;
}

void CheckSize(int32_t bytes) {
    if (bytes > Language::kMaxPackBytes) throw FormatException(u"This is too large for a language pack.");
}

Bytes ReadCustomPack() {
    const Ref<Storage> files = Storage::Open(Storage::MEDIA_DATAFOLDER);
    // Asked before the file is read, so one that is too large never gets into memory.
    CheckSize(files->GetSize(Language::kCustomPackFile));
    return files->Read(Language::kCustomPackFile);
}

std::shared_ptr<LanguagePack> ReadShippedPack(const String& files) {
    const auto archive = OpenArchive(kPacksArchive);
    // Must not return null, since from ReadChosenPack that means no pack is wanted.
    if (!archive) throw IOException(String(kPacksArchive) + u" is missing.");
    return ReadPack(*archive, files);
}

// Null when no pack is wanted.
std::shared_ptr<LanguagePack> ReadChosenPack(const String& file, const Bytes& data) {
    const Origin origin = OriginOf(file);
    // Given data counts even without a name.
    if (origin == Origin::BuiltIn || (data.IsNull() && file.IsNullOrEmpty())) return nullptr;
    if (origin == Origin::Custom) {
        CheckSize(data.Length());
        if (Language::GetLanguagePackInfo(data).Code.IsNullOrEmpty())
            throw FormatException(u"This is not a language pack: it does not begin with @language.");
        return std::make_shared<LanguagePack>(data, nullptr);
    }
    const auto pack = data.IsNull() ? ReadShippedPack(file) : std::make_shared<LanguagePack>(data, nullptr);
    if (const String title = Language::GetTitle(pack->Code); !title.IsNull()) pack->Title = title;
    pack->Author = u"Veltosoft";
    return pack;
}

// Every pack builds on the English.
void ChooseNumber(State& state, const String& file) {
    // Cleared first, so that a choice which agrees with the base leaves nothing behind. Where
    // Japanese() is true, English or the name of a pack sets ENGLISH; an empty name sets nothing.
    state.PriorityLanguage = State::kNone;
    const bool japanese = file == Language::VELTO_JAPANESE || (file.IsNullOrEmpty() && Language::Japanese());
    if (japanese != Language::Japanese())
        state.PriorityLanguage = japanese ? Language::JAPANESE : Language::ENGLISH;
}

void ApplyFontScale() {
    const auto& pack = State::InUse()->Pack;
    ui::Font::SetScale(pack ? pack->Scale : 100);
    ui::Font::SetOffset(0);
}

// Fills the draft in the order in which the steps rely on each other: the name and the number,
// then the pack, its scale and last the tables, which are read through the pack. It runs inside
// State::Change, so an error at any step drops the whole draft.
void LoadLanguagePack(State& state, const String& file, const Bytes& data) {
    state.File = file;
    state.Pack = nullptr;
    // LoadPlainTables leaves a table alone when its file is missing, so without this the old
    // language's texts would remain.
    state.Texts.clear(), state.SoftLabels.clear(), state.Defines.clear();
    if (!file.IsNull()) ChooseNumber(state, file);
    if (file == Language::VELTO_ENGLISH && state.TranslateTableMethod) state.TranslateTableMethod();

    const std::shared_ptr<LanguagePack> pack = ReadChosenPack(file, data);
    ApplyFontScale();  // the full one, for measuring
    state.Pack = pack;
    if (pack) pack->ChooseScale();
    // The built-in languages also serve programs that run without the game's content.
    if (auto tables = OpenArchive(kTablesArchive)) {
        // For a custom name pack can't be null here: ReadChosenPack has either returned one or
        // thrown.
        if (OriginOf(file) == Origin::Custom) pack->CheckAgainst(*tables, state.DataFormats);
        LoadPlainTables(*tables, state);
    } else if (pack) {
        throw IOException(String(kTablesArchive) + u" is missing.");
    }
    Language::MakeBuiltInMultiLangTable();
}

void StoreChoice(const State& state, const Bytes& newData, bool save) {
    // newData is null when the pack came from the stored file, which then needn't be written
    // again. The file goes first: if writing it fails, the preferences still name the old choice.
    if (save && OriginOf(state.File) == Origin::Custom) {
        if (!newData.IsNull()) Storage::Write(Storage::MEDIA_DATAFOLDER, Language::kCustomPackFile, newData);
        PlayerPrefs::SetString(Language::PREF_CUSTOM_LANG_LOCATION, state.File);
    }
    if (save) PlayerPrefs::SetString(Language::PREF_LANG_PACK, state.File);
    // Init keeps Initialized false while it loads, so only later calls with a name count as the
    // player's choice.
    const bool byPlayer = state.Initialized && !state.File.IsNull();
    if (byPlayer) PlayerPrefs::SetInt(Language::PREF_USER_CHANGED, 1);
    if (save || byPlayer) PlayerPrefs::Save();
}

void TellPlayer(const std::exception& error) {
    const String message = String::FromUtf8(error.what()).Trim();
    const auto dialog = New<ui::Dialog>(ui::Dialog::DIALOG_INFO, u"Error");
    dialog->SetText(message.IsNullOrEmpty() ? String(u"An error has occurred.") : message);
    dialog->Show();
}

}  // namespace
}  // namespace language

using language::Origin;
using language::State;

bool Language::SetLanguagePack(const String& file, const Bytes& data, bool save) {
    Log::Info(u"SetLanguagePack[" + (file.IsNull() ? String(u"null") : file) + u"]");
    const Origin origin = language::OriginOf(file);
    try {
        // Runs when the try block is left, after State::Change has published or dropped the draft
        // and before the catch. So the font scale fits whichever pack is then in use.
        const Finally fonts(language::ApplyFontScale);
        const Bytes text = origin == Origin::Custom && data.IsNull() ? language::ReadCustomPack() : data;
        // Without a stored file nothing changes, and no dialog says so.
        if (origin == Origin::Custom && text.IsNull()) return false;
        State::Change([&](State& state) {
            language::LoadLanguagePack(state, file, text);
            language::StoreChoice(state, data, save);
        });
    } catch (const std::exception& error) {
        // An error in a built-in language goes on to the caller. For the others the answer is
        // false and the old state stays in use.
        if (origin == Origin::BuiltIn) throw;
        Log::Info(error);
        // At the start the game just goes on in another language. But a player who has chosen one must be
        // told why nothing happens.
        if (origin == Origin::Custom || State::InUse()->Initialized) language::TellPlayer(error);
        return false;
    }
    analytics::AnalyticsTracker::TrackPageView(false, common::cfg::Config::ANALYTICS_ID, {GetLanguageCode()});
    if (save) analytics::AnalyticsTracker::DispatchPageView();
    return true;
}

String Language::GetLanguagePackFile() {
    return State::InUse()->File;
}

String Language::GetCustomLanguagePackLocation() {
    return io::PlayerPrefs::HasKey(PREF_CUSTOM_LANG_LOCATION)
               ? io::PlayerPrefs::GetString(PREF_CUSTOM_LANG_LOCATION)
               : nullptr;
}

Language::LanguagePackInfo Language::GetLanguagePackInfo(const Bytes& data) {
    using namespace language;
    LanguagePackInfo info;
    if (data.IsNull()) return info;
    // Quotes go together with the blanks around them, but a half without quotes keeps its blanks.
    const auto plain = [](const String& half) {
        const String inside = Unquoted(half.Trim());
        return inside == half.Trim() ? half : inside;
    };
    const auto inVersion = [](char16_t c) { return IsDigit(c) || c == u'.'; };
    // Reads only the head: the first line whose key doesn't begin with @, even an empty one, ends
    // it. Keys are compared in small letters, and a repeated key replaces the earlier value.
    for (Scanner lines(DecodeUtf8(data)); !lines.AtEnd();) {
        Scanner line(lines.Line());
        const String first = line.Until(u',');
        const String key = first.IsNull() ? String(u"") : plain(first).Trim().ToLower();
        if (!key.StartsWith(u"@")) break;
        const String value = plain(line.Rest());
        if (key == u"@title") info.Title = value;
        if (key == u"@language") info.Code = LanguageCode(value);
        if (key == u"@scale") info.Scale = value;
        if (key == u"@appli") info.Appli = value;
        if (key == u"@author") info.Author = value;
        if (key == u"@version") {
            // v1.2b gives 1.2: the start is the first digit or point, the end the first character
            // that is neither. Without a digit or point the version is empty.
            const auto start = std::ranges::find_if(value.View(), inVersion) - value.View().begin();
            info.Version = Scanner(value.Substring(static_cast<int32_t>(start))).While(inVersion);
        }
    }
    if (const String title = info.Code.IsNull() ? String() : GetTitle(info.Code); !title.IsNull())
        info.Title = title;
    return info;
}

Language::LanguagePackInfo Language::GetCustomLanguagePackInfo() {
    const Bytes data = language::ReadCustomPack();
    if (data.IsNull()) throw IOException(String(kCustomPackFile) + u" is missing.");
    return GetLanguagePackInfo(data);
}

}  // namespace tarnwick::velto::teskel::util
