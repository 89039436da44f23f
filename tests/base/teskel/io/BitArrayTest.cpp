/*
 * Checks the streams that pack bits into bytes and unpack them, lowest bit first, and the byte
 * buffer that grows as it is written. The expected values fix what happens at the edges: the byte
 * still being filled, the end of the data and closed streams.
 */
#include <gmock/gmock.h>

#include "base/teskel/io/BitArrayInputStream.h"
#include "base/teskel/io/BitArrayOutputStream.h"

namespace tarnwick::velto::teskel::io {
namespace {

using testing::ElementsAre;

Bytes Packed(std::initializer_list<int32_t> bits) {
    BitArrayOutputStream out;
    for (const int32_t bit : bits)
        out.Write(bit);
    return out.ToByteArray();
}

TEST(BitArrayTest, StoredBlocksHaveTheByteBeingFilled) {
    EXPECT_THAT(Packed({1, 0, 1}).Span(), ElementsAre(5));
    EXPECT_THAT(Packed({1, 1, 1, 1, 1, 1, 1, 3}).Span(), ElementsAre(0xFF, 0));
    EXPECT_THAT(Packed({}).Span(), ElementsAre(0));
    BitArrayOutputStream out;
    out.Write(1);
    EXPECT_EQ(out.Size(), 0);
    EXPECT_EQ(out.ToByteArray().Length(), 1);
    // ToByteArray() ends the byte being filled and begins a new one, so a second call returns one
    // byte more. Size() counts finished bytes.
    EXPECT_THAT(out.ToByteArray().Span(), ElementsAre(1, 0));
}

TEST(BitArrayTest, ReadsLowBitsFirst) {
    // Starts at byte 1, so the 5 gives 1, 0, 1 and five zeros, then -1 for the end.
    BitArrayInputStream in(Bytes::Of({0xFF, 5}), 1);
    for (const int32_t bit : {1, 0, 1, 0, 0, 0, 0, 0, -1, -1})
        EXPECT_EQ(in.Read(), bit);
    EXPECT_EQ(BitArrayInputStream(Bytes(1)).Skip(10), 8);
    in.Close();
    EXPECT_THROW(in.Read(), NullReferenceException);
}

TEST(ByteListOutputStreamTest, GrowsByChunks) {
    ByteListOutputStream out;
    Bytes part(150);
    for (int32_t i = 0; i < 150; i++)
        part[i] = static_cast<uint8_t>(i);
    out.Write(7);
    out.Write(part);
    out.Write(part, 1, 149);
    EXPECT_EQ(out.Size(), 300);
    const Bytes all = out.ToByteArray();
    EXPECT_EQ(all.Length(), 300);
    EXPECT_EQ(all[150], 149);
    EXPECT_EQ(all[299], 149);
    // Index 0 is the 7, 1 to 150 the whole part, and from 151 on the part without its first byte:
    // index 254 holds 254 - 150 = 104.
    EXPECT_THAT(out.ToByteArray(254, 4).Span(), ElementsAre(104, 105, 106, 107));
    EXPECT_THAT(out.ToByteArray(299, 3).Span(), ElementsAre(149, 0, 0));
    // The storage ends after index 511 here, so one zero is copied and the rest of the given array
    // keeps its 8.
    EXPECT_THAT(out.ToByteArray(511, 2, Bytes::Of({8, 8, 8})).Span(), ElementsAre(0, 8, 8));

    out.Reset();
    EXPECT_EQ(out.Size(), 0);
    out.Write(9);
    EXPECT_THAT(out.ToByteArray().Span(), ElementsAre(9));
    out.Close();
    EXPECT_EQ(out.Size(), 0);
    EXPECT_THROW(out.Write(1), InvalidOperationException);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::io
