// The binary serializer: every save, content table, map and server reply is a sequence of its forms, written
// by an owner's Serialize and read back in the same order by its Deserialize. There are no names and no type
// tags between the values, and every number has its most significant byte first unless its operation says LE.
//
// Whatever reads raises java::io::EOFException when the data end too early.
#pragma once

#include <bit>
#include <cstring>

#include "base/java/io/InputStream.h"
#include "base/java/io/OutputStream.h"
#include "base/teskel/util/ISerializable.h"

namespace tarnwick::velto::teskel::util {

class StreamUtil {
    using InputStream = java::io::InputStream;
    using OutputStream = java::io::OutputStream;

public:
    // ---- Numbers. Signed and unsigned values have the same bytes.

    static void WriteByte(OutputStream& os, int32_t value) { os.Write(value); }
    static void WriteByte(OutputStream& os, uint32_t value) { os.Write(static_cast<int32_t>(value)); }
    static void WriteShort(OutputStream& os, int32_t value) { Put(os, static_cast<uint16_t>(value)); }
    static void WriteShort(OutputStream& os, uint32_t value) { Put(os, static_cast<uint16_t>(value)); }
    static void WriteInt(OutputStream& os, int32_t value) { Put(os, static_cast<uint32_t>(value)); }
    static void WriteInt(OutputStream& os, uint32_t value) { Put(os, value); }
    static void WriteLong(OutputStream& os, int64_t value) { Put(os, static_cast<uint64_t>(value)); }
    static void WriteFloat(OutputStream& os, float value) { Put(os, std::bit_cast<uint32_t>(value)); }
    static void WriteDouble(OutputStream& os, double value) { Put(os, std::bit_cast<uint64_t>(value)); }
    static void WriteBoolean(OutputStream& os, bool value) { os.Write(value ? 1 : 0); }

    static int8_t ReadByte(InputStream& stream) { return static_cast<int8_t>(Take<uint8_t>(stream)); }
    static uint8_t ReadUnsignedByte(InputStream& stream) { return Take<uint8_t>(stream); }
    static int16_t ReadShort(InputStream& stream) { return static_cast<int16_t>(Take<uint16_t>(stream)); }
    static uint16_t ReadUnsignedShort(InputStream& stream) { return Take<uint16_t>(stream); }
    static int32_t ReadInt(InputStream& stream) { return static_cast<int32_t>(Take<uint32_t>(stream)); }
    static uint32_t ReadUnsignedInt(InputStream& stream) { return Take<uint32_t>(stream); }
    static int64_t ReadLong(InputStream& stream) { return static_cast<int64_t>(Take<uint64_t>(stream)); }
    static uint64_t ReadUnsignedLong(InputStream& stream) { return Take<uint64_t>(stream); }
    static float ReadFloat(InputStream& stream) { return std::bit_cast<float>(Take<uint32_t>(stream)); }
    static double ReadDouble(InputStream& stream) { return std::bit_cast<double>(Take<uint64_t>(stream)); }
    static bool ReadBoolean(InputStream& stream) { return Take<uint8_t>(stream) == 1; }  // true only for 1

    static int16_t ReadShortLE(InputStream& stream) {
        return static_cast<int16_t>(Swap(Take<uint16_t>(stream)));
    }
    static int32_t ReadIntLE(InputStream& stream) {
        return static_cast<int32_t>(Swap(Take<uint32_t>(stream)));
    }
    static int64_t ReadLongLE(InputStream& stream) {
        return static_cast<int64_t>(Swap(Take<uint64_t>(stream)));
    }
    // Floats of an older save format, stored as ten-thousandths.
    static float ReadFloat_iOS_OLD(InputStream& stream) {
        return static_cast<float>(ReadInt(stream)) / 10000.0f;
    }

    // ---- Texts and blocks of bytes: a 32-bit length, -1 for null, then the bytes. Texts are UTF-8.

    static void WriteString(OutputStream& os, const String& text);
    static String ReadString(InputStream& stream);

    // With `size` the length comes first; without it `data` must not be null.
    static void Write(OutputStream& os, const Bytes& data, bool size = false);
    static void WriteBlock(OutputStream& os, std::span<const uint8_t> data);  // with its length
    // With `size` the length comes first; without it everything up to the end.
    static Bytes Read(InputStream& stream, bool size = false);
    // Exactly `size` bytes; null for -1.
    static Bytes Read(InputStream& stream, int32_t size);
    // Exactly `size` bytes into the beginning of `buffer`, which is returned; null for -1.
    static Bytes Read(InputStream& stream, const Bytes& buffer, int32_t size);
    static void ReadFully(InputStream& stream, std::span<uint8_t> to);

private:
    template <class T>
    static constexpr T Swap(T value) {
        T swapped = 0;
        for (size_t i = 0; i < sizeof(T); i++)
            swapped = static_cast<T>(swapped << 8 | ((value >> 8 * i) & 0xFF));
        return swapped;
    }
    template <class T>
    static constexpr T BigEndian(T value) {
        return std::endian::native == std::endian::little ? Swap(value) : value;
    }

    template <class T>
    static void Put(OutputStream& os, T value) {
        value = BigEndian(value);
        if (uint8_t* room = os.Put(sizeof value)) {
            std::memcpy(room, &value, sizeof value);
        } else {
            uint8_t bytes[sizeof value];
            std::memcpy(bytes, &value, sizeof value);
            os.Write(std::span<const uint8_t>(bytes));
        }
    }

    template <class T>
    static T Take(InputStream& stream) {
        T value;
        if (const uint8_t* bytes = stream.Take(sizeof value)) {
            std::memcpy(&value, bytes, sizeof value);
        } else {
            uint8_t copy[sizeof value];
            ReadFully(stream, copy);
            std::memcpy(&value, copy, sizeof value);
        }
        return BigEndian(value);
    }
};

}  // namespace tarnwick::velto::teskel::util
