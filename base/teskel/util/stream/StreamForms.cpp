// The part of StreamUtil that writes and reads values by their TypeInfo: arrays, and fields of records.
#include <algorithm>

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::util {

// The forms a value can take in a stream. A type is an array, or plain if PlainOf knows its kind,
// or composite if Holds accepts it, and otherwise has no form. Writers and readers have to make
// this choice alike, because the stream doesn't say which form was used.
struct StreamUtil::Forms {
    // Numbers and texts, several in a row as they lie in an array.
    struct Plain {
        int32_t Shortest;  // how many bytes one takes in a stream at least
        void (*Write)(OutputStream& os, const void* first, int32_t count);
        void (*Read)(InputStream& stream, void* first, int32_t count);
    };

    template <class T>
    static void WritePlain(OutputStream& os, const void* first, int32_t count) {
        for (const T& value : std::span(static_cast<const T*>(first), static_cast<size_t>(count))) {
            if constexpr (std::is_same_v<T, String>) {
                WriteString(os, value);
            } else if constexpr (std::is_same_v<T, bool>) {
                WriteBoolean(os, value);
            } else {
                Put(os, value);
            }
        }
    }
    template <class T>
    static void ReadPlain(InputStream& stream, void* first, int32_t count) {
        for (T& value : std::span(static_cast<T*>(first), static_cast<size_t>(count))) {
            if constexpr (std::is_same_v<T, String>) {
                value = ReadString(stream);
            } else if constexpr (std::is_same_v<T, bool>) {
                value = ReadBoolean(stream);
            } else {
                value = Take<T>(stream);
            }
        }
    }
    // A String takes at least 4 bytes, its length field, even when it is null or empty; the others
    // take their own size.
    template <class T>
    static constexpr Plain kPlain{std::is_same_v<T, String> ? 4 : sizeof(T), WritePlain<T>, ReadPlain<T>};

    // Null for types that are more than a number or a text.
    static const Plain* PlainOf(const TypeInfo& type) {
        // Indexed by TypeKind, so a new kind needs its entry at the same position. The assertion
        // below checks only the number of entries, not their order. Enums travel as int32_t.
        static constexpr const Plain* kForms[] = {
            &kPlain<bool>,    &kPlain<int8_t>,   &kPlain<uint8_t>, &kPlain<int16_t>,  &kPlain<uint16_t>,
            &kPlain<int32_t>, &kPlain<uint32_t>, &kPlain<int64_t>, &kPlain<uint64_t>, &kPlain<float>,
            &kPlain<double>,  &kPlain<String>,   &kPlain<int32_t>};  // in the order of TypeKind, Enum last
        static_assert(std::size(kForms) == static_cast<size_t>(TypeKind::Enum) + 1);
        const auto kind = static_cast<size_t>(type.Kind);
        return kind < std::size(kForms) ? kForms[kind] : nullptr;
    }

    // ---- What is neither plain nor an array: value types and holders know their own form, objects write
    //      themselves.

    static bool Holds(const TypeInfo& type) { return type.Write || type.Serializable; }

    // Puts a presence flag before types that have their own Write, except Bare ones, which start
    // directly with their content. Changing Bare for a type therefore changes its stored form.
    static void WriteComposite(OutputStream& os, const void* at, const TypeInfo& type) {
        if (type.Write) {
            if (!type.Bare) WriteBoolean(os, true);
            type.Write(at, os);
        } else {
            const Ref<Object> object = type.GetObject(at);
            // The cast gives a null pointer for a null reference and also for an object that isn't
            // ISerializable, so WriteObject gets the same argument for both.
            WriteObject(os, dynamic_cast<const ISerializable*>(object.Get()));
        }
    }

    static void ReadComposite(InputStream& stream, void* at, const TypeInfo& type) {
        const bool present = type.Bare || ReadBoolean(stream);
        // An absent value is reset, so that a place in use before doesn't keep its former value.
        if (type.Read) return present ? type.Read(at, stream) : type.Reset(at);
        if (!present) return type.SetObject(at, nullptr);
        if (!type.Create) throw InvalidOperationException(u"no object can be made of " + type.FullName);
        const Ref<Object> object = type.Create();
        dynamic_cast<ISerializable&>(*object).Deserialize(stream);
        // Set only after Deserialize has returned, so a failure leaves the reference at this place
        // unchanged.
        type.SetObject(at, object);
    }

    // Damaged data must not make an array that is larger than what follows could fill.
    static void CheckCount(InputStream& stream, int64_t count, const TypeInfo& element, int32_t lengthBytes) {
        if (count < 0 || count > INT32_MAX) throw OverflowException(u"array length " + String::Of(count));
        const Plain* plain = PlainOf(element);
        // The least an element can take: its plain size, the count field of an inner array, or 1
        // byte for a composite. For 1000 int32_t elements that is 4000 bytes, so with 400
        // available the count is refused. The product is made in 64 bits, where the largest count
        // times 8 still fits.
        const int64_t shortest = plain ? plain->Shortest : element.Kind == TypeKind::Array ? lengthBytes : 1;
        const int32_t available = stream.Available();
        if (count * shortest > available) {
            java::io::ThrowEndOfData(static_cast<size_t>(count * shortest), static_cast<size_t>(available));
        }
    }
};

// ---- Arrays

namespace {

// How a count is stored in so many bytes. The limit itself is refused too.
struct CountForm {
    int32_t Bytes;
    int64_t Limit;
    void (*Write)(java::io::OutputStream& os, int32_t count);
    int64_t (*Read)(java::io::InputStream& stream);
};

const CountForm& CountOf(int32_t lengthBytes) {
    using In = java::io::InputStream;
    using Out = java::io::OutputStream;
    static constexpr CountForm kForms[] = {
        {1, INT8_MAX, [](Out& os, int32_t count) { StreamUtil::WriteByte(os, count); },
         [](In& stream) { return int64_t{StreamUtil::ReadByte(stream)}; }},
        {2, INT16_MAX, [](Out& os, int32_t count) { StreamUtil::WriteShort(os, count); },
         [](In& stream) { return int64_t{StreamUtil::ReadShort(stream)}; }},
        {8, INT64_MAX, [](Out& os, int32_t count) { StreamUtil::WriteLong(os, count); },
         [](In& stream) { return StreamUtil::ReadLong(stream); }},
        {4, INT32_MAX, [](Out& os, int32_t count) { StreamUtil::WriteInt(os, count); },
         [](In& stream) { return int64_t{StreamUtil::ReadInt(stream)}; }}};
    // A width of 4 isn't searched for but gets the last form, and so does an odd one such as 3.
    // The width isn't stored, so reader and writer must be given the same.
    return *std::find_if(std::begin(kForms), std::end(kForms) - 1,  // the last one serves any other width
                         [=](const CountForm& form) { return form.Bytes == lengthBytes; });
}

[[noreturn]] void ThrowUnsupported(const String& operation, const TypeInfo& type) {
    throw ArgumentException(u"StreamUtil." + operation + u" : unsupported by " + type.FullName);
}

}  // namespace

void StreamUtil::WriteArray(OutputStream& os, const void* array, const TypeInfo& type, int32_t lengthBytes) {
    const TypeInfo& element = *type.Element;
    const int32_t count = type.Elements->Length(array);
    const CountForm& form = CountOf(lengthBytes);
    // With 1 byte the limit is 127, so 126 elements are the most. A null array has length -1,
    // passes this test and is stored as that number alone.
    if (count >= form.Limit) {
        throw ArgumentException(u"StreamUtil.WriteArray : out of range " + String::Of(count) + u" >= " +
                                String::Of(form.Limit));
    }
    form.Write(os, count);
    if (count < 0) return;
    const Forms::Plain* plain = Forms::PlainOf(element);
    // Checked before the loop, so even an empty array of such elements is refused; only a null one
    // has returned by now.
    if (!plain && element.Kind != TypeKind::Array && !Forms::Holds(element))
        ThrowUnsupported(u"WriteArray", element);
    // Plain elements go out in one call from the address of the first, which exists only if count
    // is above 0.
    if (plain && count > 0) return plain->Write(os, type.Elements->At(array, 0), count);
    for (int32_t i = 0; i < count; i++) {
        const void* at = type.Elements->At(array, i);
        if (element.Kind == TypeKind::Array) {
            // Inner arrays use the same width for their counts. A null inner array is just a count
            // of -1, without a flag.
            WriteArray(os, at, element, lengthBytes);
        } else {
            Forms::WriteComposite(os, at, element);
        }
    }
}

void StreamUtil::ReadArray(InputStream& stream, void* array, const TypeInfo& type, int32_t lengthBytes) {
    const TypeInfo& element = *type.Element;
    const CountForm& form = CountOf(lengthBytes);
    const int64_t count = form.Read(stream);
    // Only -1 means null; CheckCount refuses the other negative counts.
    if (count == -1) return type.Elements->Renew(array, -1);
    const Forms::Plain* plain = Forms::PlainOf(element);
    if (!plain && element.Kind != TypeKind::Array && !Forms::Holds(element))
        ThrowUnsupported(u"ReadArray", element);
    // Comes before Renew, so that a false count is refused before the array gets that length. It
    // also ensures that the count fits the int32_t below.
    Forms::CheckCount(stream, count, element, form.Bytes);
    type.Elements->Renew(array, static_cast<int32_t>(count));
    if (plain && count > 0)
        return plain->Read(stream, type.Elements->At(array, 0), static_cast<int32_t>(count));
    for (int32_t i = 0; i < count; i++) {
        void* at = type.Elements->At(array, i);
        if (element.Kind == TypeKind::Array) {
            ReadArray(stream, at, element, lengthBytes);
        } else {
            Forms::ReadComposite(stream, at, element);
        }
    }
}

void StreamUtil::WriteDoubleIntArray(OutputStream& os, const Array<Array<int32_t>>& data) {
    // The flag is true for null, the reverse of the presence flag that WriteAt puts before an
    // array.
    WriteBoolean(os, data.IsNull());
    if (data.IsNull()) return;
    WriteInt(os, data.Length());
    for (const Array<int32_t>& row : data) {
        WriteInt(os, row.Length());
        for (const int32_t value : row)
            WriteInt(os, value);
    }
}

// ---- One value

bool StreamUtil::WriteObject(OutputStream& os, const Value& value, const TypeInfo& type) {
    const std::shared_ptr<void> place = type.MakePlace();
    // A None value for an array leaves the place as MakePlace made it; for other types it is
    // passed to Set.
    if (!value.IsNone() || type.Kind != TypeKind::Array) type.Set(place.get(), value);
    return WriteAt(os, place.get(), type);
}

Value StreamUtil::ReadObject(InputStream& stream, const TypeInfo& type) {
    const std::shared_ptr<void> place = type.MakePlace();
    ReadAt(stream, place.get(), type);
    // A null array comes back as an empty Value, not as a Value that holds a null array.
    if (type.Kind == TypeKind::Array && type.Elements->Length(place.get()) < 0) return {};
    return type.Get(place.get());
}

// Writes the value at an address. A type without a form gives false and leaves the stream
// untouched, whereas ReadAt throws for it.
bool StreamUtil::WriteAt(OutputStream& os, const void* at, const TypeInfo& type) {
    if (type.Kind == TypeKind::Array) {
        const bool present = type.Elements->Length(at) >= 0;
        WriteBoolean(os, present);
        // An int32_t array of 7 and 8 becomes a true flag, the count 2, then 7 and 8; a null one
        // is just a false flag. The width 4 has to agree with ReadAt.
        if (present) WriteArray(os, at, type, 4);
    } else if (const Forms::Plain* plain = Forms::PlainOf(type)) {
        plain->Write(os, at, 1);
    } else if (Forms::Holds(type)) {
        Forms::WriteComposite(os, at, type);
    } else {
        return false;
    }
    return true;
}

void StreamUtil::ReadAt(InputStream& stream, void* at, const TypeInfo& type) {
    if (type.Kind == TypeKind::Array) {
        if (ReadBoolean(stream)) {
            ReadArray(stream, at, type, 4);
        } else {
            type.Elements->Renew(at, -1);
        }
    } else if (const Forms::Plain* plain = Forms::PlainOf(type)) {
        plain->Read(stream, at, 1);
    } else if (Forms::Holds(type)) {
        Forms::ReadComposite(stream, at, type);
    } else {
        ThrowUnsupported(u"ReadArray", type);
    }
}

}  // namespace tarnwick::velto::teskel::util
