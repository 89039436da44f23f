/*
 * Lays the inherited window over the whole record, so that the end of the window is the end of the
 * data. Closing drops the window and the array, and the stream then reads as empty.
 */
#include "base/java/io/ByteArrayInputStream.h"

namespace tarnwick::java::io {

ByteArrayInputStream::ByteArrayInputStream(std::span<const uint8_t> data)
    : begin_(data.data()), mark_(data.data()) {
    next_ = begin_;
    end_ = begin_ + data.size();
}

ByteArrayInputStream::ByteArrayInputStream(Bytes data)
    : ByteArrayInputStream(std::span<const uint8_t>(data.Span())) {
    data_ = std::move(data);
}

ByteArrayInputStream::ByteArrayInputStream(Bytes data, int32_t offset, int32_t length)
    : ByteArrayInputStream(std::span<const uint8_t>(data.Span(offset, length))) {
    data_ = std::move(data);
}

void ByteArrayInputStream::SetPosition(int64_t position) {
    if (position < 0) throw ArgumentOutOfRangeException(u"position " + String::Of(position));
    // Going past the end stops there: position 12 in a record of 10 bytes becomes 10.
    next_ = begin_ + std::min<int64_t>(position, end_ - begin_);
}

void ByteArrayInputStream::Close() {
    begin_ = mark_ = next_ = end_ = nullptr;
    data_ = nullptr;
}

}  // namespace tarnwick::java::io
