// Where every record is read from. StreamUtil reads values from it; the stream itself knows bytes and the
// version under which the current block was written, so that readers can tell which fields the data has.
//
// Bytes that already lie in memory are the stream's window. Small reads take them from there without a
// virtual call, which is why a save of a million numbers loads as fast as a plain loop.
#pragma once

#include <array>
#include <cstring>
#include <memory>
#include <vector>

#include "base/Array.h"

namespace tarnwick::java::io {

class SystemStream;

TARNWICK_EXCEPTION(EOFException, IOException);  // the data end before a value is complete
[[noreturn]] void ThrowEndOfData(size_t requested, size_t read);

class InputStream {
public:
    InputStream() = default;  // without a source: for streams that have their own
    virtual ~InputStream() = default;
    InputStream(const InputStream&) = delete;
    InputStream& operator=(const InputStream&) = delete;

    // The next byte, 0 to 255, or -1 at the end.
    int32_t Read() { return next_ != end_ ? *next_++ : ReadOne(); }
    // How many bytes came, which may be fewer than asked for, or -1 at the end and for a request of none.
    int32_t Read(std::span<uint8_t> to);
    int32_t Read(const Bytes& to) { return Read(to.Span()); }
    int32_t Read(const Bytes& to, int32_t offset, int32_t length);

    // Exactly as many bytes as `to` holds; when the data end before, an EOFException tells how far they
    // reached.
    void ReadFully(std::span<uint8_t> to);
    template <size_t N>
    std::array<uint8_t, N> ReadFully() {
        std::array<uint8_t, N> bytes;
        if (!Holds(N)) [[unlikely]] {
            std::array<uint8_t, N> collected;  // a second array, so that `bytes` can stay in a register
            ReadFully(collected);
            return collected;
        }
        std::memcpy(bytes.data(), next_, N);
        next_ += N;
        return bytes;
    }
    // The next `count` bytes in place when all of them lie in memory, otherwise null and nothing is read.
    const uint8_t* Take(size_t count) {
        if (!Holds(count)) return nullptr;
        const uint8_t* bytes = next_;
        next_ += count;
        return bytes;
    }

    virtual int64_t Skip(int64_t count);  // how many bytes were there to skip
    // How many bytes can certainly be read. Streams that don't lie in memory return 0, and then version
    // marks, trailing objects and arrays are taken as missing. So load files into memory first.
    virtual int32_t Available() { return 0; }
    virtual void Mark(int32_t readLimit);
    virtual void Reset();
    virtual bool MarkSupported() { return CanSeek(); }
    virtual bool CanSeek() { return false; }
    virtual int64_t Position();
    virtual void SetPosition(int64_t position);
    virtual void Close() {}
    void Dispose() { Close(); }

    // The version of the block being read; 0 for data without a mark. StreamUtil::ReadVersion pushes and
    // pops.
    int32_t Version() const { return version_; }
    void SetVersion(int32_t version) { version_ = version; }
    void PushVersion(int32_t version);
    void PopVersion();

    // A library stream over one of the machine's, and the other way round.
    static std::unique_ptr<InputStream> Wrap(std::shared_ptr<SystemStream> stream);
    std::shared_ptr<SystemStream> GetWrappedStream();

protected:
    // Whether the window has that many bytes. Addresses are compared, because taking their difference would
    // be a step more, in loops that do little else.
    bool Holds(size_t count) const {
        return reinterpret_cast<uintptr_t>(next_) + count <= reinterpret_cast<uintptr_t>(end_);
    }
    // Bytes from behind the window, for a request of at least one; -1 at the end.
    virtual int32_t ReadBlock(std::span<uint8_t> to);

    const uint8_t* next_ = nullptr;
    const uint8_t* end_ = nullptr;

private:
    int32_t ReadOne();

    int32_t version_ = 0;
    std::vector<int32_t> versionStack_;
};

}  // namespace tarnwick::java::io
