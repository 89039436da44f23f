// Lets a library stream stand in where a stream of the machine is expected. The library stream must outlive
// it.
#pragma once

#include "base/java/io/InputStream.h"
#include "base/java/io/OutputStream.h"
#include "base/java/io/SystemStream.h"

namespace tarnwick::java::io {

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
