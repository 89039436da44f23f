/*
 * Builds a language pack from its text and puts its translations into data files. The constructor
 * starts from the English template, reads the optional partial data and then the main data over
 * it, completes the header, and only then indexes the records by file, line and segment. That
 * index points into the template, so the records must stay as they are once it is made.
 * ConvertLanguagePack is the way in for a file that is being read, and Convert follows the index
 * to exchange its segments. ChooseScale is a separate step after loading.
 */
#include "base/teskel/util/text/language/LanguagePack.h"

#include "base/Number.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/ui/text/Markup.h"
#include "base/teskel/ui/text/TextLayout.h"
#include "base/teskel/util/text/StringUtil.h"
#include "base/teskel/util/text/language/Assets.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

constexpr int32_t kFullScale = 100;
// In percent. In smaller or larger letters, the player couldn't read his way back to another language.
constexpr int32_t kMinScale = 25, kMaxScale = 200;
constexpr int32_t kMaxHeaderLength = 128;

// A translation stands where its source stood, whether or not the translator has thought of the tags.
String Adjusted(String value, const String& source) {
    // The loop takes off every copy of the tag that the translator wrote, and one goes back on at
    // the end, so the result has one whether the value had none or three.
    const String prefix = PositionTag(source), suffix = u"</po>";
    // An empty prefix would match forever without shortening the value.
    while (!prefix.IsNullOrEmpty() && value.StartsWith(prefix))
        value = value.Substring(prefix.Length());
    if (source.EndsWith(suffix) && !value.EndsWith(suffix)) value = value + suffix;
    return (prefix + value).Replace(u"\"\"", u"\"");
}

// Both 90 and 90% give 90. What is neither a number nor auto gives 100 instead of an error; the
// limits are checked later, in CompleteHeader.
int32_t ReadScale(const String& value, int32_t automatic) {
    const String number = value.EndsWith(u"%") ? value.Substring(0, value.Length() - 1) : value;
    return number.ToLower() == u"auto" ? automatic : TryParseInt(number).value_or(kFullScale);
}

// A separator behind a backslash belongs to the segment.
std::vector<String> Segments(const String& line, char16_t separator) {
    // Backslashes stay in the segments, so that Join with the same separator gives the line back
    // unchanged. With a comma as separator, a\,b,c gives the two segments a\,b and c.
    std::vector<String> segments;
    int32_t start = 0;
    for (int32_t at = line.IndexOf(separator); at >= 0; at = line.IndexOf(separator, at + 1)) {
        if (at > 0 && line[at - 1] == u'\\') continue;
        segments.push_back(line.Substring(start, at - start));
        start = at + 1;
    }
    segments.push_back(line.Substring(start));
    return segments;
}

// At the end of a line there is nothing to move, so the number of lines may differ there.
void CheckRecord(const LangPackRecord& record, const LangPackFormat& format, bool endsLine) {
    if (!endsLine && record.To.size() != record.From.size())
        Refuse(record, u"must have " + String::Of(uint64_t{record.From.size()}) + u" line(s)");
    for (const String& text : record.To) {
        if (text.IndexOf(format.SegCode) >= 0 || text.IndexOf(format.LineCode) >= 0)
            Refuse(record, u"has a character that separates texts, such as a tab");
        // Join puts a separator right behind this text, and the backslash would make that
        // separator part of the segment.
        if (!endsLine && text.EndsWith(u"\\")) Refuse(record, u"must not end with a backslash");
    }
}

// A button needs a number in every parameter. A pictograph with the parameters key, ∞, nothing and
// 5 passes, but ∞ in third place fails.
bool CanBeDrawn(const ui::Tag& tag) {
    using enum ui::Tag::Kind;
    if (tag.kind == Size) return tag.Number() <= ui::Tag::kLargestSize;
    if (tag.kind != Button && tag.kind != Pictograph) return true;
    const std::vector<String> parameters = tag.Parameters();
    for (size_t i = 0; i < parameters.size(); i++) {
        // A pictograph begins with its key, may leave out any number, and may ask for all its frames.
        const bool isOther = i == 0 || parameters[i].IsNullOrEmpty() || (i == 1 && parameters[i] == u"∞");
        if (!TryParseInt(parameters[i]) && !(tag.kind == Pictograph && isOther)) return false;
    }
    return true;
}

int32_t CountPlaceholders(const String& text) {
    int32_t count = 0;
    for (Scanner scanner(text); !scanner.Until(u'<').IsNull();)
        count += !scanner.While(IsDigit).IsNullOrEmpty() && scanner.Accept(u">");
    return count;
}

// A tag that can't be drawn would be an error in every frame that shows it. Placeholders are filled with
// other translations, so many of them multiply a text's length.
void CheckMarkup(const LangPackRecord& record) {
    if (record.To.empty()) return;
    const String source = Join(record.From, u'\n');
    // A source with 3 placeholders allows 8 in each text, and one with none still allows 2. The
    // source is counted over all its lines together.
    const int32_t mostPlaceholders = 2 * CountPlaceholders(source) + 2;
    for (const String& text : record.To) {
        if (CountPlaceholders(text) > mostPlaceholders) Refuse(record, u"has too many placeholders");
        for (int32_t at = text.IndexOf(u'<'); at >= 0; at = text.IndexOf(u'<', at + 1)) {
            const std::optional<ui::Tag> tag = ui::Tag::At(text, at);
            // A tag that the source has too is fine: it may hold a placeholder where a number will stand.
            if (tag && !CanBeDrawn(*tag) && !source.Contains(text.Substring(at, tag->end - at)))
                Refuse(record, u"has a size, picture or button tag with a bad number");
        }
    }
}

// Hands the library's rows the records that translate them. A record serves as many rows as it has positions.
class LibraryPicker {
public:
    LibraryPicker(const std::vector<const LangPackRecord*>& records, const Template& japanese) {
        for (const LangPackRecord* record : records)
            left_.push_back({record, record->Positions.size()});
        for (const int32_t id : japanese.Order) {
            const LangPackRecord& record = japanese.ById.at(id);
            if (record.File == kLibraryFile) ids_[record.From[0]].push_back(id);
        }
    }

    // What the pack doesn't translate stays English.
    Language::Rows Translate(Language::Rows rows) {
        for (std::vector<String>& row : rows) {
            // A Japanese text that the template knows is settled by id alone. The English text is
            // tried only for rows whose Japanese isn't there.
            Offer* offer = ids_.contains(row[0]) ? ById(ids_[row[0]]) : ByEnglish(row[1]);
            if (!offer) continue;
            // A record without a translation uses up a place as well. Otherwise the next row with
            // the same text would get it again.
            --offer->Uses;
            if (!offer->Record->To.empty()) row[1] = offer->Record->To[0];
        }
        return rows;
    }

private:
    struct Offer {
        const LangPackRecord* Record;
        size_t Uses;
    };

    Offer* Last(const std::function<bool(const LangPackRecord&)>& fits) {
        for (auto offer = left_.rbegin(); offer != left_.rend(); ++offer)
            if (offer->Uses > 0 && fits(*offer->Record)) return &*offer;
        return nullptr;
    }

    // The last id with a use left wins, provided that the first has one too. With ids 5 and 9,
    // record 9 serves until its uses are gone, then 5; once 5 is used up, the answer is null.
    Offer* ById(const std::vector<int32_t>& ids) {
        Offer* pick = nullptr;
        for (const int32_t id : ids) {
            if (Offer* offer = Last([=](const LangPackRecord& record) { return record.Id == id; }))
                pick = offer;
            if (!pick) break;
        }
        return pick;
    }

    Offer* ByEnglish(const String& text) {
        return Last(
            [&](const LangPackRecord& record) { return record.From[0] == text && !record.To.empty(); });
    }

    std::vector<Offer> left_;
    std::unordered_map<String, std::vector<int32_t>> ids_;  // by Japanese text
};

}  // namespace

// ---- Loading

LanguagePack::LanguagePack(const Bytes& data, const Bytes& partialData, const ReadText& read)
    : template_(ReadTemplate(read(kEnglishTemplate))) {
    // The main data comes second because BeginRecord empties a record that is named again, and a
    // later header line overwrites an earlier one.
    if (!partialData.IsNull()) Read(DecodeUtf8(partialData));
    Read(DecodeUtf8(data));
    // IndexLines leaves out records without a translation and adds up the lengths of the rest, so
    // whatever changes a text has to come before it.
    ResolveExpressions(template_.ById);
    CompleteHeader();
    IndexLines();
    for (const auto& [id, record] : template_.ById)
        CheckMarkup(record);
    TranslateLibrary(read);
}

void LanguagePack::Read(const String& text) {
    // A line with an id opens a record, and lines with an empty key add to it until the next id.
    // After an id that the game no longer has, this is null, and the lines that follow are dropped
    // too.
    LangPackRecord* current = nullptr;
    for (Scanner scanner(text); !scanner.AtEnd();) {
        const PackLine line = ReadPackLine(scanner);
        if (line.Key.StartsWith(u"@")) ReadHeader(line);
        const auto id = line.RecordId();
        if (id) current = BeginRecord(*id);
        if (!current || (!id && !line.Key.IsNullOrEmpty())) continue;
        if (line.Value.Length() > MaxLineLength(*current) || current->To.size() >= kMaxRecordLines)
            Refuse(*current, u"is too long");
        // Each line is fitted to the first source line, so all lines of a longer record get the
        // same position tag.
        current->To.push_back(Adjusted(line.Value, current->From[0]));
    }
}

void LanguagePack::ReadHeader(const PackLine& line) {
    if (line.Key == u"@author") Author = line.Value;
    if (line.Key == u"@language") Code = LanguageCode(line.Value);
    if (line.Key == u"@title") Title = line.Value;
    if (line.Key == u"@scale") Scale = ReadScale(line.Value, kAutoScale);
}

// Null for a text that the game no longer has. A number far beyond its last one is of another game.
LangPackRecord* LanguagePack::BeginRecord(int32_t id) {
    // Ids are compared by blocks of 512. If the last one is 1000, then 1001 to 1023 are dropped
    // quietly, and 1024 is refused.
    constexpr int32_t kStep = 512;
    Records& records = template_.ById;
    if (id < 0 || records.empty() || id / kStep > records.rbegin()->first / kStep)
        Refuse(id, u"is not a text of this game");
    const auto found = records.find(id);
    if (found == records.end()) return nullptr;
    found->second.To.clear();
    return &found->second;
}

void LanguagePack::CompleteHeader() {
    if (std::max({Author.Length(), Code.Length(), Title.Length()}) > kMaxHeaderLength)
        throw FormatException(u"@title, @language or @author is too long.");
    // Zero and negative values pass, as ChooseScale replaces them. So 24 is refused, 25 and 200
    // are allowed, and -1 asks for measuring.
    if (Scale > kMaxScale || (Scale > 0 && Scale < kMinScale)) {
        throw FormatException(u"@scale must lie between " + String::Of(kMinScale) + u" and " +
                              String::Of(kMaxScale) + u".");
    }

    const std::vector<String> parts = Code.Split(u'-');
    if (parts.size() == 2) Code = parts[0].ToLower() + u"-" + parts[1].ToUpper();
    if (Title.IsNullOrEmpty()) Title = Code;

    // For zh-HK the list is zh-HK, zh-TW and then the code without its country. A code without a
    // hyphen gives only itself.
    std::vector<String> folders{Code};
    if (Code == u"zh-SG") folders.push_back(u"zh-CN");
    if (Code == u"zh-HK" || Code == u"zh-MO") folders.push_back(u"zh-TW");
    if (parts.size() > 1) folders.push_back(WithoutCountry(Code));
    Folders = Array<String>::Of(folders);
}

void LanguagePack::IndexLines() {
    int64_t total = 0;
    for (const int32_t id : template_.Order) {
        const LangPackRecord& record = template_.ById.at(id);
        if (record.To.empty()) continue;
        for (const auto& [line, segment] : record.Positions) {
            std::vector<RecordPosition>& places = lines_[record.File][static_cast<size_t>(line)];
            // Keeps the places from the last segment to the first, as Convert needs them. If 5 and
            // 2 are there, 3 goes between them.
            const auto before =
                std::ranges::lower_bound(places, segment, std::greater(), &RecordPosition::Segment);
            places.insert(before, {segment, &record});
            // Counted once for each position, because Convert writes the text at each: 100
            // characters at 3 positions add 300.
            for (const String& text : record.To)
                total += text.Length();
        }
        if (total > kMaxTotalLength) throw FormatException(u"The texts are too long.");
    }
}

void LanguagePack::TranslateLibrary(const ReadText& read) {
    const std::vector<const LangPackRecord*> records = RecordsOf(kLibraryFile);
    if (records.empty()) return;
    // One picker serves both tables, so a use that a text takes is gone for the labels. Swapping
    // the two calls could give rows other translations.
    LibraryPicker picker(records, ReadTemplate(read(kJapaneseTemplate)));
    library_.Texts = MakeTextTable(picker.Translate(BUILTIN_TRANSLATE_TABLE()), true);
    library_.SoftLabels = MakeSoftLabelTable(picker.Translate(BUILTIN_SOFTLABEL_TABLE()));
}

std::vector<const LangPackRecord*> LanguagePack::RecordsOf(const String& file) const {
    std::vector<const LangPackRecord*> records;
    for (const int32_t id : template_.Order)
        if (const LangPackRecord& record = template_.ById.at(id); record.File == file)
            records.push_back(&record);
    return records;
}

// ---- The size of the letters

void LanguagePack::ChooseScale() {
    constexpr float kThaiScale = 0.85f;  // leaves room for the marks above and below
    // The result replaces Scale, so this should run only once for a pack: a Thai pack at 100 goes
    // to about 85, and a second run would take it to about 72.
    if (Scale == kAutoScale) Scale = MeasureScale();
    if (Scale <= 0) Scale = kFullScale;
    if (Code.ToLower().StartsWith(u"th")) Scale = ToInt(static_cast<float>(Scale) * kThaiScale);
}

// The scale at which some twenty sentences take as much room as their English.
int32_t LanguagePack::MeasureScale() const {
    constexpr int32_t kShortest = 50, kLongest = 199;
    constexpr size_t kSamples = 20;
    constexpr int64_t kSmallest = 75, kNearlyFull = 96;

    std::vector<const LangPackRecord*> sentences = RecordsOf(u"text");
    std::erase_if(sentences, [](const LangPackRecord* record) {
        const int32_t length = record->From[0].Length();
        return record->From.size() != 1 || record->To.size() != 1 || length < kShortest || length > kLongest;
    });
    const ui::Font font;
    const auto width = [&](const String& text) { return font.StringWidth(ui::TextLayout::RemoveTag(text)); };
    int64_t sum = 0, count = 0;
    // The step spreads the samples over the whole list. With 90 sentences it is 4 and gives 23
    // samples; below 40 it is 1 and takes them all.
    for (size_t i = 0; i < sentences.size(); i += std::max<size_t>(sentences.size() / kSamples, 1)) {
        try {
            const int32_t translated = width(sentences[i]->To[0]);
            // English 300 wide against a translation 400 wide gives 75. A translation without
            // width adds 0, so nothing is divided by zero.
            sum += translated == 0 ? 0 : width(sentences[i]->From[0]) * kFullScale / translated;
            count++;
        } catch (const Exception&) {
            // A picture whose number is filled in later has no width yet. The other sentences have.
        }
    }
    // An average of 97 gives 100, 90 stays 90, and 60 is raised to 75. Shorter translations don't
    // enlarge the letters.
    if (count == 0 || sum / count >= kNearlyFull) return kFullScale;
    return static_cast<int32_t>(std::max(sum / count, kSmallest));
}

// ---- Data files

String LanguagePack::Convert(const String& file, const String& text, const LangPackFormat& format) const {
    std::vector<String> lines = text.Split(format.LineCode);
    for (const auto& [number, places] : lines_.at(file)) {
        if (number >= lines.size()) break;
        std::vector<String> segments = Segments(lines[number], format.SegCode);
        // The last segment comes first, so a translation with another number of lines moves only
        // segments that are already done. In a b c d, a record at segment 1 with one source line
        // and the translations x and y gives a x y c d.
        for (const auto& [segment, record] : places) {
            if (static_cast<size_t>(segment) + record->From.size() > segments.size())
                Refuse(*record, u"has no place in " + file);
            const auto at = segments.begin() + segment;
            segments.insert(segments.erase(at, at + std::ssize(record->From)), record->To.begin(),
                            record->To.end());
        }
        lines[number] = Join(segments, format.SegCode);
    }
    return Join(lines, format.LineCode);
}

void LanguagePack::CheckAgainst(JarInflater& tables, const Formats& formats) const {
    // Segments have to be counted as the tables themselves have them, not after translation. The
    // switch stays off afterwards.
    tables.SetUseLanguagePack(false);
    for (const auto& [file, format] : std::map(formats.begin(), formats.end())) {
        if (!Translates(file) || !tables.Exist(file + u".txt")) continue;
        const std::vector<String> lines =
            StringUtil::GetString(tables.GetData(file + u".txt")).Split(format.LineCode);
        for (const auto& [number, places] : lines_.at(file)) {
            const size_t segments =
                number < lines.size() ? Segments(lines[number], format.SegCode).size() : 0;
            // In a line of 5 segments, a record at segment 3 with 2 source lines ends the line, as
            // 3 + 2 is 5.
            for (const auto& [segment, record] : places)
                CheckRecord(*record, format, static_cast<size_t>(segment) + record->From.size() == segments);
        }
    }
}

}  // namespace language

Bytes Language::ConvertLanguagePack(const String& file, const Bytes& data) {
    const auto state = language::State::InUse();
    if (!state->Pack || data.IsNull()) return data;
    const String path = file.Replace(u"\r", u""), extension = u".txt";
    if (!path.EndsWith(extension)) return data;
    // Without a slash, LastIndexOf gives -1 and the name starts at 0. From data/Item.txt comes
    // item, so the keys of DataFormats must be in small letters.
    const int32_t start = std::max(path.LastIndexOf(u'/'), path.LastIndexOf(u'\\')) + 1;
    const String name = path.Substring(start, path.Length() - extension.Length() - start).ToLower();

    const auto format = state->DataFormats.find(name);
    // Convert throws for a file that the index doesn't have, so Translates is asked first.
    if (format == state->DataFormats.end() || !state->Pack->Translates(name)) return data;
    return language::EncodeUtf8(state->Pack->Convert(name, StringUtil::GetString(data), format->second));
}

}  // namespace tarnwick::velto::teskel::util
