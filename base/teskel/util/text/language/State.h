// All that depends on the language, in one value. The one in use never changes: a change is made on a copy,
// which then takes its place. So loading threads read without a lock, and a pack that fails half way leaves
// no trace.
#pragma once

#include <memory>
#include <unordered_set>

#include "base/teskel/util/text/language/TranslateCache.h"
#include "base/teskel/util/text/language/TranslationTable.h"

namespace tarnwick::velto::teskel::util::language {

class LanguagePack;

// How a data file is cut into lines, and those into segments.
struct LangPackFormat {
    char16_t LineCode = u'\n';
    char16_t SegCode = u'\t';
};
// By the file's name, small and without extension.
using Formats = std::unordered_map<String, LangPackFormat>;

struct State {
    static constexpr int32_t kNone = -1;

    // Good until the calling thread asks again. Keep a copy of the pointer for anything longer.
    static const std::shared_ptr<const State>& InUse();
    // While `change` runs, its thread alone already speaks the new language, also in the files it reads. An
    // error drops the copy. UI thread.
    static void Change(const std::function<void(State&)>& change);

    // ---- Found at start-up
    bool Initialized = false;
    int32_t BaseLanguage = kNone;  // the number that the settings and the device ask for
    LanguageConfig Config;
    std::vector<Language::PackFiles> Offered, Disabled;
    Formats DataFormats;
    std::function<void()> TranslateTableMethod;

    // ---- The choice
    String File;
    int32_t PriorityLanguage = kNone;          // the number, where the choice overrules the base
    std::shared_ptr<const LanguagePack> Pack;  // null for the two built-in languages

    // ---- Translations
    bool TranslateEnable = true;
    TranslationTable Texts, SoftLabels;
    std::unordered_set<String> Defines;  // sources among them that the pack has translated
    TranslationTable MultiLang, Console;
    // While translation is forced: applies the patterns, each replacement as the second argument turns it.
    std::function<String(const String&, const std::function<String(const String&)>&)> Force;

    std::shared_ptr<TranslateCache> Cache = std::make_shared<TranslateCache>();
};

}  // namespace tarnwick::velto::teskel::util::language
