/*
 * Keeps a row's entries in one list and searches it by name and kind, so that a column can stand
 * in it once to be written and once to be read. AddList and the Add methods fill the list, Acquire
 * puts an answer into a get entry, and the getters go through Find, which prefers such answers to
 * values that are to be written. Serialize and Deserialize carry all but the insert flag, while
 * Pack writes a shorter form without any flags.
 */
#include "base/teskel/system/GameDataRecord.h"

#include <algorithm>

#include "base/java/lang/JInteger.h"
#include "base/java/lang/JLong.h"
#include "base/java/lang/JString.h"
#include "base/java/lang/StringEx.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::system {

using java::io::InputStream;
using java::io::OutputStream;
using java::lang::JString;
using java::lang::StringEx;
using util::SecureByteArray;
using util::StreamUtil;

namespace {

// Texts go as plain blocks, so that the translation of stored texts never sees them.
void WriteName(OutputStream& stream, const String& name) {
    StreamUtil::WriteBlock(stream, StringEx::GetBytes(name));
}

// Null stays null, so the getters can tell a missing value from an empty text.
String TextOf(const Bytes& bytes) {
    return bytes.IsNull() ? nullptr : JString::New(bytes);
}

}  // namespace

GameDataRecord::GameDataRecord(int32_t friendId, int32_t number, bool insert)
    : friendId_(friendId), number_(number), isInsert_(insert) {}

GameDataRecord::GameDataRecord(int32_t friendId, int32_t number, const String& list, bool insert)
    : GameDataRecord(friendId, number, insert) {
    AddList(list);
}

// Needs a login first: until then the friend id is an empty text, which GetFriendIdInt can't
// parse.
GameDataRecord::GameDataRecord(int32_t number, bool insert)
    : GameDataRecord(VeltoBase::GetInstance().GetFriendIdInt(), number, insert) {}

GameDataRecord::GameDataRecord(int32_t number, const String& list, bool insert)
    : GameDataRecord(number, insert) {
    AddList(list);
}

// ---- Entries

GameDataRecord::Data* GameDataRecord::Entry(const String& name, bool toset) {
    // The pointer leads into the vector, so it holds only until an entry is added or erased.
    for (Data& entry : dataSet_)
        if (entry.toset_ == toset && entry.name_ == name) return &entry;
    return nullptr;
}

void GameDataRecord::AddList(const String& list) {
    for (const String& part : list.Split(u',')) {
        const String item = part.Trim();
        // Only the first sign divides, so "a=b=c" gives a the value "b=c". Blanks right after the
        // sign stay in the value. A value with a comma can't come this way, since the list is
        // split there first; it needs Add.
        const int32_t sign = item.IndexOf(u'=');
        sign < 0 ? Add(item) : Add(item.Substring(0, sign).Trim(), item.Substring(sign + 1));
    }
}

void GameDataRecord::Add(const String& name) {
    // A name asked for twice keeps its first entry, along with an answer that is already in it.
    if (!Entry(name, false)) dataSet_.push_back({.name_ = name});
}

void GameDataRecord::Add(const String& name, const Bytes& value) {
    if (!Entry(name, true)) dataSet_.push_back({.name_ = name, .toset_ = true});
    // Looked up again because push_back may have moved the entries. The old array is replaced, not
    // overwritten, as copies of the record may still hold it.
    Entry(name, true)->value_ = SecureByteArray::ValueOf(value);
}

void GameDataRecord::Add(const String& name, const String& value) {
    Add(name, StringEx::GetBytes(value));
}

void GameDataRecord::Acquire(const String& name, const Bytes& value) {
    Data* entry = Entry(name, false);
    // An answer to a name that wasn't asked for is dropped.
    if (!entry) return;
    entry->value_ = SecureByteArray::ValueOf(value);
    entry->acquired_ = true;
}

// ---- Reading

const GameDataRecord::Data* GameDataRecord::Find(const String& name) const {
    // Two passes over the list, answers first. With v0 set to 120 and answered as 130, the result
    // is 130 wherever the two entries stand. A get entry still without an answer is not found.
    for (const auto kind : {&Data::acquired_, &Data::toset_})
        for (const Data& entry : dataSet_)
            if (entry.*kind && entry.name_ == name) return &entry;
    return nullptr;
}

Bytes GameDataRecord::GetData(const String& name) const {
    const Data* entry = Find(name);
    return entry ? entry->Value() : nullptr;
}

String GameDataRecord::GetString(const String& name) const {
    return TextOf(GetData(name));
}

int32_t GameDataRecord::GetInteger(const String& name) const {
    const String text = GetString(name);
    // The lowest number also stands for "no value", so ask Contains where a column may really hold
    // it. A text that is no number is an error.
    return text.IsNull() ? INT32_MIN : java::lang::JInteger::ParseInt(text);
}

int64_t GameDataRecord::GetValue(const String& name) const {
    const String text = GetString(name);
    return text.IsNull() ? INT64_MIN : java::lang::JLong::ParseLong(text);
}

bool GameDataRecord::TryGetData(const String& name, Bytes& value, const Bytes& otherwise) const {
    value = Contains(name) ? GetData(name) : otherwise;
    return Contains(name);
}

bool GameDataRecord::TryGetString(const String& name, String& value, const String& otherwise) const {
    value = Contains(name) ? GetString(name) : otherwise;
    return Contains(name);
}

bool GameDataRecord::TryGetInteger(const String& name, int32_t& value, int32_t otherwise) const {
    // The fallback serves only a name that Find doesn't know. An entry that is there but holds
    // null gives INT32_MIN and true.
    value = Contains(name) ? GetInteger(name) : otherwise;
    return Contains(name);
}

bool GameDataRecord::TryGetValue(const String& name, int64_t& value, int64_t otherwise) const {
    value = Contains(name) ? GetValue(name) : otherwise;
    return Contains(name);
}

std::vector<String> GameDataRecord::GetNames() const {
    std::vector<String> names;
    for (const Data& entry : dataSet_)
        if (std::ranges::count(names, entry.name_.ToString()) == 0) names.push_back(entry.name_);
    return names;
}

GameDataRecord GameDataRecord::Copy() const {
    GameDataRecord copy = *this;
    // What the server said about the row isn't carried over, but acquired answers are.
    copy.exist_ = true;
    return copy;
}

GameDataRecord GameDataRecord::Copy(bool to_set) const {
    GameDataRecord copy = Copy();
    // From "a.v0=1,v1=2,s1" Copy(true) keeps v1 alone, and Copy(false) keeps s1. Get entries may
    // have a dot in their names.
    std::erase_if(copy.dataSet_, [=](const Data& entry) {
        return entry.toset_ != to_set || (to_set && entry.name_->Contains(u"."));
    });
    return copy;
}

String GameDataRecord::ToString() const {
    String text = u"userId [" + userId_.ToString() + u"] friendId [" + friendId_.ToString() + u"] number [" +
                  number_.ToString() + u"]";
    for (const Data& entry : dataSet_) {
        text = text + (entry.toset_ ? u"\nset:" : u"\nget:") + entry.name_.ToString() + u":" +
               (entry.value_ ? TextOf(entry.Value()) : u"null");
    }
    return text;
}

// ---- Bytes

void GameDataRecord::Serialize(OutputStream& stream) const {
    // Deserialize reads in just this order, so a change here needs the same change there.
    for (const int32_t number : {userId_, friendId_, number_})
        StreamUtil::WriteInt(stream, number);
    StreamUtil::WriteBoolean(stream, exist_);
    StreamUtil::WriteInt(stream, static_cast<int32_t>(dataSet_.size()));
    for (const Data& entry : dataSet_) {
        WriteName(stream, entry.name_);
        StreamUtil::WriteBlock(stream, entry.Value());
        StreamUtil::WriteBoolean(stream, entry.toset_);
        StreamUtil::WriteBoolean(stream, entry.acquired_);
    }
}

void GameDataRecord::Deserialize(InputStream& stream) {
    // Goes with the entry's layout of two blocks and two booleans; adjust it when that changes.
    constexpr int32_t kLeastEntryBytes = 10;
    // Filled apart and moved over at the end, so an error midway leaves this record as it was. The
    // insert flag isn't in the stream and is kept.
    GameDataRecord read(-1, 0, isInsert_);
    for (secure::XInt* number : {&read.userId_, &read.friendId_, &read.number_})
        *number = StreamUtil::ReadInt(stream);
    read.exist_ = StreamUtil::ReadBoolean(stream);
    for (int32_t left = StreamUtil::ReadCount(stream, kLeastEntryBytes); left > 0; left--) {
        // Braces evaluate their elements from left to right, which keeps the reads in stream
        // order; the arguments of a plain function call wouldn't promise that.
        read.dataSet_.push_back({TextOf(StreamUtil::ReadBlock(stream)),
                                 SecureByteArray::ValueOf(StreamUtil::ReadBlock(stream)),
                                 StreamUtil::ReadBoolean(stream), StreamUtil::ReadBoolean(stream)});
    }
    *this = std::move(read);
}

void GameDataRecord::Pack(OutputStream& stream) const {
    // Nothing here tells set entries from get entries, so a record with both kinds would mix them;
    // Copy(bool) yields one kind.
    for (const int32_t number : {userId_, friendId_, number_})
        StreamUtil::WriteInt(stream, number);
    StreamUtil::WriteInt(stream, static_cast<int32_t>(dataSet_.size()));
    for (const Data& entry : dataSet_) {
        WriteName(stream, entry.name_);
        StreamUtil::WriteBlock(stream, VeltoBase::ToDBValue(kTable, entry.name_, entry.Value()));
    }
}

}  // namespace tarnwick::velto::teskel::system
