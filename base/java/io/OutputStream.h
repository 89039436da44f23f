// Where every record is written to. StreamUtil writes values into it; the stream itself knows bytes.
//
// Free memory behind what was written is the stream's window. Small writes go there without a virtual call;
// only when it is full the stream is asked for more.
#pragma once

#include <array>
#include <cstring>
#include <memory>

#include "base/Array.h"

namespace tarnwick::java::io {

class SystemStream;

class OutputStream {
public:
    OutputStream() = default;  // without a target: for streams that have their own
    virtual ~OutputStream() = default;
    OutputStream(const OutputStream&) = delete;
    OutputStream& operator=(const OutputStream&) = delete;

    void Write(int32_t byte) { Write(std::array{static_cast<uint8_t>(byte)}); }  // the low 8 bits
    template <size_t N>
    void Write(std::array<uint8_t, N> bytes) {
        if (!Fits(N)) [[unlikely]] {
            const std::array<uint8_t, N> copy = bytes;  // so that `bytes` itself can stay in a register
            return WriteBlock(copy);
        }
        uint8_t* const to = next_;
        std::memcpy(to, bytes.data(), N);
        next_ = to + N;
    }
    void Write(std::span<const uint8_t> bytes);
    void Write(const Bytes& bytes) { Write(std::span<const uint8_t>(bytes.Span())); }
    void Write(const Bytes& bytes, int32_t offset, int32_t length) {
        Write(std::span<const uint8_t>(bytes.Span(offset, length)));
    }

    virtual void Flush() {}
    virtual void Close() {}
    void Dispose() { Close(); }

    // A library stream over one of the machine's, and the other way round.
    static std::unique_ptr<OutputStream> Wrap(std::shared_ptr<SystemStream> stream);
    std::shared_ptr<SystemStream> GetWrappedStream();

protected:
    // Whether the window has room for that many bytes. Addresses are compared, because taking their
    // difference would be a step more, in loops that do little else.
    bool Fits(size_t count) const {
        return reinterpret_cast<uintptr_t>(next_) + count <= reinterpret_cast<uintptr_t>(end_);
    }
    // What doesn't fit into the window; at least one byte.
    virtual void WriteBlock(std::span<const uint8_t> bytes);

    uint8_t* next_ = nullptr;
    uint8_t* end_ = nullptr;
};

}  // namespace tarnwick::java::io
