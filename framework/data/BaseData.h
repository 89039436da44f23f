// A record of the game's content: a facility model, a city, a line of talk. It is read from a row of its
// class's table, put back at every new game, and what play changes in it travels with the save. A record's
// id is its place in the array of its class; arrays may have holes.
//
//     ChipModel& cafe = ChipModel::Get(ChipModel::ID_CAFE);      an error when there is none
//     if (const CityData* city = CityData::Find(id)) …
//     for (ItemData& item : ItemData::data()) …                  all that are there, by id
//
// The records of the tables last as long as the program, so others point to them plainly. UI thread only.
#pragma once

#include <vector>

#include "base/TypeInfo.h"
#include "framework/data/DataFormat.h"
#include "framework/data/RecordClass.h"

namespace tarnwick::velto::teskel::form {
class FormBase;
}

namespace tarnwick::velto::framework::data {

class DataPointer;

class BaseData : public Object {
protected:
    using InputStream = java::io::InputStream;
    using OutputStream = java::io::OutputStream;

public:
    // The first columns of every table. Among the fields of the type they have another "_" in front.
    static constexpr const char16_t* SYSTEM_FIELDS[] = {u"id_", u"sort_", u"name_", u"flag_"};

    int32_t id_ = 0;
    int32_t sort_ = 0;
    String name_;
    int64_t flag_ = 0;
    bool new_ = false;  // to the player

    bool Check(int64_t bits) const { return (flag_ & bits) != 0; }  // any of them
    bool CheckAll(int64_t bits) const { return (flag_ & bits) == bits; }

    // A window that shows the new mark sets this one; both go when that window closes.
    bool read_() const { return _read_; }
    void SetRead(bool read);
    static void ClearAlreadyRead(const teskel::form::FormBase& form);  // as the form finishes

    virtual int32_t GetTiming() const { return -1; }
    virtual bool CheckTerm() const { return false; }
    virtual bool CheckNotFind() const { return false; }

    // ---- The class

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    virtual RecordClass& GetClass() const = 0;
    virtual DataFormat GetFormat() const = 0;
    const DataFormat& GetFormatCache() const { return GetClass().Format(); }
    // The array of a record class; null before its table is loaded.
    static const Array<Ref<BaseData>>& GetDataList(const TypeInfo& type) {
        return RecordClass::Of(type).Data();
    }

    // ---- Loading, a new game, saving

    // `header` has the field that each column names, and is absent for a table without a header.
    void Load(DataPointer& row, const std::vector<const FieldInfo*>* header, int32_t systemFieldNum);
    void Load(const String& text);  // only for classes that read their row themselves

    void SetInitialValues() { GetClass().SetInitialValues(*this); }
    void NewGame() { OnNewGame(); }

    void Serialize(OutputStream& stream);
    void Deserialize(InputStream& stream, const std::vector<SerializeField>& stored);

protected:
    friend RecordClass;

    void WriteFields(OutputStream& stream);
    void ReadFields(InputStream& stream, const std::vector<SerializeField>& stored);
    virtual bool IsMadeInPlay() const { return false; }  // then no table has a row for it
    virtual void OnLoad(DataPointer&) {}  // the cursor stands behind the last cell that went into a field
    virtual void OnNewGame() {}
    // What the record saves behind the fields of its format.
    virtual void OnSerialize(OutputStream&) {}
    virtual void OnDeserialize(InputStream&) {}

private:
    void LoadInOrder(DataPointer& row, int32_t systemFieldNum);

    bool _read_ = false;
};

// The array of one record class as its own type. Loops over it pass the holes by.
template <class T>
class Records {
public:
    class Iterator {
    public:
        Iterator(const Ref<BaseData>* at, const Ref<BaseData>* end) : at_(at), end_(end) { PassHoles(); }
        T& operator*() const { return static_cast<T&>(*at_->Get()); }
        void operator++() {
            ++at_;
            PassHoles();
        }
        bool operator==(const Iterator&) const = default;

    private:
        void PassHoles() {
            while (at_ != end_ && !*at_)
                ++at_;
        }

        const Ref<BaseData>* at_;
        const Ref<BaseData>* end_;
    };

    explicit Records(Array<Ref<BaseData>> array) : array_(std::move(array)) {}

    int32_t Length() const { return array_.IsNull() ? 0 : array_.Length(); }  // the largest id + 1
    Iterator begin() const { return {First(), First() + Length()}; }
    Iterator end() const { return {First() + Length(), First() + Length()}; }

    template <class Test>
    std::vector<T*> Where(Test test) const {
        std::vector<T*> chosen;
        for (T& record : *this)
            if (test(record)) chosen.push_back(&record);
        return chosen;
    }
    std::vector<T*> With(int64_t flags) const {
        return Where([=](const T& record) { return record.Check(flags); });
    }
    template <class Test>
    T* FirstWhere(Test test) const {
        for (T& record : *this)
            if (test(record)) return &record;
        return nullptr;
    }

private:
    const Ref<BaseData>* First() const { return array_.IsNull() ? nullptr : array_.begin(); }

    Array<Ref<BaseData>> array_;
};

// The base of the record class T, which has a Type() and may have a static OnLoadAll() of its own.
template <class T>
class BaseDataOf : public BaseData {
public:
    static Records<T> data() { return Records<T>(data_); }
    static T* Find(int32_t id) {
        const bool inside = id >= 0 && !data_.IsNull() && id < data_.Length();
        return inside ? static_cast<T*>(data_[id].Get()) : nullptr;
    }
    static T& Get(int32_t id) {
        T* record = Find(id);
        return record ? *record : static_cast<T&>(T::Class().Replace(id));
    }

    static int32_t SearchID(const String& name) { return T::Class().SearchID(name); }
    static bool TryGetId(const String& name, int32_t& id) { return (id = SearchID(name)) != -1; }
    static int32_t GetId(const String& name) { return T::Class().GetId(name); }
    static int32_t GetId(const String& name, int32_t none) {
        return name.IsNullOrEmpty() ? none : GetId(name);
    }

    static void OnLoadAll() {}  // when all tables are there

    // Loads, saves and restores the records of T.
    static RecordClass& Class() {
        static RecordClass recordClass(T::Type(), data_, T::OnLoadAll, T::Links());
        return recordClass;
    }
    RecordClass& GetClass() const final { return T::Class(); }
    static std::vector<RecordClass::Link> Links() { return {}; }

private:
    static inline Array<Ref<BaseData>> data_;
};

}  // namespace tarnwick::velto::framework::data
