// The pack that a translator starts from: every text of the game, in the best language at hand.
#include "base/java/lang/JInteger.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/StringUtil.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/LanguagePack.h"
#include "base/teskel/util/text/language/PackWriter.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

using common::cfg::Config;

// In the editor a developer can ask for the template of any language. Else empty.
String EmulatedCode() {
    if (!Config::TESKEL_EDITOR) return u"";
    return ui::IApplication::RunOnUiThread(
        [] { return String::FromUtf8(host::Preferences::Main().GetText("LANGUAGE_EMULATION")); });
}

String TitleOf(const String& emulated, bool japanese) {
    static const std::pair<String, String> kTitles[] = {
        {u"zh-cn", u"简体字"},         {u"zh-tw", u"繁體字"},
        {u"ko-kr", u"한국어"},         {u"th-th", u"ไทย"},
        {u"fr-fr", u"フランス語"},     {u"de-de", u"ドイツ語"},
        {u"it-it", u"イタリア語"},     {u"es-es", u"スペイント語"},
        {u"pt-br", u"ポルトガル語"},   {u"ru-ru", u"ロシア語"},
        {u"tr-tr", u"トルコ語"},       {u"hi-in", u"ヒンディ語"},
        {u"id-id", u"インドネシア語"},
    };
    for (const auto& [code, title] : kTitles)
        if (code == emulated.ToLower()) return title;
    // A code that isn't in the list gets the title of the template's own language.
    return japanese ? String(u"日本語") : String(u"English");
}

// The library translates these by itself.
bool IsOfManyLanguages(const String& text) {
    return std::ranges::any_of(BUILTIN_MULTI_LANG_TABLE(), [&](const auto& row) { return row[0] == text; });
}

// The loader puts them back.
String WithoutOuterPositionTags(String text) {
    // "<po=1><po=2>Hi</po></po>" becomes "Hi", while tags further in stay. An opening without ">"
    // yields an empty tag, which ends the first loop.
    const String end = u"</po>";
    while (!PositionTag(text).IsNullOrEmpty())
        text = text.Substring(PositionTag(text).Length());
    while (text.EndsWith(end))
        text = text.Substring(0, text.Length() - end.Length());
    return text;
}

class TemplateMaker {
public:
    // The initialiser of emulated_ has run before this body, so it can be tested here. Japanese
    // without an emulated language gets no pairs, and the library's texts then stay as the
    // template has them.
    explicit TemplateMaker(bool japanese)
        : japanese_(japanese), pack_(Config::DEBUG ? State::InUse()->Pack : nullptr) {
        if (!pack_ && !japanese) {
            pairs_ = Language::GetBuiltInLanguagePack(Language::GetLanguageCode(), false);
        } else if (!emulated_.IsNullOrEmpty()) {
            pairs_ = Language::GetBuiltInLanguagePack(emulated_, japanese);
        }
    }

    // One pass over the template, in which fromPack_ carries over from a record to its further
    // lines. The pass uses up pairs_ and adds to writer_, so one maker serves for one template.
    String Write(const String& templateSource, int32_t version) {
        WriteHeader(version);
        for (Scanner text(templateSource); !text.AtEnd();)
            WriteLine(ReadTemplateLine(text));
        return writer_.Text();
    }

    // Call it after Write, which sets anyFromPack_ for Suffix. A null footer asks for the maker's
    // own suffix, while an empty one means none. Characters other than ASCII letters, digits and
    // underscores drop out of the name.
    String FileName(const String& footer) const {
        const String suffix = footer.IsNull() ? Suffix() : footer;
        String name = Config::OUTPUT_CSV_NAME;
        if (!suffix.IsNullOrEmpty()) name = name + u"_" + suffix;
        return Only(name, [](char16_t c) { return IsLetter(c) || IsDigit(c) || c == u'_'; }) + u".csv";
    }

private:
    void WriteHeader(int32_t version) {
        const String ownCode = japanese_ ? String(u"ja-JP") : String(u"en-US"), warning = u" - Do not change";
        writer_.Header(u"@title", pack_ ? pack_->Title : TitleOf(emulated_, japanese_));
        writer_.Header(u"@language", pack_ ? pack_->Code : emulated_.IsNullOrEmpty() ? ownCode : emulated_);
        writer_.Header(u"@scale", u"auto");
        writer_.Header(u"@appli", String::Of(Config::PID) + warning);
        // Without the padding 1205 would read 12.5 instead of 12.05.
        writer_.Header(u"@version", String::Of(version / 100) + u"." +
                                        StringUtil::Format(version % 100, 2, u'0') + warning);
        writer_.Header(u"@author", u"veltosoft");
    }

    void WriteLine(const TemplateLine& line) {
        if (line.Id.IsNullOrEmpty()) {
            // A record from the pack has been written with all its lines, so the template's
            // further lines must not be added to it.
            if (const String text = TextOf(line); !fromPack_ && !text.IsNullOrEmpty())
                writer_.Continuation(text);
            return;
        }
        if (IsOfManyLanguages(line.Text)) return;
        const int32_t id = java::lang::JInteger::ParseInt(line.Id);
        fromPack_ = WriteFromPack(id);
        anyFromPack_ |= fromPack_;
        if (fromPack_) return;
        if (const String text = TextOf(line); !text.IsNullOrEmpty()) writer_.Record(id, {text});
    }

    // False makes WriteLine use the template's text: there is no pack, it lacks the id, or its
    // record has no translation.
    bool WriteFromPack(int32_t id) {
        if (!pack_ || !pack_->GetRecords().contains(id)) return false;
        std::vector<String> lines = pack_->GetRecords().at(id).To;
        // Folding doubled quotes first makes both forms come out alike: a"b and a""b each become
        // a""b.
        for (String& line : lines)
            line = line.Replace(u"\"\"", u"\"").Replace(u"\"", u"\"\"");
        if (!lines.empty()) writer_.Record(id, lines);
        return !lines.empty();
    }

    String TextOf(const TemplateLine& line) {
        String text = line.Text;
        // Pairs with the same source are used up in their order: of two for "Open", one library
        // record takes the first and the next record the second. When none is left, the template's
        // text stays. Tags and quotes come after this step, so a translation from the pairs is
        // treated like any other text.
        const auto known = std::ranges::find(pairs_, text, &Language::Pairs::value_type::first);
        if (line.File == kLibraryFile && known != pairs_.end()) {
            text = known->second;
            pairs_.erase(known);
        }
        return WithoutOuterPositionTags(text).Replace(u"\"", u"\"\"");
    }

    String Suffix() const {
        const String emulated = emulated_.ToLower();
        if (emulated == u"zh-cn") return u"sc";
        if (emulated == u"zh-tw") return u"tc";
        if (!emulated.IsNullOrEmpty()) return WithoutCountry(emulated);
        if (japanese_) return u"ja";
        // anyFromPack_ implies a pack, so the pointer is valid here. "pt-BR" becomes "pt_BR", as
        // FileName would drop the dash; null means no suffix.
        return anyFromPack_ && pack_->Code != u"en-US" ? pack_->Code.Replace(u"-", u"_") : nullptr;
    }

    const bool japanese_;
    const std::shared_ptr<const LanguagePack> pack_;  // the one in use, for a developer who goes on with it
    const String emulated_ = EmulatedCode();
    Language::Pairs pairs_;  // those that no record has taken yet
    PackWriter writer_;
    bool fromPack_ = false;  // the last record came from there, with all its lines
    bool anyFromPack_ = false;
};

}  // namespace
}  // namespace language

Language::PackTemplate Language::MakeLangPackTemplate(bool japanese, int32_t version, bool separate) {
    using namespace language;
    TemplateMaker maker(japanese);
    const String source = ReadNeededAsset(japanese ? String(kJapaneseTemplate) : String(kEnglishTemplate));
    OptimizedPack pack{.OriginalText = maker.Write(source, version)};
    // Stored before the optimising, so the full text is written even if that fails.
    io::Storage::Write(io::Storage::MEDIA_DATAFOLDER, kTextsFile, EncodeUtf8(pack.OriginalText));
    try {
        // A separate copy needs the Japanese template and no pack in use. If this throws outside
        // DEBUG, pack still holds the full text from above, which is then returned.
        pack = OptimizeLanguagePack(pack.OriginalText, source, separate && japanese && !State::InUse()->Pack);
    } catch (const std::exception&) {
        if (Config::DEBUG) throw;
    }
    const String file = maker.FileName(pack.FileFooter);
    Log::Info(u"OUTPUT_NAME    file[" + file + u"]");
    return {file, pack.OriginalText, pack.CopyText.IsNullOrEmpty() ? String() : pack.CopyText};
}

}  // namespace tarnwick::velto::teskel::util
