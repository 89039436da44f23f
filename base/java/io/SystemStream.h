// A byte stream of the machine beneath the library's own streams: a file, a pipe, a foreign decoder. Records
// that fit into memory don't need it; ByteArrayInputStream and ByteArrayOutputStream read and write them.
#pragma once

#include "base/java/io/InputStream.h"
#include "base/java/io/OutputStream.h"

namespace tarnwick::java::io {

enum class SeekOrigin { Begin, Current, End };

class SystemStream {
public:
    virtual ~SystemStream() = default;

    virtual bool CanRead() const = 0;
    virtual bool CanWrite() const = 0;
    virtual bool CanSeek() const = 0;

    virtual int32_t Read(std::span<uint8_t> to) = 0;  // how many bytes came; 0 at the end
    virtual void Write(std::span<const uint8_t> from) = 0;
    virtual void Flush() = 0;
    virtual void Close() = 0;

    virtual int64_t Position() const = 0;
    virtual void SetPosition(int64_t position) = 0;
    virtual int64_t Length() const = 0;
    virtual void SetLength(int64_t length) = 0;
    virtual int64_t Seek(int64_t offset, SeekOrigin origin) = 0;  // the new position
};

// Presents a library stream to code that wants one of the machine's. The library stream must outlive it.
class WrappedSystemStream : public SystemStream {
public:
    explicit WrappedSystemStream(java::io::InputStream& ist) : ist_(&ist) {}
    explicit WrappedSystemStream(java::io::OutputStream& ost) : ost_(&ost) {}

    java::io::InputStream* InputStream() const { return ist_; }
    java::io::OutputStream* OutputStream() const { return ost_; }

    bool CanRead() const override { return ist_; }
    bool CanWrite() const override { return ost_; }
    bool CanSeek() const override { return true; }

    int32_t Read(std::span<uint8_t> to) override;
    void Write(std::span<const uint8_t> from) override;
    void Flush() override;
    void Close() override;

    // The library stream's own position where it has one, else how many bytes came through here.
    int64_t Position() const override;
    // Goes back to the last mark, or anywhere when the library stream can; anything else is an error.
    void SetPosition(int64_t position) override;
    int64_t Length() const override;
    void SetLength(int64_t length) override;
    int64_t Seek(int64_t offset, SeekOrigin origin) override;

    void OnMark(int32_t readLimit);

private:
    java::io::InputStream* ist_ = nullptr;
    java::io::OutputStream* ost_ = nullptr;
    int32_t position_ = 0;
    int32_t markedPosition_ = 0;
};

}  // namespace tarnwick::java::io
