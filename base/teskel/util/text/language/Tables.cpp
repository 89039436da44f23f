/*
 * Fills the State's text and soft label tables from tab-separated files and notes which sources
 * the pack has translated. Loading a language calls LoadPlainTables, while LoadTranslateTable
 * prefers a registered method to the archive. The setters change the State themselves, and inside
 * a running change they join its draft.
 */
#include "base/teskel/util/text/language/Tables.h"

#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/language/Assets.h"

namespace tarnwick::velto::teskel::util {
namespace language {
namespace {

Language::Rows ReadRows(JarInflater& archive, const String& file, bool translated) {
    archive.SetUseLanguagePack(translated);
    Language::Rows rows;
    // Lines are cut first, so a backslash and n that become a real break stay inside their text.
    for (const String& line : DecodeUtf8(archive.GetData(file)).Split(u'\n'))
        rows.push_back((file == kTextsFile ? line.Replace(u"\\n", u"\n") : line).Split(u'\t'));
    return rows;
}

Language::Rows ReadAndNoteDefines(JarInflater& archive, const String& file, State& state) {
    const Language::Rows rows = ReadRows(archive, file, true);
    if (!state.Pack) return rows;
    const Language::Rows english = ReadRows(archive, file, false);
    // The same file is read with and without the pack and compared row by row, so both must keep
    // the same order. If the row of Yes has Yes in English and Ja with the pack, Yes goes into
    // Defines.
    for (size_t i = 0; i < std::min(rows.size(), english.size()); i++) {
        if (rows[i].size() > 1 && english[i].size() > 1 && rows[i][1] != english[i][1])
            state.Defines.insert(rows[i][0]);
    }
    return rows;
}

}  // namespace

void LoadPlainTables(JarInflater& archive, State& state) {
    if (archive.Exist(kSoftLabelsFile))
        Language::SetSoftLabelTable(ReadAndNoteDefines(archive, kSoftLabelsFile, state));
    if (archive.Exist(kTextsFile)) Language::SetTextTable(ReadAndNoteDefines(archive, kTextsFile, state));
}

}  // namespace language

using language::State;

void Language::SetTextTable(const Rows& rows) {
    State::Change([&](State& state) { state.Texts = language::MakeTextTable(rows, !Japanese()); });
}

void Language::SetSoftLabelTable(const Rows& rows) {
    State::Change([&](State& state) { state.SoftLabels = language::MakeSoftLabelTable(rows); });
}

void Language::RegistTranslateTable(std::function<void()> method) {
    State::Change([&](State& state) { state.TranslateTableMethod = std::move(method); });
}

void Language::LoadTranslateTable() {
    State::Change([](State& state) {
        if (state.TranslateTableMethod) return state.TranslateTableMethod();
        // Errors of the registered method pass through, but one from the archive is only logged,
        // and the tables set before it stay.
        try {
            if (auto archive = language::OpenArchive(language::kTablesArchive))
                language::LoadPlainTables(*archive, state);
        } catch (const std::exception& error) {
            Log::Survived(u"the translations", error);
        }
    });
}

}  // namespace tarnwick::velto::teskel::util
