// What the client asks of the service beside its start: rows, batches, backups, the account, language packs.
#include <gmock/gmock.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/system/GameDataRecord.h"
#include "base/teskel/system/tapjoy/ui/ITapjoy.h"
#include "base/teskel/ui/app/UiThread.h"
#include "host/Log.h"
#include "host/device/Device.h"
#include "host/files/Preferences.h"
#include "tests/base/teskel/system/TestService.h"

namespace tarnwick::velto::teskel::system {
namespace {

using namespace std::string_literals;
using common::cfg::Config;
using io::PlayerPrefs;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using ui::UiThread;

class RequestsThreadTest : public testing::Test, public TestService {
protected:
    RequestsThreadTest() {
        UiThread::SetUiThread();
        host::Preferences::Main().DeleteAll();
    }
    ~RequestsThreadTest() override {
        // Batching is a static state, so it is ended here even if a test stopped halfway.
        VeltoBase::EndConnectBatching();
        host::Preferences::Main().DeleteAll();
    }

    // Without the fields that every request has.
    std::string LastQuery() {
        const std::string query = TakeRequests().back().query;
        return query.substr(0, query.rfind("&pid="));
    }
    static std::string Row(int32_t friendId, int32_t number) { return Int(friendId) + Int(number); }
};

// ---- Rows

TEST_F(RequestsThreadTest, ARecordTellsTheAnswerBeforeItsOwnValueAndSurvivesASave) {
    // Names and values are trimmed and the second "a" is dropped. Adding "b" without a value keeps
    // its 1, while adding "d" with 5 replaces the 2.
    GameDataRecord record(7, 3, u"a,b=1, c ,d= 2,a", false);
    record.Add(u"b");
    record.Add(u"d", 5);
    EXPECT_EQ(record.GetNames(), String(u"a,b,c,d").Split(u','));
    // INT32_MIN tells that there is no value, so that it differs from a real 0.
    EXPECT_EQ(record.GetInteger(u"a"), INT32_MIN);
    EXPECT_EQ(record.GetInteger(u"b"), 1);
    // From here on the acquired 9 hides the record's own 1. Both are kept, as the text after the
    // round trip shows: "set:b:1" and "get:b:9".
    record.Acquire(u"b", BytesOf("9"));
    EXPECT_EQ(record.GetValue(u"b"), 9);

    java::io::ByteArrayOutputStream written;
    record.Serialize(written);
    java::io::ByteArrayInputStream stream(written.ToByteArray());
    GameDataRecord read;
    read.Deserialize(stream);
    EXPECT_EQ(read.ToString(),
              u"userId [-1] friendId [7] number [3]\nget:a:null\nset:b:1\nget:c:null\nset:d:5\nget:b:9");
    EXPECT_EQ(read.GetInteger(u"b"), 9);
}

TEST_F(RequestsThreadTest, ValuesTravelInTheFormOfTheirColumn) {
    const struct {
        String column;
        std::string value, sent;
    } cases[] = {{u"s3_name", " it's ", "'it''s'"},
                 {u"login", "CURRENT_TIMESTAMP()", "CURRENT_TIMESTAMP()"},
                 {u"d1", "ab", "\0ab"s},
                 {u"score", "it's", "it's"}};
    for (const auto& [column, value, sent] : cases)
        EXPECT_EQ(Text(VeltoBase::ToDBValue(u"t_gamedata", column, BytesOf(value))), sent);
    // Data that is worth packing gets a 1 in front where the short "ab" got a 0, and FromDBValue
    // goes by that first byte to give back the 500 bytes.
    const Bytes packed = VeltoBase::ToDBValue(u"t_gamedata", u"dat", Bytes(500));
    EXPECT_EQ(packed[0], 1);
    EXPECT_EQ(VeltoBase::FromDBValue(u"t_gamedata", u"dat", packed).Length(), 500);
    // Only the condition on a text column is quoted. The number stays bare, and so does the empty
    // value.
    EXPECT_EQ(VeltoBase::CorrectWhereGameData(u"s1!=a'b,v0=3,s2="), u"s1!='a''b',v0=3,s2=");
}

TEST_F(RequestsThreadTest, RowsAreSentInSectionsAndComeBackInTheCallersOrder) {
    Client& client = LoggedIn();
    // The first record wants v0, and its "x.y" is never sent. The second sets s1 and wants v0, so
    // it appears in both sections of the request.
    const VeltoBase::Records asked = {{2, 5, u"v0,x.y=1", true}, {1, 7, u"s1=Wren,v0", false}};
    // The answer has one block for each section, in the order "upd,get". The first is empty, and
    // the second holds just the row of friend 2.
    SetAnswer("gamedata", Ok(Block("") + Block(Int(99) + Row(2, 5) + Int(1) + Block("v0") + Block("42"))));
    const VeltoBase::Records answered = client.ConnectGameData(asked);

    const Request request = TakeRequests().at(0);
    const std::string get = Int(1) + Block("v0") + Int(-1), nobody = Int(-1);
    // Updates come before reads, so a record that does both reads what it has just written. Within
    // a section friend 1 comes before friend 2, although they were asked for the other way round.
    EXPECT_EQ(request.Field("mode"), "upd,get");
    EXPECT_EQ(request.body, Int(1) + nobody + Row(1, 7) + Int(1) + Block("s1") + Block("'Wren'") +  //
                                Int(2) + nobody + Row(1, 7) + get + nobody + Row(2, 5) + get);
    // The answers are matched by friend and number, not by position: index 0 is again friend 2,
    // and the record without an answer does not exist.
    EXPECT_TRUE(answered.at(0).Exist() && !answered.at(1).Exist());
    EXPECT_EQ(answered[0].GetInteger(u"v0"), 42);
    // The answers go into new records, and those of the caller are left as they were.
    EXPECT_FALSE(asked[0].Contains(u"v0"));

    // A row that nobody asked for, a count of values far beyond the data, and a block too short
    // for a row must each throw and not be taken in part.
    for (const std::string& row :
         {Int(99) + Row(3, 5) + Int(0), Int(99) + Row(2, 5) + Int(INT32_MAX), "x"s}) {
        SetAnswer("gamedata", Ok(Block(row)));
        EXPECT_THROW(client.ConnectGameData(asked), Exception);
    }
}

TEST_F(RequestsThreadTest, SearchesRankingsAndScores) {
    Client& client = LoggedIn();
    // A length of -1 stands for null, which is how v0 arrives without a value.
    SetAnswer("gamedata", Ok(Block(Row(8, 1) + Block("Wren") + Int(-1))));
    // The column v0 is given no value of its own, so the middle of the range is sent: 0 to 100
    // gives "value=v0,50". A null condition is replaced by the usual one, and the blank before v0
    // is dropped.
    const auto found = client.ConnectGameDataSearch(nullptr, u"s1, v0", nullptr, u"ASC", 5, 1,
                                                    {u"v0", VeltoBase::kNoValue, 0, 100});
    EXPECT_EQ(LastQuery(),
              "mode=search&get=s1,v0&where=pid=163,is_alive=1,reg_friend=1&order=ASC&value=v0,50&low=0&high="
              "100&count=5&logic=1");
    EXPECT_EQ(found.at(0).ToString(), u"userId [-1] friendId [8] number [1]\nset:s1:Wren\nset:v0:null");

    // The rank stands between the row and its values and is read under the name "_rank". The
    // answer holds one list only, so the second stays empty, which is not the same as a list
    // without rows.
    SetAnswer("gamedata", Ok(Block(Int(1) + Row(8, 1) + Int(3) + Block("70"))));
    const auto lists =
        client.ConnectGameDataRanking(u"t", u"777", u"v0", nullptr, u"v0", nullptr, true, nullptr);
    EXPECT_EQ(
        LastQuery(),
        "tbname=t&mode=rank&friendid=777&get=v0&where=pid=163,is_alive=1&column=v0&top=0&self=1&order=DESC");
    EXPECT_EQ(lists[0].value().at(0).GetInteger(u"_rank"), 3);
    EXPECT_FALSE(lists[1]);

    SetAnswer("gamedata", Ok("1, 4\n"));
    EXPECT_THAT(client.ConnectGameDataNumbers(nullptr), ElementsAre(1, 4));
    client.ConnectRegistScore(u"1", u"900", u"0", u"1");
    EXPECT_EQ(LastQuery(), "m=1&s=900&r=0&all=1");
    EXPECT_EQ(Text(client.ConnectGetScore(u"1")), "OK\n0,0");

    // Offline nothing is sent at all: a ranking is null, but a record counts as existing, so a
    // game can go on with it.
    VeltoBase::SetOfflineMode(true);
    EXPECT_TRUE(client.ConnectRanking(u"1", u"0", u"0").IsNull());
    EXPECT_TRUE(client.ConnectGameData(GameDataRecord(1, u"v0", true)).Exist());
    EXPECT_THAT(TakeScripts(), IsEmpty());
}

// ---- Batches

TEST_F(RequestsThreadTest, TheNextStartIsAnsweredFromOneRequest) {
    Config::PRINT = true;
    std::string log;
    // The sink gathers the lines of all runs below, so the checks on the log cover batched and
    // single requests alike.
    host::SetLogSink([&](std::string_view line) { log += line; });
    SetAnswer("lineup", Ok(Block("list")));
    Bytes stored = LoggedIn().Write();
    // The scripts that were asked for singly.
    const auto run = [&](bool withLineup) {
        Client& client = Init(stored);
        // The pattern lets own.php join the batch. No pattern matches other.php, so it goes out
        // singly in each run.
        VeltoBase::StartConnectBatching({u"own\\.php"});
        client.Start();
        VeltoBase::Connect(u"own.php", BytesOf("a"));
        // The same request once more: a batched answer serves one call, so in later runs the
        // second call goes to the server.
        VeltoBase::Connect(u"own.php", BytesOf("a"));
        VeltoBase::Connect(u"other.php");
        EXPECT_TRUE(!withLineup || Text(client.ConnectLineupList(u"0").at(0)) == "list");
        VeltoBase::EndConnectBatching();
        EXPECT_TRUE(client.IsLogin());
        std::vector<std::string> single;
        for (const Request& request : TakeRequests())
            if (request.whole != "BATCHED") single.push_back(request.script);
        return single;
    };
    // The first run has nothing remembered and asks for each script singly. What it asked for is
    // kept and makes up the one request of the next start.
    EXPECT_THAT(run(true), ElementsAre("login", "counter", "appli", "own", "own", "other", "lineup"));
    EXPECT_THAT(run(false), ElementsAre("batch", "own", "other"));
    SetAnswer("appli", Refusal(1));
    // A refused part does not spoil the batch: only appli is asked for again singly, and the
    // lineup is still answered from the batch.
    EXPECT_THAT(run(true), ElementsAre("batch", "appli", "own", "other"));
    EXPECT_THAT(log, HasSubstr("own.php"));
    // The log may name the scripts, but the user id must not appear in it.
    EXPECT_THAT(log, Not(testing::ContainsRegex("424242|_1=")));

    // The batch is sent when batching starts, so a badly formed answer throws there and not at a
    // later call.
    SetAnswer("batch", Ok(std::string(4 * 9, '\0')));
    EXPECT_THROW(VeltoBase::StartConnectBatching(), FormatException);
    // If the remembered batch cannot be read, the start goes on with single requests. The request
    // of the failed batch above is taken away first, or it would be found among those of the run.
    for (const String& damaged : {String(u"AAAAAQ=="), String(u"?")}) {
        PlayerPrefs::SetString(u"BATCH_CONNECTION", damaged);
        TakeRequests();
        EXPECT_THAT(run(false), Not(testing::Contains("batch")));
    }
}

// ---- Backups

TEST_F(RequestsThreadTest, ABackupIsMadeWhenItsCycleHasPassed) {
    // The cycle is counted in seconds here because the stored times are, while SetBackupMethod
    // takes milliseconds.
    constexpr int32_t kCycle = 300'000;
    SetAnswer("server", Ok());
    Client& client = LoggedIn();
    client.SetBackupMethod([] { return Bytes(500); }, kCycle * 1000LL);
    // The first Update finds no last time and stores the present one, so a new player's first
    // backup is due a whole cycle later.
    client.Update();
    const int32_t begin = PlayerPrefs::GetInt(u"BACKUP_LASTTIME");
    EXPECT_NEAR(begin, 1'700'000'000, 600);
    // The last backup is now 299,400 seconds old, ten minutes short of the cycle, so nothing may
    // be reserved. One second past the cycle, set below, is enough.
    PlayerPrefs::SetInt(u"BACKUP_LASTTIME", begin - kCycle + 600);
    client.Update();
    EXPECT_FALSE(PlayerPrefs::HasKey(u"BACKUP_RESERVE"));

    PlayerPrefs::SetInt(u"BACKUP_LASTTIME", begin - kCycle - 1);
    const int32_t saves = client.saves;
    // The upload runs on a worker and its result is taken up in Update, so Update has to be called
    // until the client has saved.
    const auto hasSaved = [&] {
        client.Update();
        return client.saves > saves;
    };
    UiThread::Wait(hasSaved, 1, 0);
    const std::vector<Request> requests = TakeRequests();
    // The first request asks which server takes the backup, the second carries it. The data is
    // packed on the way, so it is expanded before its length is compared.
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_THAT(requests[1].query, StartsWith("mode=set&pkg=com.example.tarnwick&userid=424242"));
    EXPECT_EQ(VeltoBase::Expand(BytesOf(requests[1].body)).Length(), 500);
    // The factor is 64 bits wide because milliseconds since 1970 do not fit into an int32_t.
    EXPECT_GE(VeltoBase::GetLastBackupTime(), begin * 1000LL);
    EXPECT_FALSE(PlayerPrefs::HasKey(u"BACKUP_RESERVE") || PlayerPrefs::HasKey(u"BACKUP_INTERVAL"));
}

TEST_F(RequestsThreadTest, TheServerNamesAHostForTheBackupAndNothingElse) {
    Client& client = LoggedIn();
    client.SetBackupMethod([] { return Bytes(1); }, 0);
    VeltoBase::BackupUploadReserve();
    // The answer may hold a host and a port only. A user part, a path or a query would change
    // where the save goes, so it is refused before anything is sent.
    SetAnswer("server", Ok("a@127.0.0.1/x?"));
    EXPECT_THROW(client.BackupUpload(), FormatException);
    // The line break is cut off and the client adds scheme and path itself, as the error address
    // shows. Nothing listens there, so the upload fails and the reservation stays for another try.
    SetAnswer("server", Ok("127.0.0.1:1\n"));
    EXPECT_THROW(client.BackupUpload(), IOException);
    EXPECT_EQ(io::Http::WithoutQuery(io::Http::GetErrorUrl()), u"https://127.0.0.1:1/cgi/savedata.php");
    EXPECT_EQ(PlayerPrefs::GetInt(u"BACKUP_RESERVE"), 1);
}

// ---- The account, and the common host

TEST_F(RequestsThreadTest, TheAccountMovesAndIsDeleted) {
    Client& client = LoggedIn();
    SetAnswer("migration", Ok(Text(VeltoBase::Compress(Bytes(500), true))));
    EXPECT_EQ(client.ConnectMigrationRead(u"p&w").Length(), 500);
    EXPECT_EQ(TakeRequests().at(0).Field("pw"), "p&w");
    EXPECT_THROW(client.ConnectMigrationState(u"pw"), Exception);
    // Only a positive number is passed on. Zero, a negative number and a text that is no number
    // all become -1, so the caller has one failure to test for.
    for (const auto& [answer, number] : {std::pair{"0", -1}, {"-4", -1}, {"no", -1}, {"12", 12}}) {
        SetAnswer("migration", Ok(answer));
        EXPECT_EQ(client.ConnectMigrationCheck(u"pw", 3), number);
    }
    EXPECT_EQ(LastQuery(), "mode=check&pw=pw&back_userid=3");

    EXPECT_TRUE(client.ConnectUser(u"delete", u"why"));
    // The account is named by its number in the body, followed by the reason as a block.
    EXPECT_EQ(TakeRequests().at(0).body, Int(424242) + Block("why"));
    // SConnect wants the bare host, so the scheme is cut off. The query then holds exactly the
    // game, the version and the package, and nothing about the account.
    VeltoBase::SConnect(Root().Replace(u"http://", u""), u"/gm25/cgi/cloud.php", nullptr);
    EXPECT_EQ(TakeRequests().at(0).query, "pid=163&ver=100&pkg=com.example.tarnwick");
}

TEST_F(RequestsThreadTest, AnOfferWallIsAskedWheneverAGameBegins) {
    struct Wall : tapjoy::ui::ITapjoy {
        void CallBalance() override { calls++; }
        int32_t calls = 0;
    } wall;
    Wall::Attached = &wall;
    Client& client = Init();
    client.NewGame(false);
    // Loading without any data counts as a beginning too, so the wall is called once for each of
    // the two.
    client.LoadGame(nullptr);
    EXPECT_EQ(wall.calls, 2);
}

TEST_F(RequestsThreadTest, ThePageOfALanguagePackGetsOnlyItsName) {
    struct : host::Device {
        bool OpenAddress(const std::string& address) override {
            opened = address;
            return true;
        }
        std::string opened;
    } device;
    host::Device::Install(&device);
    Client& client = LoggedIn();
    client.ConnectLangPackWeb(u"my pack(org).csv", u"a&b#c");
    EXPECT_THAT(device.opened,
                StartsWith(Root().ToUtf8() + "/com/cgi/langpack.php?file=mypack(org).csv&file2=a%26b%23c"));
    client.ConnectLangPackLib(u"ja", u"de");
    EXPECT_EQ(LastQuery(), "mode=lib&from=ja&lang=de");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::system
