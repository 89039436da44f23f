/*
 * Gathers complaints about content/english.txt and about Japanese literals in the code that have
 * no English. CheckPairs looks at the file by itself; Speak then loads its pairs into the game's
 * own language tables, and HasEnglish asks those tables for each literal that ListCode and
 * FindJapaneseLiterals bring up. Speak must run before the first HasEnglish, since the two meet
 * only in the global state of Language and Config.
 */
#include "tools/content/texts/Check.h"

#include <map>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/text/Language.h"
#include "tools/content/Source.h"
#include "tools/content/texts/English.h"
#include "tools/content/texts/Literals.h"
#include "tools/content/texts/Markup.h"

namespace tarnwick::content {
namespace {

namespace fs = std::filesystem;
using velto::common::cfg::Config;
using velto::teskel::util::Language;

void CheckPairs(const English& english, std::vector<std::string>& complaints) {
    std::map<std::pair<bool, std::string>, const English::Pair*> firsts;
    for (const English::Pair& pair : english.Pairs) {
        const auto complain = [&](const std::string& why) { complaints.push_back(pair.Where + ": " + why); };
        if (const std::string wrong = CompareMarkup(pair.Japanese, pair.Text); !wrong.empty())
            complain(wrong);
        if (HasJapanese(pair.Text)) complain("the English has Japanese in it");
        // try_emplace gives back the earlier pair when the key is taken, and otherwise this very
        // pair, which then agrees with itself. The key holds SoftKey, so a text may have one
        // English as a soft key and another elsewhere.
        const English::Pair* first = firsts.try_emplace({pair.SoftKey, pair.Japanese}, &pair).first->second;
        if (first->Text != pair.Text)
            complain(first->Where + " has another English for " + Quoted(pair.Japanese));
    }
}

void Speak(const English& english) {
    Config::LANGUAGE = Language::ENGLISH;
    Config::PRINT = Config::TESKEL_EDITOR = false;
    const auto rows = [&](bool softKeys) {
        Language::Rows rows;
        // "\\n" becomes a line feed only after the table was split into lines; earlier, a text of
        // two lines would break its row apart.
        for (const String& line : String::FromUtf8(english.Table(softKeys)).Split(u'\n'))
            rows.push_back(line.Replace(u"\\n", u"\n").Split(u'\t'));
        return rows;
    };
    Language::SetTextTable(rows(false));
    Language::SetSoftLabelTable(rows(true));
    Language::MakeBuiltInMultiLangTable();
}

// Tests and tools may write what they like.
std::set<std::string> ListCode(const fs::path& tree, const English& english) {
    std::set<std::string> files;
    for (const char* floor : {"base", "framework", "game"}) {
        // The iterator would throw for a folder that isn't there.
        if (!exists(tree / floor)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(tree / floor))
            if (entry.is_regular_file()) files.insert(entry.path().lexically_relative(tree).generic_string());
    }
    for (const std::string& path : english.HiddenPaths) {
        std::erase_if(files, [&](const std::string& file) {
            // "game/debug/" hides what lies below that folder, while "game/Debug.cpp" hides just
            // this one file. Both are compared with paths relative to the tree, written with
            // forward slashes.
            return path.ends_with('/') ? file.starts_with(path) : file == path;
        });
    }
    return files;
}

bool HasEnglish(const Literal& literal) {
    const String text = String::FromUtf8(literal.Text);
    const bool softKey = literal.For == Literal::Use::SoftKey;
    // Judged by what comes out: an answer that still has some Japanese in it counts as no English.
    return !HasJapanese(
        (softKey ? Language::TranslateSoftLabel(text) : Language::TranslateText(text)).ToUtf8());
}

}  // namespace

std::vector<std::string> CheckTexts(const fs::path& tree) {
    const fs::path source = (tree / "content/english.txt").lexically_normal();
    // English takes a missing file for an empty one, which would bring a complaint for nearly
    // every literal instead of this one error.
    if (!exists(source)) throw SourceError("There is no " + source.string());
    const English english(source);
    std::vector<std::string> complaints;
    CheckPairs(english, complaints);
    Speak(english);
    for (const std::string& file : ListCode(tree, english)) {
        for (const Literal& literal : FindJapaneseLiterals(ReadText(tree / file))) {
            if (literal.For == Literal::Use::Developer || english.HiddenTexts.contains(literal.Text))
                continue;
            if (HasEnglish(literal)) continue;
            complaints.push_back(file + ":" + std::to_string(literal.Line) + ": no English for " +
                                 (literal.For == Literal::Use::SoftKey ? "the soft key " : "") +
                                 Quoted(literal.Text));
        }
    }
    return complaints;
}

}  // namespace tarnwick::content
