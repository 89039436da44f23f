// The client of the online service against a server on this machine.
#include "base/teskel/system/VeltoBase.h"

#include <gmock/gmock.h>

#include <latch>

#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/lang/StringEx.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"
#include "host/Clock.h"
#include "host/Log.h"
#include "host/device/Device.h"
#include "tests/base/teskel/system/TestService.h"

namespace tarnwick::velto::teskel::system {
namespace {

using namespace std::string_literals;
using common::cfg::Config;
using io::Http;
using java::lang::JThread;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;
using ui::UiThread;

// Each test gets its own server and settings from TestService, and they are undone when the
// fixture goes.
class VeltoBaseThreadTest : public testing::Test, public TestService {
protected:
    // The test's own thread plays the UI thread; tests start workers beside it and watch them with
    // UiThread::Wait.
    VeltoBaseThreadTest() { UiThread::SetUiThread(); }
};

TEST_F(VeltoBaseThreadTest, AnAddressIsWhatTheServerChecks) {
    struct : host::Device {
        std::string PackageName() override { return "our.airport"; }
    } device;
    host::Device::Install(&device);
    const auto address = [](const String& cgi, const Bytes& send = nullptr) {
        return VeltoBase::MakeUrl(nullptr, 154, u"42", u"https://svc.test/", cgi, send).ToUtf8();
    };
    const std::string login =
        address(u"login.php" + VeltoBase::MakeQuery(u"userid", 42) + VeltoBase::MakeQuery(u"c", u"J\bP") +
                VeltoBase::MakeQuery(u"&pkg=", u"our.airport") + VeltoBase::MakeQuery(u"r", 0));
    // The length and the digest in _2 are fixed, so a change in the order, the escaping or the key
    // of the enciphered query shows up here.
    EXPECT_EQ(login.size(), 486u);
    EXPECT_THAT(login, StartsWith("https://svc.test/android/gm163/cgi/login.php?_1="));
    EXPECT_THAT(login, testing::ContainsRegex(
                           "&_2=f83bf10832c44f531b33f6e5ad74f058&hl=(ja|en)&log=222&pkg=our.airport$"));
    // A body of no bytes is still a body and gets its digest, here the MD5 of nothing. The null
    // body of the login above had no _3.
    EXPECT_THAT(address(u"a.php", Bytes(0)), HasSubstr("&_3=d41d8cd98f00b204e9800998ecf8427e&"));
    EXPECT_THAT(address(u"x/gm25/cgi/a.php"), StartsWith("https://svc.test/x/gm25/cgi/a.php?_1="));
    EXPECT_THAT(address(u"http://other.test/b/a.php?k=v"), StartsWith("http://other.test/b/a.php?_1="));
}

TEST_F(VeltoBaseThreadTest, TheStartLogsInAndTheNextOneIsRecognised) {
    Config::PRINT = true;
    std::string log;
    host::SetLogSink([&](std::string_view line) { log += line; });
    Client& client = Init();
    // Queued before the login, yet sent after it: the request below already carries userid=424242,
    // which comes from the login's answer.
    VeltoBase::ConnectAsync(u"early.php", Bytes::Of({'h', 'i'}));
    JThread loader([&] { client.Start(); });
    loader.Start();
    UiThread::Wait([&] { return client.IsStart(); }, 1, 0);
    loader.Join();

    const std::vector<Request> first = TakeRequests();
    ASSERT_EQ(first.size(), 4u);
    EXPECT_THAT(first[0].whole, StartsWith("GET /android/gm163/cgi/login.php?_1="));
    EXPECT_EQ(first[0].query, "c=JP&pkg=com.example.tarnwick&r=0&pid=163&ver=154");
    EXPECT_THAT(first[1].query, StartsWith("values=first_boot+1,boot+1&pkg="));
    // The login's 1700000000000 is 14 November 2023, 22:13 in UTC; the expected 15th is the date
    // in a zone well ahead of it, such as Japan's.
    EXPECT_THAT(first[2].whole, HasSubstr("&userid=424242&_ts=20231115"));
    EXPECT_THAT(first[2].whole, testing::EndsWith("hi\x49\x96\x02\xD2"));
    EXPECT_THAT(first[3].whole, StartsWith("GET /com/cgi/appli.php?"));
    EXPECT_EQ(client.GetStartProgress(), 100);
    EXPECT_EQ(client.GetFriendIdInt(), 777);
    EXPECT_EQ(client.GetLatestVersion(), 160);
    // From 3,0x1F,abc: hexadecimal is understood, and a word that is no number counts as 0.
    EXPECT_THAT((std::array{client.GetArgumentInt(0), client.GetArgumentInt(1), client.GetArgumentInt(2)}),
                ElementsAre(3, 31, 0));

    // The new client gets only the old one's saved block. The known id goes into its login, and
    // first_boot isn't counted again.
    Init(client.Write()).Start();
    const std::vector<Request> second = TakeRequests();
    EXPECT_THAT(second.at(0).query, StartsWith("userid=424242&"));
    EXPECT_THAT(second.at(1).query, StartsWith("values=boot+1&"));

    // An id in the version's place makes the login fail, and the text of that error joins the log.
    // Neither may show the id or the enciphered query.
    SetAnswer("login", "OK\n424242x\n");
    try {
        VeltoBase::GetInstance().ConnectLogin(false, false);
        ADD_FAILURE();
    } catch (const Exception& error) {
        log += error.ToString().ToUtf8();
    }
    // Shows that addresses were logged at all, without which the next check would prove nothing.
    EXPECT_THAT(log, HasSubstr("[URL] "));
    EXPECT_THAT(log, Not(testing::ContainsRegex("424242|_1=")));
}

TEST_F(VeltoBaseThreadTest, TheNetworkLevelDecidesWhatAFailedLoginMeans) {
    SetAnswer("login", "NG\n2\nclosed");
    // At the middle level a refused or unreadable login doesn't throw: Start ends, and
    // ConnectLogin returns false. The high level, which Init takes by default, throws, and the
    // same client can be started again afterwards.
    Client& tolerant = Init(nullptr, VeltoBase::NETLEVEL_MIDDLE);
    tolerant.Start();
    EXPECT_TRUE(tolerant.IsStart());
    EXPECT_FALSE(tolerant.IsLogin());
    SetAnswer("login", "OK\n160\nnoon\n1\n1\n1");
    EXPECT_FALSE(tolerant.ConnectLogin(false, false));
    EXPECT_FALSE(tolerant.CheckUserId());

    Client& strict = Init();
    EXPECT_THROW(strict.Start(), Exception);
    SetAnswer("login", kLogin);
    strict.Start();
    EXPECT_TRUE(strict.IsLogin());
}

TEST_F(VeltoBaseThreadTest, AnAnswerWithoutAUsableIdCostsThePlayerNothing) {
    Client& client = LoggedIn();
    const std::string endless(1 << 20, '7');
    // The pairs are the user's id and the friend id: both empty, the first empty, the first over a
    // million digits long, the second as long. Each must throw and leave both known ids as they
    // were.
    for (const std::string& ids : {"\n"s, "\n777"s, endless + "\n777", "1\n" + endless}) {
        SetAnswer("login", Ok("160\n1700000000000\n" + ids + "\n5"));
        EXPECT_THROW(client.ConnectLogin(true, false), FormatException);
        EXPECT_EQ(client.GetUserId(), u"424242");
        EXPECT_EQ(client.GetFriendId(), u"777");
    }
    // An empty friend id alone is no error; the old one stays.
    SetAnswer("login", Ok("160\n1700000000000\n424242\n\n5"));
    client.ConnectLogin(true, false);
    EXPECT_EQ(client.GetFriendId(), u"777");
    SetAnswer("login", Ok("160\n1700000000000\n424242\n777\n5" + std::string(1 << 20, '\n')));
    EXPECT_THROW(client.ConnectLogin(true, false), FormatException);
}

TEST_F(VeltoBaseThreadTest, AStartThatCanDoWithoutTheServiceWaitsTenSecondsForIt) {
    host::Clock::StartFrameTime();
    Web().SetTrouble(host::WebServer::Trouble::Silent);
    Client& client = Init(nullptr, VeltoBase::NETLEVEL_LOW);
    JThread loader([&] { client.Start(); });
    loader.Start();
    // The clock may move only once the request hangs; earlier, the ten seconds could pass before
    // its limit begins to run.
    UiThread::Wait([&] { return Web().IsSilent(); }, 1, 0);
    EXPECT_FALSE(client.IsStart());
    host::Clock::AddSleep(10 * host::Clock::kTicksPerSecond);
    UiThread::Wait([&] { return client.IsStart(); }, 1, 0);
    loader.Join();
    EXPECT_FALSE(client.IsLogin());
}

TEST_F(VeltoBaseThreadTest, TheServerTellsTheVersionAndThePossibleTime) {
    constexpr int64_t kTime = 1'800'000'000'000;
    Client& client = LoggedIn();
    SetAnswer("version", Ok("170\n"));
    client.ConnectVersion();
    EXPECT_EQ(client.GetLatestVersion(), 170);

    SetAnswer("time", Ok(std::to_string(kTime)));
    client.ConnectTime();
    // None of these may move the clock: the time set just above must still hold, with a minute
    // allowed for the test's own run. The last is the greatest int64_t.
    for (const char* impossible : {"", "noon", "-1", "9223372036854775807"}) {
        SetAnswer("time", Ok(impossible));
        EXPECT_THROW(client.ConnectTime(), Exception) << impossible;
    }
    EXPECT_NEAR(static_cast<double>(util::ClockTime::GetTime()), kTime, 60'000);
}

TEST_F(VeltoBaseThreadTest, AnswersAreCheckedAndCut) {
    // With split the answer is read as blocks, each a four-byte length and its bytes. Thus 0 0 0 1
    // a 0 0 0 0 gives a and an empty part, while 7F FF FF FF claims 2147483647 bytes where one
    // follows. The s suffix keeps the zeros, at which a plain literal would end.
    const struct {
        std::string answer;
        bool split;
        std::vector<std::string> parts;
        int32_t code = 0;
        String text = nullptr;
    } cases[] = {
        {"OK", false, {""}},
        {"OK", true, {}},
        {"OK\n\0\0\0\1a\0\0\0\0"s, true, {"a", ""}},
        {"OK\n\x7F\xFF\xFF\xFFx", true, {}, Http::HTTP_NG},
        {"O", false, {}, Http::HTTP_NG},
        {"NG\n4\nToo|old", false, {}, 4, u"Too\nold"},
        {"<p>a <b>\nc", false, {}, Http::HTTP_NG, u"a (b) c"},
    };
    for (const auto& [answer, split, parts, code, text] : cases) {
        SetAnswer("a", answer);
        std::vector<std::string> got;
        // A refused answer throws and leaves got empty; the code and the text then tell which
        // failure it was.
        try {
            std::ranges::transform(Http::Connect(Root() + u"/a.php", nullptr, true, split),
                                   std::back_inserter(got), Text);
        } catch (const Exception&) {
        }
        EXPECT_EQ(got, parts) << answer;
        EXPECT_EQ(Http::GetErrorCode(), code) << answer;
        EXPECT_TRUE(text.IsNull() || Http::GetErrorText() == text) << answer;
    }
}

TEST_F(VeltoBaseThreadTest, ARequestCanBeInterruptedAndItsErrorIsToldToOtherThreads) {
    io::HttpObject http(false);
    std::atomic<bool> ended = false;
    JThread worker([&] {
        // The path has no .php, so Receive leaves it to the web server, which keeps silent.
        EXPECT_THROW(http.Connect(Root() + u"/silent", nullptr, false), java::lang::InterruptedException);
        ended = true;
    });
    worker.Start();
    UiThread::Wait([&] { return Web().IsSilent(); }, 1, 0);
    http.Interrupt();
    UiThread::Wait([&] { return ended.load(); }, 1, 0);
    worker.Join();

    SetAnswer("a", "NG\n6");
    EXPECT_THROW(Http::Connect(Root() + u"/a.php", nullptr, true), Exception);
    // A thread that made no request itself still reads the 6, so the code isn't kept per thread.
    JThread other([] { EXPECT_EQ(Http::GetErrorCode(), 6); });
    other.Start();
    other.Join();
}

TEST_F(VeltoBaseThreadTest, CountsThatWereNotSentStay) {
    Client& client = LoggedIn();
    client.AccessCounter(VeltoBase::ACCESSCOUNT_COMMON, u"stage", -2);
    // More than one request takes: in the check at the end, the list of the first user request
    // stops at 126.
    for (int32_t i = 0; i < 200; i++)
        client.AccessCounter(VeltoBase::ACCESSCOUNT_USER, String::Of(i));
    SetAnswer("counter", "NG\n1");
    EXPECT_THROW(client.ConnectAccessCounter(), Exception);
    EXPECT_THAT(TakeScripts(), ElementsAre("counter"));

    SetAnswer("counter", "OK");
    Init(client.Write()).Start();
    const std::vector<Request> sent = TakeRequests();
    EXPECT_THAT(sent.at(1).query, StartsWith("values=stage-2,boot+1&"));
    EXPECT_THAT(sent.at(2).query, HasSubstr(",126+1&"));
}

TEST_F(VeltoBaseThreadTest, QueuedRequestsAreGivenUpByTheirLimits) {
    const struct {
        const char* answer;
        int32_t count, day, runsSurvived;
    } cases[] = {{"NG\n1", 2, 1, 1}, {"NG\n1", 5, 0, 0}, {"NG\n1", -1, -1, 4}, {"NG\n2", 1, 0, 4}};
    // Each run adds 1 while the request is still queued, so two tries give 1 + 0 + 0 + 0. A day
    // limit of 0 drops it at the first failure although five tries are allowed, -1 for both keeps
    // it through all four runs, and the refusal 2 uses up no tries.
    for (const auto& [answer, count, day, runsSurvived] : cases) {
        Client& client = LoggedIn();
        SetAnswer("a", answer);
        VeltoBase::ConnectAsync(u"a.php", nullptr, count, day);
        int32_t survived = 0;
        for (int32_t run = 0; run < 4; run++) {
            VeltoBase::ExecuteAsyncConnects();
            survived += client.GetAsyncConnectNum();
        }
        EXPECT_EQ(survived, runsSurvived) << answer << count;
    }
}

TEST_F(VeltoBaseThreadTest, ASaveNeitherWaitsForAQueuedRequestNorLosesIt) {
    std::atomic<bool> slow = false, asked = false;
    std::latch saved(1);
    // Holds just one request. Those of the login pass because slow is still false, and exchange
    // lets later ones through.
    beforeAnswer = [&] {
        if (slow && !asked.exchange(true)) saved.wait();
    };
    Client& client = LoggedIn();
    slow = true;
    VeltoBase::ConnectAsync(u"a.php", nullptr);
    JThread worker(VeltoBase::ExecuteAsyncConnects);
    worker.Start();
    UiThread::Wait([&] { return asked.load(); }, 1, 0);
    // The request is still held here and is let go only afterwards: a Write that waited for it
    // would never return.
    const Bytes block = client.Write();
    saved.count_down();
    UiThread::Wait([&] { return client.GetAsyncConnectNum() == 0; }, 1, 0);
    worker.Join();
    TakeRequests();

    // Offline nothing is sent, so the request from the saved block must still be queued after a
    // run.
    VeltoBase::SetOfflineMode(true);
    Client& offline = Init(block);
    offline.Start();
    VeltoBase::ExecuteAsyncConnects();
    EXPECT_EQ(offline.GetAsyncConnectNum(), 1);
    EXPECT_THAT(TakeScripts(), ElementsAre());
}

TEST_F(VeltoBaseThreadTest, TheFetchedListOfGamesIsKept) {
    java::io::ByteArrayOutputStream list;
    util::StreamUtil::WriteInt(list, 7);
    util::StreamUtil::WriteString(list, u"0,2,1,12\n11,Harbour,,-5\n12,Orchard,XX,1\n13,Quarry,,-1");
    SetAnswer("appli", "OK\n" + Text(list.ToByteArray()));
    LoggedIn();
    // This client gets no saved block and isn't started, so the list must have been kept outside
    // the client's record.
    VeltoBase& next = Init();
    EXPECT_EQ(next.GetAppList(false, false).size(), 3u);
    EXPECT_THAT(next.GetAppList(true, true),
                ElementsAre(testing::Field(&appli::GameAppli::Name, u"Harbour")));
}

TEST_F(VeltoBaseThreadTest, OnlyWhatGetsShorterIsCompressed) {
    // The tag is the very mark that packed data begins with. It can't get shorter, so it is left
    // as it is, and Expand must not take it for packed data.
    const Bytes even(500), tag = java::lang::StringEx::GetBytes(u"ZIP");
    const Bytes packed = VeltoBase::Compress(even, true);
    EXPECT_THAT(Text(packed), StartsWith("ZIP"));
    EXPECT_EQ(Text(VeltoBase::Expand(packed)), Text(even));
    EXPECT_EQ(Text(VeltoBase::Expand(VeltoBase::Compress(tag, true))), "ZIP");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::system
