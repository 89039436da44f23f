/*
 * Fills records from table rows, writes and reads their part of the save, and looks after the mark
 * that shows a record as new. Load follows the class's load mode, by column order or by the
 * header's names, and then lets the record read more through OnLoad. Saving writes the mark, the
 * saved fields and the record's own extras, and reading must take them in that order. Records
 * whose mark has been shown wait in one shared list until the form that showed them finishes.
 */
#include "framework/data/BaseData.h"

#include <algorithm>

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/data/DataPointer.h"

namespace tarnwick::velto::framework::data {

using teskel::form::FormBase;
using teskel::form::FormManagerBase;
using teskel::util::StreamUtil;

namespace {

// The records whose new mark has been shown, each with the form that showed it.
std::vector<std::pair<Ref<BaseData>, const FormBase*>>& AlreadyRead() {
    static std::vector<std::pair<Ref<BaseData>, const FormBase*>> records;
    return records;
}

// ---- The ends of rows

DataTypes DataTypeOf(RecordClass& recordClass) {
    // A type set in the format wins; the class name decides only for Auto.
    if (recordClass.Format().DataType != DataTypes::Auto) return recordClass.Format().DataType;
    const String name = recordClass.Name();
    if (name == u"TalkData") return DataTypes::Talk;
    if (name == u"ManualData") return DataTypes::Manual;
    if (name == u"EventMessageData" || name == u"EventMsgData") return DataTypes::Event;
    return DataTypes::Data;
}

// Null when there is no such field, or it holds no list of T.
template <class T>
Array<T>* ListIn(BaseData& record, const FieldInfo* field) {
    // The cast below is unchecked, so the field's type has to match exactly first.
    if (!field || &field->Type() != &TypeOf<Array<T>>()) return nullptr;
    auto* list = static_cast<Array<T>*>(field->Address(record));
    return list->IsNull() ? nullptr : list;
}

// Joins a text that was split at its commas. Commas at its beginning are lost.
String Rejoin(std::span<const String> pieces) {
    // Pieces "a", "", "b" give "a,,b", but "", "a" gives "a". No pieces give an empty text, not
    // null.
    String text = u"";
    for (const String& piece : pieces)
        text = text.IsNullOrEmpty() ? piece : text + u"," + piece;
    return text;
}

// Reads the row to its end and adds each cell left as a text of its own.
void AppendCells(Array<String>& texts, DataPointer& row) {
    std::vector<String> all(texts.begin(), texts.end());
    while (!row.IsEnd())
        all.push_back(DataPointer::TextDecode(row.Read()));
    texts = Array<String>::Of(all);
}

// The last text that stays takes in all that are cut off.
void CutToLength(Array<String>& texts, int32_t length) {
    if (texts.Length() <= length) return;
    const Array<String> cut = Array<String>::Of(texts.Span(0, length));
    // Four texts a, b, c, d cut to 2 become "a" and "b,c,d". A length of 0 leaves an empty list,
    // with no last text to fill.
    if (length > 0) cut[length - 1] = Rejoin(texts.Span(length - 1, texts.Length() - length + 1));
    texts = cut;
}

void FinishRow(BaseData& record, DataPointer& row) {
    RecordClass& recordClass = record.GetClass();
    const DataTypes type = DataTypeOf(recordClass);
    // Without load fields there is no last field to look at below, so such a class must leave
    // here.
    if (type == DataTypes::Data || recordClass.GetLoadFields().empty()) return;
    if (type == DataTypes::Event) {
        // An event has one text per entry in type_ at most; surplus texts are joined to the last
        // one.
        const Array<int32_t>* types = ListIn<int32_t>(record, recordClass.Type().FindField(u"type_"));
        Array<String>* texts = ListIn<String>(record, recordClass.Type().FindField(u"text_"));
        if (types && texts) CutToLength(*texts, types->Length());
    } else if (Array<String>* texts = ListIn<String>(record, recordClass.GetLoadFields().back())) {
        // Joining comes before the rest of the row is added. Texts "a", "b" with cells c and d
        // left give "a,b", "c", "d"; the other way round, all would become one text.
        if (type == DataTypes::Talk) *texts = Array<String>::Of({Rejoin(texts->Span())});
        AppendCells(*texts, row);
    }
}

}  // namespace

const TypeInfo& BaseData::Type() {
    // The first four fields must stay in the order of SYSTEM_FIELDS, because LoadInOrder picks
    // them by index.
    static const TypeInfo type = TypeInfo::Class<BaseData>(u"velto.framework.data.BaseData")
                                     .Field<&BaseData::id_>(u"_id_")
                                     .Field<&BaseData::sort_>(u"_sort_")
                                     .Field<&BaseData::name_>(u"_name_")
                                     .Field<&BaseData::flag_>(u"_flag_")
                                     .Field<&BaseData::new_>(u"_new_")
                                     .Field<&BaseData::_read_>(u"_read_");
    return type;
}

// ---- The marks

void BaseData::SetRead(bool read) {
    const auto isThisRecord = [this](const auto& entry) { return entry.first.Get() == this; };
    // _read_ can be set back to false while the record still waits in the list, so the list is
    // searched too and a record is not entered twice.
    if (new_ && !_read_ && std::ranges::none_of(AlreadyRead(), isThisRecord)) {
        const FormManagerBase* forms = FormManagerBase::GetInstance();
        // The form at the bottom never closes, so the mark goes at once.
        if (!forms || forms->GetCurrentForm() == forms->GetDownForm()) {
            new_ = false;
        } else {
            AlreadyRead().emplace_back(RefTo(this), forms->GetCurrentForm().Get());
        }
    }
    _read_ = read;
}

void BaseData::ClearAlreadyRead(const FormBase& form) {
    for (const auto& [record, shownOn] : AlreadyRead())
        if (shownOn == &form) record->new_ = record->_read_ = false;
    // The entries go after their marks are cleared, as the loop above finds the records through
    // them. Those shown on other forms stay.
    std::erase_if(AlreadyRead(), [&](const auto& entry) { return entry.second == &form; });
}

// ---- A row

void BaseData::Load(DataPointer& row, const std::vector<const FieldInfo*>* header, int32_t systemFieldNum) {
    const DataLoad mode = GetFormatCache().LoadMode;
    // Both field modes need the header, even the one that goes by order. With None, the whole row
    // is left to OnLoad.
    if (!header && mode != DataLoad::None)
        throw DataException(GetClass().Name() + u":定義データのヘッダにフィールド情報が存在しません");
    if (mode == DataLoad::FieldOrder) {
        LoadInOrder(row, systemFieldNum);
    } else if (mode == DataLoad::FieldName) {
        for (const FieldInfo* field : *header) {
            if (field) {
                row.Read(*this, *field);
            } else {
                // A column that names no field still uses up its cell, or every later cell would
                // land in the wrong field.
                row.Next();
            }
        }
    }
    OnLoad(row);
}

void BaseData::Load(const String& text) {
    DataPointer row(text);
    // With no header, any load mode but None throws.
    Load(row, nullptr, 0);
}

void BaseData::LoadInOrder(DataPointer& row, int32_t systemFieldNum) {
    row.SetSystemFieldNum(systemFieldNum);
    for (int32_t i = 0; i < systemFieldNum; i++) {
        // The table decides how many system columns it has. With five, four go into fields and the
        // fifth is read and dropped; with two, flag_ and name_ keep their values.
        if (i < std::ssize(SYSTEM_FIELDS)) {
            row.Read(*this, Type().Fields[i]);
        } else {
            row.Read();
        }
    }
    for (const FieldInfo* field : GetClass().GetLoadFields()) {
        // A short row is allowed: fields without a cell keep what they had.
        if (row.IsEnd()) break;
        row.Read(*this, *field);
    }
    FinishRow(*this, row);
}

// ---- A record's block in the save

void BaseData::Serialize(OutputStream& stream) {
    WriteFields(stream);
    OnSerialize(stream);
}

void BaseData::Deserialize(InputStream& stream, const std::vector<SerializeField>& stored) {
    ReadFields(stream, stored);
    OnDeserialize(stream);
}

void BaseData::WriteFields(OutputStream& stream) {
    StreamUtil::WriteBoolean(stream, new_);
    // No field names are written here, so the reader depends on a stored list of fields in this
    // same order.
    for (const FieldInfo* field : GetClass().SavedFields()) {
        if (!StreamUtil::WriteField(stream, *this, *field))
            throw NotSupportedException(GetClass().Name() + u"." + field->Name + u" can't be saved");
    }
}

void BaseData::ReadFields(InputStream& stream, const std::vector<SerializeField>& stored) {
    new_ = StreamUtil::ReadBoolean(stream);
    // Follows the fields as they were when saved, not as the class has them now. A field that is
    // missing from the stored list keeps its present value.
    for (const SerializeField& saved : stored) {
        const FieldInfo* field = GetClass().Type().FindField(saved.FieldName);
        if (!field) {
            // The class has no such field any more; its value is still read, by its saved type, so
            // that the stream stands at the next one.
            StreamUtil::ReadObject(stream, *saved.FieldType);
        } else if (&field->Type() == saved.FieldType) {
            StreamUtil::ReadField(stream, *this, *field);
        } else {
            // A field whose type has changed stops the loading, since its bytes can't be read as
            // the new type.
            throw InvalidCastException(GetClass().Name() + u"." + saved.FieldName + u" was saved as " +
                                       saved.FieldType->FullName);
        }
    }
}

}  // namespace tarnwick::velto::framework::data
