/*
 * Keeps account of which install bonuses were paid, packs that account for the host's page and
 * stores it in a block. A bonus first becomes the current one through SetIbBonus;
 * ExecuteApplyBonus then hands it to Provisioning, which books it in account_ and clears it.
 * WriteSendData and Write both read account_ and gameAppliStateList_, so a booking shows up in the
 * next of either. Load replaces these two from a saved block, while Init empties them.
 */
#include "game/system/install/InstallManager.h"

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/util/JTimeZone.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/masked/SecureProperty.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/time/ClockTime.h"
#include "game/form/Announcer.h"
#include "game/form/SubForm.h"
#include "game/system/VeltoService.h"
#include "game/system/form/LoginForm.h"
#include "game/ui/AppData.h"

namespace tarnwick::system::install {

using java::io::ByteArrayInputStream;
using java::io::ByteArrayOutputStream;
using tarnwick::form::SubForm;
using velto::common::cfg::Config;
using velto::teskel::util::Log;
using velto::teskel::util::SecureProperty;
using velto::teskel::util::StreamUtil;
using Ints = Array<int32_t>;

namespace {

// These numbers are part of the save format. With others, Load would look for the account of an
// existing save in the wrong place.
constexpr int32_t kAccountSlot = 2, kStatesSlot = 3;

Ref<SecureProperty> NewBlock() {
    return SecureProperty::OfNewPlayer(1, 4);
}

// The time from now until the midnight at the end of the day of `time`. It is in milliseconds, although the
// name says seconds.
int64_t getNextDay0HourSec(int64_t time) {
    // With an offset of 0, a `time` of 22:00 and a clock at 23:00, the result is -1 + 2 = 1 hour,
    // or 3600000. At 01:00 on the next day it is -3 + 2 = -1 hour, so a result below 1 means that
    // midnight has been reached.
    constexpr int64_t kDayMillis = 24 * 60 * 60 * 1000;
    const int64_t sinceMidnight = (time + java::util::JTimeZone::GetDefault()->UtcOffset()) % kDayMillis;
    return time - velto::teskel::util::ClockTime::GetTime() + (kDayMillis - sinceMidnight);
}

}  // namespace

InstallManager::InstallManager() : installSave_(NewBlock()) {}
InstallManager::~InstallManager() = default;

MyInstall::MyInstall() {
    BONUS_MAX = 999;
    BONUS_NAME = u"メダル";
}

void InstallManager::Init() {
    account_ = {};
    gameAppliStateList_.clear();
    ibResult_.reset();
    ibBonus_ = nullptr;
}

// ---- What the host's page is told

Array<Ints> InstallManager::GetBonusItemRateTable() const {
    return Array<Ints>::Of({Ints::Of({0, 100}), Ints::Of({100, 300})});
}

Array<Ints> MyInstall::GetBonusItemRateTable() const {
    return Array<Ints>::Of({Ints::Of({0, 1000}), Ints::Of({100, 3000})});
}

String InstallManager::GetUserObjectId() {
    return form::LoginForm::GetUsrObjId();
}

Bytes InstallManager::WriteSendData(const String& userObjectId) const {
    ByteArrayOutputStream stream;
    // The fields carry no names, so whoever reads them depends on this order. A missing id becomes
    // a single space.
    StreamUtil::WriteString(stream, userObjectId.IsNull() ? String(u" ") : userObjectId);
    StreamUtil::WriteInt(stream, Config::PID);
    StreamUtil::WriteString(stream, velto::teskel::native::VeltoPlugin::GetPackageName());

    const Array<Ints> rates = GetBonusItemRateTable();
    // True stands for a missing table; the array follows only after false.
    StreamUtil::WriteBoolean(stream, rates.IsNull());
    if (!rates.IsNull()) StreamUtil::WriteArray(stream, rates);
    StreamUtil::WriteString(stream, BONUS_NAME);

    StreamUtil::WriteBoolean(stream, EnableTodayBonus());
    StreamUtil::WriteLong(stream, account_.lastReceivedTimeMillis_);
    for (const int32_t number : {LAYOUT_ID, account_.state_, BONUS_MAX})
        StreamUtil::WriteInt(stream, number);
    account_.WriteInstallList(stream);
    GameAppliState::WriteAll(stream, gameAppliStateList_);

    const Bytes data = stream.ToByteArray();
    Log::Info(u"[writeSendData] GameDataRecord.Data size is " + String::Of(data.Length()) + u"bytes.");
    return data;
}

// ---- A bonus

bool InstallManager::EnableTodayBonus() const {
    const int64_t last = account_.lastReceivedTimeMillis_;
    if (LAYOUT_ID != LAYOUT_TYPE_ONEDAY_ONCE) return false;
    // Open if nothing was ever received, or once the midnight after the last receipt has come. A
    // negative time fits neither case and keeps it closed.
    return last == 0 || (last > 0 && getNextDay0HourSec(last) < 1);
}

bool InstallManager::EnableBonusItemData(const Ref<BonusItem>& item) const {
    return item && LAYOUT_ID == LAYOUT_TYPE_ONEDAY_ONCE && !SearchInstallDataInfo(item->GetInstallDataGid());
}

std::optional<InstallManager::InstallDataInfo> InstallManager::SearchInstallDataInfo(int32_t gid) const {
    const auto paid = std::ranges::find(account_.installList_, gid, &InstallDataInfo::gid_);
    return paid == account_.installList_.end() ? std::nullopt : std::optional(*paid);
}

bool InstallManager::ExecuteApplyBonus(const Ref<BonusItem>& item) {
    item->ClampBonusValue(BONUS_MAX);
    Provisioning(item);
    return true;
}

bool MyInstall::ExecuteApplyBonus(const Ref<BonusItem>& item) {
    tarnwick::form::ShowUnasked(
        SubForm::MakeDialog(SubForm::LT(u"ボーナスを<0>受け取りました!", item->GetBonusValue())));
    Provisioning(item);
    return true;
}

void InstallManager::Provisioning(const Ref<BonusItem>& item) {
    // Only the item set by SetIbBonus gets booked. As ibBonus_ is cleared at the end, a second
    // call with the same item does nothing.
    if (!item || item != ibBonus_) return;
    const int64_t time = item->GetReceivedTimeMillis();
    // An item with an older time can't set this back and so open today's bonus a second time.
    account_.lastReceivedTimeMillis_ = std::max(account_.lastReceivedTimeMillis_, time);

    const auto isOpen = [](int32_t state) { return state == STATE_NONE || state == STATE_RECEIVE; };
    // Once the account is in STATE_PROVISION, no item changes it, and an item in that state isn't
    // taken over either: -1 with an item of 0 becomes 0, but with an item of 1 stays -1.
    if (isOpen(account_.state_) && isOpen(item->GetState())) account_.state_ = item->GetState();

    std::vector<InstallDataInfo>& list = account_.installList_;
    // A gid that is already listed gets its entry overwritten, so no second one arises.
    const auto paid = std::ranges::find(list, item->GetInstallDataGid(), &InstallDataInfo::gid_);
    (paid == list.end() ? list.emplace_back() : *paid) = InstallDataInfo{item->GetInstallDataGid(), time};

    gameAppliStateList_ = item->GetGameAppliStateList();
    ibBonus_ = nullptr;
}

IbHelper& InstallManager::GetIbHelper() {
    if (helper_) return *helper_;
    ibResult_.reset();
    helper_.emplace().EnableDebugLogging(Config::PRINT);
    return *helper_;
}

// ---- Saves

void InstallManager::Account::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteByte(stream, hasReceivedToday_);
    StreamUtil::WriteLong(stream, lastReceivedTimeMillis_);
    StreamUtil::WriteInt(stream, state_);
    WriteInstallList(stream);
}

// Used for the save and for the host's data alike, so a change here alters both formats.
void InstallManager::Account::WriteInstallList(java::io::OutputStream& stream) const {
    StreamUtil::WriteShort(stream, static_cast<int32_t>(installList_.size()));
    for (const InstallDataInfo& paid : installList_) {
        StreamUtil::WriteInt(stream, paid.gid_);
        StreamUtil::WriteLong(stream, paid.gottenTime_);
    }
}

void InstallManager::Account::Deserialize(java::io::InputStream& stream) {
    hasReceivedToday_ = StreamUtil::ReadByte(stream);
    lastReceivedTimeMillis_ = StreamUtil::ReadLong(stream);
    state_ = StreamUtil::ReadInt(stream);
    // Load passes a copy of the current account, so its old entries have to go first.
    installList_.clear();
    // Braces evaluate from left to right, so the gid is read before the time, as it was written.
    for (int32_t left = StreamUtil::ReadShort(stream); left > 0; left--)
        installList_.push_back({StreamUtil::ReadInt(stream), StreamUtil::ReadLong(stream)});
}

void InstallManager::Load(const Bytes& data) {
    const Ref<SecureProperty> block = NewBlock();
    block->Load(data);
    // Works on a copy, so that a read that throws leaves account_ as it was. An empty slot keeps
    // the current values instead of resetting them.
    Account account = account_;
    if (!block->bins[kAccountSlot].IsNullOrEmpty()) {
        ByteArrayInputStream stream(block->bins[kAccountSlot]);
        account.Deserialize(stream);
    }
    if (!block->bins[kStatesSlot].IsNullOrEmpty()) {
        ByteArrayInputStream stream(block->bins[kStatesSlot]);
        // This is the last read, and the list is assigned only when it has succeeded; what follows
        // merely moves values over.
        gameAppliStateList_ = GameAppliState::ReadAll(stream);
    }
    account_ = std::move(account);
    installSave_ = block;
}

Bytes InstallManager::Write() {
    VeltoService::GetInstance().On(VeltoService::FLAG_INSTALL_BONUS_SYSTEM_SAVE_DATA);
    ByteArrayOutputStream account, states;
    account_.Serialize(account);
    GameAppliState::WriteAll(states, gameAppliStateList_);
    // Only these two slots are replaced; whatever else the loaded block held stays in it.
    installSave_->bins[kAccountSlot] = account.ToByteArray();
    installSave_->bins[kStatesSlot] = states.ToByteArray();
    return installSave_->ToByteArray();
}

Bytes InstallManager::WriteGame() const {
    VeltoService::GetInstance().On(VeltoService::FLAG_INSTALL_BONUS_GAME_SAVE_DATA);
    return Bytes(0);
}

void InstallManager::LogDebug(const String& msg) {
    Log::Info(u"InstallManager: " + msg);
}

void InstallManager::LogError(const String& msg) {
    if (Config::PRINT) Log::Error(u"InstallManager error: " + msg);
}

}  // namespace tarnwick::system::install
