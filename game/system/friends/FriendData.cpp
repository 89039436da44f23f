/*
 * Keeps the player's name, minute counters and friend lists, and turns them into the bytes of a
 * save and back. The name and counters live in the block friSave_, while the history and the new
 * friends are worked on as vectors and reach the block only when Write packs them; Load goes the
 * other way. Records from the service come in through Friend::Parse, whose text form is separate
 * from the binary one of Serialize and Deserialize. The methods here take lock_ before they touch
 * the shared block or lists, so a save gets one consistent state.
 */
#include "game/system/friends/FriendData.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/lang/JInteger.h"
#include "base/java/net/URLDecoder.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/util/masked/SecureProperty.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/StringUtil.h"
#include "framework/native/AppPlugin.h"
#include "game/system/VeltoText.h"

namespace tarnwick::system::friends {

using velto::teskel::util::SecureProperty;
using velto::teskel::util::SecureString;
using velto::teskel::util::StreamUtil;

namespace {

Ref<SecureProperty> NewBlock() {
    return SecureProperty::OfNewPlayer(FriendData::kInts, 2);
}

// The count goes first, so that Unpack knows where to stop; even an empty list gives bytes.
template <class Record>
Bytes Pack(const std::vector<Record>& records) {
    java::io::ByteArrayOutputStream stream;
    StreamUtil::WriteInt(stream, static_cast<int32_t>(records.size()));
    for (const Record& record : records)
        record.Serialize(stream);
    return stream.ToByteArray();
}

template <class Record>
std::vector<Record> Unpack(const Bytes& data) {
    std::vector<Record> records;
    // A null or empty slot gives an empty list, as does a count of zero or less.
    if (data.IsNullOrEmpty()) return records;
    java::io::ByteArrayInputStream stream(data);
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; left--)
        records.emplace_back().Deserialize(stream);
    return records;
}

}  // namespace

// ---- A friend

Friend::Friend(const String& friendId, const String& name, int32_t state, int32_t minute, int32_t updated)
    : friendId_(friendId),
      name_((name + u"").EndsWith(u"\b") ? name : name + u"\b"),
      state_(state),
      minute_(minute),
      updated_(updated) {}

// Splits before it decodes the name, so an encoded "|" in a name does not cut the record. Fields
// missing at the end take the usual values: "7|Ann" gives STATE_APPLY, 0 minutes and 0 for
// updated_.
Friend Friend::Parse(const String& record) {
    const Array<String> fields = velto::teskel::util::StringUtil::Split(record, u"|");
    const auto text = [&](int32_t i) { return i < fields.Length() ? fields[i] : String(u""); };
    const auto number = [&](int32_t i, int32_t usual) {
        return i < fields.Length() ? java::lang::JInteger::ParseInt(fields[i]) : usual;
    };
    return {text(0), java::net::URLDecoder::Decode(text(1)), number(2, STATE_APPLY), number(3, 0),
            number(4, 0)};
}

// Nothing in the bytes tells the fields apart, so Deserialize must read in this same order. The
// name is written with its end mark, which Deserialize therefore need not add.
void Friend::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteString(stream, friendId_);
    for (const int32_t number : {state_, minute_, updated_})
        StreamUtil::WriteInt(stream, number);
    StreamUtil::WriteString(stream, name_);
}

void Friend::Deserialize(java::io::InputStream& stream) {
    friendId_ = StreamUtil::ReadString(stream);
    for (auto* number : {&state_, &minute_, &updated_})
        *number = StreamUtil::ReadInt(stream);
    name_ = StreamUtil::ReadString(stream);
}

// Here the minutes come before the state, the reverse of Friend.
void FriendPlayTimeData::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteString(stream, friendId_);
    StreamUtil::WriteInt(stream, minute_);
    StreamUtil::WriteInt(stream, state_);
}

void FriendPlayTimeData::Deserialize(java::io::InputStream& stream) {
    friendId_ = StreamUtil::ReadString(stream);
    minute_ = StreamUtil::ReadInt(stream);
    state_ = StreamUtil::ReadInt(stream);
}

// ---- The player

FriendData::FriendData() : friSave_(NewBlock()) {}

MyFriend::MyFriend() {
    using velto::common::cfg::Config;
    FRIEND_MAX = 5;
    PLAY_BONUS_INTERVAL_MINUTE = 40;
    PLAY_BONUS_MAX = 20;
    INTRODUCTION_SUBJECT = INTRODUCTION_APPLY_SUBJECT = VeltoText::LT(u"フレンド申請 ターンウィック");
    INTRODUCTION_APPLY_TEXT =
        VeltoText::LT(u"Android版ターンウィックで\nフレンド申請をしました。\n承認をお願いします。");
    INTRODUCTION_TEXT =
        VeltoText::LT(
            u"Android版ターンウィックを入れて\nフレンドID <0> を検索してね。\nダウンロードはこちら\n") +
        Config::WEB_ROOT + u"/friend/?gm=" + String::Of(Config::PID) + u"&dl=store";
}

String FriendData::GetFriendName() const {
    const std::lock_guard lock(lock_);
    return friSave_->strs[FRISAVES_FRIEND_NAME]->Get();
}

void FriendData::SetFriendName(const String& name) {
    const std::lock_guard lock(lock_);
    friSave_->strs[FRISAVES_FRIEND_NAME] = SecureString::ValueOf(name + u"");
}

String FriendData::GetFriendID() {
    return velto::teskel::system::VeltoBase::GetInstance().GetFriendId();
}

// With -1 there is no upper limit. Blanks alone are refused, but the length counts the blanks
// around a name: " ab " is 4 long and fails for a max of 3.
bool FriendData::IsEffectiveRegistName(const String& name, int32_t max) {
    return !name.IsNull() && !name.Trim().IsNullOrEmpty() && (max == -1 || name.Length() <= max);
}

void FriendData::ActionSendMail(const String& subject, const String& text) {
    velto::framework::native::AppPlugin::LaunchMailer(subject, text);
}

int32_t FriendData::GetPlayBonus() const {
    // A zero interval must not reach the division below. With 40 minutes and a maximum of 20, 130
    // minutes give 3, and from 800 on it stays at 20.
    if (PLAY_BONUS_MAX == 0 || PLAY_BONUS_INTERVAL_MINUTE == 0) return 0;
    const std::lock_guard lock(lock_);
    return std::min(PLAY_BONUS_MAX, friSave_->ints[FRISAVEI_MINUTE_DIFF]->Get() / PLAY_BONUS_INTERVAL_MINUTE);
}

void FriendData::DrawGradation(velto::teskel::ui::Graphics& g, int32_t dx, int32_t dy, int32_t /*sx*/,
                               int32_t sy, int32_t w, int32_t h, int32_t sr, int32_t sg, int32_t sb,
                               int32_t dr, int32_t dg, int32_t db) {
    constexpr int32_t kBand = 4;
    if (w < 1 || h < 1) return;
    struct Channel {
        double step, value;
        // Returns the colour of the current band and moves on to the next, so it is called just
        // once per band. Clamping keeps the value valid when scrolling has carried it past either
        // end.
        int32_t Next() {
            const double shown = std::clamp(value, 0.0, 255.0);
            value = shown + step;
            return static_cast<int32_t>(shown);
        }
    };
    // The + 1 keeps the divisor above zero for areas lower than one band. For h = 40, from 0 to
    // 110, the step is 110 / 11 = 10, and unscrolled the ten bands run from 0 to 90.
    const auto channel = [=](int32_t from, int32_t to) {
        const double step = static_cast<double>(to - from) / (h / kBand + 1);
        return Channel{step, from + step * (sy / kBand)};
    };
    Channel red = channel(sr, dr), green = channel(sg, dg), blue = channel(sb, db);
    for (int32_t y = 0; y < h;) {
        const int32_t band = std::min(y == 0 && sy % kBand > 0 ? sy % kBand : kBand, h - y);
        g.SetColor(red.Next(), green.Next(), blue.Next());
        g.FillRect(dx, dy + y, w, band);
        y += band;
    }
}

// ---- Saves

void FriendData::Load(const Bytes& data) {
    // Everything that can fail works on this new block or on local lists, so an error leaves the
    // current state as it was.
    const Ref<SecureProperty> block = NewBlock();
    block->Load(data);
    // GetFriendName reads this slot without a check, so a block without it must not be taken over.
    if (!block->strs[FRISAVES_FRIEND_NAME]) throw FormatException(u"the player's name is missing");
    // Keeps the total as it stood at this load; later refreshes raise only MINUTE_TOTAL and
    // MINUTE_DIFF.
    block->ints[FRISAVEI_MINUTE_PREVIOUS]->Set(block->ints[FRISAVEI_MINUTE_TOTAL]->Get());
    const std::lock_guard lock(lock_);
    // Pack writes at least a count, so an empty slot is one that Write has not filled. The lists
    // in memory then stay as they are.
    if (!block->bins[FRISAVEB_FRIEND_HISTORY].IsNullOrEmpty()) {
        // Both lists are unpacked before the history is replaced; if the second fails, neither has
        // changed.
        auto history = Unpack<FriendPlayTimeData>(block->bins[FRISAVEB_FRIEND_HISTORY]);
        newFriendList_ = Unpack<Friend>(block->bins[FRISAVEB_NEW_FRIEND]);
        friendHistory_ = std::move(history);
    }
    friSave_ = block;
}

Bytes FriendData::Write() {
    const std::lock_guard lock(lock_);
    // The slots are stale until now. Packing and writing under one lock keeps a refresh from
    // changing the lists or counters in between.
    friSave_->bins[FRISAVEB_FRIEND_HISTORY] = Pack(friendHistory_);
    friSave_->bins[FRISAVEB_NEW_FRIEND] = Pack(newFriendList_);
    return friSave_->ToByteArray();
}

}  // namespace tarnwick::system::friends
