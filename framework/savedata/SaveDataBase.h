// A save record: numbers, texts and blocks that outlive the run, each known by its place among its kind.
// There are two, the system record (VfSystemData) and that of an airport (VfSaveData); the game derives its
// own from them and gives every slot a name. VfSaveManager makes, loads and stores them.
#pragma once

#include <vector>

#include "base/teskel/secure/XProperty.h"

namespace tarnwick::velto::framework::savedata {

// The slots of a record class with their first values. Each call adds one and returns its place, which is
// part of the stored form: slots are only ever added at the end.
class SlotList {
public:
    int32_t Int(int32_t value);
    int32_t Long(int64_t value);
    int32_t String(const tarnwick::String& text);
    int32_t Binary() { return bins_++; }  // an empty block

private:
    friend class SaveDataBase;

    std::vector<int32_t> ints_;
    std::vector<int64_t> lngs_;
    std::vector<tarnwick::String> strs_;
    int32_t bins_ = 0;
};

class SaveDataBase : public Object {
public:
    using InputStream = java::io::InputStream;
    using OutputStream = java::io::OutputStream;

    // ---- The slots. Code that knows a slot's name reads and writes the elements in place.
    const Array<teskel::secure::XInt>& ints() const { return property_.ints; }
    const Array<teskel::secure::XLong>& lngs() const { return property_.lngs; }
    const Array<teskel::secure::XString>& strs() const { return property_.strs; }
    const Array<Bytes>& bins() const { return property_.bins; }
    // Blocks of the framework: one for each SYSBIN_ constant of the record class.
    const Array<Bytes>& sysBins() const { return sysBins_; }

    // Replaces the slots of one kind by a copy of the values, plain or masked; null leaves none.
    template <class T>
    void SetData(const Array<T>& values) {
        property_.SetData(values);
    }
    void DisposeBin() { property_.DisposeBin(); }  // empties every block

    // ---- The stored form: the slots, then everything else
    Bytes Save();
    // Slots that are not stored keep their first value, stored ones that don't exist any more are dropped.
    void Load(const Bytes& data);
    void Serialize(OutputStream& stream);
    void Deserialize(InputStream& stream);

    // The two halves of the stored form, for a writer that works while the game goes on. The copy shares the
    // blocks, which are replaced as a whole and never changed.
    Ref<teskel::util::Property> CopySlots() const { return property_.ToProperty(); }
    void SerializeRest(OutputStream& stream);

protected:
    SaveDataBase(const SlotList& slots, int32_t sysBins);

    // What follows the slots: the framework's part, then the game's.
    virtual void OnInnerSerialize(OutputStream&) {}
    virtual void OnInnerDeserialize(InputStream&) {}
    virtual void OnSerialize(OutputStream&) {}
    virtual void OnDeserialize(InputStream&) {}

    void WriteSysBins(OutputStream& stream) const;
    void ReadSysBins(InputStream& stream);

private:
    teskel::secure::XProperty property_;
    Array<Bytes> sysBins_;
};

}  // namespace tarnwick::velto::framework::savedata
