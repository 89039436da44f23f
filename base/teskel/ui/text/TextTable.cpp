/*
 * Keeps two maps from number to text behind one lock, and tells them apart by comparing the number
 * with USERHEAD. Regist looks a text up in Indexes, the reverse of the user's map, so the same
 * text under the same tag gets one number. SetTag has to come before Regist or Clear on the same
 * thread, as both work with that thread's tag. Load and Deserialize build a new map first and put
 * it in place when it is complete.
 */
#include "base/teskel/ui/text/TextTable.h"

#include <map>
#include <mutex>

#include "base/java/lang/JInteger.h"
#include "base/java/lang/JString.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::ui {

using util::StreamUtil;

namespace {

struct TextData {
    String Tag;
    String Text;
    // Compares the tag first and then the text, which makes the pair a key for Indexes: one text
    // under two tags is two entries.
    auto operator<=>(const TextData&) const = default;
};

// By index. Missing indexes are free, so a number from a damaged save costs no more than its own entry.
using Table = std::map<int32_t, TextData>;

struct State {
    Table System;
    Table User;
    std::map<TextData, int32_t> Indexes;  // of the user's texts; the lowest where one is there twice
    int32_t FirstFree = 0;                // no lower index is free
    std::mutex Lock;
};

// One for each thread: texts that another thread registers while a save is packed don't belong to that save.
thread_local String currentTag = u"";

State& GetState() {
    static State state;
    return state;
}

// A line is a number, a tab, a tag, a tab and the text. Other lines are skipped.
void ReadLine(const String& line, Table& table) {
    // Only the first two tabs divide the line; later ones belong to the text. For 12, shop and
    // Hello the tabs are at 2 and 7, so the tag is the 4 characters from 3 on.
    const int32_t first = line.IndexOf(u'\t');
    const int32_t second = first < 0 ? -1 : line.IndexOf(u'\t', first + 1);
    if (second < 0) return;
    int32_t id = -1;
    try {
        id = java::lang::JInteger::ParseInt(line.Substring(0, first));
    } catch (const Exception&) {
        return;
    }
    if (id < 0) return;
    // Lines end at a line feed, so a text has to spell its own line breaks as a backslash and an
    // n.
    const auto unescape = [](const String& text) { return text.Replace(u"\\n", u"\n"); };
    // When a number comes twice, the later line wins.
    table[id] = {unescape(line.Substring(first + 1, second - first - 1)),
                 unescape(line.Substring(second + 1))};
}

}  // namespace

void TextTable::SetTag(const String& tag) {
    currentTag = tag;
}

int32_t TextTable::Regist(const String& text) {
    State& state = GetState();
    const std::lock_guard lock(state.Lock);
    const TextData data{currentTag, text};
    const auto known = state.Indexes.find(data);
    if (known != state.Indexes.end()) return USERHEAD + known->second;
    // Steps over taken indexes. With 0, 1 and 3 taken and the search starting at 0, the new text
    // gets 2 and the next one 4.
    while (state.User.contains(state.FirstFree))
        state.FirstFree++;
    state.User.emplace(state.FirstFree, data);
    state.Indexes.emplace(data, state.FirstFree);
    return USERHEAD + state.FirstFree++;
}

String TextTable::Get(int32_t id) {
    State& state = GetState();
    const std::lock_guard lock(state.Lock);
    const Table& table = id < USERHEAD ? state.System : state.User;
    const auto found = table.find(id < USERHEAD ? id : id - USERHEAD);
    return found == table.end() ? String() : found->second.Text;
}

void TextTable::Clear() {
    State& state = GetState();
    const std::lock_guard lock(state.Lock);
    std::erase_if(state.User, [&](const auto& entry) { return entry.second.Tag == currentTag; });
    std::erase_if(state.Indexes, [&](const auto& entry) { return entry.first.Tag == currentTag; });
    // The gaps may lie anywhere, so the search starts over. Freed numbers are given out again: one
    // kept from before the clearing may later name another text.
    state.FirstFree = 0;
}

void TextTable::Load(util::JarInflater& archive) {
    // Filled without the lock, so other threads can read the old texts meanwhile. Without the file
    // it stays empty and still replaces them.
    Table table;
    if (const Bytes file = archive.GetData(u"strtbl.txt"); !file.IsNull()) {
        for (const String& line : java::lang::JString::New(file).Split(u'\n'))
            ReadLine(line, table);
    }
    const std::lock_guard lock(GetState().Lock);
    GetState().System = std::move(table);
}

void TextTable::Serialize(java::io::OutputStream& stream) {
    // Held until the last entry is written, so that the count matches the entries behind it.
    const std::lock_guard lock(GetState().Lock);
    const Table& table = GetState().User;
    StreamUtil::WriteInt(stream, static_cast<int32_t>(table.size()));
    for (const auto& [index, data] : table) {
        StreamUtil::WriteInt(stream, index);
        StreamUtil::WriteString(stream, data.Tag);
        StreamUtil::WriteString(stream, data.Text);
    }
}

void TextTable::Deserialize(java::io::InputStream& stream) {
    Table table;
    const int32_t count = stream.Available() > 0 ? StreamUtil::ReadInt(stream) : 0;
    if (count < 0) throw IOException(u"a table of " + String::Of(count) + u" texts");
    for (int32_t i = 0; i < count; i++) {
        const int32_t index = StreamUtil::ReadInt(stream);
        if (index < 0 || index > USERHEAD) ThrowIndexOutOfRange(index, USERHEAD);
        const String tag = StreamUtil::ReadString(stream);
        table[index] = {tag, StreamUtil::ReadString(stream)};
    }
    State& state = GetState();
    const std::lock_guard lock(state.Lock);
    // Reached only when everything was read; an exception before this leaves the present texts as
    // they were.
    state.User = std::move(table);
    state.Indexes.clear();
    // Goes upwards by index, and emplace keeps what is there, so a text at 2 and 7 is found as 2.
    for (const auto& [index, data] : state.User)
        state.Indexes.emplace(data, index);
    state.FirstFree = 0;
}

}  // namespace tarnwick::velto::teskel::ui
