// From a new client to one that has started: its stored block, the choice of its hosts, the start processes.

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/analytics/AnalyticsTracker.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Pattern.h"

namespace tarnwick::velto::teskel::system {

using common::cfg::Config;
using io::PlayerPrefs;
using ui::Dialog;
using ui::IApplication;
using util::Log;

namespace {

// Takes a client from its stored block to a finished start. `Init` sets up the account, lists the
// start processes, loads the block and settles which server to use; `Start` then runs that list in
// order and throws without a prior `Init`. `processNow_` is both the place in the list and the
// basis of the weighted progress. A reset is a mark in `PlayerPrefs` that makes the next `Init`
// pass over the block, and `Restart` uses it to go through both steps again with a given user id.
constexpr char16_t kLogin[] = u"login", kAppList[] = u"applist", kStart[] = u"start", kEnd[] = u"end";
constexpr int32_t kLoginTasks = 2;  // the answer, and all that follows it
constexpr int32_t kDone = 100;
// For all requests of a start together. It can do without them, and the player is waiting.
constexpr int64_t kPatienceMillis = 10'000;

void Trace(int32_t point) {
    Log::Info(u"[VeltoBase.Start] " + String::Of(point));
}

int32_t Ask(int32_t type, const String& text) {
    return IApplication::RunOnUiThread([&] {
        const auto dialog = New<Dialog>(type, u"ﾒｯｾｰｼﾞ");
        dialog->SetText(text);
        return dialog->Show();
    });
}

bool Confirm(const String& text) {
    return Ask(Dialog::DIALOG_YESNO, text) == Dialog::BUTTON_YES;
}

void EndApplication() {
    IApplication::RunOnUiThread([] {
        if (IApplication* application = IApplication::GetCurrentApp()) application->Terminate();
    });
}

bool IsEnding() {
    return IApplication::RunOnUiThread(
        [] { return IApplication::GetCurrentApp() && IApplication::GetCurrentApp()->IsTermination(); });
}

void MarkReset(bool reset) {
    IApplication::RunOnUiThread([=] {
        reset ? PlayerPrefs::SetInt(VeltoBase::PREF_RESET, 1) : PlayerPrefs::DeleteKey(VeltoBase::PREF_RESET);
        PlayerPrefs::Save();
    });
}

// With its scheme, and a "/" at its end.
String AsAddress(const String& host) {
    String address = host.IsNull() ? String(u"") : host;
    if (!address.StartsWith(u"http")) address = u"http://" + address;
    return io::Http::GetHttpsUrl(address.EndsWith(u"/") ? address : address + u"/");
}

void WarnOfRiskyHost(const String& host) {
    if (!util::Pattern(Config::RISKY_HOST).IsIn(io::Http::HostOf(host))) return;
    native::VeltoPlugin::ShowToast(
        u"『" + host + u"』は海外でブロックされる可能性があります。\n別の名前でドメインを登録しましょう。",
        1);
}

}  // namespace

// ---- Init

void VeltoBase::Init(int32_t ver, const String& devHost, const String& pubHost, const Bytes& data,
                     int32_t networkLevel) {
    if (init_) return;
    // The mark is read here but removed only after `Save`, so a start that breaks off in between
    // is still a reset next time.
    const bool reset = IApplication::RunOnUiThread([] { return PlayerPrefs::GetInt(PREF_RESET) == 1; });
    Finish();
    {
        const std::lock_guard lock(lock_);
        account_.appliVersion_ = ver;
        account_.networkLevel_ = networkLevel;
        account_.publicHost_ = pubHost;
        account_.developHost_ = devHost;
        account_.accountType_ = AccountType::Unknown;
        accessCounter_.clear();
        userCounter_.clear();
        connectTaskList_.clear();
    }
    ListStartProcesses();
    LoadAppList();
    if (!reset) LoadWhatIsWhole(data);

    const std::optional<AccountType> account = SettleAccount(Account().accountType_);
    if (!account) {
        // The developer has cancelled: no host is chosen and `Save` isn't reached. `init_` is set
        // even so, which turns away a further `Init` while the application ends.
        init_ = true;
        return EndApplication();
    }
    UseHostsOf(*account);
    CountStart();
    init_ = true;
    Save();
    if (reset) MarkReset(false);
}

// `taskCount` is a divisor in `GetStartProgress`, so it must not be 0. A name that
// `RunStartProcess` doesn't know goes to `OnStart(name)`.
void VeltoBase::AddStartProcess(const String& name, int32_t taskCount, int32_t weight) {
    const std::lock_guard lock(lock_);
    processList_.push_back({name, taskCount, weight});
}

void VeltoBase::ListStartProcesses() {
    const std::vector<StartProcess> own = {
        {kLogin, kLoginTasks, kLoginTasks}, {kAppList, 1, 1}, {kStart, 1, 1}};
    {
        const std::lock_guard lock(lock_);
        processList_ = own;
        processNow_ = 0;
        systemProgress_ = hookProgress_ = 0;
    }
    // The lock is free here because `AddStartProcess` takes it. Processes added during this call
    // land between the client's own and "end".
    OnInit();
    const std::lock_guard lock(lock_);
    // Compared before "end" joins the list: the three own processes alone leave the weighted
    // progress off, a fourth turns it on.
    processProgressOn_ = processList_.size() > own.size();
    processList_.push_back({kEnd, 1, 1});
}

// The same block would come again at every start, so an error here must not end it.
void VeltoBase::LoadWhatIsWhole(const Bytes& data) {
    try {
        Load(data);
    } catch (const std::exception& error) {
        Log::Survived(u"the online service's block", error);
        loadError_ = true;
    }
}

// A developer is told when the account belongs to the other server than the build. None: he has cancelled.
std::optional<VeltoBase::AccountType> VeltoBase::SettleAccount(AccountType stored) {
    if (OfflineMode()) return stored;
    if (stored == AccountType::Development && !IsDevelopment())
        Ask(Dialog::DIALOG_INFO, u"開発サーバーのユーザーIDです。\n開発サーバーへ接続します。");
    if (stored != AccountType::Production || !IsDevelopment()) return stored;
    if (Config::GUI_DIALOG) {
        Ask(Dialog::DIALOG_INFO, u"本番サーバーのユーザーIDです。\n本番サーバーへ接続します。");
        return stored;
    }
    // Each choice needs a second yes, and a no there starts over. An answer other than yes or no
    // counts as cancelling.
    for (;;) {
        const int32_t answer =
            Ask(Dialog::DIALOG_YESNOCANCEL, u"本番サーバーのユーザーIDです。\n本番サーバーへ接続しますか？");
        if (answer != Dialog::BUTTON_YES && answer != Dialog::BUTTON_NO) return std::nullopt;
        if (answer == Dialog::BUTTON_YES && Confirm(u"本番サーバーへ接続します。")) return stored;
        if (answer == Dialog::BUTTON_NO && Confirm(u"開発サーバーへ接続します。"))
            return AccountType::Development;
    }
}

void VeltoBase::UseHostsOf(AccountType account) {
    // An account of unknown type follows the build, but is still kept as unknown.
    const bool development =
        account == AccountType::Unknown ? IsDevelopment() : account == AccountType::Development;
    const std::lock_guard lock(lock_);
    account_.accountType_ = account;
    account_.host_ = AsAddress(development ? account_.developHost_ : account_.publicHost_);
    account_.COMMON_SERVER = development ? Config::COM_DEV : Config::COM_PUB;
}

void VeltoBase::CountStart() {
    const std::lock_guard lock(lock_);
    // Comes before the count goes up, or the first start would not be seen as one.
    if (account_.startCount_ == 0) Raise(accessCounter_, u"first_boot", 1);
    Raise(accessCounter_, u"boot", 1);
    if (account_.startCount_ < INT32_MAX) account_.startCount_++;
}

// ---- Start

void VeltoBase::Start() {
    Trace(1);
    if (!init_) throw InvalidOperationException(u"VeltoServiceが初期化されていません");
    if (start_) return;
    {
        const std::lock_guard lock(lock_);
        systemProgress_ = hookProgress_ = 0;
    }
    Trace(2);
    // Runs on a return and on an exception alike, so the time limit doesn't outlive the start.
    const Finally started([this] { SetPatience(std::nullopt); });
    // The low level skips the wait for a network and limits the time of the requests instead. At
    // the other levels, a player who declines to retry ends the application.
    if (Account().networkLevel_ == NETLEVEL_LOW)
        SetPatience(host::Deadline(kPatienceMillis));
    else if (!OfflineMode() && !AwaitNetwork())
        return EndApplication();
    Trace(3);
    if (Config::DEBUG) WarnOfRiskyHost(Account().publicHost_);

    // `processNow_` isn't set back here, so after an exception the next `Start` goes on with the
    // process that failed. The name is copied and the lock released because the processes take
    // that lock themselves, for instance to set their progress.
    for (std::unique_lock lock(lock_); processNow_ < processList_.size(); processNow_++) {
        const String name = processList_[processNow_].Name;
        lock.unlock();
        RunStartProcess(name);
        lock.lock();
    }
    Trace(7);
}

void VeltoBase::SetPatience(std::optional<host::Deadline> patience) {
    const std::lock_guard lock(lock_);
    patience_ = patience;
}

bool VeltoBase::AwaitNetwork() const {
    Log::Info(u"[VeltoBase.Start] [RunOnUiThread] 2-1");
    try {
        for (bool asked = false; !CheckNetwork(); asked = true) {
            const bool again = io::HttpObject::AskRetry(
                u"ネットワークが検出されませんでした。\n電波が無いか、通信が許可されていない可能性があります"
                u"。",
                u"Network was not detected. \nOr radio waves do not, there is a possibility that the "
                u"communication is not permitted.",
                asked);
            if (!again) return false;
        }
    } catch (const Exception& error) {
        Log::Info(error);  // the login, which comes next, reports a missing network
    }
    return true;
}

void VeltoBase::RunStartProcess(const String& name) {
    if (name == kLogin) {
        Trace(4);
        const int32_t level = Account().networkLevel_;
        // The second argument is true at the high level, and at the middle one just when no
        // network is found.
        ConnectLogin(false, level == NETLEVEL_HIGH || (level == NETLEVEL_MIDDLE && !CheckNetwork()));
        SetSystemStartProgress(kDone / 2);
    } else if (name == kAppList) {
        Trace(5);
        UpdateAppList();
        SetSystemStartProgress(kDone);
    } else if (name == kStart) {
        Trace(6);
        OnStart();
    } else if (name == kEnd) {
        SetOnStartProgress(kDone);
        // Set by the last process, so a start that breaks off earlier doesn't count as started.
        start_ = true;
        analytics::AnalyticsTracker::DispatchPageView();
    } else {
        OnStart(name);
    }
}

// ---- Its progress

int32_t VeltoBase::GetStartProgress() const {
    const std::lock_guard lock(lock_);
    // Without added processes this is the mean of two bars: 50 and 0 give 25. Otherwise finished
    // processes count with their full weight and the current one by its tasks: with weights 2, 1,
    // 1, 4 and 1, and one of two login tasks done, 1 * 100 / 9 gives 11.
    if (!processProgressOn_) return (systemProgress_ + hookProgress_) / 2;
    int32_t all = 0, done = 0;
    for (size_t i = 0; i < processList_.size(); i++) {
        const StartProcess& process = processList_[i];
        all += process.Weight;
        if (i < processNow_) done += process.Weight;
        if (i == processNow_) done += process.Weight * process.TaskIndex / process.TaskCount;
    }
    return done * kDone / all;
}

void VeltoBase::SetOnStartProgress(int32_t progress) {
    const std::lock_guard lock(lock_);
    // The current value is the lower bound, so the bar doesn't go back: at 50, a call with 30
    // leaves 50 and one with 120 gives 100.
    hookProgress_ = std::clamp(progress, hookProgress_, kDone);
}

void VeltoBase::SetSystemStartProgress(int32_t progress) {
    const std::lock_guard lock(lock_);
    systemProgress_ = std::clamp(progress, systemProgress_, kDone);
}

void VeltoBase::MarkLogin(int32_t tasksDone) {
    // One of two tasks gives 25, both give 50, the same half that `RunStartProcess` sets after the
    // login.
    SetSystemStartProgress(kDone / 2 * tasksDone / kLoginTasks);
    const std::lock_guard lock(lock_);
    if (processNow_ < processList_.size() && processList_[processNow_].Name == kLogin)
        processList_[processNow_].TaskIndex = tasksDone;
}

// ---- Anew

void VeltoBase::Reset() {
    MarkReset(true);
}

void VeltoBase::Restart(const String& userId) {
    // Must come first: it sends nothing without a login, and `Init` empties the list of waiting
    // requests.
    ExecuteAsyncConnects();
    Reset();
    // Of several calls at once, a single one gets past this. Before an `Init`, just the mark is
    // left for later.
    if (!init_.exchange(false)) return;
    start_ = login_ = false;
    {
        const std::lock_guard lock(lock_);
        account_.userId_ = userId;
        account_.friendId_ = account_.netUserId_ = u"";
        account_.flag_ = 0;
    }
    // A copy, because `Init` takes the hosts by reference and writes to the same fields of the
    // account.
    const Identity old = Account();
    IApplication::RunOnUiThread(
        [&] { Init(old.appliVersion_, old.developHost_, old.publicHost_, nullptr, old.networkLevel_); });
    if (IsEnding()) return;
    Start();
    Save();
}

}  // namespace tarnwick::velto::teskel::system
