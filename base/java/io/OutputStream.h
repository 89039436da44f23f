// Where every record is written to. StreamUtil writes values into it; the stream itself knows bytes.
//
// Free memory at the end of what was written is the stream's window. Small writes go there without a virtual
// call; only when it is full the stream is asked for more.
#pragma once

#include <memory>

#include "base/Array.h"

namespace tarnwick::java::io {

class SystemStream;

class OutputStream {
public:
    OutputStream() = default;  // without a target: for streams that have their own
    // Writes a stream of the machine. One that stands for another OutputStream passes everything on to it.
    explicit OutputStream(std::shared_ptr<SystemStream> wrapped);
    virtual ~OutputStream() = default;
    OutputStream(const OutputStream&) = delete;
    OutputStream& operator=(const OutputStream&) = delete;

    // The low 8 bits.
    void Write(int32_t byte) {
        const uint8_t low = static_cast<uint8_t>(byte);
        if (next_ != end_) {
            *next_++ = low;
        } else {
            WriteBlock({&low, 1});
        }
    }
    void Write(std::span<const uint8_t> bytes);
    void Write(const Bytes& bytes) { Write(std::span<const uint8_t>(bytes.Span())); }
    void Write(const Bytes& bytes, int32_t offset, int32_t length);

    // Room for the next `count` bytes, which the caller fills at once, or null when the window is too small.
    uint8_t* Put(size_t count) {
        if (static_cast<size_t>(end_ - next_) < count) return nullptr;
        uint8_t* room = next_;
        next_ += count;
        return room;
    }

    virtual void Flush();
    virtual void Close();
    void Dispose() { Close(); }

    // This stream for code that wants one of the machine's.
    std::shared_ptr<SystemStream> GetWrappedStream();

protected:
    // Everything that doesn't fit into the window; at least one byte.
    virtual void WriteBlock(std::span<const uint8_t> bytes);

    uint8_t* next_ = nullptr;
    uint8_t* end_ = nullptr;

private:
    std::shared_ptr<SystemStream> wrapped_;
    OutputStream* adapted_ = nullptr;  // the library stream that `wrapped_` stands for
};

}  // namespace tarnwick::java::io
