// The part of StreamUtil that translates the texts of saves.
#include <mutex>
#include <unordered_map>
#include <unordered_set>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JString.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::util {

using common::cfg::Config;

namespace {

constexpr char16_t kTableName[] = u"translate_table.txt";
// A text of 127 UTF-16 units is still translated, one of 128 is left alone.
constexpr int32_t kLongestText = 127;

// Maps each source text to its translation. The translations are also kept as a set, so that
// WriteTranslate can recognise a text that is already translated.
struct TranslateTable {
    void Add(const String& from, const String& to) {
        // A repeated text gets the newer translation but keeps its first place in order, so
        // SaveTable writes one line for it.
        if (replacements.insert_or_assign(from, to).second) order.push_back(from);
        results.insert(to);
    }

    std::unordered_map<String, String> replacements;
    std::unordered_set<String> results;
    std::vector<String> order;  // in which the texts came
};

std::mutex tableLock;
std::unique_ptr<TranslateTable> translateTable;

// Returns a table even if the file is missing or fails, so ReadTranslate doesn't try again for
// every text. Lines added before a failure stay.
std::unique_ptr<TranslateTable> LoadTable() {
    auto table = std::make_unique<TranslateTable>();
    try {
        const Bytes content = io::Storage::Read(io::Storage::MEDIA_RESOURCE, kTableName);
        if (content.IsNull()) return table;
        for (const String& line : java::lang::JString::New(content).Split(u'\n')) {
            const std::vector<String> fields = line.Split(u'\t');
            if (fields.size() >= 2) table->Add(fields[0], fields[1]);
        }
    } catch (const std::exception& e) {
        Log::Info(kTableName, e);
    }
    return table;
}

// Texts that players wrote or read; numbers, addresses and order numbers are not.
bool Qualifies(const String& text) {
    if (text.IsNull() || text.Length() > kLongestText) return false;
    const auto view = text.View();
    // One character other than a digit is enough: "2024" is left out, "3.5" and "12:30" qualify.
    // An empty text has none and is left out.
    return std::any_of(view.begin(), view.end(), [](char16_t c) { return c < u'0' || c > u'9'; }) &&
           !text.StartsWith(u"http://") && !text.StartsWith(u"https://") && !text.StartsWith(u"GPA.");
}

// One line of the table holds one text, whatever it contains.
String KeyOf(const String& text) {
    // Windows line ends go first, or their carriage return would stay in the key. Lookup and
    // collection both use this form, so they have to change together.
    return text.Replace(u"\r\n", u"\n").Replace(u"\n", u"\\n").Replace(u"\t", u"\\t").Replace(u"\b", u"");
}

void SaveTable(const TranslateTable& table) {
    static const std::string path =
        host::Files::DataFolder() + "/Resources/Data/" + (Config::ROOT_FOLDER + kTableName).ToUtf8();
    std::string lines;
    for (const String& from : table.order) {
        if (!lines.empty()) lines += '\n';
        lines += from.ToUtf8() + '\t' + table.replacements.at(from).ToUtf8();
    }
    host::Files::Write(path, std::span(reinterpret_cast<const uint8_t*>(lines.data()), lines.size()));
}

}  // namespace

String StreamUtil::ReadTranslate(const String& text) {
    if (!TranslateEnable || !Qualifies(text)) return text;
    bool loaded = false;
    {
        const std::lock_guard lock(tableLock);
        loaded = translateTable != nullptr;
    }
    if (!loaded) {
        // Loaded without the lock, because the UI thread may be waiting for it.
        auto table = ui::IApplication::RunOnUiThread(LoadTable);
        const std::lock_guard lock(tableLock);
        // Another thread may have set a table meanwhile; that one stays and this one is dropped.
        if (!translateTable) translateTable = std::move(table);
    }
    const std::lock_guard lock(tableLock);
    const auto found = translateTable->replacements.find(KeyOf(text));
    if (found == translateTable->replacements.end()) return text;
    // Undoes the escapes of KeyOf. A Windows line end comes back as a plain line feed.
    return found->second.Replace(u"\\n", u"\n").Replace(u"\\t", u"\t");
}

void StreamUtil::WriteTranslate(const String& text) {
    if (!Config::TESKEL_EDITOR || !TranslateEnable || !Qualifies(text)) return;
    const std::lock_guard lock(tableLock);
    if (!translateTable) translateTable = std::make_unique<TranslateTable>();
    const String key = KeyOf(text);
    if (translateTable->replacements.contains(key) || translateTable->results.contains(key)) return;
    Log::Info(String::Of(text.Length()) + u":" + key);
    // A new text stands for itself, so reading it changes nothing until its line gets a
    // translation.
    translateTable->Add(key, key);
    SaveTable(*translateTable);
}

}  // namespace tarnwick::velto::teskel::util
