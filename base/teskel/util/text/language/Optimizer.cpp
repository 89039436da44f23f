// Spares translators what follows from other texts, and what was translated for other games already.
#include "base/java/util/JLocale.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/PackWriter.h"
#include "base/teskel/util/text/language/Records.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

// "Gate 12" as the part that needs translating, and the rest.
struct NameElement {
    // Cuts from the end while it meets digits, signs or the numerals Ⅰ to Ⅹ: "Gate 12" gives "Gate
    // ", with its blank, and "12". A text made of nothing else leaves Text empty, and DeriveNames
    // skips it.
    explicit NameElement(const String& src) {
        int32_t length = src.Length();
        while (length > 0 && !IsLocalize(src[length - 1]))
            length--;
        Text = src.Substring(0, length);
        Footer = src.Substring(length);
    }
    static bool IsLocalize(char16_t c) {
        return c != u'+' && c != u'-' && !IsDigit(c) && (c < u'Ⅰ' || c > u'Ⅹ');
    }

    String Text, Footer;
};

int64_t LengthOf(const std::vector<String>& lines) {
    int64_t length = 0;
    for (const String& line : lines)
        length += line.Length();
    return length;
}

// Where the value of a header line stands; an empty range at -1 without such a line.
std::pair<int32_t, int32_t> FindValue(const String& text, const String& key) {
    const int32_t at = text.IndexOf(key);
    if (at < 0) return {-1, 0};
    Scanner scanner(text.Substring(at + key.Length()));
    scanner.Accept(u"\"");
    if (!scanner.Accept(u",")) return {-1, 0};
    scanner.Accept(u"\"");
    // What the scanner has left tells how far it came. In "@title","English" the key is found at
    // 1, the closing quote, the comma and the opening quote are taken, and the value starts at 10
    // with length 7. The quotes are optional, so @title,English works too.
    const int32_t start = text.Length() - scanner.Rest().Length();
    return {start, scanner.While([](char16_t c) { return c != u'"' && c != u'\n'; }).Length()};
}

String ValueOf(const String& text, const String& key) {
    const auto [start, length] = FindValue(text, key);
    return start < 0 ? String(u"") : text.Substring(start, length);
}

// The pack of each folder that fits the device best, in the archive's order.
std::vector<String> FindReferencePacks(const JarInflater& archive) {
    const java::util::JLocale locale = java::util::JLocale::GetDefault();
    const String lang = locale.GetLanguage().ToLower(), whole = lang + u"-" + locale.GetCountry().ToLower();
    struct Match {
        String Folder, File;
        int32_t Score;
    };
    std::vector<Match> matches;
    for (const String& file : archive.GetFiles()) {
        if (!file.Contains(u"/") || !file.EndsWith(u".csv")) continue;
        const String code = ValueOf(DecodeUtf8(archive.GetData(file)), u"@language").ToLower();
        // On a pt-BR device "pt-br" scores 2, "pt" scores 1 and "pt-pt" 0, as a code with another
        // country is no match.
        const Match match{file.Substring(0, file.LastIndexOf(u'/')), file,
                          code == whole  ? 2
                          : code == lang ? 1
                                         : 0};
        // A folder gets its place with its first match. A later file takes that place over if its
        // score is higher, so among equals the earlier one stays.
        const auto rival = std::ranges::find(matches, match.Folder, &Match::Folder);
        if (rival == matches.end() && match.Score > 0)
            matches.push_back(match);
        else if (rival != matches.end() && match.Score > rival->Score)
            *rival = match;
    }
    std::vector<String> files;
    for (const Match& match : matches)
        files.push_back(match.File);
    return files;
}

class Optimizer {
public:
    // Joins each translation with its source by id. A record that the template lacks keeps an
    // empty From, so DeriveNames passes it over and Lend finds nothing for it.
    Optimizer(const String& data, const String& templateSource) : records_(ReadLangPackRecords(data)) {
        const int32_t firstRecord = data.IndexOf(u"\n\"#");
        if (firstRecord < 0) throw FormatException(u"The pack has no texts.");
        header_ = data.Substring(0, firstRecord);
        const Records sources = ReadTemplate(templateSource).ById;
        for (auto& [id, record] : records_) {
            if (const auto source = sources.find(id); source != sources.end())
                record.File = source->second.File, record.From = source->second.From;
            before_ += LengthOf(record.To);
        }
    }

    // The records come in the order of their ids, and the first with a given Text becomes the
    // source of the later ones. It isn't derived itself, so following RefRecord once is enough in
    // Result. The pointers hold because records_ is a std::map that gets no new entries after the
    // constructor. This has to run before Borrow, or a record that is lent and then derived would
    // count twice in saved_.
    void DeriveNames() {
        std::map<String, const LangPackRecord*> firsts;  // by text without footer
        for (auto& [id, record] : records_) {
            if (record.From.size() != 1 || record.To.size() != 1) continue;
            const NameElement name(record.From[0]);
            if (name.Text.IsNullOrEmpty()) continue;
            const LangPackRecord* first = firsts.try_emplace(name.Text, &record).first->second;
            if (first == &record) continue;
            saved_ += LengthOf(record.To);
            record.To = {Derived(*first, name.Footer)};
            record.RefRecord = first;
        }
    }

    void Borrow(const JarInflater& archive, const String& file) {
        const String text = DecodeUtf8(archive.GetData(file));
        // Each key is searched anew, as the replacement before it may have moved the other values.
        // A line that the other pack lacks becomes empty here, and with several packs the values
        // of the last one remain.
        for (const String& key : {String(u"@title"), String(u"@language"), String(u"@author")}) {
            const auto [start, length] = FindValue(header_, key);
            if (start >= 0)
                header_ =
                    header_.Substring(0, start) + ValueOf(text, key) + header_.Substring(start + length);
        }
        // "game/texts_fr.csv" gives "fr". In a path without an underscore the rest still holds the
        // slash, so the test fails and fileFooter_ stays as it was.
        Scanner ending(file.Substring(file.LastIndexOf(u'_') + 1));
        const String letters = ending.While(IsLetter);
        if (!letters.IsNullOrEmpty() && ending.Rest() == u".csv") fileFooter_ = letters;

        const String folder = file.Substring(0, file.LastIndexOf(u'/') + 1);
        Lend(ReadTemplate(DecodeUtf8(archive.GetData(folder + kJapaneseTemplate))),
             ReadLangPackRecords(text));
    }

    Language::OptimizedPack Result(bool separate) const {
        PackWriter own, copied;
        for (const auto& [id, record] : records_) {
            // A derived record goes where its source goes, so that a reference and its target stay
            // in the same text.
            const bool lent = (record.RefRecord ? *record.RefRecord : record).RefOther;
            (separate && lent ? copied : own).Record(id, record.To);
        }
        Log::Info(u"言語パックの最適化:" + String::Of(before_) + u" => " + String::Of(before_ - saved_) +
                  u" 文字 (-" + String::Of(before_ == 0 ? 0 : saved_ * 100 / before_) + u"%)");
        // Without own records the header still goes out, while a copy without records is empty and
        // not a bare header.
        const String ownText = own.Text(), copyText = copied.Text();
        return {fileFooter_, ownText.IsNullOrEmpty() ? header_ : header_ + u"\n" + ownText,
                copyText.IsNullOrEmpty() ? copyText : header_ + u"\n" + copyText};
    }

private:
    // "Gate 1" with id 17, followed by "Gate 12", gives cut 1 and =MID(#00017,1,-1)&'12'; two
    // equal texts without a footer give =#00017. The cut is measured on the source text, so the
    // formula counts on a translation that ends in a footer of the same length. A footer consists
    // of digits, signs and numerals, so it can't close the single quotes early.
    static String Derived(const LangPackRecord& first, const String& footer) {
        const String key = PackWriter::Key(first.Id);
        const int32_t cut = NameElement(first.From[0]).Footer.Length();
        if (cut == 0 && footer.IsNullOrEmpty()) return u"=" + key;
        return u"=MID(" + key + u",1" + (cut == 0 ? String(u"") : u",-" + String::Of(cut)) + u")&'" + footer +
               u"'";
    }

    void Lend(const Template& sources, const Records& translations) {
        const auto isExpression = [](const String& line) { return line.StartsWith(u"="); };
        std::map<std::pair<String, std::vector<String>>, std::vector<String>> known;  // by file and source
        // An expression refers to ids of its own pack, which may stand for other texts here, so it
        // isn't lent. Where a file has the same source twice, the first usable translation in the
        // template's order counts.
        for (const int32_t id : sources.Order) {
            const auto translation = translations.find(id);
            if (translation == translations.end() ||
                std::ranges::any_of(translation->second.To, isExpression))
                continue;
            known.try_emplace({sources.ById.at(id).File, sources.ById.at(id).From}, translation->second.To);
        }
        for (auto& [id, record] : records_) {
            const auto found = known.find({record.File, record.From});
            if (record.RefRecord || found == known.end()) continue;
            // A later pack may replace what an earlier one lent, but the saving counts once: after
            // the first loan, To no longer holds the text that had to be translated.
            if (!record.RefOther) saved_ += LengthOf(record.To);
            record.To = found->second;
            record.RefOther = true;
        }
    }

    Records records_;
    String header_, fileFooter_;
    int64_t before_ = 0, saved_ = 0;  // characters to translate
};

}  // namespace
}  // namespace language

Language::OptimizedPack Language::OptimizeLanguagePack(const String& data, const String& templateSource,
                                                       bool separate) {
    language::Optimizer optimizer(data, templateSource);
    optimizer.DeriveNames();
    // Without the archive the names are still derived. Where several packs know a text, the last
    // one's translation stays.
    if (const auto archive = language::OpenArchive(language::kPacksArchive)) {
        for (const String& file : language::FindReferencePacks(*archive))
            optimizer.Borrow(*archive, file);
    }
    return optimizer.Result(separate);
}

}  // namespace tarnwick::velto::teskel::util
