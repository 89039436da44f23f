// All records of one class, for code that doesn't know the class: their array, the table that fills it, the
// values to which a new game puts them back, and their block in the save. Each class has one, T::Class().
//
// The block describes itself, so that a save still loads when the class has since gained or lost fields, or
// its table rows:
//
//     length of the array, -1 when unset      nothing follows when it holds no record
//     count, then type name and field name of each saved field
//     count, then id and a block of bytes for each record: its new mark, those fields, what it adds itself
#pragma once

#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "base/TypeInfo.h"
#include "framework/data/DataFormat.h"

namespace tarnwick::velto::teskel::util {
class JarInflater;
}

namespace tarnwick::velto::framework::data {

class BaseData;

TARNWICK_EXCEPTION(DataException, Exception);  // content that doesn't fit the code or itself

class RecordClass {
public:
    static constexpr int32_t kMaxLength = 65'536;  // of an array; anything longer is damage

    // A field that no table fills and no save names: a list, or the way to another object.
    struct Link {
        bool (*IsEmpty)(const BaseData&);
        void (*Clear)(BaseData&);
    };
    template <class T, auto Member>
    static constexpr Link LinkOf();

    RecordClass(const TypeInfo& type, Array<Ref<BaseData>>& data, void (*onLoadAll)(),
                std::vector<Link> links);
    RecordClass(const RecordClass&) = delete;
    RecordClass& operator=(const RecordClass&) = delete;
    ~RecordClass();
    static RecordClass& Of(const TypeInfo& type);  // an error for a type that is no record class

    const TypeInfo& Type() const { return type_; }
    String Name() const { return type_.SimpleName(); }
    const DataFormat& Format();
    const std::vector<const FieldInfo*>& GetLoadFields() const { return loadFields_; }  // all but the base's
    Ref<BaseData> Create() const;

    // ---- The array

    const Array<Ref<BaseData>>& Data() const { return data_; }
    void SetData(Array<Ref<BaseData>> data) { data_ = std::move(data); }
    std::vector<BaseData*> Present() const;  // by id
    void Add(const Ref<BaseData>& record);   // at its id, for this game only; the array grows as needed

    int32_t SearchID(const String& name) const;  // the lowest; -1 for none
    int32_t GetId(const String& name) const;     // none is an error
    BaseData& Replace(int32_t id);               // StandInFor, or an error

    // ---- The table. After an error the array is empty.

    const Array<Ref<BaseData>>& LoadAll(const teskel::util::JarInflater& archive, const String& file);
    const Array<Ref<BaseData>>& LoadAll(const String& text);
    void OnLoadAll() const { onLoadAll_(); }

    // ---- A new game. Fields that the table doesn't fill and that start alike in all records are put back.

    void UpdateInitialValues();
    void SetInitialValues(BaseData& record) const;
    // Records that one game has added, or that only its content had, must not be in the next one.
    void RemoveAdded();

    // ---- The save

    Bytes SerializeAll();
    void SerializeAll(java::io::OutputStream& stream);
    void DeserializeAll(const Bytes& block);
    void DeserializeAll(java::io::InputStream& stream);
    const std::vector<const FieldInfo*>& SavedFields();  // those that Format() names

    // Whether the save has this record but the content no longer does. The game doesn't use such a record,
    // but the next save has it again, in case the content gets it back. If the class has no block in the
    // save, any id may have been a record once.
    bool HasLost(int32_t id);
    // The record with the nearest id. While a save is read, it takes the place of a lost one in an agent or a
    // flight, which can't do without. Null when the id isn't lost.
    BaseData* StandInFor(int32_t id);

private:
    struct Header;
    struct Lost {
        Ref<BaseData> fields;  // in a record of its own
        Bytes rest;            // what it added itself
    };

    Header ReadHeader(const String& line);
    void NoteInitialValues(BaseData& first, const Header& header, int32_t cells);
    void KeepInitialValuesOf(BaseData& record);
    void Place(const std::vector<Ref<BaseData>>& rows);
    void Grow(int32_t length);
    void ReadRecords(java::io::InputStream& stream);
    void ReadWithoutRow(int32_t id, java::io::InputStream& block, const std::vector<SerializeField>& fields);

    const TypeInfo& type_;
    Array<Ref<BaseData>>& data_;
    void (*onLoadAll_)();
    const std::vector<Link> links_;
    std::vector<const FieldInfo*> loadFields_, savedFields_;
    std::optional<DataFormat> format_;
    std::vector<std::pair<const FieldInfo*, Value>> initialValues_;
    std::vector<Link> emptyLinks_;
    int32_t tableLength_ = 0;
    std::vector<int32_t> added_;
    std::map<int32_t, Lost> lost_;
};

template <class T, auto Member>
constexpr RecordClass::Link RecordClass::LinkOf() {
    return {[](const BaseData& record) {
                const auto& field = static_cast<const T&>(record).*Member;
                if constexpr (requires { field.empty(); }) {
                    return field.empty();
                } else {
                    return !field;
                }
            },
            [](BaseData& record) { static_cast<T&>(record).*Member = {}; }};
}

}  // namespace tarnwick::velto::framework::data
