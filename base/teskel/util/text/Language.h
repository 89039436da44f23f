// The texts of the game in the player's language. Japanese source texts are the keys.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::util {

class Language {
public:
    static void Init() {}                        // before the first form starts
    static inline bool TranslateEnable = false;  // whether texts are translated at all

    // The translation, with "<0>", "<1>" … filled from the tab-separated parts of `arg`.
    static String LT(const String& text, const String& arg = nullptr);
    static String LT(const String& text, int64_t arg) { return LT(text, String::Of(arg)); }

    // The text itself when it has no translation.
    static String TranslateText(const String& text, bool tabCheck = true);

    static bool Japanese();
    // Whether the installed edition of the game is the Japanese one.
    static bool JapanesePackage();

    // ---- Folders with resources made for the player's language
    static String GetFolder() { return Japanese() ? String(u"Japanese.lproj") : String(u"English.lproj"); }
    static inline Array<String> langPackFolders_;  // those of the language pack in use, looked into first
    // Whether the calling thread looks into the folders of the language pack.
    static bool UseResourceLanguage() { return !unuseResourceLanguage_; }
    static void SetUseResourceLanguage(bool use) { unuseResourceLanguage_ = !use; }
    // A file of a resource pack as the language pack in use has changed it; unchanged without one.
    static Bytes ConvertLanguagePack(const String& /*file*/, const Bytes& data) { return data; }

private:
    static inline thread_local bool unuseResourceLanguage_ = false;
};

}  // namespace tarnwick::velto::teskel::util
