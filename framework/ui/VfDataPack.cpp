/*
 * Moves packs in and out of a save. Each pack writes its type, then an id of 0 or more or a
 * negative marker that tells how its data are stored, then its count and arguments. Shared objects
 * without an id gather in a static pool while packs are written, so BeginSerialize must come
 * before the first pack and EndSerialize after the last. Loading needs the reverse:
 * BeginDeserialize fills the pool before packs read their indices from it. Data named by an id are
 * looked up later, by FindData, in the final step of the load.
 */
#include "framework/ui/VfDataPack.h"

#include <algorithm>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/ui/text/TextTable.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/VeltoEngine.h"
#include "framework/data/BaseData.h"

namespace tarnwick::velto::framework::ui {

using data::BaseData;
using java::io::InputStream;
using java::io::OutputStream;
using teskel::ui::TextTable;
using teskel::util::IllegalFileException;
using teskel::util::StreamUtil;

namespace {

constexpr int32_t kNoType = -1;

// In the place of an id.
constexpr int32_t kValueFollows = -1;
// These markers share one field with real ids, so they must stay negative and distinct. Changing
// one makes existing saves unreadable.
constexpr int32_t kPoolIndexFollows = -2;
constexpr int32_t kNoData = -3;

bool IsRecord(const TypeInfo& type) {
    return type.Is(BaseData::Type());
}

// Strings and arrays count as shared although they sit in boxes: packs that hold the same box then
// point to one pool entry. Other kinds are written in place.
bool IsShared(const TypeInfo& type) {
    return type.Kind == TypeKind::Class || type.Kind == TypeKind::String || type.Kind == TypeKind::Array;
}

void WriteType(OutputStream& stream, const TypeInfo* type) {
    StreamUtil::WriteInt(stream, type ? TextTable::Regist(type->FullName) : kNoType);
}

const TypeInfo& TypeWithId(int32_t id) {
    const TypeInfo* type = Types::Find(TextTable::Get(id));
    if (!type) throw IllegalFileException(u"a pack holds an unknown type: " + TextTable::Get(id));
    return *type;
}

// For the serializer, an array at the end of the data may be missing. But a pack always has both of its
// arrays.
template <class T>
Array<T> ReadArguments(InputStream& stream) {
    if (stream.Available() <= 0) java::io::ThrowEndOfData(sizeof(int32_t), 0);
    return StreamUtil::ReadArray<Array<T>>(stream);
}

}  // namespace

// An entry of the pool. Values that are written in place take the same form.
struct VfDataPack::SerializeObject {
    static std::vector<SerializeObject>& Pool() {
        static std::vector<SerializeObject> pool;
        return pool;
    }

    // The index is taken before the entry is appended, so it fits both cases. With two entries in
    // the pool a new object gets 2, and the next pack with that object finds it at 2 again.
    int32_t PlaceInPool() const {
        const auto place = std::ranges::find(Pool(), *this) - Pool().begin();
        if (place == std::ssize(Pool())) Pool().push_back(*this);
        return static_cast<int32_t>(place);
    }

    void Serialize(OutputStream& stream) const {
        if (!StreamUtil::WriteObject(stream, Unboxed(data_), *type_))
            throw NotSupportedException(u"a pack can't save a " + type_->FullName);
    }
    // Goes through Content so that a value which is no object gets its box again, as Unboxed and
    // Get expect.
    void Deserialize(InputStream& stream) {
        data_ = Content(*type_, StreamUtil::ReadObject(stream, *type_)).Data;
    }

    bool operator==(const SerializeObject&) const = default;

    const TypeInfo* type_;
    Ref<Object> data_;
};

// ---- Making

VfDataPack::Content::Content(const TypeInfo& type, const Value& value)
    : Type(&type), Data(type.Kind == TypeKind::Class ? value.AsObject<Object>() : New<Boxed<Value>>(value)) {}

// Stores the record under its own class, not under BaseData.
VfDataPack::Content::Content(BaseData& record) : Content(&record.GetClass().Type(), RefTo(&record)) {}

Value VfDataPack::Unboxed(const Ref<Object>& data) {
    const Ref<Boxed<Value>> box = As<Boxed<Value>>(data);
    return box ? box->Content : Value(data);
}

Ref<VfDataPack> VfDataPack::From(BaseData* record) {
    if (!record) return nullptr;
    const Ref<VfDataPack> pack = VeltoEngine::Types::DataPack.Create();
    pack->Init(*record, 1);
    return pack;
}

void VfDataPack::Init(const Content& content, int32_t num, const Array<int32_t>& argi,
                      const Array<String>& args, int64_t sort) {
    // A record is found again in the table of its own class, however the caller held it.
    const Ref<BaseData> record = As<BaseData>(content.Data);
    DataType = record ? &record->GetClass().Type() : content.Type;
    Data = content.Data;
    // Cancels a lookup still waiting from an earlier Deserialize, which would otherwise replace
    // the new data.
    storedId_ = kNoId;
    PutNum(num);
    Argi = argi;
    Args = args;
    Sort = sort;
}

void VfDataPack::CopyTo(VfDataPack& clone) const {
    clone.Init({DataType, Data}, Num(), Argi.Clone(), Args.Clone(), Sort);
    // Init has just cleared it. Without this line, a clone of a pack whose record is lost would
    // save no id and could never find the record again.
    clone.storedId_ = storedId_;
}

const TypeInfo& VfDataPack::Type() {
    static const TypeInfo type = TypeInfo::Class<VfDataPack>(u"velto.framework.ui.VfDataPack");
    return type;
}

// ---- One pack in a save

void VfDataPack::Serialize(OutputStream& stream) const {
    // For an empty pack the missing type is all that is written, and Deserialize stops at the same
    // place.
    WriteType(stream, DataType);
    if (!DataType) return;
    WriteData(stream);
    StreamUtil::WriteInt(stream, Num());
    StreamUtil::WriteArray(stream, Argi);
    StreamUtil::WriteArray(stream, Args);
}

void VfDataPack::WriteData(OutputStream& stream) const {
    const SerializeObject object{DataType, Data};
    if (!IsShared(*DataType)) {
        StreamUtil::WriteInt(stream, kValueFollows);
        return object.Serialize(stream);
    }
    // A record that the content has lost keeps its id, and is there again when the content has it again.
    if (IsRecord(*DataType) && !Data)
        return StreamUtil::WriteInt(stream, storedId_ >= 0 ? storedId_ : kNoData);
    // Records have their id at hand; for other shared objects the game's subclass decides, and
    // kNoId sends the object to the pool.
    const int32_t id = IsRecord(*DataType) ? Cast<BaseData>(Data)->id_ : DataToId(*DataType, Data);
    if (id != kNoId) return StreamUtil::WriteInt(stream, id);
    StreamUtil::WriteInt(stream, kPoolIndexFollows);
    StreamUtil::WriteInt(stream, object.PlaceInPool());
}

void VfDataPack::Deserialize(InputStream& stream) {
    const int32_t typeId = StreamUtil::ReadInt(stream);
    // Empties the pack before reading, so nothing old survives in it. Sort is passed back in
    // because it isn't saved and Init would reset it to 0.
    Init({typeId == kNoType ? nullptr : &TypeWithId(typeId), nullptr}, 0, nullptr, nullptr, Sort);
    if (!DataType) return;
    ReadData(stream);
    PutNum(StreamUtil::ReadInt(stream));
    Argi = ReadArguments<int32_t>(stream);
    Args = ReadArguments<String>(stream);
}

void VfDataPack::ReadData(InputStream& stream) {
    // kNoData matches no branch below, so Data stays null as Init left it.
    const int32_t id = StreamUtil::ReadInt(stream);
    if (id == kValueFollows) {
        SerializeObject object{DataType};
        object.Deserialize(stream);
        Data = object.data_;
    } else if (id == kPoolIndexFollows) {
        const std::vector<SerializeObject>& pool = SerializeObject::Pool();
        const int32_t index = StreamUtil::ReadInt(stream);
        if (index < 0 || index >= std::ssize(pool)) ThrowIndexOutOfRange(index, std::ssize(pool));
        const SerializeObject& entry = pool[static_cast<size_t>(index)];
        if (entry.type_ != DataType) throw IllegalFileException(u"a pack names an object of another type");
        // Packs that shared an object before the save share it again here, so HoldsTheSame still
        // holds between them.
        Data = entry.data_;
    } else if (id >= 0) {
        storedId_ = id;
        // The lookup waits until the load ends. The captured Ref keeps the pack alive until then.
        StreamUtil::AddFinalDeserialize([pack = RefTo(this)] { pack->FindData(); });
    }
}

void VfDataPack::FindData() {
    if (storedId_ == kNoId) return;  // it was given something else meanwhile
    if (!IsRecord(*DataType)) {
        Data = DataFromId(*DataType, storedId_);
        return;
    }
    const Array<Ref<BaseData>>& records = BaseData::GetDataList(*DataType);
    // An id beyond the table leaves Data null but storedId_ set, and WriteData then saves that id
    // again.
    if (!records.IsNull() && storedId_ < records.Length()) Data = records[storedId_];
}

// ---- The pool

void VfDataPack::BeginSerialize() {
    SerializeObject::Pool().clear();
}

Bytes VfDataPack::EndSerialize() {
    // A copy, because writing an entry may itself add to the pool, and that would upset a loop
    // over the original.
    const std::vector<SerializeObject> pool = SerializeObject::Pool();
    java::io::ByteArrayOutputStream stream;
    StreamUtil::WriteInt(stream, static_cast<int32_t>(pool.size()));
    for (const SerializeObject& entry : pool) {
        WriteType(stream, entry.type_);
        entry.Serialize(stream);
    }
    // If the pool held 2 entries and writing one of them added a third, the block just written
    // would lack it, so the save fails here.
    if (pool != SerializeObject::Pool()) throw NotSupportedException(u"a pooled object holds pooled objects");
    return stream.ToByteArray();
}

void VfDataPack::BeginDeserialize(const Bytes& bytes) {
    SerializeObject::Pool().clear();
    // No bytes means an empty pool; a pack that then names a pool index fails in ReadData.
    if (bytes.IsNullOrEmpty()) return;
    java::io::ByteArrayInputStream stream(bytes);
    const int32_t count = StreamUtil::ReadInt(stream);
    if (count < 0) throw IllegalFileException(u"a negative number of pooled objects");
    for (int32_t i = 0; i < count; i++) {
        SerializeObject entry{&TypeWithId(StreamUtil::ReadInt(stream))};
        entry.Deserialize(stream);
        // Appended in stored order, since packs refer to entries by position. EndDeserialize does
        // nothing, so the pool keeps its objects until the next save or load begins.
        SerializeObject::Pool().push_back(entry);
    }
}

}  // namespace tarnwick::velto::framework::ui
