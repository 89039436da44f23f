// Numbers and texts read from another stream, most significant byte first. All calls are handed on to
// that stream, which must outlive this one. Only the version is this one's own, and starts at 0.
#pragma once

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::java::io {

class DataInputStream : public InputStream {
    using StreamUtil = velto::teskel::util::StreamUtil;

public:
    explicit DataInputStream(InputStream& stream) : source_(stream) {}

    bool ReadBoolean() { return ReadByte() != 0; }  // true for any byte but 0
    int8_t ReadByte() { return StreamUtil::ReadByte(source_); }
    uint8_t ReadUnsignedByte() { return StreamUtil::ReadUnsignedByte(source_); }
    char16_t ReadChar() { return StreamUtil::ReadUnsignedShort(source_); }
    int16_t ReadShort() { return StreamUtil::ReadShort(source_); }
    int32_t ReadUnsignedShort() { return StreamUtil::ReadUnsignedShort(source_); }
    int32_t ReadInt() { return StreamUtil::ReadInt(source_); }
    int32_t ReadIntLE() { return StreamUtil::ReadIntLE(source_); }
    int64_t ReadLong() { return StreamUtil::ReadLong(source_); }
    float ReadFloat() { return StreamUtil::ReadFloat(source_); }
    double ReadDouble() { return StreamUtil::ReadDouble(source_); }
    String ReadUTF();  // a 16-bit count of bytes, then the text in UTF-8

    using InputStream::ReadFully;
    void ReadFully(const Bytes& to) { ReadFully(to.Span()); }
    void ReadFully(const Bytes& to, int32_t offset, int32_t length) { ReadFully(to.Span(offset, length)); }
    int32_t SkipBytes(int32_t count) { return static_cast<int32_t>(Skip(count)); }

    int64_t Skip(int64_t count) override { return source_.Skip(count); }
    int32_t Available() override { return source_.Available(); }
    void Mark(int32_t readLimit) override { source_.Mark(readLimit); }
    void Reset() override { source_.Reset(); }
    bool MarkSupported() override { return source_.MarkSupported(); }
    bool CanSeek() override { return source_.CanSeek(); }
    int64_t Position() override { return source_.Position(); }
    void SetPosition(int64_t position) override { source_.SetPosition(position); }
    void Close() override { source_.Close(); }

protected:
    int32_t ReadBlock(std::span<uint8_t> to) override { return source_.Read(to); }

private:
    InputStream& source_;
};

}  // namespace tarnwick::java::io
