// The client's block of the system record, and the one of each airport. Subclasses write behind both.
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/system/tapjoy/ui/ITapjoy.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::system {

using util::StreamUtil;

namespace {

constexpr int32_t kBlockVersion = 1;  // which brought the second reserved place
// The two masks cut one 32-bit word in half. The low 16 bits travel in the system record, the high
// 16 in the block of an airport.
constexpr int32_t kSystemFlags = 0xFFFF, kGameFlags = ~kSystemFlags;

// For texts that can't be done without, such as a counter's name or a task's address. The ids of
// the player are read without it, because they may be null.
String ReadText(java::io::InputStream& stream) {
    const String text = StreamUtil::ReadString(stream);
    if (text.IsNull()) throw FormatException(u"a text is missing");
    return text;
}

void RefreshOffers() {
    if (tapjoy::ui::ITapjoy* offers = VeltoBase::GetTapjoy()) offers->CallBalance();
}

}  // namespace

// ---- The system record

Bytes VeltoBase::Write() {
    // Before initialisation the result is an empty array rather than null. Load returns at once on
    // either, so handing it back changes nothing.
    if (!init_) return Bytes(0);
    java::io::ByteArrayOutputStream stream;
    {
        // The lock covers the fields of this class and ends before OnWrite, so the subclass writes
        // without it being held.
        const std::lock_guard lock(lock_);
        StreamUtil::WriteByte(stream, kBlockVersion);
        StreamUtil::WriteString(stream, account_.userId_);
        StreamUtil::WriteString(stream, account_.friendId_);
        StreamUtil::WriteByte(stream, static_cast<int8_t>(account_.accountType_));
        StreamUtil::WriteInt(stream, account_.startCount_);
        StreamUtil::WriteLong(stream, reserved_[0]);
        StreamUtil::WriteInt(stream, account_.flag_ & kSystemFlags);
        StreamUtil::WriteLong(stream, reserved_[1]);
        for (const Counters* counters : {&accessCounter_, &userCounter_}) {
            // The size fits in a signed byte, because Raise takes no new name once there are 127.
            StreamUtil::WriteByte(stream, static_cast<int8_t>(counters->size()));
            for (const auto& [name, value] : *counters) {
                StreamUtil::WriteString(stream, name);
                StreamUtil::WriteLong(stream, value);
            }
        }
        StreamUtil::WriteInt(stream, static_cast<int32_t>(connectTaskList_.size()));
        for (const auto& task : connectTaskList_)
            task->Serialize(stream);
    }
    OnWrite(stream);
    return stream.ToByteArray();
}

// Field by field, so that the player keeps his identity whatever comes behind it.
void VeltoBase::Load(const Bytes& data) {
    if (data.IsNullOrEmpty()) return;
    java::io::ByteArrayInputStream stream(data);
    {
        const std::lock_guard lock(lock_);
        const int32_t version = StreamUtil::ReadByte(stream);
        account_.userId_ = StreamUtil::ReadString(stream);
        account_.friendId_ = StreamUtil::ReadString(stream);
        // Checked before it is stored, so a bad byte leaves the old type in place. The two ids
        // read before it stay changed even then.
        const auto type = static_cast<AccountType>(StreamUtil::ReadByte(stream));
        if (type < AccountType::Unknown || type > AccountType::Production)
            throw FormatException(u"there is no such type of account");
        account_.accountType_ = type;
        account_.startCount_ = StreamUtil::ReadInt(stream);
        reserved_[0] = StreamUtil::ReadLong(stream);
        // The assignment also clears the high half, so the flags of an airport have to come from
        // LoadGame afterwards.
        account_.flag_ = StreamUtil::ReadInt(stream) & kSystemFlags;
        // A record of version 0 goes straight from the flags to the counters. Reading a long here
        // regardless would shift everything behind it by eight bytes.
        if (version >= kBlockVersion) reserved_[1] = StreamUtil::ReadLong(stream);
        for (Counters* counters : {&accessCounter_, &userCounter_}) {
            counters->clear();
            // The braces fix the order of evaluation from left to right, so the name is read
            // before its value. Arguments in round brackets would give no such promise.
            for (int32_t left = StreamUtil::ReadByte(stream); left > 0; left--)
                counters->push_back({ReadText(stream), StreamUtil::ReadLong(stream)});
        }
        connectTaskList_.clear();
        for (int32_t left = StreamUtil::ReadCount(stream, 1); left > 0; left--) {
            const auto task = New<ConnectTask>();
            task->Deserialize(stream);
            connectTaskList_.push_back(task);
        }
    }
    // The stream stands just behind the fields of this class, which is where OnWrite began. Both
    // sides must therefore keep the same order of fields.
    OnLoad(stream);
}

void VeltoBase::ConnectTask::Serialize(OutputStream& stream) const {
    StreamUtil::WriteString(stream, url_);
    // The boolean keeps a task without data apart from one whose data is empty.
    StreamUtil::WriteBoolean(stream, !send_.IsNull());
    if (!send_.IsNull()) StreamUtil::WriteBlock(stream, send_);
    StreamUtil::WriteLong(stream, time_);
    // Only the low eight bits of each number travel, in the order in which Deserialize takes them
    // back.
    for (const int32_t number : {count_, dayMax_, countMax_})
        StreamUtil::WriteByte(stream, static_cast<int8_t>(number));
}

void VeltoBase::ConnectTask::Deserialize(InputStream& stream) {
    url_ = ReadText(stream);
    if (StreamUtil::ReadBoolean(stream)) send_ = StreamUtil::ReadBlock(stream);
    time_ = StreamUtil::ReadLong(stream);
    for (int32_t* number : {&count_, &dayMax_, &countMax_})
        *number = StreamUtil::ReadByte(stream);
}

// ---- An airport

void VeltoBase::NewGame(bool take) {
    RefreshOffers();
    // The flags are cleared before OnNewGame, so those that it sets survive. The game state comes
    // last and isn't set when OnNewGame throws.
    Off(kGameFlags);
    OnNewGame(take);
    SetGameState(true);
}

Bytes VeltoBase::WriteGame() {
    java::io::ByteArrayOutputStream stream;
    StreamUtil::WriteInt(stream, Account().flag_ & kGameFlags);
    OnWriteGame(stream);
    return stream.ToByteArray();
}

void VeltoBase::LoadGame(const Bytes& data) {
    RefreshOffers();
    // Without data the flags stay as they are and OnLoadGame isn't called, but the game state is
    // still set.
    if (!data.IsNullOrEmpty()) {
        java::io::ByteArrayInputStream stream(data);
        ReplaceFlags(kGameFlags, StreamUtil::ReadInt(stream));
        if (stream.Available() > 0) OnLoadGame(stream);  // a tool without the service writes only the flags
    }
    SetGameState(true);
}

}  // namespace tarnwick::velto::teskel::system
