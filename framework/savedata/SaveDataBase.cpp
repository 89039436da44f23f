/*
 * Turns a save record into bytes and back. A SlotList gathers the first values, and the
 * constructor copies them into the record. Writing and reading then go through the same parts in
 * the same order: slots, framework blocks, the framework's hook, the game's hook. A change to one
 * side needs the same change on the other.
 */
#include "framework/savedata/SaveDataBase.h"

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::framework::savedata {

using teskel::util::StreamUtil;

namespace {

Array<Bytes> EmptyBlocks(int32_t count) {
    Array<Bytes> blocks(count);
    for (Bytes& block : blocks)
        block = Bytes(0);
    return blocks;
}

// The place is the size before the addition: the first value of a kind gets 0, the next 1. Each
// kind counts for itself.
template <class T>
int32_t Add(std::vector<T>& slots, const T& value) {
    slots.push_back(value);
    return static_cast<int32_t>(slots.size()) - 1;
}

}  // namespace

int32_t SlotList::Int(int32_t value) {
    return Add(ints_, value);
}
int32_t SlotList::Long(int64_t value) {
    return Add(lngs_, value);
}
int32_t SlotList::String(const tarnwick::String& text) {
    return Add(strs_, text);
}

SaveDataBase::SaveDataBase(const SlotList& slots, int32_t sysBins) : sysBins_(EmptyBlocks(sysBins)) {
    SetData(Array<int32_t>::Of(slots.ints_));
    SetData(Array<int64_t>::Of(slots.lngs_));
    SetData(Array<String>::Of(slots.strs_));
    SetData(EmptyBlocks(slots.bins_));
}

Bytes SaveDataBase::Save() {
    java::io::ByteArrayOutputStream stream;
    Serialize(stream);
    return stream.ToByteArray();
}

void SaveDataBase::Load(const Bytes& data) {
    java::io::ByteArrayInputStream stream(data);
    Deserialize(stream);
}

void SaveDataBase::Serialize(OutputStream& stream) {
    property_.ToByteArray(stream);
    SerializeRest(stream);
}

// The save manager puts these bytes behind a copy of the slots, so they must stay exactly what
// Serialize writes after them.
void SaveDataBase::SerializeRest(OutputStream& stream) {
    WriteSysBins(stream);
    OnInnerSerialize(stream);
    OnSerialize(stream);
}

void SaveDataBase::Deserialize(InputStream& stream) {
    property_.Load(stream);
    ReadSysBins(stream);
    OnInnerDeserialize(stream);
    OnDeserialize(stream);
}

void SaveDataBase::WriteSysBins(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, sysBins_.Length());
    for (const Bytes& block : sysBins_)
        StreamUtil::WriteBlock(stream, block);
}

void SaveDataBase::ReadSysBins(InputStream& stream) {
    const int32_t count = StreamUtil::ReadInt(stream);
    for (int32_t i = 0; i < count; ++i) {
        const Bytes block = StreamUtil::ReadBlock(stream);
        // Surplus blocks are still read, so that the stream stands at the next part: of 4 stored
        // with room for 3, the last is dropped. Of 2 stored, the third block here keeps its
        // content.
        if (i < sysBins_.Length()) sysBins_[i] = block;
    }
}

}  // namespace tarnwick::velto::framework::savedata
