// The byte forms of the serializer. Stored games rely on every one of them.
#include "base/teskel/util/stream/StreamUtil.h"

#include <gmock/gmock.h>

#include <functional>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"

namespace tarnwick::velto::teskel::util {
namespace {

using java::io::ByteArrayInputStream;
using java::io::ByteArrayOutputStream;
using java::io::InputStream;
using java::io::OutputStream;

// Hands the writer a fresh in-memory stream and returns what arrived as a std::string, which can
// hold zero bytes and compares directly with the literals in the cases.
std::string Written(const std::function<void(OutputStream&)>& write) {
    ByteArrayOutputStream out;
    write(out);
    return {out.View().begin(), out.View().end()};
}

ByteArrayInputStream Stream(std::initializer_list<uint8_t> bytes) {
    return ByteArrayInputStream(Bytes::Of(bytes));
}

using namespace std::string_literals;

TEST(StreamUtilTest, WritesNumbers) {
    const struct {
        std::function<void(OutputStream&)> write;
        // A literal that contains a zero byte needs the s suffix. Without it the string would be
        // built from a const char* and end at the first zero, so the four bytes of WriteInt(1)
        // would shrink to an empty string.
        std::string bytes;
    } cases[] = {
        {[](OutputStream& os) { StreamUtil::WriteByte(os, -1); }, "\xFF"},
        {[](OutputStream& os) { StreamUtil::WriteShort(os, int16_t{-2}); }, "\xFF\xFE"},
        {[](OutputStream& os) { StreamUtil::WriteInt(os, 1); }, "\0\0\0\x01"s},
        {[](OutputStream& os) { StreamUtil::WriteInt(os, 0x89ABCDEFu); }, "\x89\xAB\xCD\xEF"},
        {[](OutputStream& os) { StreamUtil::WriteLong(os, 0x0123456789ABCDEF); },
         "\x01\x23\x45\x67\x89\xAB\xCD\xEF"},
        {[](OutputStream& os) { StreamUtil::WriteFloat(os, 1.0f); }, "\x3F\x80\0\0"s},
        {[](OutputStream& os) { StreamUtil::WriteDouble(os, 1.0); }, "\x3F\xF0\0\0\0\0\0\0"s},
        {[](OutputStream& os) { StreamUtil::WriteBoolean(os, true); }, "\x01"},
        {[](OutputStream& os) { StreamUtil::WriteString(os, nullptr); }, "\xFF\xFF\xFF\xFF"},
        {[](OutputStream& os) { StreamUtil::WriteString(os, u"ab"); },
         "\0\0\0\x02"
         "ab"s},
        {[](OutputStream& os) { StreamUtil::WriteBlock(os, nullptr); }, "\xFF\xFF\xFF\xFF"},
        {[](OutputStream& os) { StreamUtil::WriteBlock(os, Bytes(0)); }, "\0\0\0\0"s},
        {[](OutputStream& os) {
             // Raw bytes go out with no length in front, whereas WriteBlock puts a four-byte count
             // first and uses -1 there for null.
             StreamUtil::Write(os, Bytes::Of({5, 6}));
         },
         "\x05\x06"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Written(c.write), c.bytes);
    ByteArrayOutputStream out;
    // Without a count there is no way to write null, so a null array is refused.
    EXPECT_THROW(StreamUtil::Write(out, nullptr), NullReferenceException);
}

TEST(StreamUtilTest, ReadsNumbers) {
    // One stream feeds the reads below, so their order and widths must match the bytes: 4, 2, 2, 4
    // and 4, then five single ones, 21 in all.
    auto in =
        Stream({0x80, 0, 0, 0, 0xFF, 0xFE, 0xFE, 0xFF, 4, 3, 2, 1, 0, 0, 0x27, 0x10, 1, 2, 0, 0xFF, 0xFF});
    EXPECT_EQ(StreamUtil::ReadInt(in), INT32_MIN);
    EXPECT_EQ(StreamUtil::ReadUnsignedShort(in), 65534);
    EXPECT_EQ(StreamUtil::ReadShortLE(in), -2);
    EXPECT_EQ(StreamUtil::ReadIntLE(in), 0x01020304);
    // This form is a big-endian integer and not IEEE bits: 00 00 27 10 is 10000 and reads as 1.0.
    EXPECT_EQ(StreamUtil::ReadFloat_iOS_OLD(in), 1.0f);
    EXPECT_TRUE(StreamUtil::ReadBoolean(in));
    // The byte here is 2: it is not zero, and still it reads as false.
    EXPECT_FALSE(StreamUtil::ReadBoolean(in));
    EXPECT_FALSE(StreamUtil::ReadBoolean(in));
    EXPECT_EQ(StreamUtil::ReadByte(in), -1);
    EXPECT_EQ(StreamUtil::ReadUnsignedByte(in), 255);
    auto longs = Stream({8, 7, 6, 5, 4, 3, 2, 1, 0x3F, 0xF0, 0, 0, 0, 0, 0, 0});
    EXPECT_EQ(StreamUtil::ReadLongLE(longs), 0x0102030405060708);
    EXPECT_EQ(StreamUtil::ReadDouble(longs), 1.0);
}

TEST(StreamUtilTest, ReadsBlocksAndTexts) {
    // A length of -1 gives null and 0 gives an empty value. For texts the length counts UTF-8
    // bytes, not characters: the 3 before E6 88 BB covers a single letter.
    auto in = Stream({0xFF, 0xFF, 0xFF, 0xFF, 0,    0,    0,    0,    0,    0, 0, 2, 7, 8, 0, 0,
                      0,    3,    0xE6, 0x88, 0xBB, 0xFF, 0xFF, 0xFF, 0xFF, 0, 0, 0, 0, 1, 2, 3});
    EXPECT_EQ(StreamUtil::ReadBlock(in), nullptr);
    EXPECT_EQ(StreamUtil::ReadBlock(in).Length(), 0);
    EXPECT_THAT(StreamUtil::ReadBlock(in).Span(), testing::ElementsAre(7, 8));
    EXPECT_EQ(StreamUtil::ReadString(in), u"戻");
    EXPECT_EQ(StreamUtil::ReadString(in), nullptr);
    EXPECT_EQ(StreamUtil::ReadString(in), u"");
    const Bytes buffer(4);
    EXPECT_EQ(StreamUtil::Read(in, buffer, 2), buffer);
    EXPECT_THAT(buffer.Span(), testing::ElementsAre(1, 2, 0, 0));
    // The count is checked against the buffer of 4 before anything is taken from the stream, so
    // the last byte, 3, is still there for the next read.
    EXPECT_THROW(StreamUtil::Read(in, buffer, 5), ArgumentOutOfRangeException);
    EXPECT_THAT(StreamUtil::Read(in).Span(), testing::ElementsAre(3));
    EXPECT_EQ(StreamUtil::Read(in).Length(), 0);
}

TEST(StreamUtilTest, TellsWhereDataEnd) {
    const auto message = [](ByteArrayInputStream in, const std::function<void(InputStream&)>& read) {
        try {
            read(in);
        } catch (const java::io::EOFException& e) {
            // The bytes that were there have been used up by the time the exception comes, so a
            // caller can't go back and read them another way.
            EXPECT_EQ(in.Available(), 0);
            return e.Message();
        }
        return String();
    };
    EXPECT_EQ(message(Stream({1, 2, 3}), [](auto& in) { StreamUtil::ReadInt(in); }), u"request[4] read[3]");
    EXPECT_EQ(message(Stream({1, 2, 3}), [](auto& in) { StreamUtil::Read(in, 4); }), u"request[4] read[3]");
    EXPECT_EQ(message(Stream({0x7F, 0xFF, 0xFF, 0xFF, 1}), [](auto& in) { StreamUtil::ReadString(in); }),
              u"request[2147483647] read[1]");
    // The length is -2. Only -1 means null, so another negative length is an error.
    auto negative = Stream({0xFF, 0xFF, 0xFF, 0xFE});
    EXPECT_THROW(StreamUtil::ReadString(negative), OverflowException);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
