/*
 * Reads the source texts onto one shelf for each table, in two passes. The first cuts each file
 * into blocks, and Add shelves each block by its name and, where it can, by its number. The second
 * begins once all names are known: it gives ids to records that share those of another table, and
 * merges the fields and flags of models into the entries that are like them. Mistakes are thrown
 * where they are found and caught around each step, so the rest is still read. The pointers in
 * byId and read_ stay good because a std::map never moves its elements.
 */
#include "tools/content/tables/Catalogue.h"

#include <algorithm>

#include "tools/content/Source.h"
#include "tools/content/tables/Form.h"

namespace tarnwick::content {

namespace fs = std::filesystem;

namespace {

// A directory is walked in no fixed order, so the paths are sorted. The ids of spoken records
// depend on it, as they are counted in the order of reading.
std::vector<fs::path> ListSources(const fs::path& folder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".txt") files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

const Table& TableCalled(const std::string& word, const Place& place) {
    std::vector<std::string> words;
    for (const Table& table : Tables()) {
        if (table.word == word) return table;
        words.push_back(table.word);
    }
    place.Fail("no kind of record is called \"" + word + "\"" + Advice(word, words));
}

void CheckName(const std::string& name, const Place& place) {
    if (name.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_") != name.npos || std::isdigit(name[0]))
        place.Fail("\"" + name +
                   "\" can't be a name: that is small letters, digits and _, with a letter first");
    // Forms::Read takes "none" for -1 where a form ends with "?", so a record of that name could
    // not be meant there.
    if (name == "none" || name == "speaker") place.Fail("\"" + name + "\" has a meaning of its own");
}

// The words behind the head of a block, which leave it.
std::vector<std::string> TakeHeading(Block& block) {
    // SplitBlocks keeps what follows a head as a line with the head's own number. If the first
    // line has another number, nothing stood behind the head, and that line is already a field.
    if (block.lines.empty() || block.lines.front().number != block.place.line) return {};
    const std::vector<std::string> words = Split(Bare(block.lines.front()), ' ');
    block.lines.erase(block.lines.begin());
    return words;
}

void CheckField(const Table& table, const Block& field) {
    if (table.FindColumn(field.head)) return;
    // These four are allowed whatever columns the table has. They also join the advice, so a
    // misspelt "flags" is recognised.
    std::vector<std::string> known = {"name", "sort", "flags", "like"};
    if (std::ranges::count(known, field.head) > 0) return;
    for (const Column& column : table.columns)
        known.push_back(column.name);
    field.place.Fail("no " + table.word + " has a field \"" + field.head + "\"" + Advice(field.head, known));
}

}  // namespace

Catalogue::Catalogue(const fs::path& folder, Mistakes& mistakes) : folder_(folder), mistakes_(mistakes) {
    // Every table gets its shelf, even if no source fills it: Records looks it up with at(), which
    // throws for a missing key.
    for (const Table& table : Tables())
        shelves_[&table];
    for (const fs::path& file : ListSources(folder)) {
        // The outer Try gives up a whole file, for instance when SplitBlocks meets a tab. The
        // inner one gives up a single block and goes on with the next.
        mistakes.Try([&] {
            for (Block& block : SplitBlocks(file, SplitLines(ReadText(file))))
                mistakes.Try([&] { Add(std::move(block)); });
        });
    }
    for (const Table& table : Tables()) {
        for (auto& [name, entry] : shelves_[&table].byName) {
            // Where ids names another table, the number comes from there. A pattern is only a
            // model for others and keeps -1.
            if (FindTable(table.ids) && entry.block.head != "pattern")
                mistakes.Try([&] { NumberLikeOthers(table, entry); });
            if (!table.IsSpoken()) mistakes.Try([&] { ReadFields(table, entry, {}); });
        }
    }
}

void Catalogue::Add(Block block) {
    // Copied because the block is moved into its entry further down, while complaints still need
    // the place.
    const Place place = block.place;
    const std::vector<std::string> words = TakeHeading(block);
    const bool pattern = block.head == "pattern";
    if (pattern && words.size() != 2) place.Fail("write: pattern KIND NAME");
    const Table& table = TableCalled(pattern ? words[0] : block.head, place);
    // A number is written in the source only if the record is neither counted (spoken) nor
    // numbered like one of another table. "pattern KIND NAME" has none either.
    const bool numbered = !pattern && !table.IsSpoken() && !FindTable(table.ids);
    if (!pattern && words.size() != (numbered ? 2u : 1u))
        place.Fail("write: " + table.word + (numbered ? " NUMBER NAME" : " NAME"));

    const std::string& name = words.back();
    CheckName(name, place);
    Shelf& shelf = shelves_[&table];
    // The entry is shelved before its number is read, so others can still be like it if the number
    // is refused. Of two with one name the first stays.
    const auto [at, isNew] = shelf.byName.try_emplace(name, Entry{std::move(block), name});
    if (!isNew)
        place.Fail("the " + table.word + " \"" + name + "\" is there already, at " +
                   at->second.block.place.ToString());
    if (numbered) {
        // If ids holds no range, as with "gapless", numbers from 0 to 999 are allowed.
        const Range range = Range::Parse(table.ids).value_or(Range{0, 999});
        Number(table, at->second, static_cast<int32_t>(range.Read(words[0], "its number", place)));
    } else if (!pattern && table.IsSpoken()) {
        // Counts from 0: with two records on the shelf the next gets 2. A record added in an
        // earlier file therefore shifts the ids after it.
        Number(table, at->second, static_cast<int32_t>(shelf.byId.size()));
    }
}

void Catalogue::Number(const Table& table, Entry& entry, int32_t id) {
    // A number already taken fails before the id and the name are set, so names_ never learns of
    // the second record.
    const auto [at, isNew] = shelves_[&table].byId.emplace(id, &entry);
    if (!isNew) {
        entry.block.place.Fail(table.word + " " + std::to_string(id) + " is \"" + at->second->name +
                               "\" already, at " + at->second->block.place.ToString());
    }
    entry.id = id;
    names_.Add(table.className, entry.name, id);
}

void Catalogue::NumberLikeOthers(const Table& table, Entry& entry) {
    const std::map<std::string, int32_t>& others = names_.All(FindTable(table.ids)->className);
    if (!others.contains(entry.name))
        entry.block.place.Fail("there is no " + table.ids + " \"" + entry.name + "\"" +
                               Advice(entry.name, KeysOf(others)));
    Number(table, entry, others.at(entry.name));
}

// Fills the fields of an entry from its models first and then from its own lines. The heirs are
// the entries whose reading led here; they are passed by value, so each branch of models has its
// own line.
void Catalogue::ReadFields(const Table& table, Entry& entry, std::vector<const Entry*> heirs) {
    constexpr size_t kLongestLine = 64;  // of inheritance
    // This must come before the look into read_: an entry in a circle is in there already and
    // would return without a complaint.
    if (std::ranges::count(heirs, &entry) > 0)
        entry.block.place.Fail("\"" + entry.name + "\" is like itself");
    if (heirs.size() == kLongestLine)
        entry.block.place.Fail("too many are like one another, up to \"" + entry.name + "\"");
    // Several heirs may share a model, but it is read once. After that its fields are ready to be
    // copied.
    if (!read_.insert(&entry).second) return;
    heirs.push_back(&entry);

    std::map<std::string, Block> own;
    for (const Block& field : SplitBlocks(entry.block.place.file, entry.block.lines)) {
        mistakes_.Try([&] {
            CheckField(table, field);
            const auto [at, isNew] = own.emplace(field.head, field);
            if (!isNew)
                field.place.Fail(field.head + " was told already, in line " +
                                 std::to_string(at->second.place.line));
        });
    }
    // Taken out of the map, so that "like" itself does not end up among the fields.
    if (auto like = own.extract("like")) {
        std::map<std::string, Entry>& others = shelves_[&table].byName;
        for (const std::string& name : Split(AllWords(like.mapped()), ' ')) {
            if (!others.contains(name))
                like.mapped().place.Fail("there is no " + table.word + " \"" + name + "\"" +
                                         Advice(name, KeysOf(others)));
            Entry& model = others.at(name);
            ReadFields(table, model, heirs);
            // The model holds what it inherited too. With "like a b" a field told by both comes
            // from b, the later one.
            for (const auto& [head, field] : model.fields)
                entry.fields.insert_or_assign(head, field);
            // Flags are not replaced but collected, models first, so that a later line can take
            // away with a minus what an earlier one gave.
            entry.flags.insert(entry.flags.end(), model.flags.begin(), model.flags.end());
        }
    }
    if (auto flags = own.extract("flags")) entry.flags.push_back(flags.mapped());
    // Comes last, so that the entry's own fields win over those of its models.
    for (const auto& [head, field] : own)
        entry.fields.insert_or_assign(head, field);
}

void Catalogue::CheckIds() const {
    for (const Table& table : Tables()) {
        const std::map<int32_t, const Entry*>& records = Records(table);
        for (const auto& [id, constant] : table.fixedIds) {
            if (records.contains(id)) continue;
            mistakes_.Add({folder_}, table.word + " " + std::to_string(id) +
                                         " is missing; the game counts on it as " + table.className +
                                         "::" + constant);
        }
        for (const auto& [id, entry] : records) {
            // Only the number just below is looked up, so ids 0, 1 and 4 give one complaint, about
            // 3. The table must start at 0, since a record 1 without a record 0 is a gap as well.
            if (table.ids != "gapless" || id == 0 || records.contains(id - 1)) continue;
            mistakes_.Add(entry->block.place, table.word + " " + std::to_string(id - 1) +
                                                  " is missing; this table can have no gaps");
        }
    }
}

}  // namespace tarnwick::content
