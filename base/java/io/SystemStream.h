// A byte stream of the machine beneath the library's own streams: a file, a pipe, a foreign decoder. Records
// that fit into memory don't need it; ByteArrayInputStream and ByteArrayOutputStream read and write them.
#pragma once

#include <cstdint>
#include <span>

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

}  // namespace tarnwick::java::io
