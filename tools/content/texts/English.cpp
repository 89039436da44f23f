/*
 * Reads the translations for the code's texts and writes them out as the tables that the game
 * looks them up in. The constructor goes through the file line by line and keeps track of the
 * section, while ReadLine sorts a line into the pairs, the hidden texts or the hidden paths. Table
 * then gives the pairs of one section, in the order of the file.
 */
#include "tools/content/texts/English.h"

#include <sstream>

#include "tools/content/Source.h"
#include "tools/content/texts/Literals.h"

namespace tarnwick::content {
namespace {

std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view kBlanks = " \t\r";
    // For a line of blanks find_first_not_of gives npos; the minimum makes that the whole length,
    // and the end below becomes npos + 1 = 0.
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

}  // namespace

English::English(const std::filesystem::path& file) {
    if (!exists(file)) return;
    std::istringstream lines(ReadText(file));
    bool softKeys = false;
    int32_t number = 0;
    for (std::string whole; std::getline(lines, whole);) {
        const std::string where = file.string() + ":" + std::to_string(++number);
        const std::string_view line = Trimmed(whole);
        if (line.empty() || line.starts_with('#')) continue;
        if (line.starts_with('[')) {
            // Any other heading leads back to the ordinary texts.
            softKeys = line == "[soft keys]";
        } else if (!ReadLine(line, softKeys, where)) {
            throw SourceError(where + ": expected \"Japanese\" \"English\", or a text or path and -");
        }
    }
}

bool English::ReadLine(std::string_view line, bool softKey, const std::string& where) {
    if (!line.starts_with('"')) {
        // The blank is part of the mark: "game/debug/ -" gives "game/debug/", but a path that
        // merely ends in "-" is refused.
        if (!line.ends_with(" -")) return false;
        HiddenPaths.emplace_back(Trimmed(line.substr(0, line.size() - 1)));
        return true;
    }
    Pair pair{.SoftKey = softKey, .Where = where};
    if (!TakeQuoted(line, pair.Japanese)) return false;
    line = Trimmed(line);
    if (line == "-") {
        HiddenTexts.insert(pair.Japanese);
        return true;
    }
    if (!TakeQuoted(line, pair.Text) || !line.empty()) return false;
    Pairs.push_back(std::move(pair));
    return true;
}

std::string InOneCell(std::string_view text) {
    std::string cell;
    for (const char c : text)
        cell += c == '\n' ? "\\n" : c == '\t' ? "\\t" : std::string(1, c);
    return cell;
}

std::string English::Table(bool softKeys) const {
    std::string table;
    std::set<std::string_view> written;
    for (const Pair& pair : Pairs) {
        // The first pair wins. The section is tested first, so that a soft key can't take the
        // place of an ordinary text with the same Japanese.
        if (pair.SoftKey == softKeys && written.insert(pair.Japanese).second)
            table += InOneCell(pair.Japanese) + "\t" + InOneCell(pair.Text) + "\n";
    }
    return table;
}

}  // namespace tarnwick::content
