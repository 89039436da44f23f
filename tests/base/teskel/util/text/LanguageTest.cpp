// Looking texts up, and choosing the language.
#include "base/teskel/util/text/Language.h"

#include "tests/base/teskel/util/text/EmptyPack.h"
#include "tests/base/teskel/util/text/SmallGame.h"

namespace tarnwick::velto::teskel::util {
namespace {

using io::PlayerPrefs;
using LanguageTest = SmallGame;

TEST_F(LanguageTest, FindsATextHoweverItIsSpelled) {
    Start(JLocale::US);
    // The first of two equal sources holds, so Too late is never seen. A source without a
    // translation is given back as it is.
    Language::SetTextTable({{u"搭乗口", u"Gate"},
                            {u"搭乗口", u"Too late"},
                            {u"半分だけ"},
                            {u"はい", u"Aye"},
                            {u"上<br>下", u"Up<br>down"},
                            {u"左\\t右", u"Left\\tright"},
                            {u"<po=r>端", u"<po=r><co=ff0000>Edge"},
                            {u"<co=255, 0, 16>赤</co>", u"<co=255,0,16>Red</co>"},
                            {u"<co=00FF00>緑", u"Green"},
                            {u"<co=F>短", u"Short"},
                            {u"<co=FF0000>赤<co=0, 0, 255>青", u"Both"},
                            {u"1\uFF5E2便", u"1-2"}});
    // The lookup evens out spellings before it compares: FF0010 and 255, 0, 16 are the same
    // colour, a line break matches <br>, and the two wave characters count as one. Where the
    // caller has its own <po=...>, that one is kept and the table's is dropped, and an open <co>
    // gets closed. A leading \b means that the text must not be translated.
    const std::pair<String, String> cases[] = {
        {nullptr, nullptr},
        {u"", u""},
        {u"搭乗口", u"Gate"},
        {u"半分だけ", u"半分だけ"},
        {u"はい", u"Aye"},  // over the library's
        {u"いいえ", u"No"},
        {u"戻る", u"Back"},  // a soft key
        {u"円", u"¥"},
        {u"\\5", u"¥5"},
        {u"搭乗口</st></co>", u"Gate</st></co>"},
        {u"<po=c>搭乗口</po>", u"<po=c>Gate</po>"},
        {u"<po=c>端", u"<po=c><co=ff0000>Edge</co>"},
        {u"上\r\n下", u"Up<br>down"},
        {u"左\t右", u"Left\tright"},
        {u"搭乗口\t謎\t\tいいえ", u"Gate\t謎\t\tNo"},
        {u"<co=FF0010>赤</co>", u"<co=255,0,16>Red</co>"},
        {u"<co=255,0,16>赤</co>", u"<co=255,0,16>Red</co>"},
        {u"<co=0,255,0>緑</co>", u"Green"},
        {u"<co=F>短", u"Short"},
        {u"<co=FF0000>赤<co=0, 0, 255>青", u"Both"},
        {u"1\u301C2便", u"1-2"},
        {u"\b搭乗口", u"搭乗口"},
        {u"電源キーを押さないでください。", u""},
        {u"ロードに失敗しました\n１つ前のデータへ戻しますか？", u"Load failed. Return to previous data?"},
    };
    for (const auto& [source, english] : cases) {
        EXPECT_EQ(Language::LT(source), english) << source.ToUtf8();
        // The second lookup may be answered from what the first one left in the cache, and must
        // not differ.
        EXPECT_EQ(Language::LT(source), english) << "again: " << source.ToUtf8();
    }
    // With false the text is not split at the tabs. As a whole it has no entry, so it stays
    // Japanese.
    EXPECT_EQ(Language::TranslateText(u"搭乗口\t謎\t\tいいえ", false), u"搭乗口\t謎\t\tいいえ");
    // Arguments are split at the tab and translated before they are put in: the first becomes
    // Gate, the 5 stays.
    EXPECT_EQ(Language::LT(u"<0>時間<1>分", u"搭乗口\t5"), u"Gate hr 5 min");
    EXPECT_EQ(Language::TranslateSoftLabel(u"海図"), u"Chart");
    // Soft labels have their own list. 搭乗口 is in the text table set above and is still not found
    // here.
    EXPECT_EQ(Language::TranslateSoftLabel(u"搭乗口"), u"搭乗口");

    Language::SetTranslateEnable(false);
    EXPECT_EQ(Language::LT(u"搭乗口"), u"搭乗口");
    EXPECT_EQ(Language::TranslateSoftLabel(u"海図"), u"海図");
    // Switching translation off doesn't reach the library's own texts.
    EXPECT_EQ(Language::LT(u"ﾊｲｽｺｱ"), u"High Score");
}

TEST_F(LanguageTest, JapaneseStaysAsItIs) {
    Start(JLocale::JAPAN);
    for (const String& text :
         {String(u"搭乗口"), String(u"はい"), String(u"戻る"), String(u"ﾊｲｽｺｱ"), String(u"BGM")})
        EXPECT_EQ(Language::LT(text), text);
    // Nothing is translated in Japanese, but arguments are still filled in.
    EXPECT_EQ(Language::LT(u"<0>便", 3), u"3便");
}

TEST(TranslateCacheTest, KeepsWhatIsAskedForEveryTwentyFrames) {
    language::TranslateCache cache;
    cache.Store({u"often"}, u"a", 0);
    cache.Store({u"once"}, u"b", 0);
    // The device and the arguments are part of the key, and empty arguments are not the same as
    // none.
    EXPECT_TRUE(cache.Find({.Source = u"often", .Device = 4}, 0).IsNull());
    EXPECT_TRUE(cache.Find({.Source = u"often", .Args = u""}, 0).IsNull());
    cache.RemoveExpired(19);
    // Being found renews an entry. At frame 20 often was last used one frame ago and stays, while
    // once has gone unused for the full 20 frames and is removed.
    EXPECT_EQ(cache.Find({u"often"}, 19), u"a");
    cache.RemoveExpired(20);
    EXPECT_EQ(cache.Find({u"often"}, 20), u"a");
    EXPECT_TRUE(cache.Find({u"once"}, 20).IsNull());
}

TEST_F(LanguageTest, StartsInTheLanguageOfTheDevice) {
    // The exclamation mark behind it switches that language off, so an Italian device gets English
    // although a pack is there, and the pack is missing from the titles below as well.
    Archive("language.dat", {{"fr.csv", kFrench},
                             {"ca.csv", "@language,fr-CA\n@title,Québécois"},
                             {"tc.csv", "@language,zh-TW"},
                             {"sc.csv", "@language,zh-CN"},
                             {"it.csv", "@language,it"},
                             {"config.inf", "[language settings]\ncode=it!\ncode=fr-FR\npriority=1"}});
    // The exact region comes first, so France gets fr-FR. Belgium has no pack of its own and gets
    // fr-CA, even though the settings give fr-FR a priority of 1. Hong Kong takes zh-TW and not
    // zh-CN.
    const std::pair<JLocale, String> cases[] = {
        {JLocale::JAPAN, u"ja-JP"},  {{u"ja", u"BR"}, u"ja-JP"}, {JLocale::UK, u"en-US"},
        {JLocale::FRANCE, u"fr-FR"}, {{u"fr", u"BE"}, u"fr-CA"}, {{u"zh", u"HK"}, u"zh-TW"},
        {JLocale::CHINA, u"zh-CN"},  {JLocale::ITALY, u"en-US"}, {JLocale::KOREA, u"en-US"},
    };
    for (const auto& [device, code] : cases) {
        Start(device);
        EXPECT_EQ(Language::GetLanguageCode(), code) << device.ToString().ToUtf8();
        EXPECT_EQ(Language::Japanese(), code == u"ja-JP");
    }
    std::string titles;
    for (const Language::PackFiles& pack : Language::GetSystemLanguagePackFiles())
        titles += pack.Title.ToUtf8() + " ";
    EXPECT_EQ(titles, "English Français 日本語 Québécois 中文(简体) 中文(繁體) ");
}

TEST_F(LanguageTest, AChoiceLastsUntilTheDeviceSpeaksAnotherLanguage) {
    Start(JLocale::KOREA);
    EXPECT_TRUE(Language::IsLanguageSwitch());
    Archive("language.dat", {{"ko.csv", "@language,ko"}, {"fr.csv", kFrench}});
    Start(JLocale::KOREA);
    EXPECT_EQ(Language::GetLanguageCode(), u"ko");  // English was only a makeshift
    // The pack has no texts at all, so this one comes from the library, which follows the language
    // of the pack.
    EXPECT_EQ(Language::LT(u"ﾊｲｽｺｱ"), u"최고 점수");

    // Each choice outlives a restart, even though ko.csv would suit the device better.
    for (const String& choice : {String(u"*Japanese"), String(u"fr.csv"), String(u"*English")}) {
        ASSERT_TRUE(Language::SetLanguagePack(choice, nullptr, true));
        Start(JLocale::KOREA);
        EXPECT_EQ(Language::GetLanguagePackFile(), choice);
    }
    // A new device language outweighs the last choice, which was English.
    Start(JLocale::JAPAN);
    EXPECT_EQ(Language::LT(u"搭乗口"), u"搭乗口");
}

TEST_F(LanguageTest, APackThatFailedIsTakenOnceItIsMended) {
    // The bad pack comes twice in a row to show that it stays refused on the next start. Once its
    // content is good again it is used, so a failure must not bar the name of the file for good.
    for (const auto& [pack, code] : {std::pair<const char*, String>(kFrench, u"fr-FR"),
                                     {"@language,fr\n#9999,x", u"en-US"},
                                     {"@language,fr\n#9999,x", u"en-US"},
                                     {kFrench, u"fr-FR"}}) {
        Archive("language.dat", {{"fr.csv", pack}});
        Start(JLocale::FRANCE);
        EXPECT_EQ(Language::GetLanguageCode(), code);
    }
}

TEST_F(LanguageTest, WithoutPacksOnlyTheOwnLanguageIsOffered) {
    std::filesystem::remove(PathOf("language.dat"));
    // A choice from earlier days. With no packs left it can't be kept, so the start below
    // overwrites it with the device's own language.
    PlayerPrefs::SetString(Language::PREF_LANG_PACK, u"*English");
    Start(JLocale::JAPAN);
    EXPECT_EQ(Language::GetSystemLanguagePackFiles().size(), 1u);
    EXPECT_FALSE(Language::IsLanguageSwitch());
    EXPECT_EQ(PlayerPrefs::GetString(Language::PREF_LANG_PACK), u"*Japanese");
    EXPECT_EQ(PlayerPrefs::GetInt(Language::PREF_LANG_MATCH), 1);

    // The row has only one of the two separators. This is an asset of the game and not a player's
    // pack, so the start fails instead of carrying on without it.
    Asset("language_pack_format.txt", "airlines,10");
    EXPECT_THROW(Start(JLocale::JAPAN), Exception);
}

TEST_F(LanguageTest, TheCodeTellsHowTextsAreWritten) {
    using enum Language::Languages;
    Config::LANGUAGE = Language::ENGLISH;
    // Macao counts as traditional Chinese, and the case of a code doesn't matter. Korean puts the
    // year first like Chinese but, unlike Chinese, uses blanks between words.
    const std::tuple<String, Language::Languages, bool, bool, String> cases[] = {
        {u"zh-CN", Chinese, true, false, u"中文(简体)"},
        {u"zh-MO", TraditionalChinese, true, false, u"中文(繁體)"},
        {u"KO", Korean, true, true, u"한국어"},
        {u"pt-BR", Portuguese, false, true, nullptr},
        {u"en-GB", English, false, true, nullptr},
        {u"x", Other, false, true, nullptr},
    };
    for (const auto& [code, language, yearFirst, blanks, title] : cases) {
        SpeakEmptyPack(code);
        EXPECT_EQ(Language::GetLanguage(), language) << code.ToUtf8();
        EXPECT_EQ(Language::IsJapaneseStyleCalendar(), yearFirst) << code.ToUtf8();
        EXPECT_EQ(Language::IsWakachiStyle(), blanks) << code.ToUtf8();
        EXPECT_EQ(Language::GetTitle(code), title);
    }
}

TEST_F(LanguageTest, SettingsHoldForTheirEdition) {
    Config::LANGUAGE = Language::ENGLISH;
    LanguageConfig config;
    // Lines before the first section are skipped, and so is the section for ja, whose no pair
    // would otherwise be an error. The flags for en combine to 3, and the general section behind
    // them doesn't undo that.
    config.Load(BytesOf(
        "ignored\n[ Config ]\nversion = 3\n[global settings:ja]\nno pair\n"
        "[global settings en]\nflag = Switch | create\n[global settings]\nflag=disable\n"
        "; a comment\n[language settings]\ncode=zh\npriority=1\ncode=PT\npriority=1\nflag=\ncode=fr!"));
    EXPECT_EQ(config.version_, 3);
    // Settings for zh also hold for zh-TW. Of two equal priorities the earlier entry ranks higher,
    // hence 103 and 102. An empty flag leaves the global 3 in force.
    const std::tuple<String, int32_t, int32_t> cases[] = {
        {u"zh-TW", 103, 3}, {u"pt-BR", 102, 3}, {u"fr", 0, LanguageConfig::Disable}, {u"de", 0, 3}};
    for (const auto& [code, priority, flag] : cases) {
        EXPECT_EQ(config.GetLanguageSettings(code).priority_, priority) << code.ToUtf8();
        EXPECT_EQ(config.GetLanguageSettings(code).flag_, flag) << code.ToUtf8();
    }
    // In turn: no equals sign, a setting before any code, a priority that is no number, and an
    // unknown flag.
    for (const char* line : {"no\tpair", "priority=1", "code=a\npriority=x", "code=a\nflag=switch|on"})
        EXPECT_THROW(config.Load(BytesOf(std::string("[language settings]\n") + line)), Exception) << line;
    try {
        config.Load(BytesOf("[config]\n\n\n version\t= x"));
        ADD_FAILURE();
    } catch (const Exception& error) {
        // Blank lines are not counted, so the fourth line is reported as 2, and the spaces around
        // its parts are tidied.
        EXPECT_EQ(error.Message(), u"Failed to load language setting.\r\n2:version = x");
    }
}

TEST_F(LanguageTest, ForcedTranslationReachesNamesFromJapaneseSaves) {
    // The two tables are matched by row, which makes Marsh the English for 沼空.
    Archive("xls.bytes",
            {{"Japanese.lproj/airlines.txt", "0\t沼空\t5"}, {"English.lproj/airlines.txt", "0\tMarsh\t5"}});
    // Each rule is a pattern, one or more tabs and a replacement; comments and lines without a tab
    // are skipped. The result is looked up in its turn, which is how 門 becomes 搭乗口 and then Gate.
    Asset("force_translation.txt", "// a comment\tx\nno tab\n^(\\d+)番\t\tNo. $1\n^門$\t搭乗口");
    Start(JLocale::US);
    EXPECT_EQ(Language::LT(u"\b沼空"), u"沼空");
    Language::StartForceTranslation();
    // The \b that otherwise protects a name is now overruled and removed at both ends.
    EXPECT_EQ(Language::LT(u"\b沼空\b"), u"Marsh");
    EXPECT_EQ(Language::LT(u"12番"), u"No. 12");
    EXPECT_EQ(Language::LT(u"門"), u"Gate");
}

TEST_F(LanguageTest, AControllerHasItsOwnWording) {
    // Lines go in pairs with blank ones left out, and tags and outer spaces are dropped, so Gate
    // turns into Stand.
    Asset("console_en.txt", "// touch, then controller\n<po=c>Gate\n\n  Stand  ");
    // Only rules for the language in use count, so the ja one has no effect. The last has nothing
    // to put in, and No stays as it is.
    Archive("language.dat", {{"cstext.txt", "en:\"Chart\" => \"<po=c>Map</po>\"\nja:No => x\nen:No =>"}});
    const auto words = [] { return Language::LT(u"<po=r>搭乗口\t海図\tいいえ\tここをタッチ"); };
    Start(JLocale::US);
    EXPECT_EQ(words(), u"<po=r>Gate\tChart\tNo\tTap here");
    Config::TESKEL_EDITOR = true;
    host::Preferences::Main().SetText("JOYSTICK_EMULATION", "Joystick");
    // The wording is chosen at the start, so the game has to start again after the switch to a
    // controller.
    Start(JLocale::US);
    EXPECT_EQ(words(), u"<po=r>Stand\tMap\tNo\tSelect this");
}

TEST_F(LanguageTest, HindiIsWrittenInTheShapesOfItsFont) {
    SpeakEmptyPack(u"hi-IN");
    // Only the plain code hi asks for the font's shapes; with a region the text stays in Unicode.
    EXPECT_EQ(Language::UnicodeToChanakya(u"\u0915\u093F"), u"\u0915\u093F");
    SpeakEmptyPack(u"hi");
    // Unicode stores the vowel sign i behind its consonant, but the font draws it in front. In the
    // first case E7 is the sign and B7 A4 the consonant, so the order is turned round.
    const std::pair<String, String> cases[] = {
        {u"\u0915\u093F", u"\u00E7\u00B7\u00A4"},
        {u"\u0938\u094D\u0924\u093F", u"\u00E7\u0113\u00CC"},        // the i before the whole conjunct
        {u"\u0927\u0930\u094D\u092E", u"\u00CF\u00D7\u00FC"},        // the hook behind its consonant
        {u"\u0915\u094D\u092F x", u"\u0136\u00D8 x"},                // a half form; Latin letters stay
        {u"\u201C\u0921\u093C\u201D", u"\u201C\u00C7\u00B8\u201D"},  // the font has no such quotes
        {u"\u093F\u0915\u094D", u"\u00E7\u00B7\u00A4\u00F7"},        // no neighbours at the ends
        {u"\u0915\u0930\u094D", u"\u00B7\u00A4\u00DA\u0115\u00F7"},
        {nullptr, nullptr},
    };
    for (const auto& [text, shapes] : cases)
        EXPECT_EQ(Language::UnicodeToChanakya(text), shapes) << text.ToUtf8();
    EXPECT_TRUE(Language::IsAlphabetInHindi(u"\u0915 a"));
    EXPECT_FALSE(Language::IsAlphabetInHindi(u"\u0915 "));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
