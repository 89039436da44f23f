// Collects bytes in chunks of 256, so that growing never copies what was written. The bit writer stands on
// it.
#pragma once

#include <deque>

#include "base/java/io/OutputStream.h"

namespace tarnwick::velto::teskel::io {

class ByteListOutputStream : public java::io::OutputStream {
public:
    static constexpr int32_t BUFFER_SIZE = 256;

    explicit ByteListOutputStream(int32_t size = 1);  // chunks for that many bytes from the start

    int32_t Size() const;  // bytes written
    Bytes ToByteArray() const { return ToByteArray(0, Size()); }
    // Bytes from anywhere in the chunks. What was never written is 0, or what it was before a Reset.
    // They go to the beginning of `dst`, or into an array of their own.
    Bytes ToByteArray(int32_t index, int32_t length, Bytes dst = nullptr) const;

    void Reset();           // back to one chunk
    void Close() override;  // nothing can be written afterwards

protected:
    void WriteBlock(std::span<const uint8_t> bytes) override;

private:
    void Open(size_t chunk);

    std::deque<std::array<uint8_t, BUFFER_SIZE>> list_;
    size_t clst_ = 0;  // the chunk being filled
};

}  // namespace tarnwick::velto::teskel::io
