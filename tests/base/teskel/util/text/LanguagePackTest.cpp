// Loading packs, well made and otherwise, and writing them for translators.
#include "base/teskel/util/text/language/LanguagePack.h"

#include <gmock/gmock.h>

#include <random>

#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/text/Font.h"
#include "tests/Paths.h"
#include "tests/base/teskel/util/text/SmallGame.h"

namespace tarnwick::velto::teskel::util {
namespace {

using io::Storage;
using testing::HasSubstr;

// Adds a snapshot of the visible state to the small game, so that a test can load a pack and
// compare before and after as plain strings.
class LanguagePackTest : public SmallGame {
protected:
    // Looks up the state in use on every call. Call it again after a load, because a successful
    // one puts another pack in place.
    static const language::LanguagePack& Pack() { return *language::State::InUse()->Pack; }

    // All that the player could notice.
    static std::string Everything() {
        // The parts are joined without separators, as the result is only ever compared with an
        // earlier snapshot. Anything new that a pack can change belongs in here, or a failed load
        // could alter it unnoticed.
        return Airlines() + Language::GetLanguageCode().ToUtf8() + Language::GetLanguagePackFile().ToUtf8() +
               Language::LT(u"搭乗口\tはい\t海図").ToUtf8() + std::to_string(ui::Font().GetFontScale()) +
               io::PlayerPrefs::GetString(Language::PREF_LANG_PACK).ToUtf8() +
               std::to_string(io::PlayerPrefs::GetInt(Language::PREF_USER_CHANGED)) +
               (Storage::Exists(Storage::MEDIA_DATAFOLDER, Language::kCustomPackFile) ? "stored" : "");
    }

    static std::string Repeated(const std::string& text, int times) {
        std::string all;
        while (times-- > 0)
            all += text;
        return all;
    }
};

TEST_F(LanguagePackTest, TranslatesTablesTextsAndTheLibrary) {
    Start(JLocale::JAPAN);
    EXPECT_THAT(Airlines(), HasSubstr("釣鐘航空"));
    ASSERT_TRUE(Language::SetLanguagePack(u"fr.csv", nullptr, true));
    // Only the name cells are translated; the ids and the fleet numbers must come through
    // untouched.
    EXPECT_EQ(Airlines(), "@id\tname\tfleet\n0\tAir Clochette\t3\n1\tAir Marais\t5");
    // A pack doesn't change the edition: the game still counts as English while it shows French.
    EXPECT_EQ(Language::Get(), Language::ENGLISH);
    // The parts between tabs are looked up one by one. What the French pack lacks, here the third
    // part, falls back to English and not to the Japanese source.
    EXPECT_EQ(Language::LT(u"搭乗口\tはい\tいいえ\t<0>便"), u"Porte\tOui\tNo\t<0> flights");
    EXPECT_EQ(Language::TranslateSoftLabel(u"海図"), u"Plan");
    EXPECT_EQ(Language::TranslateSoftLabel(u"はい"), u"Oui");
    EXPECT_EQ(ui::Font().GetFontScale(), 90);

    ASSERT_TRUE(Language::SetLanguagePack(u"*English", nullptr, true));
    EXPECT_EQ(Airlines(), kEnglishAirlines);
    EXPECT_EQ(Language::LT(u"搭乗口\tはい"), u"Gate\tYes");
    EXPECT_EQ(ui::Font().GetFontScale(), 100);
    EXPECT_TRUE(Language::GetLanguagePackFolders().IsNull());
}

TEST_F(LanguagePackTest, OfTwoFilesTheOwnHoldsOverTheCopy) {
    // Both files are for de and are used together, with the (org) file first. Text 1 is in both
    // and comes from there as Eigen; text 3 is only in the copy, so Tor is taken from it.
    Archive("language.dat",
            {{"de(cpy).csv", "@language,de\n#1,Kopie\n#3,Tor"}, {"de(org).csv", "@language,de\n#1,Eigen"}});
    Start(JLocale::GERMANY);
    EXPECT_EQ(Language::GetLanguagePackFile(), u"de(org).csv,de(cpy).csv");
    EXPECT_THAT(Airlines(), HasSubstr("Eigen"));
    EXPECT_EQ(Language::LT(u"搭乗口"), u"Tor");
}

TEST_F(LanguagePackTest, ReadsRecordsReferencesAndMacros) {
    Start(JLocale::US);
    // Each case gives the lines of a pack, the number of a text and its segments joined by a bar.
    // A row with an empty first cell adds a segment to the record above, and rows such as remark
    // don't end that record. A second #3 replaces the first one whole. MID counts from one, so
    // MID(#9,2,3) of Piste 1 is ist. A negative length leaves letters off the end, a negative
    // start counts from the end, and a reference that leads nowhere or in a circle gives an empty
    // text.
    const std::tuple<std::string, int32_t, std::string> cases[] = {
        {"#3,a\n,b\nremark,x\n#x,y\n,c\n", 3, "a|b|c"},
        {"#3,a\n,b\n#3,c", 3, "c"},
        {"#3,a\n#11,gone\n,too", 3, "a"},
        {"\"#3\",\"say \"\"a, b\"\"\"\r\n", 3, "say \"a, b\""},
        {"#4,Bonjour", 4, "<po=c>Bonjour</po>"},
        {"#4,<po=c><po=c>Bonjour", 4, "<po=c>Bonjour</po>"},
        {"#3,=#5\n#5, = #9 \n#9,Porte\n,Deux", 3, "Porte|Deux"},
        {"#3,=#5\n#5,=MID(#9,2,3)\n#9,Piste 1", 3, "ist"},
        {"#3,=mid(#9,1,-1) & '2'\n#9,Piste 1", 3, "Piste 2"},
        {"#3,=MID(#9,-3)&'unfinished\n#9,Piste 1", 3, "e 1"},
        {"#3,='x'&MID(#9,1,1)\n#9,Piste 1", 3, ""},
        {"#4,=MID(#9,1,2)\n#9,Piste 1", 4, "<po=c>Pi</po>"},
        // Texts that the pack leaves out are English. Texts that must still be worked out come first. Texts
        // that the game no longer has are ignored.
        {"#3,=MID(#1,1,-3)&'2'", 3, "Bluebell 2"},
        {"#3,=MID(#5,1,2)&'!'\n#5,=#9\n#9,Piste 1", 3, "Pi!"},
        {"#3,=MID(#400,1,-1)&'2'", 3, ""},
        {"#3,=#400", 3, ""},
        {"#3,=#5\n#5,=MID(#3,1)", 3, ""},
    };
    for (const auto& [lines, id, expected] : cases) {
        ASSERT_TRUE(Load(lines)) << lines;
        EXPECT_EQ(language::Join(Pack().GetRecords().at(id).To, u'|').ToUtf8(), expected) << lines;
    }
}

TEST_F(LanguagePackTest, TheHeaderGivesCodeFoldersAndScale) {
    Start(JLocale::US);
    // The folders run from the most exact to the most general, and zh-HK also tries zh-TW before
    // zh. A hyphen separates language and region, but an underscore is just dropped, so fr_fr
    // yields the single folder frfr. A scale of 0 counts as 100, and Thai is reduced further: 100
    // becomes 85.
    const std::tuple<std::string, std::string, int32_t> cases[] = {
        {"@language,fr_fr\n@scale,120%", "frfr", 120},
        {"@language,pt-br\n@scale,0", "pt-BR pt", 100},
        {"@language,../../zh-hk", "zh-HK zh-TW zh", 100},
        {"@language,th-TH\n@scale,100", "th-TH th", 85},
    };
    for (const auto& [lines, folders, scale] : cases) {
        ASSERT_TRUE(Load(lines)) << lines;
        const Array<String> found = Language::GetLanguagePackFolders();
        EXPECT_EQ(language::Join({found.begin(), found.end()}, u' ').ToUtf8(), folders);
        EXPECT_EQ(Pack().Scale, scale) << lines;
    }

    // Spaces around quoted cells don't matter, and v1.54 - x is cut down to 1.54. The title is the
    // language's own name, not the Mine from the file.
    const auto info = Language::GetLanguagePackInfo(
        BytesOf(" \"@Title\" ,\"Mine\"\n@version,v1.54 - x\n@author,Kim\n@language,ko_KR\n#1,a\n@scale,5"));
    EXPECT_EQ(info.Title + info.Version + info.Author + info.Code, u"한국어1.54KimkoKR");
    // Reading stops at the first text, so the @scale row behind #1 is not seen.
    EXPECT_TRUE(info.Scale.IsNull());
}

TEST_F(LanguagePackTest, LongerTextsGetSmallerLetters) {
    // AUTO depends on how wide the letters are, so the real fonts must be in place before the game
    // starts.
    std::filesystem::copy(SourcePath("content/Fonts"), folder_ / "content/Fonts");
    Start(JLocale::US);
    // Sixty-two letters still keep the full size and 74 come to about 81 percent. Twice as many
    // cost only a little more, about 75.
    for (const auto& [letters, scale] : {std::pair(30, 100), {62, 100}, {74, 81}, {150, 75}}) {
        ASSERT_TRUE(Load("@scale,AUTO\n#9," + std::string(letters, 'n')));
        EXPECT_NEAR(Pack().Scale, scale, 1) << letters;
    }
}

TEST_F(LanguagePackTest, ARecordTakesThePlaceOfItsSegments) {
    // A place is row and column from zero, and & joins several places of one text. Text 3 spans
    // two cells, a and b, because of the row that continues it.
    Asset("language_pack_template_en.txt", "1,t,0-1,b\n2,t,0-3&1-1,d\n3,t,2-0,a\n,,,b\n4,t,2-2,c\n5,u,0-7,x");
    // The two numbers are the character codes that end a row and a cell: 59 and 44 are the
    // semicolon and the comma, 10 and 9 the line feed and the tab.
    Asset("language_pack_format.txt", "T,59,44\nu,10,9");
    Archive("language.dat", {{"de.csv", "@language,de\n#1,B\n,B2\n#2,D\n,D2\n#3,AB\n#5,far"}});
    Start(JLocale::GERMANY);
    const Bytes data = BytesOf("a,b,c,d,;x\\,y,d;a,b,c");
    // The segments of a record replace the cells of the text, whatever their number: b becomes
    // B,B2, while a,b in the last row becomes the single AB. An escaped comma doesn't split a
    // cell, so d is column 1 of the second row. Text 4 isn't in the pack and stays c.
    EXPECT_EQ(language::DecodeUtf8(Language::ConvertLanguagePack(u"data/T.txt", data)),
              u"a,B,B2,c,D,D2,;x\\,y,D,D2;AB,c");
    EXPECT_EQ(Language::ConvertLanguagePack(u"t.csv", data), data);
    EXPECT_EQ(Language::ConvertLanguagePack(u"other.txt", data), data);
    // Split by line feeds and tabs, the data are a single cell, so column 7 of text 5 doesn't
    // exist.
    EXPECT_THROW(Language::ConvertLanguagePack(u"u.txt", data), FormatException);
}

TEST_F(LanguagePackTest, ABadPackLeavesEverythingAsItWas) {
    const std::string bad[] = {
        "#3,a\n\n",
        "#512,of another game",
        "#-1,a",
        "#3,=MID(#1)",
        "#3,=MID(#1,x)",
        "#1,abc\n#3,=MID(#1,2,3)",
        "#1,abc\n#3,=MID(#1,-2147483648,2147483647)",
        "#1,Air\t999",   // 999 would get into the cell of the fleet
        "#1,Air\n,999",  // the same
        "#1,Air\\",      // would swallow that cell
        "@scale,2000000000",
        "@language,th\n@scale,1",  // would come to 0
        "#3,<si=30000>a",
        "#3,<btn=A>",  // would fail in every frame
        "#3,<pic=gold,one>",
        "#1,<btn=A\n#3,=MID(#1,1)&'>'",
        "#5," + Repeated("<0>", 1000),
        "@title," + std::string(1000, 'a'),
        "#3," + std::string(100'000, 'a'),
        "#3,a\n" + Repeated(",a\n", 1000),
        "#1," + std::string(99, 'a') + "\n#2,=" + Repeated("MID(#1,1)", 40) +
            "\n#3,=" + Repeated("MID(#2,1)", 400),
        "remark," + std::string(Language::kMaxPackBytes, 'a'),
    };
    // Two devices give two starting languages, so the state that must survive is not just one
    // default.
    for (const JLocale& device : {JLocale::JAPAN, JLocale::FRANCE}) {
        Start(device);
        const std::string before = Everything();
        for (const std::string& lines : bad) {
            // Two good rows stand in front of the bad one. A loader that applied rows while
            // reading would leave them behind, so a pack has to be checked whole before it is put
            // in use.
            EXPECT_FALSE(Load("#8,Karte\n#6,Ja\n" + lines)) << lines.substr(0, 50);
            EXPECT_EQ(Everything(), before) << lines.substr(0, 50);
        }
        // What a download may bring instead of a pack: nothing at all, or a web page.
        for (const char* noPack : {"", "<html>Not found, sorry</html>"})
            EXPECT_FALSE(Language::SetLanguagePack(u"https://example.org", BytesOf(noPack), true));
        EXPECT_FALSE(Language::SetLanguagePack(u"never stored", nullptr, true));
        EXPECT_FALSE(Language::SetLanguagePack(u"missing.csv", nullptr, true));
        EXPECT_EQ(Everything(), before);
    }
}

TEST_F(LanguagePackTest, WhatTheEnglishHasATranslationMayHave) {
    // Limits are measured against the English text. It has four <0> here and the translation five,
    // and 5000 letters may grow to 10000, although far larger excesses are refused in the test
    // above.
    const std::string tags = "<pic=icon,<0>><0><0><0>", pages(5000, 'n');
    Asset("language_pack_template_en.txt", "1,text,0-1," + tags + "\n2,text,1-1," + pages);
    Start(JLocale::US);
    EXPECT_TRUE(Load("#1," + tags + "<pic=gold,∞,,2><btn=3, 1><si=20><0>\n#2," + pages + pages));
}

TEST_F(LanguagePackTest, NoDamageToAPackMovesTheCellsOfATable) {
    Start(JLocale::US);
    // The fixed seed makes every run damage the same bytes, so a failure can be repeated.
    std::mt19937 random(7);
    for (int round = 0; round < 150; round++) {
        std::string pack = kFrench;
        // Overwrites three bytes with characters that have a meaning in rows, formulas or tables.
        // The last of the 14, FF, never occurs in valid UTF-8.
        for (int i = 0; i < 3; i++)
            pack[random() % pack.size()] = "\n\t,\"#=&'()-1\\\xFF"[random() % 14];
        // The result is ignored on purpose. The pack may be taken or refused, but the table must
        // keep its cells either way.
        Language::SetLanguagePack(
            u"mine", Bytes::Of(std::span(reinterpret_cast<const uint8_t*>(pack.data()), pack.size())), false);
        EXPECT_THAT(Airlines(), testing::MatchesRegex("@id\tname\tfleet\n0\t[^\t\n]*\t3\n1\t[^\t\n]*\t5"))
            << pack;
    }
}

TEST_F(LanguagePackTest, ThePlayersPackComesBackUnlessItWasDamaged) {
    Start(JLocale::JAPAN);
    ASSERT_TRUE(Load("#3,Tor"));
    // Starting again stands for the next launch of the game, which has to find the stored pack by
    // itself.
    Start(JLocale::JAPAN);
    EXPECT_EQ(Language::LT(u"搭乗口"), u"Tor");
    EXPECT_EQ(Language::GetCustomLanguagePackLocation(), u"https://example.org/mine");

    Storage::Write(Storage::MEDIA_DATAFOLDER, Language::kCustomPackFile, BytesOf("@language,de\n#9999,x"));
    // The second start makes sure that the fallback is lasting and that the damaged file doesn't
    // come back into use.
    for (int start = 0; start < 2; start++) {
        Start(JLocale::JAPAN);
        EXPECT_EQ(Language::LT(u"搭乗口"), u"搭乗口");
        EXPECT_EQ(Language::GetLanguageCode(), u"ja-JP");
    }
}

TEST_F(LanguagePackTest, NamesThatDifferByANumberAreDerived) {
    // Gate 2 differs from Gate 1 in its last character, so it is written as all but that character
    // plus '2'. The second Gate is equal to the first and becomes a plain reference. The second
    // 123 is written out again, since there is only a number in it.
    const std::string sources =
        "10,t,0-0,Gate 1\n11,t,0-1,Gate "
        "2\n12,t,0-2,Gate\n13,t,0-3,Gate\n14,t,0-4,Gate7\n15,t,0-5,123\n16,t,0-6,123\n"
        "17,t,0-7,<po=c>\"A\"</po>\n,,,more";
    Asset("language_pack_template_en.txt", sources);
    Start(JLocale::US);
    const Language::PackTemplate made = Language::MakeLangPackTemplate(false, 105);
    EXPECT_EQ(made.File, Config::OUTPUT_CSV_NAME + u".csv");
    EXPECT_TRUE(made.CopyData.IsNull());
    EXPECT_THAT(made.OrgData.ToUtf8(), testing::EndsWith(R"("@version","1.05 - Do not change"
"@author","veltosoft"
"#00010","Gate 1"
"#00011","=MID(#00010,1,-1)&'2'"
"#00012","Gate"
"#00013","=#00012"
"#00014","=MID(#00012,1)&'7'"
"#00015","123"
"#00016","123"
"#00017","""A"""
,"more")"));

    // The template must load as a pack and, once its formulas are worked out, give back the very
    // texts it was made from.
    ASSERT_TRUE(Language::SetLanguagePack(u"mine", language::EncodeUtf8(made.OrgData), false));
    for (const auto& [id, record] : Pack().GetRecords())
        EXPECT_EQ(record.To[0], record.From[0]);
}

TEST_F(LanguagePackTest, WhatOtherPacksKnowIsSetApart) {
    // The pack b_xy.csv is given the language of the device that runs the test, so the language
    // can't be fixed in the expected results.
    const std::string lang = JLocale::GetDefault().GetLanguage().ToUtf8();
    Asset("language_pack_template_ja.txt", "1,t,0-0,門1\n2,t,0-1,門2\n3,t,0-2,塔\n4,lib.language,0-1,ﾊｲｽｺｱ");
    // The numbers have changed since the old template, so known translations are found by text and
    // table: old 7 is now 1 and brings Tor 1 along. The old 塔 belonged to the table other, so the
    // new one in t counts as untranslated.
    Archive("language.dat",
            {{"old/language_pack_template_ja.txt", "7,t,0-0,門1\n8,other,0-0,塔"},
             {"old/a_zz.csv", "\"@language\",\"zz\"\n\"#7\",\"wrong\"\n"},
             {"old/b_xy.csv", "\"@title\",\"Known\"\n\"@language\",\"" + lang + "\"\n#7,Tor 1\n#8,Turm"}});
    Start(JLocale::US);
    const Language::PackTemplate made = Language::MakeLangPackTemplate(true, 100, true);
    EXPECT_EQ(made.File, Config::OUTPUT_CSV_NAME + u"_xy.csv");
    EXPECT_THAT(made.OrgData.ToUtf8(), testing::EndsWith("\"@author\",\"\"\n\"#00003\",\"塔\""));
    EXPECT_THAT(made.CopyData.ToUtf8(), testing::StartsWith("\"@title\",\"Known\""));
    EXPECT_THAT(made.CopyData.ToUtf8(),
                testing::EndsWith("\"#00001\",\"Tor 1\"\n\"#00002\",\"=MID(#00001,1,-1)&'2'\""));
}

TEST_F(LanguagePackTest, TheLibraryKnowsSomeTextsInManyLanguages) {
    const std::string file = folder_ / "content/Library/VeltoLibrary.resource.langpack.bytes";
    host::Files::Write(file, Packed({{"ja.csv", "\"0\",\"いいえ\"\n\"2\",\"空\""},
                                     {"en.csv", "\"0\",\"No\""},
                                     {"fr.csv", "\"0\",\"Non\"\n\"1\",\"seul\""}})
                                 .Span());
    // The files are matched by their keys. Key 0 exists in English and French and gives the pair
    // No and Non, while key 1 is French only and key 2 Japanese only, so both drop out. For fr-CA
    // the plain fr.csv will do.
    EXPECT_EQ(Language::GetBuiltInLanguagePack(u"fr-CA", false), (Language::Pairs{{u"No", u"Non"}}));
    EXPECT_TRUE(Language::GetBuiltInLanguagePack(u"de", true).empty());
    Start(JLocale::FRANCE);
    EXPECT_EQ(Language::LT(u"いいえ"), u"Non");
    EXPECT_THAT(Language::MakeLangPackTemplate(false, 100).OrgData.ToUtf8(), HasSubstr("\"#00007\",\"Non\""));

    // One byte over the limit and the library's file is left aside: the game still starts, and the
    // text falls back to English.
    std::filesystem::resize_file(file, host::kLargestFile + 1);
    Start(JLocale::FRANCE);
    EXPECT_EQ(Language::LT(u"いいえ"), u"No");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
