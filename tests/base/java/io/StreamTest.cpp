// Streams as such: bytes, marks, versions, and library streams that stand in for those of the machine.
#include <gtest/gtest.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/io/DataInputStream.h"
#include "base/java/io/DataOutputStream.h"
#include "base/java/io/SystemStream.h"

namespace tarnwick::java::io {
namespace {

// Each byte holds its own index modulo 256, so a value that comes back from a stream tells the
// place it was read from.
Bytes Count(int32_t length) {
    Bytes bytes(length);
    for (int32_t i = 0; i < length; i++)
        bytes[i] = static_cast<uint8_t>(i);
    return bytes;
}

TEST(ByteArrayInputStreamTest, ReadsMarksAndSkips) {
    ByteArrayInputStream in(Count(10));
    EXPECT_EQ(in.Available(), 10);
    EXPECT_EQ(in.Read(), 0);
    Bytes buffer(20);
    // One byte is already gone, so bytes 1, 2 and 3 land in buffer[5] to buffer[7] and six of the
    // ten are left.
    EXPECT_EQ(in.Read(buffer, 5, 3), 3);
    EXPECT_EQ(buffer[5], 1);
    EXPECT_EQ(in.Available(), 6);
    // A request for zero bytes answers -1 although six are left, so -1 from such a call doesn't
    // mean the end of the data.
    EXPECT_EQ(in.Read(buffer, 0, 0), -1);
    // The range is checked against the buffer: 18 + 3 = 21 is more than its 20 bytes.
    EXPECT_THROW(in.Read(buffer, 18, 3), ArgumentOutOfRangeException);

    // The mark is set at position 4. Its argument of 0 sets no limit that counts: six bytes are
    // read after it and Reset still finds the way back.
    in.Mark(0);
    EXPECT_EQ(in.Read(buffer), 6);
    EXPECT_EQ(in.Read(buffer), -1);
    EXPECT_EQ(in.Read(), -1);
    in.Reset();
    EXPECT_EQ(in.Available(), 6);
    EXPECT_EQ(in.Skip(0), 0);
    // From position 4 this goes to 7; the read takes byte 7, and of the five bytes to skip next
    // only 8 and 9 are left.
    EXPECT_EQ(in.Skip(3), 3);
    EXPECT_EQ(in.Read(), 7);
    EXPECT_EQ(in.Skip(5), 2);
}

TEST(ByteArrayInputStreamTest, ReadsASliceInPlace) {
    Bytes data = Count(10);
    // The slice covers data[4] to data[6] and shares the array instead of copying it, so the 99
    // written afterwards is what gets read.
    ByteArrayInputStream in(data, 4, 3);
    data[4] = 99;
    EXPECT_EQ(in.Read(), 99);
    // Positions count from the start of the slice, not from the start of the array.
    EXPECT_EQ(in.Position(), 1);
    EXPECT_EQ(in.Skip(9), 2);
    EXPECT_THROW(ByteArrayInputStream(data, 8, 3), ArgumentOutOfRangeException);
    // A default-made Bytes counts as null here, and the constructor refuses it rather than acting
    // as an empty stream.
    EXPECT_THROW(ByteArrayInputStream(Bytes{}), NullReferenceException);
}

TEST(ByteArrayOutputStreamTest, KeepsEverythingAfterClose) {
    ByteArrayOutputStream out;
    // Only the low eight bits of each number are kept, so 999 is stored as 231.
    for (int32_t i = 0; i < 1000; i++)
        out.Write(i);
    // Adds the bytes 2, 3 and 4 at the indices 1000 to 1002, hence the 4 at the very end.
    out.Write(Count(5), 2, 3);
    out.Close();
    EXPECT_EQ(out.Size(), 1003);
    const Bytes bytes = out.ToByteArray();
    EXPECT_EQ(bytes[999], 999 % 256);
    EXPECT_EQ(bytes[1002], 4);
    // Nothing was written in between, so both arrays have the same contents. They differ because
    // each call makes a new array and Bytes compare by identity.
    EXPECT_NE(bytes, out.ToByteArray());
    // Reset empties the stream, and the write below shows that it can be used again even after
    // Close.
    out.Reset();
    EXPECT_EQ(out.ToByteArray().Length(), 0);
    out.Write('a');
    EXPECT_EQ(out.ToString(), u"a");
}

TEST(InputStreamTest, KeepsAStackOfVersions) {
    ByteArrayInputStream in(Count(1));
    EXPECT_EQ(in.Version(), 0);
    in.PushVersion(3);
    in.PushVersion(5);
    // SetVersion replaces the entry on top: the 5 becomes 8, and the next pop uncovers the 3.
    in.SetVersion(8);
    EXPECT_EQ(in.Version(), 8);
    in.PopVersion();
    EXPECT_EQ(in.Version(), 3);
    in.PopVersion();
    // One pop more than there were pushes is harmless; the version stays at 0.
    in.PopVersion();
    EXPECT_EQ(in.Version(), 0);
}

TEST(InputStreamTest, WithoutASourceNothingCanBeRead) {
    InputStream in;
    EXPECT_EQ(in.Available(), 0);
    EXPECT_FALSE(in.MarkSupported());
    // Reading, asking for the position and going back each fail with an exception type of their
    // own, so a handler for one doesn't stand for the others.
    EXPECT_THROW(in.Read(), NotImplementedException);
    EXPECT_THROW(in.Position(), NotSupportedException);
    EXPECT_THROW(in.Reset(), IOException);
    OutputStream out;
    out.Flush();
    EXPECT_THROW(out.Write(1), NotImplementedException);
}

// A stream of the machine that can't tell what is left and delivers at most three bytes at a time.
class Pipe : public SystemStream {
public:
    bool CanRead() const override { return true; }
    bool CanWrite() const override { return true; }
    bool CanSeek() const override { return true; }
    int32_t Read(std::span<uint8_t> to) override {
        // The count is limited by the caller's room, by three, and by what is left. At the end it
        // is 0, which the library stream on top has to turn into -1.
        const size_t count = std::min({to.size(), size_t{3}, content.size() - at});
        std::copy_n(content.begin() + static_cast<ptrdiff_t>(at), count, to.begin());
        at += count;
        return static_cast<int32_t>(count);
    }
    void Write(std::span<const uint8_t> from) override {
        // Bytes are added at the end wherever `at` stands, so one pipe can be written and read
        // without either side disturbing the other.
        content.insert(content.end(), from.begin(), from.end());
    }
    void Flush() override {}
    void Close() override { closed = true; }
    int64_t Position() const override { return static_cast<int64_t>(at); }
    void SetPosition(int64_t position) override { at = static_cast<size_t>(position); }
    int64_t Length() const override { return static_cast<int64_t>(content.size()); }
    void SetLength(int64_t) override {}
    int64_t Seek(int64_t offset, SeekOrigin) override { return offset; }

    std::vector<uint8_t> content;
    size_t at = 0;
    bool closed = false;
};

TEST(SystemStreamTest, IsReadAndWrittenThroughLibraryStreams) {
    const auto pipe = std::make_shared<Pipe>();
    const auto out = OutputStream::Wrap(pipe);
    out->Write(7);
    out->Write(Count(8));
    const auto wrapped = InputStream::Wrap(pipe);
    InputStream& in = *wrapped;
    // Nine bytes are waiting: the 7 and then 0 to 7. The 0 only means that the number is unknown,
    // so it can't serve as a test for the end.
    EXPECT_EQ(in.Available(), 0);
    EXPECT_EQ(in.Read(), 7);
    in.Mark(0);
    // Eight bytes are asked for and three come. A short delivery is passed on as it is, so callers
    // that need all their bytes must loop.
    EXPECT_EQ(in.Read(Bytes(8)), 3);
    EXPECT_EQ(in.Skip(2), 2);
    // The reading has got to 1 + 3 + 2 = 6; the mark was set after the first byte, so it goes back
    // to 1.
    in.Reset();
    EXPECT_EQ(in.Position(), 1);
    // Of nine bytes one lies behind, so only eight can be skipped.
    EXPECT_EQ(in.Skip(20), 8);
    EXPECT_EQ(in.Read(), -1);
    in.Close();
    EXPECT_TRUE(pipe->closed);
}

TEST(WrappedSystemStreamTest, StandsForALibraryStream) {
    ByteArrayInputStream source(Count(6));
    // The library stream is turned into a system stream and back again. Here Available does get
    // through, unlike with the Pipe.
    const auto through = InputStream::Wrap(source.GetWrappedStream());
    EXPECT_EQ(through->Available(), 6);
    EXPECT_EQ(through->Read(), 0);
    through->Mark(0);
    through->Skip(2);
    through->Reset();
    // Both ends share one position: one byte was read, and the two skipped ones were given back by
    // Reset.
    EXPECT_EQ(source.Available(), 5);

    WrappedSystemStream adapter(source);
    uint8_t bytes[8];
    EXPECT_EQ(adapter.Read(bytes), 5);
    // The adapter follows the rule of system streams, where the end is 0 and not -1.
    EXPECT_EQ(adapter.Read(bytes), 0);
    EXPECT_EQ(adapter.Seek(2, SeekOrigin::Begin), 2);
    EXPECT_EQ(source.Read(), 2);
    EXPECT_EQ(adapter.Seek(5, SeekOrigin::Begin), 5);  // as far as the bytes that came through, but not there
    EXPECT_THROW(adapter.Seek(0, SeekOrigin::End), NotSupportedException);
    EXPECT_THROW(adapter.Write(bytes), NotSupportedException);

    ByteArrayOutputStream target;
    const auto into = OutputStream::Wrap(target.GetWrappedStream());
    into->Write(Count(3));
    into->Write(9);
    EXPECT_EQ(target.Size(), 4);
}

TEST(DataStreamTest, NumbersAndTexts) {
    ByteArrayOutputStream bytes;
    DataOutputStream out(bytes);
    out.WriteBoolean(true);
    out.WriteByte(-2);
    out.WriteChar(u'戻');
    // Only the low 16 bits are written: 0x1FFFE becomes 0xFFFE, which reads back as -2. The 65534
    // in the next line has the same bits but is read without a sign.
    out.WriteShort(0x1FFFE);
    out.WriteUnsignedShort(65534);
    out.WriteInt(INT32_MIN);
    out.WriteLong(-3);
    out.WriteFloat(1.5f);
    out.WriteDouble(-0.25);
    out.WriteUTF(u"abc");
    // The length goes before the text in two bytes, so 65535 is the most it can say. The refusal
    // comes before anything is written, as the size below shows.
    EXPECT_THROW(out.WriteUTF(String(std::u16string(65536, u'a'))), ArgumentException);
    EXPECT_EQ(bytes.Size(), 1 + 1 + 2 + 2 + 2 + 4 + 8 + 4 + 8 + 2 + 3);

    ByteArrayInputStream source(bytes.ToByteArray());
    source.PushVersion(4);
    DataInputStream in(source);
    // Versions belong to the stream they were pushed on; the 4 of the source isn't seen through
    // the wrapper.
    EXPECT_EQ(in.Version(), 0);
    EXPECT_TRUE(in.ReadBoolean());
    EXPECT_EQ(in.ReadByte(), -2);
    EXPECT_EQ(in.ReadChar(), u'戻');
    EXPECT_EQ(in.ReadShort(), -2);
    EXPECT_EQ(in.ReadUnsignedShort(), 65534);
    EXPECT_EQ(in.ReadInt(), INT32_MIN);
    EXPECT_EQ(in.ReadLong(), -3);
    EXPECT_EQ(in.ReadFloat(), 1.5f);
    EXPECT_EQ(in.ReadDouble(), -0.25);
    EXPECT_EQ(in.ReadUTF(), u"abc");
    EXPECT_EQ(in.Available(), 0);
    EXPECT_EQ(in.Read(), -1);
}

// Data that are cut short are an error, never a number with zeros in place of the missing bytes.
TEST(DataStreamTest, CutShort) {
    // These are the first two bytes of 1.0f, so filling up with zeros would give a believable 1.0
    // instead of an error.
    ByteArrayInputStream source(Bytes::Of({0x3F, 0x80}));
    DataInputStream in(source);
    EXPECT_THROW(in.ReadFloat(), EOFException);
    // The length promises three bytes, but only one follows.
    ByteArrayInputStream text(Bytes::Of({0, 3, 'a'}));
    EXPECT_THROW(DataInputStream(text).ReadUTF(), EOFException);
    const auto pipe = std::make_shared<Pipe>();  // delivers a double in three parts
    pipe->content = {0x3F, 0xF0, 0, 0, 0, 0, 0, 0, 2};
    const auto parts = InputStream::Wrap(pipe);
    DataInputStream slow(*parts);
    EXPECT_EQ(slow.ReadDouble(), 1.0);
    // The 2 behind the double shows that exactly eight bytes were taken, and that any byte but 0
    // would do for true here.
    EXPECT_TRUE(slow.ReadBoolean());
}

}  // namespace
}  // namespace tarnwick::java::io
