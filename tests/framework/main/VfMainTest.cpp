/*
 * Drives the small game through its failures and its starts and looks at what is left behind: the
 * stored report, the message on the screen, preferences, records and settings. Errors are thrown
 * from the hooks of SmallBoot, and a few frames later the test reads Message and Report and
 * answers with keys. Tests of shipped files build their own content folder with AddContent and
 * then start the game on it.
 */
#include <filesystem>

#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "framework/form/engine/VfSpFormEngine.h"
#include "framework/surface/SurfaceManager.h"
#include "framework/surface/VfGameView.h"
#include "host/Errors.h"
#include "host/drawing/Screen.h"
#include "tests/framework/main/SmallGame.h"

namespace tarnwick::velto::framework::main {
namespace {

using teskel::io::PlayerPrefs;
using teskel::io::Storage;

class VfMainTest : public SmallGameTest {
protected:
    // With a service, the player can be asked to send the report there.
    void StartOnline() {
        Start();
        teskel::system::VeltoBase::SetOfflineMode(false);
    }
    // The mode is static and would otherwise reach into the next test.
    ~VfMainTest() override { teskel::system::VeltoBase::SetOfflineMode(true); }

    static std::string Report() { return host::Preferences::Main().GetText(VeltoEngine::PREF_ERROR); }

    // The game's content with some more files.
    void AddContent(const std::map<std::string, std::string>& files) {
        // SetFolder replaces the content as a whole, so what the game needs for a start is copied
        // along. Copying does not create missing parents, hence the Data folder comes first. A
        // second call in one test would fail, because the copy refuses files that already exist.
        for (const char* name : {"Fonts", "Library", "Data/encrypt_key.inf"}) {
            std::filesystem::create_directories(content_ / "Data");
            std::filesystem::copy(host::Assets::Folder() + "/" + name, content_ / name);
        }
        // Written after the copies, so a test can replace one of them, such as the key file.
        for (const auto& [name, text] : files)
            host::Files::Write(content_ / name, host::Bytes(text.begin(), text.end()));
        host::Assets::SetFolder(content_);
    }

    const TemporaryFolder content_;
};

TEST_F(VfMainTest, AnErrorOfAFormIsStoredAndShownAndThenTheGameEnds) {
    StartOnline();
    const int64_t errors = host::Errors::Count();
    const auto newcomer = New<form::VfFormBase>(form::FormStyles::Popup);
    // The form is pushed in the same update that throws, and it must not be on the stack
    // afterwards. The hook stays set for all ten frames, yet only one error may be counted.
    SmallBoot::onUpdate = [&] {
        forms().Push(newcomer);
        VfMain::AddErrorInfo(u"the pilot");
        VfMain::AddErrorInfo(u"his task");
        throw InvalidOperationException(u"no runway");
    };
    Frames(10);
    // The lines from AddErrorInfo come first and in the order they were added, then the error,
    // then one line for each form on the stack.
    EXPECT_THAT(Report(), testing::ContainsRegex("^the pilot\nhis task\n.*no runway\nForm Stack Trace:\n"
                                                 ".* type=.*,state=.*\n.* type=.*\n$"));
    EXPECT_EQ(host::Errors::Count(), errors + 1);
    EXPECT_EQ(forms().GetFormIndex(newcomer), -1);
    EXPECT_TRUE(Message().StartsWith(u"エラーが発生しました。"));

    Play("key Escape");
    EXPECT_FALSE(IsRunning());
}

// Without a service, nothing can be sent.
TEST_F(VfMainTest, OfflineThePlayerGetsTheReportHimself) {
    Start();
    static_cast<teskel::ui::IApplication*>(VfMain::GetInstance())->OnSupport();
    Frames(10);
    EXPECT_THAT(Message().ToUtf8(), testing::HasSubstr(data_.Path()));
    Play("key Return");

    SmallBoot::onUpdate = [] { throw InvalidOperationException(u"no runway"); };
    Frames(10);
    EXPECT_THAT(Message().ToUtf8(),
                testing::AllOf(testing::HasSubstr("no runway"), testing::HasSubstr(data_ / "error.txt")));
    const host::Bytes file = host::Files::Read(data_ / "error.txt").value();
    // The file the player is pointed to holds the same text as the stored report.
    EXPECT_EQ(std::string(file.begin(), file.end()), Report());
    Play("key Return");
    EXPECT_FALSE(IsRunning());
}

TEST_F(VfMainTest, AFormThatCannotBeDrawnDoesNotHideTheQuestion) {
    StartOnline();
    SmallBoot::onDraw = [] { throw InvalidOperationException(u"no picture"); };
    Frames(2);
    // An error in drawing alone is not reported, at least not within two frames.
    EXPECT_EQ(Report(), "");

    // Now the same error also comes from the update, which is reported. Drawing goes on failing
    // beneath the question, whose buttons must appear all the same.
    SmallBoot::onUpdate = SmallBoot::onDraw;
    Frames(10);
    EXPECT_FALSE(surface::VfGameView::Instance().Components().empty());  // its buttons
    Play("key Return");
    const auto support =
        Cast<form::VfFormBase>(forms().GetTopForm())->GetEngine<form::engine::VfSpFormEngine>();
    EXPECT_THAT(DescribeError(support->Error).ToUtf8(), testing::HasSubstr("no picture"));
    Play("key Escape");
    EXPECT_FALSE(IsRunning());
}

TEST_F(VfMainTest, ADeniedAccessIsToldButNotReported) {
    using teskel::util::NotPermitException;
    // Thrown while the form initialises. The message shows the last text, "Ask the owner.", and
    // not "denied", and no report is stored.
    SmallBoot::onInit = [](Engine&) {
        throw NotPermitException(NotPermitException::PermissionType::Storage, u"denied", u"Ask the owner.",
                                 nullptr);
    };
    Start();
    Frames(10);
    EXPECT_EQ(Message(), u"起動できません。\nAsk the owner.");
    EXPECT_EQ(Report(), "");
    Play("key Return");
    EXPECT_FALSE(IsRunning());
}

TEST_F(VfMainTest, OnlyAStartThatNeverEndedTakesTheRotationBack) {
    const String rotation = surface::SurfaceManager::PREF_AUTO_ROTATION;
    // Only the presence of the key is checked later, so the value does not matter.
    PlayerPrefs::SetInt(rotation, 0);
    Start();
    Start();
    EXPECT_TRUE(PlayerPrefs::HasKey(rotation));
    EXPECT_FALSE(PlayerPrefs::HasKey(VeltoEngine::PREF_STARTUP));

    // The unusable key stops the next start halfway, which leaves PREF_STARTUP at 1. The start
    // after that finds the mark and removes the rotation setting, whereas the two complete starts
    // above kept it.
    AddContent({{"Data/encrypt_key.inf", "no key"}});
    Start();
    EXPECT_EQ(PlayerPrefs::GetInt(VeltoEngine::PREF_STARTUP), 1);
    host::Assets::SetFolder("");
    Start();
    EXPECT_FALSE(PlayerPrefs::HasKey(rotation));
    EXPECT_TRUE(IsOnTop<SmallBoot>());
}

TEST_F(VfMainTest, ShippedSavesTakeOnlyFreePlacesUpToTheFirstGap) {
    Start();
    Frames(3);
    const Bytes system = Storage::Read(Storage::MEDIA_RECORDSTORE, u"0000");
    // Place 0000 is taken by the record of the first run and keeps its length. 0001 is free and
    // receives "b". 0002 is not shipped, so the search ends there and 0003 is never stored.
    AddContent({{"Data/save/0000.dat", "a"}, {"Data/save/0001.dat", "b"}, {"Data/save/0003.dat", "c"}});
    Start();
    EXPECT_EQ(host::Files::Length(data_ / "rs/0000"), system.Length());
    EXPECT_EQ(host::Files::Read(data_ / "rs/0001"), host::Bytes{'b'});
    EXPECT_FALSE(host::Files::Exists(data_ / "rs/0003"));
}

TEST_F(VfMainTest, TheContentChangesSettingsButNotThoseOfTheGame) {
    // Mixes line ends, a repeated key, a line without a value, an unknown key and a volume that is
    // no number, none of which may stop the reading. The version stays 123, which the game sets
    // itself, while pid is taken over. The height 320.50 is cut to 320.
    AddContent({{"SerializedObjects/VeltoEngineInterface",
                 "bgmVolume = 5\r\nbgmVolume = 6\nnonsense\nseVolume = loud\nunknown = 1\nversion = 900\n"
                 "pid = 7\n"
                 "viewport = (x:0.00, y:0.00, width:240.00, height:320.50)\nlandscapeGame = TRUE\n"},
                {"SerializedObjects/VeltoGameInterface", "frameRate=30"}});
    Start();
    Frames(3);
    using teskel::ui::SoundPlayer;
    EXPECT_EQ(SoundPlayer::GetInstance().GetVolume(SoundPlayer::TYPE_BGM), 255);
    EXPECT_EQ(SoundPlayer::GetInstance().GetVolume(SoundPlayer::TYPE_SE), 153);
    EXPECT_EQ(Config::APPLI_VERSION, 123);
    EXPECT_EQ(Config::PID, 7);
    EXPECT_EQ(VfMain::GetInstance()->GetViewport().Height, 320);
    EXPECT_TRUE(Config::FULLSCREEN);
    EXPECT_EQ(host::Screen::FrameRate(), 30);
}

}  // namespace
}  // namespace tarnwick::velto::framework::main
