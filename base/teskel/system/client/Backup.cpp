// Backups on a server. The preferences hold when the cycle began and whether one is due, so that it is made
// in the next run if this one ends first.
#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JString.h"
#include "base/java/util/JRandom.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/ApplicationDevice.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/time/ClockTime.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::system {

using common::cfg::Config;
using io::PlayerPrefs;
using java::lang::JThread;
using ui::UiThread;

namespace {

// Times in these are seconds.
constexpr char16_t kPrefAuto[] = u"BACKUP_AUTO";
constexpr char16_t kPrefCycleLength[] = u"BACKUP_INTERVAL", kPrefCycleBegin[] = u"BACKUP_LASTTIME";
constexpr char16_t kPrefDue[] = u"BACKUP_RESERVE", kPrefLastBackup[] = u"BACKUP_LASTDATE";

constexpr int64_t kSecond = 1000, kMinute = 60 * kSecond, kDay = 24 * 60 * kMinute;

// No other backup begins during these.
constexpr int64_t kRestAfterSuccess = 3 * kMinute, kRestWithoutPayload = 30 * kSecond;
constexpr std::array kRestsAfterFailures = {5 * kMinute, 10 * kMinute, 30 * kMinute, 60 * kMinute};

int32_t Seconds(int64_t millis) {
    return static_cast<int32_t>(millis / kSecond);
}

int32_t Now() {
    return Seconds(util::ClockTime::GetTime());
}

void Store(const String& key, int32_t value) {
    UiThread::RunOnUiThread([&] {
        PlayerPrefs::SetInt(key, value);
        PlayerPrefs::Save();
    });
}

void WatchCycle(int32_t usualLength) {
    const int32_t now = Now(), passed = now - PlayerPrefs::GetInt(kPrefCycleBegin);
    if (!PlayerPrefs::HasKey(kPrefCycleBegin) || passed < 0) return Store(kPrefCycleBegin, now);
    if (passed <= PlayerPrefs::GetInt(kPrefCycleLength, usualLength)) return;
    PlayerPrefs::SetInt(kPrefDue, 1);
    PlayerPrefs::DeleteKey(kPrefCycleLength);
    Store(kPrefCycleBegin, now);
}

// Perhaps with a port, but with nothing that would make it another address.
bool IsHostName(const String& text) {
    return text.ToLower().View().find_first_not_of(u"abcdefghijklmnopqrstuvwxyz0123456789.-:") ==
           std::u16string_view::npos;
}

}  // namespace

// ---- When

bool VeltoBase::IsAutoBackup() {
    return UiThread::RunOnUiThread([] { return PlayerPrefs::GetInt(kPrefAuto, 1) == 1; });
}

void VeltoBase::SetIsAutoBackup(bool on) {
    Store(kPrefAuto, on);
}

// The day is chosen by chance, so that not all players send their backup on the same day.
void VeltoBase::SetBackupMethod(BackupDelegate method) {
    java::util::JRandom random(host::Clock::UtcMillis());
    SetBackupMethod(std::move(method), 3 * kDay + (random.NextInt() & INT32_MAX) % (4 * kDay));
}

void VeltoBase::SetBackupMethod(BackupDelegate method, int64_t autoBackupInterval) {
    autoBackupInterval_ = autoBackupInterval;
    if (autoBackupInterval > 0 && !PlayerPrefs::HasKey(kPrefCycleLength))
        Store(kPrefCycleLength, Seconds(autoBackupInterval));
    const std::lock_guard lock(lock_);
    backupMethod_ = std::move(method);
}

VeltoBase::BackupDelegate VeltoBase::BackupMethod() const {
    const std::lock_guard lock(lock_);
    return backupMethod_;
}

void VeltoBase::BackupUploadReserve() {
    Store(kPrefDue, 1);
}

int64_t VeltoBase::GetLastBackupTime() {
    return kSecond * UiThread::RunOnUiThread([] { return PlayerPrefs::GetInt(kPrefLastBackup); });
}

void VeltoBase::UpdateBackupReserve() {
    if (backingUp_ || !start_ || !BackupMethod()) return;
    if (autoBackupInterval_ > 0 && IsAutoBackup()) WatchCycle(Seconds(autoBackupInterval_));
    if (PlayerPrefs::GetInt(kPrefDue) != 1) return;
    backingUp_ = true;
    JThread([this] {
        const Finally end([this] { backingUp_ = false; });
        JThread::Sleep(TryBackup());
    }).Start();
}

// Returns how long to rest. The backup stays due until it has succeeded.
int64_t VeltoBase::TryBackup() {
    try {
        if (!BackupUpload()) return kRestWithoutPayload;
        failedBackupCount_ = 0;
        return kRestAfterSuccess;
    } catch (const std::exception& error) {
        util::Log::Info(u"the backup", error);
        return kRestsAfterFailures[std::min(failedBackupCount_++, kRestsAfterFailures.size() - 1)];
    }
}

// ---- How

bool VeltoBase::BackupUpload() {
    Bytes payload;
    try {
        if (const BackupDelegate method = BackupMethod()) payload = method();
    } catch (const std::exception& error) {
        util::Log::Info(u"the data for the backup", error);
    }
    if (payload.IsNull()) return false;
    ConnectSaveSet(payload);
    UiThread::RunOnUiThread([] {
        PlayerPrefs::DeleteKey(kPrefDue);
        PlayerPrefs::SetInt(kPrefLastBackup, Now());
        Store(kPrefCycleBegin, Now());
    });
    Save();
    return true;
}

String VeltoBase::GetBackupServer() {
    return IsDevelopment() ? Config::SAVE_DEV : Config::SAVE_PUB;
}

String VeltoBase::ConnectSaveServer() {
    const Bytes answer = Connect(GetBackupServer() + u"cgi/server.php" + MakeQuery(u"pid", Config::PID) +
                                 MakeQuery(u"userid", GetUserId()));
    const String name = java::lang::JString::New(answer).Trim();
    if (!IsHostName(name)) throw FormatException(u"the backup's server is no name of a host");
    return name;
}

void VeltoBase::ConnectSaveSet(const Bytes& data) {
    constexpr int32_t kProductOfNetUsers = 85;  // whose backups belong to the linked account
    const String storage = ConnectSaveServer();
    Connect((storage.IsNullOrEmpty() ? GetBackupServer() : u"https://" + storage + u"/") +
                u"cgi/savedata.php" + MakeQuery(u"mode", u"set") +
                MakeQuery(u"pkg", ui::ApplicationDevice::GetPackageName()) +
                MakeQuery(u"userid", Config::PID == kProductOfNetUsers ? GetNetUserId() : GetUserId()),
            Compress(data, true));
}

}  // namespace tarnwick::velto::teskel::system
