// The block of a record class in the game's save.
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/data/BaseData.h"

namespace tarnwick::velto::framework::data {

using namespace java::io;
using teskel::util::StreamUtil;

namespace {

constexpr int32_t kUnset = -1;
constexpr int32_t kLeastBytes = 2 * sizeof(int32_t);  // of a field or a record: both begin with two numbers

// The type name stands first in the stream but the entry is built from the field name, so it waits
// in a local until both are read. A type that can't be found ends the load, since the field's
// bytes couldn't be read without it.
std::vector<SerializeField> ReadFieldTable(InputStream& stream) {
    std::vector<SerializeField> fields;
    for (int32_t left = StreamUtil::ReadCount(stream, kLeastBytes); left > 0; left--) {
        const String typeName = StreamUtil::ReadString(stream);
        SerializeField& field = fields.emplace_back(StreamUtil::ReadString(stream));
        field.FieldType = Types::Find(typeName);
        if (!field.FieldType) throw DataException(u"there is no type " + typeName);
    }
    return fields;
}

}  // namespace

// Looked up once: the game stands still while all records are written.
const std::vector<const FieldInfo*>& RecordClass::SavedFields() {
    // Equal sizes mean that the lookup is complete. After an error the list is only partly filled,
    // so the sizes differ and the next call clears it and begins again. A class without saved
    // fields passes here at once with an empty list.
    if (savedFields_.size() == Format().Fields.size()) return savedFields_;
    savedFields_.clear();
    for (const SerializeField& saved : Format().Fields) {
        const FieldInfo* field = type_.FindField(saved.FieldName);
        if (!field)
            throw DataException(u"SerializeAll: " + Name() + u" に \"" + saved.FieldName +
                                u"\" が定義されていません。");
        savedFields_.push_back(field);
    }
    return savedFields_;
}

Bytes RecordClass::SerializeAll() {
    ByteArrayOutputStream stream;
    SerializeAll(stream);
    return stream.ToByteArray();
}

void RecordClass::SerializeAll(OutputStream& stream) {
    // Written even when no records follow. ReadRecords takes the length and then stops when the
    // stream has nothing more.
    StreamUtil::WriteInt(stream, data_.IsNull() ? kUnset : data_.Length());
    // The map merges lost and present records in ascending order of id: lost 3 with present 1 and
    // 5 is written as 1, 3, 5.
    std::map<int32_t, BaseData*> records;
    for (const auto& [id, record] : lost_)
        records[id] = record.fields.Get();
    for (BaseData* record : Present())
        records[record->id_] = record;
    if (records.empty()) return;

    StreamUtil::WriteInt(stream, static_cast<int32_t>(SavedFields().size()));
    for (const FieldInfo* field : SavedFields()) {
        StreamUtil::WriteString(stream, field->Type().FullName);
        StreamUtil::WriteString(stream, field->Name);
    }
    StreamUtil::WriteInt(stream, static_cast<int32_t>(records.size()));
    for (const auto& [id, record] : records) {
        // Each record goes through a buffer of its own, so that the reader can take its bytes out
        // as one piece, whatever it then makes of them.
        ByteArrayOutputStream block;
        // What a lost record added itself was never interpreted, only kept as bytes. They go back
        // unchanged behind the fields, the order in which ReadWithoutRow took them.
        if (const auto lost = lost_.find(id); lost != lost_.end()) {
            record->WriteFields(block);
            StreamUtil::Write(block, lost->second.rest);
        } else {
            record->Serialize(block);
        }
        StreamUtil::WriteInt(stream, id);
        StreamUtil::WriteBlock(stream, block.ToByteArray());
    }
}

void RecordClass::DeserializeAll(const Bytes& block) {
    if (block.IsNullOrEmpty()) return;
    ByteArrayInputStream stream(block);
    DeserializeAll(stream);
}

void RecordClass::DeserializeAll(InputStream& stream) {
    try {
        if (stream.Available() > 0) ReadRecords(stream);
    } catch (const std::exception&) {
        teskel::util::Log::Info(u"DeserializeAll Error : " + type_.FullName);
        throw;
    }
}

// Reads a record for which the array has nothing at its id. The fields come first, so IsMadeInPlay
// can be answered from them. A record made in play joins the array and then reads the remainder
// itself; otherwise the remainder is kept raw in lost_ for the next save.
void RecordClass::ReadWithoutRow(int32_t id, InputStream& block, const std::vector<SerializeField>& fields) {
    const Ref<BaseData> record = Create();
    record->id_ = id;
    record->ReadFields(block, fields);
    if (record->IsMadeInPlay()) {
        Add(record);
        record->OnDeserialize(block);
    } else {
        lost_[id] = {record, StreamUtil::Read(block)};
    }
}

void RecordClass::ReadRecords(InputStream& stream) {
    // Cleared before the length is looked at, so that a block of an unset array also forgets what
    // an earlier one had lost.
    lost_.clear();
    const int32_t length = StreamUtil::ReadInt(stream);
    if (length == kUnset) return;
    // Must come before the records, because an id that isn't below the array's length is skipped
    // further down.
    Grow(length);
    if (stream.Available() <= 0) return;

    const std::vector<SerializeField> fields = ReadFieldTable(stream);
    for (int32_t left = StreamUtil::ReadCount(stream, kLeastBytes); left > 0; left--) {
        const int32_t id = StreamUtil::ReadInt(stream);
        // Taken out whole before the id is judged. A record that is skipped, or that leaves some
        // of its bytes unread, still leaves the stream at the next id.
        ByteArrayInputStream block(StreamUtil::ReadBlock(stream));
        if (id >= data_.Length()) continue;
        if (const Ref<BaseData> record = data_[id]) {
            record->Deserialize(block, fields);
        } else {
            ReadWithoutRow(id, block, fields);
        }
    }
}

}  // namespace tarnwick::velto::framework::data
