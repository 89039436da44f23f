// The binary serializer: every save, content table, map and server reply is a sequence of its forms, written
// by an owner's Serialize and read back in the same order by its Deserialize. There are no names and no type
// tags between the values, and every number has its most significant byte first unless its operation says LE.
//
// Whatever reads raises java::io::EOFException when the data end too early.
#pragma once

#include <bit>
#include <concepts>
#include <functional>
#include <utility>

#include "base/TypeInfo.h"
#include "base/java/io/InputStream.h"
#include "base/java/io/OutputStream.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto::teskel {

namespace m3d4::util3d {
class Vector3D;
}

namespace type {
template <class T>
class ValueType;
struct Point;
struct PointF;
struct Location;
struct Size;
struct SizeF;
struct Rect;
struct RectF;
struct Circle;
struct CircleF;
struct Cylinder;
struct CylinderF;
class FixedFloat;
}  // namespace type

namespace util {

class SecureString;

class StreamUtil {
    using InputStream = java::io::InputStream;
    using OutputStream = java::io::OutputStream;

public:
    // ---- Numbers. Signed and unsigned values have the same bytes.

    static void WriteByte(OutputStream& os, int32_t value) { os.Write(value); }
    static void WriteByte(OutputStream& os, uint32_t value) { os.Write(static_cast<int32_t>(value)); }
    static void WriteShort(OutputStream& os, int32_t value) { Put(os, static_cast<uint16_t>(value)); }
    static void WriteShort(OutputStream& os, uint32_t value) { Put(os, static_cast<uint16_t>(value)); }
    static void WriteInt(OutputStream& os, int32_t value) { Put(os, value); }
    static void WriteInt(OutputStream& os, uint32_t value) { Put(os, value); }
    static void WriteLong(OutputStream& os, int64_t value) { Put(os, value); }
    static void WriteFloat(OutputStream& os, float value) { Put(os, value); }
    static void WriteDouble(OutputStream& os, double value) { Put(os, value); }
    static void WriteBoolean(OutputStream& os, bool value) { os.Write(value ? 1 : 0); }

    static int8_t ReadByte(InputStream& stream) { return Take<int8_t>(stream); }
    static uint8_t ReadUnsignedByte(InputStream& stream) { return Take<uint8_t>(stream); }
    static int16_t ReadShort(InputStream& stream) { return Take<int16_t>(stream); }
    static uint16_t ReadUnsignedShort(InputStream& stream) { return Take<uint16_t>(stream); }
    static int32_t ReadInt(InputStream& stream) { return Take<int32_t>(stream); }
    static uint32_t ReadUnsignedInt(InputStream& stream) { return Take<uint32_t>(stream); }
    static int64_t ReadLong(InputStream& stream) { return Take<int64_t>(stream); }
    static uint64_t ReadUnsignedLong(InputStream& stream) { return Take<uint64_t>(stream); }
    static float ReadFloat(InputStream& stream) { return Take<float>(stream); }
    static double ReadDouble(InputStream& stream) { return Take<double>(stream); }
    static bool ReadBoolean(InputStream& stream) { return Take<uint8_t>(stream) == 1; }  // true only for 1

    static int16_t ReadShortLE(InputStream& stream) { return Swap(ReadShort(stream)); }
    static int32_t ReadIntLE(InputStream& stream) { return Swap(ReadInt(stream)); }
    static int64_t ReadLongLE(InputStream& stream) { return Swap(ReadLong(stream)); }
    // Floats of an older save format, stored as ten-thousandths.
    static float ReadFloat_iOS_OLD(InputStream& stream) {
        return static_cast<float>(ReadInt(stream)) / 10000.0f;
    }

    // How many entries follow, each at least `bytesEach` long. More than the stream can hold are an error.
    static int32_t ReadCount(InputStream& stream, int32_t bytesEach);

    // ---- Texts and blocks of bytes: a 32-bit length, -1 for null, then the bytes. Texts are UTF-8.

    static void WriteString(OutputStream& os, const String& text);
    template <std::same_as<SecureString> S>
    static void WriteString(OutputStream& os, const Ref<S>& text) {
        WriteString(os, S::ToString(text));
    }
    static String ReadString(InputStream& stream);

    // With `size` the length comes first; without it `data` must not be null.
    static void Write(OutputStream& os, const Bytes& data, bool size = false);
    // With `size` the length comes first; without it everything up to the end.
    static Bytes Read(InputStream& stream, bool size = false);
    // Exactly `size` bytes; null for -1.
    static Bytes Read(InputStream& stream, int32_t size);
    // Exactly `size` bytes into the beginning of `buffer`, which is returned; null for -1.
    static Bytes Read(InputStream& stream, const Bytes& buffer, int32_t size);
    // With the length first.
    static void WriteBlock(OutputStream& os, const Bytes& data) { Write(os, data, true); }
    static void WriteBlock(OutputStream& os, std::span<const uint8_t> data);
    static Bytes ReadBlock(InputStream& stream) { return Read(stream, true); }

    // ---- Value types, component by component. In an empty value each component is the marker, and whatever
    //      consists of markers alone reads back as empty.

    static constexpr int32_t INT_NULL = 123456789;
    static constexpr float FLOAT_NULL = 123456792.0f;  // the float nearest to INT_NULL
    static constexpr double DOUBLE_NULL = 123456789.0;

    static void WritePoint(OutputStream& os, const type::Point& value);
    static void WritePointF(OutputStream& os, const type::PointF& value);
    static void WriteLocation(OutputStream& os, const type::Location& value);
    static void WriteSize(OutputStream& os, const type::Size& value);
    static void WriteSizeF(OutputStream& os, const type::SizeF& value);
    static void WriteRect(OutputStream& os, const type::Rect& value);
    static void WriteRectF(OutputStream& os, const type::RectF& value);
    static void WriteCircle(OutputStream& os, const type::Circle& value);
    static void WriteCircleF(OutputStream& os, const type::CircleF& value);
    static void WriteCylinder(OutputStream& os, const type::Cylinder& value);
    static void WriteCylinderF(OutputStream& os, const type::CylinderF& value);
    static type::Point ReadPoint(InputStream& stream);
    static type::PointF ReadPointF(InputStream& stream);
    static type::Location ReadLocation(InputStream& stream);
    static type::Size ReadSize(InputStream& stream);
    static type::SizeF ReadSizeF(InputStream& stream);
    static type::Rect ReadRect(InputStream& stream);
    static type::RectF ReadRectF(InputStream& stream);
    static type::Circle ReadCircle(InputStream& stream);
    static type::CircleF ReadCircleF(InputStream& stream);
    static type::Cylinder ReadCylinder(InputStream& stream);
    static type::CylinderF ReadCylinderF(InputStream& stream);

    // These have no empty value: 8 bytes of hundredths, and three floats.
    static void WriteFixedFloat(OutputStream& os, const type::FixedFloat& value);
    static void WriteVector3D(OutputStream& os, const m3d4::util3d::Vector3D& value);
    static type::FixedFloat ReadFixedFloat(InputStream& stream);
    static m3d4::util3d::Vector3D ReadVector3D(InputStream& stream);
    static m3d4::util3d::Vector3D ReadVector3D_iOS_OLD(InputStream& stream);

    // ---- Objects that write themselves, behind a byte that tells whether there is one

    static void WriteObject(OutputStream& os, const ISerializable* object) {
        WriteBoolean(os, object);
        if (object) object->Serialize(os);
    }
    template <class T>
    static void WriteObject(OutputStream& os, const Ref<T>& object) {
        WriteObject(os, object.Get());
    }
    // Value types are always there, but an empty one can't be written in this form.
    template <class T>
    requires std::is_base_of_v<type::ValueType<T>, T>
    static void WriteObject(OutputStream& os, const T& value) {
        WriteBoolean(os, true);
        value.Serialize(os);
    }
    // Fills an existing object and returns it, or null when the data say that there is none. At the end of
    // the data the object stays as it is: a record that was stored before it had this field.
    template <class T>
    static Ref<T> ReadObject(InputStream& stream, const Ref<T>& object) {
        if (stream.Available() <= 0) return object;
        if (!ReadBoolean(stream)) return nullptr;
        object->Deserialize(stream);
        return object;
    }
    // A new object, or null; of a value type the value, all zero when it isn't there:
    //     Ref<Crane> crane = StreamUtil::ReadObject<Crane>(stream);
    //     Rect area = StreamUtil::ReadObject<Rect>(stream);
    template <class T>
    static auto ReadObject(InputStream& stream) {
        if constexpr (std::is_base_of_v<Object, T>) {
            const Ref<T> object = ReadBoolean(stream) ? New<T>() : Ref<T>();
            if (object) object->Deserialize(stream);
            return object;
        } else {
            T value;
            if (ReadBoolean(stream)) value.Deserialize(stream);
            return value;
        }
    }

    // ---- Arrays: a count, -1 for null, then the elements without anything between them. The count has
    //      `lengthBytes` bytes: 1, 2, 4 or 8.

    template <class T>
    static void WriteArray(OutputStream& os, const Array<T>& array, int32_t lengthBytes = 4) {
        WriteArray(os, &array, TypeOf<Array<T>>(), lengthBytes);
    }
    // StreamUtil::ReadArray<Array<int32_t>>(stream); null at the end of the data.
    template <class T>
    static T ReadArray(InputStream& stream, int32_t lengthBytes = 4) {
        T array;
        if (stream.Available() > 0) ReadArray(stream, &array, TypeOf<T>(), lengthBytes);
        return array;
    }
    // Fills `array` as far as both reach and returns it; null when null is stored. At the end of the data the
    // array stays as it is.
    template <class T>
    static Array<T> ReadArray(InputStream& stream, const Array<T>& array, int32_t lengthBytes = 4) {
        if (stream.Available() <= 0) return array;
        const auto stored = ReadArray<Array<T>>(stream, lengthBytes);
        if (stored.IsNull() || array.IsNull()) return stored;
        std::copy_n(stored.begin(), std::min(stored.Length(), array.Length()), array.begin());
        return array;
    }
    // This form can't tell that an inner array is null, so none may be.
    static void WriteDoubleIntArray(OutputStream& os, const Array<Array<int32_t>>& data);

    // ---- Values in the form of their declared type. Holders travel as their plain values, enumerations as
    //      32-bit numbers. Writing answers false, and writes nothing, for a type that records can't hold.

    // For a type that is only known by its name. Value types and arrays are boxed, a null array is none.
    static bool WriteObject(OutputStream& os, const Value& value, const TypeInfo& type);
    static Value ReadObject(InputStream& stream, const TypeInfo& type);
    // For a field that is reached through its owner's TypeInfo.
    static bool WriteField(OutputStream& os, Object& owner, const FieldInfo& field) {
        return WriteAt(os, field.Address(owner), field.Type());
    }
    static void ReadField(InputStream& stream, Object& owner, const FieldInfo& field) {
        ReadAt(stream, field.Address(owner), field.Type());
    }
    // For a type that the compiler knows.
    template <class T>
    static bool WriteTyped(OutputStream& os, const T& value) {
        return WriteAt(os, &value, TypeOf<T>());
    }
    template <class T>
    static T ReadTyped(InputStream& stream) {
        T value{};
        ReadAt(stream, &value, TypeOf<T>());
        return value;
    }

    // ---- Enumerations by the names of their values

    template <class T>
    static void WriteEnum(OutputStream& os, T value) {
        WriteString(os, EnumOf(value).NameOf(static_cast<int32_t>(value)));
    }
    template <class T>
    static T ReadEnum(InputStream& stream) {
        return static_cast<T>(EnumOf(T{}).Parse(ReadString(stream)));
    }

    // ---- References to content records, by the id that the application's common control knows

    template <class T>
    static void WriteId(OutputStream& os, const Ref<T>& object) {
        WriteInt(os, object ? ToId(object, TypeOf<Ref<T>>()) : -1);
    }
    template <class T>
    static Ref<T> ReadId(InputStream& stream) {
        const int32_t id = ReadInt(stream);
        return id == -1 ? nullptr : Cast<T>(FromId(id, TypeOf<Ref<T>>()));
    }

    // ---- Versions: a block may begin with the version in which it was written

    // Ends the block that ReadVersion began: the stream has the version of the outer block again.
    class VersionObject {
    public:
        VersionObject() = default;
        explicit VersionObject(InputStream& stream) : stream_(&stream) {}
        VersionObject(VersionObject&& other) noexcept : stream_(std::exchange(other.stream_, nullptr)) {}
        VersionObject& operator=(VersionObject&& other) noexcept {
            std::swap(stream_, other.stream_);
            return *this;
        }
        ~VersionObject() { Dispose(); }

        void Dispose() {
            if (auto* stream = std::exchange(stream_, nullptr)) stream->PopVersion();
        }

    private:
        InputStream* stream_ = nullptr;
    };

    static constexpr std::array<uint8_t, 3> VersionCodeMark = {'V', 'E', 'R'};

    static VersionObject WriteVersion(OutputStream& os, int32_t version);
    // Keep the result as long as the block lasts. Without a mark the version is 0 and nothing is read.
    [[nodiscard]] static VersionObject ReadVersion(InputStream& stream);

    // ---- What can only be done when the whole load is complete, such as finding objects that come later.
    //      One load at a time. What a callback needs it holds by reference count, for it may run late.

    using FinalDeserialize = std::function<void()>;

    static void AddFinalDeserialize(FinalDeserialize method);
    // Runs all, also those that are added meanwhile.
    static void ExecuteFinalDeserialize();
    static void ClearFinalDeserialize();
    // A load within a load: its callbacks run at its own end.
    static void PushFinalDeserialize();
    static void PopFinalDeserialize();

    // Surrounds a load: Finish runs its callbacks, and when the load fails before that they are dropped.
    class LoadScope {
    public:
        LoadScope() { PushFinalDeserialize(); }
        LoadScope(const LoadScope&) = delete;
        LoadScope& operator=(const LoadScope&) = delete;
        ~LoadScope();
        void Finish() { ExecuteFinalDeserialize(); }
    };

    // ---- Translation of stored texts, while SAVEDATA_LOCALIZE is on: every text that is read is looked up
    //      in a table that ships with the game. In the engine's editor, texts that are written build it.

    static inline bool TranslateEnable = true;
    static String ReadTranslate(const String& text);
    static void WriteTranslate(const String& text);

private:
    template <class T>
    using Bits = std::conditional_t<
        sizeof(T) == 1, uint8_t,
        std::conditional_t<sizeof(T) == 2, uint16_t, std::conditional_t<sizeof(T) == 4, uint32_t, uint64_t>>>;

    // What C++23 calls std::byteswap. Where the compiler knows a part of the value, it doesn't recognise a
    // loop over the bytes as a swap.
    template <class T>
    static constexpr T Swap(T value) {
        if constexpr (sizeof(T) == 2) value = static_cast<T>(__builtin_bswap16(static_cast<uint16_t>(value)));
        if constexpr (sizeof(T) == 4) value = static_cast<T>(__builtin_bswap32(static_cast<uint32_t>(value)));
        if constexpr (sizeof(T) == 8) value = static_cast<T>(__builtin_bswap64(static_cast<uint64_t>(value)));
        return value;
    }
    template <class T>
    static constexpr Bits<T> BigEndian(Bits<T> value) {
        return std::endian::native == std::endian::little ? Swap(value) : value;
    }

    template <class T>
    static void Put(OutputStream& os, T value) {
        os.Write(
            std::bit_cast<std::array<uint8_t, sizeof value>>(BigEndian<T>(std::bit_cast<Bits<T>>(value))));
    }
    template <class T>
    static T Take(InputStream& stream) {
        return std::bit_cast<T>(BigEndian<T>(std::bit_cast<Bits<T>>(stream.ReadFully<sizeof(T)>())));
    }

    static bool WriteAt(OutputStream& os, const void* at, const TypeInfo& type);
    static void ReadAt(InputStream& stream, void* at, const TypeInfo& type);
    static void WriteArray(OutputStream& os, const void* array, const TypeInfo& type, int32_t lengthBytes);
    static void ReadArray(InputStream& stream, void* array, const TypeInfo& type, int32_t lengthBytes);
    static int32_t ToId(const Ref<Object>& object, const TypeInfo& type);
    static Ref<Object> FromId(int32_t id, const TypeInfo& type);

    struct Marked;
    struct Forms;
};

}  // namespace util
}  // namespace tarnwick::velto::teskel
