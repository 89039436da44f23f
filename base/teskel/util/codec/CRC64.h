// The checksum that guards stored records and data handed to other programs. In spite of its name it has 32
// bits, and it is not the common CRC-32: the table applies the polynomial where the low bit is 0, so no
// library routine can stand in for it.
#pragma once

#include <array>

#include "base/Array.h"

namespace tarnwick::velto::teskel::util {

class CRC64 {
public:
    static constexpr int32_t SIZE = 8;  // bytes of a stored checksum

    // The checksum of a whole block: 0 … 0xFFFFFFFF.
    static int64_t GetValue(std::span<const uint8_t> buf);

    // Feeds the first `len` bytes into a running value. GetValue adds the starting value and the final XOR.
    static int64_t Update(int64_t crc, std::span<const uint8_t> buf, int32_t len);

    // A guarded block is the checksum, 8 bytes big-endian, followed by the payload that it covers.
    static Bytes AddTo(const Bytes& payload);
    // The payload, or null when it doesn't fit its checksum. A block without room for a checksum is an error.
    static Bytes RemoveFrom(const Bytes& block);

    static constexpr std::array<int64_t, 256> MakeCrcTable() {
        std::array<int64_t, 256> table{};
        for (int64_t i = 0; i < 256; ++i) {
            int64_t c = i;
            for (int bit = 0; bit < 8; ++bit)
                c = (c & 1) == 0 ? (c >> 1) ^ 0xEDB88320 : c >> 1;
            table[static_cast<size_t>(i)] = c;
        }
        return table;
    }
};

}  // namespace tarnwick::velto::teskel::util
