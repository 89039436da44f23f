/*
 * Turns the sources of the tables into the files that the game loads, and tries them with the
 * game's own loader. The Compiler reads the catalogue when it is built; Run then makes a row of
 * each entry, joins the rows into files, loads them and returns their bytes. Scripts are compiled
 * while their rows are made, and through ScriptRecords they can add talks to the rows of other
 * tables. So the files can be made only when the last row is done. Mistakes gather in one place
 * and are raised between these steps, as each relies on the one before.
 */
#include "tools/content/tables/Tables.h"

#include <algorithm>

#include "base/teskel/util/pack/JarWriter.h"
#include "framework/data/DataManager.h"
#include "framework/data/DataPointer.h"
#include "tools/content/tables/Catalogue.h"
#include "tools/content/tables/Cells.h"
#include "tools/content/tables/Rules.h"
#include "tools/content/texts/English.h"
#include "tools/content/texts/Phrases.h"

namespace tarnwick::content {

using velto::framework::data::DataManager;
using velto::framework::data::DataPointer;
using velto::framework::data::RecordClass;

namespace {

// A line of a talk or a message: "mabel: …" names who speaks from here on, or the style of the pages.
struct Page {
    Place place;
    // Empty if the line has none and goes on with the speaker or style before it.
    std::string label;
    Both text;
};

// "Mabel: …", "mabel：…" and "mabel …" would be said aloud by whoever spoke before.
bool BeginsLikeALabel(const std::string& text) {
    const size_t end = text.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ_");
    // The text begins with something else, such as a Japanese letter, or is a single word with
    // nothing after it.
    if (end == 0 || end == std::string::npos) return false;
    const std::string_view rest = std::string_view(text).substr(end);
    // A blank counts only after a small first letter: "mabel hello" is taken for a forgotten
    // colon, "Hello there" is plain text.
    return rest.starts_with(':') || rest.starts_with("：") ||
           (rest.starts_with(' ') && std::islower(text[0]));
}

// The first page that it returns has a label, on which WriteTalk and WriteMessage rely. Later ones
// may have none.
std::vector<Page> ReadPages(const std::string& file, std::span<const ScriptLine> lines,
                            const std::string& label) {
    std::vector<Page> pages;
    for (const ScriptLine& line : GatherTexts(lines)) {
        const Place place{file, line.number};
        // Labels may hold digits, "_" and "/", but no capitals, and the colon must follow at once.
        // "mabel: Hi" ends its label at 5, and what follows the colon is the text.
        const size_t end = line.text.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_/");
        const bool labelled = end > 0 && end != std::string::npos && line.text[end] == ':';
        if (!labelled && (pages.empty() || BeginsLikeALabel(line.text)))
            place.Fail("begin with " + label + ", in small letters, and a colon");
        pages.push_back({place, labelled ? line.text.substr(0, end) : "",
                         ReadBoth(line.text.substr(labelled ? end + 1 : 0), place)});
    }
    return pages;
}

// What a window has room for, in Japanese letters.
struct Room {
    float letters;
    int32_t lines;
};
constexpr Room kTalk{14.3f, 4}, kNewspaper{12.2f, 6};

// For the explanations of these records. Those of others stand on one line.
const Room* RoomOf(std::string_view record) {
    // Static, because the caller gets a pointer into it. Null means that the text is left as it
    // is, without a check of its length.
    static constexpr std::pair<std::string_view, Room> kRooms[] = {
        {"request", {18, 3}}, {"aircraft", {18, 3}}, {"facility", {17.6f, 2}},
        {"area", {17.6f, 2}}, {"part", {23.1f, 2}},  {"combination", {11.3f, 3}}};
    const auto room = std::ranges::find(kRooms, record, &std::pair<std::string_view, Room>::first);
    return room == std::end(kRooms) ? nullptr : &room->second;
}

Both EndLines(const Both& text, const Room& room, const Place& place) {
    // Lines are measured in the decoded text, as the window will show it, and encoded again for
    // the cell. The English passes through unchanged.
    const String japanese = DataPointer::TextDecode(String::FromUtf8(text.japanese)),
                 lines = EndLinesAtPhrases(japanese, room.letters);
    // Line ends that the source wrote itself count too. In a talk four lines pass and a fifth is
    // refused.
    if (std::ssize(lines.Split(u'\n')) > room.lines)
        place.Fail("the Japanese is too long for its window:\n" + lines.ToUtf8());
    return {DataPointer::TextEncode(lines).ToUtf8(), text.english};
}

// The window only replaces placeholders in the texts of the first speaker.
void RefuseUnfilledTexts(std::span<const Page> pages) {
    // Counts labels, not names: a speaker who is named again counts as a second one, since
    // WriteTalk begins a new row at each label.
    int32_t speakers = 0;
    for (const Page& page : pages) {
        if (!page.label.empty()) speakers++;
        for (const char* text : {"<0>", "<1>", "<2>"})
            if (speakers > 1 && (page.text.japanese + page.text.english).find(text) != std::string::npos)
                page.place.Fail(std::string("a second speaker can't say ") + text +
                                "; let the talk end here and a new one begin");
    }
}

// Serves the ScriptCompiler as its ScriptRecords, so that scripts can ask for names and hand over
// their talks while a row is being made.
class Compiler : ScriptRecords {
public:
    Compiler(const std::filesystem::path& folder, const std::vector<Resource>& resources)
        : resources_(resources), catalogue_(folder, mistakes_), forms_(catalogue_.GetNames(), resources) {}

    const Names& GetNames() const { return catalogue_.GetNames(); }

    std::map<std::string, host::Bytes> Run() {
        // If a record couldn't be read, all records that refer to it would also be reported.
        mistakes_.Raise();
        catalogue_.CheckIds();
        // In a spoken table the index of a row is its id. The named entries get their places
        // before any row is made, as scripts of earlier tables may already append to it. With
        // three named talks, rows 0 to 2 are theirs and the first talk from a script becomes 3.
        for (const Table& table : Tables())
            rows_[&table].resize(table.IsSpoken() ? catalogue_.Records(table).size() : 0);
        for (const Table& table : Tables())
            for (const auto& [id, entry] : catalogue_.Records(table))
                mistakes_.Try(
                    [&] { table.IsSpoken() ? AddNamedSpoken(table, *entry) : AddRow(table, *entry); });
        // A mistake can leave a row short or empty, so no files may be made of them.
        mistakes_.Raise();

        const std::map<std::string, std::string> files = MakeFiles();
        Prove(files);
        std::map<std::string, host::Bytes> bytes;
        for (const auto& [name, text] : files)
            bytes[name].assign(text.begin(), text.end());
        return bytes;
    }

private:
    // ---- Records

    void AddRow(const Table& table, const Entry& entry) {
        const Column sort{"sort", &TypeOf<int32_t>(), "n", std::to_string(entry.id)};
        // A table whose records aren't named gets the record's own name in both languages, unless
        // the source tells another; in a named table the field is required.
        const Column name{"name", &TypeOf<String>(), "",
                          table.named ? std::nullopt : std::optional(entry.name + "|" + entry.name)};
        Cells cells(table, forms_, scripts_);
        // The cells must follow the header that MakeFiles writes: id, sort, name, flag, then the
        // columns in their order.
        std::vector<Both> row = {std::to_string(entry.id)};
        const auto add = [&](const Column& column) {
            // Each cell has its own Try, so one record can report mistakes in several fields.
            mistakes_.Try([&] {
                const Both cell = cells.Make(column, FieldOf(entry, column));
                const Room* room = column.name == "explain" ? RoomOf(table.word) : nullptr;
                row.push_back(room ? EndLines(cell, *room, entry.block.place) : cell);
            });
        };
        add(sort);
        add(name);
        mistakes_.Try([&] { row.push_back(std::to_string(cells.Flags(entry.flags))); });
        std::ranges::for_each(table.columns, add);
        rows_[&table].push_back(Join(row, "\t"));
    }

    static Block FieldOf(const Entry& entry, const Column& column) {
        if (const auto told = entry.fields.find(column.name); told != entry.fields.end()) return told->second;
        if (!column.usual) entry.block.place.Fail(entry.name + " needs the field " + column.name);
        // The usual value is read like one from the source, but carries the place of the record,
        // where a mistake in it will be reported.
        return {entry.block.place, column.name, SplitLines(*column.usual)};
    }

    // ---- Talks, messages and news. A save keeps none of their ids, so they are numbered as they come.

    void AddNamedSpoken(const Table& table, const Entry& entry) {
        // WriteSpoken takes the first line for granted, so an empty record has to end here.
        if (entry.block.lines.empty()) entry.block.place.Fail("this " + table.word + " says nothing");
        WriteSpoken(table, entry.id, entry.block.place.file, entry.block.lines);
    }

    // Gives out an id before its content is known, so that a row can point to one that is written
    // later.
    int32_t Reserve(const Table& table) {
        rows_[&table].emplace_back();
        return static_cast<int32_t>(rows_[&table].size() - 1);
    }

    void SetRow(const Table& table, int32_t id, std::vector<Both> cells) {
        const std::string number = std::to_string(id);
        // The id, the sort, an empty name and no flags, in the order of the header. The row must
        // have been reserved, or at() throws.
        cells.insert(cells.begin(), {number, number, std::string(), std::string("0")});
        rows_[&table].at(id) = Join(cells, "\t");
    }

    void WriteSpoken(const Table& table, int32_t id, const std::string& file,
                     std::span<const ScriptLine> lines) {
        if (table.word == "talk") return WriteTalk(table, id, ReadPages(file, lines, "who speaks"));
        if (table.word == "message")
            return WriteMessage(table, id, ReadPages(file, lines, "a style such as happy"));
        // What is neither talk nor message is news. Its texts become one cell and are measured
        // together.
        const Both article = Join(ReadTexts(file, lines), "%0A");
        SetRow(table, id, {std::string("0"), EndLines(article, kNewspaper, {file, lines[0].number})});
    }

    // Each speaker has a row, which leads to the next.
    void WriteTalk(const Table& table, int32_t id, const std::vector<Page>& pages) {
        RefuseUnfilledTexts(pages);
        // Has no step of its own, since the inner loop moves the page on. Pages labelled "a", none
        // and "b" give two rows: the first holds two texts and leads to a newly reserved row,
        // which holds one and ends the talk with -1.
        for (auto page = pages.begin(); page != pages.end();) {
            // The label "speaker" is read as if it were "none".
            const std::string who = page->label == "speaker" ? "none" : page->label;
            const int64_t speaker =
                forms_.Read(table, table.FindColumn("chara")->form, who, "a talk", page->place);
            std::vector<Both> texts = {EndLines(page->text, kTalk, page->place)};
            while (++page != pages.end() && page->label.empty())
                texts.push_back(EndLines(page->text, kTalk, page->place));
            const int32_t next = page == pages.end() ? -1 : Reserve(table);
            SetRow(table, id, {std::to_string(speaker), std::to_string(next), Join(texts, "\t")});
            id = next;
        }
    }

    void WriteMessage(const Table& table, int32_t id, const std::vector<Page>& pages) {
        std::vector<Both> styles, texts;
        for (const Page& page : pages) {
            // A page without a label repeats the style before it, so there are as many styles as
            // texts and they match by position. The first page has a label, so back() has
            // something to give.
            styles.push_back(page.label.empty() ? styles.back()
                                                : std::to_string(forms_.Read(table, "Styles_", page.label,
                                                                             "a message", page.place)));
            texts.push_back(page.text);
        }
        SetRow(table, id, {Join(styles, ","), Join(texts, ",")});
    }

    // ---- What scripts ask

    std::optional<int32_t> Find(const std::string& table, const std::string& name) override {
        return catalogue_.GetNames().Find(FindTable(table)->className, name);
    }
    std::vector<std::string> NamesOf(const std::string& table) override {
        return KeysOf(catalogue_.GetNames().All(FindTable(table)->className));
    }
    bool Holds(const std::string& table, int32_t id) override {
        return catalogue_.Records(*FindTable(table)).contains(id);
    }
    int32_t AddSpoken(const std::string& table, const std::string& file,
                      std::span<const ScriptLine> lines) override {
        // Reserved first, since a talk with several speakers reserves further rows while it is
        // written. The id goes back into the script.
        const int32_t id = Reserve(*FindTable(table));
        WriteSpoken(*FindTable(table), id, file, lines);
        return id;
    }
    void AddTranslation(const std::string& japanese, const std::string& english, const std::string& file,
                        int32_t line) override {
        // The result isn't used; the call is there for its checks of the two texts.
        ReadBoth(japanese + "|" + english, {file, line});
        // The first translation is kept. The Japanese alone is the key in text.txt, so the same
        // text can't have two translations, though it may be repeated with the same one.
        const auto [at, isNew] = translations_.emplace(japanese, english);
        if (at->second != english)
            Place{file, line}.Fail("elsewhere this text is \"" + at->second + "\" in English");
    }

    // ---- The files

    std::map<std::string, std::string> MakeFiles() {
        const std::string english = "English.lproj/";
        std::map<std::string, std::string> files = {{"strtbl.txt", scripts_.TextTable()}};
        for (const Table& table : Tables()) {
            // Holds both languages, which grow together line by line.
            Both text = std::string("@id\t@sort\t@name\t@flag");
            for (const Column& column : table.columns)
                text += "\t" + column.name;
            for (const Both& row : rows_[&table])
                (text += std::string("\n")) += row;
            files[table.file] = text.japanese + "\n";
            // A table without any difference between the languages gets no English file.
            if (text.english != text.japanese) files[english + table.file] = text.english + "\n";
        }
        for (const auto& [key, translation] : translations_)
            files[english + "text.txt"] += InOneCell(key) + "\t" + InOneCell(translation) + "\n";
        return files;
    }

    // Loads them with the game's own loader. The rules are checked before, because their messages are clearer
    // than the loader's.
    void Prove(const std::map<std::string, std::string>& files) {
        DataManager::Init();
        // Fills the record classes, from which CheckRules takes its values. Each class must have
        // its file among those made, or at() throws.
        for (RecordClass* table : DataManager::Classes())
            table->LoadAll(String::FromUtf8(files.at(table->Format().File.ToUtf8())));
        CheckRules(catalogue_, resources_, mistakes_);
        mistakes_.Raise();
        velto::teskel::util::JarWriter pack;
        // The second load takes the whole pack, with the English files and the table of script
        // texts, which the first didn't touch.
        for (const auto& [name, text] : files)
            pack.Add(String::FromUtf8(name), text);
        DataManager::LoadAllData(pack.ToByteArray());
    }

    const std::vector<Resource>& resources_;
    // Members are built in the order written here: the catalogue needs the mistakes, and the forms
    // need the names of the catalogue.
    Mistakes mistakes_;
    Catalogue catalogue_;
    Forms forms_;
    ScriptCompiler scripts_{*this};
    // The address of a table can be the key because Tables() keeps one list for the whole run.
    std::map<const Table*, std::vector<Both>> rows_;
    std::map<std::string, std::string> translations_;  // of the texts in scripts
};

}  // namespace

std::map<std::string, host::Bytes> CompileTables(const std::filesystem::path& folder,
                                                 const std::vector<Resource>& resources) {
    return Compiler(folder, resources).Run();
}

// Runs the full compilation for what it leaves behind, the records loaded in the game's classes,
// and drops the bytes. The names are copied out, as the compiler ends with this call.
Names LoadTables(const std::filesystem::path& folder, const std::vector<Resource>& resources) {
    Compiler compiler(folder, resources);
    compiler.Run();
    return compiler.GetNames();
}

}  // namespace tarnwick::content
