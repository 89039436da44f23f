#include "base/teskel/util/codec/CRC64.h"

#include "base/teskel/util/codec/EncodeUtil.h"

namespace tarnwick::velto::teskel::util {
namespace {

constexpr int64_t kMask = 0xFFFFFFFF;
constexpr std::array<int64_t, 256> crcTable_ = CRC64::MakeCrcTable();

// Taken over the inverted bytes, the checksum is an ordinary CRC-32, and that one is linear: eight bytes can
// be looked up side by side. kAhead[k][b] is what byte b adds to the value k bytes later.
using Ahead = std::array<std::array<uint32_t, 256>, 8>;
constexpr Ahead kAhead = [] {
    Ahead ahead{};
    for (size_t i = 0; i < 256; ++i)
        ahead[0][i] = static_cast<uint32_t>(crcTable_[i ^ 0xFF]);
    for (size_t k = 1; k < 8; ++k) {
        for (size_t i = 0; i < 256; ++i) {
            const uint32_t before = ahead[k - 1][i];
            ahead[k][i] = ahead[0][before & 0xFF] ^ (before >> 8);
        }
    }
    return ahead;
}();

uint32_t UpdateEight(uint32_t crc, const uint8_t* bytes) {
    uint32_t next = 0;
    for (size_t i = 0; i < 8; ++i) {
        const uint32_t old = i < 4 ? crc >> (8 * i) : 0;
        next ^= kAhead[7 - i][(~bytes[i] ^ old) & 0xFF];
    }
    return next;
}

}  // namespace

int64_t CRC64::GetValue(std::span<const uint8_t> buf) {
    return Update(kMask, buf, static_cast<int32_t>(buf.size())) ^ kMask;
}

int64_t CRC64::Update(int64_t crc, std::span<const uint8_t> buf, int32_t len) {
    if (len <= 0) return crc;
    const size_t count = static_cast<size_t>(len);
    if (count > buf.size()) ThrowIndexOutOfRange(len - 1, static_cast<int64_t>(buf.size()));

    size_t i = 0;
    if (crc >= 0 && crc <= kMask) {  // always so for a value that began in GetValue
        for (; i + 8 <= count; i += 8)
            crc = UpdateEight(static_cast<uint32_t>(crc), &buf[i]);
    }
    for (; i < count; ++i)
        crc = crcTable_[static_cast<size_t>((crc & 0xFF) ^ buf[i])] ^ (crc >> 8);
    return crc;
}

Bytes CRC64::AddTo(const Bytes& payload) {
    Bytes block(SIZE + payload.Length());
    EncodeUtil::LongToByteAry(GetValue(payload), block, true);
    std::copy(payload.begin(), payload.end(), block.begin() + SIZE);
    return block;
}

Bytes CRC64::RemoveFrom(const Bytes& block) {
    const int64_t stored = EncodeUtil::ByteAryToLong(block, true);
    const std::span<const uint8_t> payload = block.Span().subspan(SIZE);
    return GetValue(payload) == stored ? Bytes::Of(payload) : nullptr;
}

}  // namespace tarnwick::velto::teskel::util
