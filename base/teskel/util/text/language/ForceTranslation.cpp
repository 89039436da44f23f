// For those who check translations: a save or a replay that was made in Japanese shows in another language.
#include "base/java/lang/JString.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Pattern.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/Scanner.h"
#include "base/teskel/util/text/language/State.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

bool IsLatin(const String& text) {
    // An empty text counts as Latin too.
    return std::ranges::all_of(text.View(), [](char16_t c) { return c <= 0xFF; });
}

// The cells of the tables in both languages, side by side.
TranslationTable PairCells(JarInflater& tables) {
    constexpr int32_t kLongestName = 127;
    const auto cells = [&](const String& file, bool translated) {
        // Both languages are read through the same archive object, so the switch is set anew
        // before each read: off for the sources, on for their translations.
        tables.SetUseLanguagePack(translated);
        return java::lang::JString::New(tables.GetData(file)).Split(u'\t');
    };
    const String japaneseFolder = u"japanese.lproj/";
    TranslationTable pairs;
    for (const String& file : tables.GetFiles()) {
        const String twin = file.Replace(japaneseFolder, u"english.lproj/");
        if (!file.StartsWith(japaneseFolder) || !tables.Exist(twin)) continue;
        const std::vector<String> sources = cells(file, false), texts = cells(twin, true);
        // Cells are matched by position alone, so a translation with fewer cells is refused.
        // Surplus cells at its end are ignored.
        if (texts.size() < sources.size()) throw FormatException(twin + u" lacks cells.");
        for (size_t i = 0; i < sources.size(); i++) {
            const String& source = sources[i];
            // Left out are cells that are equal in both languages, longer than kLongestName, of
            // several lines, or Latin throughout, which covers numbers and empty cells.
            if (source != texts[i] && source.Length() <= kLongestName && !source.Contains(u"\n") &&
                !IsLatin(source))
                pairs[source] = texts[i];
        }
    }
    return pairs;
}

// Lines of a pattern, tabs and its replacement.
std::vector<std::pair<Pattern, String>> ReadPatterns(const String& file) {
    std::vector<std::pair<Pattern, String>> rows;
    for (Scanner lines(file); !lines.AtEnd();) {
        const String line = lines.Line();
        const std::vector<String> fields = line.Split(u'\t');
        const String pattern = fields.front().Trim();
        // The first field is the pattern and the last one the replacement, so several tabs may
        // stand between them.
        if (fields.size() < 2 || pattern.IsNullOrEmpty() || pattern.StartsWith(u"//")) continue;
        // While Japanese is spoken, only patterns in Latin characters are kept.
        if (!Language::Japanese() || IsLatin(pattern)) rows.emplace_back(pattern, fields.back().Trim());
    }
    return rows;
}

}  // namespace
}  // namespace language

void Language::StartForceTranslation() {
    language::State::Change([](language::State& state) {
        try {
            auto tables = Japanese() ? std::nullopt : language::OpenArchive(u"xls.bytes");
            // PairCells is done before the merge begins, so its exception leaves Texts as they
            // were. It is logged, and the patterns below are set up all the same.
            if (tables) state.Texts.merge(language::PairCells(*tables));
        } catch (const Exception& error) {
            Log::Info(error);
        }
        // The patterns are read once, here, and live on inside the function.
        state.Force = [patterns = language::ReadPatterns(language::ReadAsset(u"force_translation.txt"))](
                          String text, const std::function<String(const String&)>& translate) {
            // Each pattern sees what those before it have made, so the order of the lines in the
            // file counts. A replacement is translated only when its pattern is found.
            for (const auto& [pattern, replacement] : patterns)
                if (pattern.IsIn(text)) text = pattern.Replace(text, translate(replacement));
            return text;
        };
    });
}

}  // namespace tarnwick::velto::teskel::util
