// The texts of the game in the player's language. Every text is written in Japanese, and that source is the
// key under which its translation is found at the moment it is drawn. This class also decides which language
// is spoken: Japanese or English, which are built in, or that of a language pack, which translates the
// English.
//
//     g.DrawString(Language::LT(u"<0>便が到着", number), x, y);
//
// Any thread may ask; only the UI thread changes the language. A change happens as a whole or not at all.
// The code lies in language/, a file for each heading below.
#pragma once

#include <functional>
#include <vector>

#include "base/Array.h"
#include "base/teskel/util/text/LanguageConfig.h"

namespace tarnwick::java::util {
struct JLocale;
}

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::teskel::util {

class Language {
public:
    // ---- Lookup

    // The translation, with "<0>", "<1>" … filled from the tab-separated parts of `arg`, which are translated
    // too. Results are kept as long as they are asked for every 20 frames.
    static String LT(const String& text, const String& arg = u"");
    static String LT(const String& text, int64_t arg);
    static String LT(const String& text, const Exception& e) { return LT(text, e.ToString()); }

    // The text itself when it has no translation. With `tabCheck`, its tab-separated fields are then
    // translated one by one.
    static String TranslateText(const String& text, bool tabCheck = true);
    static String TranslateSoftLabel(const String& label);
    // The wording for a player with a controller; the text itself, and false, when there is none.
    static bool TranslateConsoleText(const String& text, String& result);
    static bool TranslateBuiltInMultiLangText(const String& text, String& result);

    static bool TranslateEnable();
    static void SetTranslateEnable(bool enable);
    static inline bool InternalTranslateEnable = true;  // off while the pieces of a translated text are drawn

    static void RemoveExpiredTranslateCache();  // once a frame
    static void ClearCache();

    // ---- Tables of the code's own texts

    using Rows = std::vector<std::vector<String>>;  // source, translation; shorter rows are left out
    static void SetTextTable(const Rows& rows);
    static void SetSoftLabelTable(const Rows& rows);
    static void ClearTextTable() { SetTextTable({}); }
    static void ClearSoftLabelTable() { SetSoftLabelTable({}); }
    static void LoadTranslateTable();  // both, from the content tables' archive or by the registered method
    static void RegistTranslateTable(std::function<void()> method);
    static String AdjustMacroScope(const String& text);  // closes open tags of colour, size and style

    // ---- Which language it is

    static constexpr int32_t JAPANESE = 0;
    static constexpr int32_t ENGLISH = 1;  // and that of every pack
    enum class Languages : int32_t {
        Japanese,
        English,
        Chinese,
        TraditionalChinese,
        Korean,
        Thai,
        French,
        German,
        Italian,
        Spanish,
        Portuguese,
        Russian,
        Arabic,
        Hindi,
        Turkish,
        Indonesia,
        Other,
    };

    static int32_t Get();  // JAPANESE or ENGLISH
    static int32_t Get(const java::util::JLocale& locale);
    static bool Japanese() { return Get() == JAPANESE; }
    static bool English() { return Get() == ENGLISH; }
    static String GetLanguageCode();  // "fr-FR"
    static Languages GetLanguage();
    static String GetTitle(const String& code);  // a language's name for itself; null for most

    static bool IsJapaneseStyleCalendar();    // year, month, day
    static bool IsWakachiStyle();             // blanks stand between the words
    static bool IsJapaneseStyleTextLayout();  // a line may end after any character
    static bool IsShortWords();               // texts need no more room than the Japanese ones
    static bool IsUSA();
    static bool JapanesePackage();  // whether the installed edition of the game is the Japanese one

    // Folders with resources made for the language; those of a pack, null without one, are looked into first.
    static String GetFolder(int32_t language);
    static String GetFolder() { return GetFolder(Get()); }
    static Array<String> GetLanguagePackFolders();
    // Whether the calling thread looks into the folders of the language pack.
    static bool UseResourceLanguage() { return !unuseResourceLanguage_; }
    static void SetUseResourceLanguage(bool use) { unuseResourceLanguage_ = !use; }

    // ---- Start-up

    static constexpr char16_t PREF_LANG_PACK[] = u"_language_pack";
    static constexpr char16_t PREF_LANG_MATCH[] = u"_language_pack_match";  // the device's language was there
    static constexpr char16_t PREF_LAST_LOCALE[] = u"_language_pack_locale";
    static constexpr char16_t PREF_CUSTOM_LANG_LOCATION[] = u"_language_pack_location";
    static constexpr char16_t PREF_CUSTOM_LANG_SEND[] = u"_language_pack_send";
    static constexpr char16_t PREF_LANG_NEW[] = u"_language_pack_new";  // how many the player was offered
    static constexpr char16_t PREF_USER_CHANGED[] = u"_language_pack_userchanged";

    static void Init();  // the player's last choice, else the device's language
    static void Init(const java::util::JLocale& device);
    static void InitStaticFields();

    struct PackFiles {
        String Title;
        String Files;  // for SetLanguagePack
        String Code;
    };
    static std::vector<PackFiles> GetSystemLanguagePackFiles();  // what the game offers, the likeliest first
    static LanguageConfig::Settings GetSettings();
    static bool IsLanguageSwitch();
    static bool IsLanguageCreate();

    // In the editor a developer can have the texts of another input device.
    static bool IsJoystickEmulation();
    static bool IsKeyboardEmulation();

    // ---- The mark on the language button while there are languages that the player has not seen

    static constexpr int32_t LANGUAGENEW_STATE_INIT = 0;
    static constexpr int32_t LANGUAGENEW_STATE_NONE = 1;
    static constexpr int32_t LANGUAGENEW_STATE_DISP = 2;
    static void CheckNewLanguage();
    static void SaveNewLanguage();
    static void DeleteNewLanguage();
    static void SetNewLanguageState(int32_t state) { newState_ = state; }
    // A frame of -1 moves on by itself.
    static void DrawNewLanguage(ui::Graphics& g, int32_t x, int32_t y, int32_t yFrame, int32_t sebFrame);

    // ---- Switching

    static constexpr char16_t VELTO_JAPANESE[] = u"*Japanese";
    static constexpr char16_t VELTO_ENGLISH[] = u"*English";
    static constexpr char16_t kCustomPackFile[] = u"_custom_lang_pack.csv";  // in the data folder
    static constexpr int32_t kMaxPackBytes = 8 << 20;

    // `file` is one of the two above, the files of a pack that the game offers, or where the player's own
    // pack came from. Without `data` the pack is read from where the game keeps it. False when it was
    // refused.
    static bool SetLanguagePack(const String& file, const Bytes& data, bool save);
    static String GetLanguagePackFile();
    static String GetCustomLanguagePackLocation();  // null when the player has none

    struct LanguagePackInfo {
        String Author, Code, Title, Appli, Version, Scale;
    };
    static LanguagePackInfo GetLanguagePackInfo(const Bytes& data);
    static LanguagePackInfo GetCustomLanguagePackInfo();  // an error when that pack can't be read

    // A file of a resource pack as the language pack in use has changed it; the same bytes without one.
    static Bytes ConvertLanguagePack(const String& file, const Bytes& data);

    // ---- The library's own translations

    static void MakeBuiltInMultiLangTable();
    // From the Japanese texts, or the English ones, to those of a language.
    using Pairs = std::vector<std::pair<String, String>>;
    static Pairs GetBuiltInLanguagePack(const String& code, bool jp);
    static void DrawDisplay_BUILTIN_TRANSLATE_TABLE(ui::Graphics& g, int32_t viewW, int32_t viewH,
                                                    int32_t frame);

    // ---- For translators

    // Translates also what a save or a replay holds in Japanese.
    static void StartForceTranslation();

    struct PackTemplate {
        String File;      // a name for it
        String OrgData;   // the pack to fill in
        String CopyData;  // with `separate`, what other packs translate already; null when nothing
    };
    static PackTemplate MakeLangPackTemplate(bool japanese, int32_t version, bool separate = false);

    // Leaves translators less to do: names that differ only by a number are derived from the first, and known
    // translations are filled in.
    struct OptimizedPack {
        String FileFooter;  // null when no known pack has helped
        String OriginalText;
        String CopyText;
    };
    static OptimizedPack OptimizeLanguagePack(const String& data, const String& templateSource,
                                              bool separate);

    // ---- Hindi, whose font has its shapes at Latin code points. UI thread.

    static inline bool UnicodeToChanakyaEnable = true;
    static bool CheckHindi();
    static String UnicodeToChanakya(const String& text);  // in other languages the text itself
    static String ExtractAlphabet(const String& text);    // visible ASCII; null when there is none
    static bool IsAlphabetOnly(const String& text);
    static bool IsAlphabetInHindi(const String& text);
    static String ReplaceOnce(const String& source, int32_t begin, const String& find, const String& replace);
    static String conv(const String& s);  // moves the font's shapes out of the way of Latin letters

private:
    static int32_t BaseNumber(const java::util::JLocale& device);

    static inline thread_local bool unuseResourceLanguage_ = false;
    static inline int32_t newState_ = LANGUAGENEW_STATE_INIT;
    static inline int32_t newFrame_ = 0;
};

}  // namespace tarnwick::velto::teskel::util
