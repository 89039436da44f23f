// Containers of five lists: nested containers, integers, 64-bit integers, texts and blocks of bytes. Every
// save begins with one. Property holds plain values; XProperty (the save slots) and SecureProperty (the
// records of the online services) keep them masked. All three have the same byte form.
//
// Loading merges that form into the lists that are there, by position: a list keeps its length, and what the
// data don't reach keeps its value. So the save of an older game leaves newer slots at their defaults.
#pragma once

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick {

namespace java::io {
class InputStream;
class OutputStream;
}  // namespace java::io

namespace velto::teskel::util {

class Property;

class PropertyBase : public Object {
public:
    // The kinds of values, in stored order.
    static constexpr int32_t TYPE_PRO = 0;  // nested containers
    static constexpr int32_t TYPE_INT = 1;
    static constexpr int32_t TYPE_LNG = 2;
    static constexpr int32_t TYPE_STR = 3;
    static constexpr int32_t TYPE_BIN = 4;
    static constexpr int32_t TYPE_END = 5;

    static int32_t GetTypeNum() { return TYPE_END; }
    static String GetTypeTag(int32_t type);  // "pro", "int", "lng", "str", "bin"; null for other numbers

    virtual Bytes ToByteArray() const = 0;
    virtual Ref<Property> ToProperty() const = 0;

    void DisposeBin();  // empties every block; the list keeps its length

    Array<Bytes> bins;  // blocks may be null
};

// How a list keeps a plain value: as itself or in a holder that converts both ways.
template <class E>
struct PropertySlot {
    static E Of(const auto& value) { return E(value); }
    static const E& Plain(const E& element) { return element; }
    static void Load(E& element, const auto& value) { element = value; }
};

template <class Self, class Int, class Long, class Text>
class PropertyList : public PropertyBase {
public:
    // A list may be null, which counts as empty. Its texts and containers must be there when it is written.
    Array<Ref<Self>> pros;
    Array<Int> ints;
    Array<Long> lngs;
    Array<Text> strs;

    PropertyList() = default;
    // Any of the lists, as SetData takes them; the others are missing.
    template <class... E>
    requires(sizeof...(E) > 0) explicit PropertyList(const Array<E>&... data) { (SetData(data), ...); }
    PropertyList(const PropertyList& other) : PropertyBase() { CopyOf(other); }
    PropertyList& operator=(const PropertyList& other) {
        if (this != &other) CopyOf(other);
        return *this;
    }

    // Installs a copy of the data, plain values or holders, as the list of their kind; null for null. Nested
    // containers and blocks are copied too; for a missing container there is an empty one.
    template <class E>
    void SetData(Array<E> data) {  // a handle of its own, for it may be the very list that is replaced
        auto& list = ListOf<E>();
        list = nullptr;
        if (data.IsNull()) return;
        using Element = typename std::remove_reference_t<decltype(list)>::Element;
        Array<Element> copy(data.Length());
        std::transform(data.begin(), data.end(), copy.begin(), ElementOf<Element, E>);
        list = copy;
    }

    int32_t Size(int32_t type) const;  // 0 for a missing list and an unknown kind

    // The plain values. Blocks are shared, and a missing container stays missing.
    Ref<Property> ToProperty() const override;
    Bytes ToByteArray() const override;
    void ToByteArray(java::io::OutputStream& os) const;
    void Load(const Bytes& data);
    void Load(java::io::InputStream& stream) { Merge(stream, {}); }

    // The elements of one kind alone, without the kind and their count.
    void Write(java::io::OutputStream& os, int32_t type) const;
    void Read(java::io::InputStream& stream, int32_t type, int32_t size) {
        MergeKind(stream, type, size, {});
    }

protected:
    template <class Other>
    void CopyOf(const Other& other) {
        SetData(other.ints);
        SetData(other.lngs);
        SetData(other.strs);
        SetData(other.bins);
        SetData(other.pros);
    }

    // Data of an older release may have fewer kinds than they say.
    void Load_iOS_OLD(const Bytes& data);
    void Load_iOS_OLD(java::io::InputStream& stream) { Merge(stream, {.Old = true}); }
    void Read_iOS_OLD(java::io::InputStream& stream, int32_t type, int32_t size) {
        MergeKind(stream, type, size, {.Old = true});
    }

private:
    struct Source {
        bool Old = false;
        int32_t Depth = 0;
    };

    template <class E>
    auto& ListOf() {
        if constexpr (std::is_same_v<E, int32_t> || std::is_same_v<E, Int>) {
            return ints;
        } else if constexpr (std::is_same_v<E, int64_t> || std::is_same_v<E, Long>) {
            return lngs;
        } else if constexpr (std::is_same_v<E, String> || std::is_same_v<E, Text>) {
            return strs;
        } else if constexpr (std::is_same_v<E, Bytes>) {
            return bins;
        } else {
            return pros;
        }
    }
    template <class E, class From>
    static E ElementOf(const From& value) {
        if constexpr (std::is_same_v<E, Ref<Self>>) {
            const auto copy = New<Self>();
            if (value) copy->CopyOf(*value);
            return copy;
        } else if constexpr (std::is_same_v<E, Bytes>) {
            return value.Clone();
        } else {
            return PropertySlot<E>::Of(value);
        }
    }

    void Merge(java::io::InputStream& stream, Source source);
    void MergeKind(java::io::InputStream& stream, int32_t type, int32_t count, Source source);
    void MergeNested(java::io::InputStream& stream, int32_t count, Source source);
    static Ref<Self> Merged(const Ref<Self>& present, java::io::InputStream& stream, int32_t depth);
};

}  // namespace velto::teskel::util
}  // namespace tarnwick
