// Collects a record in memory. What was written stays there after Close.
#pragma once

#include "base/java/io/OutputStream.h"

namespace tarnwick::java::io {

class ByteArrayOutputStream : public OutputStream {
public:
    ByteArrayOutputStream() = default;
    explicit ByteArrayOutputStream(int32_t bufferSize);  // room from the start

    int64_t Size() const { return next_ - buffer_.get(); }
    Bytes ToByteArray() const { return Bytes::Of(View()); }  // a copy
    // What was written so far, in place: valid until the next write.
    std::span<const uint8_t> View() const { return {buffer_.get(), static_cast<size_t>(Size())}; }
    String ToString() const;  // the bytes as UTF-8
    void Reset();

    void Flush() override {}
    void Close() override {}

protected:
    void WriteBlock(std::span<const uint8_t> bytes) override;

private:
    void Reserve(size_t capacity);

    std::unique_ptr<uint8_t[]> buffer_;
};

}  // namespace tarnwick::java::io
