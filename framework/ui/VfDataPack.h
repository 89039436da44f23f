// Something of the game with a count and arguments: a record of the content, any other object, or a number.
// Rewards, stock and the rows of lists travel as packs. In a save a record is named by its id, and every
// other object is stored once, in a pool that all packs of that save share.
//
//     const Ref<DataPack> prize = DataPack::Make(ItemData::Get(id), 3);
//     if (const Ref<ItemData> item = prize->Get<ItemData>()) …
//
// Packs are always held by a Ref. For the UI thread.
#pragma once

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto::framework::data {
class BaseData;
}

namespace tarnwick::velto::framework::ui {

class VfDataPack : public Object, public teskel::util::ISerializable {
public:
    // What a pack can be made of, with the type under which it is stored.
    struct Content {
        Content(const TypeInfo* type, Ref<Object> data) : Type(type), Data(std::move(data)) {}
        Content(const TypeInfo& type, const Value& value);  // what is no object goes into a box of its own
        Content(int32_t value) : Content(TypeOf<int32_t>(), value) {}
        Content(data::BaseData& record);
        template <class T>
        Content(const Ref<T>& object) : Content(&T::Type(), object) {}

        const TypeInfo* Type;
        Ref<Object> Data;
    };

    // A pack of this record, of the game's own class; null without a record.
    static Ref<VfDataPack> From(data::BaseData* record);
    // The arrays are shared, not copied.
    virtual void Init(const Content& content, int32_t num, const Array<int32_t>& argi = nullptr,
                      const Array<String>& args = nullptr, int64_t sort = 0);
    virtual Ref<VfDataPack> ClonePack() const { return nullptr; }

    virtual int32_t Num() const { return num_; }
    virtual void PutNum(int32_t num) { num_ = num; }
    virtual String Name() const = 0;

    // The object as a Ref<T>, or the plain value; null or 0 when the pack holds something else.
    template <class T>
    auto Get() const {
        if constexpr (std::is_base_of_v<Object, T>) {
            return As<T>(Data);
        } else {
            const Value value = Unboxed(Data);
            return value.Is<T>() ? value.As<T>() : T();
        }
    }
    bool operator==(int32_t value) const { return DataType == &TypeOf<int32_t>() && Get<int32_t>() == value; }
    // The very same thing, not an equal one: two numbers are the same only in a pack and its clones.
    bool HoldsTheSame(const VfDataPack& other) const {
        return DataType == other.DataType && Data == other.Data;
    }

    // ---- The save

    void Serialize(java::io::OutputStream& stream) const override;
    // A record is there only when the whole load has ended, and not at all when the content has lost it.
    void Deserialize(java::io::InputStream& stream) override;

    // These surround all blocks of one save or load. The pool names its types through the text table, which
    // must therefore be written after it and read before it.
    static void BeginSerialize();
    static Bytes EndSerialize();
    static void BeginDeserialize(const Bytes& bytes);
    static void EndDeserialize() {}

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    const TypeInfo* DataType = nullptr;  // null in an empty pack
    Ref<Object> Data;
    Array<int32_t> Argi;
    Array<String> Args;
    int64_t Sort = 0;  // not saved

protected:
    static constexpr int32_t kNoId = -1;

    // For objects other than records that the game can find again by a number of 0 or more.
    virtual int32_t DataToId(const TypeInfo& type, const Ref<Object>& data) const = 0;
    virtual Ref<Object> DataFromId(const TypeInfo& type, int32_t id) const = 0;

    void CopyTo(VfDataPack& clone) const;

private:
    struct SerializeObject;

    static Value Unboxed(const Ref<Object>& data);
    void WriteData(java::io::OutputStream& stream) const;
    void ReadData(java::io::InputStream& stream);
    void FindData();

    int32_t num_ = 0;
    int32_t storedId_ = kNoId;  // by which the data were to be found after the last load
};

// The base of the game's class of packs, P.
template <class P>
class VfDataPackOf : public VfDataPack {
public:
    static Ref<P> Make(const Content& content, int32_t num = 1, const Array<int32_t>& argi = nullptr,
                       const Array<String>& args = nullptr, int64_t sort = 0) {
        const Ref<P> pack = New<P>();
        pack->Init(content, num, argi, args, sort);
        return pack;
    }

    // With the same data, and arguments of its own.
    Ref<P> Clone() const {
        const Ref<P> clone = New<P>();
        CopyTo(*clone);
        return clone;
    }
    Ref<VfDataPack> ClonePack() const final { return Clone(); }

    Ref<P> SetNum(int32_t num) {
        PutNum(num);
        return Self();
    }
    Ref<P> SetArgi(const Array<int32_t>& argi) {
        Argi = argi.Clone();
        return Self();
    }
    Ref<P> SetArgs(const Array<String>& args) {
        Args = args.Clone();
        return Self();
    }
    Ref<P> SetSort(int64_t sort) {
        Sort = sort;
        return Self();
    }

private:
    Ref<P> Self() { return RefTo(static_cast<P*>(this)); }
};

}  // namespace tarnwick::velto::framework::ui
