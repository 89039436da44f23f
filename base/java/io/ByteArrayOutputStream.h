// Collects a record in memory. What was written stays there after Close.
//
// What is written in a loop around a local stream costs no more than a loop over plain memory, because the
// compiler sees all of it but the growing.
#pragma once

#include <cstdlib>

#include "base/java/io/OutputStream.h"

namespace tarnwick::java::io {

class ByteArrayOutputStream : public OutputStream {
public:
    ByteArrayOutputStream() = default;
    explicit ByteArrayOutputStream(int32_t bufferSize) {
        Reserve(static_cast<size_t>(std::max(bufferSize, 1)));
    }

    int64_t Size() const { return next_ - buffer_.get(); }
    Bytes ToByteArray() const { return Bytes::Of(View()); }  // a copy
    // What was written so far, in place: valid until the next write.
    std::span<const uint8_t> View() const { return {buffer_.get(), static_cast<size_t>(Size())}; }
    String ToString() const;  // the bytes as UTF-8
    void Reset() {
        buffer_ = nullptr;
        next_ = end_ = nullptr;
    }

    void Flush() override {}
    void Close() override {}

protected:
    void WriteBlock(std::span<const uint8_t> bytes) override {
        const auto size = static_cast<size_t>(Size());
        Reserve(std::max({size + bytes.size(), 2 * size, size_t{256}}));
        std::memcpy(next_, bytes.data(), bytes.size());
        next_ += bytes.size();
    }

private:
    struct Release {
        void operator()(uint8_t* memory) const { std::free(memory); }
    };

    // The memory with another length; mostly it can be extended where it lies, so that a large save isn't
    // copied while it grows. On failure the old memory stays as it was.
    static uint8_t* Resize(uint8_t* memory, size_t capacity);

    void Reserve(size_t capacity) {
        const int64_t size = Size();
        uint8_t* const larger = Resize(buffer_.get(), capacity);
        static_cast<void>(buffer_.release());
        buffer_.reset(larger);
        next_ = larger + size;
        end_ = larger + capacity;
    }

    std::unique_ptr<uint8_t[], Release> buffer_;
};

}  // namespace tarnwick::java::io
