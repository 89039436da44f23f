/*
 * Holds the service's single instance and answers questions about the player from account_.
 * Readers take a copy of it under lock_ and work on that, while writers change it in place under
 * the same lock. Ids are kept as text and parsed at each request for a number.
 */
#include "base/teskel/system/VeltoBase.h"

#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/system/notification/ui/NotifyManager.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/input/ActionReplay.h"
#include "host/device/Device.h"

namespace tarnwick::velto::teskel::system {

using java::lang::JInteger;
using ui::UiThread;

namespace {

int32_t NumberOf(const String& id) {
    // Only null gives -1. An empty text, which the ids are at first, goes to ParseInt and fails.
    return id.IsNull() ? -1 : JInteger::ParseInt(id);
}

}  // namespace

VeltoBase::VeltoBase() = default;

VeltoBase& VeltoBase::GetInstance() {
    static VeltoDummy dummy_;
    // SetInstance lets go of the former service, so don't keep this reference beyond such a call.
    return instance_ ? *instance_ : dummy_;
}

void VeltoBase::SetInstance(Ref<VeltoBase> service) {
    instance_ = std::move(service);
}

void VeltoBase::SetOfflineMode(bool offline) {
    offlineMode_ = offline;
    IsUpdateAppList = IsUpdateLineup = !offline;
}

bool VeltoBase::IsDevelopment() {
    return common::cfg::Config::DEBUG || ui::ActionReplay::Mode() != ui::ActionReplay::Modes::None;
}

bool VeltoBase::CheckNetwork() {
    // The caller waits for the UI thread here, so it must not hold lock_.
    return UiThread::RunOnUiThread([] { return host::Device::Current().IsInternetReachable(); });
}

void VeltoBase::SetGameState(bool playing) {
    // The exchange lets only a real change through, so repeated calls with the same state don't
    // touch the notices.
    if (isPlaying_.exchange(playing) == playing) return;
    auto* notices = notification::ui::NotifyManager::GetInstance();
    if (notices) {
        playing ? notices->DoCancel() : notices->DoNotify();
    }
}

// ---- The player

VeltoBase::Identity VeltoBase::Account() const {
    const std::lock_guard lock(lock_);
    return account_;
}

void VeltoBase::SetNetUserId(const String& id) {
    const std::lock_guard lock(lock_);
    account_.netUserId_ = id;
}

int32_t VeltoBase::GetUserIdInt() const {
    return NumberOf(GetUserId());
}

int32_t VeltoBase::GetFriendIdInt() const {
    return NumberOf(GetFriendId());
}

int32_t VeltoBase::GetNetUserIdInt() const {
    return CheckNetUserId() ? NumberOf(GetNetUserId()) : -1;
}

int32_t VeltoBase::GetLatestVersion() const {
    // One copy for both fields, so that they come from the same moment. A latest version of 0
    // means none is known.
    const Identity account = Account();
    return account.latestVersion_ != 0 ? account.latestVersion_ : account.appliVersion_;
}

String VeltoBase::GetArgument(int32_t index) const {
    const std::vector<String> arguments = Account().arguments_;
    return index >= 0 && index < std::ssize(arguments) ? arguments[static_cast<size_t>(index)] : u"";
}

int32_t VeltoBase::GetArgumentInt(int32_t index) const {
    constexpr int32_t kHexadecimal = 16;
    const String text = GetArgument(index);
    try {
        // "0x1F" and "31" both give 31.
        return text.StartsWith(u"0x") ? JInteger::ParseInt(text.Substring(2), kHexadecimal)
                                      : JInteger::ParseInt(text);
    } catch (const Exception&) {
        return 0;
    }
}

void VeltoBase::ReplaceFlags(int32_t mask, int32_t bits) {
    const std::lock_guard lock(lock_);
    // Only bits in the mask change: with flags 5, On(2) gives 7, and Off(4) then gives 3.
    account_.flag_ = (account_.flag_ & ~mask) | (bits & mask);
}

}  // namespace tarnwick::velto::teskel::system
