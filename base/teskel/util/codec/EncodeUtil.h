// Numbers to bytes and back. `endian` true is big-endian, as in everything the game stores.
#pragma once

#include <bit>
#include <type_traits>

#include "base/Array.h"

namespace tarnwick::velto::teskel::util {

// Turns numbers of two, four and eight bytes into byte arrays and back, in either byte order.
// Every writer ends in Put, either on a fresh array from ToBytes or on the caller's own, and every
// reader ends in Get. Both work on an unsigned pattern of the same width and move it by shifts, so
// the result doesn't depend on the byte order of the machine. Nothing here compares lengths: an
// array passed in needs at least as many bytes as the number.
class EncodeUtil {
public:
    // A new array with the value's bytes.
    static Bytes DoubleToByteAry(double value, bool endian) { return ToBytes(value, endian); }
    static Bytes FloatToByteAry(float value, bool endian) { return ToBytes(value, endian); }
    static Bytes LongToByteAry(int64_t value, bool endian) { return ToBytes(value, endian); }
    static Bytes LongToByteAry(uint64_t value, bool endian) { return ToBytes(value, endian); }
    static Bytes IntToByteAry(int32_t value, bool endian) { return ToBytes(value, endian); }
    static Bytes IntToByteAry(uint32_t value, bool endian) { return ToBytes(value, endian); }
    static Bytes ShortToByteAry(int16_t value, bool endian) { return ToBytes(value, endian); }
    static Bytes ShortToByteAry(uint16_t value, bool endian) { return ToBytes(value, endian); }

    // The same, written to the start of `buffer`, which is returned.
    static Bytes DoubleToByteAry(double value, Bytes buffer, bool endian) {
        return Put(value, buffer, endian);
    }
    static Bytes FloatToByteAry(float value, Bytes buffer, bool endian) { return Put(value, buffer, endian); }
    static Bytes LongToByteAry(int64_t value, Bytes buffer, bool endian) {
        return Put(value, buffer, endian);
    }
    static Bytes LongToByteAry(uint64_t value, Bytes buffer, bool endian) {
        return Put(value, buffer, endian);
    }
    static Bytes IntToByteAry(int32_t value, Bytes buffer, bool endian) { return Put(value, buffer, endian); }
    static Bytes IntToByteAry(uint32_t value, Bytes buffer, bool endian) {
        return Put(value, buffer, endian);
    }
    static Bytes ShortToByteAry(int16_t value, Bytes buffer, bool endian) {
        return Put(value, buffer, endian);
    }
    static Bytes ShortToByteAry(uint16_t value, Bytes buffer, bool endian) {
        return Put(value, buffer, endian);
    }

    // From the first bytes of `data`, which may hold more.
    static double ByteAryToDouble(const Bytes& data, bool endian) { return Get<double>(data, endian); }
    static float ByteAryToFloat(const Bytes& data, bool endian) { return Get<float>(data, endian); }
    static int64_t ByteAryToLong(const Bytes& data, bool endian) { return Get<int64_t>(data, endian); }
    // Needs a name of its own, as C++ can't overload on the return type alone.
    static uint64_t ByteAryToULong(const Bytes& data, bool endian) { return Get<uint64_t>(data, endian); }
    static int32_t ByteAryToInt(const Bytes& data, bool endian) { return Get<int32_t>(data, endian); }
    static uint32_t ByteAryToUInt(const Bytes& data, bool endian) { return Get<uint32_t>(data, endian); }
    static int16_t ByteAryToShort(const Bytes& data, bool endian) { return Get<int16_t>(data, endian); }
    static uint16_t ByteAryToUShort(const Bytes& data, bool endian) { return Get<uint16_t>(data, endian); }

private:
    template <class T>
    static constexpr int kSize = sizeof(T);

    // The place of byte `i`, counted from the value's lowest.
    template <class T>
    static int Place(int i, bool endian) {
        // With four bytes and `endian` true, byte 0, the lowest, goes to index 3 and byte 3 to
        // index 0; with false the index is `i` itself.
        return endian ? kSize<T> - 1 - i : i;
    }

    template <class T>
    static Bytes ToBytes(T value, bool endian) {
        return Put(value, Bytes(kSize<T>), endian);
    }

    // The reference is const, but the elements behind it are written, so the caller's array
    // changes.
    template <class T>
    static Bytes Put(T value, const Bytes& buffer, bool endian) {
        // Keeps the bits of a float or double instead of converting its value, and gives negative
        // numbers an unsigned form to shift.
        const auto bits = std::bit_cast<Bits<T>>(value);
        // The short 0x1234 in big-endian: step 0 writes 0x34 to index 1, step 1 writes 0x12 to
        // index 0.
        for (int i = 0; i < kSize<T>; i++)
            buffer[Place<T>(i, endian)] = static_cast<uint8_t>(bits >> (8 * i));
        return buffer;
    }

    template <class T>
    static T Get(const Bytes& data, bool endian) {
        Bits<T> bits = 0;
        // Each byte is widened to the full pattern before its shift; as an int it couldn't be
        // moved by up to 56 bits for a long. The outer cast brings two-byte patterns back from
        // int.
        for (int i = 0; i < kSize<T>; i++)
            bits = static_cast<Bits<T>>(bits | Bits<T>{data[Place<T>(i, endian)]} << (8 * i));
        return std::bit_cast<T>(bits);
    }

    // Picked by size alone, so that float shares a pattern with the 32-bit integers and double
    // with the 64-bit ones.
    template <class T>
    using Bits =
        std::conditional_t<sizeof(T) == 8, uint64_t, std::conditional_t<sizeof(T) == 4, uint32_t, uint16_t>>;
};

}  // namespace tarnwick::velto::teskel::util
