#include "base/java/io/ByteArrayOutputStream.h"

#include <cstring>

namespace tarnwick::java::io {

ByteArrayOutputStream::ByteArrayOutputStream(int32_t bufferSize) {
    if (bufferSize < 0) throw ArgumentOutOfRangeException(u"buffer size " + String::Of(bufferSize));
    Reserve(static_cast<size_t>(bufferSize));
}

void ByteArrayOutputStream::WriteBlock(std::span<const uint8_t> bytes) {
    const auto size = static_cast<size_t>(Size());
    Reserve(std::max({size + bytes.size(), 2 * size, size_t{256}}));
    std::memcpy(next_, bytes.data(), bytes.size());
    next_ += bytes.size();
}

void ByteArrayOutputStream::Reserve(size_t capacity) {
    const std::span<const uint8_t> written = View();
    auto larger = std::make_unique_for_overwrite<uint8_t[]>(capacity);
    if (!written.empty()) std::memcpy(larger.get(), written.data(), written.size());
    next_ = larger.get() + written.size();
    end_ = larger.get() + capacity;
    buffer_ = std::move(larger);
}

void ByteArrayOutputStream::Reset() {
    buffer_ = nullptr;
    next_ = end_ = nullptr;
}

String ByteArrayOutputStream::ToString() const {
    return String::FromUtf8({reinterpret_cast<const char*>(buffer_.get()), static_cast<size_t>(Size())});
}

}  // namespace tarnwick::java::io
