// Transfers to the support and back, and what becomes of any request on a line that fails.
#include <gmock/gmock.h>

#include <chrono>
#include <numeric>

#include "base/teskel/io/Http.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/pack/Progress.h"
#include "host/Clock.h"
#include "host/files/Preferences.h"
#include "tests/base/teskel/system/TestService.h"

namespace tarnwick::velto::teskel::system {
namespace {

using io::Http;
using java::lang::JThread;
using testing::ElementsAre;
using ui::UiThread;
using Trouble = host::WebServer::Trouble;

constexpr size_t kPiece = 1 << 20;

class BadNetworkThreadTest : public testing::Test, public TestService {
protected:
    // The thread that builds the fixture becomes the UI thread, since the tests wait through
    // UiThread while workers run beside them.
    BadNetworkThreadTest() { UiThread::SetUiThread(); }
    // The preferences are shared by the whole process, so a reserved backup left there would reach
    // the next test.
    ~BadNetworkThreadTest() override { host::Preferences::Main().DeleteAll(); }

    // The save is two and a half pieces long, so the last piece is a short one. The bytes count up
    // from 1 and wrap round, which puts zeros and line breaks among them. The second piece begins
    // with "NG" followed by the byte 3, so it looks almost like a refusal, which has a line break
    // there, and must still be taken as data.
    static std::string LargeSave() {
        std::string save(2 * kPiece + kPiece / 2, '\0');
        std::iota(save.begin(), save.end(), '\1');
        return save.replace(kPiece, 2, "NG");
    }
};

TEST_F(BadNetworkThreadTest, ASaveGoesToTheSupportAndBackInPieces) {
    LoggedIn();
    util::Progress progress;
    std::vector<int32_t> seen;
    // The hook runs before each answer and notes how far the progress had come by then.
    beforeAnswer = [&] { seen.push_back(progress.Value); };
    VeltoBase::SpOut(&progress, BytesOf(LargeSave()), u" A&B\n", u"note",
                     std::make_exception_ptr(io::ConnectionException(u"lost")));
    // The name was given as " A&B\n": the blanks round it are gone, the ampersand has survived the
    // query, and a prefix of digits and dots stands before it.
    EXPECT_THAT(TakeRequests().back().Field("name"),
                testing::MatchesRegex(R"(\([0-9.]{10}_[0-9.]{8}\) A&B)"));
    // Four requests share the hundred, 25 each: this fits three pieces of the save and one for the
    // info. Each value is taken before the answer, so 100 is not among them.
    EXPECT_THAT(seen, ElementsAre(0, 25, 50, 75));
    EXPECT_THAT(File("info"),
                testing::EndsWith("userid=424242\nlocale=ja-JP\npkg=com.example.tarnwick\nnote\n"
                                  "error=ConnectionException: lost,-1"));
    ASSERT_TRUE(File("save") == LargeSave());

    // The file is stored under its full name, while SpIn and SpDelete are given the name without
    // ".bin".
    SetFile("a&b.bin", File("save"));
    EXPECT_TRUE(Text(VeltoBase::SpIn(&progress, u"a&b")) == LargeSave());
    EXPECT_EQ(progress.Value, 100);
    // Fetching leaves the file on the server. It goes away by SpDelete alone, after which SpIn
    // gives an empty array and does not throw.
    EXPECT_EQ(File("a&b.bin").size(), LargeSave().size()) << "nobody has stored it here yet";
    VeltoBase::SpDelete(u"a&b");
    EXPECT_EQ(VeltoBase::SpIn(u"a&b").Length(), 0);
}

TEST_F(BadNetworkThreadTest, ADownloadIsWholeOrAnError) {
    // The size is what the server announces, the piece what it then sends. Four bytes announced
    // and "sav" or "saved" sent must both fail, and so must "NG\n1", although its length is
    // exactly four. The rest announce a refusal, a negative size, far more than comes, or no
    // number.
    const struct {
        std::string size, piece;
        bool whole;
    } cases[] = {{"4", "save", true},  {"4", "sav", false}, {"4", "saved", false},     {"4", "NG\n1", false},
                 {"NG\n1", "", false}, {"-1", "", false},   {"2000000000", "", false}, {"<html>", "", false}};
    for (const auto& one : cases) {
        Serve("save", [&](const Request& r) { return r.fields.contains("size") ? one.size : one.piece; });
        // It stays empty when SpIn throws, so an exception and an empty result both count as not
        // whole. A part of the save would show up here as a difference.
        std::string got;
        try {
            got = Text(VeltoBase::SpIn(u"1"));
        } catch (const Exception&) {
        }
        EXPECT_EQ(got, one.whole ? "save" : "") << one.size << one.piece;
    }
}

TEST_F(BadNetworkThreadTest, EveryTroubleIsAnErrorThatLosesNothing) {
    for (const Trouble trouble : {Trouble::HangsUp, Trouble::CutOff, Trouble::Rubbish, Trouble::Floods}) {
        SCOPED_TRACE(static_cast<int>(trouble));
        // Each round needs a fresh login over a working line, so the trouble is set after this and
        // taken away at the end of the loop.
        Client& client = LoggedIn();
        client.AccessCounter(VeltoBase::ACCESSCOUNT_COMMON, u"stage");
        // The counter just raised has not been sent yet. The written client is compared with this
        // copy after the failed calls, so a count dropped before the server confirmed it would
        // show.
        const std::string block = Text(client.Write());
        Web().SetTrouble(trouble);
        EXPECT_THROW(client.ConnectLogin(true, false), Exception);
        EXPECT_EQ(Http::GetErrorCode(), Http::HTTP_NG);
        // The error text must stay short even when the server floods the line with its answer.
        EXPECT_LT(Http::GetErrorText().Length(), 1000);
        EXPECT_THROW(client.ConnectAccessCounter(), Exception);
        EXPECT_THROW(VeltoBase::SpIn(u"1"), Exception);
        EXPECT_EQ(Text(client.Write()), block);
        Web().SetTrouble(Trouble::None);
    }
    // A server that cannot be reached at all ends in the same kind of exception as a bad line.
    EXPECT_THROW(VeltoBase::SConnect(u"127.0.0.1:1", u"a.php", nullptr), IOException);
}

// A run without a window has no other time than that of its frames, and these wait for the server.
TEST_F(BadNetworkThreadTest, AWaitEndsAlsoWhereTimeStandsStill) {
    host::Clock::StartFrameTime();
    Web().SetTrouble(Trouble::Silent);
    // The limit of 50 milliseconds has to be measured by a clock other than the frame time, which
    // does not move here.
    EXPECT_THAT([&] { Http::Connect(String::FromUtf8(Web().Root()), nullptr, {.TimeoutMillis = 50}); },
                testing::ThrowsMessage<IOException>(testing::StrEq("timeout")));
}

TEST_F(BadNetworkThreadTest, ASilentServerIsGivenAMinute) {
    host::Clock::StartFrameTime();
    Web().SetTrouble(Trouble::Silent);
    // It is written by the worker and read by the UI thread, hence atomic. The worker holds it by
    // reference, so it must be joined before this goes out of scope.
    std::atomic<bool> ended = false;
    JThread worker([&] {
        EXPECT_THAT([] { VeltoBase::SpIn(u"1"); },
                    testing::ThrowsMessage<IOException>(testing::StrEq("timeout")));
        ended = true;
    });
    worker.Start();
    // The request must be waiting before the clock is moved. Otherwise the jump would come before
    // its start and not count towards its minute.
    UiThread::Wait([&] { return Web().IsSilent(); }, 1, 0);
    // One second more than the minute, so the wait ends without the test having to last that long.
    host::Clock::AddSleep(61 * host::Clock::kTicksPerSecond);
    UiThread::Wait([&] { return ended.load(); }, 1, 0);
    worker.Join();
}

// Left alone, each of these workers would wait for a minute at least.
TEST_F(BadNetworkThreadTest, TheProgramEndsWhileAllItsWorkersWait) {
    Client& client = LoggedIn();
    Web().SetTrouble(Trouble::Silent);
    // With a cycle of 0 and a reserved backup, the next Update sets off the upload, which is the
    // first of the waiting workers.
    client.SetBackupMethod([] { return Bytes(1); }, 0);
    VeltoBase::BackupUploadReserve();
    client.Update();
    VeltoBase::ConnectAsync(u"a.php", nullptr);
    // Two workers serve a queue that holds a single request, so both the one that sends it and the
    // one that finds nothing to send have to end.
    for (int32_t i = 0; i < 2; i++)
        JThread(VeltoBase::ExecuteAsyncConnects).Start();
    JThread([] { VeltoBase::SpOut(Bytes(1), nullptr, nullptr, nullptr); }).Start();
    UiThread::Wait([&] { return Web().IsSilent(); }, 1, 0);

    const auto begin = std::chrono::steady_clock::now();
    // The abort comes before the join. The other way round, the join would sit out the whole
    // timeout of each request.
    host::Thread::AbortAll();
    host::Thread::JoinAll();
    // The limit lies below the minute of a silent server, so a worker that was not woken makes
    // this fail.
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(50));
    // The request that was broken off is still counted in the queue, and the backup is still
    // reserved, so both can be tried again.
    EXPECT_EQ(client.GetAsyncConnectNum(), 1);
    EXPECT_EQ(io::PlayerPrefs::GetInt(u"BACKUP_RESERVE"), 1);
}

TEST_F(BadNetworkThreadTest, AServerThatNobodyVouchesForIsToldNothing) {
    // Declared before the server, so the pipe is closed first and the folder with the key is
    // removed after it.
    const TemporaryFolder keys;
    host::Files::CreateFolder(keys.Path());
    // The certificate is signed with its own key. Port 0 lets the system choose a free port, and
    // the server ends after one connection or 60 seconds, so pclose cannot wait for ever.
    const std::string command =
        "cd '" + keys.Path() +
        "' && exec 2>/dev/null && "
        "openssl req -x509 -newkey ed25519 -nodes -subj /CN=127.0.0.1 -keyout server.pem -out server.pem && "
        "timeout 60 openssl s_server -accept 127.0.0.1:0 -naccept 1 -www";
    const std::unique_ptr<FILE, int (*)(FILE*)> server(::popen(command.c_str(), "r"), ::pclose);
    int port = 0;
    // The lines are read until one names the chosen port. If the output ends first, the port stays
    // 0 and the test stops below.
    for (char line[200]; port == 0 && std::fgets(line, sizeof line, server.get());)
        std::sscanf(line, "ACCEPT 127.0.0.1:%d", &port);
    ASSERT_NE(port, 0) << "the server did not start";
    EXPECT_THAT([=] { Http::Connect(u"https://127.0.0.1:" + String::Of(port), nullptr, false); },
                testing::ThrowsMessage<IOException>(testing::HasSubstr("certificate")));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::system
