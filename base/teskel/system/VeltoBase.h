// The client of the maker's online service: who the player is there, what is counted and queued for it, and
// a block in the system record and in each airport. The framework and the game derive from it. In offline
// mode, which holds until a host is configured, it keeps its blocks all the same and asks nobody.
//
//     service.Init(version, developHost, publicHost, storedBlock, level);      by the boot screen
//     service.Start();                                                         on the loading thread
//     VeltoBase::Connect(u"rank.php" + VeltoBase::MakeQuery(u"score", 12));    on any worker
//
// Every thread may call it; no lock is held while a request is under way or the UI thread is waited for.
// Its files lie in client/, about one for each heading below.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <optional>
#include <utility>

#include "base/Ref.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/io/HttpObject.h"
#include "base/teskel/secure/XInt.h"
#include "base/teskel/secure/XString.h"
#include "base/teskel/system/appli/GameAppli.h"
#include "host/Clock.h"

namespace tarnwick::java::io {
class InputStream;
class OutputStream;
}  // namespace tarnwick::java::io

namespace tarnwick::velto::teskel::util {
class Progress;
}

namespace tarnwick::velto::teskel::system {

class GameDataRecord;
namespace tapjoy::ui {
class ITapjoy;
}

class VeltoBase : public Object {
public:
    using InputStream = java::io::InputStream;
    using OutputStream = java::io::OutputStream;
    using Parts = io::HttpObject::Parts;
    class VeltoDummy;
    class ConnectObject;

    // Before the application has made its service, one that has no host and stores nothing.
    static VeltoBase& GetInstance();
    static bool Exists() { return instance_ != nullptr; }
    static void SetInstance(Ref<VeltoBase> service);  // while no worker runs; null for none

    static bool OfflineMode() { return offlineMode_; }
    static void SetOfflineMode(bool offline);  // and the next two to the opposite
    static inline std::atomic<bool> IsUpdateAppList = true;
    static inline std::atomic<bool> IsUpdateLineup = true;

    // ---- Its life

    // What becomes of a failed login: it is ignored, an error when there is no network, always an error.
    static constexpr int32_t NETLEVEL_LOW = 0, NETLEVEL_MIDDLE = 1, NETLEVEL_HIGH = 2;
    static constexpr char16_t PREF_RESET[] = u"_vn_reset";

    // Once. `data` is the stored block, or null. Of a damaged one all before the damage counts.
    void Init(int32_t ver, const String& devHost, const String& pubHost, const Bytes& data,
              int32_t networkLevel);
    bool TakeLoadError() { return std::exchange(loadError_, false); }  // whether it was damaged
    // Runs the start processes. After an error the next call goes on with the one that failed.
    void Start();
    int32_t GetStartProgress() const;                 // in percent
    virtual void Update() { UpdateBackupReserve(); }  // once a step of the forms
    virtual void Finish() { start_ = false; }

    void Reset();                              // the next Init ignores the stored block
    void Restart(const String& userId = u"");  // as another player
    void Reboot() { init_ = false; }

    bool IsInit() const { return init_; }
    bool IsLogin() const { return login_; }
    bool IsStart() const { return start_; }
    static bool CheckNetwork();

    // Whether a game is being played, not only a title shown.
    bool IsGamePlaying() const { return isPlaying_; }
    void SetGameState(bool playing);
    virtual bool HandleActivityResult(int32_t /*requestCode*/, int32_t /*resultCode*/, const Ref<Object>&) {
        return false;
    }

    // ---- The player, as the last login told

    String GetUserId() const { return Account().userId_; }  // all that the service asks for: never log it
    String GetFriendId() const { return Account().friendId_; }
    String GetNetUserId() const { return Account().netUserId_; }
    void SetNetUserId(const String& id);
    int32_t GetUserIdInt() const;  // this and the next: an error before the first login
    int32_t GetFriendIdInt() const;
    int32_t GetNetUserIdInt() const;  // -1 without one
    bool CheckUserId() const { return !GetUserId().IsNullOrEmpty(); }
    bool CheckFriendId() const { return !GetFriendId().IsNullOrEmpty(); }
    bool CheckNetUserId() const { return !GetNetUserId().IsNullOrEmpty(); }

    int32_t GetPackageId() const { return Account().pkgId_; }
    int32_t GetStartCount() const { return Account().startCount_; }
    int32_t GetAppliVersion() const { return Account().appliVersion_; }
    int32_t GetLatestVersion() const;
    int32_t GetArgumentsNum() const { return static_cast<int32_t>(Account().arguments_.size()); }
    String GetArgument(int32_t index) const;      // empty when there is none
    int32_t GetArgumentInt(int32_t index) const;  // 0 when it is no number

    // Flags: the lower 16 bits are stored in the system record, the upper 16 with each airport.
    bool Check(int32_t bit) const { return (Account().flag_ & bit) != 0; }
    void On(int32_t bit) { ReplaceFlags(bit, bit); }
    void Off(int32_t bit) { ReplaceFlags(bit, 0); }

    // ---- Its share of the saves

    Bytes Write();  // empty before Init
    void NewGame(bool take);
    void LoadGame(const Bytes& data);
    Bytes WriteGame();
    virtual void Save() = 0;  // has the system record stored
    virtual void SaveAll() = 0;
    virtual void OnSaveGameBegin() {}
    virtual void OnSaveGameEnd() {}

    void SetReserveSave(bool all) { reserveSave = std::max<int32_t>(reserveSave, all ? 2 : 1); }
    void SetReserveSaveEnable(bool enable) { reserveSaveEnable = enable; }
    std::atomic<int32_t> reserveSave = 0;  // what the next save is asked to write: 1 the system record, 2 all
    std::atomic<bool> reserveSaveEnable = true;

    // ---- Requests. A `cgi` is a script's name or whole address, with fields of MakeQuery behind it.

    // "&key=value"; nothing for an empty value.
    static String MakeQuery(const String& key, const String& value);
    static String MakeQuery(const String& key, int32_t value) { return MakeQuery(key, String::Of(value)); }
    // All fields go into one that is enciphered, with digests of it and of the body `send`, which may be
    // null.
    String MakeUrl(const String& cgi, const Bytes& send = nullptr);
    static String MakeUrl(VeltoBase* service, int32_t appliVersion, const String& userId, const String& host,
                          const String& cgi, const Bytes& send);
    // How much of a script's requests the server logs; -1 for the usual.
    void SetLogLevel(const String& cgi, int32_t send, int32_t recv, int32_t query);

    // With `autoLogin` it logs in first where that is needed, and afterwards sends all that waits. A null
    // `cgi` does only the latter.
    static Parts Connect(const String& cgi, const Bytes& send, bool split, bool autoLogin);
    static Bytes Connect(const String& cgi, const Bytes& send = nullptr);  // the answer, or null
    template <std::same_as<bool> Bool>
    static Parts Connect(const String& cgi, Bool split) {
        return Connect(cgi, nullptr, split, true);
    }
    // A script on another host, without login and user id.
    static Bytes SConnect(const String& host, const String& cgi, const Bytes& send);
    // As long as the caller keeps the result, his thread's requests go through it and never ask the player.
    [[nodiscard]] std::unique_ptr<ConnectObject> ReadyConnection();

    // Behind the tag "ZIP" where that makes it shorter, else as it is.
    static Bytes Compress(const Bytes& data, bool verify);
    static Bytes Expand(const Bytes& data);

    // False for a failure that the network level tolerates. With `retry` the player may have it tried again.
    virtual bool ConnectLogin(bool enforce, bool retry);
    void ConnectTime();  // sets the trusted clock
    void ConnectVersion();
    void ConnectNotificationSend(const String& friendId, const String& text, const String& key);

    // ---- Counters, which are sent and emptied after a request

    static constexpr int32_t ACCESSCOUNT_COMMON = 0, ACCESSCOUNT_USER = 1;
    void AccessCounter(int32_t type, const String& name, int32_t up = 1, bool save = true);
    virtual void ConnectAccessCounter();

    // ---- Requests that may wait, also for a later run of the program

    // It is given up after so many tries or days; -1 for never.
    static void ConnectAsync(const String& cgi, const Bytes& send, int32_t count = 2, int32_t day = 1);
    static void ExecuteAsyncConnects();  // sends them, up to the first that fails
    int32_t GetAsyncConnectNum() const;

    // ---- Batches. The usual requests between these two calls are remembered, and the next run has them all
    // answered at once. `extCgiList` are patterns of further ones. With "1" and a tab before a pattern, its
    // requests stay remembered even if a run doesn't make them.

    static void StartConnectBatching(const std::vector<String>& extCgiList = {});
    static void EndConnectBatching();
    // The batch's answer, once; none when the request must be sent.
    static std::optional<Parts> RegistConnectBatching(const String& url, const Bytes& send, bool check,
                                                      bool split);
    static Bytes RegistConnectBatching(const String& url, const Bytes& send, bool check);
    static String DecodeUrl(const String& url);  // names the player: not for logs

    // ---- Rows of the server's tables, and scores. A null `tbname` is the usual table; `get` lists columns
    // and `where` conditions, with commas between them, and each has a default for null.

    using Records = std::vector<GameDataRecord>;
    using Rankings = std::array<std::optional<Records>, 2>;

    // Writes and reads what each record names; returns copies with the answers.
    Records ConnectGameData(const String& tbname, const Records& records);
    GameDataRecord ConnectGameData(const String& tbname, const GameDataRecord& record);
    Records ConnectGameData(const Records& records);
    GameDataRecord ConnectGameData(const GameDataRecord& record);
    std::vector<int32_t> ConnectGameDataNumbers(const String& tbname);

    struct SearchRange {
        String column;  // null: no range
        int64_t value, low, high;
    };
    static constexpr int64_t kNoValue = INT64_MIN;  // with logic 1 or 2 the search begins in the middle
    Records ConnectGameDataSearch(const String& tbname, const String& get, const String& where,
                                  const String& order, int32_t count, int32_t logic,
                                  const SearchRange& range = {nullptr, kNoValue, 0, 0});
    Records ConnectGameDataSearch(const String& get, const String& where, const String& order, int32_t count,
                                  int32_t logic, const SearchRange& range = {nullptr, kNoValue, 0, 0});
    Rankings ConnectGameDataRanking(const String& tbname, const String& friendId, const String& get,
                                    const String& where, const String& column, const String& top, bool self,
                                    const String& order);
    Rankings ConnectGameDataRanking(const String& friendId, const String& get, const String& where,
                                    const String& column, const String& top, bool self, const String& order);

    // Null offline. What the fields mean is the server's business.
    Bytes ConnectRegistScore(const String& m, const String& s, const String& r, const String& all);
    Bytes ConnectGetScore(const String& m);
    Bytes ConnectRanking(const String& m, const String& r, const String& p);

    static constexpr int32_t kColumnUnknown = -1, kColumnPlain = 0, kColumnText = 1, kColumnPacked = 2;
    static int32_t GetColumnType(const String& table, const String& column);
    static Bytes ToDBValue(const String& table, const String& name, const Bytes& value);
    static Bytes FromDBValue(const String& table, const String& name, const Bytes& value);
    static String CorrectGetGameData(const String& get);
    static String CorrectWhereGameData(const String& where);

    // ---- The account: its move to another device, for which the server hands out the password `pw`

    static constexpr int32_t MIGRATION_NONE = -1, MIGRATION_START = 0, MIGRATION_COMPLETE = 1;
    String ConnectMigrationStart(const Bytes& data);  // this and the next: null offline
    Bytes ConnectMigrationRead(const String& pw);
    int32_t ConnectMigrationComplete(const String& pw);
    int32_t ConnectMigrationCancel(const String& pw);
    int32_t ConnectMigrationState(const String& pw);
    int64_t ConnectMigrationCheck(const String& pw, int32_t backUserid);  // -1 unless the answer is above 0
    // An operation on the account, such as its deletion. False when there is no account.
    bool ConnectUser(const String& operation_mode, const String& other);
    static tapjoy::ui::ITapjoy* GetTapjoy();  // may be null

    // ---- Backups on a server, every few days, from a thread of their own

    using BackupDelegate = std::function<Bytes()>;  // null when there is nothing to back up
    // Every three to seven days. UI thread, as the next two.
    void SetBackupMethod(BackupDelegate method);
    // Every so many milliseconds; with 0 only on demand.
    void SetBackupMethod(BackupDelegate method, int64_t autoBackupInterval);
    void UpdateBackupReserve();
    static bool IsAutoBackup();
    static void SetIsAutoBackup(bool on);
    static void BackupUploadReserve();  // one is due now
    bool BackupUpload();                // false without a payload
    static int64_t GetLastBackupTime();
    String ConnectSaveServer();  // the host that keeps this player's; empty for the usual one
    void ConnectSaveSet(const Bytes& data);

    // ---- Saves to the support and back, in pieces and without a login. `progress` and `error` may be null.

    struct SpTask {
        String File;  // "info" or "save"
        Bytes Data;
        int32_t Position;
    };
    static String URL_SP();
    static void SpOut(util::Progress* progress, const Bytes& data, const String& name,
                      const String& infomation, const std::exception_ptr& error);
    static void SpOut(const Bytes& data, const String& name, const String& infomation,
                      const std::exception_ptr& error) {
        SpOut(nullptr, data, name, infomation, error);
    }
    // Whole, or an error; empty when the support has nothing under this code. The support's copy may be the
    // only one: whoever has stored what came has it deleted there.
    static Bytes SpIn(util::Progress* progress, const String& code);
    static Bytes SpIn(const String& code) { return SpIn(nullptr, code); }
    static void SpDelete(const String& code);  // never an error
    static std::vector<SpTask> MakeSendDataTask(const Bytes& data, const String& infomation,
                                                const std::exception_ptr& error);

    // ---- The host that all games of the maker share: the list of them, their adverts, language packs

    static constexpr char16_t APPLIST_FILE[] = u"app/list.bin";
    static constexpr char16_t APPLIST_RESOURCE[] = u"applist.txt";
    using AppList = std::vector<appli::GameAppli>;

    String GetCommonServer() const;
    void LoadAppList();  // the newer of the one that ships with the game and the one that was fetched last
    static AppList LoadAppList(const Bytes& data, int32_t& date);
    AppList GetAppList(bool languageOnly, bool releaseOnly);
    Bytes ConnectAppList(int32_t localFileDate);  // null when there is no newer one

    Parts ConnectLineupList(const String& time);  // the list and its time; none when there is no newer one
    Parts ConnectLineupImage(const String& files);

    bool ConnectLangPackCheck(const String& file, int32_t ver, int32_t hash);  // whether the server wants it
    void ConnectLangPackSet(const String& file, int32_t ver, int32_t hash, const String& data);
    Parts ConnectLangPackLib();  // for the device's language
    Parts ConnectLangPackLib(const String& fromLang, const String& toLang);
    void ConnectLangPackWeb(const String& file, const String& copyFile);  // in the browser; UI thread

protected:
    VeltoBase();

    // ---- For subclasses: processes of their own, and what follows in the blocks

    virtual void OnInit() {}
    void AddStartProcess(const String& name) { AddStartProcess(name, 1, 1); }
    virtual void OnStart() {}
    virtual void OnStart(const String& /*processName*/) {}
    void SetOnStartProgress(int32_t progress);

    void Load(const Bytes& data);
    virtual void OnLoad(InputStream&) {}
    virtual void OnWrite(OutputStream&) {}
    virtual void OnNewGame(bool /*take*/) {}
    virtual void OnLoadGame(InputStream&) {}
    virtual void OnWriteGame(OutputStream&) {}

    virtual String Proc_changeUrl(const String& url, const String& /*cgi*/) { return url; }
    // Around the login's request.
    virtual void OnPreConnection(String& /*url*/, Bytes& /*send*/) {}
    virtual void OnPostConnection(const String& /*url*/, const Bytes& /*send*/, const Bytes& /*recv*/) {}
    virtual void Connected(const String& cgi, const Bytes& send, bool split);  // after each request
    void ExecuteConnectTask();

    // For developers: a text as numbers that don't give it away in the program, and back.
    static String Encode(const String& src);
    static String Decode(const Array<int32_t>& src);

private:
    enum class AccountType : int8_t { Unknown = -1, Development, Production };  // the server that has it

    struct Identity {
        secure::XString userId_ = String(u""), friendId_ = String(u""), netUserId_ = String(u"");
        AccountType accountType_ = AccountType::Unknown;
        int32_t pkgId_ = -1;
        int32_t startCount_ = 0;
        secure::XInt flag_ = 0;
        int32_t appliVersion_ = 0, latestVersion_ = 0;
        int32_t networkLevel_ = NETLEVEL_LOW;
        std::vector<String> arguments_;
        String publicHost_, developHost_;
        secure::XString host_ = String(u"");  // the one of the two that is used
        String COMMON_SERVER;
        String gcmId_;  // the push token that was registered in this run
    };

    struct StartProcess {
        String Name;
        int32_t TaskCount, Weight;
        int32_t TaskIndex = 0;
    };

    struct AccessCount {
        String name_;
        int64_t value_;
    };
    using Counters = std::vector<AccessCount>;

    struct ConnectTask {
        static constexpr int32_t kUnlimited = -1;

        void Serialize(OutputStream& stream) const;
        void Deserialize(InputStream& stream);
        bool IsGivenUp(int64_t now) const;

        secure::XString url_;
        Bytes send_;
        int64_t time_ = 0;
        int32_t count_ = 0, dayMax_ = 0, countMax_ = 0;
    };

    static bool IsDevelopment();
    Identity Account() const;  // a copy
    void ReplaceFlags(int32_t mask, int32_t bits);

    void AddStartProcess(const String& name, int32_t taskCount, int32_t weight);
    void ListStartProcesses();
    void LoadWhatIsWhole(const Bytes& data);
    static std::optional<AccountType> SettleAccount(AccountType stored);
    void UseHostsOf(AccountType account);
    void CountStart();
    bool AwaitNetwork() const;
    void SetPatience(std::optional<host::Deadline> patience);
    void RunStartProcess(const String& name);
    void SetSystemStartProgress(int32_t progress);
    void MarkLogin(int32_t tasksDone);

    Parts HttpConnect(const String& url, const Bytes& send, io::RequestOptions options);
    Bytes HttpConnect(const String& url, const Bytes& send, bool check);
    ConnectObject* OwnConnection() const;  // null when the calling thread has none

    Array<String> CgiLogin(const String& userid, const String& c, const String& pkg, const String& r,
                           bool retry);
    void TakeLogin(const Array<String>& lines);
    String CgiTime();
    String CgiVersion();
    void RegisterPushToken();
    void ConnectNotificationRegist(const String& gcmId);
    static void Raise(Counters& counters, const String& name, int64_t up);
    void SendCounters(Counters& counters, const String& script, const String& fields);
    bool SendFirstTask();

    static Parts CgiBatch(const Bytes& post);
    static String PackSections(Records records, OutputStream& body);
    static void TakeRow(const Bytes& row, Records& records);
    static String GetBackupServer();
    BackupDelegate BackupMethod() const;
    int64_t TryBackup();

    void TakeAppListIfNewer(const Bytes& data);
    void UpdateAppList();

    static inline Ref<VeltoBase> instance_;
    static inline std::atomic<bool> offlineMode_ = false;

    std::atomic<bool> init_ = false, start_ = false, login_ = false, isPlaying_ = false;
    std::atomic<bool> sendingQueue_ = false;
    std::atomic<bool> backingUp_ = false;  // its thread runs, or rests after it
    int64_t autoBackupInterval_ = 0;       // UI thread
    size_t failedBackupCount_ = 0;         // in a row; the backup's thread
    bool loadError_ = false;

    mutable std::mutex lock_;                 // of all that follows
    std::optional<host::Deadline> patience_;  // of a start that goes on without the service
    Identity account_;
    int64_t reserved_[2] = {};  // places of the block that are written back as they were read
    std::vector<StartProcess> processList_;
    size_t processNow_ = 0;
    bool processProgressOn_ = false;  // a subclass has added some: progress goes by their weights
    int32_t systemProgress_ = 0, hookProgress_ = 0;
    Counters accessCounter_, userCounter_;
    std::vector<Ref<ConnectTask>> connectTaskList_;  // oldest first
    std::vector<ConnectObject*> connects_;
    std::map<String, int32_t> cgiLogLevel_;
    AppList appList_;
    int32_t appListDate_ = 0;
    BackupDelegate backupMethod_;
};

class VeltoBase::VeltoDummy : public VeltoBase {
public:
    void Save() override {}
    void SaveAll() override {}
};

// The requests of one thread, with errors of their own.
class VeltoBase::ConnectObject : public io::HttpObject {
public:
    explicit ConnectObject(VeltoBase& service);
    ~ConnectObject() override { Dispose(); }

    void Dispose();

private:
    friend class VeltoBase;

    VeltoBase& base_;
    const java::lang::JThread thread_ = java::lang::JThread::CurrentThread();
};

}  // namespace tarnwick::velto::teskel::system
