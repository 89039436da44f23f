/*
 * Checks how Config settles its static settings from three sources: built-in values, the game's
 * values given to Create, and a settings.txt in the assets folder. The file beats the game's
 * values, and names and types are checked on the way in. Other tests set the fields by hand and
 * then look at what Init or ConvertExtension derives from them. All of this is state shared by the
 * whole process, so each test runs in a fixture that puts it back.
 */
#include "base/common/cfg/Config.h"

#include <gtest/gtest.h>

#include "base/Value.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::common::cfg {
namespace {

// Every test finds the settings as they were, and leaves them so.
class ConfigTest : public testing::Test {
protected:
    // Runs after a failed test too. Tests also assign fields directly: SiteAddresses leaves
    // APPLI_TYPE at 0, and GameValuesWinByName needs 2.
    void TearDown() override {
        Config::Create(&before_);
        Config::Create(nullptr);
    }

    // Filled when the fixture is built, before the test body runs. GoogleTest builds a new fixture
    // for each test.
    const Config::GameValues before_ = Config::All();
};

TEST_F(ConfigTest, GameValuesWinByName) {
    const Config::GameValues game = {{u"TESKEL_EDITOR", false}, {u"DEBUG", false},     {u"PID", 163},
                                     {u"APPLI_TYPE", 4},        {u"LOAD_ATLAS", true}, {u"APP_ID", u"x"},
                                     {u"LANG_HI_ENABLE", false}};
    Config::Create(&game);
    EXPECT_EQ(Config::PID, 163);
    EXPECT_EQ(Config::APP_ID, u"x");
    EXPECT_FALSE(Config::LANG_HI_ENABLE);
    EXPECT_EQ(Config::APPLI_TYPE, 2);  // the game's value counts only in the editor
    // Asks whether the game named the setting, whatever its value.
    EXPECT_TRUE(Config::IsGameValue(u"LOAD_ATLAS"));
    EXPECT_FALSE(Config::IsGameValue(u"SPLASH"));
}

TEST_F(ConfigTest, DebugOffersAllLanguages) {
    const Config::GameValues game = {{u"DEBUG", true}, {u"TESKEL_EDITOR", false}, {u"LANG_HI_ENABLE", false}};
    Config::Create(&game);
    // DEBUG beats the game's own false here; LANG_HK_ENABLE was not named at all.
    EXPECT_TRUE(Config::LANG_HI_ENABLE);
    EXPECT_TRUE(Config::LANG_HK_ENABLE);
}

TEST_F(ConfigTest, AnotherTypeIsAnError) {
    // A number is not converted to a flag, not even 1.
    const Config::GameValues number = {{u"DEBUG", 1}};
    EXPECT_THROW(Config::Create(&number), ArgumentException);
}

TEST_F(ConfigTest, SettingsFileWins) {
    const TemporaryFolder folder;
    // The file must be in place before Create runs. The game's PID of 163 is there to be beaten.
    const auto create = [&](std::string_view lines) {
        host::Files::Write(folder / "settings.txt",
                           std::span(reinterpret_cast<const uint8_t*>(lines.data()), lines.size()));
        host::Assets::SetFolder(folder);
        const Config::GameValues game = {{u"PID", 163}, {u"DEBUG", false}};
        Config::Create(&game);
    };
    // Covers a comment, a CR before the line end, an empty line and missing spaces. A line is
    // split at its first equals sign, so the address keeps ?a=b, and null gives a null string, not
    // the word.
    create("# hosts\nPID = 7\r\n\nWEB_ROOT = https://a.invalid/?a=b\nHTTPS=true\nAPP_ID = null\n");
    EXPECT_EQ(Config::PID, 7);
    EXPECT_EQ(Config::WEB_ROOT, u"https://a.invalid/?a=b");
    EXPECT_TRUE(Config::HTTPS);
    EXPECT_TRUE(Config::APP_ID.IsNull());
    EXPECT_THROW(create("PIT = 7"), ArgumentException);
    const std::pair<const char*, String> wrong[] = {{"HTTPS = 1", u"settings.txt: HTTPS"},
                                                    {"PID = x", u"settings.txt: PID"}};
    for (const auto& [line, place] : wrong) {
        try {
            create(line);
            ADD_FAILURE() << line;
        } catch (const FormatException& error) {
            // Position 0 means that the message begins with the file and the setting.
            EXPECT_EQ(error.Message().IndexOf(place), 0) << line;
        }
    }
}

TEST_F(ConfigTest, SiteAddresses) {
    const struct {
        int32_t Kind, Build, Language;
        String Site;
    } cases[] = {
        {2, 0, 1, u"https://www.tarnwick.invalid/android/en/?pid=25&from=on50"},
        {2, 1, 0, u"https://www.tarnwick.invalid/android/amazon/?pid=25&from=on50"},
        {2, 3, 0, u"https://stg.portal.tarnwick.invalid/cs/cpsite.html?id=2"},
        {3, 0, 1, u"https://www.tarnwick.invalid/iphone/en/?pid=25&from=on50"},
        {4, 0, 0, u"https://store.tarnwick.invalid/developer"},
        {0, 0, 0, u"http://carrier.invalid/?&from=gm25"},
    };
    for (const auto& c : cases) {
        Config::APPLI_TYPE = c.Kind;
        Config::BUILD_TYPE = c.Build;
        Config::LANGUAGE = c.Language;
        // Init builds the addresses from the three fields, so they have to be set first.
        Config::Init(u"http://carrier.invalid/games/sample.jar");
        EXPECT_EQ(Config::URL_SITE, c.Site);
    }
    // Still kind 0 from the last case: the jar's name is cut off and the ../ parts stay
    // unresolved.
    EXPECT_EQ(Config::URL_REGIST, u"http://carrier.invalid/games/../../cgi/regist.php?&pid=25");
}

TEST_F(ConfigTest, ExtensionsOfOlderDevices) {
    // Replaced wherever it occurs, not just at the end.
    EXPECT_EQ(Config::ConvertExtension(u"a.gif/b.gif"), u"a.png/b.png");
    EXPECT_EQ(Config::ConvertExtension(u"song.mld"), u"song.ogg");
    Config::APPLI_TYPE = 1;
    EXPECT_EQ(Config::ConvertExtension(u"a.gif"), u"a.gif");
}

}  // namespace
}  // namespace tarnwick::velto::common::cfg
