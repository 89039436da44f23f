/*
 * Makes and checks the files that carry translations into the game. AddEnglish puts the code's
 * texts into the English tables; MakeTemplates then compares the tables of both languages and
 * gives each differing text a number, under which language packs translate it. CheckLanguagePacks
 * loads the packs of CollectLanguagePacks against these tables and templates with the game's own
 * reader. AddEnglish therefore has to run before MakeTemplates, or the code's texts would get no
 * numbers.
 */
#include "tools/content/texts/LanguageFiles.h"

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/ShippedPacks.h"
#include "tools/content/Source.h"
#include "tools/content/texts/English.h"

namespace tarnwick::content {
namespace {

namespace fs = std::filesystem;
namespace language = velto::teskel::util::language;
using velto::teskel::util::JarInflater;
using velto::teskel::util::Language;

const std::string kEnglishFolder = "English.lproj/", kJapaneseFolder = "Japanese.lproj/";

std::string Name(const String& name) {
    return name.ToUtf8();
}

host::Bytes BytesOf(std::string text) {
    // Takes off one line feed at most, so an empty last row that was meant stays: "a\n\n" becomes
    // "a\n".
    if (text.ends_with('\n')) text.pop_back();  // the game reads an empty line behind it
    return {text.begin(), text.end()};
}

String TextOf(const host::Bytes& file) {
    return String::FromUtf8(std::string(file.begin(), file.end()));
}

Language::Rows CellsOf(const host::Bytes& file) {
    Language::Rows rows;
    for (const String& line : TextOf(file).Split(u'\n'))
        rows.push_back(line.Split(u'\t'));
    return rows;
}

// FNV-1a, but over UTF-16 units instead of bytes. The numbers in the templates rest on it, so any
// change here would give texts new numbers and make existing packs miss them.
uint32_t HashOf(const String& text) {
    uint32_t hash = 0x811C9DC5u;
    for (const char16_t unit : text.View())
        hash = (hash ^ unit) * 0x01000193u;
    return hash;
}

// A text's number follows from its file and its Japanese, not from its place: a player's pack must still fit
// when an update has added texts before it.
class Templates {
public:
    void Add(const String& file, size_t line, size_t segment, const String& japanese, const String& english) {
        constexpr uint32_t kFiles = 900, kFirstFile = 100, kTextsOfFile = 1'000'000;
        // The first three digits come from the file, the other six from the Japanese. If the
        // hashes leave 5 and 42, the number is (100 + 5) * 1'000'000 + 42 = 105000042. The
        // largest, 999999999, still fits into 32 bits.
        uint32_t id = (kFirstFile + HashOf(file) % kFiles) * kTextsOfFile + HashOf(japanese) % kTextsOfFile;
        const Record record{file, japanese, english};
        // Two different texts may fall on one number; the one added first keeps it and the other
        // takes the next free one. The same text with the same English stops at its own record and
        // just gains a position.
        while (records_.contains(id) && !records_[id].SaysTheSame(record))
            id++;
        if (records_.try_emplace(id, record).second) order_.push_back(id);
        std::string& positions = records_[id].Positions;
        positions += (positions.empty() ? "" : "&") + std::to_string(line) + "-" + std::to_string(segment);
    }

    // Rows of a source and its English.
    void AddPairs(const String& file, const Language::Rows& rows) {
        for (size_t line = 0; line < rows.size(); line++)
            if (rows[line].size() > 1) Add(file, line, 1, rows[line][0], rows[line][1]);
    }

    void AddTable(const String& file, const Language::Rows& japanese, const Language::Rows& english) {
        for (size_t line = 0; line < std::max(japanese.size(), english.size()); line++) {
            // The number of rows is compared first, and a difference throws before either table is
            // read past its end. Line and cell are the only link between the two languages, so
            // both tables must have the same shape.
            if (japanese.size() != english.size() || japanese[line].size() != english[line].size())
                throw SourceError("The English of the table " + file.ToUtf8() +
                                  " has other cells than its Japanese.");
            for (size_t cell = 0; cell < japanese[line].size(); cell++) {
                if (japanese[line][cell] != english[line][cell])
                    Add(file, line, cell, japanese[line][cell], english[line][cell]);
            }
        }
    }

    // The library finds its records by their Japanese, so a text that it has twice must be one record.
    void AddLibrary() {
        std::map<String, String> firsts;
        Language::Rows rows;
        for (const auto* table :
             {&language::BUILTIN_TRANSLATE_TABLE(), &language::BUILTIN_SOFTLABEL_TABLE()}) {
            // A text in both tables takes the English of the first. With two different ones, Add
            // would see two records and give them two numbers.
            for (const std::vector<String>& row : *table)
                rows.push_back({row[0], firsts.try_emplace(row[0], row[1]).first->second});
        }
        AddPairs(language::kLibraryFile, rows);
    }

    host::Bytes Write(bool japanese) const {
        std::string text;
        // Goes by the order of adding, not by number. Both templates get the same numbers, files
        // and positions and differ in the last column alone, for example
        // "105000042,manual,3-1&8-1," and then the text.
        for (const uint32_t id : order_) {
            const Record& record = records_.at(id);
            text += std::to_string(id) + "," + record.File.ToUtf8() + "," + record.Positions + "," +
                    (japanese ? record.Japanese : record.English).ToUtf8() + "\n";
        }
        return BytesOf(text);
    }

private:
    struct Record {
        String File, Japanese, English;
        std::string Positions;
        bool SaysTheSame(const Record& other) const {
            return File == other.File && Japanese == other.Japanese && English == other.English;
        }
    };
    std::map<uint32_t, Record> records_;
    std::vector<uint32_t> order_;
};

// Without this check, a pack with one of these mistakes would be made, but the game would show boxes or not
// offer it.
void CheckFile(const std::string& name, const host::Bytes& content) {
    const String file = String::FromUtf8(name).ToLower();  // as the archive has it
    // Other files, and those in subfolders, pass without a check.
    if (!file.EndsWith(u".csv") || file.Contains(u"/")) return;
    if (!language::IsPackName(file))
        throw SourceError("languages/" + name +
                          ": The name may only have the letters a to z, digits, _ and -.");
    const std::string text(content.begin(), content.end());
    // Bytes that are no valid UTF-8 don't survive the way to UTF-16 and back unchanged, so the
    // comparison finds them.
    if (String::FromUtf8(text).ToUtf8() != text)
        throw SourceError("languages/" + name + ": This is not UTF-8. Save it with that encoding.");
    if (text.find("#NAME?") != std::string::npos)
        throw SourceError("languages/" + name + ": A spreadsheet took texts that begin with = for formulas.");
}

// Whoever adds words to a reference, as in "=#345678901 today", would find the text empty. `written` is one
// of the pack's files.
void CheckExpressions(const String& written, const language::LanguagePack& pack) {
    for (const auto& [id, record] : language::ReadLangPackRecords(written)) {
        // Sets the text as written in the file beside what the loaded pack made of it. A cell left
        // empty on purpose is passed over, so what remains are texts that became empty while they
        // were read.
        const auto read = pack.GetRecords().find(id);
        if (record.To[0].IsNullOrEmpty() || read == pack.GetRecords().end()) continue;
        const std::vector<String>& texts = read->second.To;  // none where it takes one that stays English
        if (!texts.empty() && language::WithoutPositionTags(texts[0]).IsNullOrEmpty())
            language::Refuse(read->second, u"gives no text: a reference stands alone");
    }
}

// The manual and the news of the television keep all pages of a text in one cell.
void CheckPages(const language::LanguagePack& pack) {
    // One page more than commas: "a,b" has two pages, and an empty cell still has one.
    const auto pagesOf = [](const String& cell) { return cell.Split(u',').size(); };
    for (const auto& [id, record] : pack.GetRecords()) {
        const bool hasPages = record.File == u"manual" || record.File == u"game_events";
        if (!hasPages || record.To.empty()) continue;
        if (const size_t pages = pagesOf(record.From[0]); pagesOf(record.To[0]) != pages)
            language::Refuse(record, u"must have " + String::Of(uint64_t{pages}) +
                                         u" page(s): a comma begins a new one, and is %2C in a sentence");
    }
}

// Packs the files into an archive in memory and opens it again, because the game's reader takes
// its tables and packs from archives.
JarInflater AsArchive(const NamedFiles& files) {
    velto::teskel::util::JarWriter archive;
    for (const auto& [name, content] : files)
        archive.Add(String::FromUtf8(name), content);
    return JarInflater(archive.ToByteArray());
}

}  // namespace

void AddEnglish(const fs::path& sources, NamedFiles& tables) {
    const English english(sources / "english.txt");
    for (const bool softKeys : {false, true}) {
        const String name = softKeys ? String(language::kSoftLabelsFile) : String(language::kTextsFile);
        // Creates the file if the tables had no lines for it.
        host::Bytes& file = tables[kEnglishFolder + Name(name)];
        std::string text(file.begin(), file.end());
        // BytesOf took the last line feed off when the file was made; without a new one, the first
        // added row would run into the last row that is there.
        if (!text.empty() && !text.ends_with('\n')) text += '\n';
        file = BytesOf(text + english.Table(softKeys));
    }
}

NamedFiles MakeTemplates(const NamedFiles& tables) {
    Templates templates;
    // The library comes first, so its texts have the first claim on their numbers when two
    // collide.
    templates.AddLibrary();
    std::string formats;
    for (const auto& [path, content] : tables) {
        // The English tables lead the way; a table that lies in the archive without an English
        // version gets no numbers.
        if (!path.starts_with(kEnglishFolder) || !path.ends_with(".txt")) continue;
        const std::string name = path.substr(kEnglishFolder.size());
        const String file = String::FromUtf8(fs::path(name).stem().string()).ToLower();
        formats += file.ToUtf8() + ",10,9\n";  // line feed and tab
        // These two files hold the Japanese and the English side by side in each row, so they need
        // no twin to compare with.
        if (name == Name(language::kTextsFile) || name == Name(language::kSoftLabelsFile)) {
            templates.AddPairs(file, CellsOf(content));
        } else {
            // The Japanese lies either at the top or in its own folder: for
            // "English.lproj/manual.txt" this takes "manual.txt" if it is there, else
            // "Japanese.lproj/manual.txt".
            const std::string twin = tables.contains(name) ? name : kJapaneseFolder + name;
            if (!tables.contains(twin)) throw SourceError("The table " + name + " is there only in English.");
            templates.AddTable(file, CellsOf(tables.at(twin)), CellsOf(content));
        }
    }
    return {{Name(language::kJapaneseTemplate), templates.Write(true)},
            {Name(language::kEnglishTemplate), templates.Write(false)},
            {Name(language::kFormatsFile), BytesOf(formats)}};
}

NamedFiles CollectLanguagePacks(const fs::path& sources) {
    const fs::path folder = sources / "languages";
    NamedFiles files;
    if (!exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        const std::string text = ReadText(entry.path());
        // Names are relative to the folder and have forward slashes on every platform, which
        // CheckFile relies on to tell subfolders.
        files[entry.path().lexically_relative(folder).generic_string()] = {text.begin(), text.end()};
    }
    return files;
}

void CheckLanguagePacks(const NamedFiles& packs, const NamedFiles& tables, const NamedFiles& templates) {
    using velto::common::cfg::Config;
    // The lambda takes its copy of the language here, before the next line changes the global
    // setting.
    const Finally restore([language = Config::LANGUAGE] { Config::LANGUAGE = language; });
    Config::LANGUAGE = Language::ENGLISH;  // which packs translate

    const auto read = [&](const String& name) { return TextOf(templates.at(Name(name))); };
    language::Formats formats;
    for (const String& line : read(language::kFormatsFile).Split(u'\n'))
        formats[line.Split(u',')[0]] = {};
    JarInflater tableArchive = AsArchive(tables);
    // A mistake in a single file throws at once, before the packs are put together. The mistakes
    // found later are gathered, so that one run tells those of all packs.
    for (const auto& [name, content] : packs)
        CheckFile(name, content);
    const JarInflater packArchive = AsArchive(packs);
    std::vector<Language::PackFiles> found;
    language::AddPacks(packArchive, found);
    std::string errors;
    for (const Language::PackFiles& pack : found) {
        try {
            // Files lists the names of a pack with commas between them; one or two may form a
            // pack.
            if (pack.Files.Split(u',').size() > 2)
                throw FormatException(u"These have the same @title and @language.");
            const auto loaded = language::ReadPack(packArchive, pack.Files, read);
            loaded->CheckAgainst(tableArchive, formats);
            CheckPages(*loaded);
            // Comes last, since it needs the loaded pack to compare the files with.
            for (const String& file : pack.Files.Split(u','))
                CheckExpressions(language::DecodeUtf8(packArchive.GetData(file)), *loaded);
        } catch (const Exception& error) {
            errors += (errors.empty() ? "" : "\n") + ("languages/" + Name(pack.Files)) + ": " + error.what();
        }
    }
    if (!errors.empty()) throw SourceError(errors);
}

NamedFiles MakePairPacks() {
    // By column.
    const std::string names[] = {"ja.csv", "en.csv", "zh-cn.csv", "zh-tw.csv", "ko.csv", "th.csv"};
    const Language::Rows& rows = language::BUILTIN_MULTI_LANG_TABLE();
    NamedFiles files;
    for (size_t column = 0; column < std::size(names); column++) {
        std::string text;
        for (size_t id = 0; id < rows.size(); id++)
            if (column < rows[id].size())
                text += "\"" + std::to_string(id) + "\",\"" + rows[id][column].ToUtf8() + "\"\n";
        files[names[column]] = BytesOf(text);
    }
    return files;
}

}  // namespace tarnwick::content
