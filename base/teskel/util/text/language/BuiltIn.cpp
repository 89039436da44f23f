/*
 * Turns the constant rows of the .def files into tables and lays texts from files over them.
 * MakeBuiltInMultiLangTable takes the language code, lets ColumnOf choose a column and fills two
 * tables of the State with it: one for the texts of that language, one for console wording. In
 * both, later sources overwrite earlier ones, so the order of the steps decides which text wins.
 * The rows are made on first use and then kept.
 */
#include "base/teskel/util/text/language/BuiltIn.h"

#include <map>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/Scanner.h"
#include "base/teskel/util/text/language/State.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

using common::cfg::Config;
using common::cfg::Platforms;

// The rows are plain constants in the program, and texts only once somebody asks for them.
Language::Rows RowsOf(std::initializer_list<std::initializer_list<const char16_t*>> table) {
    Language::Rows rows;
    for (const auto& cells : table) {
        std::vector<String>& row = rows.emplace_back();
        for (const char16_t* cell : cells)
            row.emplace_back(std::u16string_view(cell));
    }
    return rows;
}

// A column of the table of many languages, and what the files of console wording call its language.
struct Column {
    // 0 is the Japanese source and 1 is English; MakeMultiLangTable counts on both.
    size_t Index;
    String FileSuffix, Tag;
};

// Expects small letters. The order matters: zh-cn and zh-sg have to be tested before the bare zh,
// which takes the rest, so zh-hk gets column 3. A code that no test knows, such as fr, gets column
// 0 while Japanese() holds and English otherwise.
Column ColumnOf(const String& code) {
    if (code == u"en" || code == u"en-us") return {1, u"en", u"en"};
    if (code.StartsWith(u"zh-cn") || code.StartsWith(u"zh-sg")) return {2, u"zh-cn", u"sc"};
    if (code.StartsWith(u"zh")) return {3, u"zh", u"tc"};
    if (code.StartsWith(u"ko")) return {4, u"ko", u"ko"};
    if (code.StartsWith(u"th")) return {5, u"th", u"th"};
    if (code.StartsWith(u"ja") || Language::Japanese()) return {0, u"ja", u"ja"};
    return {1, u"en", u"en"};
}

TranslationTable MakeMultiLangTable(const String& code, size_t column) {
    TranslationTable table;
    // Column 0 holds the source texts themselves, so there is nothing to look up and the table
    // stays empty.
    if (column == 0) return table;
    // A row that ends before this column falls back to English: with column 5 and a row of four
    // cells, row[1] is taken. So each row needs at least two cells.
    for (const std::vector<String>& row : BUILTIN_MULTI_LANG_TABLE())
        table[row[0]] = column < row.size() ? row[column] : row[1];
    // Comes second, so that a text from the pack replaces that of a row with the same source.
    for (const auto& [source, text] : Language::GetBuiltInLanguagePack(code, true))
        table[source] = text;
    return table;
}

// A line for touch, then one for the controller.
void AddConsoleFile(const String& file, TranslationTable& table) {
    // Null means that the next line opens a pair. Blank lines and those with // don't disturb a
    // pair that is half read, and a touch line without a partner at the end of the file is
    // dropped.
    String touch;
    for (Scanner lines(ReadAsset(file)); !lines.AtEnd();) {
        const String line = lines.Line().Trim();
        if (line.IsNullOrEmpty() || line.StartsWith(u"//")) continue;
        const String text = line.Substring(PositionTag(line).Length());
        if (touch.IsNull()) {
            touch = text;
        } else {
            table[std::exchange(touch, nullptr)] = text;
        }
    }
}

// Lines such as: en:"Tap here" => "Select this"
void AddConsoleLines(const String& tag, TranslationTable& table) {
    const auto archive = OpenArchive(kPacksArchive);
    if (!archive || !archive->Exist(u"cstext.txt")) return;
    const auto plain = [](const String& side) { return WithoutPositionTags(TrimAny(side.Trim(), u"\"")); };
    for (const String& line : DecodeUtf8(archive->GetData(u"cstext.txt")).Split(u'\n')) {
        if (!line.StartsWith(tag)) continue;
        const String pair = line.Substring(line.IndexOf(u':') + 1);
        // The last arrow counts, so the touch text may contain one itself.
        const int32_t arrow = pair.LastIndexOf(u"=>");
        if (arrow < 0) throw FormatException(u"cstext.txt: no \"=>\" in " + line);
        const String console = plain(pair.Substring(arrow + 2));
        // An empty right side leaves the wording that the table already has.
        if (!console.IsNullOrEmpty()) table[plain(pair.Substring(0, arrow))] = console;
    }
}

TranslationTable MakeConsoleTable(const Column& column) {
    TranslationTable table;
    const bool phone = Config::Platform() == Platforms::Android || Config::Platform() == Platforms::iOS;
    if (phone && !Language::IsJoystickEmulation()) return table;
    // From the general to the special: the rows of the code, then the file of this language, then
    // its lines in cstext.txt. Each step overwrites equal keys of those before it.
    for (const std::vector<String>& row : BUILTIN_CONSOLE_TABLE())
        table[row[0]] = row[1];
    AddConsoleFile(u"console_" + column.FileSuffix + u".txt", table);
    AddConsoleLines(column.Tag, table);
    return table;
}

// Lines of a number and a text, both in quotes.
std::map<int32_t, String> ReadNumberedTexts(const Bytes& file) {
    std::map<int32_t, String> texts;
    for (const String& line : DecodeUtf8(file).Split(u'\n')) {
        Scanner fields(line);
        // Only the first comma divides, so a text may contain more of them: 12,"Yes, no" gives 12
        // and Yes, no. A line without a comma ends the reading with an exception, and of a number
        // that occurs twice the last text stays.
        const String id = fields.Until(u',');
        if (id.IsNull()) throw FormatException(u"no comma in " + line);
        texts[java::lang::JInteger::ParseInt(TrimAny(id, u"\""))] = TrimAny(fields.Rest(), u"\"");
    }
    return texts;
}

// Programs without the game's content speak the languages of the code alone.
std::optional<JarInflater> OpenPairPacks() {
    try {
        return JarInflater(u"VeltoLibrary", u"langpack");
    } catch (const std::exception& error) {
        // No error for the caller: GetBuiltInLanguagePack then returns no pairs.
        Log::Info(u"langpack", error);
        return std::nullopt;
    }
}

}  // namespace

// Each ROW of an included .def file becomes one braced row of the initializer list, together with
// the comma behind it.
#define ROW(...) {__VA_ARGS__},

const Language::Rows& BUILTIN_TRANSLATE_TABLE() {
    static const Language::Rows rows = RowsOf({
#include "base/teskel/util/text/language/BuiltInTexts.def"
    });
    return rows;
}

const Language::Rows& BUILTIN_SOFTLABEL_TABLE() {
    static const Language::Rows rows = RowsOf({
#include "base/teskel/util/text/language/BuiltInSoftLabels.def"
    });
    return rows;
}

const Language::Rows& BUILTIN_MULTI_LANG_TABLE() {
    static const Language::Rows rows = RowsOf({
#include "base/teskel/util/text/language/BuiltInMultiLang.def"
    });
    return rows;
}

const Language::Rows& BUILTIN_CONSOLE_TABLE() {
    static const Language::Rows rows = RowsOf({
#include "base/teskel/util/text/language/BuiltInConsole.def"
    });
    return rows;
}

#undef ROW

const LibraryTexts& EnglishLibrary() {
    static const LibraryTexts texts{MakeTextTable(BUILTIN_TRANSLATE_TABLE(), true),
                                    MakeSoftLabelTable(BUILTIN_SOFTLABEL_TABLE())};
    return texts;
}

}  // namespace language

void Language::MakeBuiltInMultiLangTable() {
    language::State::Change([](language::State& state) {
        // ColumnOf compares with small letters, hence the ToLower.
        const String code = GetLanguageCode().ToLower();
        const language::Column column = language::ColumnOf(code);
        state.MultiLang = language::MakeMultiLangTable(code, column.Index);
        state.Console = language::MakeConsoleTable(column);
    });
}

// Joins two files by their numbers: the source text with number 7 is paired with the translation
// that has number 7. The result is empty without packs or without a file for the code.
Language::Pairs Language::GetBuiltInLanguagePack(const String& code, bool jp) {
    const auto packs = language::OpenPairPacks();
    const String small = code.ToLower();
    // A bare zh reads zh-tw.csv. If there is no file for the full code, the one without the
    // country is tried.
    String file = (small == u"zh" ? String(u"zh-tw") : small) + u".csv";
    if (packs && !packs->Exist(file)) file = language::WithoutCountry(small) + u".csv";
    if (!packs || !packs->Exist(file)) return {};

    const auto sources =
        language::ReadNumberedTexts(packs->GetData(jp ? String(u"ja.csv") : String(u"en.csv")));
    Pairs pairs;
    for (const auto& [id, text] : language::ReadNumberedTexts(packs->GetData(file))) {
        const auto source = sources.find(id);
        if (source == sources.end()) continue;
        // Two numbers can share a source text. The pair then keeps its first place but takes the
        // text of the higher number, so each source occurs once in the result.
        const auto earlier = std::ranges::find(pairs, source->second, &Pairs::value_type::first);
        if (earlier == pairs.end()) {
            pairs.emplace_back(source->second, text);
        } else {
            earlier->second = text;
        }
    }
    return pairs;
}

// A page after the other, in two columns: the font then holds every character that the library writes.
void Language::DrawDisplay_BUILTIN_TRANSLATE_TABLE(ui::Graphics& g, int32_t viewW, int32_t viewH,
                                                   int32_t frame) {
    constexpr int32_t kLineHeight = 12;
    if (!Japanese()) {
        Log::Info(u"DrawDisplay_BUILTIN_TRANSLATE_TABLE    [not japanese]");
        return;
    }
    g.SetColor(255, 255, 255, 0);
    const Rows& rows = language::BUILTIN_TRANSLATE_TABLE();
    // Counts whole lines only: a height of 250 gives 20 lines and so 40 texts, a height below 12
    // gives none.
    const int32_t perPage = viewH / kLineHeight * 2;
    for (int32_t i = 0; i < perPage; i++) {
        // Reckoned in 64 bits, because frame times perPage can outgrow 32. With 40 texts on a
        // page, frame 2 begins at row 80; the remainder leads back to the first row after the last
        // one.
        const String& source = rows[static_cast<size_t>(int64_t{frame} * perPage + i) % rows.size()][0];
        // Even numbers go left, odd ones to the middle: i = 5 stands in the right column of the
        // third line, at y = 24.
        g.DrawString(source, static_cast<float>(i % 2 * (viewW / 2)),
                     static_cast<float>(i / 2 * kLineHeight));
    }
}

}  // namespace tarnwick::velto::teskel::util
