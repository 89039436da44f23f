// What the three containers of PropertyBase.h do. Only the source of each includes it.
#pragma once

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/stream/Property.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::util {

namespace detail {

inline constexpr int32_t kDeepest = 64;  // containers within containers; real data have one or two
// A new list grows as elements arrive, whatever its count claims.
inline constexpr int32_t kFirstElements = 256;

// Null counts as length 0, so Size and the stream show a missing list just like an empty one.
template <class E>
int32_t LengthOf(const Array<E>& list) {
    return list.IsNull() ? 0 : list.Length();
}

// A null list gives an empty span, so the loops in Write pass over it without a check of their
// own.
template <class E>
std::span<E> ElementsOf(const Array<E>& list) {
    return list.IsNull() ? std::span<E>() : list.Span();
}

// The list that ReadOne's results make.
template <class E, class ReadOne>
Array<E> NewList(int32_t count, ReadOne readOne) {
    // Refused before the cast below, where a negative count would turn into a huge size_t.
    if (count < 0) throw OverflowException(u"list of " + String::Of(count) + u" elements");
    std::vector<E> elements;
    // A count of 2,000,000 reserves room for 256 elements; the vector grows past that only as
    // readOne delivers them.
    elements.reserve(static_cast<size_t>(std::min(count, kFirstElements)));
    for (int32_t i = 0; i < count; i++)
        elements.push_back(readOne());
    return Array<E>::Of(elements);
}

// Loads count values from the stream into a list. A null list becomes a new one of exactly that
// length, while an existing one keeps its length and takes values only where it has a slot.
template <class E, class ReadPlain>
void MergeList(Array<E>& list, int32_t count, ReadPlain readPlain) {
    if (list.IsNull()) {
        // Assigned only once NewList returns, so a read that throws halfway leaves the list null.
        list = NewList<E>(count, [&] { return PropertySlot<E>::Of(readPlain()); });
        return;
    }
    for (int32_t i = 0; i < count; i++) {
        // Read even when the list has no slot for it, because the next kind starts right after the
        // last value. With 2 slots and a count of 3 the third value is read and dropped; with a
        // count of 1 the second slot keeps what it had.
        const auto value = readPlain();
        if (i < list.Length()) PropertySlot<E>::Load(list[i], value);
    }
}

template <class P, class E>
Array<P> PlainList(const Array<E>& list) {
    // Null stays null here instead of turning into an empty list.
    if (list.IsNull()) return nullptr;
    Array<P> plain(list.Length());
    std::transform(list.begin(), list.end(), plain.begin(), PropertySlot<E>::Plain);
    return plain;
}

// Texts of containers are never translated, so they don't go through WriteString and ReadString.
inline void WriteText(java::io::OutputStream& os, const String& text) {
    // Null has no form among these texts: ReadText refuses it as well, unlike ReadString, which
    // returns it.
    if (text.IsNull()) ThrowNullReference();
    const std::string utf8 = text.ToUtf8();
    StreamUtil::WriteBlock(os, std::span(reinterpret_cast<const uint8_t*>(utf8.data()), utf8.size()));
}

inline String ReadText(java::io::InputStream& stream) {
    const Bytes bytes = StreamUtil::ReadBlock(stream);
    if (bytes.IsNull()) ThrowNullReference();
    return StringUtil::GetString(bytes);
}

}  // namespace detail

template <class Self, class I, class L, class T>
int32_t PropertyList<Self, I, L, T>::Size(int32_t type) const {
    // The order has to match the values of the TYPE_ constants, because type is used as the index.
    const int32_t sizes[] = {detail::LengthOf(pros), detail::LengthOf(ints), detail::LengthOf(lngs),
                             detail::LengthOf(strs), detail::LengthOf(bins)};
    return type >= 0 && type < TYPE_END ? sizes[type] : 0;
}

template <class Self, class I, class L, class T>
Ref<Property> PropertyList<Self, I, L, T>::ToProperty() const {
    const auto plain = New<Property>();
    plain->ints = detail::PlainList<int32_t>(ints);
    plain->lngs = detail::PlainList<int64_t>(lngs);
    plain->strs = detail::PlainList<String>(strs);
    plain->bins = bins.Clone();
    if (!pros.IsNull()) plain->pros = Array<Ref<Property>>(pros.Length());
    for (int32_t i = 0; i < detail::LengthOf(pros); i++) {
        // Inner containers convert themselves by the same method, down to the innermost. A null
        // one is skipped, and its place in the new array stays as it was created.
        if (pros[i]) plain->pros[i] = pros[i]->ToProperty();
    }
    return plain;
}

// ---- Writing

template <class Self, class I, class L, class T>
Bytes PropertyList<Self, I, L, T>::ToByteArray() const {
    java::io::ByteArrayOutputStream os;
    ToByteArray(os);
    return os.ToByteArray();
}

template <class Self, class I, class L, class T>
void PropertyList<Self, I, L, T>::ToByteArray(java::io::OutputStream& os) const {
    // Merge reads this layout: the number of kinds, then for each kind its type, its count and its
    // elements. A null list is stored with count 0, so loading that into a null list makes an
    // empty one.
    StreamUtil::WriteInt(os, GetTypeNum());
    for (int32_t type = 0; type < GetTypeNum(); type++) {
        StreamUtil::WriteInt(os, type);
        StreamUtil::WriteInt(os, Size(type));
        Write(os, type);
    }
}

template <class Self, class I, class L, class T>
void PropertyList<Self, I, L, T>::Write(java::io::OutputStream& os, int32_t type) const {
    switch (type) {
        case TYPE_PRO:
            for (const Ref<Self>& pro : detail::ElementsOf(pros)) {
                // The length goes in front of the block, so the inner container is written to a
                // buffer first and copied once its size is known.
                java::io::ByteArrayOutputStream nested;
                pro->ToByteArray(nested);
                StreamUtil::WriteBlock(os, nested.View());
            }
            break;
        case TYPE_INT:
            for (const I& value : detail::ElementsOf(ints))
                StreamUtil::WriteInt(os, PropertySlot<I>::Plain(value));
            break;
        case TYPE_LNG:
            for (const L& value : detail::ElementsOf(lngs))
                StreamUtil::WriteLong(os, PropertySlot<L>::Plain(value));
            break;
        case TYPE_STR:
            for (const T& text : detail::ElementsOf(strs))
                detail::WriteText(os, PropertySlot<T>::Plain(text));
            break;
        case TYPE_BIN:
            for (const Bytes& block : detail::ElementsOf(bins))
                StreamUtil::WriteBlock(os, block);
            break;
    }
}

// ---- Loading

template <class Self, class I, class L, class T>
void PropertyList<Self, I, L, T>::Load(const Bytes& data) {
    java::io::ByteArrayInputStream stream(data);
    Load(stream);
}

template <class Self, class I, class L, class T>
void PropertyList<Self, I, L, T>::Load_iOS_OLD(const Bytes& data) {
    java::io::ByteArrayInputStream stream(data);
    Load_iOS_OLD(stream);
}

template <class Self, class I, class L, class T>
void PropertyList<Self, I, L, T>::Merge(java::io::InputStream& stream, Source source) {
    // Each level of nesting adds 1 to Depth, so damaged data can't drive the recursion until the
    // stack runs out. A Depth of 64 still passes, 65 throws.
    if (source.Depth > detail::kDeepest) throw FormatException(u"containers within containers without end");
    const int32_t kinds = StreamUtil::ReadInt(stream);
    for (int32_t i = 0; i < kinds; i++) {
        // Old data may end before all the kinds they announce; the lists not reached then keep
        // what they had.
        if (source.Old && stream.Available() < 1) return;
        const int32_t type = StreamUtil::ReadInt(stream);
        const int32_t count = StreamUtil::ReadInt(stream);
        MergeKind(stream, type, count, source);
    }
}

template <class Self, class I, class L, class T>
void PropertyList<Self, I, L, T>::MergeKind(java::io::InputStream& stream, int32_t type, int32_t count,
                                            Source source) {
    // A new kind needs a case here as well as in Write and Size. A type without a case takes
    // nothing from the stream, so its elements would be read as the next header.
    switch (type) {
        case TYPE_PRO:
            MergeNested(stream, count, source);
            break;
        case TYPE_INT:
            detail::MergeList(ints, count, [&] { return StreamUtil::ReadInt(stream); });
            break;
        case TYPE_LNG:
            detail::MergeList(lngs, count, [&] { return StreamUtil::ReadLong(stream); });
            break;
        case TYPE_STR:
            detail::MergeList(strs, count, [&] { return detail::ReadText(stream); });
            break;
        case TYPE_BIN:
            detail::MergeList(bins, count, [&] { return StreamUtil::ReadBlock(stream); });
            break;
    }
}

template <class Self, class I, class L, class T>
void PropertyList<Self, I, L, T>::MergeNested(java::io::InputStream& stream, int32_t count, Source source) {
    if (pros.IsNull()) {
        pros = detail::NewList<Ref<Self>>(count, [&] { return Merged(nullptr, stream, source.Depth + 1); });
        return;
    }
    for (int32_t i = 0; i < count; i++) {
        if (i >= pros.Length() && (Self::DropsSurplus || source.Old)) {
            // The block is read only to move the stream past it; the container made from it is
            // dropped.
            Merged(nullptr, stream, source.Depth + 1);
        } else {
            Ref<Self>& place = pros[i];
            // The slot is assigned after the block has been merged, so a block that throws leaves
            // the old reference in place.
            place = Merged(place, stream, source.Depth + 1);
        }
    }
}

// A copy of the container that is there, with the next block merged into it.
template <class Self, class I, class L, class T>
Ref<Self> PropertyList<Self, I, L, T>::Merged(const Ref<Self>& present, java::io::InputStream& stream,
                                              int32_t depth) {
    const auto merged = ElementOf<Ref<Self>>(present);
    // The inner container sees only its own block. However much of it is read, the outer stream
    // stands at the start of the next one.
    java::io::ByteArrayInputStream block(StreamUtil::ReadBlock(stream));
    // Only Depth is handed down; Old keeps its default in nested containers.
    merged->Merge(block, {.Depth = depth});
    return merged;
}

extern template class PropertyList<Property, int32_t, int64_t, String>;  // into which the others convert

}  // namespace tarnwick::velto::teskel::util
