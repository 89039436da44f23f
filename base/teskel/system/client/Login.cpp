// The login, the small questions to the server, and what is sent after each request: the push token and the
// counters.
#include "base/java/lang/JInteger.h"
#include "base/java/lang/JLong.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/StringEx.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/system/notification/ui/NotifyManager.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/StringUtil.h"
#include "base/teskel/util/time/ClockTime.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::system {

using java::lang::JInteger;
using java::lang::JLong;
using java::lang::JString;
using native::VeltoPlugin;
using notification::ui::NotifyManager;
using util::Log;
using util::StringUtil;

namespace {

constexpr int32_t kClockPrecision = 10;      // milliseconds
constexpr int32_t kLongestAnswer = 1 << 16;  // bytes; each of its lines becomes a text of its own

// With an impossible date, everything that writes a date would fail from then on.
int64_t ParseTime(const String& text) {
    constexpr int64_t kYear3000 = 32'503'680'000'000;
    const int64_t time = JLong::ParseLong(text);
    // The time is refused, not cut to the limit, so the clock keeps the one it had.
    if (time < 0 || time > kYear3000) throw FormatException(u"the server has no idea what time it is");
    return time;
}

// Each address carries the player's id, and all that the service keeps for him hangs on it. So what
// can't be an id must not take its place.
String ParseId(const String& text) {
    // An empty text passes, because the friend id may be empty in the answer. For the user id
    // ParseLogin rules that out beforehand.
    constexpr int32_t kLongest = 1024;
    if (text.Length() > kLongest) throw FormatException(u"an id is too long");
    return text;
}

struct LoginAnswer {
    // The values are the positions of the lines in the answer, so their order is the format.
    // Without kUnused the arguments would be looked for one line too early.
    enum Line { kVersion, kTime, kUser, kFriend, kPackage, kUnused, kArguments };

    int32_t LatestVersion;
    int64_t Time;
    String UserId, FriendId;
    int32_t PackageId;
    Array<String> Arguments;  // null when it has none
};

LoginAnswer ParseLogin(const Array<String>& lines) {
    using enum LoginAnswer::Line;
    try {
        if (lines[kUser].IsNullOrEmpty()) throw FormatException(u"there is no user id");
        // All lines are parsed before anything is stored, so one bad number can't leave an account
        // that is half old and half new. The arguments may be missing: an answer of six lines
        // gives null for them.
        return {JInteger::ParseInt(lines[kVersion]),
                ParseTime(lines[kTime]),
                ParseId(lines[kUser]),
                ParseId(lines[kFriend]),
                JInteger::ParseInt(lines[kPackage]),
                lines.Length() > kArguments ? StringUtil::Split(lines[kArguments], u",") : nullptr};
    } catch (const Exception&) {
        // The original error isn't shown, because it contains the line, which may have the user id.
        throw FormatException(u"the answer to the login is malformed");
    }
}

}  // namespace

// ---- The login

bool VeltoBase::ConnectLogin(bool enforce, bool retry) {
    if (!OfflineMode()) {
        try {
            const Array<String> lines = CgiLogin(GetUserId(), java::util::JLocale::GetDefault().GetCountry(),
                                                 VeltoPlugin::GetPackageName(), u"0", retry);
            MarkLogin(1);
            TakeLogin(lines);
        } catch (const Exception&) {
            // A failed login is passed on if the caller enforces it, at the high level, and at the
            // middle one when CheckNetwork says no. Otherwise the result is false, and neither
            // saving nor the steps after a request take place.
            const int32_t level = Account().networkLevel_;
            if (enforce || level == NETLEVEL_HIGH || (level == NETLEVEL_MIDDLE && !CheckNetwork())) throw;
            return false;
        }
    }
    {
        const std::lock_guard lock(lock_);
        // Settled once: a type that is already known, from the stored record for example, stays.
        if (account_.accountType_ == AccountType::Unknown)
            account_.accountType_ = IsDevelopment() ? AccountType::Development : AccountType::Production;
    }
    Save();
    // This has to come before Connected, because ConnectAccessCounter sends nothing until it is
    // set.
    login_ = true;
    if (!OfflineMode()) Connected(nullptr, nullptr, false);
    MarkLogin(2);
    return true;
}

Array<String> VeltoBase::CgiLogin(const String& userid, const String& c, const String& pkg, const String& r,
                                  bool retry) {
    String cgi = u"login.php" + MakeQuery(u"userid", userid) + MakeQuery(u"c", c) + MakeQuery(u"pkg", pkg) +
                 MakeQuery(u"r", r);
    Bytes send;
    // The hook runs before the address is built, so that MakeUrl works on the fields and the body
    // as they are after it.
    OnPreConnection(cgi, send);
    const Bytes answer = HttpConnect(MakeUrl(cgi, send), send, {.Check = true, .AskRetry = retry}).front();
    OnPostConnection(cgi, send, answer);
    // Measured before the split, which would make a text of each line.
    if (answer.Length() > kLongestAnswer) throw FormatException(u"the answer to the login is endless");
    return StringUtil::Split(JString::New(answer), u"\n");
}

void VeltoBase::TakeLogin(const Array<String>& lines) {
    // Parsed outside the lock. If it throws, neither the account nor the clock has changed.
    const LoginAnswer answer = ParseLogin(lines);
    {
        const std::lock_guard lock(lock_);
        account_.latestVersion_ = answer.LatestVersion;
        // Compared before the id is replaced, or the difference would be lost.
        const bool isOther = account_.userId_ != answer.UserId;
        account_.userId_ = answer.UserId;
        // An empty friend id leaves that of the same user alone. For another user it is taken even
        // when empty, as the old one belongs to somebody else.
        if (isOther || !answer.FriendId.IsNullOrEmpty()) account_.friendId_ = answer.FriendId;
        account_.pkgId_ = answer.PackageId;
        if (!answer.Arguments.IsNull())
            account_.arguments_.assign(answer.Arguments.begin(), answer.Arguments.end());
    }
    util::ClockTime::SetTime(answer.Time, kClockPrecision);
}

// ---- Time and version

String VeltoBase::CgiTime() {
    // Offline the device's own clock answers in the same form, so ConnectTime needs no case of its
    // own.
    if (OfflineMode()) return String::Of(host::Clock::UtcMillis());
    return JString::New(HttpConnect(MakeUrl(u"time.php"), nullptr, true));
}

void VeltoBase::ConnectTime() {
    util::ClockTime::SetTime(ParseTime(CgiTime().Trim()), kClockPrecision);
}

String VeltoBase::CgiVersion() {
    return OfflineMode() ? u"100" : JString::New(HttpConnect(MakeUrl(u"version.php"), nullptr, true));
}

void VeltoBase::ConnectVersion() {
    // Asked and parsed before the lock is taken, so other threads don't wait for the network, and
    // a bad answer leaves the old version in place.
    const int32_t version = JInteger::ParseInt(CgiVersion().Trim());
    const std::lock_guard lock(lock_);
    account_.latestVersion_ = version;
}

// ---- After a request

// Errors here don't concern the caller of the request. What fails is tried again after the next request.
void VeltoBase::Connected(const String&, const Bytes&, bool) {
    for (const auto step :
         {&VeltoBase::RegisterPushToken, &VeltoBase::ConnectAccessCounter, &VeltoBase::ExecuteConnectTask}) {
        // Each step has its own try, so a failing push token doesn't keep the counters from being
        // sent.
        try {
            (this->*step)();
        } catch (const std::exception& error) {
            Log::Info(error);
        }
    }
}

void VeltoBase::RegisterPushToken() {
    const NotifyManager* notices = NotifyManager::GetInstance();
    if (!notices || !notices->IsPushEnable()) return;
    const String token = VeltoPlugin::GetGCMRegistrationId();
    // A token that was registered before isn't sent again.
    if (token.IsNullOrEmpty() || token == Account().gcmId_) return;
    ConnectNotificationRegist(token);
    const std::lock_guard lock(lock_);
    // Stored after the request, which throws when it fails. The token then still counts as new the
    // next time.
    account_.gcmId_ = token;
}

void VeltoBase::ConnectNotificationRegist(const String& gcmId) {
    if (OfflineMode()) return;
    const String cgi = u"notification.php" + MakeQuery(u"friendid", GetFriendId()) +
                       MakeQuery(u"mode", u"regist") + MakeQuery(u"gcmid", gcmId);
    HttpConnect(MakeUrl(cgi), nullptr, true);
}

void VeltoBase::ConnectNotificationSend(const String& friendId, const String& text, const String& key) {
    if (OfflineMode()) return;
    // Only a manager that has push switched off stops the message. If there is no manager at all
    // it is sent, unlike the registration, which needs one.
    if (const NotifyManager* notices = NotifyManager::GetInstance(); notices && !notices->IsPushEnable()) {
        Log::Info(u"プッシュ通知が無効になっています。VeltoBase.SetPushNotification で有効にしてください。");
        return;
    }
    Connect(u"notification.php" + MakeQuery(u"friendid", GetFriendId()) + MakeQuery(u"mode", u"send") +
                MakeQuery(u"to_friendid", friendId) + MakeQuery(u"key", key),
            java::lang::StringEx::GetBytes(text));
}

// ---- Counters

void VeltoBase::Raise(Counters& counters, const String& name, int64_t up) {
    constexpr size_t kMostCounters = INT8_MAX;  // the block counts them in a byte
    const auto counter = std::ranges::find(counters, name, &AccessCount::name_);
    if (counter != counters.end()) {
        counter->value_ += up;
    } else if (counters.size() < kMostCounters && !name.IsNull()) {
        counters.push_back({name, up});
    }
}

void VeltoBase::AccessCounter(int32_t type, const String& name, int32_t up, bool save) {
    {
        const std::lock_guard lock(lock_);
        Raise(type == ACCESSCOUNT_COMMON ? accessCounter_ : userCounter_, name, up);
    }
    try {
        if (save) Save();
    } catch (const std::exception& error) {
        Log::Info(error);  // the next save has it too
    }
}

void VeltoBase::ConnectAccessCounter() {
    if (!login_ || OfflineMode()) return;
    // If this throws, the user's counters aren't sent either and wait for the next request.
    SendCounters(accessCounter_, u"counter.php", MakeQuery(u"pkg", VeltoPlugin::GetPackageName()));
    SendCounters(userCounter_, u"user_counter.php", u"");
}

void VeltoBase::SendCounters(Counters& counters, const String& script, const String& fields) {
    std::unique_lock lock(lock_);
    // The list is emptied under the lock but sent without it. What is counted during the request
    // gathers in the new list and isn't lost.
    const Counters sent = std::exchange(counters, {});
    lock.unlock();
    if (sent.empty()) return;

    String values;
    // The sign stands between name and number, as in "a+3,b-2". A negative number brings its own,
    // so only the plus is added.
    for (const auto& [name, value] : sent)
        values = values + u"," + name + (value < 0 ? String() : u"+") + String::Of(value);
    try {
        HttpConnect(MakeUrl(script + MakeQuery(u"values", values.Substring(1)) + fields), nullptr, true);
    } catch (const std::exception&) {
        lock.lock();
        // What was sent goes back first, and what was counted meanwhile is added to it: 3 sent and
        // 2 since make 5. In this order the older names keep their places if the list reaches its
        // limit.
        for (const auto& [name, value] : std::exchange(counters, sent))
            Raise(counters, name, value);
        throw;
    }
    // Without this the stored record would still hold the counts just sent, and they would be sent
    // again after a restart.
    Save();
}

}  // namespace tarnwick::velto::teskel::system
