// Reads a record that lies in memory, without copying it. Nearly every save, table and reply comes this way.
#pragma once

#include "base/java/io/InputStream.h"

namespace tarnwick::java::io {

class ByteArrayInputStream : public InputStream {
public:
    explicit ByteArrayInputStream(Bytes data);
    ByteArrayInputStream(Bytes data, int32_t offset, int32_t length);
    // The bytes must outlive the stream.
    explicit ByteArrayInputStream(std::span<const uint8_t> data);

    int32_t Available() override { return static_cast<int32_t>(end_ - next_); }
    void Mark(int32_t) override { mark_ = next_; }
    void Reset() override { next_ = mark_; }
    bool MarkSupported() override { return true; }
    bool CanSeek() override { return true; }
    int64_t Position() override { return next_ - begin_; }
    void SetPosition(int64_t position) override;
    void Close() override;

protected:
    int32_t ReadBlock(std::span<uint8_t>) override { return -1; }  // all there is lies in the window

private:
    Bytes data_;
    const uint8_t* begin_ = nullptr;
    const uint8_t* mark_ = nullptr;
};

}  // namespace tarnwick::java::io
