// Flags in numbers, and two halves packed into one number.
#pragma once

#include <array>
#include <cstdint>
#include <type_traits>

namespace tarnwick::velto::teskel::util {

class BitUtil {
public:
    // Whether any bit of `bit` is set, and whether all are.
    static constexpr bool Check(int64_t v, int64_t bit) { return (v & bit) != 0; }
    static constexpr bool CheckAll(int64_t v, int64_t bit) { return (bit & ~v) == 0; }

    // `v` with the flags set or cleared, in its own width; single bytes with flags set are widened.
    template <class T>
    static constexpr auto On(T v, std::type_identity_t<T> bit) {
        return v | bit;
    }
    static constexpr int16_t On(int16_t v, int16_t bit) { return static_cast<int16_t>(v | bit); }
    template <class T>
    static constexpr T Off(T v, std::type_identity_t<T> bit) {
        return static_cast<T>(v & ~bit);
    }

    static constexpr int16_t Join(uint8_t high, uint8_t low) { return static_cast<int16_t>(high << 8 | low); }
    static constexpr int16_t Join(int8_t high, int8_t low) {
        return static_cast<int16_t>(high << 8 | (low & 0xFF));
    }
    static constexpr int32_t Join(int16_t high, int16_t low) { return high << 16 | (low & 0xFFFF); }
    static constexpr int64_t Join(int32_t high, int32_t low) {
        return int64_t{high} << 32 | static_cast<uint32_t>(low);
    }

    // The upper half, then the lower.
    static constexpr std::array<int8_t, 2> Split(int16_t v) {
        return {static_cast<int8_t>(v >> 8), static_cast<int8_t>(v)};
    }
    static constexpr std::array<int16_t, 2> Split(int32_t v) {
        return {static_cast<int16_t>(v >> 16), static_cast<int16_t>(v)};
    }
    static constexpr std::array<int32_t, 2> Split(int64_t v) {
        return {static_cast<int32_t>(v >> 32), static_cast<int32_t>(v)};
    }
};

}  // namespace tarnwick::velto::teskel::util
