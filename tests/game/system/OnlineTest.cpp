// The real game with a host in its settings: its start, and an airport's way to the support and back.
#include <filesystem>
#include <fstream>

#include "framework/form/engine/VfSpFormEngine.h"
#include "game/savedata/SaveInfo.h"
#include "game/system/VeltoService.h"
#include "game/system/form/HttpForm.h"
#include "host/Log.h"
#include "tests/base/teskel/system/ServiceServer.h"
#include "tests/game/FullAirport.h"
#include "tests/game/PlayFixture.h"

namespace tarnwick::system {
namespace {

using testing::HasSubstr;
using testing::StartsWith;
using velto::framework::form::engine::VfSpFormEngine;
using velto::teskel::system::ServiceServer;
using Trouble = host::WebServer::Trouble;

// A base class, because the host must stand in the settings before the game starts.
class ConfiguredHost : public ServiceServer {
protected:
    // Works on a copy of the assets, because the settings are changed. The lines are appended to
    // the existing file, and the folder is set last, when all of them are written.
    ConfiguredHost() {
        // The third line is the number of the user, which the tests find again as 424242.
        SetAnswer("login", Ok("100\n1700000000000\n424242\n777\n5"));  // knows of no newer version
        std::filesystem::copy(host::Assets::Folder(), content_.Path(),
                              std::filesystem::copy_options::recursive);
        std::ofstream settings(content_ / "settings.txt", std::ios::app);
        settings << "HTTPS = False\n";
        for (const char* name : {"SERVICE_HOST", "SUPPORT_HOST"})
            settings << name << " = " << Web().Root() << "\n";
        settings << "COM_PUB = " << Web().Root() << "/\n";
        host::Assets::SetFolder(content_);
    }
    // The stream is a temporary, so the file is closed and complete at the end of the statement,
    // before the folder is set again. It takes effect at the next start.
    void DemandAnswerAtStart() {
        std::ofstream(content_ / "SerializedObjects/VeltoServiceInterface") << "networkLevel = 2";
        host::Assets::SetFolder(content_);
    }
    // Runs after the destructor of PlayFixture, which is the later base. The game has thus ended
    // before its assets and settings change back.
    ~ConfiguredHost() {
        host::Assets::SetFolder("");
        velto::common::cfg::Config::Create(&before_);
    }

private:
    // Filled before the constructor's body, so it holds the values from before any change.
    const velto::common::cfg::Config::GameValues before_ = velto::common::cfg::Config::All();
    const TemporaryFolder content_;
};

class OnlineTest : public ConfiguredHost, public PlayFixture {
protected:
    // The network takes real time.
    void Await(const std::function<bool()>& condition) {
        const auto holds = [&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            return condition();
        };
        Until(holds, 1000);
    }
    String AwaitMessage() {
        Await([] { return !Message().IsNull(); });
        Frames(10);
        return Message();
    }
    // Starts the game afresh and opens the support from there, as each transfer may end the game.
    void OpenSupport() {
        Boot();
        Frames(5);
        static_cast<velto::teskel::ui::IApplication*>(main::Main::GetInstance())->OnSupport();
        Frames(10);
    }
    // Goes down to the second entry, types the code under which the support keeps the file, and
    // returns the message that follows.
    String Receive(const std::string& code) {
        OpenSupport();
        Keys({"Down", "Return"});
        Play("type " + code);
        Keys({"Return"});
        return AwaitMessage();
    }
    static std::string Saves() { return Text(VfSpFormEngine::SendSave()); }
    // Those that the player has saved himself: the end of a game saves, too.
    static std::string Airports() {
        // Each record gets its own block, so an airport that moved to another slot makes a
        // difference, too.
        std::string all;
        for (int32_t slot = 0; slot < kAutoSlot; slot++)
            all += Block(Text(StoredRecord(slot)));
        return all;
    }
};

TEST_F(OnlineTest, TheGameLogsInPlaysSavesAndIsKnownAtItsNextStart) {
    // Other scripts may be asked as well, and the order is free.
    EXPECT_THAT(TakeScripts(), testing::IsSupersetOf({"login", "counter", "appli"}));
    EXPECT_EQ(VeltoService::GetInstance().GetUserId(), u"424242");
    const int64_t begin = S::Gametime();
    Frames(30);
    EXPECT_GT(S::Gametime(), begin);
    ui::AppData::SaveGame();

    Boot();
    const std::vector<Request> requests = TakeRequests();
    // The number that the first login brought was stored, and now leads the first query.
    EXPECT_THAT(requests.at(0).query, StartsWith("userid=424242&"));
    EXPECT_EQ(requests.at(1).Field("values"), "boot+1");
    ui::AppData::LoadGame(kSlot);
    EXPECT_GT(S::Gametime(), begin);
}

TEST_F(OnlineTest, OnABadLineTheAirportIsThereAllTheSame) {
    ui::AppData::SaveGame();
    // The game has to start, load, run and save under each kind of trouble, without being logged
    // in.
    for (const Trouble trouble : {Trouble::HangsUp, Trouble::CutOff, Trouble::Rubbish, Trouble::Floods}) {
        Web().SetTrouble(trouble);
        Boot();
        EXPECT_FALSE(VeltoService::GetInstance().IsLogin());
        ui::AppData::LoadGame(kSlot);
        ShowPlayScreen();
        const int64_t begin = S::Gametime();
        Frames(30);
        EXPECT_GT(S::Gametime(), begin);
        ui::AppData::SaveGame();
    }
    Web().SetTrouble(Trouble::None);
    TakeRequests();
    Boot();
    const std::vector<Request> requests = TakeRequests();
    EXPECT_EQ(requests.at(0).Field("userid"), "424242");
    // The four starts that could not be reported were counted and kept: with this one they make 5.
    EXPECT_EQ(requests.at(1).Field("values"), "boot+5");
}

TEST_F(OnlineTest, AStartThatNeedsTheServiceSaysSoAndCostsNoSave) {
    DemandAnswerAtStart();
    host::SetLogSink([](std::string_view) {});
    ui::AppData::SaveGame();
    const std::string airports = Airports();
    for (const Trouble trouble : {Trouble::HangsUp, Trouble::Rubbish}) {
        Web().SetTrouble(trouble);
        Start();
        EXPECT_FALSE(AwaitMessage().IsNullOrEmpty());
        // Closes as many windows as there are, at most three, and stops as soon as the game has
        // ended.
        for (int32_t dialogs = 0; dialogs < 3 && IsRunning(); dialogs++)
            Keys({"Return"}), Frames(10);
        EXPECT_FALSE(IsRunning());
    }
    // The failed starts have added errors that belong to this test, so the fixture takes the
    // present count as expected.
    errors_ = host::Errors::Count();
    Web().SetTrouble(Trouble::None);
    TakeRequests();
    Boot();
    // The number of the user must have survived the starts that failed.
    EXPECT_EQ(TakeRequests().at(0).Field("userid"), "424242");
    EXPECT_TRUE(Airports() == airports);
}

// The start's own message says nothing of the network, and ends the game: it must not cover this one.
TEST_F(OnlineTest, ALoginFailsOnlyWhenThePlayerHasReadWhy) {
    Web().SetTrouble(Trouble::HangsUp);
    // Starts as false and is shared with the thread, which may still run when the test gives up.
    const auto failed = std::make_shared<std::atomic<bool>>();
    java::lang::JThread([failed] {
        EXPECT_THROW(VeltoService::GetInstance().ConnectLogin(true, true), IOException);
        *failed = true;
    }).Start();
    EXPECT_TRUE(AwaitMessage().StartsWith(u"ネットワーク接続に失敗しました。"));
    // While the message is open, the login has neither returned nor thrown. Only the Return lets
    // it go on.
    EXPECT_FALSE(*failed);
    Keys({"Return"});
    Await([&] { return failed->load(); });
}

TEST_F(OnlineTest, AnAirportGoesToTheSupportAndComesBack) {
    FullAirport::Grow(20, false);
    ui::AppData::SaveGame();
    const std::string airports = Airports();
    OpenSupport();
    // Two reports from two places: one from the system record, one from the preferences. Both must
    // arrive in info, and the one in the preferences is deleted after that.
    S::System::SetStrError(u"a save failed");
    host::Preferences::Main().SetText("@VFW_ERROR", "an old report");
    Keys({"Return"});
    AwaitMessage();
    Keys({"Return"});
    EXPECT_TRUE(AwaitMessage().StartsWith(u"送信を完了しました。"));
    EXPECT_THAT(TakeRequests().back().Field("name"), testing::EndsWith(") Tarnwick"));
    EXPECT_THAT(File("info"), HasSubstr("\na save failed\nerror=an old report\n"));
    EXPECT_EQ(host::Preferences::Main().GetText("@VFW_ERROR"), "");

    // Meanwhile he builds another in its place, and deletes that.
    Boot();
    NewGame(kSlot, u"Other");
    ui::AppData::SaveGame();
    // The slot is now both overwritten and forgotten, so what is found below can only come from
    // the support's copy.
    savedata::SaveInfo::Forget(kSlot);
    SetFile("1234.bin", File("save"));
    EXPECT_EQ(Receive("1234"), u"受信完了しました。");
    Keys({"Return"});
    EXPECT_FALSE(IsRunning());
    // What was received is, byte for byte, what was sent.
    EXPECT_TRUE(Saves() == File("save"));

    Boot();
    EXPECT_TRUE(Airports() == airports);
    // The entry for the slot has come back with the record, and no second slot was filled.
    EXPECT_TRUE(savedata::SaveInfo::Find(kSlot));
    EXPECT_FALSE(savedata::SaveInfo::Find(kSlot + 1));
    ui::AppData::LoadGame(kSlot);
}

// The support's copy may be the only one: it was made because something was wrong here.
TEST_F(OnlineTest, WhatCannotBeStoredStaysWithTheSupport) {
    ui::AppData::SaveGame();
    SetFile("1234.bin", Saves());
    host::SetLogSink([](std::string_view) {});
    // A folder with something in it takes the name under which the new record is to be written, so
    // storing it must fail.
    std::filesystem::create_directories(data_ / "rs/0001_new/in the way");
    EXPECT_THAT(Receive("1234").ToUtf8(), HasSubstr("0001_new"));
    // The support's copy is deleted only after the airport has been stored, so the same code works
    // once the obstacle is gone.
    EXPECT_NE(File("1234.bin"), "");

    errors_ = host::Errors::Count();
    std::filesystem::remove_all(data_ / "rs/0001_new");
    EXPECT_EQ(Receive("1234"), u"受信完了しました。");
    EXPECT_EQ(File("1234.bin"), "");
}

TEST_F(OnlineTest, ADamagedRecordKeepsNeitherTheOthersNorTheReportBack) {
    ui::AppData::SaveGame();
    const std::string path = data_ / "rs/0001";
    host::Bytes damaged = host::Files::Read(path).value();
    // Changes a single bit in the middle, so the record keeps its length and its place but is no
    // longer sound.
    damaged[damaged.size() / 2] ^= 1;
    host::Files::Write(path, damaged);
    OpenSupport();
    S::System::SetStrError(u"a save failed");

    // The first attempt is refused, to show that the report is still there for the second.
    Serve("save", [](const Request&) { return Refusal(1); });
    Keys({"Return"});
    AwaitMessage();
    Keys({"Return"});
    EXPECT_TRUE(AwaitMessage().Contains(u"リトライ"));
    std::string sent, information;
    Serve("save", [&](const Request& request) {
        (request.Field("file") == "info" ? information : sent) += request.body;
        return Ok();
    });
    Keys({"Return"});
    EXPECT_TRUE(AwaitMessage().StartsWith(u"送信を完了しました。"));
    // The damaged record goes out as it lies on the disk, so that the support can look at it.
    EXPECT_THAT(sent, HasSubstr(Block({damaged.begin(), damaged.end()})));
    EXPECT_THAT(information, HasSubstr("a save failed"));
    // Cleared only now that the report has arrived: after the refusal it was still sent.
    EXPECT_EQ(S::System::strError(), u"");
}

TEST_F(OnlineTest, AnAirportThatWasDeletedBeforeDoesNotComeBack) {
    ui::AppData::SaveGame();
    // The slot is forgotten and the system saved before the copy is made, so the copy itself says
    // that the airport was deleted. In the support test above the copy was older than the
    // deletion, and there the airport does return.
    savedata::SaveInfo::Forget(kSlot);
    ui::AppData::SaveSystem();
    SetFile("1.bin", Saves());
    EXPECT_EQ(Receive("1"), u"受信完了しました。");
    Boot();
    EXPECT_FALSE(savedata::SaveInfo::Find(kSlot));
}

TEST_F(OnlineTest, WhatDoesNotArriveWholeReplacesNothing) {
    ui::AppData::SaveGame();
    const std::string airports = Airports(), other = "save0\2\xFF" + Block("system") + Block("airport");
    EXPECT_EQ(Receive("1"), u"ファイルが見つかりません。");
    // One byte less than the blocks announce is enough to refuse the whole file.
    SetFile("2.bin", other.substr(0, other.size() - 1));
    EXPECT_EQ(Receive("2"), u"データが壊れています。");

    // The size is told truthfully, but the line breaks as soon as a part is asked for by its
    // position.
    Serve("save", [&](const Request& request) {
        if (request.fields.contains("pos")) Web().SetTrouble(Trouble::CutOff);
        return request.fields.contains("size") ? std::to_string(other.size()) : other;
    });
    EXPECT_TRUE(Receive("3").Contains(u"リトライ"));
    TakeRequests();
    Keys({"Return"});
    EXPECT_TRUE(AwaitMessage().Contains(u"リトライ"));
    // The retry asks for the same file without the code being typed again.
    EXPECT_EQ(TakeRequests().at(0).Field("load"), "3.bin");
    Keys({"Escape", "Escape"});
    Until(IsOnTop<tarnwick::form::TitleForm>);
    EXPECT_TRUE(Airports() == airports);
}

TEST_F(OnlineTest, TheWaitForTheNetworkTellsOfAFailureInAWindowOfTheGame) {
    SetAnswer("a", "NG\n6\nNo such thing");
    Frames(5);
    // The first function asks the server, and the second is for success. A refusal must therefore
    // lead to the dialog and never to the second, which would fail the test.
    ui::AppData::Push(New<form::HttpForm>([](auto&, auto&) { VeltoService::Connect(u"a.php"); },
                                          [](auto&, auto&) { ADD_FAILURE(); }));
    Await([] { return Shows(tarnwick::form::SubForm::TYPE_DIALOG); });
    Frames(10);
    Keys({"Return"});
    Until(IsOnTop<tarnwick::form::GameForm>);
}

}  // namespace
}  // namespace tarnwick::system
