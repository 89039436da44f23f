#include "game/system/friends/FriendData.h"

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/masked/SecureProperty.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::system::friends {

using velto::teskel::util::SecureProperty;
using velto::teskel::util::SecureString;
using velto::teskel::util::StreamUtil;

namespace {

Ref<SecureProperty> NewBlock() {
    return New<SecureProperty>(Array<int32_t>(FriendData::kInts), Array<String>::Of({u""}),
                               Array<Bytes>::Of({Bytes(0), Bytes(0)}));
}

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
    if (data.IsNullOrEmpty()) return records;
    java::io::ByteArrayInputStream stream(data);
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; left--)
        records.emplace_back().Deserialize(stream);
    return records;
}

}  // namespace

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

FriendData::FriendData() : friSave_(NewBlock()) {}

String FriendData::GetFriendName() const {
    return friSave_->strs[FRISAVES_FRIEND_NAME]->Get();
}

void FriendData::SetFriendName(const String& name) {
    friSave_->strs[FRISAVES_FRIEND_NAME] = SecureString::ValueOf(name + u"");
}

String FriendData::GetFriendID() {
    return velto::teskel::system::VeltoBase::GetInstance().GetFriendId();
}

void FriendData::Load(const Bytes& data) {
    const Ref<SecureProperty> block = NewBlock();
    block->Load(data);
    if (!block->strs[FRISAVES_FRIEND_NAME]) throw FormatException(u"the player's name is missing");
    block->ints[FRISAVEI_MINUTE_PREVIOUS]->Set(block->ints[FRISAVEI_MINUTE_TOTAL]->Get());
    if (!block->bins[FRISAVEB_FRIEND_HISTORY].IsNullOrEmpty()) {
        auto history = Unpack<FriendPlayTimeData>(block->bins[FRISAVEB_FRIEND_HISTORY]);
        newFriendList_ = Unpack<Friend>(block->bins[FRISAVEB_NEW_FRIEND]);
        friendHistory_ = std::move(history);
    }
    friSave_ = block;
}

Bytes FriendData::Write() {
    friSave_->bins[FRISAVEB_FRIEND_HISTORY] = Pack(friendHistory_);
    friSave_->bins[FRISAVEB_NEW_FRIEND] = Pack(newFriendList_);
    return friSave_->ToByteArray();
}

}  // namespace tarnwick::system::friends
