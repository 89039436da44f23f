// A table with one slot for each value of an enumeration, reached by the value or by its number. Numbers that
// the enumeration skips have slots too, negative ones have none.
//
//     EnumInts<Exam> best;
//     best[Exam::Service] = 80;
//
// EnumInts and EnumStrs write themselves into records. A table that was stored when the enumeration had fewer
// values leaves the newer slots as they are.
#pragma once

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::util {

template <class Key, class T>
class EnumArray {
public:
    static int32_t GetLength() { return EnumOf(Key{}).Largest() + 1; }

    EnumArray() : ary_(GetLength()) {}
    // As many values as there are slots; missing ones leave theirs empty.
    explicit EnumArray(const Array<T>& values) : EnumArray() {
        std::copy_n(values.begin(), std::min(Length(), values.Length()), ary_.begin());
    }
    // The caller's own array becomes the slots, whatever its length.
    static EnumArray Adopt(const Array<T>& values) {
        EnumArray table;
        table.ary_ = values;
        return table;
    }
    // A copy has the enumeration's slots again: an adopted array with more is an error.
    EnumArray(const EnumArray& other) : EnumArray() {
        for (int32_t i = 0; i < other.Length(); i++)
            ary_[i] = other[i];
    }
    EnumArray(EnumArray&&) = default;
    EnumArray& operator=(EnumArray other) {
        ary_ = std::move(other.ary_);
        return *this;
    }

    EnumArray Clone() const { return *this; }

    T& operator[](int32_t index) { return ary_[index]; }
    const T& operator[](int32_t index) const { return ary_[index]; }
    T& operator[](Key key) { return ary_[GetIndex(key)]; }
    const T& operator[](Key key) const { return ary_[GetIndex(key)]; }
    int32_t Length() const { return ary_.Length(); }
    int32_t Count() const { return Length(); }
    T* begin() const { return ary_.begin(); }
    T* end() const { return ary_.end(); }

    void CopyTo(const Array<T>& array, int32_t index) const {
        std::copy(begin(), end(), array.Span(index, Length()).begin());
    }
    void Clear() { Init(T()); }
    void Init(const T& value) { std::fill(begin(), end(), value); }
    const Array<T>& ToArray() const { return ary_; }  // the slots themselves

    void Serialize(java::io::OutputStream& stream) const { StreamUtil::WriteArray(stream, ary_); }
    void Deserialize(java::io::InputStream& stream) {
        const int32_t count = StreamUtil::ReadInt(stream);
        for (int32_t i = 0; i < count; i++) {
            T value = StreamUtil::ReadTyped<T>(stream);
            if (i < Length()) ary_[i] = std::move(value);
        }
    }

private:
    static int32_t GetIndex(Key key) {
        static_assert(sizeof(Key) == sizeof(int32_t));
        return static_cast<int32_t>(key);
    }

    Array<T> ary_;
};

template <class Key>
using EnumInts = EnumArray<Key, int32_t>;
template <class Key>
using EnumStrs = EnumArray<Key, String>;

}  // namespace tarnwick::velto::teskel::util
