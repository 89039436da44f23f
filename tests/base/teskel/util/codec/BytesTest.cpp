// Bits, bytes, Base64 and MD5.
#include <gmock/gmock.h>

#include "base/teskel/util/codec/Base64.h"
#include "base/teskel/util/codec/BitUtil.h"
#include "base/teskel/util/codec/EncodeUtil.h"
#include "base/teskel/util/codec/MD5.h"

namespace tarnwick::velto::teskel::util {
namespace {

using testing::ElementsAre;

TEST(BitUtilTest, FlagsAndHalves) {
    EXPECT_TRUE(BitUtil::CheckAll(5, 0));
    EXPECT_FALSE(BitUtil::Check(5, 0));
    EXPECT_FALSE(BitUtil::CheckAll(5, 6));
    EXPECT_EQ(BitUtil::On(int8_t{-128}, int8_t{1}), -127);
    EXPECT_EQ(BitUtil::Off(uint8_t{0xFF}, uint8_t{1}), 0xFE);
    EXPECT_EQ(BitUtil::Off(int64_t{-1}, 1), -2);
    EXPECT_EQ(BitUtil::Join(-1, -1), -1);
    EXPECT_EQ(BitUtil::Join(int16_t{1}, int16_t{-1}), 0x1FFFF);
    EXPECT_THAT(BitUtil::Split((int64_t{1} << 32) + (int64_t{1} << 31)), ElementsAre(1, INT32_MIN));
}

TEST(EncodeUtilTest, BothByteOrders) {
    EXPECT_THAT(EncodeUtil::IntToByteAry(1, true).Span(), ElementsAre(0, 0, 0, 1));
    EXPECT_THAT(EncodeUtil::IntToByteAry(1, false).Span(), ElementsAre(1, 0, 0, 0));
    EXPECT_THAT(EncodeUtil::FloatToByteAry(1.5f, true).Span(), ElementsAre(0x3F, 0xC0, 0, 0));

    const Bytes data = Bytes::Of({0xFF, 0xFE, 3, 4, 5});
    EXPECT_EQ(EncodeUtil::ByteAryToShort(data, true), -2);
    EXPECT_EQ(EncodeUtil::ByteAryToUShort(data, false), 0xFEFF);
    EXPECT_EQ(EncodeUtil::ByteAryToInt(data, false), 0x0403FEFF);
    EXPECT_THROW(EncodeUtil::ByteAryToLong(data, true), IndexOutOfRangeException);
    EXPECT_EQ(EncodeUtil::ByteAryToDouble(EncodeUtil::DoubleToByteAry(-0.1, false), false), -0.1);
}

TEST(Base64Test, ThereAndBack) {
    const struct {
        String Text, Code;
    } cases[] = {{u"", u""}, {u"f", u"Zg=="}, {u"fo", u"Zm8="}, {u"foo", u"Zm9v"}, {u"戻る", u"5oi744KL"}};
    for (const auto& c : cases) {
        EXPECT_EQ(Base64::Encode(c.Text), c.Code);
        const Bytes back = Base64::Decode(c.Code);
        EXPECT_EQ(std::string(back.begin(), back.end()), c.Text.ToUtf8());
    }
}

TEST(Base64Test, NullForWhatIsNone) {
    const String cases[] = {u"Zg=", u"Z===", u"Zg==Zg==", u"Zm9%", u"Zm9", u"===="};
    for (const String& text : cases)
        EXPECT_TRUE(Base64::Decode(text).IsNull()) << text.ToUtf8();
    EXPECT_EQ(Base64::Decode(u"Zm\r\n9v").Length(), 3);
}

TEST(MD5Test, KnownDigests) {
    Bytes counted(200);
    for (int32_t i = 0; i < counted.Length(); i++)
        counted[i] = static_cast<uint8_t>(i);
    Bytes fullBlock(56);
    std::fill(fullBlock.begin(), fullBlock.end(), uint8_t{'a'});
    EXPECT_EQ(MD5::GetValue(Bytes(0)), u"d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(MD5::GetValue(fullBlock), u"3b0c8ac703f828b04c6c197006d17218");
    EXPECT_EQ(MD5::GetValue(counted), u"fb7001d34b8e82c9b579be5005d5b0a5");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
