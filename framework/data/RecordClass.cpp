#include "framework/data/RecordClass.h"

#include <algorithm>
#include <map>

#include "base/java/lang/JString.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/pack/JarInflater.h"
#include "framework/data/BaseData.h"
#include "framework/data/DataPointer.h"
#include "framework/savedata/VfSaveData.h"
#include "framework/script/ScriptData.h"

namespace tarnwick::velto::framework::data {

using teskel::util::Log;

namespace {

void CollectFields(const TypeInfo& type, std::vector<const FieldInfo*>& fields) {
    if (&type == &BaseData::Type()) return;
    CollectFields(*type.Base, fields);
    for (const FieldInfo& field : type.Fields)
        fields.push_back(&field);
}

Value ValueOf(BaseData& record, const FieldInfo& field) {
    return field.Type().Get(field.Address(record));
}

// A save names a waiting script by the record and the field that hold it.
void ClaimScripts(BaseData& record, const std::vector<const FieldInfo*>& fields) {
    for (const FieldInfo* field : fields) {
        if (&field->Type() != &script::ScriptData::Type()) continue;
        if (const auto& script = *static_cast<Ref<script::ScriptData>*>(field->Address(record))) {
            script->BelongData = &record;
            script->BelongField = field->Name;
        }
    }
}

std::vector<String> Lines(const String& text) {
    std::vector<String> lines = (text.StartsWith(u"\uFEFF") ? text.Substring(1) : text).Split(u'\n');
    if (!lines.empty() && lines.back().IsNullOrEmpty()) lines.pop_back();
    for (String& line : lines) {
        while (line.EndsWith(u"\r"))
            line = line.Substring(0, line.Length() - 1);
    }
    return lines;
}

}  // namespace

RecordClass::RecordClass(const TypeInfo& type, Array<Ref<BaseData>>& data, void (*onLoadAll)(),
                         std::vector<Link> links)
    : type_(type), data_(data), onLoadAll_(onLoadAll), links_(std::move(links)) {
    CollectFields(type, loadFields_);
}

RecordClass::~RecordClass() = default;

RecordClass& RecordClass::Of(const TypeInfo& type) {
    static std::map<const TypeInfo*, RecordClass*> known;
    RecordClass*& recordClass = known[&type];
    if (recordClass) return *recordClass;
    if (!type.Is(BaseData::Type()) || !type.Create)
        throw ArgumentException(type.FullName + u" has no records");
    return *(recordClass = &Cast<BaseData>(type.Create())->GetClass());
}

const DataFormat& RecordClass::Format() {
    if (!format_) format_ = Create()->GetFormat();
    return *format_;
}

Ref<BaseData> RecordClass::Create() const {
    return Cast<BaseData>(type_.Create());
}

// ---- The array

std::vector<BaseData*> RecordClass::Present() const {
    return Records<BaseData>(data_).Where([](const BaseData&) { return true; });
}

void RecordClass::Add(const Ref<BaseData>& record) {
    Grow(record->id_ + 1);
    data_[record->id_] = record;
    added_.push_back(record->id_);
}

void RecordClass::Grow(int32_t length) {
    if (length < 0 || length > kMaxLength)
        throw DataException(Name() + u" can't have " + String::Of(length) + u" ids");
    if (!data_.IsNull() && data_.Length() >= length) return;
    const Array<Ref<BaseData>> longer(length);
    if (!data_.IsNull()) std::ranges::copy(data_, longer.begin());
    data_ = longer;
}

int32_t RecordClass::SearchID(const String& name) const {
    for (int32_t i = 0; !name.IsNull() && !data_.IsNull() && i < data_.Length(); i++)
        if (data_[i] && data_[i]->name_ == name) return data_[i]->id_ == -1 ? i : data_[i]->id_;
    return -1;
}

int32_t RecordClass::GetId(const String& name) const {
    const int32_t id = SearchID(name);
    if (id == -1) throw DataException(Name() + u" に\"" + name + u"\"と一致するデータが見つかりません。");
    return id;
}

BaseData& RecordClass::Replace(int32_t id) {
    const bool isLoading = savedata::VfSaveData::State() == savedata::VfSaveData::States::LoadGame;
    BaseData* other = isLoading ? StandInFor(id) : nullptr;
    if (!other) throw DataException(Name() + u" has no record " + String::Of(id));
    return *other;
}

bool RecordClass::HasLost(int32_t id) {
    if (Format().BinId != DataFormat::kNoBin) return lost_.contains(id);
    return id >= 0 && id < kMaxLength && (data_.IsNull() || id >= data_.Length() || !data_[id]);
}

BaseData* RecordClass::StandInFor(int32_t id) {
    const std::vector<BaseData*> present = HasLost(id) ? Present() : std::vector<BaseData*>();
    const auto nearest = std::ranges::min_element(
        present, {}, [=](const BaseData* other) { return std::abs(other->id_ - id); });
    return nearest == present.end() ? nullptr : *nearest;
}

// ---- The table

struct RecordClass::Header {
    std::vector<const FieldInfo*> fields;  // null where a column names none
    int32_t systemFieldNum = 0;
};

const Array<Ref<BaseData>>& RecordClass::LoadAll(const teskel::util::JarInflater& archive,
                                                 const String& file) {
    const Bytes table = archive.GetData(file);
    if (table.IsNull()) throw DataException(u"the table " + file + u" is missing");
    return LoadAll(java::lang::JString::New(table));
}

const Array<Ref<BaseData>>& RecordClass::LoadAll(const String& text) {
    data_ = Array<Ref<BaseData>>(0);
    tableLength_ = 0;
    added_.clear();
    lost_.clear();
    initialValues_.clear();
    emptyLinks_.clear();
    if (text.IsNull()) return data_;

    std::optional<Header> header;
    std::vector<Ref<BaseData>> rows;
    for (const String& line : Lines(text)) {
        if (rows.empty() && line.StartsWith(u"@id\t")) {
            header = ReadHeader(line);
            continue;
        }
        DataPointer row(line);
        BaseData& record = *rows.emplace_back(Create());
        record.Load(row, header ? &header->fields : nullptr, header ? header->systemFieldNum : 0);
        if (rows.size() > 1) {
            KeepInitialValuesOf(record);
        } else if (Format().LoadMode != DataLoad::None) {
            NoteInitialValues(record, *header, row.Length());
        }
    }
    Place(rows);
    return data_;
}

RecordClass::Header RecordClass::ReadHeader(const String& line) {
    Header header;
    for (String name : line.Split(u'\t')) {
        if (name.StartsWith(u"@")) {
            name = u"_" + name.Substring(1);
            header.systemFieldNum++;
        }
        const FieldInfo* field = type_.FindField(name + u"_");
        if (!field) field = type_.FindField(name);
        if (!field && Format().LoadMode == DataLoad::FieldName)
            Log::Info(Name() + u" に変数 \"" + name + u"_\" が定義されていません");
        header.fields.push_back(field);
    }
    return header;
}

void RecordClass::Place(const std::vector<Ref<BaseData>>& rows) {
    int32_t largest = -1;
    for (int32_t i = 0; const Ref<BaseData>& record : rows) {
        if (record->id_ == -1)
            throw DataException(Name() + u" の " + String::Of(i) + u"番目のデータIDが -1 です。" +
                                record->name_);
        if (record->id_ < 0 || record->id_ >= kMaxLength) ThrowIndexOutOfRange(record->id_, kMaxLength);
        largest = std::max(largest, record->id_);
        i++;
    }
    Grow(tableLength_ = largest + 1);
    for (const Ref<BaseData>& record : rows) {
        data_[record->id_] = record;
        ClaimScripts(*record, loadFields_);
    }
}

// ---- A new game

void RecordClass::NoteInitialValues(BaseData& first, const Header& header, int32_t cells) {
    std::vector<const FieldInfo*> fields;
    for (const FieldInfo& field : BaseData::Type().Fields)
        fields.push_back(&field);
    fields.insert(fields.end(), loadFields_.begin(), loadFields_.end());

    std::vector<const FieldInfo*> supplied = header.fields;
    if (Format().LoadMode == DataLoad::FieldOrder) {
        const auto systemFields = std::ssize(BaseData::SYSTEM_FIELDS);
        const auto ownFields = std::clamp<int64_t>(cells - systemFields, 0, std::ssize(loadFields_));
        supplied.assign(fields.begin(), fields.begin() + systemFields);
        supplied.insert(supplied.end(), loadFields_.begin(), loadFields_.begin() + ownFields);
    }
    for (const FieldInfo* field : fields)
        if (std::ranges::count(supplied, field) == 0)
            initialValues_.emplace_back(field, ValueOf(first, *field));
    emptyLinks_ = links_;
    KeepInitialValuesOf(first);
}

void RecordClass::KeepInitialValuesOf(BaseData& record) {
    std::erase_if(initialValues_,
                  [&](const auto& entry) { return ValueOf(record, *entry.first) != entry.second; });
    std::erase_if(emptyLinks_, [&](const Link& link) { return !link.IsEmpty(record); });
}

void RecordClass::UpdateInitialValues() {
    for (BaseData* record : Present())
        KeepInitialValuesOf(*record);
}

void RecordClass::SetInitialValues(BaseData& record) const {
    for (const auto& [field, value] : initialValues_)
        field->Type().Set(field->Address(record), value);
    for (const Link& link : emptyLinks_)
        link.Clear(record);
}

void RecordClass::RemoveAdded() {
    lost_.clear();
    if (data_.IsNull()) return;
    for (const int32_t id : std::exchange(added_, {}))
        if (id < data_.Length()) data_[id] = nullptr;
    int32_t length = data_.Length();
    while (length > tableLength_ && !data_[length - 1])
        length--;
    if (length < data_.Length()) data_ = Array<Ref<BaseData>>::Of(data_.Span(0, length));
}

}  // namespace tarnwick::velto::framework::data
