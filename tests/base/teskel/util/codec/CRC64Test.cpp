#include "base/teskel/util/codec/CRC64.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numeric>
#include <string_view>

#include "base/Array.h"

namespace tarnwick::velto::teskel::util {
namespace {

std::span<const uint8_t> Octets(std::string_view text) {
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

// The rule as it is written, one byte at a time.
int64_t SlowUpdate(int64_t crc, std::span<const uint8_t> bytes) {
    const auto table = CRC64::MakeCrcTable();
    for (uint8_t b : bytes)
        crc = table[static_cast<size_t>((crc & 0xFF) ^ b)] ^ (crc >> 8);
    return crc;
}

TEST(CRC64Test, KnownValues) {
    const auto table = CRC64::MakeCrcTable();
    EXPECT_EQ(table[0], 0x2D02EF8D);
    EXPECT_EQ(table[1], 0x5A05DF1B);
    EXPECT_EQ(table[255], 0);
    EXPECT_EQ(CRC64::GetValue({}), 0);
    EXPECT_EQ(CRC64::GetValue(Octets("abc")), 0x359A67D0);
    EXPECT_EQ(CRC64::GetValue(Octets("123456789")), 0xC6DD3518);
    EXPECT_THROW(CRC64::GetValue(Bytes()), NullReferenceException);
}

TEST(CRC64Test, EveryLengthAndSplitGivesTheSameValue) {
    std::vector<uint8_t> data(100);
    std::iota(data.begin(), data.end(), uint8_t{190});
    for (int32_t length = 0; length <= 100; ++length) {
        const auto block = std::span<const uint8_t>(data).first(static_cast<size_t>(length));
        const int64_t whole = SlowUpdate(0xFFFFFFFF, block);
        EXPECT_EQ(CRC64::Update(0xFFFFFFFF, data, length), whole);
        const int64_t half = CRC64::Update(0xFFFFFFFF, data, length / 3);
        EXPECT_EQ(CRC64::Update(half, block.subspan(static_cast<size_t>(length / 3)), length - length / 3),
                  whole);
    }
    EXPECT_EQ(CRC64::Update(-77, data, 100), SlowUpdate(-77, data));
    EXPECT_EQ(CRC64::Update(1234, data, 0), 1234);
    EXPECT_EQ(CRC64::Update(1234, data, -5), 1234);
    EXPECT_THROW(CRC64::Update(1234, data, 101), IndexOutOfRangeException);
}

TEST(CRC64Test, GuardedBlocks) {
    const Bytes block = CRC64::AddTo(Bytes::Of({'a', 'b', 'c'}));
    EXPECT_THAT(block.Span(), testing::ElementsAre(0, 0, 0, 0, 0x35, 0x9A, 0x67, 0xD0, 'a', 'b', 'c'));
    EXPECT_THAT(CRC64::RemoveFrom(block).Span(), testing::ElementsAre('a', 'b', 'c'));
    for (int32_t i = 0; i < block.Length(); i++) {
        const Bytes damaged = block.Clone();
        damaged[i] ^= 1;
        EXPECT_TRUE(CRC64::RemoveFrom(damaged).IsNull()) << i;
    }
    EXPECT_EQ(CRC64::RemoveFrom(CRC64::AddTo(Bytes(0))).Length(), 0);
    EXPECT_THROW(CRC64::RemoveFrom(Bytes(7)), IndexOutOfRangeException);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
