// The link to an account, the bonus that needs it, the tickets and the plea for a review: in the real game,
// with an account host on this machine and a device that notes what its browser is to open.
#include <gmock/gmock.h>

#include <thread>

#include "base/java/lang/JThread.h"
#include "base/teskel/form/optional/ReviewForm.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/system/zuve/ZuveManager.h"
#include "base/teskel/ui/app/ReviewManager.h"
#include "base/teskel/util/codec/IntentUtil.h"
#include "base/teskel/util/time/ClockTime.h"
#include "game/system/form/InstallForm.h"
#include "game/system/form/LoginForm.h"
#include "game/system/form/TapjoyForm.h"
#include "game/system/install/InstallManager.h"
#include "game/system/tapjoy/Tapjoy.h"
#include "host/Log.h"
#include "host/device/Device.h"
#include "host/device/Http.h"
#include "host/recording/RecordingDevice.h"
#include "tests/base/teskel/system/ServiceServer.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::system {
namespace {

using form::InstallForm;
using form::LoginForm;
using form::TapjoyForm;
using install::MyInstall;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using velto::teskel::io::PlayerPrefs;
using velto::teskel::system::VeltoAccount;
using velto::teskel::ui::ReviewManager;
using Trouble = host::WebServer::Trouble;

// Stands in for the device from its construction to its destruction. An address is noted before
// the result is returned, so pages also holds those that the browser then fails to open.
struct Browser : host::Device {
    Browser() { Install(this); }
    ~Browser() override { Install(nullptr); }
    bool OpenAddress(const std::string& address) override {
        // Decoding turns a bare + into a space. The + that the tests look for, as in keyword1=+,
        // must therefore have been sent as %2B.
        pages.push_back(java::net::URLDecoder::Decode(String::FromUtf8(address)).ToUtf8());
        return works;
    }

    std::vector<std::string> pages;  // decoded
    bool works = true;
};

struct ButtonScreen : LoginForm {
    void Draw(Graphics& g) override { DrawButton(g, 120, 60); }
};

class AccountThreadTest : public GameFixture {
protected:
    using Server = velto::teskel::system::ServiceServer;

    // Points the game at the server of this fixture, which is a member and so already exists when
    // the body runs.
    AccountThreadTest() {
        host::HttpRequest::SetOnline(true);
        Config::HTTPS = false;
        Config::NUMB_SERVER = Config::VELTO_ACOUNT_SERVER = server_.Root() + u"/";
    }
    ~AccountThreadTest() override {
        // The body runs before server_ and browser_ are destroyed, so the game ends while both can
        // still be used by its threads.
        End();
        MyInstall::Dispose();
        host::SetLogSink({});
    }

    // The network takes real time.
    void Await(const std::function<bool()>& condition) {
        // Frames alone would pass too quickly for the worker threads and the server, so each check
        // sleeps for 10 ms first.
        const auto holds = [&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            return condition();
        };
        Until(holds, 1000);
    }
    // Counts all pages since the test began, not the new ones: the second page is awaited with 2.
    // A page that came early satisfies it at once.
    void AwaitPages(size_t count) {
        Await([&] { return browser_.pages.size() >= count; });
    }
    // Reads it, and closes it.
    String TakeDialog() {
        // Whatever form is on top afterwards is closed by the Return. If it is not a SubForm, the
        // result is an empty text rather than a crash, and the caller's comparison fails.
        Await([] { return Shows(tarnwick::form::SubForm::TYPE_DIALOG); });
        const auto dialog = As<tarnwick::form::SubForm>(forms().GetTopForm());
        Frames(20);
        Keys({"Return"});
        return dialog ? dialog->text_ : String();
    }

    // OpenLoginPage waits for the player, so it runs on a thread of its own while meanwhile plays
    // his part on the test's thread. The result is "in" or "out", or the text of the exception.
    std::string LogIn(const std::function<void()>& meanwhile) {
        // Both are shared with the thread by value, so it may outlive this call if Await gives up.
        // The outcome is written before done is set, and read only after done was seen, so the
        // string needs no lock.
        const auto outcome = std::make_shared<std::string>();
        const auto done = std::make_shared<std::atomic<bool>>(false);
        java::lang::JThread([=] {
            try {
                *outcome = VeltoAccount::OpenLoginPage() ? "in" : "out";
            } catch (const Exception& error) {
                *outcome = error.what();
            }
            *done = true;
        }).Start();
        meanwhile();
        Await([&] { return done->load(); });
        // However the login ended, it must not leave the page marked as open, or the next one
        // would start in a wrong state.
        EXPECT_FALSE(VeltoAccount::IsOpendLoginPage());
        return *outcome;
    }
    static host::Application& Window() { return main::Main::GetCurrentApp()->Callbacks(); }

    // Builds the block that describes a bonus. The time is split into its upper and lower 32 bits,
    // and millisAgo moves it into the past. In the companion app's test, value 50 and entry 7 come
    // back as GetBonusValue and GetInstallDataGid.
    static Bytes BonusInfo(int32_t value, int32_t entry, int64_t millisAgo = 0) {
        const int64_t now = velto::teskel::util::ClockTime::GetTime() - millisAgo;
        return Server::BytesOf(Server::Int(11) + Server::Int(value) + Server::Int(int32_t(now >> 32)) +
                               Server::Int(int32_t(now)) + Server::Int(0) + Server::Int(entry) +
                               Server::Int(1) + Server::Int(11) + Server::Int(2));
    }
    // The answer of getBonus has three parts between bars: a result, a message and the block in
    // Base64.
    static std::string Bonus(int32_t value, int32_t entry, int64_t millisAgo = 0) {
        const Bytes info = BonusInfo(value, entry, millisAgo);
        return Server::Ok("0|thanks|" + velto::teskel::util::Base64::Encode(info).ToUtf8());
    }
    // Plays up to the player's return from the list of games.
    void VisitList() {
        // With an account stored, InstallForm goes on to the list instead of the login page. The
        // password contains an & to show that it survives the way through an address.
        PlayerPrefs::SetString(VeltoAccount::PREF_USROBJID, u"ann");
        server_.SetAnswer("oneTimePassword", Server::Ok("a&b"));
        forms().Push(New<InstallForm>());
        // The number of pages is read after the Push, so this holds only as long as Push itself
        // opens none.
        AwaitPages(browser_.pages.size() + 1);
        Frames(10);
        EXPECT_EQ(forms().GetForm<InstallForm>()->type_, InstallForm::TYPE_WEB_VIEW);
        Keys({"Escape"});
    }
    static bool BonusIsOver() { return !forms().GetForm<InstallForm>(); }

    Browser browser_;
    Server server_;
};

TEST_F(AccountThreadTest, TheLoginEndsWhenThePlayerIsBackFromHisBrowser) {
    const auto log = std::make_shared<std::string>();
    host::SetLogSink([=](std::string_view line) { *log += line; });
    Config::PRINT = true;
    // Called on the test's own thread it throws instead of waiting. LogIn therefore gives it
    // another one.
    EXPECT_THROW(VeltoAccount::OpenLoginPage(), Exception);
    const std::string key = VeltoAccount::Key().ToUtf8();
    EXPECT_THAT(key, testing::MatchesRegex("[0-9a-f]{12}"));

    // The account is filed under the key before the login begins, so that it is there when the
    // player returns.
    server_.KeepAccount(key, "annsid");
    // Losing the focus and getting it back counts as the return from the browser, and ends the
    // wait.
    EXPECT_EQ(LogIn([&] { AwaitPages(1), Window().OnFocus(false), Window().OnFocus(true); }), "in");
    EXPECT_THAT(browser_.pages.at(0),
                HasSubstr("html/login.html?keyword1=+" + std::to_string(Config::PID) + "&keyword2=" + key));

    // A pause and its end count as a return, too. The trouble starts only after the second page
    // has opened, so it hits the question about the account and not the start of the login. The
    // account known from the first login remains.
    const auto returnToRubbish = [&] {
        AwaitPages(2);
        server_.Web().SetTrouble(Trouble::Rubbish);
        Window().OnPause(true), Window().OnPause(false);
    };
    EXPECT_EQ(LogIn(returnToRubbish), "in");
    EXPECT_EQ(LoginForm::GetUsrObjId(), u"annsid");
    host::SetLogSink({});
    // That login.html is in the log proves that lines were noted at all. Without it, the two
    // checks for the key and the account would also pass on an empty log.
    EXPECT_THAT(*log, testing::AllOf(HasSubstr("login.html"), Not(HasSubstr(key)), Not(HasSubstr("annsid"))));
}

TEST_F(AccountThreadTest, ALoginThatCannotBeginKeepsNobodyWaiting) {
    // The player does nothing here, so only the failure itself can end the login. Each kind of
    // trouble must become an exception with the same code, before a page is opened.
    for (const Trouble trouble : {Trouble::HangsUp, Trouble::CutOff, Trouble::Rubbish, Trouble::Silent}) {
        server_.Web().SetTrouble(trouble);
        EXPECT_THAT(LogIn([] {}), testing::EndsWith("\n(E101)"));
    }
    EXPECT_THAT(browser_.pages, IsEmpty());
    server_.Web().SetTrouble(Trouble::None);
    // With a sound server but no browser there is no exception: the login ends as "out", although
    // nobody ever comes back.
    browser_.works = false;
    EXPECT_EQ(LogIn([] {}), "out");
}

TEST_F(AccountThreadTest, TheButtonLeadsToTheLoginThenToThePlayersPageAndHeldCutsTheLink) {
    forms().Push(New<ButtonScreen>());
    Frames(5);
    Tap(102, 1);
    AwaitPages(1);
    EXPECT_THAT(browser_.pages.at(0),
                testing::ContainsRegex("login.html.*keyword2=[0-9a-f]{12}&keyword3=[+]"));
    EXPECT_TRUE(LoginForm::isOpenLoginPage());

    // The same button now finds an account under the key, so the second tap leads to the player's
    // page.
    server_.KeepAccount(LoginForm::GetKey().ToUtf8(), "ann");
    Tap(102, 1);
    AwaitPages(2);
    EXPECT_THAT(browser_.pages.at(1), HasSubstr("mypage.php?keyword=+ann&keyword1="));

    const auto button = trial::FindControl(102, 1).value().at;
    // The finger goes down and is not lifted. The link still exists right after the touch and is
    // cut only in the frames that pass while the third page is awaited, so a short tap cannot do
    // it.
    Play("down " + std::to_string(button.X) + " " + std::to_string(button.Y));
    EXPECT_TRUE(LoginForm::IsLogined());
    AwaitPages(3);
    EXPECT_FALSE(LoginForm::IsLogined());
}

TEST_F(AccountThreadTest, TheErrorTellsWhichValueDidNotComeBack) {
    // Each row names a value that the server will not encrypt and the code that the player must
    // then read. For the login page, a refused "0" gives E101 and a refused "4" gives E121.
    const std::tuple<void (*)(), const char*, const char*> cases[] = {
        {LoginForm::OpenLoginPage, "0", "(E101)"},
        {LoginForm::OpenLoginPage, "4", "(E121)"},
        {LoginForm::OpenMyPage, "3", "(E111)"},
        {LoginForm::OpenMyPage, "0", "(E102)"},
        {LoginForm::OpenMyPage, "4", "(E122)"}};
    for (const auto& [open, selector, code] : cases) {
        // The handler holds its own copy of the selector. The values that are not refused come
        // back as "x", so one alone is missing.
        server_.Serve("getEncKeyOpenSSL", [refused = std::string(selector)](const Server::Request& r) {
            return r.Field("keyword2") == refused ? "" : "x";
        });
        open();
        EXPECT_THAT(TakeDialog().ToUtf8(), testing::EndsWith(code));
    }
    EXPECT_THAT(browser_.pages, IsEmpty());
}

TEST_F(AccountThreadTest, ABonusNeedsAnAccountAndIsPaidOnce) {
    forms().Push(New<InstallForm>());
    AwaitPages(1);
    EXPECT_THAT(browser_.pages.at(0), HasSubstr("login.html"));
    // Drops what the login has asked, so that the visit below can be checked for exactly two
    // requests.
    server_.TakeRequests();

    server_.SetAnswer("getBonus", Bonus(1200, 5));
    VisitList();
    EXPECT_THAT(browser_.pages.at(1), HasSubstr("installList.php?code=a&b&tmzone="));
    EXPECT_THAT(TakeDialog().ToUtf8(), HasSubstr("1200"));
    const std::vector<Server::Request> requests = server_.TakeRequests();
    // The password is asked for first, then the bonus with that password as its code.
    ASSERT_EQ(requests.size(), 2u);
    const auto ints = [](auto... numbers) { return (Server::Int(numbers) + ...); };
    // Compared byte for byte, because the server reads the block by position. Only the package is
    // taken from the request itself, since it is not fixed here.
    EXPECT_EQ(requests[0].body, Server::Block("ann") + ints(Config::PID) +
                                    Server::Block(requests[0].Field("pkg")) + '\0' +
                                    ints(2, 2, 0, 1000, 2, 100, 3000) + Server::Block("メダル") + '\1' +
                                    ints(0, 0, 0, -1, 999) + std::string(2, '\0') + ints(0));
    EXPECT_EQ(requests[1].Field("code"), "a&b");

    // A new instance gets nothing but the stored block, and must still know that today's bonus was
    // paid. The second visit therefore asks for a password and not for a bonus.
    const Bytes block = MyInstall::GetInstance().Write();
    MyInstall::Dispose();
    MyInstall::GetInstance().Load(block);
    VisitList();  // on the same day
    Await(BonusIsOver);
    EXPECT_THAT(server_.TakeScripts(), ElementsAre("oneTimePassword"));

    // Arriving directly with a code brings nothing on the same day either: no dialog holds up the
    // title, and the block stays as it was.
    forms().Push(InstallForm::MakeInstallBootWait(u"c"));
    Await(BonusIsOver);
    EXPECT_TRUE(IsOnTop<tarnwick::form::TitleForm>());
    EXPECT_EQ(Server::Text(MyInstall::GetInstance().Write()), Server::Text(block));

    EXPECT_FALSE(MyInstall::GetInstance().EnableTodayBonus());
    // Init forgets the payment. The next bonus is dated 86,400,000 ms back, so it is paid without
    // using up today's.
    MyInstall::GetInstance().Init();
    server_.SetAnswer("getBonus", Bonus(1, 6, 24 * 60 * 60 * 1000));
    forms().Push(InstallForm::MakeInstallBootWait(u"d"));
    TakeDialog();
    EXPECT_TRUE(MyInstall::GetInstance().EnableTodayBonus());  // that was yesterday's
}

TEST_F(AccountThreadTest, ABonusThatCannotBeReadEndsInAnErrorAndNotInAWait) {
    // In order: a part is missing, the result is no number, the block has only three bytes (AAAA
    // is three zeros in Base64), the block is no Base64, and a mebibyte comes without the OK line.
    const std::string answers[] = {"OK\n0|x", "OK\nzero|x|AAAA", "OK\n0|x|AAAA", "OK\n0|x|!",
                                   std::string(1 << 20, 'x')};
    for (const std::string& answer : answers) {
        server_.SetAnswer("getBonus", answer);
        forms().Push(InstallForm::MakeInstallBootWait(u"c"));
        Await([] { return !Message().IsNull(); });
        // Each answer adds one error to the count, and the fixture must expect it.
        errors_++;
        Frames(10);
        Keys({"Return"});
        Await(IsOnTop<tarnwick::form::TitleForm>);
    }
    // A failure must not use up the day's bonus.
    EXPECT_TRUE(MyInstall::GetInstance().EnableTodayBonus());
}

TEST_F(AccountThreadTest, ADesktopHasNeitherCompanionAppNorOffers) {
    // The callback has run by the time LaunchBonusFlow returns, as the check follows directly. If
    // it were not called, the 0 would remain and the check would fail.
    int32_t response = 0;
    MyInstall::GetInstance().GetIbHelper().LaunchBonusFlow(
        u"", 1, [&](const install::IbResult& result, const auto&) { response = result.response_; });
    EXPECT_EQ(response, install::IbHelper::IBHELPER_ACTIVITY_NOT_FOUND_EXCEPTION);

    browser_.works = false;
    forms().Push(New<InstallForm>(InstallForm::TYPE_NO_INSTALL));
    // The text is not pinned, only kept: the offers below must fail with the same message.
    const String failure = TakeDialog();
    EXPECT_THAT(browser_.pages, ElementsAre(HasSubstr("/club/")));
    Await(BonusIsOver);

    TapjoyForm::ShowOfferwall();
    EXPECT_EQ(TakeDialog(), failure);
    Await(IsOnTop<tarnwick::form::TitleForm>);
}

TEST_F(AccountThreadTest, TheCompanionAppHandsOverABonus) {
    host::RecordingDevice phone;
    // Plays the companion app: a started flow that is no longer running, and a result of three
    // quoted parts. The callback comes before LaunchBonusFlow returns, so received is filled when
    // it is handed back.
    const auto receive = [&](const std::string& packed) {
        phone.answers = {{"launchBonusFlowAsync", [&] { return phone.NewObject(); }},
                         {"isRunning", [] { return false; }},
                         {"getResult", [=] { return "\"0\",\"thanks\",\"" + packed + "\""; }}};
        std::pair<install::IbResult, Ref<install::BonusItem>> received;
        MyInstall::GetInstance().GetIbHelper().LaunchBonusFlow(u"", 1,
                                                               [&](const auto& result, const auto& bonus) {
                                                                   received = {result, bonus};
                                                               });
        return received;
    };
    const Bytes info = BonusInfo(50, 7);
    const auto [result, bonus] = receive(velto::teskel::util::IntentUtil::PackSendData(info)->Get().ToUtf8());
    EXPECT_TRUE(result.IsSuccess());
    EXPECT_EQ(result.message_, u"thanks");
    ASSERT_TRUE(bonus);
    EXPECT_EQ(bonus->GetBonusValue(), 50);
    EXPECT_EQ(bonus->GetInstallDataGid(), 7);

    // The app still reports "0", but a block that cannot be unpacked turns this into a bad
    // response without a bonus.
    const auto [failure, none] = receive("damaged");
    EXPECT_EQ(failure.response_, install::IbHelper::IBHELPER_BAD_RESPONSE);
    EXPECT_FALSE(none);
}

TEST_F(AccountThreadTest, TicketsAreHandedOverWhenTheirReportWasRead) {
    tapjoy::MyTapjoy tickets;
    // The three stored tickets count only after Init has read them, so the first AcquireBalance
    // finds nothing to report.
    PlayerPrefs::SetInt(tickets.PREFS_KEY, 3);
    EXPECT_FALSE(TapjoyForm::AcquireBalance());
    tickets.Init();
    EXPECT_TRUE(TapjoyForm::AcquireBalance());
    EXPECT_FALSE(TapjoyForm::AcquireBalance());
    Frames(9);
    Tap(101);
    EXPECT_EQ(tickets.GetBalance(), 3);
    // These come while the report of 3 is open. Closing it takes away only what it reported: 3 + 2
    // - 3 leaves 2 in the preferences.
    tickets.AddBalance(2);  // for the next report
    Keys({"Return"});
    EXPECT_EQ(PlayerPrefs::GetInt(tickets.PREFS_KEY), 2);
    EXPECT_FALSE(IsOnTop<TapjoyForm>());
    // Taking 9 from 2 ends at 0 and not at -7.
    tickets.SubBalance(9);
    EXPECT_EQ(tickets.GetBalance(), 0);
}

TEST_F(AccountThreadTest, ThePleaForAReviewComesOnceAfterItsWait) {
    ReviewManager::Reset();
    ReviewManager::Start(3);
    // A wait that is running is not replaced, so the plea still comes with the third Update and
    // not at once. The calls in the braces below run from left to right, as the language demands
    // for such a list.
    ReviewManager::Start(ReviewManager::kAtOnce);
    EXPECT_THAT((std::vector{ReviewManager::Update(), ReviewManager::Update(), ReviewManager::Update(),
                             ReviewManager::Update()}),
                ElementsAre(false, false, true, false));
    EXPECT_EQ(PlayerPrefs::GetInt(ReviewManager::PREF_STATE), ReviewManager::STATE_SHOW);
    Frames(30);
    EXPECT_TRUE(IsOnTop<velto::teskel::form::ReviewForm>());
    Keys({"Escape"});
    EXPECT_TRUE(ReviewManager::IsFinish());

    // After a Reset nothing is left of the first plea. Started at once, the form is there without
    // a frame in between, and the plea already counts as finished.
    ReviewManager::Reset();
    ReviewManager::Start(ReviewManager::kAtOnce);
    EXPECT_TRUE(IsOnTop<velto::teskel::form::ReviewForm>() && ReviewManager::IsFinish());
}

TEST_F(AccountThreadTest, OnlyARankingSendsScoresToTheSocialApp) {
    struct Launcher : velto::teskel::system::zuve::ZuveManager {
        bool IsGlobal() const override { return true; }
        Array<Array<int64_t>> GetScoreList() const override {
            return Array<Array<int64_t>>::Of({Array<int64_t>::Of({9})});
        }
    } launcher;
    const auto ints = [](auto... numbers) { return (Server::Int(numbers) + ...); };
    // The ranking appends the scores to what a chat sends: one list, one score in it, and the 9 as
    // a 64-bit number in two halves, 0 and 9.
    EXPECT_EQ(Server::Text(launcher.WriteSendData(Launcher::TYPE_CHAT, 7)), ints(Config::PID, 0, 7));
    EXPECT_EQ(Server::Text(launcher.WriteSendData(Launcher::TYPE_RANKING, 7)),
              ints(Config::PID, 0, 7, 1, 1, 0, 9));
    launcher.Open(Launcher::TYPE_CHAT, 7);  // without the companion app
    EXPECT_THAT(browser_.pages, ElementsAre(HasSubstr("/club/")));
}

}  // namespace
}  // namespace tarnwick::system
