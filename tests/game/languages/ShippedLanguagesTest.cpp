// The languages against the content that ships with the game.
#include <gmock/gmock.h>

#include "base/common/cfg/Config.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/PackWriter.h"
#include "base/teskel/util/text/language/Records.h"
#include "base/teskel/util/text/language/State.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::util {
namespace {

using common::cfg::Config;
using java::util::JLocale;

class ShippedLanguagesTest : public testing::Test {
protected:
    // The data folder is moved to a temporary one before the preferences are deleted, so those of
    // a real player are not touched.
    ShippedLanguagesTest() {
        Config::DEBUG = Config::PRINT = false;
        host::Files::SetDataFolder(player_);
        host::Preferences::Main().DeleteAll();
        Encrypter::LoadKey();
        io::AssetReader::SetSecurity(nullptr, true);
    }
    // Language, preferences and settings are shared by the whole process, so the next test would
    // otherwise inherit them.
    ~ShippedLanguagesTest() override {
        Language::InitStaticFields();
        Language::SetNewLanguageState(Language::LANGUAGENEW_STATE_INIT);
        host::Preferences::Main().DeleteAll();
        io::AssetReader::SetSecurity(nullptr, deciphering_);
        Config::DEBUG = debug_, Config::PRINT = print_;
    }

    // Every file that a pack can change, as the game reads it.
    static std::map<String, String> Tables() {
        // The list of files comes from the language in use at the call, so the result has to be
        // fetched again after a pack is loaded.
        const auto archive = language::OpenArchive(language::kTablesArchive);
        std::map<String, String> tables;
        for (const auto& [name, format] : language::Formats(language::State::InUse()->DataFormats))
            tables[name] = language::DecodeUtf8(archive->GetData(name + u".txt"));
        return tables;
    }
    static bool Load(const String& pack) {
        return Language::SetLanguagePack(u"mine", language::EncodeUtf8(pack), false);
    }

private:
    const TemporaryFolder player_;
    // Members are initialised before the body of the constructor runs, so these hold the values
    // from before it changes them.
    const bool debug_ = Config::DEBUG, print_ = Config::PRINT,
               deciphering_ = io::AssetReader::IsDeciphering();
};

TEST_F(ShippedLanguagesTest, TheDeviceDecidesAndThePlayerMayChange) {
    const std::pair<JLocale, String> cases[] = {
        {JLocale::JAPAN, u"5日"}, {JLocale::UK, u"5 d"}, {JLocale::FRANCE, u"5 d"}, {JLocale::ROOT, u"5 d"}};
    for (const auto& [device, text] : cases) {
        // Forgets the choice of the previous pass, so that each device decides afresh. French and
        // the root locale have no pack of their own here and get English.
        Language::InitStaticFields();
        Language::Init(device);
        EXPECT_EQ(Language::LT(u"<0>日", 5), text) << device.ToString().ToUtf8();
        EXPECT_EQ(Language::GetSystemLanguagePackFiles().size(), 2u);
        EXPECT_TRUE(Language::IsLanguageSwitch());
    }
    // The last device in the list was the root locale, so the texts are English until the player
    // chooses Japanese below.
    EXPECT_EQ(Language::LT(u"<po=c>テストデータを使いますか？</co>"), u"<po=c>Use the test data?</co>");
    EXPECT_EQ(Language::TranslateSoftLabel(u"閉じる"), u"Close");
    ASSERT_TRUE(Language::SetLanguagePack(Language::VELTO_JAPANESE, nullptr, true));
    EXPECT_EQ(Language::LT(u"<0>日", 5), u"5日");
}

TEST_F(ShippedLanguagesTest, TheTemplateLoadsAsItIsAndSaysWhatEnglishSays) {
    Language::Init(JLocale::US);
    const auto english = Tables();
    // An untouched template must change no table, compared file by file with the English ones read
    // before.
    ASSERT_TRUE(Load(Language::MakeLangPackTemplate(false, 154).OrgData));
    for (const auto& [name, text] : Tables())
        EXPECT_EQ(text.ToUtf8(), english.at(name).ToUtf8());
    EXPECT_EQ(Language::LT(u"続きから"), u"Continue");

    // The other template holds the Japanese texts, so a lookup gives back its own key, tab and
    // placeholder included.
    ASSERT_TRUE(Load(Language::MakeLangPackTemplate(true, 154).OrgData));
    EXPECT_EQ(Language::LT(u"続きから\t<0>日"), u"続きから\t<0>日");
}

TEST_F(ShippedLanguagesTest, APackReachesEveryText) {
    Language::Init(JLocale::US);
    const auto english = Tables();
    language::PackWriter pack;
    pack.Header(u"@language", u"fr-FR");
    std::map<String, size_t> places;
    // Every record of the template gets the same mark, and the number of places at which it must
    // turn up is added up by file.
    for (const auto& [id, record] :
         language::ReadTemplate(language::ReadAsset(language::kEnglishTemplate)).ById) {
        pack.Record(id, {u"«ici»"});
        places[record.File] += record.Positions.size();
    }
    ASSERT_TRUE(Load(pack.Text()));
    for (const auto& [name, text] : Tables()) {
        // Splitting at a mark that occurs n times gives n + 1 parts. A file without records is
        // expected to hold 0 marks, which is what the map yields for a new key.
        EXPECT_EQ(text.Split(u'«').size() - 1, places[name]) << name.ToUtf8();
        // The same number of tabs as in English: a text may be replaced, but no column lost or
        // added.
        EXPECT_EQ(text.Split(u'\t').size(), english.at(name).Split(u'\t').size()) << name.ToUtf8();
    }
    // A text joined by tabs is translated part by part, so five parts give five marks.
    EXPECT_EQ(Language::LT(u"続きから\t<0>日\tはい\tセーブ\t戻る"), u"«ici»\t«ici»\t«ici»\t«ici»\t«ici»");
    EXPECT_EQ(Language::TranslateSoftLabel(u"はい"), u"«ici»");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
